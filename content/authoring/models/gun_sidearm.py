"""The plain sidearm of units and bots."""

from gunsmith import Gun, export

AXIS = 36


def sidearm():
    m = Gun("sidearm", 512)
    m.grip(bow=False)
    m.hull("-54,22,10,24 -38,32,0,24 146,32,0,24 156,26,6,24", "graphite", 2, 6)
    m.hull("94,24,-16,4 140,24,-16,4 150,20,-8,4", "grey", 1, 5)
    m.block((10, 3, 5), (0, 150, -3), "glow")
    m.bore(10.5, 120, 188, AXIS)
    m.part("Slide", (0, 0, 40))
    m.hull("-58,34,20,40 -44,38,19,56 120,38,19,56 168,32,20,46", upper=8, lower=2)
    m.hull("34,40,44,57 44,41,36,57.5 106,41,36,57.5 116,40,44,57", "accent", 8.4, 1)
    m.block((4, 12, 8), (0, 126, 58), bevel=.8)
    m.mirrored()
    m.block((6, 10, 8), (7, -34, 59), bevel=.8)
    m.block((2, 1, 2), (7, -39.2, 60), "glow")
    m.mirrored(False)
    m.slots(-36, 35, 5, 8, (3.4, 16))
    m.seam("128,23 128,44", 1.4)
    m.screws("136,12 -28,12 74,12")
    return m


export(sidearm(), has_levels=True)
