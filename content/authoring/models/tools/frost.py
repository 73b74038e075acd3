"""Boreal's nature: chiselled blocks, tubes and leaves, coloured at their corners. Places are those of the kit."""

import math
import random

import bmesh
import bpy
import numpy as np
from mathutils import Euler, Matrix, Vector

from glb import clear_scene, write_glb
from land import add_land
from shapes import bevel_sharp

SNOW = (.78, .83, .9)
ICE = [(.04, .165, .31), (.085, .38, .58), (.4, .74, .91)]


def ramp(colours, share):
    """The colour at that share of the way through a list of them."""
    return np.array([np.interp(share, np.linspace(0, 1, len(colours)), channel) for channel in zip(*colours)])


def placed(at=(0, 0, 0), turn=(0, 0, 0)):
    return Matrix.Translation(at) @ Euler([math.radians(angle) for angle in turn]).to_matrix().to_4x4()


def hull_of(points):
    bm = bmesh.new()
    bmesh.ops.convex_hull(bm, input=[bm.verts.new(point) for point in points])
    bmesh.ops.delete(bm, geom=[corner for corner in bm.verts if not corner.link_faces], context="VERTS")
    bmesh.ops.dissolve_limit(bm, angle_limit=.02, verts=bm.verts, edges=bm.edges)
    bmesh.ops.recalc_face_normals(bm, faces=bm.faces)
    return bm


class Sculpture:
    """Faces by their paints. Edges sharper than `crease` degrees stay sharp."""

    def __init__(self, name, crease=12):
        self.name, self.crease, self.paints, self.dice = name, crease, {}, random.Random(name.removesuffix("_solid"))
        self.any = self.dice.uniform

    def add(self, paint, points, faces, colours):
        known_points, known_faces, known_colours = self.paints.setdefault(paint, ([], [], []))
        known_faces += [[len(known_points) + corner for corner in face] for face in faces]
        known_points += map(tuple, points)
        known_colours += map(tuple, np.broadcast_to(colours, (len(points), 3)))

    def facets(self, paint, bm, colour_of, bevel=0, tones=.12, like=None):
        """Each face has a tone of its own, or that of the one in `like` that faces its way. The bevels between them are pale, but
        taper off and fade, as worn edges do. Returns the ways and tones of all others."""
        bevel_sharp(bm, bevel, above=.35)
        worn = random.Random(f"{self.name} {len(bm.verts)}")
        bevels = {face for face in bm.faces if face.calc_area() < bevel * face.calc_perimeter() * 1.1}
        for face in bm.faces:
            if face in bevels and len(face.verts) == 4:
                ends = min((edge for edge in face.edges), key=lambda edge: edge.calc_length()).verts
                middle, narrow = (ends[0].co + ends[1].co) / 2, worn.uniform(.4, .95)
                for corner in ends:
                    corner.co = corner.co.lerp(middle, narrow)
        bm.normal_update()
        known = []
        for face in bm.faces:
            tone = max(like, key=lambda other: other[0].dot(face.normal))[1] if like else self.any(1 - tones, 1 + tones)
            if face not in bevels:
                known.append((face.normal.copy(), tone))
            colours = np.array([colour_of(corner.co) * tone for corner in face.verts])
            if face in bevels:
                pale = np.array([[worn.uniform(0, .3)] for _ in face.verts])
                colours = colours * (1 - pale) + pale
            self.add(paint, [corner.co for corner in face.verts], [range(len(face.verts))], colours)
        bm.free()
        return known

    def block(self, size, place, taper=.75, cuts=7, slant=.25):
        """A box on its foot, narrowed and cut by planes."""
        bm = hull_of([(x * narrow, y * narrow, z + (x * lean if z else 0)) for lean in [self.any(-slant, slant) * size[0] / size[2]]
                      for x in (-.5, .5) for y in (-.5, .5) for z, narrow in ((0, 1), (1, taper))])
        for cut in range(cuts):
            turn = cut * math.tau / 4 + math.pi / 4 + self.any(-.5, .5)
            way = Vector((math.cos(turn), math.sin(turn), self.any(-.1, .3) if cut < 4 else self.any(.9, 2.4))).normalized()
            reach = max(corner.co.dot(way) for corner in bm.verts) - self.any(.07, .17)
            bmesh.ops.bisect_plane(bm, geom=bm.verts[:] + bm.edges[:] + bm.faces[:], plane_co=way * reach, plane_no=way, clear_outer=True)
            bm = hull_of([corner.co.copy() for corner in bm.verts])
        bm.transform(place @ Matrix.Diagonal((*size, 1)))
        return bm

    def skin(self, paint, rings, colours):
        """Joins rings that run to the left as seen from their end, which is closed. Each has one colour."""
        around = len(rings[0])
        faces = [(ring * around + step, ring * around + (step + 1) % around, (ring + 1) * around + (step + 1) % around, (ring + 1) * around + step)
                 for ring in range(len(rings) - 1) for step in range(around)]
        faces.append(range((len(rings) - 1) * around, len(rings) * around))
        self.add(paint, [point for ring in rings for point in ring], faces, np.repeat(colours, around, 0))

    def tube(self, paint, path, radii, colours, sides=3, flat=1):
        """Radii and colours are spread evenly over the path."""
        path, rings, across = list(map(Vector, path)), [], Vector((1, .013, .007))
        shares = np.linspace(0, 1, len(path))
        for number, (point, radius) in enumerate(zip(path, np.interp(shares, np.linspace(0, 1, len(radii)), radii))):
            along = (path[min(number + 1, len(path) - 1)] - path[max(number - 1, 0)]).normalized()
            across = (across - along * across.dot(along)).normalized()
            rings.append([point + (across * math.cos(turn) * flat + along.cross(across) * math.sin(turn)) * float(radius)
                          for turn in np.arange(sides) * math.tau / sides])
        self.skin(paint, rings, [ramp(colours, share) for share in shares])

    def icicles(self, a, b, count, longest, paint="Ice", colours=ICE[1:]):
        for _ in range(count):
            root, long = Vector(a).lerp(b, self.any(0, 1)), longest * (.2 + .8 * self.any(0, 1) ** 2.5)
            self.tube(paint, [root, root - Vector((0, 0, long * .3)), root - Vector((0, 0, long))], [long * .09, long * .04, .004], colours)

    def stand(self, suffix=""):
        for paint, (points, faces, colours) in self.paints.items():
            add_land(paint + suffix, points, faces, colours, paint, (1, 1, 1), 80 if paint == "Snow" else self.crease)
            if suffix:
                bpy.data.objects[paint + suffix].parent = bpy.data.objects[paint]

    def write(self, *coarser):
        """With its levels of detail, which have the same paints."""
        clear_scene()
        self.stand()
        for number, level in enumerate(coarser, 1):
            level.stand(f"_LOD{number}")
        write_glb(self.name)
