"""What has broken off Boreal's slate: boulders, stones and rubble."""

import math

import bpy
import numpy as np
from mathutils import Vector
from mathutils.geometry import intersect_point_line, normal

from frost import Sculpture, placed, ramp

TONES = [(.5, .52, .62), (.95, .95, 1), (.7, .72, .8), (1, .88, .82)]


class Slate(Sculpture):
    """On faces that look up, the cover of the corners falls from the middle to the edges, where the wind leaves less snow. Narrow ones
    are all edge."""

    # Metres from the middle of a face to its next edge.
    NARROW, LEAST, MOST = .4, .1, .32

    def __init__(self, name):
        super().__init__(name)
        self.covers = []

    def covers_up(self, points):
        """Whether snow stays on a face, and whether it is wide enough for more than a trace."""
        middle = sum(points, Vector()) / len(points)
        breadth = min((middle - intersect_point_line(middle, point, points[side - 1])[0]).length for side, point in enumerate(points))
        return normal(points).z >= .35, breadth >= self.NARROW

    def add(self, paint, points, faces, colours):
        points, colours, count = list(map(Vector, points)), np.asarray(colours), len(points)
        is_up, is_wide = self.covers_up(points)
        self.covers += [self.LEAST if is_up else 1] * count
        if not is_up or not is_wide:
            return super().add(paint, points, faces, colours)
        self.covers.append(self.MOST)
        super().add(paint, [*points, sum(points, Vector()) / count], [(side, (side + 1) % count, count) for side in range(count)],
                    np.vstack([colours, colours.mean(0)]))

    def stand(self, suffix=""):
        super().stand(suffix)
        shade = bpy.data.objects["Slate" + suffix].data.color_attributes["shade"].data
        for corner, cover in zip(shade, self.covers):
            corner.color[3] = cover


def stones(name, *sizes):
    s = Slate(name)
    for number, size in enumerate(sizes):
        place = placed((number * sizes[0][0] * .55, number * .3, -size[2] * .2), (s.any(-10, 10), s.any(-10, 10), s.any(0, 180)))
        s.facets("Slate", s.block(size, place, .7, 8), lambda _: np.array((.8, .8, .88)), .02 * size[2] if size[2] > 1 else 0)
    s.write()


def rubble(name, *heaps):
    """Shards below a wall. Each heap is (x, y, how far it reaches, how many lie there, the longest)."""
    s, far = Slate(name), Slate(name)
    s.NARROW = far.NARROW = math.inf
    for x, y, reach, count, longest in heaps:
        for number in range(count):
            long = longest * (1 - .75 * number / count)
            turn, out = s.any(0, math.tau), reach * (number / count) ** .7
            lies = placed((x + math.cos(turn) * out, y + math.sin(turn) * out, -.06 * long), (s.any(-24, 24), s.any(-24, 24), s.any(0, 360)))
            tone = ramp(TONES, s.any(0, 1)) * .8
            size = long, long * s.any(.45, .75), long * s.any(.14, .38)
            shard = s.block(size, lies, .85, 2)
            if number < count // 3:
                far.facets("Slate", shard.copy(), lambda _: tone)
            s.facets("Slate", shard, lambda _: tone)
    s.write(far)


stones("slate_boulder", (2.6, 2, 1.9), (1.1, .9, .9))
stones("slate_stone", (.7, .5, .45))
rubble("slate_rubble", (0, 0, 1.5, 11, 1.1), (1.5, .6, .9, 6, .6))
