"""The pod that a driver stands in, the same on every vehicle. Its origin is on the floor, below the eyes.

A vehicle carries only the outside, whose faces are unseen from within; the model "cockpit" furnishes it. So nothing
else of a vehicle may reach into it.
"""

import bmesh
from mathutils import Vector

from machinery import hull_mesh, moved
from shapes import bevel_sharp

EYES = 1.7
MIDDLE = Vector((0, .3, 1.1))
# Keel, chine, sill and roof.
STATIONS = [(-.90, [(.62, -.12), (.92, .50), (.92, 1.29), (.58, 2.12)]),
            (-.25, [(.66, -.14), (.98, .50), (.98, 1.25), (.60, 2.20)]),
            (.65, [(.62, -.14), (.92, .50), (.92, 1.15), (.54, 2.10)]),
            (1.50, [(.38, .22), (.66, .60), (.68, 1.01), (.54, 1.19)]),
            (1.85, [(.26, .49), (.44, .65), (.44, .87), (.34, .97)])]
GLAZED = STATIONS[1:4]


def is_pane(face):
    def is_glazed(corner):
        return any(abs(corner.y - y) < .001 and corner.z > half[2][1] - .001 for y, half in GLAZED)
    return all(is_glazed(corner.co) for corner in face.verts)


def frame_bars():
    """The ends of the bars around the panes of the right half."""
    sills, roofs = ([Vector((half[i][0], y, half[i][1])) for y, half in GLAZED] for i in (2, 3))
    across = [(roof, Vector((0, roof.y, roof.z))) for roof in roofs]
    return [*zip(sills, sills[1:]), *zip(roofs, roofs[1:]), *zip(sills, roofs), *across]


def inside(panes, scale):
    """The panes or else the walls, a little smaller and facing inward."""
    bm = hull_mesh(STATIONS)
    bmesh.ops.delete(bm, geom=[face for face in bm.faces if is_pane(face) != panes], context="FACES")
    bmesh.ops.reverse_faces(bm, faces=bm.faces)
    for corner in bm.verts:
        corner.co = MIDDLE.lerp(corner.co, scale)
    return bm


def pod(m, at, parent):
    bm = hull_mesh(STATIONS)
    for face in bm.faces:
        face.material_index = 1 if is_pane(face) else 2 if face.normal.z < -.4 else 0
    bevel_sharp(bm, .02, above=.3)
    m.put(bm, lambda face: ("shell", "canopy", "grey")[face.material_index], at)
    m.mirrored()
    for a, b in frame_bars():
        m.strut(a + Vector(at), b + Vector(at), .034, "shell", 6)
    m.plate([(-.8, .66), (-.8, 1.08), (.35, 1.0), (.6, .66)], .06, moved(at, .99), "accent", bevel=.015)
    m.lamp((.2, .05, .06), moved(at, .2, 1.885, .75))
    m.vent((.3, .05, .34), moved(at, .77, -.57, 1.66), (23, 0, -87), 3)
    m.mirrored(False)
    m.box((1.0, .6, .07), moved(at, 0, -.6, 2.2), "accent", .02, (7, 0, 0))
    m.box((.56, .34, .04), moved(at, 0, 1.70, 1.09), "accent", .012, (-32, 0, 0))
    m.spot("Seat", at, parent)
