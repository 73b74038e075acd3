"""The machine gun: a drum under a thick barrel that glows through its vents."""

from gunsmith import AMBER_LIGHT, Gun, around, export

AXIS = 60
DRUM = (0, 196, -56)


def ak4():
    m = Gun("ak4", light=AMBER_LIGHT)
    m.grip()
    m.hull("-128,34,12,50 -106,42,0,50 100,42,0,50 120,56,0,50 280,56,0,50 372,40,0,20", "graphite", 2, 7)
    m.slab("-66,4 -58,22 94,22 100,4", 45, "grey")
    m.hull("-158,68,20,70 -122,79,18,110 190,80,24,112 256,78,26,102", upper=18, lower=9)
    m.hull("-94,81,92,111.5 -80,82,80,112.5 44,83,80,113.5 58,82,94,113", "accent", 18.5, 1)
    m.slab("84,48 98,90 206,90 222,80 208,48", 85, "shell dim", 2.4)
    m.slab("-146,32 -146,62 -124,86 -102,86 -92,70 -104,32", 84, "shell dim", 3)
    for i in range(6):
        m.slab([(106 + i * 17, 57), (114 + i * 17, 81), (121 + i * 17, 81), (113 + i * 17, 57)], 85.6,
               "hole" if i < 3 else "glow")
    m.counter(-144, 96, 40)
    m.bolt_handle(44, 62, 80, 60)
    # the sights stand on the carrying handle
    m.slab("72,108 102,160 246,160 288,100 266,102 238,145 112,145 96,108", 22, "graphite", 3)
    m.hull("128,26,143,163 222,26,143,163", "rubber", 5, 5)
    m.top_slots(138, 7, 12, (14, 2), "grey")
    m.mirrored()
    m.slab("102,156 106,174 113,174 122,156", 4, "graphite", at=(7, 0, 0), bevel=.5)
    m.block((2, 1, 2), (7, 105, 171), "glow")
    m.mirrored(False)
    m.slab("230,158 236,174 241,174 246,158", 3, "graphite", bevel=.5)
    m.top_slots(-66, 5, 14, (28, 5))

    m.turned("43,258 43,550", AXIS, "glow", 16)
    for angle, s, c in around(8, 22.5):
        m.block((20, 290, 8), (s * 43, 395, AXIS + c * 43), turn=(0, angle, 0))
    for y in (268, 342, 412, 482):
        m.tube(51, 28, (0, y, AXIS), bevel=2.5)
    m.turned("48,526 56,534 56,580 45,606 34,606 33,598", AXIS, "shell", 20)
    m.turned("55,548 58,550 58,562 55,564", AXIS, "accent", 20)
    m.bore(31, 570, 612, AXIS)
    m.handle(338, 0, 96, -7)

    m.slab("-150,20 -150,64 -186,62 -198,-18 -172,-18", 50, "graphite", 5)
    m.slab("-182,70 -208,66 -222,-26 -194,-30", 58, "rubber", 7)
    m.slab("126,-6 122,20 270,20 266,-6", 66, "grey", 3)
    m.label("AK4", -60, 60, 13)
    m.seam("-84,38 60,38 74,52 74,88", 1.4)
    m.slots(-132, 52, 3, 9, (3.6, 20))
    m.screws("236,74 234,42 140,8 252,8 -92,14 80,13 -50,13", 2.8)
    return m


def drum():
    m = Gun("ak4_magazine", 512, origin=DRUM)
    m.tube(84, 66, DRUM, "graphite", "x", 24, 7)
    m.hoop("56,-36 59,-41 72,-41 78,-34 78,34 72,41 59,41 56,36", DRUM, "shell", "x", 24)
    m.tube(25, 86, DRUM, "accent", "x", 12, 4)
    m.tube(9, 90, DRUM, "steel", "x", 6, 1)
    for angle, s, c in around(14):
        m.block((70, 8, 20), (0, DRUM[1] + 42 * s, DRUM[2] + 42 * c), "glow", turn=(-angle, 0, 0))
    m.screws([(DRUM[1] + 65.5 * s, DRUM[2] + 65.5 * c) for _, s, c in around(6)], 2.6)
    return m


export(ak4(), has_levels=True)
export(drum())
