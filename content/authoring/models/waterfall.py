"""The waterfall of the first battle: it gushes out of a dark cleft in the cliff, over a worn lip, and ends in torn foam.
The origin is on the brink, and the fall is ahead of it; the stone around the cleft continues the ledges and the beds of
that wall, as `titan_canyon.py` has laid them there, and the sheet of water keeps before them."""

import math

import numpy as np

from fields import Field, melted, thinned
from frost import Sculpture
from glb import clear_scene, write_glb
from land import add_land
from noise import clouds, mixed, smooth
from shapes import smooth_path
from strata import facing, layered, triangles_of
from warm import Haze

# Places are (to the right, ahead, up).
BROOK = [(-1.6, -4.5, .45), (-1.1, -3.2, .4), (-.4, -1.6, .3), (0, .2, .24)]
FALL = [(0, .2, .24), (0, 1.25, .1), (0, 1.85, -.8), (0, 2.2, -2.4), (0, 2.45, -4.8), (0, 2.7, -8.4), (0, 2.9, -11.4), (0, 3.05, -14.7)]
WATER = -14.6

# Where one bed ends and the next begins, how far each stands out, and its colour.
BEDS = np.array([-2.35, -.32, 1.29, 2.4, 3.83, 5.25])
OUT = np.array([-.15, .25, -.3, .3, .1, -.3, .35])
RED, CLAY, RUST, OCHRE, CREAM = (.68, .3, .18), (.8, .42, .26), (.5, .2, .13), (.95, .64, .4), (1, .88, .7)
TONES = np.array([OCHRE, RED, CREAM, CLAY, CLAY, CREAM, RUST])


def cleft(x, y, z):
    """How far it is to where the water has found its way. Its sides lean towards each other, and it bends, so that one
    does not see its end."""
    wide = np.interp(z, [-1, 0, 1, 2.2, 3.2, 3.9], [1.55, 1.6, 1.45, 1, .45, -.3]) + .35 * (clouds(x * 0 + np.sign(x) * 3, y / 2, z / 1.1, 5, 2) - .5)
    back = np.minimum(y + .5, 0)
    return np.maximum(np.maximum(np.abs(x - .12 * z - .4 * back) - wide - .12 * back, -.05 - z), -4.6 - y)


def shoulder():
    """The cliff comes down to the left as seen from its foot."""
    field = Field((-9, -13, -3.5), (8, 3, 8), .3)
    x, y, z = np.broadcast_arrays(*field.points())
    bed = np.searchsorted(BEDS, z)
    blocks = np.round((clouds(x / 2.6 + bed * 7.3, y / 2.6, 0, 13, 1) - .5) * 6) / 6
    top = np.interp(x, [-9, -6, -3, 0, 2.5, 4.5, 6.5, 8], [6.4, 6, 5.5, 4.8, 4, 2.4, -1, -3]) + .05 * (y + 1) + .9 * (clouds(x / 2.6, y / 2.6, 0, 15, 2) - .5)
    front = y - .1 + .12 * np.maximum(z, 0) + .035 * x ** 2
    aside = np.abs(x + .4) - 6.2
    # Ledges end below its top, where they would leave splinters.
    body = np.maximum(np.maximum(z - top, front), aside) - (OUT[bed] + .7 * blocks) * smooth(.2, -.7, z - top)
    field.far = -melted(-body, cleft(x, y, z), .25).astype(np.float32)
    # The water has worn the lip round.
    field.add([(-2.3, .1, -.75), (0, .35, -.85), (2.3, .1, -.75)], [.6, .78, .6], .5)
    for side in (-1, 1):
        field.add([(side * 2.5, -.2, .35), (side * 1.95, .85, .05)], [.9, .62], .4, (1, 1, .8))
    return field


