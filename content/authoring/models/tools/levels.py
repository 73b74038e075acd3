"""Levels of detail: coarser copies of a mesh, which the game shows in its place from far away."""

import bmesh
import bpy
import numpy as np
from mathutils.bvhtree import BVHTree

from editing import edited

# How far a level's surface may lie from the model's, and how large and how wide a piece must be to stay, all as
# shares of the whole model's size. A level is shown where the first of them is one or two points of the picture.
# The last is the share of its thickness that a rod or a plate may lose: with more, it would become a splinter.
LEVELS = ((.01, .025, .001, .3), (.03, .07, .007, .5))
# What is tried: the shares of a piece's triangles, the fewest first.
SHARES = (.08, .15, .25, .4, .6)
# How far the colour of a side is lifted, as a share of the distance that a level may be off.
LIFT = .6


def size_of(corners):
    return float(np.linalg.norm(np.ptp([corner.co for corner in corners], axis=0)))


def pieces_of(thing):
    """Its unconnected parts, each as an object."""
    with edited(thing.data.copy()):
        bpy.ops.mesh.separate(type="LOOSE")
    return list(bpy.context.selected_objects)


def tree_and_places(mesh):
    """The surface, and points all over it."""
    corners = [corner.co for corner in mesh.vertices]
    mesh.calc_loop_triangles()
    triangles = [tuple(triangle.vertices) for triangle in mesh.loop_triangles]
    middles = [(corners[a] + corners[b] + corners[c]) / 3 for a, b, c in triangles]
    edges = [(corners[a] + corners[b]) / 2 for a, b in (edge.vertices for edge in mesh.edges)]
    return BVHTree.FromPolygons(corners, triangles), corners + middles + edges


def distance(one, other):
    """How far two surfaces are apart where they differ most."""
    return max(tree.find_nearest(place)[3] for (tree, _), (_, places) in ((one, other), (other, one)) for place in places)


class Piece:
    def __init__(self, thing):
        self.mesh, self.thing = thing.data, thing
        places = np.array([corner.co for corner in self.mesh.vertices])
        places -= places.mean(0)
        self.axes = np.linalg.eigh(places.T @ places)[1]
        self.extents = self.extents_of(self.mesh)
        paints = {self.mesh.materials[face.material_index].name for face in self.mesh.polygons}
        self.tells_side = "Accent" in paints
        self.tells = self.tells_side or any("glow" in paint.lower() for paint in paints)
        self.surface = tree_and_places(self.mesh)
        self.forms = []     # coarser ones, with their distances
        self.fewer = thing.modifiers.new("Fewer", "DECIMATE")

    def extents_of(self, mesh):
        """Its length, width and thickness, however it lies."""
        return np.ptp(np.array([corner.co for corner in mesh.vertices]) @ self.axes, axis=0)

    def add_form(self, graph):
        mesh = bpy.data.meshes.new_from_object(self.thing.evaluated_get(graph), preserve_all_data_layers=True,
                                               depsgraph=graph)
        # One that has become flat is not seen from the side.
        if mesh.polygons and (self.extents_of(mesh) >= self.extents * .5).all():
            self.forms.append((mesh, distance(self.surface, tree_and_places(mesh))))

    def form(self, model_size, apart, smallest, narrowest, thinner):
        """The coarsest that is good enough, or none if it is too small to be seen. Lights and the colour of a
        side stay: they tell from far away what a thing is, and whose. The colour is lifted above what swells below it."""
        length, width, thickness = np.sort(self.extents)[::-1] / model_size
        if not self.tells and (length < smallest or width < narrowest):
            return None
        allowed = min(apart, max(thickness, width * .3) * thinner) * model_size
        form = next((mesh for mesh, error in self.forms if error < allowed), self.mesh).copy()
        for corner in form.vertices if self.tells_side else ():
            corner.co += corner.normal * (apart * model_size * LIFT)
        return form


def coarser_copies(thing, model_size):
    """Each piece is thinned out by itself, as far as its shape allows. If all shared one number of triangles, boxes
    would lose corners, and become spikes, to pay for what is round."""
    pieces = [Piece(piece) for piece in pieces_of(thing) if piece.data.polygons]
    for share in SHARES:
        for piece in pieces:
            piece.fewer.ratio = share
        graph = bpy.context.evaluated_depsgraph_get()
        for piece in pieces:
            piece.add_form(graph)
    copies = []
    for level, limits in enumerate(LEVELS, 1):
        mesh, bm = thing.data.copy(), bmesh.new()
        for form in [piece.form(model_size, *limits) for piece in pieces]:
            if form:
                bm.from_mesh(form)
                bpy.data.meshes.remove(form)
        bm.to_mesh(mesh)
        bm.free()
        copy = bpy.data.objects.new(f"{thing.name}_LOD{level}", mesh)
        bpy.context.collection.objects.link(copy)
        if "Normals" in thing.modifiers:
            copy.modifiers.new("Normals", "WEIGHTED_NORMAL").keep_sharp = True
        copies.append(copy)
    for piece in pieces:
        for mesh in [piece.mesh, *(mesh for mesh, _ in piece.forms)]:
            bpy.data.meshes.remove(mesh)
    return copies
