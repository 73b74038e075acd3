"""What drills have left of a quarry's walls: courses of pale stone with the halves of their holes, a niche from which a
block was taken, and a face with a seam of iron. They are as large as the walls that the saw has left."""

import numpy as np

from glb import clear_scene, write_glb
from land import add_land, ring_faces

WIDE, DEEP, COURSE, HOLE = 3, 1.3, 2, .17
CHALK, IVORY, ASH, RUST, EMBER = (1, 1, 1), (.95, .82, .64), (.66, .7, .74), (.4, .17, .11), (.66, .34, .2)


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
    """Rust has run down from the bed of iron in its middle. It is narrower, for walls beside lanes."""
    wide = 2.4
    block(-wide, wide, 0, COURSE * .8, DEEP, EMBER, 6)
    block(-wide, -.4, COURSE * .8, COURSE * 1.5, DEEP - .05, RUST)
    block(-.4, wide, COURSE * .8, COURSE * 1.5, DEEP - .14, RUST)
    block(-wide, wide, COURSE * 1.5, COURSE * 2.3, DEEP - .2, EMBER, 7)
    block(-wide, .8, COURSE * 2.3, 3 * COURSE, DEEP - .3, IVORY)
    block(.8, wide, COURSE * 2.3, 3 * COURSE, DEEP - .4, EMBER)


for make in (drilled, niche, seam):
    clear_scene()
    make()
    write_glb(f"quarry_{make.__name__}")
