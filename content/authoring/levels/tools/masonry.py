"""Walls of a quarry: stones set side by side along straight cuts, with no ground showing between them."""

import math

import numpy as np

import templates
from regions import heading, ripple, turned
from things import Thing

# They stand so far before the edge of the cut, and differ by so much. They reach over `set_back`'s gap behind them.
PROUD, UNEVEN, THICK = .4, .09, 3.9
WIDE = 5.6


def set_back(ground, where):
    """Moves its cliffs one cell back, behind the walls. Else the ground before a wall leans with the cliff, and its
    texture is smeared there."""
    def heights(_x, _z, before):
        around = np.pad(before, 1, mode="edge")
        rows, columns = before.shape
        return np.min([around[row:row + rows, column:column + columns] for row, column in np.ndindex(3, 3)], axis=0)
    ground.reshape(heights, where, edge=1)


def stone_wall(level, corners, top, tall, kinds, thick=THICK):
    """It faces to the right of the way along its corners. `kinds` are two lists of templates, which take turns in
    stretches of some 15 m; a stone's courses lie level whether or not the ground before it does."""
    dice = np.random.default_rng(abs(int(corners[0][0] * 71 + corners[0][1] * 13 + top)))

    def stone(kind, at, way, length, depth, height):
        wide, deep, high = templates.measures(kind)
        scale = (length / 2 / wide, height / high, depth / 2 / deep)
        level.group("Props").add(Thing(kind, kind, (float(at[0]), top - tall, float(at[1])), way + 90, scale))

    for start, end in zip(corners, corners[1:]):
        length, way = math.dist(start, end) + 2 * PROUD, heading(start, end)
        count = max(1, round(length / WIDE))
        cuts = np.linspace(0, length, count + 1)
        cuts[1:-1] += dice.uniform(-.16, .16, count - 1) * length / count
        for left, right in zip(cuts, cuts[1:]):
            x, z = np.add(start, turned(0, (left + right) / 2 - PROUD, way))
            kind = dice.choice(kinds[int(ripple(x, z, 15, level.seed, 1) > 0)])
            back = thick / 2 - PROUD + dice.uniform(-UNEVEN, UNEVEN)
            stone(kind, np.add((x, z), turned(-back, 0, way)), way, right - left, thick, tall + dice.uniform(0, .12))

    # Where it turns to the right, a shaft would stay open behind the corner, deep enough to be trapped in.
    for start, corner, end in zip(corners, corners[1:], corners[2:]):
        way = heading(start, corner)
        if (heading(corner, end) - way) % 360 < 180:
            at = np.add(corner, turned(-thick / 2, thick / 2, way))
            stone(kinds[0][0], at, way, thick - PROUD, thick - PROUD, tall)
