"""The energy blade: a hilt, and the two blades that grow from it. Their paint "Crystal" is repainted as plasma."""

from armourer import LIKENESS, Weapon
from gunsmith import export

ROOT = (0, 100, 0)


def spine(m, end):
    m.slab([(110, 12), (110, 32), (end - 50, 30), (end, 18), (end - 60, 16)], 13, "graphite", 2)
    m.slab([(110, -6), (110, 16), (end - 70, 18), (end - 90, 10), (200, 6)], 8, "shell dim")
    m.slab("150,11 150,17 300,17 290,13", 10, "glow")


def veins(m, ends):
    for y, z in ends:
        start = y + z * .7
        m.slab([(start, 8), (start + 3, 8), (y + 3, z), (y, z)], 3, "glow")


def sword(m):
    spine(m, 570)
    m.slab("110,16 110,-34 300,-28 610,-38 752,14 560,20", 2, "crystal", bevel=0)
    m.slab("110,-40 300,-34 612,-45 764,16 730,14 608,-35 300,-26 110,-31", 4, "cool glow", bevel=0)
    veins(m, [(y, -28) for y in range(200, 640, 60)])


def wide_blade(m):
    spine(m, 500)
    m.slab("110,16 110,-38 190,-96 400,-126 572,-104 496,20", 2, "crystal", bevel=0)
    m.slab("108,-42 186,-102 400,-133 584,-110 500,20 492,16 564,-100 400,-121 192,-91 114,-34", 4, "cool glow",
           bevel=0)
    veins(m, ((230, -97), (290, -106), (350, -114), (410, -120), (470, -113), (530, -105)))


def hilt():
    m = Weapon("blade_hilt", 512)
    m.haft()
    m.slab("60,28 92,36 146,30 122,-8 112,-52 78,-68 60,-40", 38, "shell", 6)
    m.slab("84,8 82,37 94,39 150,33 132,8", 42, "accent", 6)
    m.slab("80,-56 80,-68 0,-74 -58,-58 -70,-18 -60,-16 -50,-50 0,-64", 12, "graphite")
    m.stud(88, -22, 12, 42)
    m.screws("72,16 84,-52")
    m.part("Slide", (0, -80, 0))
    m.turned("6,-72 6,112", 0, "steel", 8)
    m.hull("-92,24,-14,14 -84,35,-22,22 -70,35,-22,22 -65,30,-19,19", "shell", 8, 8)
    m.turned("7,-94 8,-90", 0, "glow", 10)
    m.part(LIKENESS)
    sword(m)
    return m


export(hilt())
for name, shape in (("blade_sword", sword), ("blade_wide", wide_blade)):
    blade = Weapon(name, 128, origin=ROOT)
    shape(blade)
    export(blade)
