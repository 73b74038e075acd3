"""Clads the walls of a level in basalt columns, which all stand on one honeycomb."""

import math

import numpy as np

from basalt_plan import CLUSTERS, PITCH, PLACES, TALL
from regions import NOWHERE, ripple, turned
from things import Thing

# Ground that is steeper is a wall.
STEEP = 33
# A column's middle keeps so far from what is kept clear.
ROOM = .35
# A bare piece of wall is as bad as a column that stands out by so many metres.
BARE_COST = 20
# It is bare where a column ends so far below it, and gets one of its own where it falls by so much, for each metre of width.
SHORT, GAP = 1.4, 1.8
# What has fallen off a wall lies so far apart, and only so far from where players come.
FALLEN_APART, FALLEN_NEAR = 10, 8


def middles(half, pitch):
    """Of clusters of seven that fill the plane."""
    reach = int(max(half) / pitch)
    first, second = (way.ravel() for way in np.mgrid[-reach:reach, -reach:reach])
    north, slanting = 2 * first - second, first + 3 * second
    x, z = slanting * pitch * math.sqrt(3) / 2, (north + slanting / 2) * pitch
    is_inside = (np.abs(x) < half[0]) & (np.abs(z) < half[1])
    return x[is_inside], z[is_inside]


def clad_walls(level, bare=NOWHERE, width=1):
    """Call it last: it needs the ground's final shape, and all that is kept clear. Each place gets the cluster and
    the turn that cover its wall most closely."""
    ground = level.ground
    east, north = middles(np.add(level.half, 6), PITCH * width)
    x, z = (way[:, None] + np.array(PLACES)[:, axis] * width for axis, way in enumerate((east, north)))
    is_wall = ground.slope(x, z) > STEEP
    east, north, x, z, is_wall = (way[is_wall.sum(1) > 1] for way in (east, north, x, z, is_wall))
    is_taken = (ground.clear | bare).distance(x, z) < ROOM * width
    heights = ground.height(x, z)
    nearby = [ground.height(x + a * width * .6, z + b * width * .6) for a, b in PLACES]
    # Columns end little above the crest, so that one can look down from it.
    foot, crest = np.min(nearby, axis=(0, 2)) - .1, np.max(nearby, axis=(0, 2)) + .6 + ripple(east, north, 6, level.seed) * .4
    needed = np.max(nearby, axis=0) - foot[:, None] + .1

    choices = [(number, sixth) for number in range(len(CLUSTERS)) for sixth in range(6)]
    shares = np.array([[CLUSTERS[number][0], *np.roll(CLUSTERS[number][1:], sixth)] for number, sixth in choices])[:, None]
    stands = shares > 0
    tall = np.minimum(np.where(stands, needed / np.maximum(shares, .01), 0).max(2), crest - foot)
    over = tall[..., None] * shares - needed
    cost = (np.where(stands & (over > -.25), over, BARE_COST * is_wall) + 1e4 * (stands & is_taken)).sum(2)
    cost += np.random.default_rng(level.seed).uniform(0, 2, cost.shape)
    columns = []
    for place, best in enumerate(cost.argmin(0)):
        if cost[best, place] < BARE_COST * is_wall[place].sum() + 6:
            name, scale = f"Basalt {choices[best][0] + 1}", (width, tall[best, place] / TALL, width)
            level.group("Props").add(Thing(name, name, (east[place], foot[place], north[place]), choices[best][1] * 60, scale))
            columns += [at for at, is_high in zip(zip(x[place], z[place]), stands[best, 0] & (over[best, place] > -SHORT)) if is_high]
    strew_feet(level, np.array(columns + fill_gaps(level, columns, bare, width)), width)


def fill_gaps(level, columns, bare, width):
    """Where a wall goes on below a column, that would seem to hang there by its tip. So a single one stands in each gap, as
    high as the ground that it hides. Returns their places."""
    ground, dice, alone = level.ground, np.random.default_rng(level.seed + 2), len(CLUSTERS)
    east, north = middles(np.add(level.half, 6), PITCH * width)
    x, z = (np.add.outer(way, np.array(PLACES)[:, axis] * width).ravel() for axis, way in enumerate((east, north)))
    around = [ground.height(*np.add([x, z], np.reshape(turned(0, PITCH * width * .55, turn), (2, 1)))) for turn in range(30, 390, 60)]
    foot, head = np.min(around, axis=0), np.max(around, axis=0)
    is_gap = (head - foot > GAP * width) & ((ground.clear | bare).distance(x, z) > ROOM * width)
    filled = set(columns)
    gaps = [gap for gap in np.flatnonzero(is_gap) if (x[gap], z[gap]) not in filled]
    for gap in gaps:
        turn, tall = 60 * int(dice.integers(6)), head[gap] - foot[gap] + dice.uniform(.1, .7)
        east, north = turned(0, -PITCH * width, turn)
        level.group("Props").add(Thing(f"Basalt {alone}", f"Basalt {alone}", (x[gap] - east, foot[gap] - .1, z[gap] - north), turn, (width, tall / TALL, width)))
    return [(x[gap], z[gap]) for gap in gaps]


def strew_feet(level, columns, width):
    """On a slope, columns seem to stand on their tips. Pieces of them lie where they meet the ground."""
    ground, dice, fallen = level.ground, np.random.default_rng(level.seed + 1), np.full((1, 2), 1e9)
    rise = np.transpose(ground.rise(*columns.T, 2))
    downhill = rise / -np.maximum(np.linalg.norm(rise, axis=1, keepdims=True), .01)
    spots = columns + downhill * width * 1.75
    room = ground.clear.distance(*spots.T)
    for spot in spots[(room > .8) & (room < FALLEN_NEAR) & (ground.slope(*spots.T) < STEEP)]:
        if np.linalg.norm(columns - spot, axis=1).min() > width * 1.3 and np.linalg.norm(fallen - spot, axis=1).min() > FALLEN_APART:
            fallen = np.vstack([fallen, spot])
            level.group("Props").add(Thing("Basalt rubble", "Basalt rubble", tuple(spot), dice.uniform(0, 360), dice.uniform(.9, 2.3), lift=-.08, leans=.7))
