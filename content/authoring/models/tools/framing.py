"""What buildings need beyond the kit: arcs, girders and floor plans."""

import math

import bmesh
from mathutils import Matrix, Vector

from kit import Model
from markings import SIDES
from shapes import bevel_sharp, rings_to_mesh

# Large lamps would burn out to white in the light of the small ones.
DEEP_TEAL_LIGHT = (.02, .55, .48)


class Building(Model):
    def __init__(self, name, fine, texture=1024):
        super().__init__(name, fine, texture, DEEP_TEAL_LIGHT)

    def mark(self, side, corners, paint="hole"):
        """A marking that faces inward is baked as if it lay in a crevice, and pale paint would come out black."""
        facing, u, v = SIDES[side]
        axes = Matrix.Identity(3)
        area = sum(a[0] * b[1] - b[0] * a[1] for a, b in zip(corners, corners[1:] + corners[:1]))
        faces_outward = area * axes[u].cross(axes[v]).dot(facing) > 0
        super().mark(side, corners if faces_outward else corners[::-1], paint)


def cut_corners(width, depth, cut, middle=(0, 0)):
    """The outline of a rectangle without its corners."""
    w, d = width / 2, depth / 2
    return [(middle[0] + u, middle[1] + v) for u, v in ((cut - w, -d), (w - cut, -d), (w, cut - d), (w, d - cut),
                                                        (w - cut, d), (cut - w, d), (-w, d - cut), (-w, cut - d))]


def storeys(m, plans, paint, bevel=None):
    """A solid through floor plans of equally many corners: (outline, height) pairs."""
    bm = rings_to_mesh([[(x, y, z) for x, y in outline] for outline, z in plans])
    bevel_sharp(bm, m.fine if bevel is None else bevel)
    m.put(bm, paint)


def arc(m, section, start, end, steps, at, paint, bevel=0.0, turn=(0, 0, 0)):
    """A section of (radius, y) pairs, swept around the y axis; degrees count from the top towards x."""
    angles = [math.radians(start + (end - start) * i / steps) for i in range(steps + 1)]
    bm = rings_to_mesh([[(r * math.sin(a), y, r * math.cos(a)) for r, y in section] for a in angles],
                       closed_ends=end - start < 360)
    bmesh.ops.remove_doubles(bm, verts=bm.verts, dist=1e-5)
    bmesh.ops.recalc_face_normals(bm, faces=bm.faces)
    bevel_sharp(bm, bevel, above=1.0)
    m.put(bm, paint, at, turn)


def girder(m, a, b, size, paint, bevel=None, top=(1, 1)):
    """A box from one point to another; `size` is its width and depth."""
    a, b = Vector(a), Vector(b)
    way = b - a
    turn = (-math.degrees(math.asin(way.y / way.length)), math.degrees(math.atan2(way.x, way.z)), 0)
    m.box((*size, way.length), (a + b) / 2, paint, bevel, turn, top)


def around(radius, degrees, height):
    """A place on a level circle. What is turned by the same degrees about z looks outward from there."""
    return -radius * math.sin(math.radians(degrees)), radius * math.cos(math.radians(degrees)), height
