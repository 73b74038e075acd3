"""Ground and far rock: meshes without textures, shaded by the colours of their corners. The game lays a
material over them by the name of their paint."""

import math

import bpy
import numpy as np

from levels import coarser_copies, size_of
from materials import new_material


def ring_faces(rings, around):
    """Joins rings of points; they face up when they run clockwise and grow."""
    ring, step = np.meshgrid(np.arange(rings - 1), np.arange(around), indexing="ij")
    after = (step + 1) % around
    corners = [ring * around + step, ring * around + after, (ring + 1) * around + after, (ring + 1) * around + step]
    return np.dstack(corners).reshape(-1, 4)


def add_land(name, points, faces, shades, paint, colour, crease=180, has_levels=False):
    """Points are those of the kit: x right, y forward, z up. Edges sharper than `crease` degrees stay sharp."""
    mesh = bpy.data.meshes.new(name)
    mesh.from_pydata((np.reshape(points, (-1, 3)) * (-1, -1, 1)).tolist(), [], [list(map(int, face)) for face in faces])
    shades = np.clip(np.reshape(shades, (-1, 3)), 0, 1)
    mesh.color_attributes.new("shade", "FLOAT_COLOR", "POINT").data.foreach_set(
        "color", np.column_stack([shades, np.ones(len(shades))]).ravel())
    mesh.polygons.foreach_set("use_smooth", [True] * len(mesh.polygons))
    mesh.use_auto_smooth, mesh.auto_smooth_angle = True, math.radians(crease)
    material = bpy.data.materials.get(paint) or new_material(paint)
    shader = material.node_tree.nodes["Principled BSDF"]
    shader.inputs["Base Color"].default_value, shader.inputs["Roughness"].default_value = (*colour, 1), 0.95
    mesh.materials.append(material)
    thing = bpy.data.objects.new(name, mesh)
    bpy.context.collection.objects.link(thing)
    for coarse in coarser_copies(thing, size_of(mesh.vertices)) if has_levels else ():
        coarse.parent = thing