def stone(field, count):
    points, triangles = triangles_of(thinned(*field.surface(), count))
    points, layers, outward, triangles, rising = layered(points, points[:, 2] + .3 * (clouds(points[:, 0] / 5, points[:, 1] / 5, 0, 3, 2) - .5), triangles, BEDS)
    chips = np.round(5 * (clouds(points[:, 0] / 1.7 + layers * 5.1, points[:, 1] / 1.7, 0, 17, 1) - .5)) / 5
    points[:, :2] += outward[:, :2] * (.3 * chips)[:, None]
    (x, y, z), ways = points.T, facing(points, triangles)
    shades = mixed(TONES[layers], (.84, .5, .33), .3) * (.8 + .3 * clouds(x / 3, y / 3, z / 1.2, 41, 2) + .2 * chips + .14 * (rising - .6))[:, None]
    shades = mixed(shades, (1, .7, .5), .6 * smooth(.7, .97, ways[:, 2]))
    # It is damp beside the water, and dark within.
    shades *= (1 - .5 * smooth(2.6, 1.4, np.abs(x)) * smooth(3.6, 2, z))[:, None]
    within = smooth(.1, -1.4, y) * smooth(.6, .3, cleft(x, y, z))
    return points, triangles, shades * (1 - .96 * within)[:, None]


def write_cleft():
    clear_scene()
    add_land("Rock", *stone(shoulder(), 2000), "Rock", (.56, .25, .105), 24)
    write_glb("waterfall_cleft")


def band(s, path, widths, colours, folds, seed, across=9):
    """Its folds run along with the water, and its edges stray."""
    dice, places = np.random.default_rng(seed), smooth_path(path, 3)
    shares, sides = np.linspace(0, 1, len(places)), np.linspace(-1, 1, across)
    depths = dice.uniform(-1, 1, across)
    points, tones = [], []
    for share, place, wide in zip(shares, places, np.interp(shares, np.linspace(0, 1, len(widths)), widths)):
        stray = 1 + .1 * np.sin(share * 23 + seed + np.sign(sides) * 2) * np.abs(sides) * min(share * 4, 1)
        for side, depth in zip(sides * stray, depths):
            fold = depth * folds * np.clip(share * 4 - .6, 0, 1)
            points.append((place.x + side * wide / 2, place.y + fold - side * side * folds * min(share * 4, 1), place.z - side * side * .24))
            tones.append(np.array([np.interp(share, np.linspace(0, 1, len(colours)), way) for way in zip(*colours)]) * (1 + depth * .12))
    faces = [(row * across + step, row * across + step + 1, (row + 1) * across + step + 1, (row + 1) * across + step)
             for row in range(len(places) - 1) for step in range(across - 1)]
    s.add("Water", points, faces, np.array(tones))


def write_water():
    deep, clear, white = (.34, .62, .66), (.62, .86, .88), (1, 1, 1)
    s = Sculpture("waterfall", 180)
    band(s, BROOK, [1.8, 2.4, 2.8, 2.7], [deep, deep, clear], 0, 1, 5)
    band(s, FALL, [2.7, 2.6, 3, 3.7, 4.5], [clear, clear, white, white], .16, 2, 11)
    s.write()


def write_foam():
    """It boils where the water strikes, and drifts away in shreds."""
    s, around, rings = Haze("waterfall_foam"), 44, 15
    turn, out = np.meshgrid(np.arange(around) * math.tau / around, np.linspace(0, 1, rings) ** 1.2)
    x, y = np.cos(turn) * out * 6, 3.3 + np.sin(turn) * out * 4.4 + out * 1.2
    torn = clouds(x / 1.1, y / 1.1, 0, 7, 3) + .35 * (clouds(x / 3, y / 3, 0, 8, 1) - .5)
    cover = np.maximum(smooth(0, .14, torn - .1 - .5 * out ** .8) * smooth(1, .8, out), smooth(.4, .25, out))
    up = WATER + .04 + .16 * smooth(.6, .1, out) * clouds(x / 1.1, y / 1.1, 0, 9, 1)
    faces = [(ring * around + step, ring * around + (step + 1) % around, (ring + 1) * around + (step + 1) % around, (ring + 1) * around + step)
             for ring in range(rings - 1) for step in range(around)]
    cover = cover.ravel()
    s.add("Foam", np.column_stack([x.ravel(), y.ravel(), up.ravel()]), [face[::-1] for face in faces if cover[list(face)].max() > 0], np.repeat(cover[:, None], 3, 1))
    s.write()


write_cleft()
write_water()
write_foam()
