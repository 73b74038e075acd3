"""The hands of avatars. Each bone of a finger is a rigid capsule whose round ends lie on the joints, so that a
finger keeps its thickness however far it bends."""

from collections import namedtuple

import bmesh
import bpy
from mathutils import Matrix, Vector
from mathutils.bvhtree import BVHTree

from anatomy import FINGER_SIZES, KNUCKLES, THUMB_ROOT, THUMB_WAY, digits
from figure import Form, along, by_height, placed

# The paints of a hand; `claws` is none for blunt fingertips.
Glove = namedtuple("Glove", "skin plates knuckles badge tips claws", defaults=("glove", "plate", "plate dark", "accent",
                                                                              "rubber", None))
BACK_OF_HAND = placed(turn=(0, 0, -90))
PALM = Form("1,2.3,1.9,1.9 -1.5,3,2,2 -4.5,4,2,1.9,.1 -8,4.4,1.6,1.4,.3 -9.9,4,.7,.9,.3", 2.7)
THUMB_NAIL = Vector((-.1, .77, .64))


def radii_of(name):
    if name == "Thumb":
        return 1.85, 1.38, 1.2, 1.02
    return [radius * FINGER_SIZES[name] ** .6 for radius in (1.14, 1.05, .96, .86)]


def bones_of(m, build, side):
    """Stands on each bone of each digit in turn, and tells its name, number, length and the radii of its ends."""
    for name, joints in digits().items():
        radii = radii_of(name)
        for i, (a, b) in enumerate(zip(joints, joints[1:])):
            m.on(build.frame("Hand", side) @ along(a, b, THUMB_NAIL if name == "Thumb" else (1, 0, 0)),
                 f"{name}{i + 1}{side}", 1.5 if m.is_close else .7)
            yield name, i, (b - a).length - (radii[3] * .8 if i == 2 else 0), radii[i], radii[i + 1]


def coarse_hand(m, build, side, glove):
    bulk = max(1, build.arms)
    build.on(m, "Hand", side, BACK_OF_HAND @ placed(size=(bulk ** .5 * 1.06, bulk * 1.1, 1)))
    m.loft(PALM, glove.skin, 8, (1, -4.5, -8, -9.9))
    m.ball((0, 0, .5), 2.9, glove.skin, 6)
    m.armour(PALM, "-9,-66,66 -2,-52,52", glove.plates, 0, .6, .2, across=2)
    for name, i, length, first, last in bones_of(m, build, side):
        first, last = first * 1.25 * bulk, last * 1.25 * bulk
        m.lathe([(first, first * .45), (last, -length - last * .45)], paint=glove.plates if i == 1 else glove.skin,
                axis="z", sides=5)


def melted_palm(triangles):
    """The palm with its heel, the ball of the thumb and the web beside it, as one skin."""
    bm = bmesh.new()

    def capsule(a, b, first, last):
        for i in range(13):
            bmesh.ops.create_icosphere(bm, subdivisions=2, radius=first + (last - first) * i / 12,
                                       matrix=Matrix.Translation(Vector(a).lerp(Vector(b), i / 12)))
    thumb = digits()["Thumb"][1]
    for knuckle in map(Vector, KNUCKLES.values()):
        middle = Vector((.45, knuckle.y * .86, -4.8))
        capsule(knuckle, middle, 1.25, 1.5)
        capsule(middle, (0, knuckle.y * .36, -.8), 1.5, 1.9)
    for a, b, first, last in ((THUMB_ROOT, thumb, 1.9, 1.38), (thumb, (0, 2.9, -7), 1, 1),
                              ((-1.2, -1.7, -2.8), (-.6, -2.9, -7), 1.95, 1.3), ((-.5, .3, -2), (-.2, .3, -7), 1.7, 1.1),
                              ((-.1, 3, -8.8), (-.3, -2.9, -8.2), 1.1, 1.1), ((0, 0, .6), (0, 0, 0), 2.6, 2.6)):
        capsule(a, b, first, last)
    thing = bpy.data.objects.new("palm", bpy.data.meshes.new("palm"))
    bpy.context.collection.objects.link(thing)
    bm.to_mesh(thing.data)
    thing.modifiers.new("Melt", "REMESH").voxel_size = .2
    thing.modifiers.new("Smooth", "SMOOTH").iterations = 14
    faces = len(thing.evaluated_get(bpy.context.evaluated_depsgraph_get()).data.polygons)
    thing.modifiers.new("Fewer", "DECIMATE").ratio = triangles / (2 * faces)
    bm.clear()
    bm.from_object(thing, bpy.context.evaluated_depsgraph_get())
    return bm


