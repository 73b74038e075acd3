"""The rocks that line the desert's cliffs, and those that have fallen from them. They stand by the hundred and are
solid, so they have few triangles. Walls face forward, and are longer than deep."""

import math
from collections import namedtuple
from functools import partial

import numpy as np
from mathutils import Euler

from glb import clear_scene, write_glb
from land import add_land, ring_faces

# `tones` are those of the beds, from the foot up; `bulge` rounds each bed, `taper` narrows the whole. `joint` is how high
# the step between two beds is: a low one turns into a row of dots from afar.
Stone = namedtuple("Stone", "tones top ledges bulge taper crease joint", defaults=[.06])
RUST, RED, OCHRE, CREAM = (.42, .2, .17), (.58, .27, .19), (.78, .45, .26), (.9, .64, .42)
SANDSTONE = Stone([RUST, RED, OCHRE, RED, CREAM, RED], (.6, .33, .23), .075, 0, .13, 22)
WASHED = Stone([(.72, .46, .38), (1, .86, .68), (.86, .52, .42), (1, .92, .78), (.94, .7, .54)], (.9, .66, .5), .04, .075, .3, 50)
SHALE = Stone([(.62, .51, .37), (.74, .61, .44), (.66, .54, .39), (.78, .65, .47)], (.72, .6, .43), .07, 0, .5, 18, .24)


def add_rock(points, shades, crease):
    add_land("Rock", points[::-1], ring_faces(*points.shape[:2]), shades[::-1], "Rock", (.56, .25, .105), crease)


