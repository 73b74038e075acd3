"""The hands of players: soft gloves under plates. Their origin is the palm, or that of the gun in it."""

import math

import bmesh
import bpy
from mathutils import Matrix, Vector
from mathutils.bvhtree import BVHTree

from gunsmith import Gun, around, export, rows_of
from paints import BODY, PAINTS, Paint
from shapes import rings_to_mesh

PAINTS["glove"] = Paint((0.075, 0.078, 0.085), 0.72, 0.0, 0.0, BODY)
FINGERS = (10.2, 10.6, 10.1, 9.2)
TAPER = (1.14, 1, .92, .82)
UP = Vector((0, 0, 1))


def points_of(text, place=Matrix()):
    return [place @ Vector(row) for row in rows_of(text)]


class Flesh:
    """Tapered capsules that melt into one skin."""

    def __init__(self):
        self.bm = bmesh.new()

    def capsule(self, a, b, first, last):
        steps = max(2, int((b - a).length / 3))
        for i in range(steps + 1):
            bmesh.ops.create_icosphere(self.bm, subdivisions=2, radius=first + (last - first) * i / steps,
                                       matrix=Matrix.Translation(a.lerp(b, i / steps)))

    def melted(self, triangles):
        thing = bpy.data.objects.new("flesh", bpy.data.meshes.new("flesh"))
        bpy.context.collection.objects.link(thing)
        self.bm.to_mesh(thing.data)
        thing.modifiers.new("Melt", "REMESH").voxel_size = 1.4
        smooth = thing.modifiers.new("Smooth", "SMOOTH")
        smooth.iterations, smooth.factor = 12, .9

        def result():
            bm = bmesh.new()
            bm.from_object(thing, bpy.context.evaluated_depsgraph_get())
            return bm
        fine = result()
        self.skin = BVHTree.FromBMesh(fine)
        thing.modifiers.new("Fewer", "DECIMATE").ratio = triangles / (2 * len(fine.faces))
        coarse = result()
        bpy.data.objects.remove(thing)
        return coarse

    def reach(self, inside, way):
        return self.skin.ray_cast(inside, way)[3]


def armour(m, a, b, out, rows, radius, paint="shell", thick=2.2, across=4):
    """A plate around the line from a to b. Rows are "share of the line,from,to" in degrees beside `out`;
    `radius(place, way, share)` tells how far from the line it lies."""
    along = (b - a).normalized()
    out = (Vector(out) - along * along.dot(out)).normalized()
    side, rows = along.cross(out), rows_of(rows)
    bm = bmesh.new()

    def corner(row, share, lift):
        place, angle = a.lerp(b, row[0]), math.radians(row[1] + (row[2] - row[1]) * share)
        way = out * math.cos(angle) + side * math.sin(angle)
        return bm.verts.new(place + way * (radius(place, way, row[0]) + lift))
    shares = [.04 + .92 * i / across for i in range(across + 1)]
    edge = 1 / (b - a).length
    inner = [(row[0] + edge * ((j == 0) - (j == len(rows) - 1)), *row[1:]) for j, row in enumerate(rows)]
    top = [[corner(row, share, thick) for share in shares] for row in inner]
    for near, far in zip(top, top[1:]):
        for i in range(across):
            bm.faces.new((near[i], near[i + 1], far[i + 1], far[i]))
    last = len(rows) - 1
    rim = ([(0, i) for i in range(across)] + [(j, across) for j in range(last)]
           + [(last, i) for i in range(across, 0, -1)] + [(j, 0) for j in range(last, 0, -1)])
    skirt = [corner(rows[j], i / across, -1.2) for j, i in rim]
    for k, (j, i) in enumerate(rim):
        bm.faces.new((top[j][i], top[rim[k - 1][0]][rim[k - 1][1]], skirt[k - 1], skirt[k]))
    m.put(bm, paint, is_closed=False)


