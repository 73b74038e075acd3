"""Raw shapes, of which the kit makes its solids."""

import math

import bmesh
import bpy
from mathutils import Vector


def bevel_sharp(bm, width, segments=1, above=0.45):
    """Bevels every edge sharper than `above` radians: no real edge is razor sharp."""
    if width > 0:
        bmesh.ops.remove_doubles(bm, verts=bm.verts, dist=1e-6)
        edges = [e for e in bm.edges if len(e.link_faces) == 2 and e.calc_face_angle(0) > above]
        bmesh.ops.bevel(bm, geom=edges, offset=width, segments=segments, profile=0.5,
                        affect="EDGES", clamp_overlap=True)


def rings_to_mesh(rings, closed_ends=True):
    """Skins equal-length rings of points; the caps are single polygons."""
    bm = bmesh.new()
    rows = [[bm.verts.new(p) for p in ring] for ring in rings]
    for a, b in zip(rows, rows[1:]):
        for i in range(len(a)):
            j = (i + 1) % len(a)
            bm.faces.new((a[i], a[j], b[j], b[i]))
    if closed_ends:
        bm.faces.new(rows[0][::-1])
        bm.faces.new(rows[-1])
    bmesh.ops.recalc_face_normals(bm, faces=bm.faces)
    return bm


def inset(outline, by):
    """Moves every side of an outline inwards by the same distance."""
    points = [Vector(p) for p in outline]
    area = sum(a.x * b.y - b.x * a.y for a, b in zip(points, points[1:] + points[:1]))
    out = []
    for before, p, after in zip(points[-1:] + points, points, points[1:] + points[:1]):
        a, b = (p - before).normalized(), (after - p).normalized()
        n, k = Vector((-a.y, a.x)), Vector((-b.y, b.x))
        out.append(p + (n + k) / max(0.3, 1 + n.dot(k)) * by * math.copysign(1, area))
    return out


def smooth_path(points, steps):
    """A Catmull-Rom curve through the points."""
    pts = [Vector(p) for p in points]
    pts = [2 * pts[0] - pts[1]] + pts + [2 * pts[-1] - pts[-2]]
    out = []
    for a, b, c, d in zip(pts, pts[1:], pts[2:], pts[3:]):
        for k in range(steps):
            t = k / steps
            out.append(0.5 * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t * t
                              + (3 * b - a - 3 * c + d) * t ** 3))
    return out + [pts[-2]]


class Layer:
    """Faces collected as plain lists: quick to add to, quick to turn into a mesh."""

    def __init__(self):
        self.points, self.faces, self.paints, self.parts = [], [], [], []

    def add(self, points, faces, paint, part):
        start = len(self.points)
        self.points += points
        self.faces += [[start + i for i in f] for f in faces]
        self.paints += [paint] * len(faces) if isinstance(paint, str) else paint
        self.parts += [part] * len(faces)

    def mesh(self, name):
        mesh = bpy.data.meshes.new(name)
        mesh.from_pydata(self.points, [], self.faces)
        mesh.update()
        return mesh