def mass(stone, at, size, seed, sides=8, height=8, dip=0, fallen=None):
    """`size` is half its width, half its depth and its height. Its beds are those of a wall of that `height`, so they
    run on into its neighbours; they rise by `dip` metres for each to the right. One that has `fallen` lies turned by
    these degrees around x, y and z, and a little in the ground."""
    dice, count = np.random.default_rng(seed), len(stone.tones)
    tops = np.cumsum(np.random.default_rng(seed // 10).uniform(.45, 1.6, count))
    tops = tops / tops[-1] * height
    tops = np.concatenate([[0], tops[(tops > .2) & (tops < size[2] - (.2 if fallen else .5))], [size[2]]])
    profile = []
    for bed, (low, high) in enumerate(zip(tops, tops[1:])):
        reach = 1.04 - stone.taper * (high / size[2]) ** 2 + dice.uniform(-1, 1) * stone.ledges
        foot = reach + stone.taper * (high - low) / size[2] * .7
        # A rounded bed begins above its joint, but the lowest one below the ground.
        profile += [(low + (high - low if bed else -3) * stone.bulge * 3, foot, bed, stone.tones[bed], .84),
                    (high - stone.joint - (high - low) * stone.bulge * 2, reach + stone.bulge * .3, bed, stone.tones[bed], 1)]
    profile += [(size[2] + .05, reach - .07 - stone.bulge * 3, bed, stone.top, 1), (size[2] + .12 + stone.bulge * 3, 0, bed, stone.top, .94)]
    up, out, bed, tone, light = (np.array(column)[:, None] for column in zip(*profile))

    angles = (np.arange(sides) + dice.uniform(-.3, .3, sides)) * math.tau / sides
    far = out * dice.uniform(.78 if fallen else .86, 1.1, sides) * (1 + dice.uniform(-.045, .045, (count + 1, sides))[bed[:, 0]])
    x, y = (np.sign(way) * np.abs(way) ** .75 * far * half for way, half in zip((np.sin(angles), np.cos(angles)), size))
    z = up + (x * dip + dice.uniform(-.14, .14, sides) * out) * np.minimum(up / 3, 1)
    points = np.dstack([x + up * dip * -.3, y, z])
    if fallen:
        points = (points - (0, 0, size[2] / 2)) @ np.array(Euler(np.radians(fallen)).to_matrix()).T
        points[..., 2] -= points[..., 2].min() + size[2] * .42
        points[0, :, 2] = np.minimum(points[0, :, 2], -.4)
    points[..., :2] += at
    add_rock(points, tone * (light * dice.uniform(.9, 1, sides))[..., None], stone.crease)


def lump(at, size, seed, tone=OCHRE, sides=6):
    dice = np.random.default_rng(seed)
    angles = (np.arange(sides) + dice.uniform(-.3, .3, sides)) * math.tau / sides
    up, out = np.array([[-.4], [.35], [.88], [1]]), np.array([[.8], [1], [.62], [0]])
    far = out * dice.uniform(.78, 1.18, (4, sides))
    points = np.dstack([at[0] + np.sin(angles) * far * size[0], at[1] + np.cos(angles) * far * size[1],
                        (up + far * dice.uniform(-.18, .18, sides)) * size[2]])
    add_rock(points, np.multiply(tone, (.8 + .2 * up + 0 * far)[..., None]), 20)


def walls(stone, seed, dip=0):
    """A long one, a stepped one and a pillar."""
    def long():
        mass(stone, (0, -.4), (4.6, 2.4, 8), seed, 10, dip=dip)
        mass(stone, (-1.6, 1.2), (1.9, 1.2, 4.4), seed + 1, 6, dip=dip)

    def stepped():
        mass(stone, (-1, -.3), (2.8, 2.3, 8), seed + 10, dip=dip)
        mass(stone, (2, .2), (2.1, 1.9, 6.1), seed + 11, 7, dip=dip)

    def pillar():
        mass(stone, (0, 0), (2.3, 1.9, 8), seed + 20, 7, dip=dip)
    return long, stepped, pillar


def hoodoo():
    """A hard cap has kept the soft stone below it."""
    dice, sides = np.random.default_rng(4), 7
    profile = [(-.6, 2, RED), (1, 1.4, RED), (1.1, 1.25, OCHRE), (2.8, .9, OCHRE), (2.9, 1.1, RED), (3.7, 1, RED), (3.8, .8, CREAM),
               (5.6, .45, CREAM), (5.7, 1.3, RUST), (6.3, 1.55, RED), (6.9, 1.1, RED), (7.1, 0, OCHRE)]
    up, out, tone = (np.array(column)[:, None] for column in zip(*profile))
    angles, far = np.arange(sides) * math.tau / sides, out * dice.uniform(.85, 1.15, (len(profile), sides))
    x = np.sin(angles) * far * 1.15
    add_rock(np.dstack([x + .2 * np.sin(up), np.cos(angles) * far, up + x * .12]), tone + 0 * far[..., None], 25)


def rubble(stone):
    """Slabs of a wall that have come down on each other."""
    loose = stone._replace(tones=stone.tones[2:], ledges=.05, taper=.1, joint=.03, bulge=stone.bulge / 3)
    mass(loose, (-.1, 0), (1.35, 1, 1.7), 53, 7, 2, fallen=(-8, 14, 20))
    mass(loose, (1.3, .35), (.95, .8, 1), 57, 6, 1.4, fallen=(12, -27, -30))
    for at, size, number in (((-1.25, .85), (.5, .42, .5), 6), ((.5, -1.15), (.4, .3, .34), 7)):
        lump(at, size, number, stone.tones[number % 3 + 1], 5)


def solid_rubble(stone):
    """What one bumps into there."""
    mass(stone, (0, 0), (1.3, 1, 1.4), 5, 7, 3, .3)
    for number, (at, size) in enumerate([((1.5, .5), (.8, .7, .8)), ((-1, 1), (.6, .5, .5))]):
        lump(at, size, number + 6, stone.tones[2 - number], 6 - number)


def slabs(stone):
    """Bare rock that lies on the tableland in low steps."""
    for number, (at, size) in enumerate([((0, 0), (5, 3.8, 1.9)), ((-1.2, .4), (2.9, 2.3, 3.3)), ((4.2, 2.2), (2.8, 2.2, 1.2))]):
        mass(stone._replace(taper=.08), at, size, 140 + number, 7, 9)


def sawn(width, seed):
    """Courses of blocks as the saw has left them."""
    dice = np.random.default_rng(seed)
    for course in range(3):
        cuts = np.concatenate([[-1], np.sort(dice.uniform(-.5, .5, int(width > 2))), [1]]) * width
        for left, right in zip(cuts, cuts[1:]):
            block(((left + right) / 2, dice.uniform(-.12, .12) - course * .14, course * 2), ((right - left) / 2 - .02, 1.3, 1.98), dice)


def block(at, size, dice):
    corners = np.array([(-1, 1), (1, 1), (1, -1), (-1, -1)])
    rings = [np.column_stack([corners * np.maximum(np.subtract(size[:2], inset), 0) + at[:2], [at[2] + up] * 4])
             for inset, up in ((0, 0), (0, size[2] - .07), (.07, size[2]), (99, size[2]))]
    tone = np.array([(1, .97, .9), (.98, .9, .78), (.9, .86, .8), (.96, .84, .7)][dice.integers(4)])
    add_rock(np.array(rings), tone * np.array([.8, .97, 1, 1])[:, None, None] * np.ones((4, 4, 1)), 20)


ROCKS = {"hoodoo": hoodoo, "sawn1": lambda: sawn(3, 1), "sawn2": lambda: sawn(2.4, 5),
         "sawn3": lambda: sawn(1.4, 3), "sawn_block": lambda: block((0, 0, -.1), (1.3, .75, 1.4), np.random.default_rng(2)),
         "stone1": lambda: lump((0, 0), (.45, .36, .3), 1, (.74, .52, .38), 5), "stone2": lambda: lump((0, 0), (.42, .3, .22), 2, (.6, .38, .29), 5)}
for family, stone, seed, dip in (("crag", SANDSTONE, 30, 0), ("bluff", WASHED, 70, 0), ("fin", SHALE, 110, .45)):
    ROCKS.update({f"{family}{number}": shape for number, shape in enumerate(walls(stone, seed, dip), 1)})
    ROCKS.update({f"{family}_rubble": partial(rubble, stone), f"{family}_rubble_solid": partial(solid_rubble, stone),
                  f"{family}_slabs": partial(slabs, stone)})
for name, make in ROCKS.items():
    clear_scene()
    make()
    write_glb(name)
