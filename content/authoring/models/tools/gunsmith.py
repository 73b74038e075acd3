"""The kit for what is held in a hand, and so seen from 30 cm.

All is in millimetres here. The origin is the top of the grip, and the barrel points along y. Outlines are
written as "y,z y,z ..." as seen from the side; most shapes and all markings are the same left and right.
"""

import math

import bmesh
import bpy
from mathutils import Euler, Vector
from mathutils.bvhtree import BVHTree

from glb import clear_scene, write_glb
from hard_export import TURNED, limb_of, painted_mesh, shade_hard
from kit import Model
from levels import coarser_copies, size_of
from markings import SIDES
from shapes import Layer, bevel_sharp, rings_to_mesh

# Dimmer than the lamps of machines: so near the eyes, those would bleach to white.
TEAL_LIGHT, AMBER_LIGHT = (0.0, 0.46, 0.37), (0.8, 0.13, 0.004)
METRE = 1000
# Strokes on a grid of 4 by 6.
LETTERS = {"A": "0,0 0,4.5 1.5,6 2.5,6 4,4.5 4,0|0,2.2 4,2.2", "K": "0,0 0,6|4,6 1.6,3 4,0|0,3 1.6,3",
           "L": "0,6 0,0 4,0", "M": "0,0 0,6 2,3 4,6 4,0", "U": "0,6 0,1 1,0 3,0 4,1 4,6", "T": "0,6 4,6|2,6 2,0",
           "I": "2,0 2,6|1,0 3,0|1,6 3,6", "2": "0,6 3,6 4,5 4,4 3,3 1,3 0,2 0,0 4,0", "4": "1.5,6 0,2 4,2|3,4 3,0",
           "5": "4,6 0,6 0,3.4 3,3.4 4,2.4 4,1 3,0 0,0", "6": "3.5,6 1,6 0,5 0,1 1,0 3,0 4,1 4,2.4 3,3.4 0,3.4",
           "8": "1,3 0,4 0,5 1,6 3,6 4,5 4,4 3,3 1,3 0,2 0,1 1,0 3,0 4,1 4,2 3,3"}


def rows_of(text):
    return [tuple(map(float, row.split(","))) for row in text.split()] if isinstance(text, str) else text


def around(count, start=0):
    """Degrees, sine and cosine of so many places on a circle."""
    for i in range(count):
        angle = start + i * 360 / count
        yield angle, math.sin(math.radians(angle)), math.cos(math.radians(angle))


