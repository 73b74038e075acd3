"""The drill of the frozen caves, on four legs. Its auger is a model of its own, which the game turns, and so is what it has thrown up."""

import math

import numpy as np

from framing import around, girder
from frost import Sculpture, placed
from hard_export import export
from polar import PolarBuilding
from shapes import rings_to_mesh
from stencils import Stencils

DECK, CROWN = 3.6, 20


def leg(m, turn):
    hip, knee, foot = around(3.2, turn, 5.4), around(6.6, turn, 4), around(8, turn, 0)
    girder(m, hip, knee, (1.05, 1.1), "polar white")
    girder(m, foot, knee, (1.1, 1.1), "polar white")
    girder(m, around(7.4, turn, 1.7), around(7.1, turn, 2.6), (1.2, 1.2), "accent")
    m.box((2.1, 2.3, 1.4), foot, "graphite", turn=(0, 0, turn), top=(.7, .7))
    m.tube(.9, 1.5, knee, "graphite", "x", 14, .12, (0, 0, turn))
    m.tube(.45, 1.7, knee, "steel", "x", 8, .05, (0, 0, turn))
    m.piston(around(6.4, turn, 4.4), around(2.5, turn, 10), .28)
    m.lamp((.9, .4, .5), around(2.9, turn, 12.2), (-30, 0, turn))


def underside(m):
    """What one sees who stands below: pale plates between beams, lamps, and the bearing of the auger."""
    below = DECK - .7
    for turn in range(0, 360, 45):
        outline = [around(out, turn + aside, 0)[:2] for out, aside in ((1.8, 15), (1.8, -15), (4.3, -18.5), (4.3, 18.5))]
        m.plate(outline, .12, (0, 0, below - .06), "polar white", "z")
        girder(m, around(1.5, turn + 22.5, below - .14), around(4.5, turn + 22.5, below - .14), (.2, .3), "yellow")
    m.lathe([(1.6, below - .5), (1.75, below - .1), (1.75, below)], paint="steel", axis="z", sides=16)
    m.tube(1.45, .1, (0, 0, below - .52), "glow", "z", 16, 0)
    for turn in range(0, 360, 90):
        m.lamp((.9, .3, .16), around(3.1, turn, below - .2), (90, 0, turn))


def rig():
    m = PolarBuilding("drill_rig", .05)
    m.lattice(DECK, CROWN, (2.5, .95), 7, .14)
    m.lathe([(4.6, DECK - .7), (5.2, DECK - .4), (5.2, DECK)], paint="graphite", axis="z", sides=8)
    underside(m)
    m.lathe([(5.24, DECK - .3), (5.24, DECK - .17)], paint="glow", axis="z", sides=8)
    m.railing(*[around(5, turn + 22.5, DECK) for turn in range(0, 361, 45)])
    for turn in range(45, 360, 90):
        leg(m, turn)
    m.lathe([(.9, 5.2), (1.85, 6), (1.85, 6.7)], paint="graphite", axis="z")
    m.tube(1.89, .14, (0, 0, 6.35), "cool glow", "z", bevel=0)
    m.lathe([(1.95, 6.7), (1.95, 9.3), (1.4, 10.1)], paint="polar white", axis="z")
    m.tube(1.99, .6, (0, 0, 8.8), "accent", "z", bevel=0)
    m.tube(.42, CROWN - DECK, (0, 0, (CROWN + DECK) / 2), "steel", "z", 10)
    m.box((4.2, 4.2, .2), (0, 0, 12.8), "graphite")
    m.box((2.8, 2.8, 1.4), (0, 0, CROWN + .5), "polar white")
    m.box((2.88, 2.88, .4), (0, 0, CROWN + .5), "accent", 0)
    m.strut((0, 0, CROWN), (0, 0, CROWN + 3), .06, "graphite", 5)
    m.tube(.16, .3, (0, 0, CROWN + 3), "glow", "z", 6)
    # What the drill has melted runs back into a second hole, whose collar stands on the ice.
    hole = (-6.7, .5)
    m.hose([(-1.8, 0, 7), (-4, 0, 5.9), (-5.7, .3, 4.2), (-6.5, .45, 2.4), (*hole, .9), (*hole, -.3)], .16, "yellow", rib=.04)
    m.lathe([(.75, -.6), (.75, .12), (.62, .2), (.42, .2), (.36, .5), (.24, .55), (.2, .3)], (*hole, 0), "graphite", "z", 12)
    m.lathe([(.43, .3), (.43, .4)], (*hole, 0), "steel", "z", 12)
    stencils = Stencils(m)
    for side in ("front", "back"):
        stencils.number(side, (0, 7.6), 1.1, "03")
    return stencils


