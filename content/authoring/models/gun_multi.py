"""The multitool, which builds and gives orders: a stubby emitter in a ring of light."""

from gunsmith import Gun, around, export

AXIS = 54


def multi():
    m = Gun("multi")
    m.grip()
    m.hull("-56,26,10,30 -40,38,0,30 104,38,0,30 118,30,10,30", "graphite", 2, 6)
    m.slab("-26,4 -20,16 84,16 92,4", 41, "grey")
    m.turned("27,-64 33,-62 40,-40 44,-8 44,6 41,7", AXIS, "shell", 24)
    m.turned("40,4 40,40", AXIS, "graphite", 24)
    m.turned("41,9 45.5,10.5 45.5,33.5 41,35", AXIS, "accent", 24)
    m.turned("41,37 44,38 43,56 38,76 31,78", AXIS, "shell", 24)
    m.turned("33,74 33,90 29,92 29,98 31,100 24,116 17,119 15,112", AXIS, "graphite", 20)
    m.ring(30, 27, 3, (0, 95, AXIS), "glow", sides=20)
    m.turned("13,110 14,120 11,129 5,134", AXIS, "glow", 12)
    m.spot("Muzzle", (0, 136, AXIS))
    # its holder looks at a dial
    m.hoop("23,-64 24,-70 28,-70 30.5,-66 30.5,-60 23,-60", (0, 0, AXIS), sides=24)
    m.turned("24,-66 24,-60", AXIS, "glass", 24)
    for angle, s, c in around(12, 15):
        m.block((6.4, 1, 3), (s * 18.5, -66.2, AXIS + c * 18.5), "glow", turn=(0, angle, 0))
    m.turned("9,-69 11.5,-67.5 11.5,-64", AXIS, "grey", 6)
    m.turned("4.5,-69.6 4.5,-66", AXIS, "glow", 6)

    m.hoop("58,-3 62,-4 64,0 62,4 58,3", (0, 166, AXIS), "glow", sides=36)
    for angle, _, _ in around(3):
        at, turn = (0, 0, AXIS), (0, angle, 0)
        m.slab("44,38 54,51 116,60 146,76 180,76 186,66 152,64 122,47 88,31", 19, "shell", 3, at, turn)
        m.slab("70,34 120,51 154,66 176,66 176,55 154,55 124,40 92,26", 9, "graphite", 0, at, turn)
        m.slab("66,51 67,54.4 110,60.6 111,57", 7, "accent", 0, at, turn, .5)
    m.hull("-50,14,80,92 -36,20,80,101 0,20,80,103 6,16,80,99", "graphite", 4, 1)
    m.block((4, 26, 2), (0, -17, 101.6), "glow", turn=(3, 0, 0))
    m.tube(15, 92, (0, -22, AXIS), "graphite", "x", 14, 2)
    m.ring(10.5, 7.5, 93.4, (0, -22, AXIS), "glow", "x", 14)
    m.tube(5, 95, (0, -22, AXIS), "steel", "x", 8, 1)
    m.slots(46, AXIS, 3, 8, (3, 9), slant=0)
    m.screws("-34,10 76,10 -8,10")
    return m


export(multi())
