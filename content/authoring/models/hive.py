"""The canyon in which the hive lies, and the roots that crawl out of a grown nest."""

import math
import random

import numpy as np

from chitin import Body, INK, VIOLET, grow
from chitin_skin import GLOW_MAGENTA, LIMB
from curves import crag, curve
from glb import clear_scene, write_glb
from kit import Model
from land import add_land
from noise import clouds

ROCK = (.1, .09, .22)


def grid_faces(rows, columns):
    first = (np.arange(rows - 1)[:, None] * columns + np.arange(columns - 1)).ravel()
    return np.column_stack([first, first + 1, first + columns + 1, first + columns])


def floor_height(x, y):
    """Level where creatures walk, rising towards the walls."""
    return np.maximum(0, np.abs(x) - 9) * clouds(x / 4, y / 4, seed=2, octaves=2) * .3


def wall(line, height, seed):
    """Beds of stone, each a step of its own so that the edges stay crisp. It faces to the right of its line."""
    dice = np.random.default_rng(seed)
    foot = curve([(x, y, 0) for x, y in line], 70)
    inward = np.cross(np.gradient(foot, axis=0), (0, 0, 1))
    inward /= np.linalg.norm(inward, axis=1, keepdims=True)
    skyline = .7 + .6 * clouds(foot[:, 0] / 9, foot[:, 1] / 9, seed=seed, octaves=2)
    rows, shades, z = [], [], -1.0
    while z < height:
        thick, tone = dice.uniform(.8, 2.8) * (1 + z / height), dice.uniform(.55, 1)
        stand = clouds(foot[:, 0] / 6, foot[:, 1] / 6, seed=seed + len(rows), octaves=2) * 3.4 + dice.uniform(-2.4, -1)
        cracks = crag(foot + (0, 0, z * .2), 3.2, seed) * 1.3
        for level, swell in ((z, 0), (z + thick * .22, .35), (z + thick * .93, .22)):
            out = inward * (stand + swell + cracks - level * .28)[:, None]
            rows.append(foot + out + np.outer(skyline * level, (0, 0, 1)) + dice.normal(0, .12, foot.shape))
            shades += [[tone] * 3] * len(foot)
        z += thick
    add_land("Wall", rows, grid_faces(len(rows), len(foot)), shades, "Rock", ROCK, 24)


def canyon():
    x, y = np.meshgrid(np.linspace(-36, 36, 49), np.linspace(-40, 110, 61))
    shades = np.dstack([.6 + .4 * clouds(x / 7, y / 7, seed=5, octaves=2)] * 3)
    add_land("Floor", np.dstack([x, y, floor_height(x, y)]), grid_faces(*x.shape), shades, "Floor", ROCK)
    wall([(6, -30), (-9, -14), (-10.5, 8), (-13, 20), (-12, 36), (-7, 62), (-24, 90)], 19, 3)
    wall([(24, 96), (10, 66), (16, 40), (18, 26), (15.5, 12), (10, -10), (-4, -32)], 16, 8)

    dice, stones = random.Random(4), Model("stones")
    for _ in range(90):
        at, size = (dice.choice((-1, 1.25)) * dice.uniform(6.5, 12), dice.uniform(-10, 50)), dice.uniform(.15, .8)
        stones.rock((size * 1.5, size, size * .8), (*at, float(floor_height(*at)) + size * .1), dice.randrange(999),
                    points=12, bevel=0, turn=(0, 0, dice.uniform(0, 180)))
    add_land("Stones", stones.solid.points, stones.solid.faces, [[.8] * 3] * len(stones.solid.points), "Rock", ROCK, 30)


def creepers():
    dice, roots = np.random.default_rng(1), Body("creepers")
    for angle in (-2.75, -2.30, -1.98, -1.22, -.86, -.40, .5, 1.4, 2.3):
        bend = angle + dice.normal(0, .1, 6).cumsum()
        path = [(math.cos(bend[i]) * far, math.sin(bend[i]) * far, .16 - .03 * i)
                for i, far in enumerate((3.6, 4.8, 6.0, 7.2, 8.4, 9.4))]
        roots.tube(path, [.34, .26, .20, .14, .08, 0], "body", LIMB, (INK, VIOLET, INK), 7, 21, .9, .35, repeat=(5, 1))
        for step in (5, 9, 13, 16):
            at = curve(path, 21)[step] + (dice.uniform(-.4, .4), 0, -.04)
            roots.orb(at, dice.uniform(.06, .17), "body", GLOW_MAGENTA, look=(0, -.3, 1), sides=9, rows=5)
    return [roots.build(ground=True)]


clear_scene()
canyon()
write_glb("canyon")
grow(creepers)
