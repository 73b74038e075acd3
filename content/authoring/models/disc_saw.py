"""A saw as high as a house, which parts a quarry's walls into blocks. It runs on rails toward the stone that it faces."""

import math

from mathutils import Vector

from framing import arc, girder
from stencils import Stencils
from works import Works

HUB, RADIUS, TEETH = Vector((-.9, 1.5, 3.3)), 2.7, 22


def on_disc(angle, radius):
    return HUB + Vector((0, math.cos(math.radians(angle)), math.sin(math.radians(angle)))) * radius


def disc_saw():
    m = Works("disc_saw", .05)
    m.mirrored()
    m.box((.3, 8.4, .4), (1.9, 0, .1), "steel", .04)
    m.mirrored(False)
    for y in (-3.6, -1.2, 1.2, 3.6):
        m.box((4.8, .6, .3), (0, y, -.05), "graphite", .05)
    m.mirrored()
    for y in (-2.4, .4):
        m.tube(.42, .4, (1.9, y, .62), "graphite", "x", 12)
    m.mirrored(False)
    m.box((4.6, 4.4, .9), (0, -1, 1.15), "yellow", .12)
    # The mast beside the blade, its motor and its counterweight.
    girder(m, (1, -.6, 1.5), (1, .2, 7.4), (1.3, 1.5), "yellow")
    girder(m, (1, -2.9, 1.5), (1, .1, 6.9), (.6, .7), "yellow")
    m.box((2.2, 1.9, 1.6), (1, .3, 7.5), "graphite", .15)
    m.beacon((1, .3, 8.3), .24)
    m.box((2.1, 1.5, 1.5), (.6, 1, 3.3), "graphite", .2)
    m.tube(.55, 2.4, (-.1, *HUB[1:]), "steel", "x", 14)
    m.box((1.9, 1.5, 2), (-1.2, -2.3, 2.5), "accent", .15, top=(.9, .9))
    m.tube(.6, 1.6, (-1.2, -2.4, 4), "shell", "x", 12)
    # The blade, its teeth, and the guard over its back.
    m.lathe([(.1, -.07), (RADIUS - .2, -.07), (RADIUS, 0), (RADIUS - .2, .07), (.1, .07)], HUB, "steel", "x", 44)
    m.tube(.95, .34, HUB, "oxide", "x", 18)
    for number in range(TEETH):
        angle = number * 360 / TEETH
        m.box((.26, .5, .2), on_disc(angle, RADIUS), "graphite", 0, (angle + 65, 0, 0))
    arc(m, [(RADIUS + .15, -.34), (RADIUS + .45, -.34), (RADIUS + .45, .34), (RADIUS + .15, .34)], -115, 25, 12, HUB, "accent", turn=(0, 0, 90))
    m.pipe([(-1.2, -2.4, 4.6), (-1.2, -1.6, 6), HUB + Vector((0, .2, RADIUS + .7))], .09, "rubber")
    m.railing([(2.2, -3.1, 1.6), (2.2, .9, 1.6)])
    stencils = Stencils(m)
    stencils.hazard("back", (0, 1.15), (4, .5), ("graphite", None), 8)
    return stencils


disc_saw().export()
