"""What lines the rooms of the derelict ship: bays of 4 m, seen from their front. Walls are 5 m high; tall halls have
a tier of 4 m above them."""

import math
import random

from interior import Interior
from stencils import Stencils

BACK = (0, -1, 0)


def seen_from_front(m, stencils=None):
    m.open_back(BACK)
    return stencils or Stencils(m)


def frame_of_bay(m):
    m.box((4, .1, 5), (0, .05, 2.5), "scorched", 0)
    m.plate([(0, 0), (0, .6), (.46, .5), (.62, .12), (.62, 0)], 4, paint="bulkhead dark")
    m.plate([(0, 2.68), (0, 3.02), (.5, 3.02), (.62, 2.94), (.62, 2.78), (.5, 2.68)], 4, paint="bulkhead dark")
    m.plate([(0, 4.6), (0, 5), (.6, 5), (.6, 4.78), (.42, 4.6)], 4, paint="bulkhead")
    m.box((3.1, .03, .05), (0, .625, 2.86), "signal", 0)


def label(stencils, at, size, bars):
    """Bars, since a number would come again on every other wall. Each has its left end and its width, as shares."""
    left, low = at[0] - size[0] / 2, at[1] - size[1] / 2
    for start, wide in bars:
        stencils.patch("front", (left + (start + wide / 2) * size[0], low + size[1] / 2), (wide * size[0], size[1]), "graphite")


def lockers():
    m = Interior("wreck_wall1", .02)
    stencils = Stencils(m)
    frame_of_bay(m)
    for x, bars in ((-.95, [(0, .2), (.28, .08), (.44, .3), (.84, .16)]), (.95, [(0, .08), (.18, .24), (.52, .1), (.7, .3)])):
        m.panel((1.76, 1.98), (x, .3, 1.63), "bulkhead pale", .34, .22)
        m.panel((1.3, 1.5), (x, .47, 1.63), "bulkhead pale", .1, .2)
        m.box((.1, .12, .46), (x + math.copysign(.5, -x), .54, 1.5), "bulkhead dark", .02)
        m.frame("front", (x, 1.63), (1.44, 1.66), cut=.2)
        label(stencils, (x - .2, 2.07), (.42, .2), bars)
        m.bolts("front", [(x + a * .78, 1.63 + b * .82) for a in (-1, 1) for b in (-1, 1)], .03)
    stencils.hazard("front", (0, .3), (3.6, .14), ("signal", None), 24)
    for x, wide in ((-1.3, 1.2), (.62, 2.3)):
        m.panel((wide, 1.3), (x, .2, 3.82), "bulkhead", .2, .12)
    m.vent((.8, .12, .7), (-1.3, .32, 3.85), slats=6, frame="bulkhead dark", slat="bulkhead")
    m.line("front", [(.62, 3.2), (.62, 4.45)])
    m.box((.5, .16, .34), (1.25, .36, 3.6), "bulkhead dark")
    m.box((.3, .03, .06), (1.25, .45, 3.66), "glow", 0)
    for z, radius in ((4.32, .05), (4.46, .035)):
        m.tube(radius, 4, (0, .42, z), "oxide" if radius > .04 else "rubber", "x", 8, bevel=0)
    return seen_from_front(m, stencils)


