"""What drove the derelict ship: its engines, and the cage of its reactor."""

import math

from mathutils import Vector

from framing import DEEP_TEAL_LIGHT
from hard_export import export
from interior import Interior


def engine():
    """A drive lies along its x, 9 m long and 5.4 m high."""
    m = Interior("wreck_engine", .035)
    y, z = 0, 2.75
    profile = [(1.2, -4.5), (1.7, -4.3), (2.1, -3.4), (2.1, -2.5)]
    m.lathe(profile, (0, y, z), "bulkhead", "x", 20)
    for at, wide, paint in ((-2.2, .5, "bulkhead dark"), (-1.2, 1.0, "bulkhead pale"), (.1, 1.1, "bulkhead pale"), (1.5, 1.1, "bulkhead pale"), (2.5, .5, "bulkhead dark")):
        m.lathe([(2.2, at - wide / 2), (2.34, at - wide / 2 + .08), (2.34, at + wide / 2 - .08), (2.2, at + wide / 2)], (0, y, z), paint, "x", 20)
    for at in (-1.83, -.58, .78, 2.15):
        m.lathe([(2.08, at - .12), (2.08, at + .12)], (0, y, z), "glow", "x", 20)
    m.lathe([(2.2, 2.8), (2.5, 3.1), (2.5, 3.5), (2.1, 4.5), (1.9, 4.5), (1.6, 3.4)], (0, y, z), "bulkhead dark", "x", 20)
    m.lathe([(1.56, 3.42), (.3, 3.3)], (0, y, z), "glow", "x", 20)
    for number in range(10):
        turn = number * math.tau / 10
        way = Vector((0, math.cos(turn), math.sin(turn)))
        m.bar(Vector((3.4, y, z)) + way * .3, Vector((3.7, y, z)) + way * 1.9, .16, "scorched")
    for x in (-3, 0, 2.6):
        m.plate([(-1.9, 0), (-1.5, 1.5), (1.5, 1.5), (1.9, 0)], .5, (x, 0, 0), "bulkhead dark", "x")
    for turn in (30, 75, 120, 165):
        way = Vector((0, math.cos(math.radians(turn)), math.sin(math.radians(turn))))
        m.bar(Vector((-3.3, y, z)) + way * 2.2, Vector((2.9, y, z)) + way * 2.5, .14, "oxide")
    for at in (-1.2, .1, 1.5):
        for turn in (12, 42, 138, 168, 200, 340):
            m.box((.62, .16, .5), (at, math.cos(math.radians(turn)) * 2.36, z + math.sin(math.radians(turn)) * 2.36), "bulkhead dark", .03, (turn - 90, 0, 0))
    for side in (-1, 1):
        m.pipe([(-4.1, side * 1.2, z - .6), (-4.1, side * 2.3, z - 1.2), (-2.6, side * 2.5, 1.1), (2.6, side * 2.5, 1.1), (2.9, side * 2.3, 2)], .13, "signal")
        m.panel((1.5, .8), (1.2 * side, side * 2.2, .75), "bulkhead pale", .3, .12, (0, 0, 0 if side > 0 else 180))
    m.number("front", (1.2, .75), .42, "02")
    return m


def reactor_cage():
    """Foot and head of what once was a reactor: 11 m high, and open where its heart beats."""
    m = Interior("reactor_cage", .035, light=DEEP_TEAL_LIGHT)
    m.drum([(4.2, 0), (4.0, .35), (3.2, .5), (3.0, 1.1), (2.5, 1.3)], paint="bulkhead", sides=12)
    m.drum([(2.5, 8.6), (3.0, 8.8), (3.0, 9.6), (3.6, 10.2), (3.6, 11)], paint="bulkhead", sides=12)
    m.band(4.06, .14, .26, paint="glow", sides=12)
    for number in range(6):
        turn = math.radians(number * 60 + 15)
        way = Vector((math.cos(turn), math.sin(turn), 0))
        if number == 1:     # one has given way
            m.bar(way * 2.9 + Vector((0, 0, 1)), way * 3.6 + Vector((.4, 0, 4)), .34, "bulkhead pale")
            continue
        m.bar(way * 2.95 + Vector((0, 0, .8)), way * 2.95 + Vector((0, 0, 9)), .34, "bulkhead pale")
        for z in (1.5, 8.4):
            m.box((.6, .6, .6), way * 2.95 + Vector((0, 0, z)), "bulkhead dark", .05, (0, 0, number * 60 + 15))
    return m


for make in (engine, reactor_cage):
    export(make(), has_levels=True)
