"""A horned beast of 30 m that lies on its belly in the desert; one walks between its ribs. It faces +z in the game, and
sank in a little before it dried."""

import math

import numpy as np
from mathutils import Matrix, Vector

from drifts import banked, fallen_off, heaped
from fields import Field, thinned
from frost import Sculpture, ramp
from shapes import smooth_path
from skull import BONE, IVORY, add_surface, shaded

# The skull is sculpted along x. It has sunk into the sand up to its teeth, its snout first.
SKULL = (Matrix.Translation((.3, 13.3, .19)) @ Matrix.Rotation(math.radians(82), 4, "Z") @ Matrix.Rotation(math.radians(5), 4, "X")
         @ Matrix.Rotation(math.radians(4), 4, "Y") @ Matrix.Scale(1.04, 4))
HORN = [(-.1, .8, 2.7), (-.5, 1.7, 2.95), (-.55, 2.7, 3.2), (0, 3.45, 3.8), (.8, 3.7, 4.7), (1.5, 3.5, 5.5)]
JAW = [(-.75, 1.12, 1.35), (-.6, 1.2, .65), (.5, 1.16, .3), (2.2, .86, .16), (3.6, .5, .2), (4.35, .12, .34)]
# Where the neck ends, deep within it.
NAPE = Vector((-1.1, 0, 2))
GUMS = [(1.2, .95, 1.02), (2.5, .72, .92), (3.7, .5, .72), (4.6, .26, .62)]

# How high the desert lies around it, and its colours, since the bones' own holds for all of the model.
GROUND, SAND = .85, [(.5, .3, .19), (.5, .3, .19), (.55, .34, .22), (.58, .37, .25), (.5, .31, .2)]
# Where those lie, and how far their shade reaches.
HOLES = [((1.2, .5, 1.9), .85), ((-.25, .6, 2), .62), ((2.6, .3, 1.6), .32), ((4.1, .1, 1.2), .28)]


def spine(share):
    return Vector((math.sin(share * 5) * .5, 11 - share * 30, 7.2 * math.sin(min(.55 + share * 2.75, math.pi)) ** 1.2 - .1))


def head(step):
    bone = Field((-4.1, -2.1, -.3), (5.9, 2.1, 4.6), step)

    def both(work, path, *rest):
        for side in (1, -1):
            work([(x, y * side, z) for x, y, z in (smooth_path(path, 3) if len(path) > 2 else path)], *rest)

    both(bone.add, JAW, [.3, .42, .36, .27, .24, .22], .25, (.8, .6, 1.1))
    bone.add([(-.7, 0, 2.1), (.9, 0, 2.2)], [.95, 1], .3, (1, 1.1, .85))
    bone.add([(.9, 0, 1.95), (2.6, 0, 1.7), (4, 0, 1.25), (4.7, 0, 1)], [.95, .68, .5, .36], .35, (1, 1.05, .95))
    bone.add([(4.5, 0, 1.1), (5.1, 0, .75), (5.2, 0, .3)], [.4, .3, .06], .3, (1, .8, 1))
    bone.add([(3.5, 0, 1.7), (3.75, 0, 2.15), (4.15, 0, 2.6)], [.34, .24, .03], .3, (1, .7, 1))
    both(bone.add, GUMS, [.2, .24, .22, .16], .25, (1, .8, 1))
    # Brows that run on into the horns, and cheeks that stand away from the skull.
    both(bone.add, [(2.5, .62, 2.05), (1.7, 1.02, 2.45), (.6, 1.1, 2.68), (-.1, .95, 2.7)], [.16, .26, .32, .42], .25)
    both(bone.add, [(2.6, .75, 1.25), (1.6, 1.22, 1.2), (.4, 1.34, 1.3), (-.6, 1.15, 1.7)], [.2, .2, .22, .26], .2, (1, .8, 1))
    both(bone.add, [(.55, 1.1, 2.5), (.45, 1.28, 1.4)], [.2, .2], .2)
    bone.add([(-.6, 0, 2.8), (-1.3, 0, 3.2), (-1.75, 0, 3.1)], [.45, .3, .1], .4, (1, 2.6, 1))
    add_neck(bone, both)
    both(bone.cut, [(1.3, 1.6, 1.9), (1.2, .55, 1.9)], [.47, .36], .14, (1.1, 1, 1))
    both(bone.cut, [(-.25, 1.7, 2), (-.25, .7, 2)], [.42, .3], .15, (1, 1, 1.15))
    both(bone.cut, [(2.7, 1.1, 1.65), (2.6, .35, 1.6)], [.26, .14], .14, (1.5, 1, 1))
    both(bone.cut, [(4.25, .7, 1.2), (4.1, .12, 1.2)], [.17, .12], .1, (1.5, 1, 1))
    bone.cut([(.3, 0, .9), (2.4, 0, .75), (4.2, 0, .55)], [.62, .42, .2], .2, (1, 1.1, 1))
    return bone


