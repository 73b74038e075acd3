"""The freighter that the glacier has caught, 125 m long. It lies with its nose up, and its icicles hang to match."""

import math
import random

from hard_export import export
from polar import PolarBuilding

PITCH = math.radians(15)
DOWN = (0, -math.sin(PITCH), -math.cos(PITCH))
BAYS, BAY = 4, 13.5
# Strokes in a box of 1 by 2.
LETTERS = {"K": [(0, 0, 0, 2), (0, .75, 1, 2), (.35, 1.15, 1, 0)], "-": [(.15, .9, .85, .9)],
           "4": [(.8, 0, .8, 2), (.8, 2, 0, .6), (0, .6, 1.1, .6)], "1": [(.6, 0, .6, 2), (.6, 2, .15, 1.55)]}

m, dice = PolarBuilding("freighter", .14), random.Random(4)


def plated(first, last, paints):
    """Rings of plates with gaps between them, over a dark core."""
    def rib(share):
        return [a + (b - a) * share for a, b in zip(first, last)]
    for number, paint in enumerate(paints):
        m.body([rib((number + end) / len(paints)) for end in (.015, .985)], paint)
    m.body([(y, wide - .7, high - .7, middle) for y, wide, high, middle in (first, last)], "graphite", bevel=0)


def name(side):
    for place, letter in enumerate("K-41"):
        for u, v, to_u, to_v in LETTERS[letter]:
            across, up = side * (to_u - u) * 2.5, (to_v - v) * 2.6
            middle = side * 9.5, 31 + side * ((place - 2) * 3.6 + .5 + u * 2.5) + across / 2, v * 2.6 - 3 + up / 2
            m.box((.3 + dice.uniform(0, .1), math.hypot(across, up) + .3, .75), middle, "polar white", 0, (math.degrees(math.atan2(up, across)), 0, 0))


def bow():
    plated((18, 13, 12, 0), (22, 19, 18, 0), ["grey"])
    plated((22, 19, 18, 0), (40, 19, 18, 0), ["hull"] * 3)
    plated((40, 19.3, 18.3, 0), (43, 19.3, 18.3, 0), ["polar white"])
    plated((43, 19, 18, 0), (53, 17, 12, -1.5), ["hull", "hull dark"])
    plated((53, 17, 12, -1.5), (59, 13, 5, -3.4), ["grey"])
    m.body([(44, 21, 2.2, -4.8), (65, 15, 1.5, -4.4)], "polar white")
    m.body([(42, 14, 4, -7.5), (61, 10, 2, -5.8)], "graphite")
    m.body([(22, 9, 6, 11), (33, 9, 6, 11), (39, 8, 1, 9)], "grey", .12)
    m.body([(25, 15, 3.4, 15), (36, 15, 3.4, 15), (39.5, 13, 1.2, 15.8)], "polar white", .18)
    m.box((15.2, 8, 1.4), (0, 31.4, 15.1), "graphite", 0)
    for x, y, high in ((2, 28, 10), (-2, 30, 6), (0, 26.5, 4)):
        m.strut((x, y, 16), (x, y, 17 + high), .16, "graphite", 4)
    m.tube(.4, .8, (2, 28, 27), "glow", "z", 6)
    for side in (-1, 1):
        name(side)
    m.mirrored()
    m.box((.3, 16, 1.1), (9.5, 31, 3.8), "graphite", 0)
    for pane in range(6):
        m.box((.12, .9, .8), (7.62, 28.4 + pane * 1.2, 15.1), "glow", 0)
    for pane in (0, 1, 2, 4, 5, 8, 10, 11):
        m.box((.12, .7, .55), (9.68, 24 + pane * 1.27, 3.8), "glow", 0)
    for y in range(24, 40, 3):
        m.box((.5, 1.8, 3), (7.3, y, -6.8), "graphite", 0, (0, 45, 0))
    for y in (45, 47.2, 49.4):
        m.box((.8, 1.2, 3), (9.3 - (y - 43) * .1, y, .2 - (y - 45) * .2), "graphite", 0)
    m.mirrored(False)


def hold():
    start = 18 - BAYS * BAY
    m.box((6, BAYS * BAY, 8), (0, start + BAYS * BAY / 2, -1), "graphite")
    m.body([(start, 15, 3, -5.8), (20, 15, 3, -5.8)], "hull dark")
    for bay in range(BAYS):
        y = start + bay * BAY
        m.body([(y, 17.5, 17, 1.4), (y + 1.2, 17.5, 17, 1.4)], "polar white", .18)
        for side in (-1, 1):
            for tier in range(dice.choice((2, 3, 3))):
                paint, at = dice.choice(("yellow", "harbour", "hull", "shell")), (side * 5.6, y + 7.3, tier * 4 - 2.2)
                m.box((4.4, 11, 3.8), at, paint)
                for rib in range(-3, 4):
                    m.box((.3, .6, 3), (side * 7.85, at[1] + rib * 1.4, at[2]), paint, 0)
    m.mirrored()
    m.bar((5.5, start, 9.5), (5.5, 22, 9), .8, "shell")
    m.strut((7.9, start, -4.6), (7.9, 20, -4.6), .55, "steel", 6)
    m.mirrored(False)


def engine(at, size):
    for paint, profile in [("graphite", [(.5, -1.5), (.9, -2.6), (.97, -2.6), (.72, -1.7), (.92, -1.1)]),
                           ("polar white", [(.92, -1.1), (1, -1), (1, .4)]), ("hull", [(1.01, .4), (1.01, .95)]),
                           ("polar white", [(1, .95), (.97, 1.3), (.86, 1.55)]), ("graphite", [(.8, 1.5), (.8, 1.58), (.3, 1.58), (.05, 1.9)])]:
        m.lathe([(radius * size, y * size) for radius, y in profile], at, paint, sides=18)
    for turn in range(0, 360, 30):
        m.box((.3, size * .7, size * .2), (at[0] + math.cos(math.radians(turn)) * size * .99, at[1] - size * .3,
                                           at[2] + math.sin(math.radians(turn)) * size * .99), "graphite", 0, (0, -turn, 0))


def stern():
    plated((-60, 20, 19, 1), (-40, 20, 19, 1), ["hull", "hull dark", "hull"])
    plated((-40, 20, 19, 1), (-35, 14, 13, 1), ["polar white"])
    m.mirrored()
    engine((13, 3, 13), 4.6)
    engine((13, -50, 4), 5.8)
    m.box((10, 7, 1.4), (8, 3, 10.5), "hull", turn=(0, -28, 0))
    m.plate([(5, 0), (-3, 0), (-10, 9), (-6, 9)], .7, (13.5, 2, 17), "hull", turn=(0, 14, 0))
    m.plate([(9, 0), (-9, 0), (-15, 19), (-8, 19)], .9, (5.5, -49, 9), "hull", turn=(0, 12, 0))
    m.mirrored(False)


for build in (bow, hold, stern):
    build()
m.mirrored()
for x, z, start, end, count, longest in [(9.3, -4.6, 22, 43, 9, 3), (5.2, -8.9, 22, 43, 13, 4.5), (7.2, -6.6, -22, 20, 17, 3.5),
                                         (7.6, -5.3, 45, 64, 10, 3), (13.5, 8.6, -1, 9, 6, 2.5), (7.2, 13.6, 26, 36, 7, 1.6)]:
    m.icicles((x, start, z), (x, end, z), count, longest, DOWN)
export(m)
