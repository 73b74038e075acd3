"""The pools and rivers of levels: sheets of water that end where the ground rises out of them, and know how deep
they are. They follow the ground of their level as that was last made, so make them after a change of its shape."""

import bpy
import numpy as np

from glb import clear_scene, write_glb
from land import add_land
from level_ground import LevelGround


def write_water(name, scene, height, west, south, east, north):
    """All ground in that rectangle that lies below the height. The origin is that of the level."""
    ground = LevelGround(scene)
    depths = height - ground.heights
    rows, columns = depths.shape
    x, z = np.meshgrid(*(start + ground.cell * np.arange(count) for start, count in zip(ground.corner, (columns, rows))))
    number = np.arange(depths.size).reshape(depths.shape)
    inside = (x >= west) & (x <= east) & (z >= south) & (z <= north)
    # Each cell has the two triangles of the ground below it, so that its edge is that of the land.
    corners = [number[:-1, :-1], number[1:, :-1], number[:-1, 1:], number[1:, 1:]]
    triangles = np.concatenate([np.dstack([corners[i] for i in three]).reshape(-1, 3) for three in ((0, 2, 1), (1, 2, 3))])
    is_wet = (depths.ravel()[triangles] > -.02).any(1) & inside.ravel()[triangles].all(1)
    used, faces = np.unique(triangles[is_wet], return_inverse=True)
    points = np.column_stack([x.ravel()[used], z.ravel()[used], np.full(len(used), height)])

    clear_scene()
    add_land("Water", points, faces.reshape(-1, 3), np.ones((len(used), 3)), "Water", (.1, .5, .5))
    mesh = bpy.data.objects["Water"].data
    # As the plain picture reads it: from a quarter of a metre above the water to 1.25 m below.
    shares = np.clip((depths.ravel()[used] + .25) / 1.5, .001, 1)
    places = mesh.uv_layers.new(name="Depth").data
    for loop, place in zip(mesh.loops, places):
        place.uv = shares[loop.vertex_index], 0
    write_glb(name)


write_water("canyon_pools", "DesertProtect", -1.46, -40, -150, 45, 150)
TITAN = "f0f2e17e-c61c-4277-a6c1-40ea7f5a2d8d"
write_water("titan_river", TITAN, -2.4, -104, -50, 104, 22)
write_water("titan_pond", TITAN, -.42, -34, -36, -6, -4)
write_water("shield_lagoon", "ZephyrShield", 0, -76, -76, 76, 76)
write_water("mountain_pool", "PerovskiteMountains", -.5, 15, -111, 53, -73)
