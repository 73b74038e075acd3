"""Two camps face each other across a frozen lake, each with a base. One more is on the lake's island, under the bones
of a leviathan; the other two are on the ridges at its sides. North and south mirror each other."""

import itertools
import math
from dataclasses import replace

import numpy as np

import intruders
import modes
from biomes import Cliffs, Horizon, Scatter
from level import Level
from regions import NOWHERE, Region, Way, box, disc, ripple, turned
from snow_biome import (BLUE, COMBED, DOWNWIND, GLACIER, PEAKS, RED, SERACS, STRATA, YELLOW, ice_walls, pines, put_cargo, put_station,
                        undergrowth)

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
# Its foot ends before the ribs, which stand in the lake.
ground.plateau(disc((0, 0), 11).rough(.7, 9), ISLAND, edge=4.5)
ways, climbs = [], NOWHERE
for side in (-1, 1):
    ground.plateau(box((side * 61, 0), (22, 38), corner=9).rough(1, 9), RIDGE, edge=3.5)
    ground.lift(disc((side * 24, -50), 4).rough(1, 7), 3.5, edge=7)
    ways.append(ground.lane([(side * 12, -62), (side * 36, -60), (side * 56, -42), (side * 61, -16)], [8, 8, 7, 8], [.8, 1, 3, RIDGE]))
    climbs |= ground.lane([(side * 33, -24), (side * 45, -14), (side * 52, -3)], 5, [LAKE, 3.5, RIDGE], edge=2)
    ground.keep_clear(disc((side * 61, 0), 12) | (ways[-1].grown(2) & box((0, -61), (90, 15))))
ground.plateau(disc(CAMP, 12), .8, edge=4)
ground.reshape(lambda x, z, before: np.where(z > 0, before[::-1], before))
ground.keep_clear(disc(CAMP, 14).mirrored() | disc((0, 0), 13) | ground.clear.mirrored())

for x in (-1, 1):
    for z in (-1.5, 1, 3.5):
        ground.tracks(Way([(x * 60, z * .6), (x * 53, z), (x * 46, z * 2)], 1), .7, (.74, .82, .95))
    ground.paint("road", Way([(x * 4, 12), (x * 7, 3), (x * 6, -4), (x * 3, -12)], 2.4).rough(.5, 4), 1.5)
ground.paint("ice", lake.grown(.5) - ground.above(LAKE + .12), 1.2)
# The wind has left snow on it, in long streaks.
ground.paint("snow", lake & Region(lambda x, z: (ripple(turned(x, z, -DOWNWIND)[0], turned(x, z, -DOWNWIND)[1] / 6, 3.4, 9) + .8) * 2), 1.5, .9)
for side in (-1, 1):  # Snow has drifted along the ribs that stand in the lake.
    ground.paint("snow", Way([(x + 1, side * (8.5 + 7.1 * math.cos((x + 3.7) / 15))) for x in range(-24, 19, 3)], .9).rough(1, 4), 1.4)
ground.paint("snow", disc((-38.4, 0), 1.6).rough(1, 3), 1.2)
for side in (-1, 1):  # And along the jaws of the skull.
    ground.paint("snow", Way([(25, side * 3.4), (28, side * 3.7), (32, side * 3.5), (36, side * 2.9), (40, side * 1.8), (42.8, 0)], 3).rough(.9, 3), 1.6)
# Here all enter the lake on their way to the ridges, from whichever side they come.
for east, north in itertools.product((-18, 18), (-44, 44)):
    ground.keep_clear(disc((east, north), 9))
for way in (Way([CAMP, (0, -46)], 6), *(way.grown(-1.5) & box((0, 0), (180, 76)) for way in ways)):
    ground.paint("road", way.rough(.6, 5).mirrored(), 2)

# ---- What stands there

# Its ribs leave two ways past the middle gate, equally far from the line between the camps: what misses somebody who comes
# through them may hit the gate behind.
level.piece("Leviathan", (1, LAKE, 0))
COVER = [("Ice block", (-9, -30), 20, 1.3), ("Ice blades", (12, -26), 70, 1.4), ("Strata 2", (24, -32), 100, .5), ("Serac 3", (-25, -22), 40, .7),
         ("Ice blades", (-19, -38), 200, 1), ("Ice block", (3, -41), 80, .9), ("Strata 1", (40, -32), 100, .75), ("Strata 3", (-41, -35), 100, .6),
         ("Ice blades", (25, -17), 10, .9), ("Strata 2", (24, -50), 100, .8), ("Strata 3", (-24, -50), 100, .8),
         ("Strata 3", (27.5, -54), 100, .55), ("Strata 1", (-27.5, -54), 100, .55), ("Slate boulder", (54, -11), 90, .8),
         ("Slate boulder", (-54, -11), 90, .8), ("Ice blades", (-34, -70), 0, 1.5)]
for template, place, turn, scale in COVER:
    for at, way in zip(both(*place), (turn, 180 - turn)):
        level.piece(template, at, way, scale=scale)
for side, colour in [(1, BLUE), (-1, RED)]:
    put_station(level, (25, -71 * side), 90 + 200 * side)
    put_cargo(level, (-23, -69 * side), 90 - 20 * side, colour, YELLOW, colour)
    for x in (-7, 7):
        level.piece("Barrier", (x, -54 * side), x * 2 * side)
    for place, turn in [((-9.5, -57), 15), ((9.5, -57), -15), ((-5.5, -76), 0), ((5.5, -76), 0)]:
        modes.paint_side(level.piece("Standard", (place[0], place[1] * side), turn if side > 0 else 180 - turn), int(side < 0))
    for place in [(-4.5, -50), (4.5, -50), (-48, -56), (48, -56), (-66, -14), (66, -14)]:
        level.piece("Road lamp", (place[0], place[1] * side)).set("Lamp", "Light", colour=[1, .55, .22], strength=230, range=13)

