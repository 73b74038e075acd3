"""What stands for a player or shows the way: a controller, the marks of the teleporter, and the beacon of the fallen."""

import math

from figure import Figure, Form, export_rigid, placed, table


def around(m, count, start=0):
    """Stands in so many turns about the vertical."""
    for i in range(count):
        yield m.on(placed(turn=(0, 0, start + i * 360 / count)))
    m.on(placed())


def arc(m, inner, outer, span, top, paint, bottom=0.0):
    """A piece of a flat ring, whose middle lies ahead."""
    steps = max(2, round(span / 9))
    turns = [math.radians(span * (i / steps - .5)) for i in range(steps + 1)]
    outline = [(math.sin(turn) * radius, math.cos(turn) * radius)
               for radius, way in ((outer, turns), (inner, turns[::-1])) for turn in way]
    m.plate(outline, top - bottom, (0, 0, (top + bottom) / 2), paint, "z", 0)


def controller():
    """For either hand. It points along y, and its origin is where the index rests."""
    m = Figure("controller", fine=.12, facet=15, texture=512)
    m.on(placed((0, .2, 0), (-58, 0, 0)))
    handle = Form("1,1.8,1.6,1.6 -2,1.7,2,1.8 -5,1.7,1.9,1.9 -8.4,1.5,1.6,1.7 -9.8,1,1.1,1.2 -10.2,.3,.4,.4", 2.3)
    m.loft(handle, "graphite", marks="|".join(f"seam:0,{v} 100,{v}" for v in range(42, 72, 4)))
    m.armour(handle, "-8.4,-40,40,-.5 -5,-58,58 -1.6,-62,62", "plate", 0, .16, marks="line:2,30 98,30|bolts:50,14")
    m.band(handle, -9.1, -8.5, "accent", .12)
    m.mirrored().armour(handle, "-4.6,92,128 -2.4,88,132", "plate dim", 0, .3)
    m.mirrored(False).on(placed((0, 1.2, 0), (-8, 0, 0)))
    head = Form("-1.7,1.4,1.6,2 -.8,2.5,2.8,3 .6,2.9,3.3,3.3 1.3,2.8,3.2,3.2 1.6,2.5,2.9,2.9", 2.3)
    m.loft(head, "plate", marks="line:0,42 100,42")
    m.band(head, .65, 1.05, "accent", .08)
    m.loft(Form("1.5,2.35,2.75,2.75 1.75,2.2,2.6,2.6", 2.3), "glass")
    m.lathe(table(".3,1.7 .3,2.4 .75,2.5 .8,2.8 .6,2.9 .4,2.8"), (0, 1, 0), "rubber", "z", 12)
    m.tube(1, .1, (0, 1, 1.76), "glow", "z", 16, 0)
    m.mirrored().tube(.48, .4, (.95, -1.1, 1.85), "plate", "z", 10, .08)
    m.mirrored(False).plate(table("1.4,-1 3,-.6 2.7,-1.8 2.9,-3 2.4,-3 1.6,-2.2"), 1.3, paint="accent", bevel=.15)
    m.film(head, "-.2,-20,20 .2,-22,22", lift=.06)
    return m


def teleport_marker():
    """Where the arc lands; it points the way that one will face."""
    m = Figure("teleport_marker", texture=128)
    for _ in around(m, 3, 60):
        arc(m, 38, 47, 104, 1, "graphite")
        arc(m, 40, 45, 101, 2, "glow", 1)
    for _ in around(m, 12):
        arc(m, 29, 34, 3, 1.5, "glow")
    for _ in around(m, 4, 45):
        arc(m, 6, 9, 64, 1.5, "glow")
    m.plate(table("0,78 -21,55 -13,49 0,62 13,49 21,55"), 1, (0, 0, .5), "graphite", "z", 0)
    m.plate(table("0,75 -18,55.2 -13.2,51.6 0,65 13.2,51.6 18,55.2"), 1, (0, 0, 1.5), "glow", "z", 0)
    return m


def teleport_point():
    """A place that the arc snaps to: a ring of light, and arrows that point down into it."""
    m = Figure("teleport_point", texture=128)
    for _ in around(m, 6):
        arc(m, 79, 91, 52, 1, "graphite")
        arc(m, 82, 88, 49, 2, "glow", 1)
        arc(m, 70, 72, 30, 1.5, "glow")
    for _ in around(m, 3, 30):
        for height, size in ((16, 1), (36, .8), (54, .6)):
            arrow = [(x * size, height + z * size) for x, z in table("0,0 15,12 15,19 0,7 -15,19 -15,12")]
            m.plate(arrow, 1.6, (0, 85, 0), "glow", "y", 0)
    return m


def player_beacon():
    """A tripod with a red light and a cross, over a player who waits for help. Its beam begins at 0.6 m."""
    m = Figure("player_beacon", fine=.4, facet=22, texture=512, second_light=(.9, .03, .07))
    hull = Form("12,3,3,3 17,7,7,7 26,9,9,9 40,9,9,9 45,7,7,7", 2)
    m.loft(hull, "graphite", 12)
    m.lathe(table("5,45 5,56"), paint="second glow", axis="z", sides=12)
    m.lathe(table("6,55 8,56 7.4,59 3.4,61 3,59.5"), paint="accent", axis="z", sides=12)
    m.band(hull, 42, 45.4, "accent", 1)
    for _ in around(m, 3):
        m.armour(hull, "19,-30,30,-2 26,-46,46 41,-46,46", "plate", .1, 1, marks="bolts:12,88 88,88|slot:36,14 64,14")
        m.film(hull, "27.5,-9,9 38,-9,9", lift=1.25)
        m.film(hull, "31.1,-28,28 34.4,-28,28", lift=1.3, across=4)
    for _ in around(m, 3, 60):
        m.joint(2.8, 4.4, (0, 10, 30), sides=8)
        m.plate(table("9,32 13,33 27,18 30,4 27,4 23,16"), 3.6, paint="plate", bevel=.5)
        m.piston((0, 6, 17), (0, 24, 15), 1.1)
        m.lathe(table("1,-5 4.6,0 4.6,1.6 2,5"), (0, 28.5, 0), "graphite", "z", 8)
        m.strut((0, 6.6, 44), (0, 6.6, 56), .7, "steel", 5)
    return m


for make in (controller, teleport_marker, teleport_point, player_beacon):
    export_rigid(make(), has_levels=False)
