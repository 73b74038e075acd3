"""Lays a figure out in its textures: every plate in one piece, and what is seen best the largest."""

import hashlib
import pathlib

import bmesh
import bpy

import baking
from editing import edited
from materials import packed_image
from paints import PAINTS


def unwrap(mesh, charts, sharpness, margin):
    """Each face has the name of its chart, and how large it is to be drawn."""
    with edited(mesh) as thing:
        bm = bmesh.from_edit_mesh(mesh)
        for edge in bm.edges:
            edge.seam = len({charts[face.index] for face in edge.link_faces}) > 1
        bpy.ops.uv.unwrap(correct_aspect=False)
        bpy.ops.uv.select_all(action="SELECT")
        bpy.ops.uv.average_islands_scale()
        bm = bmesh.from_edit_mesh(mesh)
        for face in bm.faces:
            for corner in face.loops:
                corner[bm.loops.layers.uv.active].uv *= sharpness[face.index]
        bpy.ops.uv.pack_islands(rotate=True, margin_method="FRACTION", margin=margin)
    bpy.data.objects.remove(thing)


def baked_mesh(figure):
    """The mesh and its textures: colour, surface, normal. As with hard models, a bake is kept while it is true."""
    mesh = figure.solid.mesh(figure.name)
    unwrap(mesh, figure.charts, figure.sharpness, 2 / figure.texture)
    seen = [figure.fine, figure.texture, figure.charts, figure.sharpness,
            *(pathlib.Path(file).read_text() for file in (__file__, baking.__file__))]
    for layer in (figure.solid, figure.ink):
        seen += [layer.points, layer.faces, [PAINTS[paint] for paint in layer.paints]]
    folder = baking.KEPT / f"{figure.name}-{hashlib.sha256(repr(seen).encode()).hexdigest()[:12]}"
    if not (folder / "normal.jpg").exists():
        folder.mkdir(parents=True, exist_ok=True)
        baking.bake(figure, mesh, figure.ink, folder)
    return mesh, [packed_image(folder / f"{name}.jpg", name == "colour") for name in ("colour", "surface", "normal")]
