"""Panel lines, bolts, numbers and stripes. They live only in the baked textures, and cost no triangles."""

import math

from mathutils import Vector
from mathutils.bvhtree import BVHTree

from shapes import Layer

# Markings are seen from one side: the side's name gives the two axes they are drawn in.
SIDES = {"left": ((-1, 0, 0), 1, 2), "right": ((1, 0, 0), 1, 2), "front": ((0, 1, 0), 0, 2),
         "back": ((0, -1, 0), 0, 2), "top": ((0, 0, 1), 0, 1), "bottom": ((0, 0, -1), 0, 1)}


class Markings:
    """Drawn flat as seen from one side, and then thrown onto the finished shapes."""

    def __init__(self, fine):
        self.fine, self.marks = fine, []

    def mark(self, side, corners, paint="hole"):
        self.marks.append((side, corners, paint))

    def patch(self, side, at, size, paint="graphite", skew=0.0):
        (u, v), (w, h) = at, (size[0] / 2, size[1] / 2)
        self.mark(side, [(u - w - skew, v - h), (u + w - skew, v - h), (u + w + skew, v + h), (u - w + skew, v + h)],
                  paint)

    def line(self, side, points, width=None, paint="hole"):
        """An engraved panel line, cut short enough to follow bends of the surface."""
        width = width or self.fine * 0.75
        for a, b in zip(points, points[1:]):
            a, b = Vector(a), Vector(b)
            across = Vector((-(b - a).y, (b - a).x)).normalized() * width / 2
            steps = max(1, min(24, int((b - a).length / (self.fine * 4))))
            for i in range(steps):
                p, q = a.lerp(b, i / steps), a.lerp(b, (i + 1) / steps)
                self.mark(side, [p - across, q - across, q + across, p + across], paint)

    def frame(self, side, at, size, width=None, paint="hole", cut=0.0):
        """A panel's outline with its corners cut."""
        (u, v), (w, h), c = at, (size[0] / 2, size[1] / 2), cut
        ring = [(u - w + c, v - h), (u + w - c, v - h), (u + w, v - h + c), (u + w, v + h - c),
                (u + w - c, v + h), (u - w + c, v + h), (u - w, v + h - c), (u - w, v - h + c)]
        self.line(side, ring + ring[:1], width, paint)

    def bolts(self, side, places, radius=None, paint="graphite"):
        r = radius or self.fine * 0.75
        for u, v in places:
            self.mark(side, [(u + math.cos(i * math.tau / 8) * r, v + math.sin(i * math.tau / 8) * r)
                             for i in range(8)], paint)

    def hazard(self, side, at, size, paints=("graphite", "shell"), stripes=6):
        """Slanted stripes over a plain ground."""
        self.patch(side, at, size, paints[1])
        step = size[0] / stripes
        for i in range(stripes):
            self.patch(side, (at[0] - size[0] / 2 + step * (i + 0.5), at[1]), (step * 0.5, size[1]), paints[0],
                       step * 0.25)

    def number(self, side, at, height, text, paint="graphite"):
        """Stencilled digits, built from seven bars each."""
        bars = {"0": "abcdef", "1": "bc", "2": "abged", "3": "abgcd", "4": "fgbc", "5": "afgcd",
                "6": "afgedc", "7": "abc", "8": "abcdefg", "9": "abcdfg", "-": "g"}
        w, t = height * 0.52, height * 0.16
        mirror = -1 if side in ("left", "front") else 1      # seen from there, the axis runs the other way
        places = {"a": (0, 1, 1, 0), "d": (0, -1, 1, 0), "g": (0, 0, 1, 0), "b": (1, .5, 0, 1),
                  "c": (1, -.5, 0, 1), "e": (-1, -.5, 0, 1), "f": (-1, .5, 0, 1)}
        for i, letter in enumerate(text):
            centre = (i - (len(text) - 1) / 2) * w * 1.6
            for bar in bars[letter]:
                x, y, flat, _ = places[bar]
                size = (w * 0.82, t) if flat else (t, height * 0.46)
                self.patch(side, (at[0] + mirror * (centre + x * w / 2), at[1] + y * height / 2), size, paint)

    def ink_on(self, solid):
        """The markings as thin faces that lie on those of a layer."""
        tree = BVHTree.FromPolygons(solid.points, solid.faces)
        ink, lift = Layer(), self.fine * 0.06
        for order, (side, corners, paint) in enumerate(self.marks):
            facing, u, v = SIDES[side]
            facing, landed = Vector(facing), []
            for corner in corners:
                start = facing * 100
                start[u], start[v] = corner[0], corner[1]
                spot, normal, _, _ = tree.ray_cast(start, -facing)
                if spot is None or normal.dot(facing) < 0.25:
                    break
                # later marks lie a hair higher, so they cover earlier ones
                landed.append(tuple(spot + normal * lift * (1 + order * 0.002)))
            else:
                ink.add(landed, [list(range(len(landed)))], paint, 0)
        return ink
