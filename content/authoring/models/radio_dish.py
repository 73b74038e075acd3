"""The great dish of Snow Hill. Its head is a model of its own, which the game turns."""

import math

from mathutils import Euler, Vector

from footings import buttressed
from framing import around
from hard_export import export
from polar import PolarBuilding
from shapes import rings_to_mesh

RADIUS, FOCUS, TILT = 9.5, 8, (-48, 0, 0)
HUB = Vector((0, 1.4, 4.6))


def foot():
    m = PolarBuilding("dish_foot", .05, 512)
    m.lathe([(4.4, -3), (3.6, 2.2), (4.2, 2.6), (4.2, 3)], paint="grey", axis="z", sides=8)
    buttressed(m, [(4, -.6), (3.62, 2.1)], 180)
    rim = [around(4.05, turn + 22.5, 3) for turn in range(0, 361, 45)]
    m.railing(*rim)
    for number, (a, b) in enumerate(zip(rim, rim[1:])):
        m.icicles((*a[:2], 2.6), (*b[:2], 2.6), 5 + number % 3, 1.4)
        m.lamp((1.1, .2, .5), around(2.28, number * 45, 4.6), (6, 0, number * 45))
    m.lathe([(2.6, 3), (1.6, 12)], paint="polar white", axis="z", sides=8)
    m.lathe([(2.16, 7.4), (2, 8.8)], paint="accent", axis="z", sides=8)
    m.lathe([(1.6, 11.4), (2.2, 12), (2.2, 12.6)], paint="graphite", axis="z")
    m.number("back", (0, 6.2), .9, "4")
    return m


def on_bowl(far, turn, above=0):
    return HUB + Euler([math.radians(angle) for angle in TILT]).to_matrix() @ Vector(around(far, turn, far ** 2 / (4 * FOCUS) + above))


def head():
    m = PolarBuilding("dish_head", .06)
    m.tube(2, .9, (0, 0, .45), "polar white", "z")
    m.mirrored().box((.6, 2.2, 3.4), (1.5, 0, 2.4), "graphite", top=(1, .55))
    m.mirrored(False).joint(.9, 3.9, (0, 0, 3.4))
    m.box((2.2, 2, 1.5), (0, -1.7, 2.2), "hull", turn=TILT)
    steps, turns = [RADIUS * step / 5 + .05 for step in range(6)], range(0, 360, 15)
    section = [(far, 0) for far in steps] + [(far, -.14) for far in steps[::-1]]
    m.put(rings_to_mesh([[on_bowl(far, turn, above) for turn in turns] for far, above in section]), "polar white")
    for turn in turns:
        m.strut(on_bowl(RADIUS, turn), on_bowl(RADIUS, turn + 15), .2, "hull" if turn % 30 else "graphite", 4)
        for far in steps[2:5]:
            m.strut(on_bowl(far, turn), on_bowl(far, turn + 15), .04, "grey", 3)
    for turn in turns[::2]:
        m.strut(on_bowl(1, turn, -1.9), on_bowl(RADIUS * .93, turn, -.25), .13, "graphite", 4)
        m.strut(on_bowl(3.6, turn, -.1), on_bowl(3.6, turn, -.95), .1, "graphite", 4)
        for near, far in zip(steps, steps[1:]):
            m.strut(on_bowl(near, turn), on_bowl(far, turn), .045, "grey", 3)
    m.strut(on_bowl(0, 0, -2.2), on_bowl(0, 0, .4), 1.25, "graphite", 12)
    for turn in (0, 120, 240):
        m.strut(on_bowl(RADIUS * .8, turn), on_bowl(0, 0, FOCUS), .12, "graphite", 5)
    m.strut(on_bowl(0, 0, FOCUS - .8), on_bowl(0, 0, FOCUS + .5), .55, "accent")
    m.strut(on_bowl(0, 0, FOCUS + .5), on_bowl(0, 0, FOCUS + 1), .22, "glow", 6)
    return m


export(foot())
export(head())
