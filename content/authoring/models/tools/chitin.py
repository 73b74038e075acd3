"""The kit for aliens.

A creature is a Body. Every part of it is a grid of points, so one idea covers shells, legs, horns, wings and
eyes: sweep a cross-section along a path. Each part names the patch of the shared texture it wears, its tint,
and the bone that carries it.

Metres, z up; creatures look towards -y. Parts on the left (+x) name their bones "….L"; both_sides() grows the
right half by itself.

One idea ties the family together: caged light. Something glows inside, and plates, ribs or horns close around
it. Violet shells burn magenta, green shells burn lime; what burns or bursts is amber, what freezes is blue.
"""

import contextlib
import math

import bpy
import numpy as np
from mathutils import Vector
from mathutils.bvhtree import BVHTree

from chitin_skin import EYE_LIME, HORN, LIMB, LIME, SHELL, WING_LIME, skin_material
from curves import curve, frames, unit
from glb import clear_scene, write_glb
from puppet import other_side

# Tints are linear colours; the texture itself is nearly grey and is multiplied by them.
VIOLET = (0.30, 0.10, 0.62)
PLUM = (0.34, 0.05, 0.30)
INK = (0.075, 0.05, 0.16)
BOTTLE = (0.03, 0.26, 0.17)
MOSS = (0.16, 0.34, 0.10)
LICHEN = (0.52, 0.62, 0.10)
RUST = (0.36, 0.045, 0.035)
NAVY = (0.035, 0.09, 0.32)
FROST = (0.30, 0.50, 0.78)
BONE = (0.78, 0.60, 0.46)
WHITE = (1.0, 1.0, 1.0)
TUSK = (INK, INK, (0.16, 0.09, 0.20), BONE)     # horns: dark at the root, pale only at the tip
IVORY = (INK, BONE, BONE, WHITE)                # what should be seen from afar
CLAW = (INK, VIOLET, PLUM, BONE)                # longer than a tusk, and coloured nearly to its tip


