"""The launcher: a shoulder tube that ends in three barrels, and the rocket that sits in each."""

from armourer import LIKENESS, Weapon
from gunsmith import AMBER_LIGHT, around, export

AXIS, SPREAD, MOUTH = 100, 43, 400
BARRELS = [(s * SPREAD, AXIS + c * SPREAD) for _, s, c in around(3)]


def warhead(m, x, y, z):
    m.turned([(28, y - 10), (31, y + 6), (28, y + 34), (17, y + 64)], z, "caution", 12, x)
    m.turned([(17, y + 63), (10, y + 77), (2, y + 86)], z, "graphite", 12, x)


def tube(m):
    m.turned("44,-320 52,-300 52,-10 46,0", AXIS, "shell", 18)
    m.turned("46,-310 48,-335 62,-385 54,-385 34,-325", AXIS, sides=18)
    m.ring(65, 56, 10, (0, -386, AXIS), "shell", sides=18, edge=2)
    m.tube(55, 58, (0, -240, AXIS), "accent", sides=18, bevel=2)
    m.hull("-176,100,84,116 -166,110,82,118 -56,110,82,118 -46,100,84,116", "shell dim", 3, 3)
    m.hull("-150,34,140,153 -136,40,140,158 -40,40,140,158 -24,34,140,153", "accent", 6, 1)
    m.slots(-152, AXIS, 6, 16, (7, 18))
    m.turned("44,-6 44,90", AXIS, sides=18)
    for y in (18, 42, 66):
        m.turned([(47, y - 4), (47, y + 4)], AXIS, "glow", 18)
        m.turned([(50, y + 4), (50, y + 12)], AXIS, sides=18)
    m.slab("-130,56 -142,14 -158,14 -172,36 -236,36 -252,8 -270,8 -282,56", 46, "rubber", 4)
    m.block((22, 26, 24), (0, 0, 156), bevel=2)
    m.counter(-14, 184, 15)


def barrels(m):
    m.turned("46,84 54,92 56,120 72,170 72,190 60,196", AXIS, "shell", 18)
    for x, z in BARRELS:
        m.turned([(24, 130), (37, 176), (37, MOUTH - 6), (34, MOUTH)], z, "shell", 14, x)
        m.turned("38.5,322 38.5,358", z, "accent", 14, x)
        m.turned("38.5,232 38.5,241", z, "grey", 14, x)
        m.turned([(33, MOUTH - 2), (33, MOUTH + 4), (29, MOUTH + 4), (28, MOUTH + 1)], z, "hole", 14, x)
    m.part(LIKENESS)
    for x, z in BARRELS:
        warhead(m, x, MOUTH, z)


def ak9():
    m = Weapon("ak9", 1024, AMBER_LIGHT)
    m.grip()
    m.hull("-84,34,34,60 -56,42,0,60 120,42,0,60 170,38,14,60 270,38,14,60 296,30,36,60", "graphite", 2, 6)
    m.slab("-44,6 -38,30 92,30 98,6", 45, "grey")
    m.screws("-28,18 84,18 180,28 262,28")
    m.handle(232, 12, 76, -10)
    tube(m)
    barrels(m)
    return m


def rocket():
    """Its fins are short enough to hide in a barrel."""
    m = Weapon("ak9_rocket", 128, AMBER_LIGHT)
    warhead(m, 0, 0, 0)
    m.turned("15,-190 24,-140 27,-8", 0, "shell", 12)
    m.turned("27.6,-52 28.2,-28", 0, "accent", 12)
    m.turned("12,-198 13,-188", 0, "glow", 8)
    for angle, _, _ in around(4, 45):
        m.slab("-120,22 -165,34 -200,34 -186,14", 3, "graphite", turn=(0, angle, 0))
    return m


export(ak9())
export(rocket())
