"""A mining truck, left where it stood when the swarm came."""

from stencils import Stencils
from works import Works

WHEEL = 1.15


def wheel(m, y):
    at = (1.85, y, WHEEL - .08)
    m.lathe([(.6, -.45), (1, -.48), (WHEEL, -.3), (WHEEL, .3), (1, .48), (.62, .45), (.55, .25)], at, "rubber", "x", 14)
    m.lathe([(.58, .2), (.3, .34), (.24, .5)], at, "yellow", "x", 10)
    for angle in range(0, 180, 30):
        m.box((.7, .24, WHEEL * 2 + .1), at, "rubber", 0, (angle, 0, 0))


def hauler():
    m = Works("hauler", .035)
    m.box((2.6, 7.4, 1.1), (0, 0, 1.4), "graphite")
    m.mirrored()
    for y in (2.4, -.6, -3):
        wheel(m, y)
    m.plate([(1.4, 2.9), (-2.6, 2.7), (-4.6, 3.7), (-4.6, 4.4), (1.4, 4.9)], .2, (2.05, 0, 0), "yellow")
    for y in (.6, -.7, -2, -3.3):
        m.box((.2, .26, 1.5 + y * .15), (2.2, y, 3.85), "yellow", turn=(-10, 0, 0))
    m.plate([(1.1, 2.2), (1.4, 2.6), (3.6, 2.6), (4.1, 1.9), (3.9, 1.8), (3.5, 2.35), (1.4, 2.35)], 1.2, (1.75, 0, 0), "yellow")
    m.lamp((.5, .12, .22), (1.7, 4.02, 2.05))
    m.piston((.9, -.2, 1.8), (1.2, .9, 3), .16)
    m.mirrored(False)
    m.plate([(1.4, 4.9), (1.2, 2.9), (-2.6, 2.7), (-4.6, 3.7), (-4.6, 3.5), (-2.6, 2.45), (1.45, 2.65), (1.65, 4.7), (3.9, 4.85), (3.9, 5.05)],
            4.1, paint="yellow")
    m.box((2.3, 2.4, 1.5), (0, 3.05, 1.9), "yellow", .12)
    m.vent((1.7, .16, .9), (0, 4.28, 1.95))
    m.box((4.2, .4, .5), (0, 4.3, .95), "graphite")
    m.box((2, 1.9, 1.7), (-.9, 2.75, 3.5), "shell", .16, top=(.92, .85))
    m.box((1.66, 1.82, .7), (-.9, 2.76, 3.78), "glass", .04, top=(.97, .93))
    m.box((1.98, 1.3, .6), (-.9, 2.76, 3.78), "glass", .04, top=(.97, .93))
    m.railing([(.3, 3.6, 2.6), (2.2, 3.6, 2.6), (2.2, 1.8, 2.6)], "graphite")
    m.tube(.16, 2, (1, 2, 3.5), "steel", "z", 8)
    for number, (x, y) in enumerate([(-.8, 0), (.9, -.3), (0, -1.6), (-.9, -2.7), (.9, -2.6)]):
        m.rock((2.1, 2.2, 2.6), (x, y, 4.1), number, "canvas", 16)
    stencils = Stencils(m)
    stencils.hazard("front", (0, .95), (3.8, .3), ("graphite", "yellow"), 12)
    stencils.number("front", (-.9, 3.05), .4, "31")
    return stencils


hauler().export(has_levels=True)