def hand(m, flesh, fingers, thumb, wrist, arm, outward, triangles):
    """A right hand. `flesh` has the palm already; fingers and thumb are four joints each, from the root."""
    for i, (joints, radius) in enumerate(zip(fingers, FINGERS)):
        for j in range(3):
            flesh.capsule(joints[j], joints[j + 1], radius * TAPER[j], radius * TAPER[j + 1])
        root = wrist + Vector((2, 6, 12 - i * 8))
        middle = joints[0].lerp(root, .5) + Vector((6, 0, 0))
        flesh.capsule(joints[0], middle, radius * 1.15, 13)
        flesh.capsule(middle, root, 13, 15)
    for j, (first, last) in enumerate(((18, 14), (14, 11.6), (11.6, 9.6))):
        flesh.capsule(thumb[j], thumb[j + 1], first, last)
    for z in (-6, 6):
        flesh.capsule(wrist + UP * z, wrist + arm * 24 + UP * z, 19, 20)
    m.put(flesh.melted(triangles), "glove")

    def on_skin(place, way, _):
        return flesh.reach(place, way)
    for joints, radius in zip(fingers, FINGERS):
        ahead = (joints[1] - joints[0]).normalized() + (joints[0] - wrist).normalized()
        armour(m, joints[0] - ahead * 3, joints[0] + ahead * 4.5, (1, 0, 0), "0,-30,30 .5,-44,44 1,-32,32", on_skin,
               "grey", 3.2, 3)
        for j, (a, b) in enumerate(zip(joints, joints[1:])):
            def on_bone(place, way, share):
                return radius * (TAPER[j] + (TAPER[j + 1] - TAPER[j]) * share) - .3
            rows = ".24,-40,40 .36,-60,60 .84,-58,58 .96,-36,36" if j == 0 else ".1,-44,44 .26,-60,60 .92,-48,48"
            armour(m, a, b, (b - a).cross(UP), rows, on_bone, thick=1.9)
    armour(m, thumb[0], thumb[1], outward, ".12,-22,22 .3,-44,44 .55,-52,52 .8,-52,52 .98,-36,36", on_skin,
           "accent", 2.6, 6)
    armour(m, thumb[1], thumb[2], outward, ".14,-44,44 .3,-60,60 .8,-58,58 .94,-38,38", on_skin)
    armour(m, thumb[2], thumb[3], outward, ".12,-44,44 .3,-58,58 .96,-46,46", on_skin)
    for low, high, paint in ((0, 1, "shell"), (1, 2, "accent"), (2, 3, "shell")):
        knuckle = fingers[low][0].lerp(fingers[high][0], .5 + (low - 1) * .25)
        root = wrist + Vector((4, 0, 13 - low * 13))
        armour(m, root, knuckle, (1, 0, .25 - low * .25), ".14,-9,9 .3,-18,18 .55,-29,29 .76,-42,42 .9,-36,36", on_skin,
               paint, 2.8)


def forearm(m, wrist, arm, length):
    """An oval sleeve, with a bracer that faces the wearer's eyes."""
    end, side = wrist + arm * 100, arm.cross(UP).normalized()
    up = side.cross(arm)

    def girth(along):
        return 24 + 19 * math.sin(min(along, 190) / 190 * math.pi / 2)

    def band(profile, paint):
        m.put(rings_to_mesh([[wrist + arm * along + (side * s + up * c * 1.06) * (girth(along) + lift)
                              for _, s, c in around(16)] for along, lift in rows_of(profile)]), paint)

    def lying(lift):
        return lambda place, way, share: (girth(share * 100) + lift) * (1 + .06 * way.dot(up) ** 2)
    band("4,-4 7,1.5 12,1.5 14,-1 16,1.5 21,1.5 23,-1", "rubber")
    band("22,-2 24,3 46,3 48,-2", "graphite")
    for middle in range(0, 360, 90):
        armour(m, wrist, end, up, [(.25, middle - 33, middle + 33), (.45, middle - 39, middle + 39)], lying(3))
        armour(m, wrist, end, up, [(.31, middle - 15, middle + 15), (.36, middle - 15, middle + 15)], lying(5),
               "glow", 1, 2)
    band([(46, -1), (length * .6, 0), (length - 4, 0), (length, -6)], "glove")
    band([(length - 1, -11), (length + .6, -11)], "glow")
    band([(length - 1, -13.5), (length + 2.5, -14), (length + 3, -17)], "graphite")
    last = length / 100 - .08
    shares = [.52 + (last - .52) * i / 4 for i in range(5)]
    for middle, paint in ((0, "shell"), (180, "shell dim")):
        armour(m, wrist, end, up, [(share, middle - wide, middle + wide)
                                   for share, wide in zip(shares, (62, 82, 82, 82, 70))], lying(1), paint, 3.6, 8)
    armour(m, wrist, end, up, [(share, -wide, wide) for share, wide in zip(shares[2:], (34, 60, 52))], lying(4.4),
           "accent", 2.2, 6)
    if length > 150:
        for middle in (-50, 50):
            armour(m, wrist, end, up, [(.62, middle - 5, middle + 5), (.9, middle - 5, middle + 5),
                                       (1.14, middle - 4, middle + 4)], lying(4), "graphite", 1.4, 1)


