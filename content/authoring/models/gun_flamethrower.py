"""The flamethrower: a glowing tank under a finned barrel, and a hooded nozzle with its pilot pipe."""

from armourer import Weapon
from gunsmith import AMBER_LIGHT, export

AXIS, TANK = 52, -42


def body(m):
    m.grip()
    m.hull("-84,30,12,40 -60,40,0,40 130,40,0,40 200,34,12,36 400,30,10,30", "graphite", 2, 6)
    m.slab("-44,5 -38,20 92,20 98,5", 43, "grey")
    m.hull("-108,50,24,60 -78,58,20,88 110,60,20,94 190,58,22,86 232,48,30,74", upper=12)
    m.hull("-34,61.5,66,91.5 90,63,66,96 118,63,76,95", "accent", 12.5, 1)
    m.top_slots(-14, 6, 18, (18, 5))
    m.counter(-92, 82, 38)
    m.turned("10,-178 22,-174 26,-164 26,-118 20,-112", 34, "caution", 12)
    m.turned("28,-124 28,-104", 34, sides=12)
    m.tube(18, 65, (0, 186, 54), "graphite", "x", 12, 2)
    m.tube(13, 67, (0, 186, 54), "glow", "x", 12, 1)
    m.block((68.5, 3, 14), (0, 188, 58), "hole", turn=(-30, 0, 0))
    m.bolt_handle(132, 46, 60, 60)
    m.slots(-66, 46, 3, 10, (4, 18))
    m.slots(-20, 44, 5, 14, (7, 12), "caution")
    m.screws("-52,11 84,12 -30,12 214,40 -90,36")
    m.seam("-30,26 -22,32 40,32")
    m.handle(356, 8, 70, -10)


def tank(m):
    m.turned("14,108 34,114 47,134 48,158", TANK, "shell", 18)
    m.turned("48,238 47,262 34,282 14,288", TANK, "shell", 18)
    m.turned("43,156 43,240", TANK, "glow", 18)
    m.cage(8, 45, (13, 80, 6), (0, 198, TANK), start=22.5)
    for y in (158, 238):
        m.tube(51, 13, (0, y, TANK), sides=18, bevel=2)
        m.block((26, 16, 24), (0, y, 10), "grey", 1)
    m.turned("10,284 10,300", TANK, "steel", 8)
    m.hose([(0, 296, TANK), (0, 308, TANK + 10), (0, 306, 14)], 6, steps=3, sides=6)


def nozzle(m):
    m.turned("17,220 17,420", AXIS, "glow", 10)
    for i in range(8):
        m.tube(25 + i * 1.2, 11, (0, 250 + i * 20, AXIS), "steel" if i % 2 else "graphite", sides=12, bevel=2)
    m.turned("24,400 40,420 44,468 30,540 22,540 18,500", AXIS, sides=14)
    m.turned("19,498 19,512", AXIS, "glow", 10)
    m.hull("398,44,74,86 424,62,76,104 496,62,74,100 560,36,72,80", upper=13)
    m.top_slots(440, 3, 18, (20, 6))
    for i in range(3):
        m.block((88 - i * 1.5, 7, 15), (0, 442 + i * 15, AXIS), "glow", turn=(-16, 0, 0))
    m.hose([(0, 398, 18), (0, 460, 0), (0, 525, 4), (0, 553, 23)], 4.5, "caution", 3, 6, 0)
    m.spot("Muzzle", (0, 550, AXIS))


flamethrower = Weapon("flamethrower", 1024, AMBER_LIGHT)
for build in (body, tank, nozzle):
    build(flamethrower)
export(flamethrower)
