"""The pump gun, with a wide mouth and its shells on the flanks."""

from gunsmith import AMBER_LIGHT, Gun, around, export

AXIS = 54


def shell(m, at=(0, 0, 0), axis="y", sides=12):
    m.lathe([(6.5, -23), (8, -21), (8, 16)], at, "caution", axis, sides)
    m.lathe([(8.6, 15), (8.6, 24), (7, 25)], at, "steel", axis, sides)


def shells(m, side):
    m.block((9, 128, 20), (side * 33, 62, 50), "graphite", 2)
    for i in range(6):
        shell(m, (side * 36, 11 + i * 20.4, 50), "z", 8)
    m.block((13, 126, 8), (side * 38.5, 62, 47), "rubber", 1)


def kl228():
    m = Gun("kl228", light=AMBER_LIGHT)
    m.grip()
    m.hull("-80,32,12,40 -60,42,0,40 130,42,0,40 160,36,16,40 340,36,16,40", "graphite", 2, 6)
    m.slab("-40,4 -34,18 96,18 102,4", 45, "grey")
    m.hull("-98,50,22,54 -68,58,20,88 160,60,20,92 196,56,30,80", upper=12)
    m.hull("-30,34,80,90.5 140,34,80,93.6 152,28,80,93", "accent", 3, 1)
    m.top_slots(-10, 8, 18, (16, 5))
    m.counter(-88, 78, 38)
    shells(m, 1)
    m.turned("26,180 26,330", AXIS, "grey", 14)
    for y in (216, 246, 276):
        m.tube(30, 11, (0, y, AXIS), sides=14, bevel=1.5)
        m.turned([(27, y - 12), (28.6, y - 5)], AXIS, "glow", 14)
    m.slab("164,86 180,100 350,100 372,92 340,84", 13, "graphite")

    # the mouth is a rounded square, wider than high
    at = (0, 0, AXIS)
    m.hull("296,62,-29,29 340,72,-35,35 396,104,-50,50 446,142,-66,66", "shell", 24, 24, at, bevel=1.4)
    m.hull("384,101,-49.2,49.2 396,108,-52,52 412,120,-57,57", "accent", 24.6, 24.6, at)
    m.hull("440,146,-68,68 448,154,-72,72 468,154,-72,72 474,144,-67,67", "graphite", 27, 27, at, bevel=1.4)
    m.hull("470,124,-57,57 474.6,124,-57,57", "hole", 22, 22, at, bevel=0)
    for _, s, c in around(8, 22.5):
        m.hoop("9,472 14,472 13,480 10,480", (s * 41, 0, AXIS + c * 38), "steel", sides=8)
        m.turned("10,472 10,476", AXIS + c * 38, "glow", 8, s * 41)
    m.spot("Muzzle", (0, 480, AXIS))
    m.slab("446,124 452,136 460,136 466,124", 4, "graphite", bevel=.5)
    m.block((2.6, 1, 4), (0, 450, 133), "glow")
    m.turned("9,110 9,400", 4, "steel", 8)

    m.part("Slide", (0, 272, -20))
    m.hull("200,50,-12,22 216,58,-28,24 322,58,-28,24 342,50,-10,18", "accent", 5, 12)
    for i in range(5):
        m.block((62, 8, 28), (0, 229 + i * 20, 1), "rubber", 1.6, (-14, 0, 0))
    m.handle(272, -24, 62, -8)
    m.part("Base")

    m.slab("-80,18 -80,56 -130,50 -230,42 -246,-62 -210,-58 -144,4", 39, chamfer=6)
    m.slab("-226,48 -250,48 -268,-68 -242,-70", 45, "rubber", 5)
    m.hull("-218,42,26,47 -126,42,34,54 -116,40,44,53", "accent", 6.5, 1)
    m.slots(-210, -2, 3, 13, (5, 26))
    m.label("KL228", -38, 52, 10)
    m.seam("-76,34 -12,34 -6,28")
    m.screws("166,42 166,68 -228,-46 -110,30 84,11 -26,11")
    return m


def magazine():
    m = Gun("kl228_magazine", 256, origin=(-36, 62, 50))
    shells(m, -1)
    return m


def loose_shell():
    m = Gun("kl228_shell", 128)
    shell(m)
    return m


export(kl228(), has_levels=True)
export(magazine())
export(loose_shell())
