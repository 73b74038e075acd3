"""The bunker that players build and stand in: breast-high walls under a heavy roof. "Door" sinks into the ground."""

from framing import Building, around, cut_corners, storeys
from stencils import Stencils


def breastwork(m, angle):
    m.plate([(1.78, -.3), (1.78, 1.14), (2.16, 1.14), (2.44, .2), (2.44, -.3)], 3.5, paint="grey", turn=(0, 0, angle))
    m.plate([(1.72, 1.10), (1.74, 1.22), (2.16, 1.22), (2.24, 1.10)], 3.5, paint="graphite", bevel=.015, turn=(0, 0, angle))
    for x in (-1.06, 0, 1.06):
        def aside(p):
            p.x += x
            return p
        m.plate([(2.34, .26), (2.12, 1.04), (2.26, 1.04), (2.50, .30)], 1.0, slope=.05, rim=.03, bevel=.012,
                turn=(0, 0, angle), shape=aside)


def corner(m, angle):
    m.plate([(2.36, -.3), (2.36, 2.5), (3.0, 2.5), (3.27, 1.62), (3.27, 1.05), (3.55, .25), (3.55, -.3)], .62, slope=.1,
            rim=.06, turn=(0, 0, angle))
    m.plate([(2.98, 2.3), (3.09, 2.32), (3.28, 1.72), (3.17, 1.70)], .30, paint="accent", bevel=.01, turn=(0, 0, angle))
    m.lamp((.08, .08, .44), around(3.41, angle, .64), (19, 0, angle))


def roof(m):
    storeys(m, [(cut_corners(4.5, 4.5, .5), 2.32), (cut_corners(4.7, 4.7, .55), 2.48)], "graphite")
    storeys(m, [(cut_corners(4.9, 4.9, .6), 2.46), (cut_corners(4.9, 4.9, .6), 2.58), (cut_corners(3.7, 3.7, .6), 2.96)],
            "shell", .04)
    for angle in (0, 90, 180, 270):
        m.plate([(1.5, 2.9), (1.5, 3.0), (1.88, 3.0), (2.49, 2.61), (2.49, 2.48), (2.4, 2.48)], 1.3, paint="accent",
                bevel=.015, turn=(0, 0, angle))
        m.box((1.2, .06, .05), around(2.31, angle, 2.39), "glow", 0, (0, 0, angle))
    m.lathe([(1.05, 2.9), (.95, 3.1), (.75, 3.1)], paint="graphite", axis="z", sides=8)
    m.lathe([(.72, 3.05), (.68, 3.18), (.3, 3.24)], paint="grey", axis="z", sides=8)
    m.box((.36, .07, .08), (0, 0, 3.27), "steel", .015)
    m.vent((.5, .08, .5), (1.2, 1.2, 2.98), (90, 0, 45), 3)
    m.strut((-1.3, -1.3, 2.9), (-1.3, -1.3, 3.8), .02, "graphite", 6)
    m.tube(.12, .12, (-1.3, -1.3, 3.0), "graphite", "z", 8)
    m.tube(.4, .05, (0, 0, 2.31), "glow", "z", 8, .01)


def door(m):
    m.part("Door", (0, -2, 0))
    m.box((3.3, .30, 1.5), (0, -2, .45), "graphite")
    for x in (-1.06, 0, 1.06):
        m.box((.98, .40, .62), (x, -2, .52), "grey")
    m.box((3.1, .36, .18), (0, -2, 1.0), "shell", .015)


def shelter():
    m = Building("shelter", fine=.028)
    storeys(m, [(cut_corners(5.3, 5.3, .6), -.5), (cut_corners(5.0, 5.0, .6), .04)], "deck")
    for angle in (0, 90, 270):
        breastwork(m, angle)
    for angle in (45, 135, 225, 315):
        corner(m, angle)
    roof(m)
    door(m)
    stencils = Stencils(m)
    stencils.number("top", (-1.15, 1.2), .36, "04")
    stencils.hazard("back", (0, 1.0), (2.9, .12), ("graphite", None), 12)
    for side in ("front", "left", "right"):
        stencils.number(side, (0, .66), .30, "04")
        m.bolts(side, [(x + u, z) for x in (-1.06, 1.06) for u in (-.34, .34) for z in (.44, .9)], .028)
    return stencils


shelter().export(has_levels=True)
