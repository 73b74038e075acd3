"""The gravity gun: a coil in a drum, and the claw of which three spin around its lens."""

from armourer import LIKENESS, Weapon
from gunsmith import around, export

AXIS, HINGE_AHEAD, HINGE_OUT = 66, 150, 48


def claw(m, at=(0, 0, 0), angle=0):
    """Around its hinge, with z pointing outward."""
    turn = (0, angle, 0)
    m.slab("-12,-4 -8,16 46,56 78,56 72,34 50,32 14,-6", 26, "shell", 4, at, turn)
    m.slab("58,36 74,60 124,48 176,-12 112,20", 20, "shell dim", 2, at, turn)
    m.slab("78,55 78,62 120,52 132,37 118,42", 15, "accent", 0, at, turn)
    m.slab("84,30 112,22 170,-10 108,12", 8, "glow", 0, at, turn)
    m.slab("14,-10 76,26 73,32 10,-3", 7, "steel", 0, at, turn)
    m.slab("58,42 62,52 72,52 76,42 67,36", 31, "accent", 1.5, at, turn)
    m.slab("-10,-6 -6,8 8,8 12,-6 0,-12", 31, "graphite", 1.5, at, turn)


def gravity():
    m = Weapon("gravity", 768)
    m.grip()
    m.hull("-76,30,14,36 -56,40,0,36 108,40,0,36 120,32,6,30", "graphite", 2, 6)
    m.slab("-44,4 -38,17 92,17 98,4", 43, "grey")
    m.turned("22,-92 36,-84 45,-52 48,6 44,18", AXIS, "shell", 18)
    m.turned("46,-38 48.5,-36 50,-8 48,-6", AXIS, "accent", 18)
    m.turned("36,14 36,100 48,112 48,158 34,172 20,176", AXIS, sides=18)
    for y in (32, 54, 76):
        m.turned([(40, y - 4), (40, y + 4)], AXIS, "glow", 18)
        m.turned([(43, y + 4), (43, y + 12)], AXIS, sides=18)
    m.ring(60, 46, 22, (0, 122, AXIS), "shell", sides=18, edge=4)
    m.cage(6, 58, (12, 12, 3), (0, 122, AXIS), "glow", 30)
    m.turned("17,174 15,184 6,190", AXIS, "glow", 12)
    m.top_slots(-72, 3, 9, (16, 3.4))
    m.screws("-28,10 84,10")
    m.strut((-53, -86, 44), (-53, 118, 44), 3)
    m.block((26, 10, 10), (-42, -80, 44), bevel=1)
    m.part("Distance slide", (-55, 100, 44))
    m.block((26, 18, 16), (-60, 100, 44), "accent", 3)
    m.part("Slide", (0, -100, AXIS))
    m.turned("8,-100 8,-30", AXIS, "steel", 8)
    m.turned("15,-116 22,-112 22,-100 16,-93", AXIS, sides=12)
    m.turned("8,-117.5 9,-115", AXIS, "glow", 10)
    m.part(LIKENESS)
    for angle, s, c in around(3):
        claw(m, (s * HINGE_OUT, HINGE_AHEAD, AXIS + c * HINGE_OUT), angle)
    return m


export(gravity())
single = Weapon("gravity_claw", 256)
claw(single)
export(single)
