"""Boreal's dark rock, whose slabs lean downwind, along y, and its boulders. From near their faces have flaked; what collides is
plain."""

import copy
import math
import random

import bpy
import numpy as np
from mathutils import Vector
from mathutils.geometry import intersect_point_line, normal

from frost import Sculpture, placed, ramp

LEAN = 38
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


class FarSlate(Slate):
    """Its faces stay whole, and lie under an even cover. Those below the ground are left out."""

    def add(self, paint, points, faces, colours):
        if max(point.z for point in points) > .3:
            is_up, is_wide = self.covers_up(points)
            self.covers += [(.2 if is_wide else 0) if is_up else 1] * len(points)
            Sculpture.add(self, paint, points, faces, colours)


class Flakes:
    """Where rock has split off along its beds, others still stand out, and hold snow on their upper edges. None leaves the box around
    the plain rock, by which levels place it."""

    # Metres: how high and how long the largest are, and how far the boldest stands out.
    HIGH, LONG, BOLDEST = 1.7, 3.6, .36
    GONE, COVER = .45, .28

    def __init__(self, rock):
        self.rock, self.dice, self.blocks = rock, random.Random(f"{rock.name} flakes"), []

    def remember(self, bm, colour):
        bm.normal_update()
        self.blocks.append(([([corner.co.copy() for corner in face.verts], face.normal.copy()) for face in bm.faces], colour))

    def is_hidden(self, point, own):
        return point.z < -.4 or any(all((point - corners[0]).dot(way) < -.05 for corners, way in faces)
                                    for faces, _ in self.blocks if faces is not own)

    def pieces(self, outline, up, along):
        """Cuts across what is too high or too long, until nothing is."""
        longest = 0
        for way, most in ((up, self.HIGH), (along, self.LONG)):
            reaches = [corner.dot(way) for corner in outline]
            span = max(reaches) - min(reaches)
            if span / most > longest:
                longest, across, at = span / most, way, min(reaches) + span * self.dice.uniform(.3, .7)
        if longest < self.dice.uniform(.65, 1.25):
            return [outline]
        middle = sum(outline, Vector()) / len(outline)
        place = middle + across * (at - middle.dot(across))
        across = up + along * self.dice.uniform(-.22, .22) if across is up else along + up * self.dice.uniform(-.7, .7)
        halves = [], []
        for corner, after in zip(outline, outline[1:] + outline[:1]):
            here, there = (corner - place).dot(across), (after - place).dot(across)
            halves[here > 0].append(corner)
            if (here > 0) != (there > 0):
                for half in halves:
                    half.append(corner.lerp(after, here / (here - there)))
        return [piece for half in halves if len(half) > 2 for piece in self.pieces(half, up, along)]

    def add(self, face, colours):
        """Snow lies on it evenly."""
        Sculpture.add(self.rock, "Slate", face, [range(len(face))], colours)
        self.rock.covers += [self.COVER if normal(face).z >= .35 else 1] * len(face)

    def raise_piece(self, outline, way, colour):
        sides = list(zip(outline, outline[1:] + outline[:1]))
        middle = sum(outline, Vector()) / len(outline)
        breadth = min((middle - intersect_point_line(middle, a, b)[0]).length for a, b in sides)
        if breadth < .2 or min(corner.z for corner in outline) < -1.2:
            return
        out = self.dice.choice((.3, .6, 1)) * self.BOLDEST * min(1, breadth / .5)
        tilt = Vector([self.dice.uniform(-.09, .09) for _ in range(3)])
        top = [corner.lerp(middle, self.dice.uniform(0, .06)) + way * max(out + (corner - middle).dot(tilt), .05) for corner in outline]
        top = [Vector(np.clip(corner, *self.box)) for corner in top]
        tone = self.dice.uniform(.84, 1.14)
        self.add(top, [colour(point) * tone for point in top])
        for (a, b), above_a, above_b in zip(sides, top, top[1:] + top[:1]):
            wall = [a - way * .03, b - way * .03, above_b, above_a]
            self.add(wall, [colour(point) * tone * .9 for point in wall])

    def split(self, *plain):
        points = np.concatenate([level.paints["Slate"][0] for level in plain])
        self.box = points.min(0), points.max(0)
        for faces, colour in self.blocks:
            for outline, way in faces:
                if abs(way.z) > .85:
                    continue
                along = way.cross((0, 0, 1)).normalized()
                for piece in self.pieces(outline, along.cross(way), along):
                    if self.dice.random() > self.GONE and not self.is_hidden(sum(piece, Vector()) / len(piece) + way * .15, faces):
                        self.raise_piece(piece, way, colour)


def strata(name, slabs):
    """Each slab is (x, y of its foot, width, length)."""
    s, far = Slate(name), FarSlate(name)
    flakes = Flakes(s)
    for x, y, wide, long in slabs:
        place = placed((x, y, -1), (-LEAN + s.any(-3, 3), s.any(-4, 4), s.any(-7, 7)))
        tone = ramp(TONES, s.any(0, 1))
        size = wide, s.any(1.4, 2.1), long
        far.dice.setstate(s.dice.getstate())
        tones = None

        def colour(point, tone=tone):
            return tone * (.7 + .04 * point.z)

        for level, first in ((s, 0), (far, 4)):
            block = level.block(size, place, .74, 6, .9, first)
            if level is s:
                flakes.remember(block, colour)
            tones = level.facets("Slate", block, colour, like=tones)
    for level in (s, far):
        level.covers = [Flakes.COVER if cover < 1 else 1 for cover in level.covers]
    plain = copy.deepcopy(s)
    plain.name = f"{name}_solid"
    plain.write()
    flakes.split(plain, far)
    s.write(plain, far)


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


strata("strata1", [(-.3, -4.2, 3.6, 4.5), (.5, -3.4, 4.2, 7.4), (-.6, -2.5, 4, 10), (.8, -1.6, 3.2, 8.4), (-.2, -.5, 3.8, 6), (.4, .7, 3, 3.6)])
strata("strata2", [(.9, -3.8, 3, 6), (-1.2, -3.2, 3, 8.4), (.9, -2.2, 3.4, 10), (-1.1, -1.4, 3.2, 7), (.2, 0, 4.4, 4.6)])
strata("strata3", [(0, -4, 4.8, 7), (.3, -2.8, 5.4, 9), (-.4, -1.6, 4.6, 9.6), (.6, -.3, 4.4, 6.4), (-.8, .8, 3, 4)])
stones("slate_boulder", (2.6, 2, 1.9), (1.1, .9, .9))
stones("slate_stone", (.7, .5, .45))
rubble("slate_rubble", (0, 0, 1.5, 11, 1.1), (1.5, .6, .9, 6, .6))
