"""The bones of something that swam here before the lake froze. They lie along x, and both flanks are alike."""

import math

import numpy as np
from mathutils import Vector

from frost import ICE, SNOW, Sculpture, placed, ramp
from shapes import smooth_path

BONE = [(.24, .23, .23), (.46, .41, .34), (.6, .55, .46), (.5, .45, .38), (.62, .57, .48)]
SPINE = [(-40, 0, -1), (-32, 0, 5), (-21, 0, 13), (-8, 0, 18), (6, 0, 18.5), (17, 0, 14.5), (24, 0, 8.5)]


def frozen_in(s, x, y, wide=1):
    """Where a bone stands in the lake, its ice has broken up, and snow has gathered. The lake is at height 0."""
    turns = [(number * math.tau / 15, s.any(.72, 1.3)) for number in range(15)]
    s.skin("Snow", [[(x + math.cos(turn) * out * wide * bent, y + math.sin(turn) * out * wide * bent, up * wide * bent) for turn, bent in turns]
                    for out, up in ((1.6, -.16), (1.15, .06), (.8, .22), (.45, .38), (.1, .42))], [SNOW] * 5)
    for number in range(7):
        turn, size = number * math.tau / 7 + s.any(-.4, .4), s.any(.6, 1.5) * wide
        place = placed((x + math.cos(turn) * 1.05 * wide, y + math.sin(turn) * 1.05 * wide, -.35), (0, s.any(12, 40), math.degrees(turn)))
        s.facets("Ice", s.block((size * .3, size * .5, size), place, .25, 3), lambda point: ramp(ICE[1:], point.z / 1.1), .015)


def bone(s, path, radii, colours, sides, flat=1):
    """A tube with round ends."""
    path = list(map(Vector, path))
    radii = list(np.interp(np.linspace(0, 1, len(path)), np.linspace(0, 1, len(radii)), radii))
    for end in (0, -1):
        way, radius = (path[end] - path[1 if end == 0 else -2]).normalized(), radii[end]
        tips = [(path[end] + way * radius * .38, radius * .8), (path[end] + way * radius * .62, radius * .36)]
        for point, narrow in tips:
            path.insert(0 if end == 0 else len(path), point)
            radii.insert(0 if end == 0 else len(radii), narrow)
    s.tube("Bone", path, radii, colours, sides, flat)


def plain(s, *shape):
    s.tube("Bone", *shape)


def ribs(s, spine, sides, steps):
    for joint in spine[11:27:2]:
        wide = 9 + 7.5 * math.cos((joint.x + 1) / 15)
        for side in (-1, 1):
            path = smooth_path([(joint.x - 3, side * wide * .93, -2), (joint.x - 2.3, side * wide, joint.z * .36),
                                (joint.x - 1, side * wide * .7, joint.z * .83), (joint.x, side * wide * .25, joint.z * 1.02), joint], steps)
            s.tube("Bone", path, [.3, .52, .66, .6, .45], BONE, sides, 1.35)
            if steps > 1:
                frozen_in(s, joint.x - 2.75, side * wide * .95)
                s.icicles(path[-7], path[-3], 6, 2)


def vertebrae(s, spine):
    for number, (joint, after) in enumerate(zip(spine, spine[1:])):
        size = .55 + .75 * math.sin(math.pi * (number + 2) / (len(spine) + 8))
        s.tube("Bone", [joint.lerp(after, share) for share in (0, .06, .45, .84, .9)], np.array([.1, 1, .72, 1, .9]) * size, BONE[1:], 9)
        s.tube("Bone", [joint.lerp(after, .5) + Vector((-.5 * up * up, 0, up * 1.6)) * size for up in (0, 1, 2)], [size * .5, size * .3, .06], BONE[1:], 4, 1.6)
        for side in (-1, 1) if number < 11 else ():
            s.tube("Bone", [joint, joint + Vector((-.8, side * size * 3, .3))], [size * .45, .06], BONE[1:], 4)


def skull(s, is_fine):
    """A long snout on a narrow brain case; brows and cheeks leave the eyes open."""
    sides, steps, shape = (13, 4, bone) if is_fine else (4, 1, plain)
    shape(s, smooth_path([(22, 0, 7.6), (25, 0, 7.4), (29, 0, 6.8), (33, 0, 6), (38, 0, 5.9), (42, 0, 5.5)], steps),
           [1, 2.3, 1.5, 1.9, 1.7, 1.3, 1.1, .3], BONE[1:], sides, 1.1)
    for side in (-1, 1):
        for path, radii in [([(24, 1, 8.6), (26, 3.4, 9), (29, 3.3, 8.2), (32, 1.2, 6.8)], [.9, .7, .6, .9]),
                            ([(24, 1.5, 7.5), (23.5, 3.6, 5), (23.5, 3.4, 2.6)], [1.2, .8, 1]),
                            ([(23.5, 3.5, 4), (27, 3.9, 4.4), (31, 3.1, 4.8), (36, 1.9, 5.2), (41, .6, 5.3)], [.7, .5, .9, .8, .5]),
                            ([(28.5, 3.3, 8.3), (30, 3.5, 6.4), (30, 3.3, 4.7)], [.5, .4, .7]),
                            ([(26.5, 3, 9), (23, 4.6, 10.6), (18.5, 5, 13)], [.8, .55, .04])]:
            shape(s, smooth_path([(x, y * side, z) for x, y, z in path], steps), radii, BONE[1:], sides - is_fine * 3)
        jaw = smooth_path([(23.5, side * 3.4, 3), (27, side * 4, .2), (34, side * 3, -.4), (41, side * .6, -.2)], 4 if is_fine else 1)
        shape(s, jaw, [1.2, 1, .6], BONE[1:], 10 if is_fine else 4)
        for tooth in range(7) if is_fine else ():
            x, y, long = 31 + tooth * 1.4, side * (3.1 - tooth * .33), 2.4 if tooth == 5 else s.any(.9, 1.5)
            s.tube("Bone", [(x, y, 4.5 + tooth * .16), (x - .2, y, 4.1 + tooth * .16 - long)], [.36, .03], BONE[2:], 5)
            s.tube("Bone", [(x + .6, y, 0), (x + .4, y, .6 + long)], [.36, .03], BONE[2:], 5)


backbone = smooth_path(SPINE, 5)
fine, solid = Sculpture("leviathan", 64), Sculpture("leviathan_solid")
ribs(fine, backbone, 9, 4)
vertebrae(fine, backbone)
skull(fine, True)
frozen_in(fine, -38.2, 0, 1.2)
fine.write()
ribs(solid, backbone, 4, 1)
solid.tube("Bone", SPINE, [.7, 1.2, 1.1], BONE, 4)
skull(solid, False)
solid.write()

# Alone, with its origin below the eyes.
for name, is_fine in (("leviathan_skull", True), ("leviathan_skull_solid", False)):
    alone = Sculpture(name, 64)
    skull(alone, is_fine)
    for points, _, _ in alone.paints.values():
        points[:] = [(x - 32, y, z) for x, y, z in points]
    alone.write()
