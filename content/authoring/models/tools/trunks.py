"""Trunks with bark. Their paint "Bark" takes the material `bark`, whose tiling is set here."""

import math

import bmesh
import bpy
import numpy as np
from mathutils import Vector

# Files hold places in a texture from 0 to 1, so the material repeats its maps over them: so often around, each a metre wide, and so
# often up, each two metres high.
TILING = 4, 8


def trunk(path, radii, colours, ribs, depth=.1, windward=None):
    """Points, faces, colours and places in the texture. Radii, colours and depths are spread over the path. Its ribs stand out by
    that share of the radius, twice as far at its foot. `windward` is the colour of the side that faces -y."""
    path, shares = list(map(Vector, path)), np.linspace(0, 1, len(path))
    radii, colours, depths = (np.column_stack([np.interp(shares, np.linspace(0, 1, len(values)), column) for column in np.reshape(values, (len(values), -1)).T])
                      for values in (radii, colours, np.atleast_1d(depth)))
    sides, across, up = ribs * 2, Vector((1, .013, .007)), 0
    widths = max(1, round(float(radii[len(radii) // 3, 0]) * math.tau))
    points, tones, places = [], [], []
    for number, (point, (radius,), colour, (ribbed,)) in enumerate(zip(path, radii, colours, depths)):
        along = (path[min(number + 1, len(path) - 1)] - path[max(number - 1, 0)]).normalized()
        across = (across - along * across.dot(along)).normalized()
        aside = along.cross(across)
        up += (point - path[max(number - 1, 0)]).length
        deep = float(ribbed) * (1 + max(0, 1 - up))
        # The last side ends where the first began, in a groove: the texture needs both.
        for side in range(sides + 1):
            turn = side * math.tau / sides
            way, is_rib = across * math.cos(turn) + aside * math.sin(turn), side % 2
            points.append(point + way * float(radius) * (1 + (deep if is_rib else -deep)))
            lies = 0 if windward is None else max(0, -way.y - .15) * min(1, .4 + up * .25)
            tones.append((colour * (1 - lies) + np.multiply(windward or 0, lies)) * (1.08 if is_rib else .7))
            places.append((side / sides * widths / TILING[0], up / 2 / TILING[1]))
    row = sides + 1
    faces = [(ring * row + side, ring * row + side + 1, (ring + 1) * row + side + 1, (ring + 1) * row + side)
             for ring in range(len(path) - 1) for side in range(sides)]
    return points, faces, np.clip(tones, 0, 1), places


def add_trunk(thing, points, faces, colours, places):
    """To a plant that has been stood up from its paints. Its leaves stay flat."""
    mesh, bm = thing.data, bmesh.new()
    mesh.materials.append(bpy.data.materials.new("Bark"))
    mesh.materials[-1].use_backface_culling = True
    bm.from_mesh(mesh)
    shade, lies = bm.verts.layers.float_color["shade"], bm.loops.layers.uv.new()
    for face in bm.faces:
        face.smooth = False
    corners = []
    for (x, y, z), colour in zip(points, colours):
        corners.append(bm.verts.new((-x, -y, z)))
        corners[-1][shade] = (*colour, 1)
    for face in faces:
        new = bm.faces.new([corners[corner] for corner in face])
        new.smooth, new.material_index = True, 1
        for loop, corner in zip(new.loops, face):
            loop[lies].uv = places[corner]
    bm.to_mesh(mesh)
    bm.free()
    mesh.auto_smooth_angle = math.pi
