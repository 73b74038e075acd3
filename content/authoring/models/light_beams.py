"""The two beams that a light tower sweeps through falling snow: crossed sheets that fade to their edges."""

import math

from frost import Sculpture

LONG, SPREAD = 70, .09
ROWS = [(.02, 1), (.2, .5), (.55, .14), (1, 0)]

s = Sculpture("light_beams")
for way in (-1, 1):
    for turn in (0, math.pi / 3, 2 * math.pi / 3):
        points = [(math.cos(turn) * wide, way * share * LONG, math.sin(turn) * wide - share * 5)
                  for share, _ in ROWS for wide in (across * (1.2 + share * LONG * SPREAD) for across in (-1, 0, 1))]
        faces = [(first, first + 1, first + 4, first + 3) for first in (0, 1, 3, 4, 6, 7)]
        s.add("Light", points, faces, [[bright * (across == 0)] * 3 for _, bright in ROWS for across in (-1, 0, 1)])
s.write()
