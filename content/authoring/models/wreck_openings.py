"""Ways into and out of the rooms of the derelict ship, and the hole that struck it."""

import math
import random

from mathutils import Vector

from framing import DEEP_TEAL_LIGHT
from hard_export import export
from interior import Interior

BACK = (0, -1, 0)


def door():
    """A gate 5 m wide and 4.5 m high, in 6 m of wall. Its light means a way out."""
    m = Interior("wreck_door", .022, light=DEEP_TEAL_LIGHT)
    m.mirrored()
    m.plate([(2.5, 0), (2.5, 3.5), (1.75, 4.4), (0, 4.4), (0, 5), (3, 5), (3, 0)], .5, (0, .25, 0), "bulkhead dark", "y", bevel=0)
    m.plate([(2.42, 0), (2.42, 3.46), (1.7, 4.32), (0, 4.32), (0, 4.76), (1.9, 4.76), (2.84, 3.66), (2.84, 0)], .86, (0, .5, 0),
            "bulkhead pale", "y", slope=.12, rim=.06)
    m.box((.16, .3, 3.2), (2.66, .84, 1.75), "bulkhead dark", .02)
    m.box((.07, .05, 3.0), (2.66, 1.0, 1.75), "glow", 0)
    m.box((.6, .9, .5), (2.7, .55, .25), "bulkhead dark", .04)
    long = math.hypot(.72, .86)
    m.box((.05, .05, long), (2.26, .96, 4.07), "glow", 0, (0, -math.degrees(math.atan2(.72, .86)), 0))
    m.mirrored(False)
    m.box((3.2, .05, .05), (0, .96, 4.54), "glow", 0)
    for side in (-1, 1):
        m.hazard("front", (side * 2.63, .26), (.5, .3), ("scorched", "signal"), 3)
    return m.open_back(BACK)


def gate():
    """Bars a door, with slits through which one sees what lies behind. Its light means that nobody passes."""
    m = Interior("wreck_gate", .022, light=(.8, .035, .012))
    for number in range(7):
        z, half = .34 + number * .63, (2.5, 1.95)[number == 6]
        m.box((half * 2, .2, .47), (0, 0, z), "bulkhead pale" if number % 2 else "bulkhead", .03)
        m.mirrored()
        m.box((half - .72, .23, .1), (half / 2 + .18, 0, z), "glow", 0)
        m.mirrored(False)
    for x in (-1.5, 1.5):
        m.box((.3, .28, 4.3), (x, 0, 2.15), "bulkhead dark", .03)
    m.box((1, .4, 1.5), (0, 0, 1.92), "bulkhead dark", .06)
    m.box((.72, .44, .6), (0, 0, 2.15), "glow", .03)
    for side in ("front", "back"):
        m.hazard(side, (0, 1.44), (.84, .22), ("scorched", "signal"), 4)
    return m


def sign():
    """The plate above a door, for a pictogram on its front."""
    m = Interior("wreck_sign", .014, 256)
    m.box((2.7, .2, .86), (0, 0, 0), "bulkhead dark", .04)
    m.box((2.5, .06, .68), (0, .09, 0), "scorched", .01)
    for x in (-1.1, 1.1):
        m.bar((x, -.1, .3), (x, -.1, .9), .1, "bulkhead dark")
    return m


def breach():
    """12 m of wall, 7 m high, torn open by what struck the ship."""
    m, dice = Interior("wreck_breach", .035), random.Random(11)
    edge = []
    for step in range(22):
        turn = step * math.tau / 22
        reach = dice.uniform(.8, 1.12)
        edge.append(Vector((math.cos(turn) * 4.6 * reach, 0, 3.5 + math.sin(turn) * 2.7 * reach)))
    for number, (a, b) in enumerate(zip(edge, edge[1:] + edge[:1])):
        out_a, out_b = (Vector((max(-6, min(6, (p.x) * 3)), 0, max(0, min(7, 3.5 + (p.z - 3.5) * 3)))) for p in (a, b))
        corners = [(p.x, p.z) for p in (a, b, out_b, out_a)]
        m.plate(corners, .3, (0, .2 + .04 * (number % 3), 0), dice.choice(("bulkhead dark", "bulkhead", "bulkhead dark")), "y", bevel=0)
        middle, outward = (a + b) / 2, ((a + b) / 2 - Vector((0, 0, 3.5))).normalized()
        for _ in range(2):
            long, wide = dice.uniform(.5, 1.5), dice.uniform(.3, .8)
            m.plate([(-wide, 0), (wide, 0), (wide * dice.uniform(-.4, .6), long), (-wide * .6, long * dice.uniform(.4, .9))], .05,
                    middle + outward * .2 + Vector((0, dice.uniform(.3, .6), 0)), dice.choice(("bulkhead pale", "bulkhead", "scorched")), "y", bevel=0,
                    turn=(dice.uniform(-50, 60), math.degrees(math.atan2(-outward.x, -outward.z)) + dice.uniform(-25, 25), 0))
    for x in (-5.1, 5.1):
        m.panel((1.5, 2), (x, .4, 1.6), "bulkhead pale", .2, .2)
        m.panel((1.5, 1.3), (x, .4, 5.9), "bulkhead", .2, .2)
    for x, low, high, lean in ((-2, 4.9, 7, .5), (2, 5.2, 7, -.9), (-2, 0, 1.9, .7), (2, 0, 1.4, -.4)):
        foot = high if low > 3 else low
        m.bar((x, .4, foot), (x + lean, .9, low if low > 3 else high), .26, "bulkhead")
    for _ in range(7):
        x = dice.uniform(-3.6, 3.6)
        m.hose([(x, .4, 6.3), (x + .2, .6, 5.6), (x + dice.uniform(-.6, .6), .7, dice.uniform(3.6, 5.2))], dice.uniform(.025, .05), steps=3, sides=5)
    return m.open_back(BACK)


def viewport():
    """12 m of glass from knee to ceiling, 7 m high, which leans outwards above."""
    m = Interior("wreck_viewport", .03)
    m.plate([(0, 0), (0, .9), (.7, .8), (.95, .5), (.95, 0)], 12, paint="bulkhead dark")
    m.plate([(0, .86), (0, 1.02), (.74, .94), (.74, .78)], 11.6, paint="bulkhead pale")
    m.plate([(0, 6.5), (0, 7), (2.3, 7), (2.3, 6.84), (.5, 6.5)], 12, paint="bulkhead")
    m.mirrored()
    m.plate([(5.3, .9), (4.9, 1.4), (4.9, 5.9), (5.4, 6.6), (6, 6.6), (6, .9)], .7, (0, .35, 0), "bulkhead", "y", slope=.1, rim=.05)
    for x in (1.65, 4.9):
        m.plate([(0, .9), (.62, .9), (.34, 1.5), (.34, 5.8), (.9, 6.6), (0, 6.6)], .3, (x, 0, 0), "bulkhead pale")
    m.box((1.2, .05, .05), (3.2, .9, .66), "glow", 0)
    m.mirrored(False)
    for z in (2.5, 5.4):
        m.bar((-5, .14, z), (5, .14, z), .12, "bulkhead dark")
    m.box((11, .1, .06), (0, .7, 6.5), "glow", 0)
    m.hazard("front", (0, .26), (11, .2), ("scorched", "signal"), 50)
    return m.open_back(BACK)


for make in (door, gate, sign, breach, viewport):
    export(make(), has_levels=True)
