"""What people build with on Boreal: red hulls, yellow steel, warm lamps; and the icicles that grow on them."""

import math
import random

from mathutils import Vector

from framing import Building, cut_corners, girder
from paints import BODY, CRYSTAL, PAINTS, Paint
from shapes import bevel_sharp, rings_to_mesh

PAINTS.update({
    "hull":        Paint((.46, .055, .028), .5, 0, .7, BODY),
    "hull dark":   Paint((.27, .035, .022), .55, 0, .7, BODY),
    "yellow":      Paint((.8, .38, .02), .5, 0, .6, BODY),
    "harbour":     Paint((.05, .2, .38), .5, 0, .6, BODY),
    "polar white": Paint((.78, .77, .73), .45, 0, .4, BODY),
    "icicle":      Paint((.42, .72, .95), .15, 0, .5, CRYSTAL)})

LAMP_LIGHT = (1, .5, .14)


class PolarBuilding(Building):
    def __init__(self, name, fine, texture=1024):
        super().__init__(name, fine, texture)
        self.light = LAMP_LIGHT

    def body(self, ribs, paint, cut=.24, x=0, bevel=None):
        """A tube of eight sides along y, through ribs of (y, width, height, the height of its middle)."""
        bm = rings_to_mesh([[(u, y, v) for u, v in cut_corners(wide, high, min(wide, high) * cut, (x, middle))]
                            for y, wide, high, middle in ribs])
        bevel_sharp(bm, self.fine if bevel is None else bevel)
        self.put(bm, paint)

    def bar(self, a, b, thick, paint):
        girder(self, a, b, (thick, thick), paint, 0)

    def railing(self, *corners):
        for a, b in zip(map(Vector, corners), map(Vector, corners[1:])):
            for high in (.55, 1.05):
                self.strut(a + Vector((0, 0, high)), b + Vector((0, 0, high)), .035, "yellow", 4)
            posts = math.ceil((b - a).length / 1.4)
            for post in (a.lerp(b, number / posts) for number in range(posts + 1)):
                self.strut(post, post + Vector((0, 0, 1.05)), .04, "graphite", 4)

    def lattice(self, foot, top, halves, storeys, thick, paint="yellow"):
        """An upright tower of four legs; `halves` are half its widths at both ends."""
        def corners(storey):
            share = storey / storeys
            half = halves[0] + (halves[1] - halves[0]) * share
            return [(x * half, y * half, foot + (top - foot) * share) for x, y in ((-1, -1), (1, -1), (1, 1), (-1, 1))]
        for side in range(4):
            self.bar(corners(0)[side], corners(storeys)[side], thick * 2, paint)
            for storey in range(storeys):
                low, high = corners(storey), corners(storey + 1)
                self.strut(high[side], high[side - 1], thick * .7, paint, 4)
                self.strut(low[side - storey % 2], high[side - 1 + storey % 2], thick * .55, paint, 4)

    def icicles(self, a, b, count, longest, down=(0, 0, -1)):
        dice, a, b = random.Random(count), Vector(a), Vector(b)
        for _ in range(count):
            root, long = a.lerp(b, dice.random()), longest * (.2 + .8 * dice.random() ** 2.5)
            ring = [Vector((math.cos(turn), math.sin(turn), 0)) * (longest * .025 + long * .035) for turn in (0, 2.1, 4.2)]
            self.put(rings_to_mesh([[root + way for way in ring], [root + Vector(down) * long + way * .05 for way in ring]], False), "icicle")
