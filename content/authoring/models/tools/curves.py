"""Curves and noise on arrays of points."""

import numpy as np


def curve(keys, count):
    """A smooth (Catmull-Rom) curve through evenly spaced keys: numbers or points."""
    keys = np.asarray(keys, float)
    if len(keys) == 1:
        return np.repeat(keys, count, axis=0)
    padded = np.concatenate([[2 * keys[0] - keys[1]], keys, [2 * keys[-1] - keys[-2]]])
    where = np.linspace(0, len(keys) - 1, count)
    start = np.minimum(where.astype(int), len(keys) - 2)
    t = (where - start).reshape((-1,) + (1,) * (keys.ndim - 1))
    a, b, c, d = (padded[start + i] for i in range(4))
    return b + 0.5 * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)))


def unit(vectors):
    vectors = np.asarray(vectors, float)
    return vectors / np.maximum(np.linalg.norm(vectors, axis=-1, keepdims=True), 1e-9)


def frames(path, up):
    """Side and up vectors along a path, carried along it so that a sweep never twists."""
    along = unit(np.gradient(path, axis=0))
    ups, current = [], np.asarray(up, float)
    for direction in along:
        current = unit(current - direction * np.dot(current, direction))
        ups.append(current)
    ups = np.array(ups)
    return np.cross(along, ups), ups


def wobble(points, scale, seed=0):
    """Smooth value noise in -1..1 for any array of points (…, 3)."""
    p = np.atleast_2d(np.asarray(points, float)) / scale
    cell = np.floor(p).astype(np.int64)
    f = p - cell
    f = f * f * (3 - 2 * f)
    total = 0
    for corner in np.ndindex(2, 2, 2):
        x, y, z = (cell[..., i] + corner[i] for i in range(3))
        h = (x * 73856093) ^ (y * 19349663) ^ (z * 83492791) ^ (seed * 2654435761)
        h = (h ^ (h >> 13)) * 1274126177 & 0xFFFFFFFF
        weight = np.prod([f[..., i] if corner[i] else 1 - f[..., i] for i in range(3)], axis=0)
        total = total + weight * (h / 0x7FFFFFFF - 1)
    return total if np.ndim(points) > 1 else total[0]


def crag(points, scale, seed=0):
    """Ridged noise, 0..1: sharp crests and calm hollows, which few triangles can still show."""
    return (1 - np.abs(wobble(points, scale, seed))) ** 2
