"""The outside of the derelict ship, as seen through its breaches and windows. Rooms may stand wall to wall, so above
the floor it is no thicker than a hand; the keel below has all the depth of the room above it."""

import math
import random

from mathutils import Vector

from framing import cut_corners
from hard_export import export
from interior import Interior

BACK, UP = (0, -1, 0), (0, 0, 1)
SKIN = .03


def skin(m, size, at=(0, 0)):
    m.box((size[0], SKIN, size[1]), (at[0], SKIN / 2, at[1] + size[1] / 2), "bulkhead dark", 0)


def armour(m, size, at, paint="bulkhead", cut=.2):
    """Without bevels, since it is never near."""
    m.plate(cut_corners(*size, cut), .07, (at[0], SKIN + .03, at[1]), paint, "y", bevel=0)


def plating():
    """6 m of wall, 5 m high."""
    m = Interior("wreck_hull", .02)
    skin(m, (6, 5))
    armour(m, (3.7, 1.9), (-1.05, 1.05), "bulkhead pale", .4)
    armour(m, (1.9, 1.9), (1.95, 1.05))
    armour(m, (1.9, 1.55), (-1.95, 4.15))
    armour(m, (3.7, 1.55), (1.05, 4.15), "bulkhead pale", .4)
    m.box((5.9, .06, .12), (0, SKIN + .03, 2.14), "signal", 0)
    # A row of cabins, where few lights are left.
    for number in range(7):
        x = -2.52 + number * .84
        m.box((.56, .05, .62), (x, SKIN + .02, 2.8), "bulkhead", 0)
        m.box((.34, .02, .4), (x, SKIN + .05, 2.8), "glow" if number in (1, 2, 5) else "glass", 0)
    m.frame("front", (-1.05, 1.05), (3.1, 1.4), cut=.3)
    m.frame("front", (1.05, 4.15), (3.1, 1.1), cut=.3)
    m.bolts("front", [(1.95 + a * .8, 1.05 + b * .8) for a in (-1, 1) for b in (-1, 1)], .04)
    return m.open_back(BACK)


def band():
    """6 m of what is above that, 2 m high."""
    m = Interior("wreck_hull_band", .02, 512)
    skin(m, (6, 2))
    armour(m, (2.8, 1.5), (-1.5, .95))
    armour(m, (1.3, 1.5), (.65, .95), "bulkhead dark")
    armour(m, (1.5, 1.5), (2.15, .95), "bulkhead pale")
    m.box((6, .08, .1), (0, SKIN + .03, 1.9), "bulkhead pale", 0)
    m.vent((1, .06, .9), (.65, SKIN + .1, .95), slats=5, frame="bulkhead", slat="bulkhead")
    m.line("front", [(-2.7, .5), (-.3, .5)])
    return m.open_back(BACK)


def keel():
    """6 m of what hangs below the floor, 6 m deep: tanks and pipes between frames."""
    m, dice = Interior("wreck_keel", .03), random.Random(5)
    m.box((6, .26, .9), (0, .01, -.45), "bulkhead", 0)
    m.box((5.9, .04, .1), (0, .14, -.16), "signal", 0)
    m.box((6, .1, 5), (0, -1.5, -3.4), "scorched", 0)
    for x in (-2.8, 0, 2.8):
        m.plate([(-1.5, -.9), (.04, -.9), (.04, -1.5), (-.45, -2.3), (-.45, -4.3), (-1.1, -6), (-1.5, -6)], .34, (x, 0, 0), "bulkhead dark", bevel=0)
        m.box((.12, .05, .3), (x, -.41, -3.2), "glow", 0)
    for x in (-1.4, 1.4):
        m.lathe([(.62, -1.15), (.62, 1.15)], (x, -.95, -2), "bulkhead pale", "x", 10)
        for side in (-.7, .7):
            m.lathe([(.66, -.06), (.66, .06)], (x + side, -.95, -2), "signal" if side > 0 else "bulkhead dark", "x", 10)
        m.plate(cut_corners(2.3, 1.3, .2), .3, (x, -.85, -3.6), "bulkhead" if x < 0 else "bulkhead pale", "y", bevel=0)
        m.box((2.2, .5, .9), (x, -1.15, -4.9), "bulkhead dark", 0)
    for z, radius in ((-2.85, .1), (-4.4, .14), (-5.55, .2)):
        m.lathe([(radius, -3), (radius, 3)], (0, -.72 - radius + dice.uniform(-.1, .1), z), "oxide" if radius < .2 else "bulkhead", "x", 6)
    return m.open_back(BACK, UP)


def around(name, wide, high, hole):
    """What surrounds a window; `hole` is half of its width, its foot and its head."""
    m, (half, low, top) = Interior(name, .02, 512), hole
    side = wide / 2 - half
    for size, at in (((wide, low), (0, 0)), ((wide, high - top), (0, top)), ((side, top - low), (-half - side / 2, low)), ((side, top - low), (half + side / 2, low))):
        skin(m, size, at)
    armour(m, (wide - .3, low - .2), (0, low / 2))
    for z in (low, top):
        m.box((half * 2 + .2, .07, .1), (0, SKIN + .03, z), "bulkhead pale", 0)
    for x in (-half, half):
        m.box((.1, .07, top - low), (x, SKIN + .03, (low + top) / 2), "bulkhead pale", 0)
    return m.open_back(BACK)


def wound():
    """12 m of wall, 7 m high, around a breach. It is closed behind, since its edge is also seen from within."""
    m, dice, edge = Interior("wreck_hull_breach", .03), random.Random(12), []
    for step in range(24):
        turn, reach = step * math.tau / 24, dice.uniform(.86, 1.04)
        edge.append(Vector((math.cos(turn) * 4.6 * reach, 0, 3.5 + math.sin(turn) * 2.7 * reach)))
    for number, (a, b) in enumerate(zip(edge, edge[1:] + edge[:1])):
        out_a, out_b = (Vector((max(-6, min(6, p.x * 3)), 0, max(0, min(7, 3.5 + (p.z - 3.5) * 3)))) for p in (a, b))
        m.plate([(p.x, p.z) for p in (a, b, out_b, out_a)], .04, (0, .02 + .02 * (number % 3), 0), ("bulkhead", "bulkhead dark", "bulkhead pale")[number * 5 % 3], "y", bevel=0)
        middle, outward = (a + b) / 2, ((a + b) / 2 - Vector((0, 0, 3.5))).normalized()
        m.plate([(-.5, 0), (.5, 0), (dice.uniform(-.3, .3), dice.uniform(.4, .9))], .03, middle + outward * .5 + Vector((0, .07, 0)), "scorched", "y", bevel=0,
                turn=(0, math.degrees(math.atan2(-outward.x, -outward.z)), 0))
    return m


for model in (plating(), band(), keel(), around("wreck_hull_window", 4, 5, (1.7, 1.1, 4.25)), around("wreck_hull_viewport", 12, 7, (5.3, .9, 6.6)), wound()):
    export(model, has_levels=True)
