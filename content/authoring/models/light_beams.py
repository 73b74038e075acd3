"""The two beams that a light tower sweeps through falling snow: crossed sheets that fade to their edges."""

import math

import bpy

from frost import Sculpture

LONG, SPREAD = 70, .09
# How strong they are so far along.
ROWS = [(.02, .75), (.2, .38), (.55, .2), (1, 0)]
# Dim, so that a plain picture, which only adds it up, is not burnt white; and cool, as lamps are tinted warm.
LIGHT = .5, .56, .76


class Beams(Sculpture):
    """They fade by their cover: darker colours would end in hard edges in a plain picture."""

    def stand(self, suffix=""):
        super().stand(suffix)
        for thing in bpy.data.objects:
            for shade in thing.data.color_attributes["shade"].data:
                shade.color = *LIGHT, shade.color[0]


s = Beams("light_beams")
for way in (-1, 1):
    for turn in (0, math.pi / 3, 2 * math.pi / 3):
        points = [(math.cos(turn) * wide, way * share * LONG, math.sin(turn) * wide - share * 5)
                  for share, _ in ROWS for wide in (across * (1.2 + share * LONG * SPREAD) for across in (-1, 0, 1))]
        faces = [(first, first + 1, first + 4, first + 3) for first in (0, 1, 3, 4, 6, 7)]
        s.add("Light", points, faces, [[bright * (across == 0)] * 3 for _, bright in ROWS for across in (-1, 0, 1)])
s.write()
