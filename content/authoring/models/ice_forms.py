"""Ice stands upright: the towers that wall a glacier's lanes, bergs, shards, and two bridges."""

import math

import bpy
import numpy as np
from mathutils import Matrix, Vector

from crystals import LIT, crystal
from frost import ICE, SNOW, Sculpture, hull_of, placed, ramp
from noise import smooth

WHITE = (1, 1, 1)
# Crushed ice around their feet, from its rim to the middle: how far out, how high, and how much in their shade.
HEAP = [(1.4, -.12, (.4, .52, .68)), (1.06, .005, (.4, .52, .68)), (.76, .08, (.34, .48, .68)), (.42, .13, (.18, .32, .55)), (.1, .15, (.1, .22, .44))]


def snow_on(s, bm, thick):
    """A pillow on the most level of a block's high faces, with round corners. Nothing stays on a steep one."""
    bm.normal_update()
    top = max(bm.faces, key=lambda face: face.calc_area() * face.normal.z ** 3)
    corners, middle = [corner.co.copy() for corner in top.verts], top.calc_center_median()
    outline = [corner.lerp(beside, .22) for number, corner in enumerate(corners) for beside in (corners[number - 1], corners[(number + 1) % len(corners)])]
    rings = []
    for out, high, sag in ((.5, -.3, .8), (.3, .35, .2), (-1.2, .95, 0), (-3.2, 1.25, 0)):
        sags = np.repeat([sag * s.any(0, 1) for _ in corners], 2)
        # As far beyond the edge on all sides, so that what is pointed does not grow a spur.
        rings.append([middle + (point - middle) * max(1 + out * thick / (point - middle).length, .2) + Vector((0, 0, thick * (high - down)))
                      for point, down in zip(outline, sags)])
    if top.normal.z > .8:
        s.skin("Snow", rings, [SNOW] * 4)


def tower(s, far, size, at, tallest, lean=7):
    def colour(point):
        return ramp(ICE, point.z / (size[2] + tallest) * 1.9)
    bm = s.block(size, placed((*at, -.5), (s.any(-lean, lean), s.any(-lean, lean), s.any(0, 90))), s.any(.6, .82), 8, .5)
    snow_on(s, bm, min(size[:2]) * .09)
    plain = bm.copy()
    far.facets("Ice", plain, colour, like=s.facets("Ice", bm, colour, min(size[:2]) * .013, .25))


def serac(name, *towers):
    """From afar its edges are sharp."""
    s, far = Sculpture(name), Sculpture(name)
    for size, at in towers:
        tower(s, far, size, at, towers[0][0][2])
    if "Snow" in s.paints:
        far.paints["Snow"] = s.paints["Snow"]
    s.write(far)


def wedges(name, high, count):
    """What stops shots, shaped as plainly as a cluster can be; and how large each of its wedges is, and where."""
    s, stems = Sculpture(name), []
    for number in range(count):
        long, turn = high * (s.any(.35, .8) if number else 1), number * 2.4
        far = high * .24 * bool(number)
        # They reach deep into the ground, since they also stand on slopes.
        foot = .3 * high
        place = placed((np.cos(turn) * far, np.sin(turn) * far, -foot), (-np.sin(turn) * 22 * bool(number), np.cos(turn) * s.any(6, 24), s.any(-20, 20)))
        stems.append(((long * .42 + high * .06, long * .27 + high * .04, long + foot), place))
        s.facets("Ice", s.block(*stems[-1], s.any(.3, .45), 4, 1.3), lambda _: np.ones(3), tones=.3)
    return s, stems


def druse(high, shares):
    """Crystals that all grew from one root."""
    for number, share in enumerate(shares):
        turn, long, lean = number * 2.4 + .5, high * share, number and 12 + number * 6
        far = high * .12 * bool(number)
        yield ((long * .36 + high * .04, long * .3 + high * .04, long + high * .3),
               placed((math.cos(turn) * far, math.sin(turn) * far, -high * .3), (0, lean or 5, math.degrees(turn))))


