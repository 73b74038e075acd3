"""The returning axe: a bearded head that holds a crescent of light."""

from armourer import UPRIGHT, Weapon
from gunsmith import export, rows_of


def wedge(m, outline, width, paint):
    """A plate that thins towards the edge."""
    def thinned(point):
        point.x *= 1 - max(0, point.y - 30) / 260
        return point
    m.plate(rows_of(outline), width, paint=paint, bevel=.8, slope=5, rim=4, shape=thinned)


def axe():
    m = Weapon("axe", 768)
    m.haft(UPRIGHT)
    m.slab("-18,58 18,58 12,200 28,400 -14,410 -22,200", 27, "graphite", 4)
    m.slab("-22,60 22,60 20,74 -22,74", 33, "grey", 2)
    m.slab("-26,160 -28,262 26,282 18,186", 35, "shell", 5)
    m.slab("-5,96 -1,96 -3,152 -7,146", 28, "glow")
    m.slab("-21,-63 22,-63 38,-102 0,-92", 30, "shell", 4)
    wedge(m, "-36,330 -44,420 40,436 146,478 168,420 60,384 34,320", 42, "shell")
    wedge(m, "20,296 44,350 152,330 158,230 108,274", 34, "shell dim")
    wedge(m, "-40,398 -46,423 40,439 76,453 70,418", 46, "accent")
    m.slab("140,484 176,426 186,350 176,280 150,214 124,290 92,356 126,420", 13, "steel", 2)
    m.slab("144,496 188,448 220,360 204,262 136,174 170,280 180,350 170,426", 6, "glow")
    m.slab("144,500 194,451 227,360 210,258 134,168 201,264 217,360 185,446", 7, "cool glow", bevel=0)
    m.slab("-36,356 -40,404 -116,366", 20, "graphite", 2)
    m.stud(4, 372, 18, 47)
    m.slots(62, 404, 3, 14, (5, 16))
    m.screws("112,300 -2,244 -6,196 122,440")
    return m


export(axe())
