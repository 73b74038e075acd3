"""Two camps face each other across a frozen lake. One base is on its island, under the bones of a leviathan; the
other two are on the ridges at its sides. North and south mirror each other."""

import numpy as np

from level import Level
from regions import Way, box, disc
from snow_biome import GLACIER

RIM, RIDGE, ISLAND, LAKE = 8, 8, 1.6, -1
CAMP, LOOKOUTS = (0, -68), [(-62, 0), (62, 0)]

level = Level("Icefield", GLACIER, size=2, height=RIM)
ground = level.ground


def both(x, z):
    return (x, z), (x, -z)


# ---- The land

ground.roughen(1.5, 30)
field = box((0, 0), (160, 162), corner=52).rough(2, 16)
ground.plateau(field, .6, bumps=.5)
ground.dunes(1.1, 13, where=field.grown(-2), edge=3)
lake = box((0, 0), (84, 88), corner=36).rough(3.5, 22, 4)
ground.plateau(lake, LAKE, edge=7)
ground.plateau(disc((0, 0), 11).rough(1, 9), ISLAND, edge=8)
ways = []
for side in (-1, 1):
    ground.plateau(box((side * 61, 0), (22, 38), corner=9).rough(1, 9), RIDGE, edge=3.5)
    ground.lift(disc((side * 24, -50), 4).rough(1, 7), 3.5, edge=7)
    ways.append(ground.lane([(side * 12, -62), (side * 36, -60), (side * 56, -42), (side * 61, -16)], [8, 8, 7, 8], [.8, 1, 3, RIDGE]))
    ground.lane([(side * 33, -24), (side * 45, -14), (side * 52, -3)], 5, [LAKE, 3.5, RIDGE], edge=2)
    ground.keep_clear(disc((side * 61, 0), 12))
ground.plateau(disc(CAMP, 12), .8, edge=4)
ground.reshape(lambda x, z, before: np.where(z > 0, before[::-1], before))
ground.keep_clear(disc(CAMP, 14).mirrored() | disc((0, 0), 13) | ground.clear.mirrored())

ground.paint("ice", lake.grown(.5) - ground.above(LAKE + .12), 1.2)
for way in (*ways, Way([CAMP, (0, -48)], 8)):
    ground.paint("road", way.grown(-1.5).rough(.6, 5).mirrored(), 2)

# ---- The match

starts = [level.starts(at, turn) for at, turn in zip(both(0, -64), (0, 180))]
safe = [level.deposit(at) for place in [(-14, -72), (14, -72)] for at in both(*place)]
contested = [level.deposit(at) for place in [(-42, -44), (42, -44)] for at in both(*place)]
level.stage(level.base((-2, 0), 90), starts[0], deposits=safe + contested, drops=both(0, -54))
for at, turn in zip(LOOKOUTS, (90, -90)):
    level.stage(level.base((at[0] * 1.05, 0), turn), level.starts((at[0] * .86, 0), turn))
level.sides(*starts)

level.view("Camp", (4, -62), (0, 7, 0))
level.view("Ridge", (-54, -10), (0, 4, 2))
level.view("Lake", (26, -16), (-10, 7, 4))
level.card((34, 5, -36), (-4, 8, 0))
level.write()