def auger():
    m = PolarBuilding("drill_auger", .03, 512)
    m.tube(.42, 4.4, (0, 0, 1), "graphite", "z", 14)
    for height in (-.2, 1.1, 2.4):
        m.tube(.47, .16, (0, 0, height), "steel", "z", 14, .02)
    # Its blade is thick at the stem, and ground bright at its edge.
    turns = [step * math.tau / 18 for step in range(73)]
    for section, paint in ((((.35, .14), (1.12, .05), (1.12, -.05), (.35, -.14)), "shell dim"), (((1.1, .05), (1.25, .012), (1.25, -.012), (1.1, -.05)), "steel")):
        m.put(rings_to_mesh([[(math.sin(turn) * far, math.cos(turn) * far, turn * .15 - 1 + up) for far, up in section] for turn in turns]), paint)
    return m


def spoil():
    """The hole's dark mouth in a ring of crushed ice, with the lumps that have rolled off it. Nothing collides with it."""
    s = Sculpture("drill_spoil", 50)
    sides, snow, wet, ice = 48, np.array((.62, .7, .8)), np.array((.2, .3, .4)), np.array((.16, .38, .52))
    # How far out, how high, how uneven, and its colour. Toward its edge it is as dirty as what it lies on.
    profile = [(3.6, -.3, .1, (.2, .2, .23)), (3.05, .03, .13, (.27, .28, .32)), (2.7, .13, .13, snow * .66), (2.25, .26, .1, snow * .9), (1.85, .4, .07, snow * .8),
               (1.62, .4, .04, wet * 1.5), (1.42, .2, .02, wet * .5), (1.36, .03, 0, (.008, .014, .02)), (.3, .03, 0, (.004, .006, .01))]
    waves = [(count, s.any(0, math.tau)) for count in (2, 3, 5, 9)]
    lumps = [sum(math.sin(count * side * math.tau / sides + start) for count, start in waves) / 2.4 for side in range(sides)]
    rings = [[(math.cos(side * math.tau / sides) * far * (1 + lumps[side] * rough), math.sin(side * math.tau / sides) * far * (1 + lumps[side] * rough),
               high + (lumps[side - 3] + s.any(-.4, .4)) * rough * .5) for side in range(sides)] for far, high, rough, _ in profile]
    s.skin("Spoil", rings, [colour for *_, colour in profile])
    for number in range(64):
        turn, far, size = s.any(0, math.tau), 1.55 + abs(s.dice.gauss(0, .95)), s.any(.06, .2) * (1.6 if number % 9 == 0 else 1)
        high = np.interp(far, (1.6, 1.85, 2.25, 2.8), (.38, .38, .22, 0)) - size * .25
        lies = placed((math.cos(turn) * far, math.sin(turn) * far, high), (s.any(-40, 40), s.any(-40, 40), s.any(0, 360)))
        tone = (ice if number % 3 else snow) * s.any(.8, 1.3)
        s.facets("Spoil", s.block((size * s.any(1, 2), size, size * .9), lies, .6, 5), lambda _, tone=tone: tone)
    s.write()


rig().export()
export(auger())
spoil()
