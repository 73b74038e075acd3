"""The peaks on Boreal's horizon. Their finer forms are in `textures/mountains.py`."""

import bpy
import numpy as np

from glb import clear_scene, write_glb
from land import add_land
from mountain import MOUNTAINS, between, directions, fine_heights, smoothed

GRID, TRIANGLES, SUNK = 160, 4600, 6


def thinned(points, faces):
    """Fewer triangles, most of them along the ridges."""
    mesh = bpy.data.meshes.new("Grid")
    mesh.from_pydata(points.tolist(), [], faces.tolist())
    thing = bpy.data.objects.new("Grid", mesh)
    bpy.context.collection.objects.link(thing)
    thing.modifiers.new("Fewer", "DECIMATE").ratio = TRIANGLES / (2 * len(faces))
    thin = thing.evaluated_get(bpy.context.evaluated_depsgraph_get()).to_mesh()
    result = np.array([corner.co for corner in thin.vertices]), [list(face.vertices) for face in thin.polygons]
    bpy.data.objects.remove(thing)
    return result


for name, (high, radius, seed) in MOUNTAINS.items():
    ground = fine_heights(seed, 512)
    y, x = np.mgrid[-1:1:GRID * 1j, -1:1:GRID * 1j]
    corner = np.arange(GRID * GRID).reshape(GRID, GRID)
    faces = np.dstack([corner[:-1, :-1], corner[:-1, 1:], corner[1:, 1:], corner[1:, :-1]]).reshape(-1, 4)
    faces = faces[(np.hypot(x, y).ravel()[faces] < .99).all(1)]
    clear_scene()
    points, faces = thinned(np.dstack([x * radius, y * radius, between(ground, x, y) * high - SUNK]).reshape(-1, 3), faces)
    add_land("Peak", points, faces, np.ones_like(points), "Peak", (1, 1, 1))

    mesh, places = bpy.data.objects["Peak"].data, points[:, :2] / radius
    mesh.uv_layers.new().data.foreach_set("uv", (places[[loop.vertex_index for loop in mesh.loops]] / 2 + .5).ravel())
    facing = directions(smoothed(ground), high, radius)
    facing = np.column_stack([between(facing[..., way], *places.T) for way in range(3)]) * (-1, -1, 1)
    mesh.normals_split_custom_set_from_vertices(facing.tolist())
    write_glb(name)
