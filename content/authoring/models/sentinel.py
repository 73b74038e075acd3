"""The eye that guards a hive."""

import math

import numpy as np

from chitin import Body, INK, PLUM, VIOLET, WHITE, grow
from chitin_skin import EYE_MAGENTA, GLOW_MAGENTA, LIMB, SKIN, VENT_MAGENTA
from curves import unit


def sentinel():
    """A tall eye in a crescent of horns. It does not walk; it watches, and then it burns."""
    body = Body("sentinel")
    tint, limb = (INK, VIOLET, PLUM), (INK, VIOLET)
    eye = np.array((0, -.08, 3.75))
    for i in range(3):                                         # three strands twist into one stem
        turn = lambda a, r, z: (math.cos(a + i * 2.094 + .52) * r, math.sin(a + i * 2.094 + .52) * r, z)
        body.tube([turn(-.5, 1.25, -.05), turn(-.2, .62, .30), turn(.4, .24, 1.1), turn(1.5, .17, 1.9),
                   turn(2.6, .20, 2.7), turn(3.1, .34, 3.1)],
                  [.10, .26, .24, .18, .16, .20, .06], "stem", LIMB, limb, 7, 15, 1, .3, up=turn(0, 1, 0))
        body.horn(turn(-.25, .70, .40), turn(-.3, 1.12, .85), .10, "stem", bend=(0, 0, -.07), sides=5, rows=4)
    body.tube([(0, 0, .9), (0, 0, 3.1)], [.05, .13, .12, .05], "stem", GLOW_MAGENTA, WHITE, 6, 6,
              up=(0, 1, 0))
    body.tube([eye + (0, .62, -.02), eye + (0, .2, 0), eye + (0, -.3, 0)], [.12, .56, .64, .50], "eye",
              SKIN, INK, 12, 7)
    body.orb(eye + (0, -.12, 0), .52, "eye", EYE_MAGENTA, squash=.86, sides=16, rows=8)
    body.plate([eye + (0, -.66, .34), eye + (0, -.25, .34), eye + (0, .5, .16)], [.40, .66, .44],
               [.20, .40, .36], "lid top", tint=tint,
               chevron=.45, barbs=.2, keel=.25, across=10, rows=6)
    body.plate([eye + (0, -.60, -.36), eye + (0, -.25, -.34), eye + (0, .5, -.16)], [.34, .60, .42],
               [.16, .34, .32], "lid low", tint=tint,
               up=(0, 0, -1), chevron=.35, barbs=.15, keel=.25, across=10, rows=6)
    with body.both_sides():
        body.tube([(.10, .10, 2.85), (.80, .16, 3.05), (1.22, .10, 3.85), (.98, .02, 4.75), (.34, -.05, 5.45)],
                  [.12, .24, .27, .22, .13, 0], "horns", LIMB, tint, 8, 13, 1.25, .3, up=(0, .2, -1))
        for i, (x, z) in enumerate(((1.06, 3.15), (1.40, 3.80), (1.28, 4.45))):
            root = np.array((x - .10, .1, z))
            body.horn(root, root + unit((x, .25, z - 3.8)) * (.50, .62, .50)[i], .10, "horns",
                      bend=(0, 0, .05), sides=5, rows=4)
        body.plate([(.72, .06, 2.98), (1.12, .06, 3.30), (1.32, .04, 3.95)], [.16, .24, .16], [.16, .22, .15],
                   "horns", VENT_MAGENTA,
                   tint, up=(1, 0, -.6), chevron=.12, across=6)
    return [body.build(ground=True)]


grow(sentinel)