def glove_grip():
    """The right hand closed around any gun's grip, with a finger on the trigger."""
    m, flesh = Gun("glove_grip"), Flesh()
    grip = Matrix.Translation((0, -9, -52)) @ Matrix.Rotation(math.radians(-14), 4, "X")
    fingers = [points_of(text, grip) for text in (
        "33,10,36 27,50,44 4,60,47 -18,55,46", "34,14,12 4,35,9 -23,22,5 -28,-4,3",
        "33,12,-10 4,34,-13 -22,22,-17 -28,-2,-19", "30,6,-29 8,31,-34 -16,28,-38 -25,9,-40")]
    thumb = points_of("8,-64,4 -20,-44,27 -31,-16,32 -35,8,27", grip)
    wrist, web, knuckle, heel, edge, pad = points_of("22,-84,-12 6,-42,34 28,-20,35 8,-47,-28 26,-20,-32 4,-44,6", grip)
    for a, b, first, last in ((thumb[1], web, 12, 12), (web, knuckle, 12, 12), (web, wrist + UP * 8, 13, 16),
                              (heel, wrist, 16, 17), (heel, pad, 16, 17), (heel, edge, 15, 12)):
        flesh.capsule(a, b, first, last)
    arm = (Vector((85, -285, -115)) - wrist).normalized()
    hand(m, flesh, fingers, thumb, wrist, arm, (-1, -.5, .7), 2400)
    forearm(m, wrist, arm, 230)
    return m


def open_hand(m, bend, sleeve):
    """Thumb up, palm inwards."""
    flesh, fingers = Flesh(), []
    for i, (z, long) in enumerate(((31, 1.0), (9, 1.06), (-13, 1.0), (-33, .82))):
        joints = [Vector((14, 30, z))]
        for length, curl in ((38, 14 + i * 7), (25, 42 + i * 10), (18, 68 + i * 10)):
            way = Vector((-math.sin(math.radians(curl * bend)), math.cos(math.radians(curl * bend)), z / 500))
            joints.append(joints[-1] + way * length * long)
        fingers.append(joints)
    thumb, wrist = points_of("0,-38,14 -14,-10,46 -24,18,58 -32,40,56"), Vector((8, -56, -4))
    for pad, first, last in (("-12,-10,42 10,14,30", 11, 11), ("2,-36,-16 7,18,-29", 16, 13),
                             ("7,32,29 7,34,-8", 12, 13), ("7,34,-8 7,27,-30", 13, 11.5),
                             ("3,-34,0 7,24,-4", 15, 14), ("3,-30,12 7,24,17", 15, 14)):
        flesh.capsule(*points_of(pad), first, last)
    hand(m, flesh, fingers, thumb, wrist, Vector((0, -1, 0)), (.1, -.3, 1), 1500)
    forearm(m, wrist, Vector((0, -1, 0)), sleeve)


def glove(side):
    """At ease, as when it holds a controller, with a short cuff."""
    m = Gun("glove_" + side).part("Base", flip=side == "left")
    open_hand(m, 1, 104)
    return m


def glove_open():
    """The left hand, palm up, with the projector of the command menu in its palm."""
    m = Gun("glove_open").part("Base", flip=True)
    open_hand(m, .45, 230)
    m.tube(21, 12, (-6, 2, -2), "graphite", "x", 16, 2)
    m.ring(16, 9, 3, (-12, 2, -2), "glow", "x")
    m.solid.points = [(-z, y, x + 8) for x, y, z in m.solid.points]
    return m


def intercom():
    """The projector that straddles a cuff, whose middle is the origin."""
    m = Gun("intercom", 256)
    m.hull("-36,40,30,42 -28,50,24,46 26,50,20,46 35,40,24,43", "graphite", 5, 8)
    m.hull("-22,53,29,44 20,53,27,44", "shell", 4, 2)
    m.block((34, 46, 2), (0, -1, 45.6), "glass", .6)
    m.mirrored()
    m.block((1.6, 40, 1), (14, -1, 46.5), "glow")
    m.slots(-12, 35, 4, 7, (2.4, 6))
    return m


export(glove_grip(), has_levels=True)
export(glove("left"), has_levels=True)
export(glove("right"), has_levels=True)
export(glove_open())
export(intercom())
