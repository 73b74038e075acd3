"""The bones of something that swam here before the lake froze. They lie along x, and both flanks are alike."""

import math

import numpy as np
from mathutils import Vector

from crystals import LIT, crystal
from drifts import banked
from frost import Sculpture, placed, ramp
from shapes import smooth_path
from skull import BONE, add_skull, add_solid_skull

SPINE = [(-40, 0, -1), (-32, 0, 5), (-21, 0, 13), (-8, 0, 18), (6, 0, 18.5), (17, 0, 14.5), (24, 0, 8.5)]


def frozen_in(s, x, y, wide=1):
    """Where a bone stands in the lake, its ice has broken up, and snow has gathered. The lake is at height 0."""
    lobes = [(count, s.any(.03, .09), s.any(0, math.tau)) for count in (2, 3)]
    turns = [(turn, 1 + sum(far * math.sin(count * turn + start) for count, far, start in lobes))
             for turn in np.linspace(0, math.tau, 40, endpoint=False)]
    s.skin("Snow", [[(x + math.cos(turn) * out * wide * bent, y + math.sin(turn) * out * wide * bent, up * wide * bent) for turn, bent in turns]
                    for out, up in ((2.2, -.12), (1.6, .02), (1.1, .16), (.6, .35), (.1, .42))], [(1, 1, 1)] * 5)
    for number in range(7):
        turn, size = number * math.tau / 7 + s.any(-.4, .4), s.any(.6, 1.5) * wide
        place = placed((x + math.cos(turn) * 1.05 * wide, y + math.sin(turn) * 1.05 * wide, -.75), (0, s.any(10, 32), math.degrees(turn)))
        s.facets("Ice", crystal(s, (size * .46, size * .4, size * 1.25 + .45), place), lambda point: ramp(LIT, .15 + point.z / 1.3), .01, .2)


# How high the desert lies around the dry one, and its colours, since the bones' own holds for all of
# the model.
GROUND, SAND = .9, [(.4, .215, .13), (.4, .215, .13), (.46, .26, .16), (.5, .3, .19), (.42, .25, .16)]


def ribs(s, spine, sides, steps, is_frozen=False, is_banked=False):
    for joint in spine[11:27:2]:
        wide = 9 + 7.5 * math.cos((joint.x + 1) / 15)
        for side in (-1, 1):
            path = smooth_path([(joint.x - 3, side * wide * .93, -2), (joint.x - 2.3, side * wide, joint.z * .36),
                                (joint.x - 1, side * wide * .7, joint.z * .83), (joint.x, side * wide * .25, joint.z * 1.02), joint], steps)
            s.tube("Bone", path, [.3, .52, .66, .6, .45], BONE, sides, 1.35)
            if is_frozen:
                frozen_in(s, joint.x - 2.75, side * wide * .95)
                s.icicles(path[-7], path[-3], 6, 2)
            if is_banked:
                s.skin("Sand", banked(joint.x - 2.6, side * wide * .96, GROUND, 1.1, joint.x + side), SAND)


def vertebrae(s, spine):
    for number, (joint, after) in enumerate(zip(spine, spine[1:])):
        size = .55 + .75 * math.sin(math.pi * (number + 2) / (len(spine) + 8))
        s.tube("Bone", [joint.lerp(after, share) for share in (0, .06, .45, .84, .9)], np.array([.1, 1, .72, 1, .9]) * size, BONE[1:], 9)
        s.tube("Bone", [joint.lerp(after, .5) + Vector((-.5 * up * up, 0, up * 1.6)) * size for up in (0, 1, 2)], [size * .5, size * .3, .06], BONE[1:], 4, 1.6)
        for side in (-1, 1) if number < 11 else ():
            s.tube("Bone", [joint, joint + Vector((-.8, side * size * 3, .3))], [size * .45, .06], BONE[1:], 4)


backbone = smooth_path(SPINE, 5)
fine, solid = Sculpture("leviathan", 64), Sculpture("leviathan_solid")
ribs(fine, backbone, 13, 4, True)
vertebrae(fine, backbone)
frozen_in(fine, -38.2, 0, 1.2)
ribs(solid, backbone, 4, 1)
solid.tube("Bone", SPINE, [.7, 1.2, 1.1], BONE, 4)

# The skull, once at the end of the spine and once alone, with its origin below the eyes.
for name, is_fine in (("leviathan_skull", True), ("leviathan_skull_solid", False)):
    whole, alone = (fine if is_fine else solid), Sculpture(name, 48)
    add_skull(alone, 7000) if is_fine else add_solid_skull(alone)
    for paint, (points, faces, colours) in alone.paints.items():
        whole.add(paint, [(x + 32, y, z) for x, y, z in points], faces, colours)
    alone.write()
    whole.write()

# Where there is no ice, and one sees it from afar.
dry, skull = Sculpture("leviathan_dry", 64), Sculpture("skull", 48)
ribs(dry, backbone, 6, 3, is_banked=True)
vertebrae(dry, backbone)
add_skull(skull, 2000, is_snowed=False)
points, faces, colours = skull.paints["Bone"]
dry.add("Bone", [(x + 32, y, z) for x, y, z in points], faces, colours)
dry.write()
