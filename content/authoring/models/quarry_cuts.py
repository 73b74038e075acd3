"""What drills have left of a quarry's walls: courses of pale stone with the halves of their holes, a niche from which a
block was taken, and a face with a seam of iron. They are as large as the walls that the saw has left. Then what lies at
their feet: slabs that wait for the hauler, and spalls."""

import math

import numpy as np

from glb import clear_scene, write_glb
from land import add_land, ring_faces

WIDE, DEEP, COURSE, HOLE = 3, 1.3, 2, .17
CHALK, IVORY, ASH, RUST, EMBER = (1, 1, 1), (.95, .82, .64), (.66, .7, .74), (.5, .25, .16), (.82, .56, .38)


def outline(left, right, front, holes):
    """Along the front from left to right, with so many halves of holes, and back behind it. The last column is the light."""
    points = []
    for middle in np.linspace(left, right, 2 * holes + 1)[1::2]:
        points += [(middle + x * HOLE / 2, front - y * .07, light) for x, y, light in ((-1, 0, 1), (-.5, 1, .6), (.5, 1, .66), (1, 0, 1))]
    return np.array([(left, front, 1), *points, (right, front, 1), (right, -DEEP, 1), (left, -DEEP, 1)])


def block(left, right, foot, top, front, tone, holes=0):
    ring = outline(left + .02, right - .02, front, holes)
    rings = []
    for up, inset, light in ((foot, 0, .8), (top - .09, 0, 1), (top - .02, .07, 1)):
        x = np.clip(ring[:, 0], left + .02 + inset, right - .02 - inset)
        rings.append((x, ring[:, 1] - inset, np.full(len(x), up), ring[:, 2] * light))
    rings.append((np.full(len(ring), (left + right) / 2), np.full(len(ring), 0), np.full(len(ring), top - .02), np.ones(len(ring))))
    x, y, z, light = (np.array(column) for column in zip(*rings))
    add_land("Cut", np.dstack([x, y, z])[::-1], ring_faces(len(rings), len(ring)), (light[..., None] * tone)[::-1], "Rock", (.8, .7, .6), 20)


def drilled():
    block(-WIDE, WIDE, 0, COURSE, DEEP, ASH, 9)
    block(-WIDE, .6, COURSE, 2 * COURSE, DEEP - .1, CHALK, 6)
    block(.6, WIDE, COURSE, 2 * COURSE, DEEP - .24, IVORY)
    block(-WIDE, WIDE, 2 * COURSE, 3 * COURSE, DEEP - .3, CHALK, 9)


def niche():
    """The middle block is gone, and the next is half cut."""
    block(-WIDE, WIDE, 0, COURSE, DEEP + .1, IVORY)
    block(-WIDE, -1.3, COURSE, 2 * COURSE, DEEP - .1, CHALK, 3)
    block(-1.3, 1.1, COURSE, 2 * COURSE, -.5, ASH, 4)
    block(1.1, 1.9, COURSE, 2 * COURSE, DEEP - .1, IVORY)
    block(2.05, WIDE, COURSE, 2 * COURSE, DEEP - .1, IVORY)
    block(-WIDE, WIDE, 2 * COURSE, 3 * COURSE, DEEP - .25, CHALK, 9)


def seam():
    """A bed of iron runs through its middle. It is narrower, for walls beside lanes."""
    wide = 2.4
    block(-wide, wide, 0, COURSE, DEEP, EMBER, 7)
    block(-wide, -.4, COURSE, COURSE * 1.36, DEEP - .1, RUST)
    block(-.4, wide, COURSE, COURSE * 1.36, DEEP - .17, RUST)
    block(-wide, .8, COURSE * 1.36, COURSE * 2, DEEP - .14, EMBER)
    block(.8, wide, COURSE * 1.36, COURSE * 2, DEEP - .2, IVORY)
    block(-wide, wide, COURSE * 2, 3 * COURSE, DEEP - .3, IVORY, 7)


def slabs():
    """Two piles side by side, on beams."""
    for left, right, layers in ((-1.5, -.06, 3), (.06, 1.5, 2)):
        for layer in range(layers):
            foot = .12 + layer * .5
            block(left + .05 * (layer % 2), right - .07 * layer, foot, foot + .42, .95 - .06 * layer, (CHALK, IVORY, ASH)[layer], 3 * (layer % 2))
    for x in (-1.2, -.4, .4, 1.2):
        block(x - .12, x + .12, -.3, .12, 1.05, RUST)


def spalls():
    """Chips of all sizes, which thin out away from the wall at their back."""
    dice, sides = np.random.default_rng(7), 5
    for _ in range(34):
        size, x, y = .1 + .34 * dice.uniform() ** 3, dice.normal(0, 1.1), abs(dice.normal(0, .7))
        angles = (np.arange(sides) + dice.uniform(-.35, .35, sides)) * math.tau / sides
        up, out = np.array([[-.3], [.45], [.6]]), np.array([[1.1], [.85], [0]])
        far = out * dice.uniform(.7, 1.3, sides) * size
        points = np.dstack([x + np.sin(angles) * far, y + np.cos(angles) * far * .7, (up + dice.uniform(-.12, .12, sides)) * size + 0 * far])
        tone = np.array((CHALK, IVORY, ASH, IVORY)[dice.integers(4)]) * dice.uniform(.8, 1)
        add_land("Chip", points[::-1], ring_faces(3, sides), np.broadcast_to(tone, points.shape), "Rock", (.8, .7, .6), 20)


for make in (drilled, niche, seam, slabs, spalls):
    clear_scene()
    make()
    write_glb(f"quarry_{make.__name__}")
