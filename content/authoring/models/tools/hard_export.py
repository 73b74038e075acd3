"""Turns a hard model into a file: baked, split into its limbs, facing forward."""

import math

import bmesh
import bpy
from mathutils import Euler, Matrix, Vector

from baking import baked_mesh
from glb import clear_scene, write_glb
from levels import coarser_copies, size_of
from materials import materials_of
from paints import PAINTS
from puppet import armature_for

# The kit looks along y, and files look the other way.
TURNED = Matrix.Diagonal((-1, -1, 1))


def shade_hard(thing):
    """Flat faces keep flat shading, bevels catch the light: the whole trick of hard surfaces."""
    thing.data.polygons.foreach_set("use_smooth", [True] * len(thing.data.polygons))
    thing.data.use_auto_smooth, thing.data.auto_smooth_angle = True, math.radians(52)
    thing.modifiers.new("Normals", "WEIGHTED_NORMAL").keep_sharp = True


def painted_mesh(model):
    mesh, textures = baked_mesh(model)
    for material in materials_of(model, textures):
        mesh.materials.append(material)
    mesh.polygons.foreach_set("material_index", [PAINTS[paint].slot for paint in model.solid.paints])
    mesh.transform(TURNED.to_4x4())
    return mesh


def limb_of(model, whole, number, pivot):
    """The faces of one limb around its pivot, or none if it is only a spot."""
    if number not in model.solid.parts:
        return None
    mesh, bm = whole.copy(), bmesh.new()
    bm.from_mesh(mesh)
    bmesh.ops.delete(bm, geom=[face for face, part in zip(bm.faces, model.solid.parts) if part != number],
                     context="FACES")
    bmesh.ops.translate(bm, verts=bm.verts, vec=-pivot)
    bm.to_mesh(mesh)
    bm.free()
    return mesh


def turn_of(model, bone):
    return TURNED @ model.turns.get(bone, Euler()).to_matrix() @ TURNED


def export(model, has_levels=False):
    """One object for each limb, with its origin on the joint. What appears by the dozen has levels of detail."""
    clear_scene()
    whole, limbs = painted_mesh(model), {}
    for number, (name, (pivot, parent)) in enumerate(model.nodes.items()):
        limb = limbs[name] = bpy.data.objects.new(name, limb_of(model, whole, number, TURNED @ pivot))
        bpy.context.collection.objects.link(limb)
        if limb.data:
            shade_hard(limb)
        if limb.data and has_levels:
            for coarse in coarser_copies(limb, size_of(whole.vertices)):
                coarse.parent = limb
        limb.rotation_euler = turn_of(model, name).to_euler()
        if number:
            limb.parent = limbs[parent or "Base"]
            limb.location = TURNED @ (pivot - model.nodes[parent or "Base"][0])
    write_glb(model.name)


def skinned(model):
    """One skin whose limbs follow the bones of an armature, which is returned to be posed. The bones stand
    upright, so that in the game their axes are those of the model."""
    clear_scene()
    skin = bpy.data.objects.new(model.name, painted_mesh(model))
    bpy.context.collection.objects.link(skin)
    shade_hard(skin)
    bones = {}
    for number, (name, (pivot, parent)) in list(enumerate(model.nodes.items()))[1:]:
        corners = {corner for face, part in zip(model.solid.faces, model.solid.parts) if part == number
                   for corner in face}
        skin.vertex_groups.new(name=name).add(sorted(corners), 1, "REPLACE")
        bones[name] = (TURNED @ pivot, TURNED @ pivot + turn_of(model, name) @ Vector((0, 0, .1)), parent)
    return armature_for(skin, bones, {name: turn_of(model, name) @ Vector((0, -1, 0)) for name in bones})
