"""The ground of a level, as the game builds it from the scene and pictures that were last made."""

import json
import pathlib

import numpy as np

import images
from triangles import height_between

CONTENT = pathlib.Path(__file__).resolve().parents[3]


class LevelGround:
    def __init__(self, scene):
        things = json.loads((CONTENT / f"scenes/{scene}.json").read_text())["objects"]
        ground = next(thing for thing in things if thing["name"] == "Ground")
        self.plan = ground["components"]["TerrainGenerator"]
        picture = np.round(self.picture("noiseTex") * 255)
        self.cell, (west, low, south) = self.plan["size"], ground["position"]
        self.corner = np.array((west, south))
        # Rows run from south to north.
        self.heights = low + (picture[..., 0] * 256 + picture[..., 1]) / (255 * 256) * self.plan["amplitude"] * self.cell

    def picture(self, name):
        return images.read(str(CONTENT / "textures" / self.plan[name]))[::-1]

    def height(self, x, z):
        return height_between(self.heights, (x - self.corner[0]) / self.cell, (z - self.corner[1]) / self.cell)