def add_neck(bone, both):
    """It runs on from the spine, and is of a piece with the skull."""
    start = SKULL.inverted() @ spine(0)
    joints = [start, start.lerp(NAPE, .5) + Vector((0, 0, -.1)), NAPE]
    bone.add([SKULL.inverted() @ spine(.015), *joints], [.5, .5], .2)
    bone.add([(-.9, 0, 2.75), (-1.75, 0, 2.7)], [.5, .42], .3, (1, 1.3, 1))
    for joint, after in zip(joints, joints[1:]):
        bone.add([joint.lerp(after, share) for share in (.08, .3, .7, .9)], [.66, .42, .42, .62], .2, (1, 1.1, 1))
        middle = joint.lerp(after, .45)
        if joint is start:
            bone.add([middle, middle + Vector((-.3, 0, 1))], [.3, .1], .25)
        both(bone.add, [middle, middle + Vector((-.2, 1.05, .1))], [.3, .1], .25)


def add_bone(s, bm, colours):
    bm.transform(SKULL)
    add_surface(s, "Bone", bm, colours)


def add_skull(s):
    field = head(.075)
    bm = thinned(*field.surface(), 3400)
    bm.verts.index_update()
    colours = shaded(field, bm, (.1, .22, .45))
    # No light of the sky reaches the bottom of its holes.
    places = np.array([(x, abs(y), z) for x, y, z in (corner.co for corner in bm.verts)])
    for hole, wide in HOLES:
        colours *= np.clip(np.linalg.norm(places - hole, axis=1) / wide - .25, .13, 1)[:, None]
    add_bone(s, bm, colours)
    for side in (-1, 1):
        # Rings show how long a horn has grown.
        path = smooth_path([(x, y * side, z) for x, y, z in HORN], 4)
        thick = np.interp(np.linspace(0, 1, len(path)), (0, .25, .6, 1), (.5, .46, .32, .02))
        thick *= 1 - .1 * (np.arange(len(path)) % 2) * np.linspace(1, .3, len(path))
        tones = [ramp(BONE[1:], .25 + .75 * share - .22 * (number % 2) * (1 - share)) for number, share in enumerate(np.linspace(0, 1, len(path)))]
        s.tube("Bone", [SKULL @ Vector(point) for point in path], thick * 1.12, tones, 9)
        for line, up, first in ((GUMS, -1, 0), (JAW[2:], 1, 2)):
            for number, root in enumerate(smooth_path(line, 4)[first:-1]):
                root = Vector((root.x, root.y * side, root.z - up * .08))
                long = (.34 + .12 * math.sin(number * 2.3 + up)) * (.5 if (number * 3 + side) % 7 == 0 else 1)
                tip = root + Vector((-.1, 0, up * (long + .1)))
                s.tube("Bone", [SKULL @ root, SKULL @ (root.lerp(tip, .6) + Vector((.05, 0, 0))), SKULL @ tip], [.1, .075, .005], IVORY, 5)


