"""Boreal's dark rock, whose slabs lean downwind, along y, and its boulders."""

import bpy
import numpy as np
from mathutils import Vector
from mathutils.geometry import intersect_point_line, normal

from frost import Sculpture, placed, ramp

LEAN = 38
TONES = [(.5, .52, .62), (.95, .95, 1), (.7, .72, .8), (1, .88, .82)]


class Slate(Sculpture):
    """On faces that look up, the cover of the corners falls from the middle to 0 at the edges, where the wind leaves less snow. Narrow
    ones are all edge."""

    # Metres from the middle of a face to its next edge.
    NARROW, MOST = .4, .32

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
        self.covers += [0 if is_up else 1] * count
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


class FarSlate(Slate):
    """Its faces stay whole, and lie under an even cover. Those below the ground are left out."""

    def add(self, paint, points, faces, colours):
        if max(point.z for point in points) > .3:
            is_up, is_wide = self.covers_up(points)
            self.covers += [(.2 if is_wide else 0) if is_up else 1] * len(points)
            Sculpture.add(self, paint, points, faces, colours)


def strata(name, slabs):
    """Each slab is (x, y of its foot, width, length)."""
    s, far = Slate(name), FarSlate(name)
    for x, y, wide, long in slabs:
        place = placed((x, y, -1), (-LEAN + s.any(-3, 3), s.any(-4, 4), s.any(-7, 7)))
        tone = ramp(TONES, s.any(0, 1))
        size = wide, s.any(1.4, 2.1), long
        far.dice.setstate(s.dice.getstate())
        tones = None
        for level, first in ((s, 0), (far, 4)):
            tones = level.facets("Slate", level.block(size, place, .74, 6, .9, first), lambda point: tone * (.7 + .04 * point.z), like=tones)
    s.write(far)


def stones(name, *sizes):
    s = Slate(name)
    for number, size in enumerate(sizes):
        place = placed((number * sizes[0][0] * .55, number * .3, -size[2] * .2), (s.any(-10, 10), s.any(-10, 10), s.any(0, 180)))
        s.facets("Slate", s.block(size, place, .7, 8), lambda _: np.array((.8, .8, .88)), .02 * size[2] if size[2] > 1 else 0)
    s.write()


strata("strata1", [(-.3, -4.2, 3.6, 4.5), (.5, -3.4, 4.2, 7.4), (-.6, -2.5, 4, 10), (.8, -1.6, 3.2, 8.4), (-.2, -.5, 3.8, 6), (.4, .7, 3, 3.6)])
strata("strata2", [(.9, -3.8, 3, 6), (-1.2, -3.2, 3, 8.4), (.9, -2.2, 3.4, 10), (-1.1, -1.4, 3.2, 7), (.2, 0, 4.4, 4.6)])
strata("strata3", [(0, -4, 4.8, 7), (.3, -2.8, 5.4, 9), (-.4, -1.6, 4.6, 9.6), (.6, -.3, 4.4, 6.4), (-.8, .8, 3, 4)])
stones("slate_boulder", (2.6, 2, 1.9), (1.1, .9, .9))
stones("slate_stone", (.7, .5, .45))
