"""The sniper's rifle: a long rail, a scope and a bolt."""

from gunsmith import Gun, export

AXIS, SCOPE = 42, 128


def scope(m):
    """The game lays its picture on the glass at the near end."""
    m.turned("20,-44 20,-48 22.5,-52 27,-52 29,-48.5 29,-28 18,-10 17,100 31,138 33,194 29,196 28,188", SCOPE, sides=20)
    m.turned("20.5,-46 20.5,-43", SCOPE, "glass", 20)
    m.ring(29.9, 27, 3, (0, -34, SCOPE), "glow", sides=20)
    m.turned("28,186 28,190", SCOPE, "glow", 20)
    m.turned("31,148 35.5,151 36,182 32,185", SCOPE, "shell", 20)
    m.hull("-8,36,-17,14 6,42,-20,21 104,42,-20,22 124,44,-20,24", upper=10, lower=8, at=(0, 0, SCOPE))
    m.tube(10, 56, (0, 70, SCOPE), "steel", "x", 10, 2)
    m.tube(11, 14, (0, 70, SCOPE + 26), "accent", "z", 10, 2)
    m.slots(16, SCOPE, 4, 9, (3.4, 13))
    for y in (14, 96):
        m.slab([(y - 16, 74), (y - 8, 112), (y + 10, 112), (y + 16, 74)], 17, "grey")


def bolt(m, name, left):
    """One for each hand; the game shows the one on the side of the free hand."""
    m.part(name, (20, -10, 60), flip=left)
    m.turned("5,-40 6.5,-38 6.5,2 5,4", 62, "steel", 10, 18)
    m.strut((20, -10, 60), (46, -14, 52), 4)
    m.strut((45, -14, 53), (58, -18, 36), 4)
    m.lathe([(5, -12), (10, -7), (11.5, 0), (10, 7), (5, 11)], (60, -19, 31), "accent", "z", 10)


def ak8():
    m = Gun("ak8")
    m.grip(bow=False)
    m.hull("-100,30,10,40 -84,38,0,40 312,38,0,40 334,30,14,40", "graphite", 2, 6)
    m.hull("-122,44,24,46 -96,50,22,73 250,50,20,73 298,44,28,63", upper=10)
    m.hull("168,53,60,74.5 182,53.5,46,75 251,53.5,46,75 296,48,46,65.5", "accent", 10.5, 1)
    m.slab("-102,28 -92,58 -8,58 2,46 -6,28", 54, "shell dim", 1.8)
    m.counter(-113, 70, 42)
    m.rail(-20, 130, 73)
    scope(m)
    m.block((18, 84, 4), (17, -42, 65), "hole", turn=(0, 45, 0))
    bolt(m, "Slide", left=True)
    bolt(m, "Right slide", left=False)
    m.part("Base")

    m.hull("290,32,51,72 740,28,51,65 850,14,50,55", upper=7, lower=2)
    m.hull("276,34,0,33 380,34,-4,33 420,32,10,33 740,28,19,33 806,14,29,34", upper=2, lower=7)
    m.block((9, 480, 7), (0, 530, AXIS), "glow")
    m.block((20, 60, 22), (0, 310, AXIS))
    for y in (400, 520, 640):
        m.slab([(y, y * .02 - 2), (y + 14, 78 - y * .014), (y + 36, 78 - y * .014), (y + 22, y * .02 - 2)], 38,
               "graphite", 4)
        m.top_slots(y + 54, 3, 12, (7, 6), "accent")
    m.spot("Muzzle", (0, 810, AXIS))
    m.handle(276, 0, 64, -12)

    m.slab("-106,24 -108,50 -184,50 -200,70 -300,70 -312,-70 -280,-72 -256,4 -190,22", 35, chamfer=5)
    m.slab("-34,-116 -36,-103 -122,-94 -270,-38 -282,-60 -126,-110", 17, "graphite", 2)
    m.slab("-298,75 -318,75 -330,-74 -308,-76", 40, "rubber", 4)
    m.hull("-288,40,52,76 -206,40,52,76 -196,36,56,70", "accent", 8, 1)
    m.slab("104,-12 106,6 182,6 178,-14", 42, "grey", 2)
    m.label("AK8", 88, 40, 13)
    m.seam("16,29 28,55 156,55", 1.3)
    m.slots(196, 34, 5, 12, (5, 10))
    m.slots(-276, 30, 3, 13, (5, 22))
    m.screws("-80,42 268,36 -294,-52 -140,37 350,18 -60,12 220,11", 2.6)
    return m


def magazine():
    m = Gun("ak8_magazine", 256, origin=(0, 142, -28))
    m.slab("110,0 176,0 168,-50 104,-58", 30, "grey", 3)
    m.slab("100,-52 172,-44 169,-57 100,-66", 35, chamfer=2.4)
    for i in range(5):
        m.slab([(116 + i * 9.5, -43), (120 + i * 9.5, -21), (124 + i * 9.5, -21), (120 + i * 9.5, -43)], 31, "glow")
    return m


export(ak8(), has_levels=True)
export(magazine())
