"""Shapes that melt into each other, such as bones: each point of a grid knows how far it is from their surface, and is
below 0 within. Tubes are added to them, and holes are cut out; both are rounded where they meet."""

import bmesh
import bpy
import numpy as np


def melted(first, second, soft):
    """The nearer of two distances; where they are alike, the shapes run together over that width."""
    if soft <= 0:
        return np.minimum(first, second)
    near = np.maximum(soft - np.abs(first - second), 0) / soft
    return np.minimum(first, second) - near * near * soft / 4


class Field:
    def __init__(self, low, high, step):
        self.low, self.step = np.array(low, np.float32), step
        self.count = np.ceil((np.array(high) - low) / step).astype(int) + 1
        self.far = np.full(self.count, 9, np.float32)

    def copy(self, far):
        other = object.__new__(Field)
        other.low, other.step, other.count, other.far = self.low, self.step, self.count, far
        return other

    def points(self, window=(slice(None),) * 3):
        axes = [(np.arange(count, dtype=np.float32) * self.step + low)[part] for count, low, part in zip(self.count, self.low, window)]
        return np.meshgrid(*axes, indexing="ij", sparse=True)

    def _window(self, path, reach):
        low = np.floor((np.min(path, 0) - reach - self.low) / self.step).astype(int)
        high = np.ceil((np.max(path, 0) + reach - self.low) / self.step).astype(int) + 1
        return tuple(slice(max(a, 0), max(b, 0)) for a, b in zip(low, high))

    def _distance(self, window, path, radii, stretch):
        """From a tube along the path. It is so many times wider, to each axis, than its radii say."""
        points, found = [part / wide for part, wide in zip(self.points(window), stretch)], np.float32(99)
        path = np.array(path, np.float32) / stretch
        for a, b, thick, thin in zip(path, path[1:], radii, radii[1:]):
            along = b - a
            share = sum((part - start) * way for part, start, way in zip(points, a, along)) / max(float(along @ along), 1e-9)
            share = np.clip(share, 0, 1)
            aside = sum((part - start - way * share) ** 2 for part, start, way in zip(points, a, along))
            found = np.minimum(found, np.sqrt(aside) - (thick + (thin - thick) * share))
        return found

    def _tube(self, path, radii, soft, stretch):
        path = [tuple(point) for point in path]
        if len(path) == 1:
            path *= 2
        radii = np.interp(np.linspace(0, 1, len(path)), np.linspace(0, 1, len(radii)), radii)
        window = self._window(path, max(radii) * max(stretch) + soft + 3 * self.step)
        return window, self._distance(window, path, radii, stretch)

    def add(self, path, radii, soft=.4, stretch=(1, 1, 1)):
        window, far = self._tube(path, radii, soft, stretch)
        self.far[window] = melted(self.far[window], far, soft)

    def cut(self, path, radii, soft=.3, stretch=(1, 1, 1)):
        window, far = self._tube(path, radii, soft, stretch)
        self.far[window] = -melted(-self.far[window], far, soft)

    def at(self, places):
        """The distances at any places, from the eight points around each."""
        places = (np.asarray(places, np.float32) - self.low) / self.step
        places = np.clip(places, 0, self.count - 1.001)
        cell = places.astype(int)
        share, found = places - cell, 0
        for corner in np.ndindex(2, 2, 2):
            weight = np.prod(np.where(corner, share, 1 - share), axis=1)
            found = found + weight * self.far[tuple((cell + corner).T)]
        return found

    def surface(self):
        """Points and four-cornered faces where the distance is 0: one point in each cell that it crosses."""
        inside = self.far < 0
        total, crossings = np.zeros((*(self.count - 1), 3), np.float32), np.zeros(self.count - 1, np.float32)
        for axis in range(3):
            ends = [tuple(slice(None, -1) if other == axis else slice(None) for other in range(3)),
                    tuple(slice(1, None) if other == axis else slice(None) for other in range(3))]
            a, b = self.far[ends[0]], self.far[ends[1]]
            crossed = inside[ends[0]] != inside[ends[1]]
            share = np.where(crossed, a / np.where(crossed, a - b, 1), 0)
            others = [other for other in range(3) if other != axis]
            for steps in np.ndindex(2, 2):
                part = [slice(None)] * 3
                for other, step in zip(others, steps):
                    part[other] = slice(step, self.count[other] - 1 + step)
                hit = crossed[tuple(part)]
                crossings += hit
                total[..., axis] += share[tuple(part)]
                for other, step in zip(others, steps):
                    total[..., other] += hit * step
        used = crossings > 0
        number = np.full(used.shape, -1)
        number[used] = np.arange(used.sum())
        points = (np.argwhere(used) + total[used] / crossings[used][:, None]) * self.step + self.low
        return points, np.concatenate([self._faces(inside, number, axis) for axis in range(3)])

    def _faces(self, inside, number, axis):
        """Around each edge along the axis that leaves the shape lie four cells."""
        u, v = (axis + 1) % 3, (axis + 2) % 3
        first, second = [slice(1, -1)] * 3, [slice(1, -1)] * 3
        first[axis], second[axis] = slice(None, -1), slice(1, None)
        start = np.ones(3, int)
        start[axis] = 0
        faces = []
        for leaves in (True, False):
            places = np.argwhere((inside[tuple(first)] != inside[tuple(second)]) & (inside[tuple(first)] == leaves)) + start
            around = []
            for back_u, back_v in ((1, 1), (0, 1), (0, 0), (1, 0)):
                cell = places.copy()
                cell[:, u] -= back_u
                cell[:, v] -= back_v
                around.append(number[tuple(cell.T)])
            faces.append(np.stack(around if leaves else around[::-1], 1))
        return np.concatenate(faces)


def thinned(points, faces, triangles, keep=None):
    """The same surface with about so many triangles, more of them where it is bent. Faces without a corner in `keep`
    are left out."""
    mesh = bpy.data.meshes.new("field")
    if keep is not None:
        faces = faces[keep[faces].any(1)]
    mesh.from_pydata(points.tolist(), [], faces.tolist())
    thing = bpy.data.objects.new("field", mesh)
    bpy.context.collection.objects.link(thing)
    fewer = thing.modifiers.new("Fewer", "DECIMATE")
    fewer.ratio = min(1, triangles / (2 * len(faces)))
    bm = bmesh.new()
    bm.from_object(thing, bpy.context.evaluated_depsgraph_get())
    bmesh.ops.delete(bm, geom=[corner for corner in bm.verts if not corner.link_faces], context="VERTS")
    bm.normal_update()
    bpy.data.objects.remove(thing)
    bpy.data.meshes.remove(mesh)
    return bm
