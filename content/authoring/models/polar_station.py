"""A cabin on stilts, under which the snow blows through; and the tower whose light leads home through a storm."""

import math

from footings import buttressed
from framing import around
from hard_export import export
from polar import PolarBuilding
from stencils import Stencils

FLOOR, MIDDLE = 2.7, 4.2


def cabin(m):
    m.body([(-6.4, 4.3, 2.7, MIDDLE), (-5.4, 5.6, 3.7, MIDDLE), (5.4, 5.6, 3.7, MIDDLE), (6.4, 4.8, 3.1, MIDDLE)], "polar white", .27)
    for y in (-5.1, -1.8, 1.5, 5.1):
        m.body([(y - .2, 5.85, 3.95, MIDDLE), (y + .2, 5.85, 3.95, MIDDLE)], "graphite", .27)
    m.body([(4.1, 5.68, 3.78, MIDDLE), (4.9, 5.68, 3.78, MIDDLE)], "accent", .27, bevel=0)
    m.box((3.8, 11, .5), (0, 0, 2.2), "graphite")
    m.mirrored()
    for middle, panes in ((-3.45, 3), (-.15, 3), (2.9, 2)):
        m.box((.14, panes * .84 + .16, 1), (2.8, middle, MIDDLE + .25), "graphite")
        for pane in range(panes):
            m.box((.06, .66, .68), (2.86, middle + (pane - (panes - 1) / 2) * .84, MIDDLE + .25), "glow", 0)
        for side in ("left", "right"):
            m.frame(side, (middle, MIDDLE - .56), (panes * .7, .34), cut=.06)
    m.icicles((2.8, -5, MIDDLE - .85), (2.8, 5, MIDDLE - .85), 34, 1.2)
    m.mirrored(False)
    m.vent((2.2, .2, 1.1), (0, -6.4, MIDDLE), (0, 0, 180))


def stilts(m):
    m.mirrored()
    for y in (-4.2, 0, 4.2):
        m.bar((1.7, y, 2.3), (3.1, y, -.8), .42, "graphite")
        m.strut((2.55, y, .5), (0, y, 2.05), .09, "yellow", 6)
        m.box((1.3, 1.3, 1.2), (2.8, y, -.25), "grey", top=(.55, .55))
    for y in (-4.2, 4.2):
        m.strut((2.55, 0, .5), (1.85, y, 2), .08, "yellow", 6)
    m.mirrored(False)


def porch(m):
    m.box((1.35, .2, 2.2), (.85, 6.42, FLOOR + 1.2), "graphite")
    m.box((1.05, .1, 1.95), (.85, 6.5, FLOOR + 1.15), "hull")
    m.box((.6, .06, .6), (.85, 6.56, MIDDLE + .15), "glow", 0)
    m.lamp((.8, .2, .1), (.85, 6.55, FLOOR + 2.5))
    m.box((4.4, 1.8, .18), (0, 7.2, FLOOR - .05), "grey")
    m.railing((2.15, 6.4, FLOOR), (2.15, 8, FLOOR), (-2.2, 8, FLOOR), (-6, 8, 0))
    for step in range(10):
        m.box((.38, 1.4, .07), (-2.4 - step * .39, 7.3, FLOOR - .2 - step * .28), "grey", 0)
    for y in (6.6, 8):
        m.bar((-2.2, y, FLOOR - .2), (-6.5, y, -.55), .16, "graphite")
        m.strut((1.8, y + .01, FLOOR - .1), (1.5, 5, 2.1), .08, "graphite", 6)


def roof(m):
    m.lathe([(1.5, 5.9), (1.5, 6.5), (1.3, 6.6)], (0, -3.3, 0), "graphite", "z")
    m.lathe([(1.3, 6.6), (1.38, 7.1), (1.22, 7.7), (.8, 8.2), (.2, 8.42)], (0, -3.3, 0), "polar white", "z")
    m.box((1.9, 2.2, .6), (0, 0, 6.3), "grey")
    m.strut((-1, 3.2, 6), (-1, 3.2, 11), .06, "graphite", 6)
    for high, half in ((9, .7), (9.7, .5)):
        m.strut((-1 - half, 3.2, high), (-1 + half, 3.2, high), .03, "graphite", 4)
    m.tube(.11, .24, (-1, 3.2, 11.1), "glow", "z", 6)


def snowflake(stencils, middle, radius, width):
    """The sign of every polar station."""
    def at(share, turn):
        return middle[0] + radius * share * math.sin(math.radians(turn)), middle[1] + radius * share * math.cos(math.radians(turn))
    for turn in range(0, 360, 60):
        if turn < 180:
            stencils.line("front", [at(1, turn), at(1, turn + 180)], width)
        stencils.line("front", [at(.88, turn - 24), at(.5, turn), at(.88, turn + 24)], width)


def station():
    m = PolarBuilding("polar_station", .04)
    for build in (cabin, stilts, porch, roof):
        build(m)
    stencils = Stencils(m)
    snowflake(stencils, (-1, MIDDLE + .3), .62, .1)
    stencils.hazard("front", (-1, MIDDLE - .75), (1.4, .22), ("graphite", "yellow"))
    return stencils


def light_tower():
    m = PolarBuilding("light_tower", .07, 512)
    m.lathe([(4.3, -2), (4, 1), (3.2, 2.6)], paint="grey", axis="z", sides=8)
    buttressed(m, [(4.1, -.4), (4, 1), (3.25, 2.5)])
    for band in range(5):
        m.lathe([(3 - .26 * (band + end), 2.6 + 4 * (band + end)) for end in (0, 1)], paint="polar white" if band % 2 else "hull", axis="z", sides=8)
        m.tube(3.08 - .26 * band, .3, (0, 0, 2.6 + 4 * band), "graphite", "z", 8, 0)
        for turn in range(band % 2 * 90, 360, 180):
            m.lamp((.45, .3, 1.1), around(2.6 - .24 * band, turn, 4.8 + 4 * band), (3, 0, turn))
    m.lathe([(1.7, 21), (3.7, 22.5), (3.7, 22.9)], paint="graphite", axis="z", sides=8)
    rim = [around(3.55, turn + 22.5, 22.9) for turn in range(0, 361, 45)]
    m.railing(*rim)
    for number, (a, b) in enumerate(zip(rim, rim[1:])):
        m.icicles((*a[:2], 22.5), (*b[:2], 22.5), 5 + number % 3, 2.6)
        m.bar(around(2, number * 45 + 22.5, 23), around(2.3, number * 45 + 22.5, 26.6), .2, "graphite")
    m.tube(2.1, 1, (0, 0, 23.4), "polar white", "z", 8)
    m.lathe([(1.8, 23.9), (2.1, 26.5)], paint="glow", axis="z", sides=8)
    m.lathe([(2.9, 26.5), (2.9, 26.8), (.5, 28.4), (.08, 28.8), (.04, 32)], paint="hull", axis="z", sides=8)
    return m


station().export(has_levels=True)
export(light_tower())