def shards(name, high, stems, small):
    """Crystals that broke out of the ground, between small ones, in a heap of what they crushed. The farther away, the fewer are
    there, in the same tones."""
    s, *coarser = levels = [Sculpture(name) for _ in range(3)]

    def stand(bm, tones, seen_in, bevel=0):
        plain = [bm.copy() for _ in range(1, seen_in)]
        known = s.facets("Ice", bm, lambda point: ramp(LIT, .1 + point.z / high * .9), bevel, tones)
        for level, other in zip(coarser, plain):
            level.facets("Ice", other, lambda point: ramp(LIT, .1 + point.z / high * .9), like=known)

    def around(number, wide):
        turn = number * 2.4 + 1.2
        return turn, (math.cos(turn) * wide * high, math.sin(turn) * wide * high)

    for number, (size, place) in enumerate(stems):
        stand(crystal(s, size, place), .22, 3 if number < 3 or high > 1 else 2, high * .006 * (number < 4))
    for number in range(small):
        (turn, at), long = around(number, s.any(.18, .34)), high * s.any(.16, .34)
        stand(crystal(s, (long * .5, long * .42, long * 1.5), placed((*at, -long * .5), (0, s.any(15, 42), math.degrees(turn)))), .22, 1 + (number < 1))
    for number in range(small * 3):
        (_, at), wide = around(number * 1.7, s.any(.34, .56)), high * (.04 + .09 * s.any(0, 1) ** 2)
        lump = hull_of([(x + s.any(-.3, .3), y + s.any(-.3, .3), z) for x, y, z in ((-.6, -.5, -.5), (.6, -.4, -.5), (0, .6, -.5), (-.3, .1, .5), (.4, 0, .35))])
        lump.transform(placed((*at, wide * .45 + high * .01), (s.any(-30, 30), s.any(-30, 30), s.any(0, 360))) @ Matrix.Scale(wide * 1.5, 4))
        stand(lump, .35, 1 + (wide > high * .085))

    waves = [(count, s.any(.06, .14), s.any(0, math.tau)) for count in (2, 3, 5)]
    for level, sides, profile in zip(levels, (15, 9, 5), (HEAP, HEAP[::2], HEAP[::3])):
        bent = [(turn, high * .42 * (1 + sum(deep * math.sin(count * turn + start) for count, deep, start in waves)))
                for turn in np.linspace(0, math.tau, sides, endpoint=False)]
        level.skin("Snow", [[(math.cos(turn) * out * wide, math.sin(turn) * out * wide, up * high) for turn, wide in bent] for out, up, _ in profile],
                   [shade for *_, shade in profile])
    s.write(*coarser)


class Bridge(Sculpture):
    """The material of the ground lies on its snow, with weights that are drawn out over the whole bridge."""

    def __init__(self, name, half, wide):
        super().__init__(name)
        self.half, self.wide = half, wide

    def stand(self, suffix=""):
        super().stand(suffix)
        mesh = bpy.data.objects["Snow" + suffix].data
        places = np.empty(len(mesh.vertices) * 3)
        mesh.vertices.foreach_get("co", places)
        corners = np.empty(len(mesh.loops), int)
        mesh.loops.foreach_get("vertex_index", corners)
        shares = places.reshape(-1, 3)[corners, :2] / (self.wide * 2.4, self.half * 2.5) + .5
        mesh.uv_layers.new(name="weights").data.foreach_set("uv", shares.ravel())


