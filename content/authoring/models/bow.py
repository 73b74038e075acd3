"""The plasma bow, whose arrow passes through a window above the fist, and that arrow."""

from armourer import UPRIGHT, Weapon
from gunsmith import around, export, rows_of

REST, HINGE = 75, 170


def limb(m, name, way):
    """Outlines are measured from the arrow, up or down."""
    def slab(outline, width, paint, chamfer=0):
        m.slab([(y, REST + way * z) for y, z in rows_of(outline)][::way], width, paint, chamfer)

    slab("30,178 112,166 128,154 34,154", 14, "graphite", 2)
    m.stud(20, REST + way * HINGE, 19, 46)
    m.part(name, (0, 20, REST + way * HINGE))
    slab("4,176 40,150 66,190 68,260 32,340 -2,352 12,262", 38, "shell", 6)
    slab("48,200 70,196 73,260 48,318 36,306 50,256", 42, "accent", 5)
    slab("-2,312 26,334 -36,422 -136,496 -166,504 -62,408", 22, "shell", 3)
    slab("2,216 12,250 2,322 -62,410 -140,480 -74,390 -16,310", 7, "glow")
    m.stud(10, REST + way * 330, 15, 43)
    m.stud(-160, REST + way * 500, 12, 26)
    m.screws([(34, REST + way * 212), (28, REST + way * 280), (-40, REST + way * 402)])
    m.part("Base")


def bow():
    m = Weapon("bow", 768)
    m.haft(UPRIGHT)
    m.slab("-20,-60 22,-60 46,-84 34,-112 2,-108", 32, "graphite", 4)
    m.slab("-22,56 26,56 32,65 -26,65", 40, "graphite", 2)
    m.mirrored()
    m.slab("-16,58 22,58 34,116 -4,116", 6, "grey", at=(17, 0, 0))
    m.block((2, 4, 26), (13.6, 4, REST + 10), "glow")
    m.mirrored(False)
    m.slab("-6,108 34,108 50,190 40,250 2,246 6,170", 36, "graphite", 5)
    m.slab("14,120 38,118 53,188 46,216 20,208", 40, "shell", 5)
    m.slots(26, 170, 2, 9, (3.4, 30))
    limb(m, "Upper limb", 1)
    limb(m, "Lower limb", -1)
    return m


def arrow():
    """Its origin is its point."""
    m = Weapon("arrow", 64)
    m.turned("3.4,-720 3.4,-60", 0, "glow", 6)
    m.turned("5,-722 5,-700", 0, sides=6)
    m.turned("4,-104 7,-92 7,-72 4,-64", 0, "shell", 6)
    for angle, _, _ in around(3):
        m.slab("-66,0 -84,17 0,0", 2, "cool glow", turn=(0, angle, 0), bevel=0)
        m.slab("-690,2 -702,19 -664,17 -620,2", 1.2, "glow", turn=(0, angle, 0))
    return m


export(bow())
export(arrow())
