"""Crystals of ice, for a `Sculpture`."""

import math

import bmesh
from mathutils import Matrix, Vector

from frost import hull_of

# Crystals gather light at their feet and in their tips.
LIT = [(.3, .74, .88), (.1, .42, .66), (.2, .6, .84), (.72, .93, 1)]


def crystal(s, size, place):
    """Six sides that widen a little toward their shoulders, and a tip that broke off aslant."""
    turns = [(side + s.any(-.2, .2)) * math.tau / 6 for side in range(6)]
    tip, blunt = Vector((s.any(-.12, .12), s.any(-.12, .12), 1)), s.any(.02, .1)
    corners = [(math.cos(turn) * wide, math.sin(turn) * wide, up) for turn in turns
               for wide, up in ((.32, 0), (.36, 1 - s.any(.2, .42) * min(1, size[0] * 1.8 / size[2])))]
    bm = hull_of([*corners, tip + Vector((blunt, 0, 0)), tip + Vector((-blunt, blunt, -.04)), tip - Vector((0, blunt, .07))])
    bm.transform(place @ Matrix.Diagonal((*size, 1)))
    # Nobody sees what it stands on.
    bmesh.ops.delete(bm, geom=[min(bm.faces, key=lambda face: face.calc_center_median().z)], context="FACES_ONLY")
    return bm
