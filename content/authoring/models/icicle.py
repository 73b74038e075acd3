"""The ice around whoever is frozen: shards that lean out from a tall one. The template makes them glassy."""

import math

from mathutils import Euler, Vector

from hard_export import export
from kit import Model

# Radius, height, degrees around, lean.
SHARDS = ((.2, 1.15, 10, 20), (.17, .85, 62, 30), (.22, 1.25, 118, 17), (.15, .7, 170, 36), (.21, 1.05, 222, 23),
          (.16, .9, 275, 28), (.13, .6, 322, 42), (.09, .42, 35, 58), (.1, .46, 145, 55), (.09, .4, 250, 60))


def icicle():
    m = Model("icicle", texture=64)
    m.crystal(.46, 1.5, (0, 0, -.1), (4, 3, 0), 7)
    for seed, (radius, height, angle, lean) in enumerate(SHARDS):
        foot = Euler((0, 0, math.radians(angle))).to_matrix() @ Vector((.3, 0, -.1))
        m.crystal(radius, height, foot, (0, lean, angle), 5, seed)
    return m


export(icicle())
