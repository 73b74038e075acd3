"""What holds up the derelict ship: its ribs and girders, and the cornices of 2 m between walls and ceiling."""

import math

from hard_export import export
from interior import Interior

BACK, UP = (0, -1, 0), (0, 0, 1)


def cornice():
    m, slant = Interior("wreck_cornice", .025), 44
    m.plate([(0, 0), (.3, 0), (2.3, 1.92), (2.3, 2), (0, 2)], 4, paint="scorched", bevel=0)

    def on_slope(size, x, up, paint, lift=.06, cut=.12):
        turn = math.radians(slant)
        at = (x, .3 + up * math.cos(turn) * 1.01 + lift * math.sin(turn), up * math.sin(turn) - lift * math.cos(turn))
        m.panel(size, at, paint, .12, cut, (slant - 90, 0, 0))
    for x, wide in ((-1.3, 1.3), (.68, 2.5)):
        on_slope((wide, 1.5), x, .95, "bulkhead")
        on_slope((wide - .4, 1.1), x, .95, "bulkhead dark" if wide < 2 else "bulkhead", .12)
    on_slope((3.9, .4), 0, 2.2, "bulkhead dark")
    for up, radius, paint in ((2.0, .1, "oxide"), (2.5, .06, "rubber")):
        turn = math.radians(slant)
        m.tube(radius, 4, (0, .3 + up * math.cos(turn) + .1, up * math.sin(turn) - .16), paint, "x", 8, bevel=0)
    return m.open_back(BACK, UP)


def rib(name, high):
    """A frame that carries the ceiling. It reaches 3.4 m into the room; girders join it to the one across."""
    m = Interior(name, .022)
    line = [(.86, .8), (.86, high - 2.3), (2.95, high - .36), (3.4, high - .36)]
    m.plate([(0, 0), (.8, 0), (.8, high - 2.25), (2.9, high - .34), (3.4, high - .34), (3.4, high), (0, high)], .24, paint="bulkhead dark", bevel=0)
    m.run(line, "bulkhead", .72, .1)
    for z in [1.3 + .95 * step for step in range(int((high - 3.4) / .95))]:
        m.box((.66, .62, .06), (0, .5, z), "bulkhead", 0)
    for share in (.15, .5, .85):
        y, z = (a + (b - a) * share for a, b in zip(line[1], line[2]))
        m.box((.64, .06, .7), (0, y - .25, z + .28), "bulkhead", 0, (-133, 0, 0))
    m.box((1.06, 1.12, .8), (0, .56, .4), "bulkhead dark", .05, top=(.8, .86))
    m.box((1.0, .5, .9), (0, .76, 2.35), "bulkhead dark", .05, top=(.9, .8))
    m.hazard("front", (0, 2.35), (.74, .62), ("scorched", "signal"), 3)
    m.box((.86, .3, .5), (0, .84, high - 2.5), "bulkhead dark", .04)
    m.box((.2, .06, .34), (0, 1.02, high - 2.5), "glow", 0)
    return m.open_back(BACK, UP)


def girder():
    """4 m along x, below its origin."""
    m = Interior("wreck_girder", .022, 512)
    m.box((4, .2, .3), (0, 0, -.15), "bulkhead dark", 0)
    m.box((4, .72, .1), (0, 0, -.33), "bulkhead")
    for x in (-1.5, -.5, .5, 1.5):
        m.box((.07, .62, .26), (x, 0, -.15), "bulkhead", 0)
    m.line("bottom", [(-1.9, .22), (1.9, .22)])
    m.line("bottom", [(-1.9, -.22), (1.9, -.22)])
    return m.open_back(UP)


def window():
    m = Interior("wreck_window", .02)
    opening = [(0, 1.1), (1.35, 1.1), (1.7, 1.5), (1.7, 3.7), (1.3, 4.25), (0, 4.25)]
    m.mirrored()
    m.plate(opening + [(0, 5), (2, 5), (2, 0), (0, 0)], .5, (0, .25, 0), "bulkhead dark", "y", bevel=0)
    for (x, z), (to_x, to_z) in zip(opening, opening[1:]):
        long, tilt = math.hypot(to_x - x, to_z - z), -math.degrees(math.atan2(to_z - z, to_x - x))
        m.box((long + .1, .8, .24), ((x + to_x) / 2, .36, (z + to_z) / 2), "bulkhead pale", .05, (0, tilt, 0))
    m.bar((.72, .1, 1.1), (.72, .1, 4.25), .09, "bulkhead dark")
    m.mirrored(False)
    m.bar((-1.7, .1, 2.7), (1.7, .1, 2.7), .07, "bulkhead dark")
    m.plate([(0, 0), (0, .7), (.62, .6), (.78, .12), (.78, 0)], 4, paint="bulkhead")
    m.hazard("front", (0, .36), (3.4, .14), ("scorched", "signal"), 22)
    m.box((2.6, .04, .05), (0, .8, .84), "glow", 0)
    return m.open_back(BACK)


for model in (cornice(), rib("wreck_rib", 7), rib("wreck_rib_tall", 11), girder(), window()):
    export(model, has_levels=True)
