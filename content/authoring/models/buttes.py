"""Table mountains and their last remains: layered walls, split by the weather, on a slope of their own rubble."""

import math

import numpy as np

from glb import clear_scene, write_glb
from land import add_land, ring_faces
from noise import clouds, mixed, smooth


def tower(at, size, seed, around=72, rubble=1.0, ruin=0.0):
    """`size` is that of its walls: half the width, half the depth, and the height. The more it is a ruin, the more of its
    corners have come down, in steps."""
    wide, deep, tall = size
    dice = np.random.default_rng(seed)
    # Each bed of stone has a foot and a top, so that ledges stay sharp.
    beds = np.cumsum(dice.uniform(.4, 1.6, 9))
    beds = np.concatenate([[.3], .3 + .7 * beds / beds[-1]])
    reach = 1.04 - np.cumsum(dice.choice([-.015, .01, .02, .07], 9))
    profile = [(-.15, 2.3, 0), (.04, 1.72, 0), (.17, 1.32, .25), (.29, 1.09, .7)]
    profile = [(up, 1.06 + (out - 1.06) * rubble, 1 - (1 - bare) * rubble) for up, out, bare in profile]
    for bed in range(9):
        profile += [(beds[bed] + .008, reach[bed], 1), (beds[bed + 1] - .008, reach[bed] - .008, 1)]
    profile += [(1.0, reach[-1] - .06, 1), (1.025, .45, .5), (1.03, 0, 0)]
    up, out, bare = (np.array(column)[:, None] for column in zip(*profile))

    angles = np.linspace(0, math.tau, around, endpoint=False)[None]
    x, y = np.sin(angles), np.cos(angles)
    outline = .62 + .76 * clouds(x * 1.3, y * 1.3, seed=seed, octaves=2)
    clefts = smooth(.0, .16, np.abs(clouds(x * 4.2, y * 4.2, up * .7, seed + 1, 2) - .5))
    rough = clouds(x * 9, y * 9, up * 7, seed + 2, 2) - .5
    radius = out * outline * (1 - (.17 * (1 - clefts) - .07 * rough) * (.25 + .75 * bare))
    # Whole columns have broken off at one of the beds, and lean back a little.
    stumps = ruin * np.round(smooth(.4, .75, clouds(x * 2.7, y * 2.7, seed=seed + 4, octaves=1)) * 4) / 4
    top = np.minimum(up, 1.1 - stumps * .57)
    radius = radius * (1 - .3 * ruin * smooth(0, .5, up - top)) * (1 + .12 * ruin * (np.round(clouds(x * 5, y * 5, np.round(up * 5) * 3.1, seed + 5, 1) * 4) / 4 - .5) * bare)
    z = top * tall * (1 + .16 * (clouds(x * 2, y * 2, seed=seed + 3, octaves=2) - .5) * np.minimum(out, 1))
    points = np.dstack([at[0] + x * radius * wide, at[1] + y * radius * deep, z])

    tones = np.concatenate([[.8] * 4, np.repeat(dice.uniform(0, 1, 9), 2), [.9] * 3])[:, None]
    stone = mixed((.56, .42, .38), (.95, .9, .86), tones + rough * .4) * (.62 + .38 * clefts)[..., None]
    shades = mixed((1, 1, .95), stone, bare + 0 * x)
    add_land("Tower", points[::-1], ring_faces(len(profile), around), shades[::-1], "Rock", (.56, .25, .105), 38, has_levels=True)


def butte():
    tower((0, 0), (15, 12, 42), 3, ruin=1)
    tower((21, 3), (5, 5, 33), 9, 36, ruin=.6)
    tower((-17, -5), (8, 7, 20), 14, 44, ruin=.8)


def mesa():
    tower((0, 0), (46, 22, 32), 21, 120, ruin=.8)
    tower((-14, 2), (20, 13, 45), 33)
    tower((56, -4), (7, 7, 25), 40, 36)


def pillars():
    """Three times as high as a man."""
    tower((0, 0), (1.25, 1.05, 5.2), 51, 44, .3)
    tower((1.15, -.5), (.8, .75, 3.3), 56, 28, .3)
    tower((-1.1, -.4), (.75, .85, 1.7), 62, 28, .3)


def outcrop():
    """Cover for one who crouches."""
    tower((0, 0), (1.3, .9, 1.4), 71, 40, .3)
    tower((1.2, .5), (.7, .6, .75), 75, 24, .3)


for make in (butte, mesa, pillars, outcrop):
    clear_scene()
    make()
    write_glb(make.__name__)
