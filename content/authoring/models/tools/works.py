"""What refineries, digs and quarries are put together from."""

import math

from mathutils import Vector

from framing import around
from machinery import Machine
from paints import BODY, PAINTS, WARM_LIGHT, Paint

PAINTS["oxide"] = Paint((.36, .075, .035), .6, 0, .8, BODY)
PAINTS["yellow"] = Paint((.72, .42, .035), .5, 0, .7, BODY)
PAINTS["petrol"] = Paint((.02, .22, .23), .5, 0, .6, BODY)
PAINTS["concrete"] = Paint((.36, .33, .29), .9, 0, .4, BODY)
PAINTS["canvas"] = Paint((.74, .66, .5), .9, 0, 0, BODY)


class Works(Machine):
    """Its lamps are warm, so that they are not taken for those of a side."""

    def __init__(self, name, fine, texture=1024):
        super().__init__(name, fine, texture)
        self.light = WARM_LIGHT

    def bar(self, a, b, width, paint="graphite"):
        self.strut(a, b, width * .7, paint, 4)

    def drum(self, profile, at=(0, 0, 0), paint="shell", sides=16):
        self.lathe(profile, at, paint, "z", sides)

    def band(self, radius, low, high, at=(0, 0, 0), paint="petrol", sides=16):
        self.drum([(radius, low), (radius, high)], at, paint, sides)

    def pipe(self, points, radius, paint="shell dim"):
        self.hose(rounded(points, radius * 2), radius, paint, 1, 8, 0)

    def railing(self, points, paint="yellow", width=.05):
        """With a post at each point."""
        up = Vector((0, 0, 1.05))
        for a, b in zip(points, points[1:]):
            for share in (.5, 1):
                self.bar(Vector(a) + up * share, Vector(b) + up * share, width * share ** .5, paint)
        for point in points:
            self.bar(point, Vector(point) + up, width, paint)

    def gallery(self, radius, height, at=(0, 0, 0), sides=8):
        """A round platform."""
        self.drum([(radius * .7, height - .45), (radius, height - .15), (radius, height)], at, "graphite", sides)
        self.railing([Vector(at) + Vector(around(radius - .1, (i + .5) * 360 / sides, height)) for i in range(sides + 1)], width=.07)

    def truss(self, a, b, start, end, bays, width, paint):
        """A lattice of four chords; `start` and `end` are the widths of its ends."""
        a, b = Vector(a), Vector(b)
        aim = (b - a).to_track_quat("Z", "Y")

        def corner(bay, number):
            share = bay / bays
            half = (start + (end - start) * share) / 2
            x, y = ((-1, -1), (1, -1), (1, 1), (-1, 1))[number % 4]
            return a.lerp(b, share) + aim @ Vector((x * half, y * half, 0))
        for number in range(4):
            self.bar(corner(0, number), corner(bays, number), width, paint)
            for bay in range(bays):
                self.bar(corner(bay, number + bay % 2), corner(bay + 1, number + 1 - bay % 2), width * .55, paint)
            for bay in range(0, bays + 1, 2):
                self.bar(corner(bay, number), corner(bay, number + 1), width * .55, paint)

    def beacon(self, at, radius=.25):
        self.drum([(radius, 0), (radius, radius * 1.4), (radius * .4, radius * 2)], at, "glow", 6)

    def windows(self, at, count, size, step, turn=0):
        """A lit row that faces forward, or as far to the left as it is turned."""
        along = Vector((math.cos(math.radians(turn)), math.sin(math.radians(turn)), 0))
        self.box((step * count + .1, .12, size[1] + .24), at, "graphite", 0, (0, 0, turn))
        for i in range(count):
            self.box((size[0], .16, size[1]), Vector(at) + along * step * (i - (count - 1) / 2), "glow", 0, (0, 0, turn))


def rounded(points, reach):
    points = [Vector(point) for point in points]
    bends = [corner + (other - corner).normalized() * reach for before, corner, after in zip(points, points[1:], points[2:])
             for other in (before, after)]
    ends = [points[0], *bends, points[-1]]
    # Each straight run gets points close to its ends, or it would taper towards the bends.
    return [a.lerp(b, share) for number, (a, b) in enumerate(zip(ends, ends[1:]))
            for share in ((0,) if number % 2 else (0, .04, .96))] + [ends[-1]]
