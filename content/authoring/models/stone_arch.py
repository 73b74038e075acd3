"""A natural arch. Wind has cut it out of a fin of bedded stone; of what lay over its middle, only the stumps are left. That lies
below it, in the sand that is banked around its feet, as a model of its own with the same origin."""

from functools import partial

import bpy
import numpy as np
from mathutils import Matrix

from drifts import heaped
from fields import Field, melted, thinned
from frost import placed
from glb import clear_scene, write_glb
from land import add_land
from noise import clouds, mixed, smooth
from strata import facing, layered, triangles_of

STEP = .22
RUST, RED, CLAY, OCHRE, CREAM = (.6, .29, .21), (.78, .42, .31), (.9, .57, .43), (.98, .74, .56), (1, .89, .75)
# As seen from before it: the fin, what the wind has cut out of it, and a second opening in its pier.
FIN = [(-27, -7), (-23.6, 1), (-21.8, 7), (-21.2, 14), (-19.8, 15), (-19.4, 20), (-18.2, 24.2), (-14.4, 25), (-12.4, 23.4), (-11.6, 21.4), (-7.4, 22),
       (-5.6, 20.7), (.8, 21), (3, 19.9), (7, 20), (8.4, 22.2), (11.6, 22.8), (13.6, 20.2), (14.4, 16.4), (17, 14.6), (17.8, 9), (17.6, 5), (20, 1), (23, -7)]
GATE = [(-11, -8), (-10.9, 2), (-11.6, 6), (-10.2, 11), (-7.3, 15), (-3, 17.5), (2, 18.3), (6.6, 17.1), (10, 13.6), (12, 9), (13.2, 5), (12, 1), (11.2, -8)]
EYE = [(-16.4, 12.6), (-17.8, 15.4), (-17.2, 18.6), (-15, 19.6), (-13.4, 17.4), (-13.6, 14.2)]
# Where it has turned out hollows, and how large.
HOLLOWS = [((-18, 6.8, 4.4), 2.5), ((-20, -6.6, 6), 2.6), ((-13, -5.8, 5.2), 1.9), ((18, 4, 4.4), 1.8), ((14.6, -4.4, 7.4), 1.9), ((-9, 4.2, 17.6), 1.7),
           ((12.4, 3.6, 16.4), 1.7), ((-17, -4.6, 18.6), 1.9), ((3, -2.9, 19), 1.2)]
# Where blocks lie, how they are turned, and half their size.
FALLEN = [((-3.6, -6.4, .9), (17, -24, 28), (2.9, 1.7, 1.5)), ((2.4, -8.6, .5), (-30, 14, 80), (1.7, 1.3, 1)), ((-7.6, -8.2, .6), (8, 33, -20), (1.3, 1, .9)),
          ((6.6, 6.8, .7), (-14, -20, 150), (2.2, 1.5, 1.2)), ((.6, -4.6, .3), (40, 10, 10), (.7, .6, .5)), ((5, -10.4, .1), (10, 30, 60), (.8, .6, .5))]
# They have kept the beds of this height.
BROKE_AT = 14.4