def pipes():
    m = Interior("wreck_wall2", .02)
    stencils = Stencils(m)
    frame_of_bay(m)
    for x, radius, paint in ((-1.6, .15, "oxide"), (-1.2, .11, "bulkhead"), (-.9, .07, "signal"), (1.66, .19, "bulkhead")):
        m.lathe([(radius, .1), (radius, 4.9)], (x, .38, 0), paint, "z", 10)
        for z in (.75, 2.4, 3.4, 4.4):
            m.lathe([(radius * 1.3, -.06), (radius * 1.3, .06)], (x, .38, z), "bulkhead dark", "z", 10)
    # What they come out of, since the foot of the wall lies in the dark.
    for x, wide in ((-1.27, 1.06), (1.66, .6)):
        m.box((wide, .4, .5), (x, .42, .52), "bulkhead pale", .03)
    # A hand wheel: its rim, its hub and two spokes.
    m.lathe([(.23, -.03), (.29, -.03), (.29, .03), (.23, .03), (.23, -.03)], (-1.6, .68, 1.5), "signal", "y", 12)
    m.lathe([(0, -.14), (.06, -.14), (.06, .05), (0, .05)], (-1.6, .68, 1.5), "bulkhead dark", "y", 8)
    for size in ((.5, .03, .045), (.045, .03, .5)):
        m.box(size, (-1.6, .68, 1.5), "signal", 0)
    m.panel((1.95, 1.98), (.4, .24, 1.63), "bulkhead", .26, .2)
    m.vent((1.4, .16, .8), (.4, .42, 1.25), slats=7, frame="bulkhead dark", slat="bulkhead pale")
    for x in (-.2, .4, 1):
        m.box((.42, .14, .5), (x, .42, 2.1), "bulkhead pale", .02)
        m.box((.2, .04, .05), (x, .5, 2.22), "glow", 0)
    m.panel((1.95, 1.3), (.4, .2, 3.82), "bulkhead pale", .2, .14)
    m.frame("front", (.4, 3.82), (1.5, .9), cut=.12)
    label(stencils, (.4, 3.82), (.9, .26), [(0, .06), (.1, .06), (.2, .5), (.74, .06), (.84, .16)])
    m.hose([(-.5, .5, 3.3), (0, .62, 3.15), (.7, .66, 3.3), (1.3, .6, 3.1), (1.7, .5, 3.5)], .05, steps=3, sides=6)
    return seen_from_front(m, stencils)


def service():
    """A bay whose cover has been torn off."""
    m, dice = Interior("wreck_wall3", .02), random.Random(4)
    frame_of_bay(m)
    m.panel((1.5, 1.98), (-1.15, .3, 1.63), "bulkhead pale", .3, .2)
    m.frame("front", (-1.15, 1.63), (1.1, 1.5), cut=.16)
    m.box((2.2, .1, 1.9), (.75, .12, 1.63), "hole", 0)
    for x in (-.25, .3, .85, 1.4, 1.8):
        m.box((.08, .26, 1.95), (x, .2, 1.63), "bulkhead dark", 0)
    for _ in range(9):
        x, z = dice.uniform(-.2, 1.7), dice.uniform(.9, 2.4)
        m.box((dice.uniform(.2, .45), dice.uniform(.1, .3), dice.uniform(.12, .4)), (x, .24, z), dice.choice(("bulkhead", "oxide", "bulkhead dark")))
    m.box((.14, .05, .05), (.55, .42, 2.2), "glow", 0)
    for start, sag, end in ((.0, 1.2, .9), (.5, .7, 1.5), (1.2, 1.4, 1.75)):
        m.hose([(start, .3, 2.5), ((start + end) / 2, .55, sag), (end, .3, 2.45)], .035, steps=4, sides=5)
    m.panel((1.7, 1.9), (.9, .95, .56), "bulkhead pale", .08, .2, (53, 0, 0))
    m.panel((3.5, 1.3), (0, .18, 3.82), "bulkhead", .18, .16)
    for x in (-1.2, -.4, .4, 1.2):
        m.box((.14, .2, 1.24), (x, .22, 3.82), "bulkhead dark")
    m.line("front", [(-1.6, 3.82), (1.6, 3.82)])
    return seen_from_front(m)


def tier():
    """Above the walls of tall halls."""
    m = Interior("wreck_tier", .025)
    m.box((4, .1, 4), (0, .05, 2), "scorched", 0)
    m.plate([(0, 0), (0, .8), (.3, .8), (.75, .62), (.75, .1), (.6, 0)], 4, paint="bulkhead dark")
    m.railing([(-2, .72, .6), (0, .72, .6), (2, .72, .6)], "signal")
    m.panel((3.7, 1.5), (0, .2, 1.75), "bulkhead", .2, .2)
    for x in (-1.15, 0, 1.15):
        m.panel((1.0, .86), (x, .32, 1.8), "bulkhead dark", .08, .14)
        m.panel((.84, .7), (x, .36, 1.8), "glass", .04, .1)
    m.box((.5, .03, .04), (-1.15, .39, 2.06), "glow", 0)
    for x, wide in ((-1.2, 1.4), (.75, 2.3)):
        m.panel((wide, 1.1), (x, .18, 3.2), "bulkhead pale" if wide > 2 else "bulkhead", .18, .14)
    m.frame("front", (.75, 3.2), (1.9, .8), cut=.1)
    for z, radius in ((2.6, .09), (3.9, .06)):
        m.tube(radius, 4, (0, .42, z), "oxide", "x", 8, bevel=0)
    return seen_from_front(m)


for make in (lockers, pipes, service, tier):
    make().export(has_levels=True)