def bridge(name, half, wide, legs, hump):
    """It runs along y, with the middle of its deck at the origin. The plain twin is what one walks on. Both its feet end as
    deep, and broad, so that it also stands on open ground."""
    def deck(y):
        return -hump * (y / half) ** 2

    def belly(y):
        return -(2.2 + hump * .6) - legs * abs(y / half) ** 2.8

    s, solid = Bridge(name, half, wide), Sculpture(f"{name}_solid")
    joints = np.linspace(-half, half, 12) + [s.any(-.6, .6) for _ in range(12)]
    for start, end in zip(joints, joints[1:]):
        solid.facets("Ice", hull_of([(x, y, z) for x in (-wide, wide) for y in (start, end) for z in (deck(y), belly(y))]), lambda _: np.ones(3))
        for side in (-1, 1):
            solid.facets("Ice", hull_of([(side * x, y, deck(y) + z) for x in (wide - .1, wide + .5) for y in (start, end) for z in (-.3, .65)]),
                         lambda _: np.ones(3))
            out = side * wide * s.any(1.05, 1.22)
            corners = [corner for y in (start - .3, end + .3) for corner in [
                (0, y, deck(y) - .1), (out * .96, y, deck(y) - .1), (out * s.any(1, 1.16), y + s.any(-.5, .5), deck(y) + (belly(y) - deck(y)) * s.any(.25, .6)),
                (out * .75, y, belly(y) + s.any(-.3, .4)), (0, y, belly(y))]]
            s.facets("Ice", hull_of(corners), lambda point: ramp(ICE, .12 + .85 * (point.z - belly(point.y)) / (deck(point.y) - belly(point.y))), .06)
            if abs(start + end) < half * 1.2:
                s.icicles((out * .72, start, belly(start) + .5), (out * .72, end, belly(end) + .5), 6, 3.4)
    sole = belly(half + 1)
    for end in (-1, 1):
        inner, outer = end * (half - 2.6), end * (half + .2)
        foot = [(x, y, z) for x in (-wide, wide) for y, z in ((inner, sole), (outer, sole), (inner, belly(inner) + .6), (outer, belly(inner)))]
        solid.facets("Ice", hull_of(foot), lambda _: np.ones(3))
        for side in (-1, 1):
            corners = [(out * side * wide, y, z) for out in (0, s.any(1, 1.12))
                       for y, z in ((inner, sole), (outer, sole), (inner + end * s.any(.1, .5), belly(inner) + .6), (outer, belly(inner)))]
            s.facets("Ice", hull_of(corners), lambda _: ramp(ICE, .12), .06)
    for side in (-1, 1):
        bank = [(side * wide * s.any(1, 1.05), y, deck(y)) for y in np.linspace(-half - 1, half + 1, 22)]
        s.tube("Snow", bank, [.05] + [s.any(.45, .7) for _ in range(14)] + [.05], [WHITE], 8, 1.4)
    tread(s, half, wide * 1.04, deck)
    s.write()
    solid.write()


def tread(s, half, wide, height):
    """Snow over the whole length of a deck. Its ends run out on the road, here sooner and there later, and so level that
    the light shows no edge."""
    rows, columns = np.linspace(-half - 4.5, half + 4.5, 70), np.linspace(-1, 1, 13)
    reach = {(end, x): s.any(2.8, 3.8) * (1 - .7 * x ** 4) for end in (False, True) for x in columns}
    points = []
    for y in rows:
        for x in columns:
            out = max(abs(y) - half, 0) / reach[y > 0, x]
            sunk = .17 * smooth(0, 1, out) + .09 * max(out - .75, 0)
            points.append((x * wide, y, height(np.clip(y, -half, half)) + .02 - sunk))
    s.add("Snow", points, [(row * 13 + step, row * 13 + step + 1, row * 13 + step + 14, row * 13 + step + 13)
                           for row in range(len(rows) - 1) for step in range(12)], WHITE)


serac("serac1", ((4.6, 4, 9), (0, 0)), ((2.8, 2.6, 5.6), (1.6, 1.3)), ((2.4, 2.2, 3.4), (-1.3, 1.6)))
serac("serac2", ((6, 3.8, 9), (0, -.3)), ((3.4, 2.6, 6.8), (-1.4, 1.2)))
serac("serac3", ((3.4, 3.2, 9), (-.9, 0)), ((3.2, 3, 7.6), (1.4, -.4)), ((2.6, 2, 4.4), (.3, 1.6)))
serac("ice_block", ((2.8, 2, 2.1), (0, 0)), ((1.4, 1.2, 1.3), (1.5, .6)))
serac("iceberg", ((60, 38, 24), (0, 0)), ((36, 30, 15), (36, 8)), ((22, 18, 32), (-22, -6)), ((26, 20, 9), (-40, 12)), ((14, 12, 11), (14, -22)))
solid, stems = wedges("ice_shards_solid", 3.2, 6)
solid.write()
shards("ice_shards", 3.2, stems, 7)
shards("ice_splinters", .7, druse(.7, (1, .78, .62, .7, .46)), 5)
bridge("ice_arch", 18, 3, 17, 2.4)
bridge("ice_span", 13, 4.6, 9, 0)
