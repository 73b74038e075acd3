"""The walls of the first battle's canyon: beds of red and cream stone that run on through all of it, washed out below
and standing over at the top. They follow the ground of the level as that was last made, so after a change of its
shape make `levels/FirstBattle`, this, and the level once more."""

import bpy
import numpy as np

from blur import blurred
from fields import Field, thinned
from glb import clear_scene, write_glb
from land import add_land
from level_ground import LevelGround
from noise import clouds, mixed, smooth
from strata import facing, layered, triangles_of

HALF, PARTS = 107, 3
STEP, REACH = .65, np.arange(0, 4.01, .5)
START, GAP = (0, -73), (2, 5.5)
# The layer of the ground that lanes are painted with, and the metres that a pixel of it covers.
LANE, PAINT = 1, .5
RUST, RED, CLAY, OCHRE, CREAM = (.5, .2, .13), (.68, .3, .18), (.8, .42, .26), (.95, .64, .4), (1, .88, .7)


class Ground(LevelGround):
    """It also knows its lanes."""

    def __init__(self):
        super().__init__("f0f2e17e-c61c-4277-a6c1-40ea7f5a2d8d")
        # Where they run, as far as a unit's elbows reach.
        self.lanes = blurred(self.picture("splatTex")[..., LANE], .8 / PAINT)

    def is_lane(self, x, z):
        rows, columns = self.lanes.shape
        row, column = (np.clip((way - start) / PAINT, 0, count - 1).astype(int)
                       for way, start, count in ((z, self.corner[1], rows), (x, self.corner[0], columns)))
        return self.lanes[row, column]

    def around(self, x, z, pick):
        """The highest or lowest ground within each reach."""
        found = [self.height(x, z)]
        for reach in REACH[1:]:
            ring = [self.height(x + reach * np.sin(turn), z + reach * np.cos(turn)) for turn in np.arange(16) * np.pi / 8]
            found.append(pick([found[-1], *ring], axis=0))
        return np.array(found)


def crossing(tops, up, rising):
    """How far it is to ground that is so high, or no longer is."""
    far = np.full(tops.shape[1:], REACH[-1])
    for index in range(len(REACH) - 1, 0, -1):
        before, after = tops[index - 1], tops[index]
        passes = (after >= up) if rising else (after < up)
        share = np.clip((up - before) / np.where(after == before, 1, after - before), 0, 1)
        far = np.where(passes, REACH[index - 1] + share * (REACH[index] - REACH[index - 1]), far)
    return far


def at_reach(tops, reach):
    place = np.clip(reach / REACH[1], 0, len(REACH) - 1.001)
    index = place.astype(int)
    first, second = (np.take_along_axis(tops, (index + more)[None], 0)[0] for more in (0, 1))
    return first + (second - first) * (place - index)


