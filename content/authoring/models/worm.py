"""The alien that comes from below."""

import math

import numpy as np

from chitin import BOTTLE, Body, INK, MOSS, WHITE, blend, grow
from chitin_skin import EYE_LIME, GLOW_LIME, SKIN
from curves import curve, frames, unit
from puppet import Puppet, keyed, rig


def worm():
    """Breaks out of the ground and hangs over its prey; the mouth opens like a flower."""
    body = Body("worm")
    shell = (INK, BOTTLE, MOSS)
    spine = [(0, 1.15, -.6), (0, 1.05, .9), (0, .80, 2.3), (0, .10, 3.45), (0, -1.0, 3.80), (0, -1.75, 3.25)]
    chain = [f"spine{i}" for i in range(1, 7)]
    body.tube(spine, [.62, .64, .62, .56, .50, .42], blend(chain, 17), GLOW_LIME, WHITE, 12, 17,
              up=(0, 1, 0),
              repeat=(4, 2))
    body.carapace(spine, [.80, .82, .78, .72, .66, .60], [.78, .80, .78, .70, .66, .58], 11,
                  [chain[min(5, round(i * 5 / 10))] for i in range(11)], tint=shell, up=(0, 1, 0), arc=306,
                  flare=.26, chevron=.20, across=12, keel=.14, overlap=1.42, thick=.09)
    line = curve(spine, 12)
    sides, ups = frames(line, (0, 1, 0))
    for i in range(2, 11):
        root = line[i] + ups[i] * .62
        body.horn(root, root + ups[i] * .62 - (line[i] - line[i - 1]) * .45, .11,
                  chain[min(5, round(i * 5 / 11))],
                  bend=(line[i] - line[i - 1]) * .16, sides=5, rows=4, up=ups[i])
    throat, axis = line[-1], unit(line[-1] - line[-2])
    body.orb(throat - axis * .10, .40, chain[-1], EYE_LIME, look=axis, squash=.3, sides=12, rows=5)
    bones, parent = {}, None
    joints = curve(spine, 7)
    for i, name in enumerate(chain):
        bones[name], parent = (tuple(joints[i]), tuple(joints[i + 1]), parent), name
    for i in range(5):
        angle = 2 * math.pi * i / 5 + math.pi / 2
        ray = math.cos(angle) * sides[-1] + math.sin(angle) * ups[-1]
        name = f"jaw{i + 1}"
        root = throat + ray * .40 - axis * .12
        body.plate([root, root + axis * .50 + ray * .34, root + axis * 1.12 + ray * .20], [.27, .36, .10],
                   [.14, .18, .05], name,
                   tint=shell, up=ray, chevron=.14, keel=.3, across=6)
        body.tube([root - ray * .05, root + axis * .50 + ray * .28, root + axis * 1.0 + ray * .16],
                  [.16, .27, .05], name,
                  GLOW_LIME, WHITE, 6, 4, flat=.2, up=ray)
        across = np.cross(axis, ray)
        for far, side in ((.42, 1), (.42, -1), (.78, 1), (.78, -1)):
            at = root + axis * far + ray * .27 + across * side * (.24 - .12 * (far > .5))
            body.horn(at, at - ray * .30 + axis * .05, .05, name, sides=4, rows=3)
        bones[name] = (tuple(root), tuple(root + axis), chain[-1])
    for i in range(11):                                        # the ground it broke through
        angle = 2 * math.pi * i / 11 + .3 * math.sin(i * 5)
        ray = np.array((math.cos(angle), math.sin(angle), 0))
        root = np.array((0, 1.1, -.25)) + ray * (.95 + .12 * math.sin(i * 7))
        body.tube([root, root + ray * .30 + (0, 0, .42 + .16 * math.sin(i * 3)),
                   root + ray * .52 + (0, 0, .62 + .26 * math.sin(i * 3))],
                  [.36, .30, .10], "ground", SKIN, (.20, .15, .20), 5, 3, .45, up=ray)
    bones["ground"] = ((0, 1.1, -.3), (0, 1.1, 0), None)
    thing = body.build()
    armature = rig(thing, bones)
    puppet = Puppet(armature)

    def coil(t, bends, jaws):
        for number, name in enumerate(chain[1:]):
            puppet.turn(name, "x", bends)
            puppet.turn(name, "y", 2.5 * math.sin(2 * math.pi * t - number * .7))
        for number in range(5):
            angle = 2 * math.pi * number / 5
            puppet.turn(f"jaw{number + 1}", "x", -jaws * math.cos(angle))
            puppet.turn(f"jaw{number + 1}", "z", jaws * .7 * math.sin(angle))

    puppet.record("sway", 48, lambda t: coil(t, 1.5 * math.sin(2 * math.pi * t),
                                             6 + 6 * math.sin(2 * math.pi * t)))
    puppet.record("attack", 36, lambda t: coil(
        0, keyed(t, (0, 0), (.35, -8), (.5, 13), (.62, 12), (1, 0)),
        keyed(t, (0, 0), (.35, 34), (.5, -10), (1, 0))))
    return [thing, armature]


grow(worm)
