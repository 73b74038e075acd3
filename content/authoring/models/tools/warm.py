"""Light that hangs in the air, as sheets that fade to their edges: no lamp has to shine for it."""

import math

import bpy
import numpy as np
from mathutils import Vector

from frost import Sculpture
from glb import write_glb


class Haze(Sculpture):
    """Its colours tell how much it covers of what is behind it: so it keeps its own colour before any other, where
    light that is only added turns white. It wants the material "veil"."""

    def write(self):
        super().write()
        for thing in bpy.data.objects:
            shades = thing.data.color_attributes["shade"].data
            colours = np.ones((len(shades), 4))
            for corner, shade in zip(colours, shades):
                corner[3] = shade.color[0]
            shades.foreach_set("color", colours.ravel())
        write_glb(self.name)


def halo(s, at, wide, bright, sides=10, discs=3):
    """Discs across each other: upright ones first, then one that lies."""
    at = Vector(at)
    for a, b in ((0, 2), (1, 2), (0, 1))[:discs]:
        rim = []
        for turn in np.arange(sides) * math.tau / sides:
            way = Vector((0, 0, 0))
            way[a], way[b] = math.cos(turn), math.sin(turn)
            rim.append(way)
        points = [at, *(at + way * wide * .3 for way in rim), *(at + way * wide for way in rim)]
        faces = [face for side in range(sides) for next_one in [(side + 1) % sides]
                 for face in ((0, 1 + side, 1 + next_one),
                              (1 + side, 1 + sides + side, 1 + sides + next_one, 1 + next_one))]
        s.add("Light", points, faces, [[bright] * 3] + [[bright * .26] * 3] * sides + [[0] * 3] * sides)


def cone(s, top, foot, wide, bright, sheets=3):
    top, foot = Vector(top), Vector(foot)
    along = (foot - top).normalized()
    across = along.cross(Vector((.13, 1, .07))).normalized()
    rows = [(0, 1), (.25, .5), (.6, .2), (1, 0)]
    for turn in np.arange(sheets) * math.pi / sheets:
        side = across * math.cos(turn) + along.cross(across) * math.sin(turn)
        s.add("Light", [top.lerp(foot, share) + side * edge * (.12 + share * wide)
                        for share, _ in rows for edge in (-1, 0, 1)],
              [(corner, corner + 1, corner + 4, corner + 3) for row in range(3) for corner in (row * 3, row * 3 + 1)],
              [[bright * strong * (edge == 0)] * 3 for _, strong in rows for edge in (-1, 0, 1)])
