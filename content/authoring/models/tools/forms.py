"""Zephyr's forms: columns, slabs, stalks and rings, coloured at their corners. Places are those of the kit.

Each level of detail is built anew, by the same function with the same dice. The paint "Light" glows by its place on
the ramp of textures/zephyr_ground."""

import contextlib
import math
import random

import bpy
import numpy as np
from mathutils import Euler, Matrix

from glb import clear_scene, write_glb
from materials import new_material


def spread(values, count):
    """So many, evenly from the first of the values to the last."""
    values = np.reshape(values, (len(values), -1))
    return np.column_stack([np.interp(np.linspace(0, 1, count), np.linspace(0, 1, len(values)), column) for column in values.T])


def circle(radius, sides, start=0, end=360):
    angles = np.radians(np.linspace(start, end, sides, endpoint=end - start < 360))
    return np.column_stack([np.cos(angles), np.sin(angles)]) * radius


def inset(outline, by):
    """Of an outline that runs to the left."""
    edges = np.roll(outline, -1, 0) - outline
    inward = edges[:, ::-1] * (-1, 1) / np.maximum(np.linalg.norm(edges, axis=1, keepdims=True), 1e-9)
    before = np.roll(inward, 1, 0)
    return outline + (inward + before) * by / np.maximum(1 + (inward * before).sum(1, keepdims=True), .5)


def cut(body, out, at, name, is_closed=True):
    """What a plane leaves of a convex body, whose faces are (name, corners), and what it takes. `out` points to the
    latter. The new face has that name."""
    left, taken, rim = [], [], {}
    for face, corners in body:
        sides = [[], []]
        heights = (corners - at) @ out
        for number, (corner, height) in enumerate(zip(corners, heights)):
            sides[int(height > 0)].append(corner)
            after = (number + 1) % len(corners)
            if (height > 0) != (heights[after] > 0):
                place = corner + (corners[after] - corner) * height / (height - heights[after])
                rim[tuple(place.round(6))] = place
                sides[0].append(place)
                sides[1].append(place)
        for part, side in zip((left, taken), sides):
            if len(side) > 2:
                part.append((face, np.array(side)))
    if is_closed and len(rim) > 2:
        places = np.array(list(rim.values()))
        right = np.cross(out, (.31, .87, .38))
        away = places - places.mean(0)
        left.append((name, places[np.argsort(np.arctan2(away @ np.cross(out, right), away @ right))]))
    return left, taken