def add_bed(s):
    """The sand that the wind has heaped up around the jaw. It runs out below the ground."""
    chin, back = (np.array((SKULL @ Vector((x, 0, 0)))[:2]) for x in (3.4, -.6))

    def away(x, y):
        share = np.clip(((x - back[0]) * (chin - back)[0] + (y - back[1]) * (chin - back)[1]) / np.sum((chin - back) ** 2), 0, 1)
        aside = np.hypot(x - back[0] - (chin - back)[0] * share, y - back[1] - (chin - back)[1] * share)
        return np.maximum(aside - 1.75 + 1.1 * share - .25 * np.sin(x * 1.7 + y * 1.1), 0), share

    def height(x, y):
        far, share = away(x, y)
        return np.maximum(1.04 - .26 * share + .06 * np.sin(x * 2.3 - y * 1.3) - fallen_off(far), -.2)

    points, faces = heaped(height, np.minimum(chin, back) - 4.05, np.maximum(chin, back) + 4.05, .42, -.2)
    s.add("Sand", points, faces, [ramp(SAND[::-1], min(far / 2.5, 1)) for far in away(points[:, 0], points[:, 1])[0]])


def add_spine(s, sides):
    def vertebra(joint, after, size):
        along = after - joint
        s.tube("Bone", [joint + along * share for share in (-.02, .01, .07, .22, .45, .7, .88, .94, .97)],
               np.array([.3, .84, 1, .78, .67, .76, .95, .83, .3]) * size, BONE[1:], sides)
        for side in (-1, 1):
            s.tube("Bone", [joint + along * .3, joint + along * .5 + Vector((side * size * 2, 0, size * .3))], [size * .45, size * .1], BONE[1:], 6)

    shares = np.arange(0, .95, .04)
    # What is left of the discs holds them together.
    s.tube("Bone", [spine(share) for share in shares], .5 * (1.1 - shares), BONE[1:3], sides)
    for share in shares:
        joint, size = spine(share), .75 * (1.1 - share)
        vertebra(joint, spine(share + .04), size)
        top = joint + Vector((0, -size * 1.1, size * 2.5))
        s.tube("Bone", [joint, joint.lerp(top, .55) + Vector((0, .12, 0)), top], [size * .5, size * .38, size * .12], BONE[1:], 7, .5)


def rib_path(share, side, whole, count):
    """It leaves the spine to its side, and bends down to the ground."""
    point, path = spine(share), [spine(share)]
    step, heading = point.z * 1.55 * whole / count, math.radians(side * 97)
    for lean in np.radians(np.linspace(85, 85 + 125 * whole, count)):
        point = point + Vector((math.sin(lean) * math.sin(heading), math.sin(lean) * math.cos(heading), math.cos(lean))) * step
        path.append(point)
    return path


def add_ribs(s, sides, count, is_banked=False):
    for number, share in enumerate(np.arange(.1, .62, .08)):
        for side in (-1, 1):
            is_broken = (number, side) in ((1, 1), (4, -1), (6, 1))
            path = rib_path(share, side, .55 if is_broken else 1, count)
            ends = (.2, .03) if is_broken else (.2, .12)
            s.tube("Bone", path, [.2, .27, .29, .28, .25, *ends], BONE[::-1][:4] if sides > 4 else [BONE[2]], sides, 1.5)
            if is_banked and not is_broken:
                foot = min(path, key=lambda point: abs(point.z - GROUND))
                s.skin("Sand", banked(foot.x, foot.y, GROUND, .85, number * side), SAND)


fine, solid = Sculpture("fossil", 62), Sculpture("fossil_solid")
add_skull(fine)
add_bed(fine)
add_spine(fine, 10)
add_ribs(fine, 8, 10, is_banked=True)
add_bone(solid, thinned(*head(.2).surface(), 260), BONE[2])
for side in (-1, 1):
    solid.tube("Bone", [SKULL @ Vector((x, y * side, z)) for x, y, z in HORN[::2] + HORN[-1:]], [.5, .4, .2, .05], [BONE[2]], 4)
solid.tube("Bone", [spine(share) for share in (0, .12, .25, .4, .6, .8, .95)], [.7, .8, .8, .75, .6, .5, .3, .1], [BONE[2]], 5)
add_ribs(solid, 4, 5)
fine.write()
solid.write()