dice = np.random.default_rng(11)
BEDS = np.cumsum(np.where(np.arange(22) % 2, dice.uniform(1.2, 2, 22), dice.uniform(1.9, 3.4, 22))) - 11
# Soft ones lie further back than those above and below them.
OUT = np.where(np.arange(23) % 2, dice.uniform(.15, .4, 23), dice.uniform(.9, 1.5, 23))
JUTS = np.where(np.arange(23) % 2, dice.uniform(-.26, -.1, 23), dice.uniform(.06, .2, 23))
TONES = np.array([(RED, CLAY, RUST, OCHRE, RED)[number // 2 % 5] if number % 2 == 0 else (CREAM, OCHRE, CREAM)[number // 2 % 3] for number in range(23)])

# From near, a groove that was washed out parts each bed into two layers; but not where nobody comes near.
GROOVES = (BEDS[:-1] + np.diff(BEDS) * dice.uniform(.25, .65, 21))[(BEDS[:-1] > -3) & (BEDS[:-1] < 19)]
LAYERS = np.sort(np.concatenate([BEDS, GROOVES, GROOVES + dice.uniform(.16, .34, len(GROOVES))]))
LAYER_BEDS = np.searchsorted(BEDS, np.append(LAYERS, np.inf))
IS_GROOVE = np.isin(np.append(-np.inf, LAYERS), GROOVES)


def level_of(x, y, z):
    """The beds dip a little, and waver."""
    return z + .012 * x - .008 * y + 1.1 * (clouds(x / 34, y / 34, 0, 3, 2) - .5)


def faults(x, y):
    """Along cracks from top to bottom, beds have slipped by up to half a metre, so that no line runs on for long."""
    return np.round((clouds(x / 17, y / 17, 0, 51, 1) - .5) * 9 + (clouds(x / 5, y / 5, 0, 53, 1) - .5) * 3) * .27


def weathered(tones, beds, x, y, z):
    """Blocks of a bed differ and have dark joints, beds fade into the rock around them and come again, and rain has left
    streaks."""
    blocks = np.round((clouds(x / 5 + beds * 7.3, y / 5, 0, 13, 1) - .5) * 7) / 7
    joints = smooth(.05, 0, np.abs(clouds(x / 4.5 + beds * 7.3, y / 4.5, 0, 67, 1) - .5))
    fading = .1 + .55 * smooth(.42, .62, clouds(x / 21 + beds * 3.1, y / 21, 0, 61, 2))
    streaks = smooth(.52, .66, clouds(x / 2.6, y / 2.6, z / 19, 63, 2)) * smooth(.4, .6, clouds(x / 24, y / 24, z / 30, 64, 1))
    tones = mixed(tones, (.84, .5, .33), fading) * ((1 + .5 * blocks) * (1 - .35 * joints))[:, None]
    return mixed(tones, tones * (.5, .46, .5), .75 * streaks)


def canyon(ground):
    """Stone before every steep place: each bed stands `out` metres further than the ground does at its height, more
    above than at the foot, where units pass. Elsewhere, and below lanes, it lies just under the ground."""
    field = Field((-HALF, -HALF, -8), (HALF, HALF, 34), STEP)
    x, y, heights = field.points()
    x, y = np.broadcast_arrays(x[..., 0], y[..., 0])
    tops, feet = ground.around(x, y, np.max), ground.around(x, y, np.min)
    here, highest, foot = tops[0], tops[-1], feet[-3]
    wall, lane = smooth(2.6, 3.6, tops[5] - feet[5]), smooth(.1, .4, ground.is_lane(x, y))
    # Whoever jumps short finds no ledge to stand on, and nothing hides the view from the start.
    away = smooth(9, 17, np.hypot(x - GAP[0], y - GAP[1])) * smooth(9, 15, np.hypot(x - START[0], y - START[1]))
    pillars = np.round((clouds(x / 13, y / 13, 0, 5, 2) - .5) * 10) / 10
    cracks = 1 - smooth(0, .07, np.abs(clouds(x / 10, y / 10, 0, 9, 2) - .5))
    brink = .05 + np.maximum(clouds(x / 5, y / 5, 0, 6, 2) - .5, 0) * smooth(10, 18, np.hypot(x - START[0], y - START[1]))
    # It stays below the sand of lanes and of level ground.
    lip = wall * (1 - lane) * brink - (1 - wall) * .9 - lane * .55
    for index, up in enumerate(heights[0, 0]):
        at = np.minimum(up, highest - .05)
        aside = np.where(here >= at, -crossing(feet, at, False), crossing(tops, at, True))
        bed = np.searchsorted(BEDS, level_of(x, y, up))
        # Each bed has broken into blocks of its own.
        blocks = np.round((clouds(x / 6 + bed * 7.3, y / 6, 0, 13, 1) - .5) * 6) / 6
        out = .65 + smooth(.4, 2.4, up - foot) * (OUT[bed] * (.15 + .85 * away) + away * (3.6 * pillars + 1.3 * blocks + .2)) - .8 * cracks * away
        out = np.clip(out, .6, 2.9 - 2.1 * lane) * wall - (1 - wall)
        field.far[..., index] = np.maximum(aside - out, up - at_reach(tops, np.maximum(out, 0)) - lip)
    return field


def whole(field, cells):
    """Without shards and slits that are narrower than so many cells, and a little rounder: where fewer triangles follow
    those, stone looks like folded paper."""
    far, bell = field.far, np.exp(-np.arange(-2, 3) ** 2 / .98)
    windows = np.lib.stride_tricks.sliding_window_view
    for pick, before, after in ((np.max, 0, 1), (np.min, 1, 0), (np.min, 0, 1), (np.max, 1, 0)):
        for axis in range(3):
            padding = [((cells - 1) * before, (cells - 1) * after) if way == axis else (0, 0) for way in range(3)]
            far = pick(windows(np.pad(far, padding, "edge"), cells, axis), -1)
    far = np.clip(far, -1.5, 1.5)
    for axis in range(3):
        far = windows(np.pad(far, [(2, 2) if way == axis else (0, 0) for way in range(3)], "edge"), 5, axis) @ (bell / bell.sum())
    return field.copy(far.astype(np.float32))


def surface(field, ground, count):
    points, faces = field.surface()
    bm = thinned(points, faces, count, points[:, 2] > ground.height(points[:, 0], points[:, 1]) - .3)
    return triangles_of(bm)


def walls_of(field, ground, count, is_near):
    """Their corners and triangles, and the colour of each corner. From afar, whole beds are enough."""
    points, triangles = surface(field, ground, count)
    points, layers, outward, triangles, rising = layered(points, level_of(*points.T) + faults(*points.T[:2]), triangles,
                                                         LAYERS if is_near else BEDS, is_near)
    tones = TONES[LAYER_BEDS[layers] if is_near else layers]
    if is_near:
        # Each has broken in places of its own.
        chips = np.round(5 * (clouds(points[:, 0] / 2.4 + layers * 5.1, points[:, 1] / 2.4, 0, 17, 1) - .5)) / 5
        out = JUTS[LAYER_BEDS[layers]] + np.where(IS_GROOVE[layers], -.22, .3 * chips)
        # Above the heads of those who pass, they stand out twice as far.
        out *= 1 + smooth(2, 4.5, points[:, 2] - ground.around(*points.T[:2], np.min)[4])
        points[:, :2] += outward[:, :2] * out[:, None]
        tones = tones * np.where(IS_GROOVE[layers], .6, .94 + .3 * chips)[:, None]
    (x, y, z), ways = points.T, facing(points, triangles)
    tones = weathered(tones, LAYER_BEDS[layers] if is_near else layers, x, y, z)
    # The top of each layer catches the light, and its foot lies in the shade of the next; from afar nothing else shows that.
    shades = tones * (1 + (.16 if is_near else .42) * (rising - .6))[:, None] * (.84 + .3 * clouds(x / 7, y / 7, z / 2.5, 41, 2))[:, None]
    # It is darker at the foot, and where stone stands close before it. Dust lies on the ledges.
    shades *= ((1 - .25 * smooth(2.5, 0, z - ground.around(x, y, np.min)[4])) * (.5 + .5 * smooth(-.1, 1, field.at(points + 1.1 * ways))))[:, None]
    return points, triangles, mixed(shades, (1, .7, .5), .6 * smooth(.7, .97, ways[:, 2]))


def add_part(name, part, points, triangles, shades, crease):
    """They overlap a little, or one would see through between a fine one and a coarse one."""
    side = 2 * HALF / PARTS
    middle = (np.array((part % PARTS, part // PARTS)) + .5) * side - HALF
    inside = (np.abs(points[triangles].mean(1)[:, :2] - middle) < side / 2 + 1.2).all(1)
    used, triangles = np.unique(triangles[inside], return_inverse=True)
    add_land(name, points[used], triangles.reshape(-1, 3), shades[used], "Rock", (.56, .25, .105), crease)


ground = Ground()
field = canyon(ground)
near, far = whole(field, 2), whole(field, 3)
levels = [(*walls_of(shape, ground, *detail), crease)
          for shape, *detail, crease in ((near, 15000, True, 50), (near, 32000, False, 75), (far, 14000, False, 75))]
# Those that are far away are drawn more coarsely, and those out of sight not at all.
for part in range(PARTS ** 2):
    clear_scene()
    for ending, level in zip(("", "_LOD1", "_LOD2"), levels):
        add_part("Canyon" + ending, part, *level)
        if ending:
            bpy.data.objects["Canyon" + ending].parent = bpy.data.objects["Canyon"]
    write_glb(f"titan_canyon{part + 1}")
clear_scene()
points, triangles = surface(near, ground, 9000)
add_land("Solid", points, triangles, np.ones_like(points), "Rock", (1, 1, 1))
write_glb("titan_canyon_solid")
