"""The short carbine, whose barrel is a row of glowing coils."""

from gunsmith import Gun, export

AXIS = 54


def ak2():
    m = Gun("ak2")
    m.grip()
    m.hull("-84,30,12,40 -60,40,0,40 170,40,0,40", "graphite", 2, 6)
    m.slab("-44,5 -38,20 92,20 98,5", 43, "grey")
    m.hull("-98,50,24,56 -68,56,20,90 50,58,20,95 108,58,20,92 124,54,30,88", upper=12)
    m.hull("-34,60,68,93.6 50,61.5,68,97 78,61.5,76,95.6", "accent", 12.5, 1)
    m.slab("-88,28 -88,50 -70,68 -50,68 -40,54 -50,28", 60, "shell dim", 2)
    m.counter(-88, 80, 38)
    m.rail(-28, 76, 96)
    m.mirrored()
    m.slab("-26,98 -22,118 -14,118 -4,98", 5, "graphite", at=(7, 0, 0))
    m.block((2, 1, 2), (7, -23, 114.5), "glow")
    m.hose([(27, 100, 34), (39, 122, 20), (33, 158, 2), (17, 196, -4)], 4.2, "caution", 3, 6)
    m.mirrored(False)
    m.slab("60,98 66,117 71,117 76,98", 3, "graphite", bevel=.5)
    m.block((2, 1, 3), (0, 65, 115), "glow")
    m.bolt_handle(72, 52, 58, 45)

    m.turned("34,110 41,118 41,136 34,142 18,146", AXIS, sides=18)
    m.turned("8,130 8,370", AXIS, "steel", 8)
    for i in range(4):
        r, y = 45 - i * 5.5, 170 + i * 49
        m.hoop([(r - 12, -9), (r - 6, -9), (r, -4), (r, 5), (r - 12, 5)], (0, y, AXIS), "glow", sides=18)
        m.turned([(r - 8, y - 12), (r - 6, y - 7), (r - 13, y + 4), (r + 2, y + 4), (r + 2, y + 10), (12, y + 15)],
                 AXIS, sides=18)
        m.block((12, 12, 40), (0, y + 4, 16))
    m.turned("13,344 21,352 22,362 20,386 14,402", AXIS)
    m.ring(23, 19, 7, (0, 364, AXIS), "shell", edge=1)
    m.bore(11, 396, 420, AXIS, "steel")
    # a keel carries the coils
    m.slab("112,10 106,-12 170,-22 332,-18 392,14 388,36 358,32 324,7", 37, chamfer=5)
    m.handle(262, -16, 66, -10)
    m.slab("112,-30 112,-6 172,-6 172,-20 164,-32", 41, "grey", 2)
    m.slots(190, -6, 5, 22, (12, 4.5))
    m.slots(-76, 42, 3, 9, (3.4, 16))
    m.label("AK2", 22, 76, 9.5)
    m.seam("-30,26 -22,36 104,36")
    m.screws("-52,11 84,12 -30,12 356,12 108,66 -20,56")

    m.slab("-84,34 -84,58 -196,56 -206,-34 -186,-38 -166,28", 28, "graphite", 4)
    m.hull("-176,31,44,59 -112,31,44,60", "accent", 5, 1)
    m.slab("-186,63 -206,64 -222,-40 -200,-46", 37, chamfer=4)
    m.slab("-204,58 -213,56 -228,-34 -219,-38", 31, "rubber", 2)
    m.screws("-199,48 -209,-28")
    return m


def magazine():
    m = Gun("ak2_magazine", 256, origin=(0, 141, -40))
    at = (0, 141, 0)
    m.lathe([(17, -40), (17, -6), (9, -4)], at, "graphite", "z", 12)
    m.lathe([(14, -74), (14, -38)], at, "glow", "z", 12)
    m.lathe([(13, -90), (19, -85), (19, -72), (15, -70)], at, "shell", "z", 12)
    for x, y in ((1, 1), (1, -1), (-1, 1), (-1, -1)):
        m.block((9, 5, 36), (x * 10.6, 141 + y * 10.6, -56), turn=(0, 0, -45 * x * y))
    return m


export(ak2())
export(magazine())
