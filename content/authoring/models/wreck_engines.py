"""What drove the derelict ship: its engines, and the cage of its reactor."""

import math

from mathutils import Vector

from framing import DEEP_TEAL_LIGHT
from hard_export import export
from interior import Interior
from shapes import rings_to_mesh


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


def torn_beam(m, places, thick):
    """A hollow upright that was torn off at the last of its places: its sides end there in tongues of unequal length,
    which bend outward around a burnt core, and wires hang out of it."""
    places, corners = [Vector(place) for place in places], [Vector(corner) * thick * .7 for corner in ((1, 0, 0), (0, 1, 0), (-1, 0, 0), (0, -1, 0))]
    m.put(rings_to_mesh([[place + corner for corner in corners] for place in places]), "bulkhead pale")
    end, way = places[-1], (places[-1] - places[-2]).normalized()
    m.bar(end, end + way * .05, thick * .85, "scorched")
    for side, (long, bent) in enumerate([(.66, .2), (.26, .04), (.48, .3), (.36, .1)]):
        left, right = corners[side], corners[(side + 1) % 4]
        out = (left + right).normalized()

        def across(share, narrow):
            middle = end + way * (long * share - .02) + out * bent * share ** 2
            edges = [middle + left.lerp(right, .5 + aside * narrow) for aside in (-.5, .5)]
            return [edges[0], edges[1], edges[1] - out * .04, edges[0] - out * .04]
        m.put(rings_to_mesh([across(0, 1), across(.45, .8), across(.75, .3 + side * .1), across(1, .05)]), "bulkhead pale")
    for aside, long in ((.05, .7), (-.04, .45)):
        root = end + Vector((aside, aside, 0))
        m.pipe([root, root + way * long * .6, root + way * long * .7 + Vector((aside * 5, -aside * 3, -long * .5))], .022, "signal" if aside > 0 else "scorched")


def reactor_cage():
    """Foot and head of what once was a reactor: 11 m high, and open where its heart beats."""
    m = Interior("reactor_cage", .035, light=DEEP_TEAL_LIGHT)
    m.drum([(4.2, 0), (4.0, .35), (3.2, .5), (3.0, 1.1), (2.5, 1.3)], paint="bulkhead", sides=12)
    m.drum([(2.5, 8.6), (3.0, 8.8), (3.0, 9.6), (3.6, 10.2), (3.6, 11)], paint="bulkhead", sides=12)
    m.band(4.06, .14, .26, paint="glow", sides=12)
    for number in range(6):
        turn = math.radians(number * 60 + 15)
        way = Vector((math.cos(turn), math.sin(turn), 0))
        foot, head = (way * 2.95 + Vector((0, 0, z)) for z in (.8, 9))
        if number == 1:     # one has given way
            torn_beam(m, [foot, way * 2.97 + Vector((0, 0, 2.4)), way * 3.1 + Vector((.08, 0, 3)), way * 3.5 + Vector((.3, 0, 3.8))], .34)
            torn_beam(m, [head, way * 2.97 + Vector((0, 0, 7.6)), way * 3.04 + Vector((.03, 0, 7.1))], .34)
        else:
            m.bar(foot, head, .34, "bulkhead pale")
        for z in (1.5, 8.4):
            m.box((.6, .6, .6), way * 2.95 + Vector((0, 0, z)), "bulkhead dark", .05, (0, 0, number * 60 + 15))
    return m


for make in (engine, reactor_cage):
    export(make(), has_levels=True)