class Melted(Form):
    """A form that lies on the palm as it came out, so that pads can be cut from it."""

    def __init__(self, palm):
        super().__init__("0,3,2,2 -9,4,2,2")
        self.tree = BVHTree.FromBMesh(palm)

    def surface(self, angle, z):
        way = BACK_OF_HAND @ super().surface(angle, z).xy.normalized().to_3d()
        return BACK_OF_HAND.inverted() @ self.tree.ray_cast(Vector((0, 0, z)), way)[0]


def palm_weights(point):
    """The ball of the thumb goes with the thumb, and pulls the web after it."""
    share = min(4.3, max(0, (point - THUMB_ROOT).dot(THUMB_WAY)))
    away = (point - THUMB_ROOT - THUMB_WAY * share).length
    thumb = min(1, max(0, (3.1 - away) / 1.3)) * min(1, share / 1.8)
    return {"Hand.R": 1 - thumb, "Thumb1.R": thumb}


def back_plates(m, glove):
    m.mirrored()
    m.armour(PALM, "-8,22,68,0,.2 -5,20,70 -2.6,17,58 -1.8,17,40", glove.plates, 0, .42,
             marks="bolts:50,14 50,70|line:4,36 50,30 96,36", across=3)
    m.mirrored(False)
    m.armour(PALM, "-8.3,-19,19 -5,-17,17 -2.4,-14,14 -1.6,-8,8", glove.badge, .05, .5, .08, "bolts:50,84", 2)
    m.film(PALM, "-7.2,-3.5,3.5 -5,-3.5,3.5", lift=.67, across=2)


def palm_pads(m, glove, palm):
    ribbed = "|".join(f"seam:12,{v} 88,{v}" for v in (20, 40, 60, 80))
    m.armour(palm, "-6.8,104,124 -5,100,146 -3,102,158 -1.7,112,150", glove.knuckles, 0, .22, marks=ribbed, across=6)
    m.armour(palm, "-8.6,112,248 -7.5,110,250", glove.tips, 0, .2, across=10)


def finger_bone(m, glove, name, i, length, first, last):
    def round_end(z, radius, way):
        return [(z + way * radius * out, *(radius * wide,) * 3) for out, wide in ((.95, .32), (.6, .8), (0, 1))]
    is_thumb = name == "Thumb"
    form = Form([(-length - last, *(last * .8,) * 3), (-length, last, last, last), (0, first, first, first)], 2.2)
    if is_thumb and i == 0:
        m.armour(form, [(-length + .2, -40, 40, -.2), (-length * .7, -60, 60), (-length * .4, -54, 54), (-.2, -26, 26)],
                 glove.badge, .05, .32, .06, "bolts:24,30 76,30|white:50,36 50,74", 6)
        return
    capsule = round_end(0, first, 1) + round_end(-length, last, -1)
    m.loft(Form(capsule, 2.2), glove.tips if i == 2 else glove.skin, 10,
           marks="seam:30,46 70,46|seam:30,54 70,54" if i < 2 else "")
    start, end = -1.15 if i == 0 else -.2, -length + (.15 if i < 2 else -.45)
    # The index shows its flank to the eyes.
    flank = 46 if name == "Index" else 0
    m.armour(form, [(end, -44 - flank, 44, -.16), (end + .5, -74 - flank, 74), (start - .45, -76 - flank, 76),
                    (start, -54 - flank, 54, .14)], glove.plates, -.02, .22, .05, "bolts:50,76" if i < 2 else "", 6)
    if i == 0:
        m.armour(Form("-1.4,1.1,1.1,1 0,1.2,1.4,1 1.3,1,1.1,1", 2.5), "-1,-44,44 -.1,-56,56 .9,-40,40", glove.knuckles,
                 0, .3, across=2)
    if i == 2 and glove.claws:
        m.horn([(0, .8, -length * .4), (0, .75, -length - .6), (0, 0, -length - 1.9)], (.55, .42, 0), glove.claws, 5)


def fine_hand(m, build, glove):
    """The right one, with the ribbed cuff that hides how the wrist turns."""
    m.on(build.frame("Hand", ".R"), palm_weights, 1.1)
    palm = melted_palm(900)
    surface = Melted(palm)
    m.put(palm, glove.skin)
    build.on(m, "Hand", ".R", BACK_OF_HAND)
    back_plates(m, glove)
    palm_pads(m, glove, surface)
    for bone in bones_of(m, build, ".R"):
        finger_bone(m, glove, *bone)
    m.on(build.frame("Hand", ".R"), by_height((-1, "Hand.R"), (3, "LowerArm.R")))
    ribs = [(radius + z * .06, z + up) for z in (-.3, .7, 1.7) for radius, up in ((2.55, 0), (2.9, .22), (2.9, .72))]
    m.lathe(ribs + [(2.6, 3.4)], paint="rubber", axis="z", sides=16)