class Body:
    """Collects the skin of one creature, part by part."""

    def __init__(self, name, light=LIME):
        self.name, self.light = name, light
        self.points, self.tints, self.bones = [], [], []
        self.faces, self.uvs = [], []
        self._mirror = False

    @contextlib.contextmanager
    def both_sides(self):
        """Everything grown inside this block also grows mirrored on the other side."""
        self._mirror = True
        yield self
        self._mirror = False

    def grid(self, points, patch, tint, bone, wrap=False, u=None, v=None):
        """The one way in for all geometry: rows of points, joined by quads.

        tint: one colour, or two that blend from the first row to the last.
        bone: one name, or a {name: weight} for every row (see blend()).
        wrap: close every row into a ring.
        """
        points = np.asarray(points, float)
        self._add(points, patch, tint, bone, wrap, u, v, False)
        if self._mirror:
            other = points * (-1, 1, 1)
            self._add(other, patch, tint, other_side(bone), wrap, u, v, True)

    def _add(self, points, patch, tint, bone, wrap, u, v, flip):
        rows, cols = points.shape[:2]
        u = np.linspace(0, 1, rows) if u is None else np.asarray(u)
        v = np.linspace(0, 1, cols + wrap) if v is None else np.asarray(v)
        tint = np.asarray(tint, float)
        tints = curve(tint, rows) if tint.ndim == 2 else np.repeat(tint[None], rows, 0)
        index = np.empty((rows, cols), int)
        for i, row in enumerate(points):
            pinched = np.ptp(row, axis=0).max() < 1e-6      # a tip: one shared vertex
            for j in range(cols):
                if pinched and j:
                    index[i, j] = index[i, 0]
                    continue
                index[i, j] = len(self.points)
                self.points.append(row[j])
                self.tints.append(tints[i])
                self.bones.append({bone: 1.0} if isinstance(bone, str) else bone[i])
        left, bottom, right, top = patch
        inset = 0.006                                        # keeps neighbours from bleeding in
        us = left + inset + np.clip(u, 0, 1) * (right - left - 2 * inset)
        vs = bottom + inset + np.clip(v, 0, 1) * (top - bottom - 2 * inset)
        for i in range(rows - 1):
            for j in range(cols if wrap else cols - 1):
                k = (j + 1) % cols
                face = [(index[i, j], us[i], vs[j]), (index[i + 1, j], us[i + 1], vs[j]),
                        (index[i + 1, k], us[i + 1], vs[j + 1]), (index[i, k], us[i], vs[j + 1])]
                face = [c for n, c in enumerate(face) if c[0] != face[n - 1][0]]
                if len(face) < 3:
                    continue
                if flip:
                    face.reverse()
                self.faces.append([int(c[0]) for c in face])
                self.uvs.extend(c[1:] for c in face)

    # ---- parts

    def tube(self, path, radius, bone, patch=LIMB, tint=VIOLET, sides=7, rows=7,
             flat=1.0, keel=0.0, up=(0, 0, 1), repeat=(1, 1)):
        """A body swept along a path. radius: keys along it, 0 closes a tip.
        flat squashes it along `up`; keel pulls a sharp crest out of its upper side.
        repeat lays the patch several times (along, around), back and forth so that no seam shows."""
        path, radius = curve(path, rows), np.maximum(curve(radius, rows), 0)
        side, ups = frames(path, up)
        angle = np.linspace(0, 2 * math.pi, sides, endpoint=False) + math.pi / 2
        x, z = np.cos(angle), np.sin(angle) * flat
        z[0] += keel
        ring = x[:, None] * side[:, None] + z[:, None] * ups[:, None]
        points = path[:, None] + ring * radius[:, None, None]
        there_and_back = lambda times, count: 1 - np.abs(1 - np.linspace(0, times, count) % 2)
        self.grid(points, patch, tint, bone, wrap=True, u=there_and_back(repeat[0], rows),
                  v=there_and_back(repeat[1], sides + 1))

    def plate(self, path, width, height, bone, patch=SHELL, tint=VIOLET, up=(0, 0, 1), rows=5,
              across=8, arc=170, keel=0.12, chevron=0.0, barbs=0.0, thick=0.12):
        """An arched armour plate with a rolled rim; its path runs from the front to the back.

        chevron pulls the middle of the back edge out to a point, barbs pull its corners."""
        path = curve(path, rows)
        width, height = curve(width, rows), curve(height, rows)
        side, ups = frames(path, up)
        s = np.linspace(1, -1, across + 1)
        angle = s * math.radians(arc / 2)
        floor = max(math.cos(math.radians(arc / 2)), 0)      # past 180 degrees it closes underneath
        x = np.sin(angle) / math.sin(min(math.radians(arc / 2), math.pi / 2))
        z = (np.cos(angle) - floor) / (1 - floor) + keel * np.maximum(0, 1 - np.abs(s) * across / 2)
        points = (path[:, None] + side[:, None] * (x * width[:, None])[..., None]
                  + ups[:, None] * (z * height[:, None])[..., None])
        back = unit(path[-1] - path[-2])
        reach = np.linspace(0, 1, rows)[:, None] ** 2
        pull = chevron * (1 - np.abs(s)) + barbs * np.maximum(0, np.abs(s) * 3 - 2)
        points += (reach * pull)[..., None] * back
        # The rim: fold a border of points inwards, so that the edge has a thickness.
        centre = path[:, None] + ups[:, None] * (height * 0.25)[:, None, None]
        inner = points + (centre - points) * thick
        full = np.pad(points, ((1, 1), (1, 1), (0, 0)), mode="edge")
        full[0, 1:-1], full[-1, 1:-1] = inner[0], inner[-1]
        full[1:-1, 0], full[1:-1, -1] = inner[:, 0], inner[:, -1]
        for i in (0, -1):
            for j in (0, -1):
                full[i, j] = inner[i, j]
        u = np.pad(np.linspace(0.02, 0.98, rows), 1, mode="edge")
        v = np.pad(np.linspace(0.02, 0.98, across + 1), 1, mode="edge")
        self.grid(full, patch, tint, bone, u=u, v=v)

    def carapace(self, path, width, height, count, bone, patches=(SHELL,), overlap=1.3, flare=0.12,
                 **style):
        """Plates laid like roof tiles along a path, each one slipping under the one before it.
        bone may be a list with one name per plate."""
        fine = 12 * count
        line, wide, high = curve(path, fine + 1), curve(width, fine + 1), curve(height, fine + 1)
        for number in range(count):
            first = 12 * number
            last = min(first + int(12 * overlap), fine)
            pick = np.linspace(first, last, 5).round().astype(int)
            swell = 1 + flare * np.linspace(-0.6, 1, 5)
            self.plate(line[pick], wide[pick] * swell, high[pick] * swell,
                       bone if isinstance(bone, str) else bone[number],
                       patches[number % len(patches)], **style)

    def horn(self, root, tip, radius, bone, bend=(0, 0, 0), tint=TUSK, sides=5, rows=5,
             flat=1.0, up=(0, 0, 1), patch=HORN):
        """A spine, tooth or claw: thick at its root, bent sideways by `bend`, sharp at its tip."""
        root, tip = np.asarray(root, float), np.asarray(tip, float)
        middle = (root + tip) / 2 + np.asarray(bend, float)
        self.tube([root, middle, tip], [radius, radius * 0.72, 0], bone, patch, tint, sides, rows,
                  flat, 0.25, up)

    def shank(self, start, end, radius, bone, tint=VIOLET, spur=0.0, bow=0.08, sides=8,
              patch=LIMB, up=(0, 0, 1), taper=0.55):
        """An armoured leg segment: a thin neck, a swelling, a flared cuff over the next joint."""
        start, end = np.asarray(start, float), np.asarray(end, float)
        length = np.linalg.norm(end - start)
        lift = np.asarray(up, float) * bow * length
        r = radius
        self.tube([start, start * .7 + end * .3 + lift, start * .3 + end * .7 + lift * .8, end],
                  [r * .5, r * 1.08, r * .98, r * (taper + .2), r * taper, r * (taper + .22), r * .25],
                  bone, patch, tint, sides, 7, 1.15, 0.22, up)
        if spur:
            at = start * .35 + end * .65 + lift * .9
            self.horn(at, at + np.asarray(up) * spur + (end - start) / length * spur * .7,
                      r * .45, bone, sides=4, rows=3)

    def leg(self, name, hip, knee, foot, radius, tint, spur=0.0, parent="body"):
        """A jointed leg that ends in a point. Call it inside both_sides(); it returns its bones."""
        hip, knee, foot = (np.asarray(p, float) for p in (hip, knee, foot))
        upper, lower = f"{name} upper.L", f"{name} lower.L"
        heel = knee * 0.22 + foot * 0.78
        out = unit((foot - hip) * (1, 1, 0))
        self.shank(hip, knee, radius, upper, tint, spur=spur)
        self.shank(knee, heel, radius * 0.78, lower, tint, up=out, bow=0.10, spur=spur * 0.7)
        self.horn(heel + (knee - heel) * 0.12, foot, radius * 0.46, lower, bend=out * radius * 0.5)
        return {upper: (tuple(hip), tuple(knee), parent), lower: (tuple(knee), tuple(foot), upper)}

    def mandible(self, root, tip, radius, bone, spread):
        """One biting jaw: it bows outwards by `spread` and has a tooth on its inner edge."""
        root, tip = np.asarray(root, float), np.asarray(tip, float)
        self.horn(root, tip, radius, bone, bend=(spread, 0, 0), sides=6, rows=6)
        gum = root * 0.45 + tip * 0.55 + (spread * 0.8, 0, 0)
        self.horn(gum, gum + (-spread, (tip - root)[1] * 0.15, 0), radius * 0.42, bone, sides=4, rows=3)

    def orb(self, centre, radius, bone, patch=EYE_LIME, tint=WHITE, look=(0, -1, 0), squash=1.0,
            sides=12, rows=5):
        """A lens or eye: half a ball; the texture's first column is its centre."""
        look = unit(look)
        up = unit(np.cross(look, (0.31, 0.2, 0.93)))
        side = np.cross(look, up)
        a = np.linspace(0, math.pi * 0.62, rows)[:, None, None]
        b = np.linspace(0, -2 * math.pi, sides, endpoint=False)[None, :, None]
        ring = np.cos(b) * side + np.sin(b) * up
        points = np.asarray(centre) + radius * (np.cos(a) * squash * look + np.sin(a) * ring)
        self.grid(points, patch, tint, bone, wrap=True)

    def sheet(self, edge, other_edge, bone, patch=WING_LIME, tint=WHITE, rows=7, across=4, sag=0.0,
              up=(0, 0, 1)):
        """A membrane stretched between two curves, hanging a little in the middle."""
        a, b = curve(edge, rows), curve(other_edge, rows)
        s = np.linspace(0, 1, across + 1)[None, :, None]
        points = a[:, None] * (1 - s) + b[:, None] * s
        span = np.linalg.norm(a - b, axis=1)[:, None, None]
        points -= np.asarray(up, float) * sag * span * np.sin(s * math.pi)
        self.grid(points, patch, tint, bone)

    # ---- finishing

    def build(self, ground=False):
        """The finished Blender object, with baked shade, bone weights and the shared material."""
        mesh = bpy.data.meshes.new(self.name)
        mesh.from_pydata([tuple(p) for p in self.points], [], self.faces)
        mesh.update()
        layer = mesh.uv_layers.new(name="skin")
        layer.data.foreach_set("uv", np.asarray(self.uvs, np.float32).ravel())
        colours = np.ones((len(self.points), 4), np.float32)
        colours[:, :3] = self.tints
        colours[:, :3] *= self._shade(ground)[:, None]
        tint = mesh.color_attributes.new("tint", "FLOAT_COLOR", "POINT")
        tint.data.foreach_set("color", colours.ravel())
        mesh.polygons.foreach_set("use_smooth", np.ones(len(mesh.polygons), bool))
        mesh.use_auto_smooth, mesh.auto_smooth_angle = True, math.radians(50)
        mesh.materials.append(skin_material(self.light))
        thing = bpy.data.objects.new(self.name, mesh)
        bpy.context.scene.collection.objects.link(thing)
        for number, weights in enumerate(self.bones):
            for bone, weight in weights.items():
                group = thing.vertex_groups.get(bone) or thing.vertex_groups.new(name=bone)
                group.add([number], weight, "REPLACE")
        return thing

    def _shade(self, ground, rays=28):
        """Ambient occlusion per vertex: how much of the sky each one can see."""
        points = np.array(self.points)
        size = np.ptp(points, axis=0).max()
        tree = BVHTree.FromPolygons(points.tolist(), self.faces)
        sphere = np.random.default_rng(7).normal(size=(rays, 3))
        sphere = unit(sphere)
        light = np.empty(len(points))
        normals = np.zeros((len(points), 3))
        for face in self.faces:
            a, b, c = points[face[0]], points[face[1]], points[face[2]]
            normals[face] += np.cross(b - a, c - a)
        for number, normal in enumerate(unit(normals)):
            start = Vector(points[number] + normal * size * 0.004)
            free = 0
            for ray in unit(sphere + normal * 1.02):
                blocked = tree.ray_cast(start, Vector(ray), size * 0.3)[0] is not None
                blocked |= ground and ray[2] < 0 and -start.z / ray[2] < size * 0.3
                free += not blocked
            light[number] = free / rays
        return 0.22 + 0.78 * np.clip(light * 1.15, 0, 1) ** 1.2


def blend(bones, rows):
    """Weights for a soft part: its rows pass smoothly from the first bone to the last."""
    where = np.linspace(0, len(bones) - 1, rows)
    result = []
    for w in where:
        first = min(int(w), len(bones) - 2) if len(bones) > 1 else 0
        t = w - first
        row = {bones[first]: 1 - t}
        if t > 0:
            row[bones[first + 1]] = t
        result.append({b: x for b, x in row.items() if x > 0.001})
    return result


def grow(creature, *arguments):
    """Writes the model that a function makes: its body and, if it moves, its bones."""
    clear_scene()
    write_glb(creature(*arguments)[0].name)
