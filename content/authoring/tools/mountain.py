"""A mountain as rain leaves it: sharp ridges that fork from its summit, and valleys between them. Its mesh and its
textures are made from the same heights."""

import numpy as np

from blur import blurred
from noise import clouds, smooth

SIDE = 256
# Metres high and from the middle to the foot, by name.
MOUNTAINS = {"snow_peak1": (150, 135, 5), "snow_peak2": (118, 142, 12)}


def heights(seed, years=70):
    """From 0 to 1 on a square from -1 to 1, whose first row is the southernmost. Its foot is round and ends
    before the edge."""
    y, x = np.mgrid[-1:1:SIDE * 1j, -1:1:SIDE * 1j]
    bent = (clouds(x * 1.4 + 5, y * 1.4 + 5, seed=seed, octaves=4) - .5) * .7
    far = np.hypot(x, y) + bent * smooth(0, .5, np.hypot(x, y))
    rising = smooth(1, .1, far) * .014
    ground = smooth(1, 0, far) * .3 + clouds(x * 6 + 9, y * 6 + 9, seed=seed + 1) * .05
    loose = .012 + .02 * clouds(x * 9 + 9, y * 9 + 9, seed=seed + 5, octaves=3)
    for _ in range(years):
        ground = _rained_on(ground + rising, loose)
    ground *= smooth(1, .8, np.hypot(x, y))
    return ground / ground.max()


def fine_heights(seed, side):
    """The same with more points, bent and roughened so that no ridge runs straight."""
    coarse, (y, x) = heights(seed), np.mgrid[-1:1:side * 1j, -1:1:side * 1j]
    across, along = (np.clip(way + (clouds(x * 7 + 9, y * 7 + 9, seed=seed + number, octaves=4) - .5) * .09, -1, 1)
                     for number, way in ((2, x), (3, y)))
    ground = between(coarse, across, along)
    crags = 1 - np.abs(clouds(x * 11 + 12, y * 11 + 12, ground * 9, seed + 4, 4) * 2 - 1)
    return ground + (crags - .7) * .05 * smooth(.02, .25, ground)


def between(values, x, y):
    """The values at places from -1 to 1, blended from the four around each."""
    column, row = ((way + 1) / 2 * (len(values) - 1) for way in (x, y))
    j, i = (np.minimum(way.astype(int), len(values) - 2) for way in (column, row))
    u, v = column - j, row - i
    return (values[i, j] * (1 - u) + values[i, j + 1] * u) * (1 - v) + (values[i + 1, j] * (1 - u) + values[i + 1, j + 1] * u) * v


def _rained_on(ground, loose):
    """Every place drains to its lowest neighbour, and sinks toward it by the water that passes. No slope is
    steeper than `loose` lets it be."""
    cells = np.arange(ground.size).reshape(ground.shape)
    steepest, lower, step = np.zeros(ground.shape), cells.copy(), np.ones(ground.shape)
    for down, right in ((0, 1), (1, 0), (0, -1), (-1, 0), (1, 1), (1, -1), (-1, 1), (-1, -1)):
        far = np.hypot(down, right)
        slope = (ground - np.roll(ground, (-down, -right), (0, 1))) / far
        better = slope > steepest
        steepest[better], step[better] = slope[better], far
        lower[better] = np.roll(cells, (-down, -right), (0, 1))[better]
    order, lower, step = np.argsort(ground, None).tolist(), lower.ravel().tolist(), step.ravel().tolist()
    water, level, loose = [1.0] * ground.size, ground.ravel().tolist(), loose.ravel().tolist()
    for cell in reversed(order):
        if lower[cell] != cell:
            water[lower[cell]] += water[cell]
    for cell in order:
        if lower[cell] != cell:
            bite = .07 * water[cell] ** .45 / step[cell]
            below = level[lower[cell]]
            level[cell] = min((level[cell] + bite * below) / (1 + bite), below + loose[cell] * step[cell])
    return np.reshape(level, ground.shape)


def smoothed(ground):
    """Without the forms that its mesh is too coarse for."""
    return blurred(ground, len(ground) // 64)


def directions(ground, high, radius):
    """Where its faces look: x to the east, y to the north, z up."""
    north, east = np.gradient(ground * high, 2 * radius / (len(ground) - 1))
    normals = np.dstack([-east, -north, np.ones_like(ground)])
    return normals / np.linalg.norm(normals, axis=2, keepdims=True)
