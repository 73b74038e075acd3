"""Clads the walls of a level in basalt columns, which all stand on one honeycomb."""

import math

import numpy as np

from basalt_plan import CLUSTERS, PITCH, PLACES, TALL
from regions import NOWHERE, ripple
from things import Thing

# Ground that is steeper is a wall.
STEEP = 33
# A column's middle keeps so far from what is kept clear.
ROOM = .35
# A bare piece of wall is as bad as a column that stands out by so many metres.
BARE_COST = 10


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
    needed = heights - foot[:, None] + .25

    choices = [(number, sixth) for number in range(len(CLUSTERS)) for sixth in range(6)]
    shares = np.array([[CLUSTERS[number][0], *np.roll(CLUSTERS[number][1:], sixth)] for number, sixth in choices])[:, None]
    stands = shares > 0
    tall = np.minimum(np.where(stands, needed / np.maximum(shares, .01), 0).max(2), crest - foot)
    over = tall[..., None] * shares - needed
    cost = (np.where(stands & (over > -.25), over, BARE_COST * is_wall) + 1e4 * (stands & is_taken)).sum(2)
    cost += np.random.default_rng(level.seed).uniform(0, 2, cost.shape)
    for place, best in enumerate(cost.argmin(0)):
        if cost[best, place] < BARE_COST * is_wall[place].sum() + 6:
            name, scale = f"Basalt {choices[best][0] + 1}", (width, tall[best, place] / TALL, width)
            level.group("Props").add(Thing(name, name, (east[place], foot[place], north[place]), choices[best][1] * 60, scale))
