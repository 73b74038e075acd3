"""Levels of detail: coarser copies of a mesh, which the game shows in its place from far away."""

import bmesh
import bpy
import numpy as np

# The share of the triangles that a level keeps, and how large a piece must be, beside the whole model, to stay.
LEVELS = ((.35, .025), (.12, .07))


def size_of(corners):
    return float(np.linalg.norm(np.ptp([corner.co for corner in corners], axis=0)))


def triangles_of(mesh):
    return sum(len(face.vertices) - 2 for face in mesh.polygons)


def pieces_of(bm):
    seen = set()
    for start in bm.verts:
        if start in seen:
            continue
        piece = [start]
        seen.add(start)
        for corner in piece:
            new = [edge.other_vert(corner) for edge in corner.link_edges if edge.other_vert(corner) not in seen]
            seen.update(new)
            piece += new
        yield piece


def without_small_pieces(mesh, smallest):
    """Bolts and teeth go whole, which leaves more triangles for the silhouette. Lights stay: they tell from far
    away what a thing is."""
    coarse, bm = mesh.copy(), bmesh.new()
    bm.from_mesh(mesh)

    def glows(piece):
        return any(mesh.materials[face.material_index].name == "Glow" for face in piece[0].link_faces)
    small = [corner for piece in pieces_of(bm) if size_of(piece) < smallest and not glows(piece) for corner in piece]
    bmesh.ops.delete(bm, geom=small, context="VERTS")
    bm.to_mesh(coarse)
    bm.free()
    return coarse


def coarser_copies(thing, model_size):
    copies = []
    for level, (share, smallest) in enumerate(LEVELS, 1):
        copy = bpy.data.objects.new(f"{thing.name}_LOD{level}", without_small_pieces(thing.data, smallest * model_size))
        bpy.context.collection.objects.link(copy)
        ratio = share * triangles_of(thing.data) / triangles_of(copy.data)
        copy.modifiers.new("Fewer", "DECIMATE").ratio = min(1, ratio)
        if "Normals" in thing.modifiers:
            copy.modifiers.new("Normals", "WEIGHTED_NORMAL").keep_sharp = True
        copies.append(copy)
    return copies
