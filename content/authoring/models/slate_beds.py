"""Boreal's slate, which has split along its level beds and holds snow on its ledges. Walls stand with their face toward +y, and
outcrops lean downwind, which is the same way. What collides is plain."""

import math

from mathutils import Vector

from frost import Sculpture, ramp

TONES = [(.4, .43, .52), (.6, .63, .73), (.5, .51, .58)]
# Metres: how far a face leans back while it rises by one, how wide a ledge is, and how far its rim is rounded by the snow.
BATTER, LEDGE, RIM = .09, (.45, 1.1), .26
# Metres below the ground, and those by which corners stray.
FOOT, ASTRAY = 1.6, (.16, .14, .07)
# How far an outcrop leans while it rises by one.
LEAN = .24


class Beds:
    """Where the slate splits, and where it has broken back to a ledge. All pillars of a wall share them, as they were one rock."""

    def __init__(self, s, high, lean):
        self.tops, self.is_ledge, self.lean, self.dip = [], [], lean, (s.any(-.05, .05), s.any(-.03, .03) - lean)
        top, since = -FOOT, 0
        while top < high + 1:
            thick = s.dice.choice((.28, .4, .75, 1.2, 1.6))
            top, since = top + thick, since + thick
            self.tops.append(top)
            self.is_ledge.append(top > .9 and since > 1.5 and s.any(0, 1) < .75)
            since *= not self.is_ledge[-1]

    def lifted(self, point, height):
        return Vector((point[0], point[1] + height * self.lean, height + point[0] * self.dip[0] + point[1] * self.dip[1]))


class Pillar:
    """Its outline runs to the left as seen from above, beginning at its back."""

    def __init__(self, s, beds, at, size, high):
        wide, deep = size[0] / 2, size[1] / 2
        cut = [s.any(.25, .8) for _ in range(4)]
        outline = [(-wide, -deep), (wide, -deep), (wide, deep * cut[0] - .3), (wide * cut[1], deep), (-wide * cut[2], deep * s.any(.85, 1)), (-wide, deep * cut[3] - .3)]
        turn = math.radians(s.any(-11, 11))
        self.corners = [(x * math.cos(turn) - y * math.sin(turn), x * math.sin(turn) + y * math.cos(turn)) for x, y in outline]
        self.s, self.beds, self.at, self.high, self.half = s, beds, at, high, (wide, deep)
        self.tone = ramp(TONES, s.any(0, 1)) * s.any(.9, 1.1)
        self.slices = list(self.cut())

    def cut(self):
        """From its foot: each bed's top, how far in its face lies, its corners' places, its tone, and whether a ledge ends it."""
        s, back = self.s, 0
        for top, is_ledge in zip(self.beds.tops, self.beds.is_ledge):
            is_ledge &= s.any(0, 1) < .8
            is_last = top > self.high
            yield top, back + s.any(-.07, .1), [[s.any(-way, way) for way in ASTRAY] for _ in self.corners], s.any(.88, 1.1), is_ledge or is_last
            if is_last:
                return
            back += s.any(*LEDGE) * is_ledge

    def ring(self, height, back, astray):
        """Its corners at that height. The back of a wall stays where it is, in the hill."""
        back += BATTER * max(height, 0)
        (wide, deep), behind = self.half, 0 if self.beds.lean else self.half[1]
        narrow, flat = max(1 - back * .4 / wide, .5), max(1 - back / deep / 2, .4)
        return [self.beds.lifted((self.at[0] + x * narrow + a, self.at[1] + (y + behind) * flat - behind + b), height + c)
                for (x, y), (a, b, c) in zip(self.corners, astray)]

    def join(self, level, below, above, tone, low=1, high=1):
        colours = [self.tone * tone * shade for shade in (low, low, high, high)]
        for side in range(len(below)):
            after = (side + 1) % len(below)
            level.add("Slate", [below[side], below[after], above[after], above[side]], [range(4)], colours)

    def slabs(self, detail):
        """Neighbouring beds become one slab: at detail 1 all between two ledges, at detail 0 about half of the pillar."""
        ends = [number for number, piece in enumerate(self.slices, 1) if detail > 1 or piece[-1]]
        if not detail:
            ends = sorted({ends[len(ends) // 2 - 1], ends[-1]})
        for first, end in zip([0, *ends], ends):
            slab = self.slices[first:end]
            yield slab[-1][0], sum(piece[1] for piece in slab) / len(slab), *slab[0][2:4], slab[-1][-1]

    def stand(self, level, detail):
        """From 2 for all its beds to 0 for two slabs."""
        start, before = -FOOT, None
        for top, back, astray, tone, is_ledge in self.slabs(detail):
            foot = self.ring(start, back, astray)
            if before:
                self.join(level, before, foot, tone * .9)
            rim = RIM * is_ledge * (detail > 0)
            edge = self.ring(top - rim, back, astray)
            self.join(level, foot, edge, tone, .8, 1.04)
            before, start = edge, top
            if rim:
                before = self.ring(top, back + rim, astray)
                self.join(level, edge, before, tone)
        level.add("Slate", before, [range(len(before))], self.tone)


def rock(name, *pillars, lean=0):
    """Each pillar is (x, y of its middle, width, depth, height)."""
    s, far, farthest, solid = Sculpture(name), Sculpture(name), Sculpture(name), Sculpture(f"{name}_solid")
    beds = Beds(s, max(pillar[-1] for pillar in pillars), lean)
    for x, y, wide, deep, high in pillars:
        pillar = Pillar(s, beds, (x, y), (wide, deep), high)
        for level, detail in ((s, 2), (far, 1), (farthest, 0), (solid, 0)):
            pillar.stand(level, detail)
    s.write(far, farthest)
    solid.write()


rock("slate_wall1", (-1.5, 0, 6, 5, 8), (2.5, 0, 4.4, 4.6, 5), (.9, 1.1, 3.4, 3, 1.6))
rock("slate_wall2", (-2.6, -.1, 4, 4.6, 4.4), (1.2, 0, 6, 5, 7.4), (-.8, .9, 3, 3.4, 2.6))
rock("slate_wall3", (.2, -.1, 7.4, 4.8, 6), (-1, -.5, 4.4, 4, 8), (2, 1, 4, 3.2, 2.2))
rock("strata1", (0, -2.6, 4, 4, 4.6), (.3, -.6, 4.6, 4.6, 7.2), (-.5, 1.8, 3.4, 3.2, 2.6), lean=LEAN)
rock("strata2", (.4, -1.4, 4.4, 5, 7.4), (-.9, .8, 3.6, 4, 4.2), lean=LEAN)
rock("strata3", (-.4, -2.2, 3.8, 4, 3.4), (.2, -.2, 5, 5, 6.2), (1, 2.2, 3, 2.8, 2), lean=LEAN)
