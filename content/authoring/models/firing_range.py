"""The range behind the training hall: its front wall, the hatches from which enemies come, and targets."""

import math

import baking
from hard_export import export
from hall_plan import CROWN, HALF, HIGH, SPRING, WIDE
from kit import Model
from nodes import maths
from paints import WARM_LIGHT

baking.dirt = lambda t, place, blotch, fine: maths(t, "ADD", maths(t, "MULTIPLY", blotch, .1), .92)


def range_front():
    """One comes in through it, and shoots away from it."""
    m = Model("range_front", fine=.03, light=WARM_LIGHT)
    m.mirrored()
    m.plate([(WIDE, 0), (WIDE, SPRING), (WIDE - 1.7, CROWN), (0, CROWN), (0, HIGH), (HALF, HIGH), (HALF, 0)], .6, (0, -.3, 0), "shell", "y", .05)
    m.plate([(WIDE + .02, 0), (WIDE + .02, SPRING + .02), (WIDE - 1.69, CROWN + .04), (0, CROWN + .04), (0, CROWN + .6), (WIDE - 1.4, CROWN + .6), (WIDE + .6, SPRING + .3), (WIDE + .6, 0)],
            .3, (0, .1, 0), "graphite", "y", .05)
    m.plate([(WIDE + .3, .1), (WIDE + .3, SPRING + .14), (WIDE - 1.56, CROWN + .3), (0, CROWN + .3), (0, CROWN + .4), (WIDE - 1.52, CROWN + .4), (WIDE + .4, SPRING + .18), (WIDE + .4, .1)],
            .05, (0, .27, 0), "cool glow", "y", 0)
    for x in (6.7, 8.9, 11.1):
        m.box((2, .14, 3.2), (x, .03, 2.3), "shell dim", .04)
        m.box((2, .14, 2.6), (x, .03, 5.4), "grey", .04)
        m.box((1.7, .1, .06), (x, .08, 4.0), "glow", 0)
    m.box((7, .24, .4), (8.6, .08, .25), "graphite", .04)
    m.box((12, .3, .5), (6, .1, 8.6), "graphite", .05)
    m.box((11.4, .1, .08), (6, .24, 8.6), "glow", 0)
    for x in (2, 5, 8):
        m.box((2.7, .16, 1.8), (x, .03, 10.1), "shell dim", .05)
    return m


def range_hatch():
    """Flush with the floor."""
    m = Model("range_hatch", fine=.012, texture=512)
    m.lathe([(1.9, -.02), (1.88, .03), (1.62, .035), (1.6, 0)], paint="graphite", axis="z", sides=40)
    m.lathe([(1.6, 0), (1.58, .022), (1.5, .022), (1.48, 0)], paint="glow", axis="z", sides=40)
    for number in range(8):
        turn = number * math.tau / 8
        ends = [(math.cos(turn + side) * radius, math.sin(turn + side) * radius) for side, radius in ((-.37, 1.45), (0, 1.47), (.37, 1.45), (.3, .22), (-.3, .22))]
        m.plate(ends, .03, (0, 0, .012), "grey" if number % 2 else "shell dim", "z", .01)
    m.lathe([(.2, .0), (.19, .034), (.05, .036)], paint="graphite", axis="z", sides=16)
    return m


def range_target():
    """It faces the shooter, and its middle is 1.5 m high."""
    m = Model("range_target", fine=.008, texture=512, light=WARM_LIGHT)
    m.lathe([(.42, 0), (.42, .04), (.36, .07), (.1, .09)], paint="graphite", axis="z", sides=24)
    m.plate([(-.16, .05), (-.1, 1.0), (-.04, 1.12), (.02, 1.1), (.0, .95), (.06, .05)], .14, (0, -.06, 0), "grey", slope=.02, rim=.02)
    m.box((.3, .1, .3), (0, -.1, 1.5), "graphite", .02)
    m.lathe([(.5, -.05), (.54, -.03), (.54, .03), (.5, .05), (.43, .05), (.43, .02)], (0, 0, 1.5), "shell", "y", 32)
    m.lathe([(.43, -.04), (.43, .03), (.3, .035), (.3, 0)], (0, 0, 1.5), "accent", "y", 32)
    m.lathe([(.3, 0), (.3, .035), (.16, .04), (.16, 0)], (0, 0, 1.5), "shell", "y", 32)
    m.lathe([(.15, 0), (.15, .05), (.02, .06)], (0, 0, 1.5), "glow", "y", 24)
    for angle in range(45, 360, 90):
        x, z = math.cos(math.radians(angle)), math.sin(math.radians(angle))
        m.box((.16, .13, .1), (x * .53, 0, 1.5 + z * .53), "graphite", .012, (0, 90 - angle, 0))
    return m


def range_island():
    """The edge of a bed of sand and stones, behind which one hides."""
    m = Model("range_island", fine=.016, texture=512, light=WARM_LIGHT)
    m.lathe([(2.12, -.1), (2.1, .34), (2.16, .42), (2.14, .5), (1.8, .55), (1.76, .3)], paint="shell", axis="z", sides=12)
    m.lathe([(2.13, .12), (2.14, .14), (2.14, .19), (2.12, .21)], paint="glow", axis="z", sides=12)
    m.lathe([(2.18, -.1), (2.18, .06), (2.1, .09)], paint="graphite", axis="z", sides=12)
    return m


for make in (range_front, range_hatch, range_target, range_island):
    export(make())
