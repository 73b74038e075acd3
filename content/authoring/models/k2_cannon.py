"""A battery that stands far off and fires at the sky: three long barrels on a fort, and a laser on each flank."""

import math

from mathutils import Vector

from framing import around, cut_corners, storeys
from hard_export import export
from machinery import SIDES, Machine, moved

TRUNNIONS, RAISED = Vector((0, 1.5, 9.5)), 32


def along(x, distance):
    return TRUNNIONS + Vector((x, distance * math.cos(math.radians(RAISED)), distance * math.sin(math.radians(RAISED))))


def fort(m):
    storeys(m, [(cut_corners(19, 19, 5.5), -3), (cut_corners(15, 15, 4.4), 4), (cut_corners(13, 13, 3.8), 4.6)], "grey")
    for angle in range(0, 360, 45):
        m.plate([(6, -3), (6, 5), (7.6, 5), (10.2, .8), (10.8, -3)], 2.2, slope=.4, rim=.25, turn=(0, 0, angle))
        m.lamp((.35, .3, 2.0), around(8.9, angle, 2.9), (32, 0, angle))
        for aside in (-2.1, 2.1):
            m.vent((1.3, .35, 1), Vector(around(7.82, angle, 3)) + Vector(around(aside, angle + 90, 0)), (16, 0, angle), 3)
    m.tube(5.4, 1.6, (0, 0, 5.3), "graphite", "z", 20)
    m.tube(5.45, .2, (0, 0, 5.5), "glow", "z", 20)
    m.plate([(-6, 6), (-7.2, 8.5), (-5.6, 11.6), (.2, 12), (3.2, 9), (4.6, 6)], 10, slope=1.3, rim=.7)
    m.box((5.6, 4.4, .3), (0, -2.7, 11.85), "accent", turn=(4, 0, 0))
    m.vent((4.5, .4, 1.8), (0, -6.5, 10), (-27, 0, 180), 4)
    m.strut((3, -5, 11), (3, -5, 17), .1, "graphite", 5)
    m.mirrored()
    m.joint(1.7, .8, (5.0, .3, 8.7))
    m.box((.2, 3.4, 1.0), (5.0, -3.9, 7.6), "accent")
    m.mirrored(False)
    for side in ("left", "right"):
        m.number(side, (-3.7, 9.6), 1.3, "02")


def barrel(m, number, x):
    turn = (RAISED, 0, 0)
    m.box((2.1, 5, 2.3), along(x, 1.5), "graphite", .3, turn)
    m.box((1.6, 7, 1.7), along(x, 7), "shell", .35, turn)
    m.box((1.7, 1.5, 1.8), along(x, 8.6), "accent", .35, turn)
    m.lathe([(.55, 10), (.45, 20), (.8, 20.2), (.8, 22), (.45, 22), (.4, 21)], along(x, 0), "graphite", sides=10,
            turn=turn)
    for distance in (11.5, 13, 14.5, 16):
        m.tube(.64, .3, along(x, distance), "glow", sides=10, turn=turn)
    m.spot(f"Muzzle.{number}", along(x, 22.3), turn=turn)


def k2_cannon():
    m = Machine("k2_cannon", fine=.1)
    fort(m)
    for number, x in enumerate((-2.5, 0, 2.5), 1):
        barrel(m, number, x)
    for side, flip in SIDES:
        at = (12.5, 3, 0)
        m.part("Base", flip=flip)
        m.lathe([(2.6, -3), (1.9, 2), (1.0, 3), (.9, 6)], at, "grey", "z", 8)
        for turn in range(0, 360, 90):
            m.plate([(1.2, -3), (1.2, 3.2), (1.7, 3.2), (2.9, .4), (3.1, -3)], .8, at, slope=.2, rim=.12, turn=(0, 0, turn + 45))
        m.tube(1.12, .5, moved(at, 0, 0, 4), "accent", "z", 8)
        m.tube(1.06, .16, moved(at, 0, 0, 5), "glow", "z", 8)
        m.lathe([(.7, 5.6), (1.5, 6.4), (1.5, 7.4), (.7, 8.2)], at, "shell", "z", 8)
        m.muzzle(.5, 3, moved(at, 0, 2, 6.9), sides=8)
        m.tube(.32, .2, moved(at, 0, 3.3, 6.9), "glow", sides=8)
        m.side_spot("Laser" + side, moved(at, 0, 3.6, 6.9), None)
    return m


export(k2_cannon())