class Form:
    def __init__(self, name, detail):
        self.is_fine, self.is_seen, self.dice = detail == "fine", detail != "solid", random.Random(name)
        self.any = self.dice.uniform
        self._points, self._colours, self._places, self._faces, self._warps = [], [], [], [], []

    @contextlib.contextmanager
    def warped(self, warp, flips=False):
        self._warps.append((warp, flips))
        yield
        self._warps.pop()

    def placed(self, at=(0, 0, 0), turn=(0, 0, 0), scale=1):
        scale = np.broadcast_to(scale, 3)
        matrix = np.array(Euler(np.radians(turn)).to_matrix() @ Matrix.Diagonal(scale))
        return self.warped(lambda points: points @ matrix.T + at, np.prod(scale) < 0)

    def add(self, paint, points, faces, colours, glow=0, places=None, is_round=False):
        points, first, step = np.array(points, float), len(self._points), 1
        for warp, flips in reversed(self._warps):
            points, step = warp(points), -step if flips else step
        self._points += points.tolist()
        self._colours += np.broadcast_to(colours, points.shape).tolist()
        self._places += [(u, .5) for u in np.broadcast_to(np.clip(glow, .01, .99), len(points))] if places is None else list(places)
        self._faces += [(paint, is_round, [first + corner for corner in face][::step]) for face in faces]

    def face(self, paint, points, colours, glow=0):
        self.add(paint, points, [range(len(points))], colours, glow)

    def skin(self, paint, rings, colours, glow=(0,), is_round=False):
        """Joins rings that run to the left as seen from the last. Colours and glow are spread over them."""
        count, around = len(rings), len(rings[0])
        faces = [(ring * around + step, ring * around + (step + 1) % around, (ring + 1) * around + (step + 1) % around, (ring + 1) * around + step)
                 for ring in range(count - 1) for step in range(around)]
        self.add(paint, np.concatenate(rings), faces, np.repeat(spread(colours, count), around, 0),
                 np.repeat(spread(glow, count), around), is_round=is_round)

    def lathe(self, paint, profile, sides, colours, glow=(0,), is_round=False):
        """The profile is (radius, height), from below."""
        self.skin(paint, [np.column_stack([circle(radius, sides), [height] * sides]) for radius, height in profile], colours, glow, is_round)

    def stalk(self, path, radii, colours, glow=(0,)):
        path, around = np.array(path, float), circle(1, 6 if self.is_fine else 3)
        rings = []
        for point, way, radius in zip(path, np.gradient(path, axis=0), spread(radii, len(path))):
            right = np.cross((.03, 1, 0), way)
            axes = np.array([right, np.cross(way, right)])
            rings.append(point + around @ (axes / np.linalg.norm(axes, axis=1, keepdims=True)) * radius)
        self.skin("Light", rings, colours, glow, True)

    def slab(self, outline, depth, colour, bevel=0, paint="Stone", glow=0):
        """An upright outline of (x, z) that runs to the left, so deep along y. Its bevels are pale."""
        outline, colour = np.array(outline, float), np.multiply(colour, self.any(.9, 1.1))
        bevel = bevel if self.is_fine else 0
        inner = inset(outline, bevel)

        def ring(points, y):
            return np.insert(points, 1, y, 1)
        self.face(paint, ring(inner, -depth / 2), colour, glow)
        self.face(paint, ring(inner, depth / 2)[::-1], colour, glow)
        self.skin(paint, [ring(outline, depth / 2 - bevel), ring(outline, bevel - depth / 2)], [colour], [glow])
        if bevel:
            self.skin(paint, [ring(inner, depth / 2), ring(outline, depth / 2 - bevel)], [colour * 1.7, colour * .7])
            self.skin(paint, [ring(outline, bevel - depth / 2), ring(inner, -depth / 2)], [colour * .7, colour * 1.7])

    def box(self, at, size, colour, bevel=0, **more):
        """On the middle of its foot."""
        with self.placed(at):
            self.slab([(-size[0] / 2, 0), (size[0] / 2, 0), (size[0] / 2, size[2]), (-size[0] / 2, size[2])], size[1], colour, bevel, **more)

    def line(self, points, width, y, glow=.78):
        """Of light, through places (x, z) on the faces at y and -y."""
        points = np.array(points, float)
        for start, end in zip(points, points[1:]):
            along = (end - start) / np.linalg.norm(end - start) * width / 2
            aside = along[::-1] * (-1, 1)
            corners = np.array([start - along * .4 - aside, end + along * .4 - aside, end + along * .4 + aside, start - along * .4 + aside])
            self.face("Light", np.insert(corners, 1, -y, 1), (0, 0, 0), glow)
            self.face("Light", np.insert(corners, 1, y, 1)[::-1], (0, 0, 0), glow)

    def stand(self, name, only=None):
        faces = [face for face in self._faces if only in (None, face[0])]
        paints = sorted({paint for paint, _, _ in faces})
        mesh = bpy.data.meshes.new(name)
        mesh.from_pydata((np.array(self._points) * (-1, -1, 1)).tolist(), [], [corners for _, _, corners in faces])
        mesh.polygons.foreach_set("use_smooth", [is_round or bool(only) for _, is_round, _ in faces])
        if not only:
            mesh.polygons.foreach_set("material_index", [paints.index(paint) for paint, _, _ in faces])
            mesh.color_attributes.new("shade", "FLOAT_COLOR", "POINT").data.foreach_set(
                "color", np.insert(np.clip(self._colours, 0, 1), 3, 1, 1).ravel())
            mesh.uv_layers.new().data.foreach_set("uv", np.array(self._places)[[loop.vertex_index for loop in mesh.loops]].ravel())
            for paint in paints:
                mesh.materials.append(bpy.data.materials.get(paint) or new_material(paint))
        thing = bpy.data.objects.new(name, mesh)
        bpy.context.collection.objects.link(thing)
        return thing


def write_form(name, build, solid=None, has_levels=True):
    """`solid` names the paint whose coarse faces make the model NAME_solid, for a collider."""
    def built(detail):
        form = Form(name, detail)
        build(form)
        return form
    clear_scene()
    whole = built("fine").stand(name)
    if has_levels:
        built("coarse").stand(f"{name}_LOD1").parent = whole
    write_glb(name)
    if solid:
        clear_scene()
        built("solid").stand(name, solid)
        write_glb(f"{name}_solid")


def bow(end, bend, count=6):
    """A path from the origin that sets off upwards, by that share of its height, and bends to its end."""
    share = np.linspace(0, 1, count)[:, None]
    return 2 * share * (1 - share) * np.array((0, 0, end[2] * bend)) + share ** 2 * np.array(end)


def around(far, degrees, height=0):
    return far * math.cos(math.radians(degrees)), far * math.sin(math.radians(degrees)), height