# By these one knows north from south, wherever one is.
level.piece("Light tower", (-26, 92), seated=False)
level.piece("Radio dish", (30, -93), 30, scale=1.3, seated=False)
# Plants hold on where snow gathers: on the island, beside the deposits that both want, and along the edges of the ridges.
gardens = [(-9, 5.5), (-7.5, -7.5), (3, 10.5), (8.5, -6.5), (10.5, 3.5)]
gardens += [at for place in [(-47, -41.5), (46, -38.5), (-38, -49.5), (37, -48.5)] for at in both(*place)]
gardens += [(x * side, z) for side in (-1, 1) for x, z in [(49.5, 5), (50, -6.5), (51.5, 9.5), (53, -11.5), (70, 9), (70, -10)]]
for x, z in gardens:
    # Lanterns stay below the eyes of who fights beside them.
    for number, (plant, scale) in enumerate([("Lantern pod", .6), ("Flame reed", 1.25), ("Rime fan", 1.1), ("Flame reed", .95)]):
        level.piece(plant, (x + number % 2 * .8 - .3, z + number * .5 - .7), COMBED[0] + number * 9, scale=scale)

# Who returns on a ridge overlooks the lake.
overlooks = box((0, 0), (110, 17))
# Ice beside a climb would narrow it on one side only, and the other would have the longer way.
level.cliffs = [*ice_walls(~overlooks - climbs.grown(4).mirrored()), Cliffs(SERACS, .4, (.55, .85), (1, 1.5), .9, higher=3, where=overlooks)]
# Both sides fight along the shores, where taller lanterns hid the lake.
plants = [replace(one, scale=(.5, .8)) if "Lantern pod" in one.props else one for one in undergrowth(field - lake, 1.5)]
level.scatter = [Scatter(SERACS, .5, (.8, 2), company=2, leans=0, where=~field.grown(5)),
                 Scatter(STRATA, 2.2, (.7, 1.6), company=2, leans=0, drift="scree", turns=COMBED, where=field.rim(14)),
                 pines(7, ~field.grown(-5)),
                 Scatter(["Slate boulder"], .9, (.5, 1), company=2, drift="scree", where=field - lake.grown(3)),
                 Scatter(["Ice splinters"], 16, (.7, 1.8), company=3, where=lake.rim(9)), *plants]
level.horizon = [Horizon(["Iceberg"], 17, (25, 230), (.7, 1.7)), Horizon(PEAKS, 4, (240, 280), (.6, .8))]
level.light(sun=(17, 262), colour=[1, .76, .5], strength=7.5, planet=(21, 285, {"size": 34, "colourMap": "planets/pale.jpg", "haze": .55, "lightFrom": [.6, .2, -.8]}),
            air={"sky": "", "sunHaze": .7, "skyTop": [.16, .42, .62], "skyHorizon": [.98, .76, .6], "ground": [.62, .72, .84], "clouds": .4,
                 "ambientLight": .9, "fog": .0026, "saturation": 1.1, "contrast": 1.1, "bloom": .16})

# ---- The match

# The land is a mirror, and so are the places: turned about, one side went round the leviathan by the other way, and what
# missed it there hit its gate.
south = level.starts((0, -64))
starts = [south, level.marks("Start", [(start.at[0], -start.at[-1]) for start in south], 180)]
safe = [level.deposit(at) for place in [(-14, -72), (14, -72)] for at in both(*place)]
contested = [level.deposit(at) for place in [(-42, -44), (42, -44)] for at in both(*place)]
# Its sign stands above that of the camp behind it.
# Turned so that its button, too, is as far from the one side as from the other.
middle = level.base((0, 0), 63.4, change={"TargetGateUI": {"position": [0, 14.5, 0]}})
level.stage(middle, starts[0], deposits=safe + contested, drops=both(0, -54))
for at, turn in zip(LOOKOUTS, (90, -90)):
    level.stage(level.base((at[0] * 1.05, 0), turn), level.starts((at[0] * .86, 0), turn))
# One at each camp, which is guarded: who would hold them all has to storm the rivals' own too.
camps, guards = [], []
for team, (at, turn, start) in enumerate(zip(both(0, -75), (0, 180), starts)):
    camps.append(level.base(at, turn))
    level.stage(camps[-1], start)
    for x in (-11, 11):
        guards.append(level.put("Turret", (x, at[1] * .84), turn).set("VRTurretController", teamId=team, structureActive=True))
level.sides(*starts)
modes.supremacy(level)
# Between equals, the usual ones outlasted half of all lives here.
level.hub("GameControllerCTF", guards=guards, gateHealth=3000)
modes.versus(level, camps, [at for place in [(-36, -59), (57, -38), (36, -59), (-57, -38)] for at in both(*place)])
# Like the starts, they look at the lake and not at the rim.
for mark in level.group("Places").children:
    if mark.name.startswith("Return") and mark.at[1] > 0:
        mark.turn = 180
intruders.let_in(level, [(33, LAKE, 0), (-33, LAKE, 0)])

level.view("Camp", (3, -58), (0, 7, 0))
level.view("Ridge", (-50, -6), (0, 6, -4))
level.view("Lake", (36, -26), (8, 8, 0))
level.card((44, 6, -30), (2, 9, -8), 52)
level.write()
