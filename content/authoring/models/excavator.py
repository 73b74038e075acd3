"""A machine that once ate mountains. It faces its wheel, and stands on crawlers 11 m wide."""

import math

from mathutils import Vector

from framing import arc, cut_corners, girder, storeys
from hard_export import export
from works import Works

AXLE, RIM, BUCKETS = Vector((0, 34, 15.5)), 7, 12
MAST = (0, -3, 27)


def crawler(m, x, y):
    outline = [(-5.2, .9), (-4.2, -.6), (4.2, -.6), (5.2, .9), (4.4, 2.5), (-4.4, 2.5)]
    m.plate([(y + along, up) for along, up in outline], 2.6, (x, 0, 0), "rubber")
    m.plate([(y + along * .8, .5 + up * .6) for along, up in outline], 2.9, (x, 0, 0), "yellow")
    for along in (-2.6, 0, 2.6):
        m.tube(.75, 3.1, (x, y + along, .95), "graphite", "x", 10)


def at_wheel(angle, radius):
    return AXLE + Vector((0, math.cos(math.radians(angle)), math.sin(math.radians(angle)))) * radius


def wheel(m):
    arc(m, [(RIM - 1.1, -.7), (RIM, -.7), (RIM, .7), (RIM - 1.1, .7)], 0, 360, 24, AXLE, "oxide", turn=(0, 0, 90))
    m.tube(1.5, 3.2, AXLE, "graphite", "x", 12)
    for number in range(BUCKETS):
        angle = number * 360 / BUCKETS
        m.bar(AXLE, at_wheel(angle, RIM - .8), .5, "oxide")
        m.box((2.6, 1.9, 2), at_wheel(angle, RIM + .8), "yellow", .1, (angle, 0, 0), top=(.85, .6))
        m.box((2.4, .9, .3), at_wheel(angle + 7, RIM + 1.9), "steel", 0, (angle + 20, 0, 0))


def excavator():
    m = Works("excavator", .12)
    m.mirrored()
    for y in (-6, 6):
        crawler(m, 4.4, y)
    girder(m, (0, -6, 2.6), (4.4, -6, 1.8), (1.2, 1.6), "graphite")
    girder(m, (0, 6, 2.6), (4.4, 6, 1.8), (1.2, 1.6), "graphite")
    m.mirrored(False)
    m.box((4, 15, 1.5), (0, 0, 3), "graphite", .2)
    m.drum([(4.6, 3.4), (5, 3.8), (5, 4.8), (4.4, 5.2)], paint="yellow", sides=18)
    storeys(m, [(cut_corners(9, 15, 1.2, (0, -2)), 5), (cut_corners(9, 15, 1.2, (0, -2)), 9), (cut_corners(7.4, 13, 1, (0, -2)), 10)], "shell")
    storeys(m, [(cut_corners(9.1, 15.1, 1.2, (0, -2)), 6), (cut_corners(9.1, 15.1, 1.2, (0, -2)), 7.1)], "petrol")
    for side in ("left", "right"):
        m.number(side, (-2, 8), 1.5, "4-19")
    m.mirrored()
    m.railing([(4.2, 5, 10), (4.2, -2, 10), (4.2, -9, 10)], width=.12)
    # The mast, and the ropes that carry both arms.
    girder(m, (3.2, -1, 9.5), (.8, *MAST[1:]), (.8, 1.1), "yellow")
    girder(m, (3.2, -8, 9.5), (.8, *MAST[1:]), (.7, .8), "yellow")
    m.bar((2.2, -3.2, 17), (2.2, -1.8, 17), .4, "yellow")
    for end in ((1.2, 27, 15.4), (1, 15, 13.6), (1.4, -25, 14.6)):
        m.strut((.7, *MAST[1:]), end, .11, "graphite", 4)
    m.mirrored(False)
    m.box((3, 1.6, 1.4), MAST, "graphite", .15)
    m.beacon((0, -3, 27.7), .45)
    # Forward to the wheel, back to the counterweight.
    m.truss((0, 5, 10.5), (0, 29, 15), 3.6, 2.4, 10, .42, "yellow")
    m.box((1.5, 25, .35), (0, 17, 12.6), "rubber", 0, (10.6, 0, 0))
    for x in (-1.5, 1.5):
        girder(m, (x, 27, 14.8), (x, 34.6, 15.5), (.5, 1.1), "yellow")
    wheel(m)
    m.truss((0, -8, 10.5), (0, -25, 13.5), 3.6, 2.8, 7, .42, "yellow")
    m.box((5.6, 5, 4.6), (0, -26, 12.6), "oxide", .3, top=(.9, .9))
    m.hazard("back", (0, 11.4), (4.6, .8), ("graphite", "yellow"), 9)
    # The driver's cabin hangs beside the arm; the spoil left by the other side.
    m.box((2.6, 3, 2.6), (3.4, 9, 10.6), "shell", .2, top=(.9, 1))
    m.box((2.3, 3.1, 1.2), (3.4, 9.1, 10.9), "glass", .05)
    m.truss((-4, -1, 8), (-21, -4, 11.5), 2.6, 1.6, 8, .3, "yellow")
    m.box((1.2, .9, 1.8), (-21.4, -4, 10.6), "graphite", .1)
    m.windows((0, 5.55, 8), 4, (1, .8), 1.5)
    return m


export(excavator())
