"""Missiles against what flies: two tilted boxes on a three-legged stand. "Yaw" turns, "Pitch" rises on it."""

import math

from mathutils import Euler

from framing import Building, around, cut_corners
from stencils import Stencils

AXLE = 1.42


def stand(m):
    m.lathe([(.80, -.3), (.72, .16), (.66, .2)], paint="graphite", axis="z", sides=6, turn=(0, 0, 30))
    m.lathe([(.64, .18), (.60, .36), (.46, .52), (.40, .52)], paint="shell", axis="z", sides=6, turn=(0, 0, 30))
    for angle in (60, 180, 300):
        m.plate([(.36, .02), (.36, .50), (.56, .50), (1.12, .22), (1.12, .08)], .26, slope=.05, rim=.03, turn=(0, 0, angle))
        m.plate([(.60, .45), (.61, .50), (1.0, .305), (.99, .26)], .14, paint="accent", bevel=.008, turn=(0, 0, angle))
        m.tube(.09, .30, around(1.14, angle, .2), "graphite", "z", 8)
        m.lathe([(.26, -.2), (.22, .05), (.12, .09)], around(1.14, angle, 0), "graphite", "z", 8)
        m.lamp((.24, .05, .04), around(.55, angle + 60, .28), (10, 0, angle + 60))
    m.tube(.42, .08, (0, 0, .55), "graphite", "z", 16)


def mount(m):
    m.part("Yaw", (0, 0, .6))
    m.tube(.36, .12, (0, 0, .65), "grey", "z", 16)
    m.plate([(-.40, .68), (-.34, 1.0), (-.20, 1.56), (.16, 1.56), (.24, 1.0), (.36, .68)], .34, slope=.05, rim=.04)
    m.box((.56, .34, .26), (0, -.30, .83), "graphite", top=(.85, .8))
    m.lamp((.05, .04, .26), (0, .275, .92), (20, 0, 0))
    m.mirrored()
    m.piston((.21, .2, .7), (.21, .02, 1.3), .045)
    m.mirrored(False)


def boxes(m):
    m.part("Pitch", (0, 0, AXLE), "Yaw")
    m.turns["Pitch"] = Euler((math.radians(25), 0, 0))
    m.joint(.15, .60, (0, 0, AXLE))
    m.mirrored()
    middle = (.52, AXLE + .08)
    m.plate(cut_corners(.60, .84, .09, middle), 1.40, (0, .12, 0), axis="y", slope=.05, rim=.025)
    m.plate(cut_corners(.65, .89, .10, middle), .14, (0, .78, 0), "graphite", "y")
    m.plate(cut_corners(.54, .78, .09, middle), .14, (0, -.62, 0), "graphite", "y")
    m.plate(cut_corners(.635, .875, .095, middle), .36, (0, .40, 0), "accent", "y", .008)
    for x in (middle[0] - .135, middle[0] + .135):
        for z in (middle[1] - .26, middle[1], middle[1] + .26):
            m.lathe([(.112, .84), (.112, .875), (.095, .875)], (x, 0, z), "grey", sides=10)
            m.lathe([(.088, .87), (.078, .96), (.048, 1.03)], (x, 0, z), "shell", sides=10)
            m.lathe([(.048, 1.03), (.008, 1.09)], (x, 0, z), "glow", sides=6)
            m.lathe([(.10, -.68), (.11, -.75), (.085, -.75), (.06, -.70)], (x, 0, z), "steel", sides=8)
    m.joint(.15, .06, (.83, -.12, AXLE + .02))
    m.mirrored(False)
    # the seeker looks out between the boxes
    m.box((.26, .60, .26), (0, .14, AXLE + .42), "graphite", top=(.8, .85))
    m.tube(.10, .10, (0, .46, AXLE + .42), "shell", sides=12)
    m.tube(.07, .11, (0, .465, AXLE + .42), "glow", sides=10, bevel=.004)
    m.box((.46, .20, .10), (0, -.02, AXLE + .26), "grey")
    m.spot("Muzzle.L", (-middle[0], 1.1, middle[1]), "Pitch")
    m.spot("Muzzle.R", (middle[0], 1.1, middle[1]), "Pitch")
    stencils = Stencils(m)
    for side, x in (("left", -middle[0]), ("right", middle[0])):
        stencils.number(side, (-.34, AXLE + .27), .13, "06")
        stencils.hazard(side, (-.17, AXLE - .19), (.6, .07), stripes=6)
        m.bolts(side, [(.12, AXLE + .34), (.12, AXLE + .02)], .015)
        m.frame("top", (x, -.18), (.30, .56), cut=.05)
        m.bolts("top", [(x + u, y) for u in (-.17, .17) for y in (-.49, .15)], .014)
    return stencils


def sam():
    m = Building("sam", fine=.015)
    stand(m)
    mount(m)
    return boxes(m)


sam().export(has_levels=True)
