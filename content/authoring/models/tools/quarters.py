"""Buildings that people work and sleep in. One looks through their windows into lit rooms, and their doors have handles."""

import math

import bmesh
import bpy
from mathutils import Matrix, Vector

from glb import write_glb
from hard_export import TURNED
from materials import new_material
from stencils import Stencils
from works import Works

# How many rooms stand side by side in `textures/lit_rooms`.
ROOMS = 4


class Quarters(Works):
    """Its panes wear the paint "Room", to which a template gives the material `lit-room`."""

    def __init__(self, name, fine, texture=1024):
        super().__init__(name, fine, texture)
        self.panes, self.stencils = [], Stencils(self)

    def windows(self, at, count, size, step, turn=0):
        """A row on a wall, whose middle is `at`, in one frame with a sill."""
        (wide, high), left = size, -step * count / 2
        self._fit((step * count + .1, .16, .08), at, (0, .02, high / 2 + .04), "graphite", turn)
        self._fit((step * count + .2, .26, .06), at, (0, .05, -high / 2 - .03), "shell dim", turn)
        for number in range(count + 1):
            post = step - wide if 0 < number < count else (step - wide) / 2 + .05
            shift = 0 if 0 < number < count else ((step - wide) / 2 - .05) / (2 if number == 0 else -2)
            self._fit((post, .13, high), at, (left + number * step + shift, .015, 0), "graphite", turn)
        for number in range(count):
            self._glaze(at, (left + (number + .5) * step, .03, 0), size, turn)

    def door(self, at, size=(.95, 2), paint="yellow", turn=0):
        """`at` is the middle of its threshold, on the wall."""
        wide, high = size
        for side in (-1, 1):
            self._fit((.1, .2, high + .1), at, (side * (wide / 2 + .05), .02, high / 2 + .05), "graphite", turn)
        self._fit((wide + .34, .3, .1), at, (0, .05, high + .12), "graphite", turn)
        self._fit((wide + .1, .34, .05), at, (0, .07, 0), "steel", turn)
        self._fit((wide - .02, .1, high - .03), at, (0, .01, high / 2 + .03), paint, turn)
        # What stiffens the leaf, what shoes have scraped, and what it hangs on.
        for height, tall in ((.52, .34), (.94, .34)):
            self._fit((wide - .26, .03, tall), at, (0, .065, height), paint, turn, .012)
        self._fit((wide - .1, .02, .2), at, (0, .065, .17), "steel", turn)
        for height in (.35, 1.1, high - .25):
            self._fit((.05, .06, .16), at, (wide / 2 - .01, .07, height), "steel", turn)
        pane = (.34, .46)
        for side in (-1, 1):
            self._fit((.05, .05, pane[1] + .1), at, (side * (pane[0] / 2 + .025), .07, high - .46), "graphite", turn)
            self._fit((pane[0], .05, .05), at, (0, .07, high - .46 + side * (pane[1] / 2 + .025)), "graphite", turn)
        self._glaze(at, (0, .068, high - .46), pane, turn)
        self._fit((.07, .03, .24), at, (.1 - wide / 2, .07, 1.2), "graphite", turn)
        self._fit((.03, .07, .03), at, (.1 - wide / 2, .1, 1.24), "steel", turn)
        self._fit((.17, .025, .03), at, (.16 - wide / 2, .135, 1.24), "steel", turn)
        # The lock beside it.
        self._fit((.13, .06, .2), at, (-wide / 2 - .26, .03, 1.3), "graphite", turn)
        self._fit((.08, .02, .05), at, (-wide / 2 - .26, .06, 1.34), "glow", turn)

    def export(self, has_levels=True):
        self.stencils.export(has_levels)
        for thing in bpy.data.objects:
            self._lay_panes(thing.data)
        write_glb(self.name)

    def _fit(self, size, at, way, paint, turn, bevel=0):
        """Places are to the right, out of the wall and up, for who leans on it."""
        self.box(size, Vector(at) + turned(way, turn), paint, bevel, (0, 0, turn))

    def _glaze(self, at, way, size, turn):
        (x, y, z), (wide, high) = way, size
        corners = [(x + u * wide / 2, y, z + v * high / 2) for u, v in ((1, -1), (-1, -1), (-1, 1), (1, 1))]
        self.panes.append(([Vector(at) + turned(corner, turn) for corner in corners], wide / high))

    def _lay_panes(self, mesh):
        mesh.materials.append(bpy.data.materials.get("Room") or new_material("Room"))
        bm = bmesh.new()
        bm.from_mesh(mesh)
        places = bm.loops.layers.uv.active
        for number, (corners, shape) in enumerate(self.panes):
            face = bm.faces.new([bm.verts.new(TURNED @ corner) for corner in corners])
            face.material_index = len(mesh.materials) - 1
            # Neighbours show different rooms, and none is stretched.
            wide, high = min(1, shape) / 2, min(1, 1 / shape) / 2
            for loop, (u, v) in zip(face.loops, ((-1, -1), (1, -1), (1, 1), (-1, 1))):
                loop[places].uv = ((number % ROOMS + .5 + u * wide * .98) / ROOMS, .5 + v * high * .98)
        bm.to_mesh(mesh)
        bm.free()


def turned(way, degrees):
    return Matrix.Rotation(math.radians(degrees), 3, "Z") @ Vector(way)
