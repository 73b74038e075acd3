"""Markings that stay sharp from near.

Others are baked, and on a large model a texel is some centimetres wide. Stencils stay in the mesh: thin faces on its
shapes, each in the even colour of its paint. They cost triangles, so they are for what one reads: numbers, arrows,
stripes. The first coarser level of detail keeps those that still lie flat on it, the next has none.

    stencils = Stencils(m)
    stencils.number("front", (0, 1), .4, "07")
    stencils.export()                           # in place of export(m)

Those of different paints must not overlap, or they would flicker.
"""

import bmesh
import bpy
from mathutils import Vector
from mathutils.bvhtree import BVHTree

import hard_export
from glb import write_glb
from hard_export import TURNED
from laying import Shapes, normal_of, tidied
from markings import Markings
from paints import PAINTS

# The paints are baked on squares beside the model, which belong to no limb.
POTS = -1


class Stencils(Markings):
    def __init__(self, model):
        super().__init__(model.fine)
        self.model, self.lift = model, self.fine * .12

    def line(self, side, points, width=None, paint="graphite"):
        """A band with mitred corners, closed if it ends where it began."""
        points, half = [Vector(point) for point in points], (width or self.fine) / 2
        ways = [(b - a).normalized() for a, b in zip(points, points[1:])]
        is_closed = (points[0] - points[-1]).length < 1e-6
        before, after = (ways[-1:], ways[:1]) if is_closed else (ways[:1], ways[-1:])
        edges = []
        for point, come, go in zip(points, before + ways, ways + after):
            across = (come + go).orthogonal().normalized()
            across *= half / across.dot(go.orthogonal())
            edges.append((point - across, point + across))
        for (a, b), (c, d) in zip(edges, edges[1:]):
            self.mark(side, [a, c, d, b], paint)

    def hazard(self, side, at, size, paints=("graphite", "shell"), stripes=6):
        """The second paint fills the gaps, unless it is None."""
        (left, low), step = (at[0] - size[0] / 2, at[1] - size[1] / 2), size[0] / stripes / 2
        for number in range(-1, stripes * 2):
            a, b, c = (left + min(max(0, (number + more) * step), size[0]) for more in range(3))
            if paint := paints[number % 2]:
                self.mark(side, [(a, low), (b, low), (c, low + size[1]), (b, low + size[1])], paint)

    # ---- onto the model

    def export(self, has_levels=False):
        self._add_pots()
        hard_export.export(self.model, has_levels)
        pots = self._find_pots(bpy.data.meshes[self.model.name])
        for number, (name, (pivot, _)) in enumerate(self.model.nodes.items()):
            self._lay(name, number, pots, pivot)
        write_glb(self.model.name)

    def skinned(self):
        """The armature, as `hard_export.skinned` returns it."""
        self._add_pots()
        armature = hard_export.skinned(self.model)
        skin = bpy.data.objects[self.model.name]
        pots = self._find_pots(skin.data)
        for thing in armature.children:
            remove_loose(thing.data)
        for number, name in list(enumerate(self.model.nodes))[1:]:
            self._lay(skin.name, number, pots, bone=skin.vertex_groups[name].index)
        return armature

    def _add_pots(self):
        """High up and apart, where neither dirt nor shade reaches them."""
        solid, size = self.model.solid, self.fine * 12
        self.faces = list(self._faces_on(solid))
        self.paints = sorted({paint for _, _, paint, _ in self.faces})
        x, y, z = (max(point[axis] for point in solid.points) for axis in range(3))
        left = x + self.fine * 24
        for number, paint in enumerate(self.paints):
            near = y - number * size * 2
            solid.add([(left, near, z), (left + size, near, z), (left + size, near + size, z), (left, near + size, z)],
                      [[0, 1, 2, 3]], paint, POTS)

    def _find_pots(self, mesh):
        """For each paint, the middle of its square in the textures, and a side of it."""
        places, pots = mesh.uv_layers.active.data, {}
        for paint, face in zip(self.paints, mesh.polygons[len(mesh.polygons) - len(self.paints):]):
            corners = [places[loop].uv.copy() for loop in face.loop_indices]
            pots[paint] = sum(corners, Vector((0, 0))) / 4, corners[1] - corners[0]
        return pots

    def _faces_on(self, solid):
        """The limb, corners and paint of each, and where the corners are in the marking, from -1 to 1."""
        shapes = Shapes(solid)
        for side, outline, paint in self.marks:
            outline = tidied(outline)
            middle = sum(outline, Vector((0, 0))) / len(outline)
            reach = max((corner - middle).length for corner in outline)
            for number, normal, part in shapes.lay(side, outline):
                corners = [shapes.raised(side, place, number) + normal * self.lift for place in part]
                places = [(place - middle) / reach for place in part]
                turn = 1 if normal_of(corners).dot(normal) > 0 else -1
                yield solid.parts[number], corners[::turn], paint, places[::turn]

    def _lay(self, name, limb, pots, pivot=Vector((0, 0, 0)), bone=None):
        faces = [([TURNED @ (corner - pivot) for corner in corners], paint, places)
                 for part, corners, paint, places in self.faces if part == limb]
        if faces:
            add_faces(bpy.data.objects[name].data, faces, pots, bone)
        if faces and (coarse := bpy.data.objects.get(f"{name}_LOD1")):
            tree = BVHTree.FromPolygons([corner.co for corner in coarse.data.vertices],
                                        [face.vertices for face in coarse.data.polygons])
            add_faces(coarse.data, [face for face in faces if self._lies_on(tree, face[0])], pots, bone)

    def _lies_on(self, tree, corners):
        nearest = [(corner, *tree.find_nearest(corner)[:2]) for corner in corners]
        return all(.5 < (corner - spot).dot(normal) / self.lift < 1.5 for corner, spot, normal in nearest)


def add_faces(mesh, faces, pots, bone):
    bm = bmesh.new()
    bm.from_mesh(mesh)
    in_textures, held = bm.loops.layers.uv.active, bm.verts.layers.deform.active
    for corners, paint, places in faces:
        face = bm.faces.new([bm.verts.new(corner) for corner in corners])
        face.material_index = PAINTS[paint].slot
        middle, side = pots[paint]
        for loop, (u, v) in zip(face.loops, places):    # with no extent in the textures, it could not be lit
            loop[in_textures].uv = middle + (side * u + side.orthogonal() * v) * .2
            if bone is not None:
                loop.vert[held][bone] = 1
    bm.to_mesh(mesh)
    bm.free()


def remove_loose(mesh):
    """Removes what no bone holds."""
    bm = bmesh.new()
    bm.from_mesh(mesh)
    held = bm.verts.layers.deform.active
    bmesh.ops.delete(bm, geom=[corner for corner in bm.verts if not corner[held].keys()], context="VERTS")
    bm.to_mesh(mesh)
    bm.free()