class Gun(Model):
    """A magazine is a model of its own: it is drawn where it sits in its gun, and held at `origin`."""

    def __init__(self, name, texture=1024, light=TEAL_LIGHT, origin=(0, 0, 0)):
        super().__init__(name, fine=1.0, texture=texture, light=light)
        self.origin, self.pieces = Vector(origin), []

    def put(self, bm, paint, at=(0, 0, 0), turn=(0, 0, 0), is_closed=True):
        start = len(self.solid.faces)
        super().put(bm, paint, at, turn)
        if is_closed:
            self.pieces.append(range(start, len(self.solid.faces)))

    # ---- solids

    def slab(self, outline, width, paint="shell", chamfer=0, at=(0, 0, 0), turn=(0, 0, 0), bevel=None):
        if bevel is None:
            bevel = 0 if paint in ("glow", "hole") else .8
        self.plate(rows_of(outline), width, at, paint, bevel=bevel, turn=turn, slope=chamfer, rim=chamfer * .8)

    def hull(self, sections, paint="shell", upper=9, lower=4, at=(0, 0, 0), turn=(0, 0, 0), bevel=.9):
        """A body through sections "y,width,bottom,top", whose upper and lower corners are cut."""
        rings = []
        for y, width, bottom, top in rows_of(sections):
            fits = min(1, .8 * (top - bottom) / (upper + lower), .4 * width / max(upper, lower))
            x, up, low = width / 2, upper * fits, lower * fits
            right = [(x - low, bottom), (x, bottom + low), (x, top - up), (x - up, top)]
            rings.append([(u, y, z) for u, z in right + [(-u, z) for u, z in right[::-1]]])
        bm = rings_to_mesh(rings)
        bevel_sharp(bm, bevel, above=.25)
        self.put(bm, paint, at, turn)

    def turned(self, profile, z, paint="graphite", sides=16, x=0):
        """Around the line at this height, through "radius,y"."""
        self.lathe(rows_of(profile), (x, 0, z), paint, sides=sides)

    def hoop(self, profile, at, paint="graphite", axis="y", sides=16, turn=(0, 0, 0)):
        """A ring with the closed section "radius,along"."""
        rows = rows_of(profile)
        rings = [[(along, s * r, c * r) if axis == "x" else (s * r, along, c * r)
                  for _, s, c in around(sides, 180 / sides)] for r, along in rows + rows[:1]]
        bm = rings_to_mesh(rings, closed_ends=False)
        self.put(welded(bm), paint, at, turn)

    def ring(self, outer, inner, length, at, paint="graphite", axis="y", sides=16, edge=0):
        h = length / 2
        rim = [(outer - edge, -h), (outer, edge - h), (outer, h - edge), (outer - edge, h)] if edge else [
            (outer, -h), (outer, h)]
        self.hoop([(inner, -h), *rim, (inner, h)], at, paint, axis, sides)

    def bore(self, radius, start, end, z, paint="graphite", sides=14):
        """The end of a barrel, with the spot "Muzzle"."""
        r = radius
        self.turned([(r * .88, start), (r, start + 2), (r, end - 3), (r * .85, end), (r * .6, end),
                     (r * .55, end - r * 1.4)], z, paint, sides)
        self.spot("Muzzle", (0, end, z))

    def block(self, size, at, paint="graphite", bevel=0, turn=(0, 0, 0)):
        self.box(size, at, paint, bevel, turn)

    # ---- what guns have in common

    def handle(self, y, top, length, rake):
        """All have one section, so that one pose of the hand fits them."""
        at, turn = (0, y, top), (-90 - rake, 0, 0)
        # Built along y and stood up: the sections' tops become the front.
        self.hull([(-12, 32, -30, 24), (4, 31, -27, 22), (20, 30, -20, 21), (length * .55, 33, -24, 22),
                   (length, 31, -24, 21)], "rubber", 8, 9, at, turn, 1.4)
        self.hull([(24, 33, -9, 11), (length * .55, 35.5, -13, 12), (length - 10, 34, -13, 11)], "deck", 2, 2, at,
                  turn, 0)
        # A stub ends inside the fist, where there is no room for a foot.
        wider = 3 if length > 90 else 0
        self.hull([(length - 1, 31 + 2 * wider, -25 - wider, 22 + wider),
                   (length + 7, 31 + 2 * wider, -25 - wider, 22 + wider), (length + 11, 28, -22, 19)], "shell", 7, 7,
                  at, turn)
        lean = math.tan(math.radians(rake))
        for down in range(32, int(length) - 16, 8):
            self.seam([(y - down * lean - 8, top - down + 2), (y - down * lean + 7, top - down - 1)], 1.6)

    def grip(self, bow=True):
        """With the limb "Trigger", and a guard around the whole hand or the one finger."""
        self.handle(5, 0, 108, 14)
        if bow:
            self.slab("-4,-119 -2,-110 50,-108 64,-96 86,-30 84,4 104,4 96,-33 73,-103 55,-117", 11, "graphite")
            self.slab("34,-106 61,-94 69,-68 88,-71 76,-105 56,-120 29,-121", 15, "grey")
        else:
            self.slab("12,-46 14,-40 68,-40 80,-28 80,4 90,4 87,-31 71,-46", 12, "graphite")
        self.part("Trigger", (0, 44, 4))
        self.slab("38,6 51,6 46,-9 47,-22 54,-34 49,-35 40,-24 37,-9", 9, "accent")
        self.part("Base")

    def counter(self, y, z, tilt, depth=16):
        """The housing of the ammunition display, which is 35 mm square and has its middle here."""
        at, turn = (0, y, z), (-tilt, 0, 0)
        self.hull([(1, 45, -22.5, 22.5), (depth * .5, 47, -23.5, 23.5), (depth, 41, -22, 19)], "graphite", 5, 5, at,
                  turn)
        spin = Euler((math.radians(-tilt), 0, 0)).to_matrix()

        def piece(size, place, paint, bevel):
            self.block(size, Vector(at) + spin @ Vector(place), paint, bevel, turn)
        piece((36, 1, 36), (0, 1, 0), "glass", 0)
        for side in (-1, 1):
            piece((3.6, 5, 33), (side * 19.6, .5, 0), "grey", .8)
            piece((35, 5, 3.6), (0, .5, side * 19.6), "grey", .8)

    def rail(self, start, end, z):
        self.block((15, end - start, 6), (0, (start + end) / 2, z + 1))
        for y in range(start + 5, end, 13):
            self.block((21, 7, 3.4), (0, y, z + 4), "grey")

    def ring_sight(self, y, foot, z, radius):
        self.hull([(y - 22, 22, foot, foot + 5), (y - 12, 24, foot, z - radius + 3),
                   (y + 12, 24, foot, z - radius + 3), (y + 26, 20, foot, foot + 4)], "graphite", 4, 1)
        r = radius
        self.hoop([(r - 3, -8), (r - 1, -8), (r, -6.5), (r, 6.5), (r - 1, 8), (r - 3, 8)], (0, y, z), sides=8)
        self.ring(r - 2.8, r - 3.7, 1.5, (0, y - 6, z), "glow", sides=8)

    def bolt_handle(self, y, z, width, travel):
        """The limb "Slide": a knob on each flank of a body so wide, and the slot that it runs in."""
        middle = y - travel / 2
        self.block((width + 1.6, travel + 30, 17), (0, middle, z), "graphite", 1)
        self.block((width + 2, travel + 22, 10), (0, middle, z), "hole")
        self.block((width + 2.6, travel + 22, 3), (0, middle, z), "steel")
        self.part("Slide", (0, y, z))
        self.block((width + 5, 20, 9), (0, y, z), "steel", .8)
        self.plate([(-width / 2 - 15, -7), (-width / 2 - 15, 1), (-width / 2, 7), (width / 2, 7), (width / 2 + 15, 1),
                    (width / 2 + 15, -7), (width / 2, -4), (-width / 2, -4)], 11, (0, y, z), "graphite", "z", 1.4)
        self.part("Base")

    # ---- markings on both flanks

    def seam(self, points, width=1.1, paint="hole"):
        for side in ("left", "right"):
            self.line(side, rows_of(points), width, paint)

    def screws(self, places, radius=2.2):
        for side in ("left", "right"):
            self.bolts(side, rows_of(places), radius + .9, "hole")
            self.bolts(side, rows_of(places), radius, "grey")

    def slots(self, y, z, count, step, size, paint="hole", slant=.25):
        for side in ("left", "right"):
            for i in range(count):
                self.patch(side, (y + i * step, z), size, paint, size[1] * slant)

    def top_slots(self, y, count, step, size, paint="hole"):
        for i in range(count):
            self.patch("top", (0, y + i * step), size, paint)

    def label(self, text, y, z, height, paint="graphite"):
        unit = height / 6
        for side, way in (("left", -1), ("right", 1)):
            for i, letter in enumerate(text):
                for stroke in LETTERS[letter].split("|"):
                    points = [(y + way * (u - 2 + (i - (len(text) - 1) / 2) * 6) * unit, z + (v - 3) * unit)
                              for u, v in rows_of(stroke)]
                    self.line(side, points, unit * 1.1, paint)
                    self.bolts(side, points, unit * .58, paint)

    # ---- finishing

    def buried_faces(self):
        """Those that lie wholly inside another piece of their limb. Without them the rest gets more texture."""
        solid, buried = self.solid, set()
        points = [Vector(p) for p in solid.points]
        skew = Vector((.31, .17, .93))
        for piece in self.pieces:
            tree = BVHTree.FromPolygons(points, [solid.faces[i] for i in piece])

            def holds(point):
                hit, normal, _, _ = tree.ray_cast(point, skew)
                return hit is not None and normal.dot(skew) > 0 and tree.find_nearest(point)[3] > .05
            for i, face in enumerate(solid.faces):
                if i not in piece and solid.parts[i] == solid.parts[piece[0]] and all(holds(points[k]) for k in face):
                    rim = [points[a].lerp(points[b], t) for a, b in zip(face, face[1:] + face[:1]) for t in (.3, .7)]
                    if all(map(holds, rim + [sum(rim, Vector()) / len(rim)])):
                        buried.add(i)
        return buried

    def finish(self):
        """Turns it into metres, around its origin."""
        def metres(point):
            return (Vector(point) - self.origin) / METRE
        old, buried = self.solid, self.buried_faces()
        kept = [i for i in range(len(old.faces)) if i not in buried]
        numbers = {corner: i for i, corner in enumerate(sorted({corner for i in kept for corner in old.faces[i]}))}
        self.solid = Layer()
        self.solid.points = [tuple(metres(old.points[corner])) for corner in numbers]
        for i in kept:
            self.solid.faces.append([numbers[corner] for corner in old.faces[i]])
            self.solid.paints.append(old.paints[i])
            self.solid.parts.append(old.parts[i])
        for i, (side, corners, paint) in enumerate(self.marks):
            _, u, v = SIDES[side]
            self.marks[i] = (side, [((a - self.origin[u]) / METRE, (b - self.origin[v]) / METRE) for a, b in corners],
                             paint)
        self.nodes = {name: (pivot / METRE, parent) for name, (pivot, parent) in self.nodes.items()}
        self.fine = .0018


def welded(bm):
    bmesh.ops.remove_doubles(bm, verts=bm.verts, dist=1e-4)
    bmesh.ops.recalc_face_normals(bm, faces=bm.faces)
    return bm


def export(gun, has_levels=False):
    """No limb hangs on another: in the game, the children of a gun's object move the limbs of their names."""
    gun.finish()
    clear_scene()
    whole = painted_mesh(gun)
    for number, (name, (pivot, _)) in enumerate(gun.nodes.items()):
        limb = bpy.data.objects.new(name, limb_of(gun, whole, number, TURNED @ pivot))
        bpy.context.collection.objects.link(limb)
        limb.location = TURNED @ pivot
        if limb.data:
            shade_hard(limb)
            for coarse in coarser_copies(limb, size_of(whole.vertices)) if has_levels else ():
                coarse.parent = limb
    write_glb(gun.name)
