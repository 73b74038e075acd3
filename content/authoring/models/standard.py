"""The tall flag that a side puts up in its half of a field."""

import math

from hard_export import export
from shapes import rings_to_mesh
from works import Works

TOP, BOTTOM, WIDE = 8.2, 3.4, 1.5


def standard():
    m = Works("standard", .02, 512)
    m.box((.9, .9, 1.2), (0, 0, .05), "graphite", .05, top=(.6, .6))
    m.drum([(.1, .6), (.06, 8.6)], paint="grey", sides=6)
    m.bar((-.1, 0, TOP + .1), (WIDE + .25, 0, TOP + .1), .07)

    def cloth(across, down):
        """It hangs in soft folds that widen toward its foot."""
        fold = .12 * math.sin(across * 5 + down * 2.2) * down
        return .14 + across * WIDE, fold, TOP - down * (TOP - BOTTOM) - (.5 * down ** 6 * (1 - abs(2 * across - 1)))
    for start, end, paint in ((0, .07, "shell"), (.07, .74, "accent"), (.74, .78, "shell"), (.78, 1, "accent")):
        for strip in range(4):
            left, right = strip / 4, (strip + 1) / 4
            steps = [start + (end - start) * step / 4 for step in range(5)]
            rings = [[(x, y + out, z) for (x, y, z), out in ((cloth(left, down), -.012), (cloth(right, down), -.012),
                                                              (cloth(right, down), .012), (cloth(left, down), .012))] for down in steps]
            m.put(rings_to_mesh(rings), paint)
    m.box((.05, .05, .3), (0, 0, 8.7), "glow", 0)
    return m


export(standard(), has_levels=True)