dice = np.random.default_rng(12)
# Thick beds of hard stone, and thin soft ones that lie further back.
BEDS = np.cumsum(np.where(np.arange(22) % 2, dice.uniform(.35, .7, 22), dice.uniform(1.3, 3.4, 22))) - 8
IS_SOFT = np.arange(23) % 2 == 1
OUT = np.where(IS_SOFT, dice.uniform(-.6, -.1, 23), dice.uniform(-.1, .35, 23))
TONES = np.array([(RED, RUST, CLAY)[number // 2 % 3] if soft else (OCHRE, CREAM, CLAY, OCHRE, CREAM)[number // 2 % 5] for number, soft in enumerate(IS_SOFT)])


def level_of(x, y, z):
    """The beds dip a little, and waver."""
    return z + .05 * x - .02 * y + 1.1 * (clouds(x / 14, y / 14, 0, 3, 2) - .5)


def far_from(outline, x, z):
    """How far places are from an outline; below 0 within."""
    far, inside = np.full(np.broadcast(x, z).shape, 1e9), np.zeros(np.broadcast(x, z).shape, bool)
    for (ax, az), (bx, bz) in zip(outline, outline[1:] + outline[:1]):
        share = np.clip(((x - ax) * (bx - ax) + (z - az) * (bz - az)) / ((bx - ax) ** 2 + (bz - az) ** 2), 0, 1)
        far = np.minimum(far, np.hypot(x - ax - share * (bx - ax), z - az - share * (bz - az)))
        if az != bz:
            inside ^= ((az > z) != (bz > z)) & (x < ax + (z - az) / (bz - az) * (bx - ax))
    return np.where(inside, -far, far)


def arch():
    field = Field((-29, -10, -4), (25, 10, 27), STEP)
    x, y, z = np.broadcast_arrays(*field.points())
    bed = np.searchsorted(BEDS, level_of(x, y, z))
    # Wind blows around its corners, so nothing is straight. Each bed has broken in places of its own.
    aside, along = (3 * (clouds(x / 6, y / 6, z / 6, seed, 2) - .5) for seed in (31, 32))
    flat = x[:, 0] + aside[:, 40] * .5, z[:, 0] + along[:, 40] * .4
    gate = melted(far_from(GATE, *flat), far_from(EYE, *flat), 0)
    outline = -melted(-far_from(FIN, *flat), gate, .6)[:, None]
    deep = 2.7 + 3.6 * smooth(17, -3, z) + 1.2 * smooth(-9, -17, x) + 2.6 * (clouds(x / 8, y * 0 + np.sign(y) * 3, z / 9, 7, 2) - .5)
    field.far = -melted(-outline, deep - np.abs(y + .8 * np.sin(x / 7)), 2.2)
    for at, size in HOLLOWS:
        field.cut([at], [size], .5, (1.7, 1, .75))
    blocks = np.round((clouds(x / 3.4 + bed * 7.3, y / 3.4, 0, 13, 1) - .5) * 5) / 5
    rough = clouds(x / 2.6, y / 2.6, z / 2, 21, 2) - .5
    joints = smooth(.05, 0, np.abs(clouds(x / 8, y / 8, 0, 9, 1) - .5))
    # Ledges come and go.
    ledges = smooth(.3, .62, clouds(x / 7, y / 7, z / 5, 23, 1))
    field.far = (field.far - OUT[bed] * (.25 + .75 * ledges) - blocks * .75 - rough * .5 + joints * .6).astype(np.float32)
    return field


def stone(field, count, cuts, is_near=False, place=Matrix()):
    """Points, triangles and shades of its surface, which may have been moved since its beds were laid."""
    points, triangles = triangles_of(thinned(*field.surface(), count))
    points, _, outward, triangles, _ = layered(points, level_of(*points.T), triangles, cuts, is_near)
    middles = points[triangles].mean(1)
    beds = np.zeros(len(points), int)
    beds[triangles] = np.searchsorted(BEDS, level_of(*middles.T))[:, None]
    if is_near:
        chips = np.round(5 * (clouds(points[:, 0] / 1.7 + beds * 5.1, points[:, 1] / 1.7, 0, 17, 1) - .5)) / 5
        points[:, :2] += outward[:, :2] * (np.where(IS_SOFT[beds], -.12, .04) + .2 * chips)[:, None]
    (x, y, z), ways = points.T, facing(points, triangles)
    shades = TONES[beds] * (.8 + .36 * clouds(x / 4, y / 4, z / 1.2, 41, 2))[:, None]
    # Rain has drawn dark streaks down its faces.
    streaks = smooth(.5, .78, clouds(x / 1.3, y / 1.3, z / 14, 43, 2)) * smooth(4, 11, z) * smooth(.8, .2, np.abs(ways[:, 2]))
    shades *= (1 - .38 * streaks)[:, None]
    shades *= (.42 + .58 * smooth(-.15, 1, np.mean([field.at(points + far * ways) / far for far in (.5, 1.2, 2.6)], axis=0)))[:, None]
    turn = np.array(place.to_3x3())
    points, ways = points @ turn.T + place.translation, ways @ turn.T
    # Sand lies on the ledges, and is blown against its foot.
    low = smooth(2.6, .4, points[:, 2] + 1.5 * (clouds(points[:, 0] / 3, points[:, 1] / 3, 0, 45, 2) - .5))
    return points, triangles, mixed(shades, (1, .72, .55), np.maximum(.65 * smooth(.7, .97, ways[:, 2]), .6 * low))


def block(size, place, count, is_near):
    middle, reach = np.array((0, 0, BROKE_AT)), np.add(size, 1)
    field = Field(middle - reach, middle + reach, min(size) / 6)
    aside = [np.abs(part - at) - half for part, at, half in zip(field.points(), middle, size)]
    x, y, z = np.broadcast_arrays(*field.points())
    box = -melted(melted(-aside[0], -aside[1], .5), -aside[2], .5)
    # A corner or two has gone.
    corner = ((x - size[0] * .4) * .7 + y * .5 + (z - BROKE_AT) * .6) - min(size) * .75
    field.far = (np.maximum(box, corner) + (clouds(x / 1.6, y / 1.6, z / 1.6, round(size[0] * 10), 2) - .5) * .5).astype(np.float32)
    return stone(field, count, BEDS if is_near else BEDS[:0], is_near, place @ Matrix.Translation((0, 0, -BROKE_AT)))


def bank(field, x, y):
    """How high the sand lies. The arch stands on a low hill, whose sides it follows: where it falls off steeply, it lies in its own
    shade. Further out it dives into the ground."""
    near = np.clip(x, -28, 24), np.clip(y, -9, 9)
    away = np.maximum(field.at(np.column_stack([*near, np.full(len(x), -.5)])), 0) + np.hypot(x - near[0], y - near[1])
    heights = 1.5 - .27 * away - .05 * np.maximum(away - 5, 0) ** 2
    for (right, ahead, _), _, size in FALLEN:
        heights = -melted(-heights, .4 * np.hypot(x - right, y - ahead) - size[0] * .4, .5)
    # The wind has drawn it out into crests.
    heights += .35 - 1.7 * np.abs(clouds(x / 9 + y / 14, y / 6 - x / 30, 0, 51, 2) - .5)
    return heights + .4 - 2.3 * smooth(7, 16, np.hypot(x, y))


def sand(field, cell):
    """Points, faces and shades: it is dark against the rock, and has blown together in streaks."""
    points, faces = heaped(partial(bank, field), (-37, -20), (34, 20), cell)
    x, y, _ = points.T
    streaks = clouds(x / 7 + y / 5, y / 1.7 - x / 4, 0, 53, 2)
    return points, faces, np.outer((.5 + .5 * smooth(-.3, 2.4, field.at(points))) * (.8 + .34 * streaks), (1, 1, 1)) * mixed((1, .9, .8), 1, streaks)


def add(paint, ending, points, faces, shades=1):
    add_land(paint + ending, points, faces, shades + 0 * points, paint, (.56, .25, .105), 44)
    if ending:
        bpy.data.objects[paint + ending].parent = bpy.data.objects[paint]


def write_arch(field):
    clear_scene()
    for ending, *detail in (("", 3600, BEDS[4:], True), ("_LOD1", 2200, BEDS[4::2]), ("_LOD2", 900, BEDS[:0])):
        add("Rock", ending, *stone(field, *detail))
    write_glb("stone_arch")
    clear_scene()
    plain = field.copy(field.far[::3, ::3, ::3])
    plain.step, plain.count = field.step * 3, np.array(plain.far.shape)
    add("Rock", "", *triangles_of(thinned(*plain.surface(), 590)))
    write_glb("stone_arch_solid")


def blocks(count, is_near):
    """All as one mesh."""
    points, triangles, shades = zip(*(block(size, placed(at, turn), round(count * size[0] ** .5), is_near) for at, turn, size in FALLEN))
    starts = np.cumsum([0, *map(len, points)])
    return np.concatenate(points), np.concatenate([part + start for part, start in zip(triangles, starts)]), np.concatenate(shades)


def write_foot(field):
    """What collides is its coarser level."""
    near, far = ((blocks(count, is_near), sand(field, cell)) for count, is_near, cell in ((260, True, 1), (40, False, 2.5)))
    for name, levels in (("stone_arch_foot", (near, far)), ("stone_arch_foot_solid", (far,))):
        clear_scene()
        for ending, (rocks, drift) in zip(("", "_LOD1"), levels):
            add("Rock", ending, *rocks)
            add("Sand", ending, *drift)
        write_glb(name)


field = arch()
write_arch(field)
write_foot(field)
