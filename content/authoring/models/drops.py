"""What ships drop: the parachute of a crate, and the loot that floats where one was opened."""

import math

from mathutils import Vector

from framing import DEEP_TEAL_LIGHT, arc, cut_corners
from hard_export import export
from kit import Model
from paints import BLUE_LIGHT
from shapes import rings_to_mesh

GORES = 12
GREEN_LIGHT, AMBER_LIGHT, VIOLET_LIGHT = (.01, .36, .03), (.62, .10, .005), (.16, .02, .6)


def parachute():
    """Its origin is on the lid of the crate."""
    m = Model("parachute", fine=.03, texture=512)
    dome = [(.35, 5.35), (1.05, 5.2), (1.75, 4.8), (2.25, 4.2), (2.35, 3.6)]

    def on_cloth(radius, height, gore, across):
        """Cloth swells between its seams, and its hem rises there."""
        angle, swell = (gore + across) * math.tau / GORES, math.sin(across * math.pi)
        radius *= 1 + .07 * swell
        return Vector((radius * math.cos(angle), radius * math.sin(angle), height + .07 * radius * swell))

    for gore in range(GORES):
        rings = [[on_cloth(r, z, gore, i / 3) for i in range(4)]
                 + [on_cloth(r - .04, z - .04, gore, i / 3) for i in (3, 2, 1, 0)] for r, z in dome]
        m.put(rings_to_mesh(rings), "accent" if gore % 2 else "shell")
        quarter = (gore // 3 + 1 / 3) * math.tau / 4
        knot = (math.cos(quarter) * .3, math.sin(quarter) * .3, 1.1)
        m.strut(on_cloth(2.33, 3.6, gore, 0), knot, .014, "graphite", 4)
        if gore % 3 == 0:
            m.strut(knot, (0, 0, .35), .03, "graphite", 4)
    m.tube(.08, .16, (0, 0, .35), "steel", "z", 8)
    m.mirrored()
    for y in (.4, -.4):
        m.strut((0, 0, .35), (.7, y, 0), .025, "graphite", 4)
    return m


def loot(name, light):
    return Model("loot_" + name, fine=.008, texture=256, light=light)


def minerals():
    m = loot("minerals", BLUE_LIGHT)
    m.crystal(.13, .62, (0, 0, -.18))
    m.crystal(.10, .26, (0, 0, -.14), (180, 0, 0), seed=9)
    for i in range(4):
        m.crystal(.075, .34 + i % 2 * .09, (0, 0, -.2), (0, 42, i * 90 + 20), seed=i + 1)
    return m


def health():
    def cross(arm, reach):
        quarter = [(arm, -arm), (reach, -arm), (reach, arm)]
        return [point for c, s in ((1, 0), (0, 1), (-1, 0), (0, -1))
                for point in [(x * c - z * s, x * s + z * c) for x, z in quarter]]
    m = loot("health", GREEN_LIGHT)
    m.plate(cross(.135, .36), .16, axis="y", slope=.035, rim=.025)
    m.plate(cross(.075, .30), .19, paint="glow", axis="y", bevel=0)
    m.plate(cross(.142, .367), .04, paint="graphite", axis="y", bevel=0)
    return m


def invisibility():
    """A hollow eye."""
    m = loot("invisibility", DEEP_TEAL_LIGHT)
    for z, turn in ((-.27, 0), (.27, 180)):
        arc(m, [(.49, -.06), (.54, -.04), (.54, .04), (.49, .06)], -59, 59, 10, (0, 0, z), "shell", turn=(0, turn, 0))
        arc(m, [(.455, -.04), (.49, -.05), (.49, .05), (.455, .04)], -55, 55, 10, (0, 0, z), "glow", turn=(0, turn, 0))
    arc(m, [(.085, -.035), (.135, -.035), (.135, .035), (.085, .035)], 0, 360, 14, (0, 0, 0), "glow")
    m.mirrored()
    m.plate(cut_corners(.12, .11, .03, (.45, 0)), .14, paint="graphite", axis="y")
    return m


def damage():
    def chevron(top, wide, thick):
        drop = wide * .75
        return [(0, top), (wide, top - drop), (wide, top - drop - thick), (0, top - thick), (-wide, top - drop - thick),
                (-wide, top - drop)]
    m = loot("damage", AMBER_LIGHT)
    for top in (.44, .20, -.04):
        m.plate(chevron(top, .30, .19), .10, paint="graphite", axis="y")
        m.plate(chevron(top - .035, .27, .12), .13, paint="glow", axis="y", bevel=0)
    return m


def artifact():
    """A shard that has burst its dark husk."""
    m = loot("artifact", VIOLET_LIGHT)
    m.lathe([(.005, -.46), (.11, -.05), (.09, .16), (.005, .52)], paint="glow", axis="z", sides=5)
    for i in range(3):
        m.plate([(.07, -.36), (.15, -.04), (.11, .30 + i * .05), (.23, .02), (.21, -.12)], .13, paint="graphite",
                slope=.05, rim=.02, bevel=0, turn=(0, 0, i * 120))
    return m


for model in (parachute, minerals, health, invisibility, damage, artifact):
    export(model())
