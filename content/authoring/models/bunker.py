"""A shelter for soldiers."""

from kit import Model
from stencils import Stencils


def bunker():
    m = Model("bunker", fine=.035)
    m.box((7.0, 5.6, .32), (0, 0, .12), "graphite", .06, top=(.97, .97))
    m.box((6.2, 4.8, 2.5), (0, 0, 1.5), "shell", .16, top=(.80, .76))
    m.plate([(-2.2, -2.0), (-2.75, -1.4), (-2.75, 1.4), (-2.2, 2.0), (2.2, 2.0), (2.75, 1.4), (2.75, -1.4),
             (2.2, -2.0)], .34, (0, 0, 2.86), "grey", "z", slope=.10, rim=.12)
    m.mirrored()
    # buttresses carry the roof
    for y in (1.0, -1.0):
        m.plate([(2.2, .25), (2.2, 3.0), (2.75, 3.0), (3.55, .25)], .46, (0, y * 1.55, 0), "shell", "y", slope=.09,
                rim=.06)
    m.plate([(1.35, .25), (1.35, 2.95), (1.85, 2.95), (1.85, .25)], 1.06, (0, 2.0, 0), "shell", "y", slope=.10, rim=.06)
    m.box((1.14, .34, .14), (2.45, 2.05, 1.80), "graphite", turn=(-13, 0, 0))
    m.lamp((.82, .10, .12), (2.45, 2.20, 1.80), (-13, 0, 0))
    m.vent((1.5, .16, .66), (2.93, 0, 1.35), (-14, 0, -90), 5)
    m.mirrored(False)
    # entrance
    m.box((3.0, .90, .42), (0, 2.20, 2.78), "shell", .07)
    m.box((2.4, .12, .16), (0, 2.66, 2.78), "accent", .02)
    m.box((2.7, .5, 2.4), (0, 2.02, 1.45), "graphite", .03)
    m.mirrored()
    m.box((1.12, .12, 2.18), (.575, 2.30, 1.36), "grey", .03)
    m.box((.74, .05, .62), (.60, 2.37, 1.92), "graphite", .02)
    m.box((.05, .06, 2.1), (1.22, 2.38, 1.36), "glow", 0)
    m.mirrored(False)
    m.plate([(2.2, .0), (2.2, .30), (2.7, .30), (3.5, .02), (3.5, .0)], 2.5, paint="graphite")
    # roof
    m.box((1.5, 1.2, .34), (-1.2, -.6, 3.18), "graphite", top=(.9, .9))
    m.vent((1.1, .10, .8), (-1.2, -.6, 3.36), (90, 0, 0), 5)
    m.tube(.34, .30, (1.5, -.9, 3.16), "graphite", "z", 12)
    m.strut((1.5, -.9, 3.2), (1.5, -.9, 4.9), .045, "steel", 8)
    for z in (3.9, 4.3, 4.7):
        m.box((.62 - (z - 3.9) * .4, .05, .05), (1.5, -.9, z), "graphite", 0)
    m.box((.07, .07, .12), (1.5, -.9, 4.96), "glow", 0)
    m.hose([(-.5, -.9, 3.12), (.2, -1.3, 3.16), (.9, -1.1, 3.10), (1.3, -.9, 3.12)], .07, steps=4)
    m.box((.9, .9, .10), (.5, .55, 3.08), "graphite", .02)
    m.box((.72, .72, .12), (.5, .55, 3.10), "shell", .03)
    for side in ("left", "right"):
        m.line(side, [(-2.2, .62), (2.2, .62)])
        m.line(side, [(-1.0, 2.3), (1.0, 2.3)])
    m.patch("right", (0, .95), (3.6, .50), "shell dim")
    m.patch("left", (0, .95), (3.6, .50), "shell dim")
    m.line("back", [(-2.3, .62), (2.3, .62)])
    m.line("back", [(0, .62), (0, 2.6)])
    m.frame("top", (-1.9, .9), (1.0, .9), cut=.15)
    m.frame("top", (1.9, .6), (.9, 1.4), cut=.15)
    m.bolts("front", [(-.95, .55), (.95, .55), (-.95, 2.3), (.95, 2.3)], .03)
    stencils = Stencils(m)
    stencils.number("front", (.60, 1.02), .30, "04", "shell")
    stencils.hazard("front", (0, .42), (2.2, .16), stripes=12)
    stencils.hazard("top", (0, 3.05), (2.2, .24), stripes=10)
    return stencils


bunker().export()
