"""The waterfall of the first battle: a brook that winds over the rock to its brink, what falls from there, and foam where
it ends. The origin is on the brink, and the fall is ahead of it; the brook follows that tableland, and the sheet that wall."""

import math

import numpy as np

from frost import Sculpture
from shapes import smooth_path

# Places are (to the right, ahead, up).
BROOK = [(-3, -46, .1), (1, -38, -.1), (-1, -30, -.5), (1.5, -22, -.6), (2, -14, -.35), (.4, -7, .12), (-.1, -2.5, .12), (0, .2, .1)]
FALL = [(0, .2, .1), (0, .95, 0), (0, 1.6, -.7), (0, 2.05, -2.3), (0, 2.4, -4.8), (0, 2.7, -8.4), (0, 2.9, -11.4), (0, 3.05, -14.7)]
WATER = -14.52

s = Sculpture("waterfall", 180)


def band(path, widths, colours, folds, seed, across=9):
    """Its folds run along with the water, and its edges stray."""
    dice, places = np.random.default_rng(seed), smooth_path(path, 3)
    shares, sides = np.linspace(0, 1, len(places)), np.linspace(-1, 1, across)
    depths = dice.uniform(-1, 1, across)
    points, tones = [], []
    for share, place, wide in zip(shares, places, np.interp(shares, np.linspace(0, 1, len(widths)), widths)):
        stray = 1 + .1 * np.sin(share * 23 + seed + np.sign(sides) * 2) * np.abs(sides) * min(share * 4, 1)
        for side, depth in zip(sides * stray, depths):
            fold = depth * folds * np.clip(share * 4 - .6, 0, 1)
            points.append((place.x + side * wide / 2, place.y + fold - side * side * folds * min(share * 4, 1), place.z - side * side * .05))
            tones.append(np.array([np.interp(share, np.linspace(0, 1, len(colours)), way) for way in zip(*colours)]) * (1 + depth * .12))
    faces = [(row * across + step, row * across + step + 1, (row + 1) * across + step + 1, (row + 1) * across + step)
             for row in range(len(places) - 1) for step in range(across - 1)]
    s.add("Water", points, faces, np.array(tones))


def foam(radius, seed):
    dice = np.random.default_rng(seed)
    turns = np.linspace(0, math.tau, 20, endpoint=False)
    far = 1 + .2 * np.sin(turns * 3 + 1) + dice.uniform(-.12, .12, 20)
    rings = [[(math.cos(turn) * out * wide * radius * 1.35, 3.9 + math.sin(turn) * out * wide * radius, WATER + up) for turn, wide in zip(turns, far)]
             for out, up in ((1, 0), (.75, .06), (.4, .16), (.05, .2))]
    s.skin("Water", rings, [(.5, .75, .78), (.8, .95, .95), (1, 1, 1), (1, 1, 1)])


DEEP, CLEAR, WHITE = (.34, .62, .66), (.62, .86, .88), (1, 1, 1)
band(BROOK, [3.4, 2.4, 3.2, 2.6, 3.6, 3, 3], [DEEP, DEEP, DEEP, CLEAR], 0, 1, 5)
band(FALL, [3.1, 3.2, 3.5, 4, 4.7], [CLEAR, CLEAR, WHITE, WHITE], .16, 2, 11)
foam(2.6, 6)
s.write()
