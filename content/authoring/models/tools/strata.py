"""Bedded stone: a surface is cut where one bed ends and the next begins, so that each has its own colour and stands out
as far as it likes."""

import bmesh
import numpy as np


def triangles_of(bm):
    """Its corners, and the three of each triangle."""
    bmesh.ops.triangulate(bm, faces=bm.faces)
    bm.verts.index_update()
    return np.array([corner.co for corner in bm.verts]), np.array([[corner.index for corner in face.verts] for face in bm.faces])


def cut(points, values, triangles, level):
    """Divides the triangles that cross that value; the new corners lie on it."""
    above = values[triangles] > level
    crossed = above.any(1) & ~above.all(1)
    rest, split, above = triangles[~crossed], triangles[crossed], above[crossed]
    # The corner that is alone on its side comes first.
    alone = np.where(above.sum(1) == 1, above.argmax(1), (~above).argmax(1))
    a, b, c = (split[np.arange(len(split)), (alone + step) % 3] for step in range(3))
    edges, where = np.unique(np.sort(np.concatenate([np.stack([a, b], 1), np.stack([a, c], 1)]), 1), axis=0, return_inverse=True)
    start, end = edges.T
    share = ((level - values[start]) / (values[end] - values[start]))[:, None]
    ab, ac = np.split(where.reshape(-1) + len(points), 2)
    points = np.concatenate([points, points[start] * (1 - share) + points[end] * share])
    values = np.concatenate([values, np.full(len(edges), level)])
    return points, values, np.concatenate([rest, np.stack([a, ab, ac], 1), np.stack([ab, b, c], 1), np.stack([ab, c, ac], 1)])


def facing(points, triangles):
    """Which way the surface looks at each corner."""
    a, b, c = (points[triangles[:, corner]] for corner in range(3))
    ways, found = np.cross(b - a, c - a), np.zeros_like(points)
    for corner in range(3):
        np.add.at(found, triangles[:, corner], ways)
    return found / np.maximum(np.linalg.norm(found, axis=1, keepdims=True), 1e-6)


def ledges(values, triangles, layers, cuts, count):
    """What joins each layer to the next, which stands out more or less."""
    found = []
    for first, second in ((0, 1), (1, 2), (2, 0)):
        a, b = triangles[:, first], triangles[:, second]
        below = np.append(cuts, np.inf)[layers]
        joint = (values[a] == below) & (values[b] == below)
        a, b = a[joint] + layers[joint] * count, b[joint] + layers[joint] * count
        found += [np.stack([b, a, a + count], 1), np.stack([b, a + count, b + count], 1)]
    return np.concatenate(found)


def layered(points, values, triangles, cuts, has_ledges=True):
    """The surface in layers that share no corners, so that their colours do not run into each other. Returns its points, their
    layers, which way they look, its triangles, and where in its layer each point lies, from 0 to 1."""
    for level in cuts:
        points, values, triangles = cut(points, values, triangles, level)
    layers, count, outward = np.searchsorted(cuts, values[triangles].mean(1)), len(points), facing(points, triangles)
    corners = triangles + layers[:, None] * count
    if has_ledges:
        corners = np.concatenate([corners, ledges(values, triangles, layers, cuts, count)])
    used, triangles = np.unique(corners, return_inverse=True)
    layers = used // count
    borders = np.concatenate([cuts[:1] - 2, cuts, cuts[-1:] + 2]) if len(cuts) else np.array([values.min(), values.max()])
    rising = np.clip((values[used % count] - borders[layers]) / (borders[layers + 1] - borders[layers]), 0, 1)
    return points[used % count], layers, outward[used % count], triangles.reshape(-1, 3), rising
