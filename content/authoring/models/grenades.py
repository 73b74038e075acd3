"""The ribbed grenade in its two lights, and the ring and the lever that fly off it."""

from armourer import LIKENESS, Weapon
from gunsmith import AMBER_LIGHT, export, rows_of

VIOLET_LIGHT = (0.36, 0.04, 0.9)
RING, LEVER = (-26, 0, 66), (0, -40, 20)


def ring(m):
    m.hoop("12,0 13.6,-1.6 15.2,0 13.6,1.6", RING, "caution")


def lever(m):
    m.slab("10,66 8,74 -18,74 -38,46 -42,-22 -38,-24 -33,43 -16,67", 14, "shell dim")


def grenade(name, light):
    m = Weapon(name, 256, light)

    def turned(profile, paint, sides=16):
        m.lathe(rows_of(profile), paint=paint, axis="z", sides=sides)
    turned("24,-36 24,36", "glow")
    turned("13,-54 23,-50 31,-38 31,-32 27,-30", "shell")
    turned("27,30 31,32 31,38 23,49 13,53", "shell")
    for z, radius, paint in ((-17, 32, "graphite"), (0, 33, "accent"), (17, 32, "graphite")):
        m.tube(radius, 9, (0, 0, z), paint, "z", bevel=2.4)
    turned("13,50 13,64 10,67", "graphite", 10)
    m.tube(2.4, 30, (-2, 0, 61), "steel", "x", 6)
    m.part(LIKENESS)
    ring(m)
    lever(m)
    return m


export(grenade("mk2", AMBER_LIGHT))
export(grenade("mk2_team", VIOLET_LIGHT))
for name, shape, origin in (("mk2_ring", ring, RING), ("mk2_lever", lever, LEVER)):
    piece = Weapon(name, 64, origin=origin)
    shape(piece)
    export(piece)
