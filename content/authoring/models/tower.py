"""Stands for a manned cannon: the tower, and the deck that a bunker gets on its roof."""

from framing import around, cut_corners, girder, storeys
from hard_export import export
from machinery import Machine, ring, surface
from stencils import Stencils

TOWER_DECK, BUNKER_DECK = 5.0, 3.35
WIDTH = 3.5


def plan(width):
    return cut_corners(width, width, width * .293)


def parapet(m, height, angle):
    """Low enough to shoot down over."""
    out = WIDTH / 2
    m.plate([(out - .08, height - .3), (out - .08, height + .52), (out + .1, height + .56), (out + .24, height + .1),
             (out + .08, height - .36)], 1.3, slope=.12, rim=.04, turn=(0, 0, angle))
    m.box((1.1, .26, .07), around(out + .02, angle, height + .57), "accent", .015, (0, 0, angle))
    m.plate([(out + .1, height + .5), (out + .14, height + .53), (out + .24, height + .2), (out + .2, height + .18)],
            .7 if angle % 90 else .2, paint="accent", bevel=.008, turn=(0, 0, angle))
    m.box((.5, .03, .03), around(out - .09, angle, height + .12), "glow", 0, (0, 0, angle))
    outer = surface(around(out + .16, angle, height - .13), (19.2, 0, angle + 180))
    m.hazard(outer, (0, .08), (.8, .1), stripes=7)
    m.box((.9, .05, .2), around(out - .085, angle, height + .33), "grey", .012, (0, 0, angle))


def deck(m, height):
    storeys(m, [(plan(2.5), height - .62), (plan(WIDTH + .1), height - .3), (plan(WIDTH + .1), height - .04)],
            "graphite")
    storeys(m, [(plan(WIDTH - .1), height - .1), (plan(WIDTH - .1), height)], "grey", .01)
    ring(m, 1.08, .07, .04, (0, 0, height), "accent", 24, (90, 0, 0))
    for angle in range(0, 360, 45):
        if angle != 180:
            parapet(m, height, angle)
        m.box((.16, .22, .8), around(1.92, angle + 22.5, height + .14), "graphite", turn=(0, 0, angle + 22.5))
        m.box((.78, .44, .04), around(1.38, angle, height - .005), "deck", 0, (0, 0, angle))
    m.box((1.1, .1, .05), (0, -1.68, height), "caution", 0)


def ladder(m, foot, top):
    m.mirrored()
    m.strut((.3, *foot), (.3, *top), .03, "graphite", 6)
    m.rail([(.3, *top), (.3, top[0], top[1] + .6), (.3, top[0] + .2, top[1] + .7), (.3, top[0] + .3, top[1])], .03,
           "caution")
    m.mirrored(False)
    rungs = round((top[1] - foot[1]) / .33)
    for i in range(1, rungs):
        y, z = (a + (b - a) * i / rungs for a, b in zip(foot, top))
        m.strut((-.3, y, z), (.3, y, z), .02, "steel", 5)


def leg(m, angle):
    turn = (0, 0, angle)
    m.lathe([(.56, -.4), (.5, .12), (.32, .26)], around(2.45, angle, 0), "graphite", "z", 8)
    m.plate([(2.25, .2), (1.25, 4.5), (1.62, 4.6), (2.62, .2)], .26, paint="graphite", turn=turn)
    m.plate([(2.14, .3), (1.72, 2.1), (1.9, 2.4), (2.24, 2.3), (2.8, .5), (2.74, .22)], .5, slope=.1, rim=.06,
            turn=turn)
    m.plate([(1.42, 3.5), (1.1, 4.6), (1.75, 4.7), (1.97, 3.7), (1.82, 3.4)], .44, slope=.1, rim=.05, turn=turn)
    m.plate([(2.27, 2.05), (2.35, 2.08), (2.68, 1.03), (2.6, 1.0)], .24, paint="accent", bevel=.01, turn=turn)
    m.piston(around(.4, angle, 1.0), around(1.7, angle, 2.8), .08)
    girder(m, around(.4, angle, .45), around(2.2, angle, .4), (.14, .14), "grey")
    m.strut(around(1.78, angle, 2.9), around(1.78, angle + 90, 2.9), .05, "steel", 6)


def tower():
    m = Machine("tower", fine=.022)
    deck(m, TOWER_DECK)
    for angle in (45, 135, 225, 315):
        leg(m, angle)
        m.box((.07, .05, 2.0), around(.38, angle + 45, 2.7), "glow", 0, (0, 0, angle + 45))
    m.lathe([(.8, -.3), (.74, .3), (.6, 1.1), (.42, 1.3)], paint="shell", axis="z", sides=8)
    m.lathe([(.4, 1.2), (.4, 4.1), (.8, 4.45)], paint="grey", axis="z", sides=8)
    ladder(m, (-2.3, -.2), (-1.86, TOWER_DECK))
    stencils = Stencils(m)
    for side in ("front", "left", "right"):
        stencils.number(side, (0, .72), .26, "09")
    return stencils


def bunker_tower():
    m = Machine("bunker_tower", fine=.022)
    deck(m, BUNKER_DECK)
    for angle in (45, 135, 225, 315):
        m.plate([(1.6, 2.7), (1.8, BUNKER_DECK), (2.05, BUNKER_DECK), (2.75, 2.6), (2.6, 2.45)], .4, paint="grey",
                slope=.08, rim=.04, turn=(0, 0, angle))
    return m


tower().export(has_levels=True)
export(bunker_tower(), has_levels=True)
