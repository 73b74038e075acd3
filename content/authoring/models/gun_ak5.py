"""The machine pistol that every match begins with."""

from gunsmith import Gun, export


def ak5():
    m = Gun("ak5")
    m.grip()
    m.hull("-62,26,10,30 -44,36,0,30 176,36,0,30 190,30,8,30", "graphite", 2, 6)
    m.slab("-22,5 -16,19 82,19 90,5", 39, "grey")
    # the back carries counter and sight; ahead of it the slide rides on a dark spine
    m.hull("-68,46,20,34 -48,50,18,73 22,50,18,75 38,50,18,62", upper=10)
    m.slab("30,18 30,44 186,44 206,36 198,14 112,12 100,18", 49, chamfer=4)
    m.slab("-54,28 -54,38 -43,59 -8,59 2,46 -8,24 -44,24", 54, "shell dim", 1.8)
    m.hull("30,32,36,60 194,30,36,54", "graphite", 7, 1)
    m.hull("-38,51,64,74 -30,52,62,75 12,52,62,76.4 20,51,65,76.2", "accent", 10.6, .5)
    m.hull("-73,38,18,31 -70,48,16,33 -50,52,16,26", "graphite", 2, 4)
    m.block((14, 2, 3), (0, -72.6, 24.5), "glow")
    m.counter(-63, 55, 27)
    m.ring_sight(-2, 75, 98, 18)
    m.mirrored()
    m.turned("3.4,36 3.4,150", 51, "steel", 8, 17)
    for i in range(3):
        m.block((2, 4.5, 15), (26.6, -34 + i * 9, 44), "glow", turn=(-24, 0, 0))
    m.slab("-43,34 -34,54 -7,54 -16,34", 2, "graphite", at=(26.3, 0, 0), bevel=.3)
    m.mirrored(False)
    m.block((9, 34, 3), (0, 56, 59), "glow")

    m.part("Slide", (0, 110, 60))
    m.hull("72,50,45,68 82,53,45,76 148,51,45,71 190,40,45,57", "accent", 11, 1)
    m.slab("76,47 84,63 108,63 102,47", 58, "graphite", 1.6)
    m.slots(87, 55, 3, 6.5, (2.4, 10), "grey")
    m.hull("96,14,70,77.5 150,14,68,74 176,10,60,65", "shell", 2, 1)
    m.top_slots(104, 4, 8, (6, 3))
    m.part("Base")

    m.turned("10,186 10,208", 36, "steel", 12)
    m.bore(14.5, 204, 236, 36)
    m.ring(15.4, 13, 5, (0, 212, 36), "shell", sides=14, edge=.7)
    m.slots(222, 36, 2, 6, (2.6, 5), slant=0)
    m.turned("8,170 8,200 6.5,203", -2, "grey", 10)
    m.turned("4.5,200 4.5,204", -2, "glow", 8)
    m.slab("104,-32 112,10 178,10 178,-18 160,-42", 41, "shell dim", 3)
    m.slots(128, -13, 3, 12, (4.2, 20), slant=.12)
    m.label("AK5", 146, 29, 11)
    m.seam("10,23 18,38 18,62")
    m.seam("44,36 96,36 104,28 116,28")
    m.screws("-48,32 -36,11 166,-16 186,27 78,12 -8,12")
    m.slots(50, 27, 1, 0, (14, 3), "caution")
    return m


def magazine():
    m = Gun("ak5_magazine", 256, origin=(0, 126, -56))
    m.slab("122,0 160,0 148,-70 132,-122 108,-176 74,-160 96,-112 110,-64", 27, "graphite", 3)
    m.slab("68,-154 114,-174 105,-191 62,-172", 33, "shell", 2.5)
    m.slab("127,-52 135,-53 119,-110 99,-156 92,-153 112,-107", 28, "glow")
    m.block((12, 26, 6), (0, 141, 2), "caution", 1)
    m.screws("141,-60 86,-150", 1.8)
    return m


def long_barrel():
    """It sits over the muzzle."""
    m = Gun("ak5_long_barrel", 256, origin=(0, 236, 36))
    m.turned("16.5,208 19,212 19,226 17.5,229", 36, "shell", 14)
    m.turned("17.5,229 19.5,233 19.5,332 16.5,338", 36, "graphite", 14)
    m.bore(12, 330, 341, 36)
    for y in (246, 268, 290, 312):
        m.ring(20.3, 17, 4, (0, y, 36), "grey", sides=14, edge=.7)
    m.ring(20.6, 17, 5, (0, 222, 36), "accent", sides=14, edge=.7)
    return m


export(ak5())
export(magazine())
export(long_barrel())
