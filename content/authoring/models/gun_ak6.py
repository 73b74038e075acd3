"""The assault rifle, with fore grip and ring sight."""

from gunsmith import Gun, export

AXIS = 46


def ak6():
    m = Gun("ak6")
    m.grip()
    m.hull("-118,34,12,40 -100,41,2,40 108,41,2,40 122,41,-8,30 350,41,-8,22 368,34,8,22", "graphite", 2, 6)
    m.slab("-38,7 -32,27 98,27 108,18 102,7", 45, "grey")
    m.hull("-134,48,26,58 -104,54,24,92 70,54,28,92 98,54,26,83 214,54,22,82 232,50,34,68", upper=12)
    m.hull("-24,57,76,93.5 -10,57.5,62,94 71,57.5,62,94 99,57.5,62,85 124,57,72,84.6", "accent", 12.5, 1)
    m.slab("-126,30 -124,56 -106,74 -58,74 -44,52 -56,29", 59, "shell dim", 2)
    m.counter(-123, 82, 38)
    m.rail(-84, 70, 93)
    m.ring_sight(44, 96, 125, 21)
    m.block((1, 1, 15), (0, 44, 115), "graphite")
    m.block((2.4, 2.4, 2.4), (0, 44, 124), "glow")
    m.bolt_handle(194, 52, 54, 55)
    m.tube(9, 63, (0, -72, 54), "graphite", "x", 12, 1.5)
    m.block((67, 17, 4), (0, -67, 56), "steel", 1, (20, 0, 0))
    m.tube(4.5, 48, (0, 94, 16), "caution", "x", 8, 1)

    # two shells, with the coil burning between them
    m.hull("228,48,60,72 242,50,59,84 400,44,59,80 452,30,56,63", upper=12, lower=2)
    m.hull("224,48,14,26 236,50,4,34 384,45,6,35 438,32,22,35", upper=2, lower=11)
    m.hull("258,12,78,85 384,12,76,82 396,9,76,80", "accent", 2, 1)
    m.turned("13,220 13,440", AXIS, "glow", 10)
    for i in range(8):
        m.tube(19, 12, (0, 246 + i * 25, AXIS), sides=10, bevel=1.5)
    m.turned("10,430 10,490", AXIS, "steel", 10)
    m.hull("470,26,33,59 480,34,29,63 522,34,29,63 534,28,34,60", "graphite", 7, 7)
    m.bore(9, 520, 540, AXIS, "steel", 10)
    m.slots(490, AXIS, 3, 12, (5, 12))
    m.handle(314, -6, 96, -7)

    m.hull("-252,32,36,62 -128,34,32,60", upper=7)
    m.slab("-102,6 -108,26 -172,10 -252,-34 -252,-58 -168,-12", 23, "graphite", 3)
    m.slab("-238,-58 -236,66 -256,68 -260,-64", 35, "shell dim", 3)
    m.slab("-256,-68 -252,72 -274,74 -282,-64", 39, "rubber", 5)
    m.hull("-226,35,50,63.5 -170,36,50,62.5", "accent", 7.4, 1)
    m.slab("112,-18 114,0 178,0 176,-20", 44, "grey", 2)

    m.label("AK6", 44, 72, 11)
    m.slots(-14, 17, 9, 7, (2.6, 10))
    m.slots(-114, 43, 4, 6.5, (2.6, 14))
    m.slots(346, 24, 4, 12, (6, 5))
    m.slots(150, 66, 5, 6, (2.6, 4), "graphite")
    m.top_slots(140, 6, 11, (18, 4))
    m.seam("-40,74 -28,53 96,53 108,38")
    m.seam("300,62 303,70")
    m.seam("326,18 332,31")
    m.screws("-92,15 76,17 200,8 216,36 250,24 -10,42 -98,66 -246,50 -248,-44")
    return m


def magazine():
    m = Gun("ak6_magazine", 256, origin=(0, 144, -42))
    m.slab("120,-2 171,-2 167,-82 150,-98 110,-94", 30, "grey", 3)
    m.slab("105,-86 151,-90 171,-75 171,-92 154,-108 103,-104", 36, chamfer=3)
    for i in range(4):
        m.block((31, 24, 5), (0, 142 - i * 1.2, -36 - i * 11), "glow")
    m.block((12, 34, 6), (0, 146, 0), "caution", 1)
    return m


export(ak6(), has_levels=True)
export(magazine(), has_levels=True)
