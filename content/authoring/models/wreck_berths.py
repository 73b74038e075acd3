"""Where the crew of the derelict ship slept and ate, and what it grew."""

import random

from framing import cut_corners
from hard_export import export
from interior import BLOOM_LIGHT, FROST_LIGHT, Interior


def cryo_pod():
    """It leans against the wall behind it, and somebody is still inside."""
    m = Interior("cryo_pod", .014, 512, FROST_LIGHT)
    m.plate(cut_corners(1.5, 2.9, .34, (0, 1.5)), .9, (0, .45, 0), "bulkhead pale", "y", slope=.2, rim=.12)
    m.plate(cut_corners(1.06, 2.3, .3, (0, 1.6)), .1, (0, .9, 0), "scorched", "y", bevel=0)
    m.plate(cut_corners(.94, 2.14, .28, (0, 1.6)), .04, (0, .95, 0), "glow", "y", bevel=0)
    # The sleeper is a shape before the light.
    m.lathe([(.01, -.17), (.13, -.1), (.14, .06), (.01, .17)], (0, .99, 2.26), "scorched", "z", 8)
    m.plate([(-.1, 1.95), (-.27, 1.86), (-.25, 1.2), (-.15, .72), (.15, .72), (.25, 1.2), (.27, 1.86), (.1, 1.95)], .05, (0, .99, 0), "scorched", "y", bevel=0)
    m.mirrored()
    m.bar((.5, .98, .55), (.5, .98, 2.62), .07, "bulkhead dark")
    m.hose([(.6, .3, 2.9), (.7, .3, 3.3), (.6, .1, 3.7)], .06, steps=3, sides=6)
    m.mirrored(False)
    m.box((1.7, 1.2, .3), (0, .6, .15), "bulkhead dark", .04)
    m.box((.5, .1, .24), (0, 1.0, .44), "bulkhead dark")
    m.box((.3, .03, .05), (0, 1.06, .46), "glow", 0)
    for z in (1.1, 1.6, 2.1):
        m.bar((-.5, .99, z), (.5, .99, z), .04, "bulkhead dark")
    return m


def planter():
    """Three shelves of seedlings' trays, 4 m long, with lamps below each."""
    m = Interior("planter", .018, 512, BLOOM_LIGHT)
    for x in (-1.94, 1.94):
        for y in (-.5, .5):
            m.bar((x, y, 0), (x, y, 3.1), .1, "bulkhead")
    for z in (.45, 1.4, 2.35):
        m.box((3.9, 1.16, .26), (0, 0, z), "bulkhead pale", .03)
        m.box((3.7, .96, .06), (0, 0, z + .12), "scorched", 0)
    for z in (1.22, 2.17, 3.06):
        m.box((3.7, .3, .07), (0, 0, z), "bulkhead dark")
        m.box((3.5, .16, .05), (0, 0, z - .04), "glow", 0)
    m.pipe([(-1.9, .62, .2), (-1.9, .62, 2.9), (1.9, .62, 2.9)], .05, "petrol")
    return m


def bunks():
    m = Interior("bunks", .016, 512)
    m.plate(cut_corners(2.5, 3.1, .2, (0, 1.55)), 1.3, (0, .65, 0), "bulkhead dark", "y", bevel=.03)
    for z in (.9, 2.25):
        m.panel((2.26, 1.2), (0, 1.3, z), "bulkhead pale", .08, .2)
        m.panel((2.02, .96), (0, 1.335, z), "scorched", .04, .18)
        m.box((1.9, .1, .2), (0, 1.38, z - .36), "canvas", .03)
        m.box((.5, .12, .16), (-.66, 1.4, z - .2), "shell", .04)
        m.box((1.1, .03, .04), (.2, 1.37, z + .38), "glow", 0)
    m.box((1.3, .3, .14), (.4, 1.5, .5), "petrol", .03, (16, 0, 6))
    for z in (.5, 1.0, 1.5, 2.0):
        m.bar((1.1, 1.48, z), (1.4, 1.48, z), .05, "signal")
    for x in (1.1, 1.4):
        m.bar((x, 1.48, .2), (x, 1.48, 2.2), .05, "signal")
    return m


def mess_table():
    m = Interior("mess_table", .014, 512)
    m.box((3.0, 1.1, .1), (0, 0, .86), "bulkhead pale", .03)
    m.box((2.2, .3, .8), (0, 0, .42), "bulkhead dark")
    for y in (-1, 1):
        m.box((2.8, .42, .1), (0, y, .5), "petrol", .03)
        m.box((2.0, .16, .46), (0, y, .23), "bulkhead dark")
    dice = random.Random(2)
    for _ in range(7):
        m.lathe([(.06, 0), (.07, .13)], (dice.uniform(-1.3, 1.3), dice.uniform(-.4, .4), .91), dice.choice(("signal", "shell", "oxide")), "z", 7)
    m.box((.5, .34, .04), (.6, .1, .93), "shell", .01, (0, 0, 24))
    return m


for make in (cryo_pod, planter, bunks, mess_table):
    export(make(), has_levels=True)
