"""A caged ladder up to the gallery of a watchtower, 17 m above its foot. Whoever climbs it faces +z."""

import math

from framing import DEEP_TEAL_LIGHT
from hard_export import export
from works import Works

TOP, HALF, STEP = 18, .42, .4
HOOP = [(math.sin(angle) * .62, -math.cos(angle) * .62 - .1) for angle in (-1.9, -1.2, -.4, .4, 1.2, 1.9)]

m = Works("ladder", .02, 512)
# It is for everybody, so its rungs shine like all that one may use.
m.light = DEEP_TEAL_LIGHT
m.box((1.5, 1, .5), (0, 0, -.1), "concrete")
for side in (-1, 1):
    m.bar((side * HALF, 0, 0), (side * HALF, 0, TOP), .13, "shell")
for number in range(1, int(16.9 / STEP) + 1):
    m.box((HALF * 2, .07, .07), (0, 0, number * STEP), "glow", 0)
for number in range(9):
    height = 2.7 + number * 1.85
    points = [(x, y, height) for x, y in HOOP]
    for a, b in zip(points, points[1:]):
        m.bar(a, b, .06, "yellow")
for x, y in HOOP[1:5]:
    m.bar((x, y, 2.7), (x, y, 17.5), .045, "yellow")
# Brackets tie it to the shaft, which is narrower than the gallery.
for height, reach in ((4.2, 2.9), (8.6, 4.2), (12.8, 4.3)):
    for side in (-1, 1):
        m.bar((side * HALF, 0, height), (side * HALF * .7, reach, height - .5), .1, "graphite")
export(m)
