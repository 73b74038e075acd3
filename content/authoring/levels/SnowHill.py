"""Three stations ring a hill, and the dish on its summit overlooks them. The swarm comes out of the four corners."""

from dataclasses import replace

import numpy as np

import modes
from biomes import Cliffs, Scatter
from level import Level
from regions import NOWHERE, Way, box, disc, heading, patches, turned
from snow_biome import (BLUE, COMBED, DOWNWIND, RED, SNOW, STRATA, UPRIGHT, WALLS, YELLOW, before, heap_drifts, ice_walls, let_it_snow, pines,
                        put_cargo, put_station, slate_walls, undergrowth)
from swarm import BOMB, BRUTE, CLUSTER, CORRUPTOR, DRAKE, DROID, DRONE, FLYER, FORKTAIL, LEAPER, MANTIS, REAVER, RUNNER, STRIDER
from waves import Wave, tuned

RIM, SHOULDER, SUMMIT = 11, 7, 16
BEARINGS = (180, 300, 60)
MIDDLE, DISH = (0, 0), (-3, 14)

level = Level("SnowHill", SNOW, size=2, height=RIM)
ground = level.ground


def around(bearing, far):
    return turned(0, far, bearing)


# ---- The land

ground.roughen(3.2, 30)
ground.roughen(14, 110, where=~box(MIDDLE, (300, 300), corner=90), edge=70, crests=True)
valley = disc(MIDDLE, 64).rough(3, 20)
for bearing in BEARINGS:
    valley |= disc(around(bearing, 58), 22).rough(1.5, 12)
ground.plateau(valley, 0, bumps=.7)
heap_drifts(ground, valley)
ground.plateau(disc(MIDDLE, 27).rough(3, 16, 1), SHOULDER, edge=17, bumps=.8)
ground.plateau(disc((0, 2), 18).rough(1.5, 11, 2), SUMMIT, edge=5)
for bearing in BEARINGS:
    ground.ridge([around(bearing + 62, 30), around(bearing + 60, 46), around(bearing + 58, 70)], 20, [3, 6, 8], seed=bearing)
# Meltwater has frozen on its way down, right below the summit's gate as one looks up from each station.
streams = NOWHERE
for bearing in BEARINGS:
    streams |= Way([around(bearing + turn, far) for turn, far in [(2, 17), (-3, 25), (8, 33), (-5, 40), (0, 46)]], [5, 4.5, 5.5, 7, 11])
ground.lift(streams.rough(.8, 6), -.9, 3)
# The wind has combed what lies between the ways.
ground.dunes(.75, 8, DOWNWIND, disc(MIDDLE, 48) - disc(MIDDLE, 22), 4)
ring = ground.lane([around(bearing, 53 if bearing % 120 else 55) for bearing in range(0, 361, 30)], [7, 9, 10, 9] * 3 + [7],
                   [1.5, .8, .5, .8] * 3 + [1.5], edge=3.5)
climbs = [ground.lane([around(bearing + turn, far) for turn, far in [(14, 50), (28, 38), (56, 30), (88, 23), (104, 12)]],
                      7, [.6, 3.5, 8, 13.5, SUMMIT], edge=3) for bearing in BEARINGS]
# Whoever heads straight for a climb finds banks that bear them, not snow that looks so.
for bearing, climb in zip(BEARINGS, climbs):
    ground.reshape(lambda x, z, before: np.maximum(before, climb.measure(x, z)[2]), climb & disc(around(bearing + 42, 33.5), 9.5), edge=8)
ground.soften(4, disc(MIDDLE, 46) - disc(MIDDLE, 35))
GULLIES = {"South-west": [(-38, -38), (-54, -46), (-58, -62), (-72, -70)], "North-west": [(-26, 47), (-34, 64), (-52, 72), (-70, 70)],
           "North-east": [(26, 47), (36, 64), (52, 73), (70, 70)], "South-east": [(38, -38), (46, -55), (62, -58), (71, -71)]}
gullies = [ground.lane(points, [11, 8, 9, 17], [.8, 1.5, 2, 2.5], rough=.8) for points in GULLIES.values()]
for gully in gullies:
    ground.wear(8, gully.grown(16) - disc(MIDDLE, 48))
    # Its walls keep away from the way, so that rocks have room before them.
    ground.reshape(lambda x, z, before: np.minimum(before, gully.measure(x, z)[2]), gully.grown(2.4) - disc(MIDDLE, 52), edge=1.5)
# Beside the ring, the ridges end in walls with room for ice, not in heaps of snow too steep to climb.
for bearing in BEARINGS:
    ground.plateau(disc(around(bearing + 60, 58), 8).rough(1, 7), 1.4, bumps=.3)
    ground.wear(12, disc(around(bearing + 60, 63), 11))
for bearing in BEARINGS:
    ground.plateau(disc(around(bearing, 61), 13), .6, edge=4)
    ground.keep_clear(disc(around(bearing, 58), 15))
ground.keep_clear(disc(MIDDLE, 15))

level.weather_ground()
for way in (ring, *climbs):
    ground.paint("road", way.grown(-1.5).rough(.6, 5), 2)
    ground.tracks(way, colour=(.72, .8, .9))

ways = ring | climbs[0] | climbs[1] | climbs[2]
ground.paint("ice", streams.rough(.7, 5) - ways.grown(-1), .8)
ground.stain((.62, .78, .92), streams.grown(-1) - ways, 2)
ground.paint("scree", (disc(MIDDLE, 49) & patches(11, .6, 4)) - disc(MIDDLE, 19) - ways.grown(-.5), 3, .6)

# A fighter has come down beside the first station, ploughed through the snow and run into the hill's foot.
EAGLE, COURSE = (10, -41.5), 28


def along_course(far, aside=0):
    return tuple(np.add(EAGLE, turned(aside, far, COURSE)))


bed = Way([along_course(-6), along_course(4.5)], 9)
ground.plateau(bed.rough(.6, 5), 1.1, edge=3)
ground.paint("snow", bed.grown(1.5), 2)
furrow = Way([along_course(-10), along_course(-3)], 2.4)
ground.lift(furrow, -.5, 1.5)
ground.stain((.66, .76, .9), furrow.rough(.4, 2), 1)
for side in (-3, 3):
    ground.lift(Way([along_course(-9, side), along_course(-4.5, side)], 1).rough(.3, 3), .5, 1.6)
ground.lift(disc(along_course(5.8), 1.5).rough(.3, 3), 1.3, 2.4)
ground.keep_clear(bed)

# ---- What stands there

# Rocks stand below its bowl too, but not at its foot.
level.piece("Radio dish", (DISH[0], SUMMIT, DISH[1]), 140, scale=1.3)
ground.keep_clear(disc(DISH, 7))
for bearing, colours in zip(BEARINGS, [(YELLOW, BLUE, RED), (RED, RED), (BLUE, YELLOW, YELLOW)]):
    put_station(level, around(bearing + 14, 68), bearing + 165)
    put_cargo(level, around(bearing - 15, 61.5), bearing + 75, *colours)
    for turn in (-22, 24):
        level.piece("Barrier", around(bearing + turn, 57.5), bearing + 90)
    level.piece("Crate", around(bearing + 6, 70), bearing + 20)
level.piece("Crashed eagle", EAGLE, (-.5, COURSE, -4), seated=False)
ground.stain((.62, .64, .7), disc(along_course(-4), 2.4).rough(1, 3), 2.5)
level.row("Road lamp", ring, 28, 4.4)
for climb in climbs:
    level.row("Road lamp", climb, 18, -3.4, between=(.25, .95))

# Whoever comes to take a gate finds cover on the way, left by those who tried before.
for bearing, side in ((BEARINGS[1], -1), (BEARINGS[2], 1)):
    tank = around(bearing + side * 37, 49.5)
    ground.flatten(tank, 3.5)
    level.piece("Burnt tank", tank, bearing + side * 118, seated=False)
    ground.stain((.42, .42, .46), disc(tank, 4).rough(1.2, 4), 3)
    ground.stain((.62, .62, .68), disc(around(bearing + side * 24, 55), 2).rough(1, 3), 2)
    for turn, far in ((-31, 58), (-27, 51), (27, 51), (31, 58)):
        level.piece("Barrier", around(bearing + turn, far), bearing + 90)
for climb in climbs:
    for share, aside in ((.42, 2.2), (.6, -2.2), (.78, 2.2), (.9, -1.8)):
        level.piece("Barrier", climb.at(share, aside), climb.heading(share))

# Eggs glow in the gullies out of which the swarm comes, and flares warn of them.
for gully in gullies:
    ground.stain((.8, .74, .9), (gully - disc(MIDDLE, 56)).grown(-.5).rough(1.5, 7), 4)
    for share, aside in ((.62, 3.2), (.86, -5.2)):
        level.piece("Swarm roots", gully.at(share, aside), gully.heading(share) - 90 * (1 if aside > 0 else -1), seated=False)
    level.piece("Signal flare", gully.at(.42, -2.4), seated=False, lift=-.08)

# It fires at the sky, out of reach.
level.put("K2Cannons", (146, 2), -35, name="Battery").set("K2Cannons", recurrentShotTimer=19, recurrentLaserShotTimer=31)

CROWN = disc(MIDDLE, 34)
ICEFALLS = disc(around(0, 66), 20) | disc(around(125, 70), 22) | disc(around(250, 70), 18)
FROZEN = streams.grown(6)
level.cliffs = slate_walls(~ICEFALLS - CROWN) + ice_walls(ICEFALLS)
# Nothing rises before those who look down from the summit, or up to its gate.
level.cliffs += [Cliffs(WALLS, .4, (.8, 1.05), (.7, 1.1), .55, turns=14, where=CROWN - FROZEN),
                 Cliffs(WALLS, .25, (.45, .8), (.35, .6), .6, turns=14, where=CROWN - FROZEN),
                 Cliffs(WALLS, .72, (.9, 1.05), (.4, .62), .5, turns=14, where=CROWN - FROZEN),
                 Cliffs(UPRIGHT, .45, (.7, .95), (.7, 1.2), .7, where=CROWN & FROZEN),
                 Cliffs(UPRIGHT, .15, (.3, .6), (.35, .7), .8, where=CROWN & FROZEN)]
# One sees where to go, from the start and from the summit.
views = box((3, -38), (16, 30))
for bearing in BEARINGS[1:]:
    views |= Way([around(bearing, 20), around(bearing, 56)], 7)
views |= ways.grown(3)
# Only tall ones stand where one walks, on level ground: the others would hang their boughs before the eyes.
tall = replace(pines(24, valley - disc(MIDDLE, 30) - views), scale=(1.2, 1.7), slopes=(0, 12), company=0)
yards = disc(MIDDLE, 17)
for bearing in BEARINGS:
    yards |= disc(around(bearing, 60), 18)
# Groves and outcrops fill the flanks between the ring and the climbs.
flanks = disc(MIDDLE, 47) - disc(MIDDLE, 31) - views - FROZEN
BUTTON = disc((-2.2, -4.4), 3.5)  # of the summit's gate
level.scatter += [pines(12, ~valley), tall, *undergrowth(valley - BUTTON, 1.2, built_on=yards),
                  *undergrowth(disc(MIDDLE, 48) - BUTTON, 1.5, built_on=yards),
                  replace(pines(60, flanks), scale=(1, 1.6), patches=14),
                  Scatter([*STRATA, "Slate boulder"], 14, (.5, 1), company=2, leans=0, drift="scree", turns=COMBED, where=flanks),
                  Scatter(["Ice blades", "Ice block"], 26, (.5, 1.1), company=2, where=FROZEN.grown(1) - disc(MIDDLE, 20)),
                  Scatter(["Ice splinters"], 60, (.7, 1.8), (0, 50), company=2, where=FROZEN.grown(-3)),
                  # What has fallen off the walls lies at their feet.
                  Scatter(["Slate rubble"], 22, (.6, 1.5), (0, 42), in_hollows=True, company=1, leans=1, where=~ICEFALLS - CROWN)]
level.light(sun=(20, 292), colour=[1, .86, .67], strength=7.4, air={"sky": "cedar", "ambientLight": .95, "sunHaze": .4, "fog": .0024})
let_it_snow(level, "Light")

# ---- The match

WAVES = tuned([Wave("Tracks in the snow", [RUNNER], 14, .8, damage=-.2),
               Wave("Over the drifts", [RUNNER, LEAPER], 18, .7, damage=-.2),
               Wave("Wings on the wind", [FLYER, FLYER, RUNNER], 22, .6, damage=-.2),
               Wave("The lost garrison", [DROID, DROID, DRONE], 14, 1.1, damage=-.1),
               Wave("Avalanche", [RUNNER, BOMB, BOMB, CLUSTER], 36, .4, damage=-.2),
               Wave("The brute", [RUNNER, FORKTAIL], 48, .35, bosses=[BRUTE, BRUTE]),
               Wave("Siege", [LEAPER, MANTIS, MANTIS, STRIDER], 46, .35),
               Wave("Whispers", [RUNNER, RUNNER, LEAPER, FLYER, CORRUPTOR], 56, .3, bosses=[REAVER, BRUTE], damage=.1),
               Wave("Fire on the summit", [FLYER, LEAPER, FORKTAIL], 60, .3, bosses=[DRAKE], health=.1, damage=.1)],
              # So that who builds slowly can take the summit.
              spares=("Easy", "Normal"), Easy=(.55, -.2, -.3, .5), Normal=(.75, -.15, -.3, .67))
# After ten minutes on Easy, whoever still has only the first gate has done nothing for it, and meets as many as on Normal.
for wave in WAVES[-2:]:
    wave.rows = {**wave.rows, "Easy": wave.rows["Normal"]}
groups = [level.attack_group(name, points[-1]) for name, points in GULLIES.items()]


def hold(gate, turn, deposits, nest):
    level.stage(level.base(gate, turn), level.starts(before(gate, turn, 0, 13), turn), groups=groups, waves=() if level.stages else WAVES, nests=[nest],
                deposits=[level.deposit(at) for at in deposits], drops=[before(gate, turn, aside, 9) for aside in (-7, 7)])


for bearing in BEARINGS:
    hold(around(bearing, 66), heading(around(bearing, 66), MIDDLE), [around(bearing - 9, 71), around(bearing - 22, 45)],
         around(bearing + 8, 56))
hold((0, 0), 180, [(-12, 7)], (9, -5))
for bearing in BEARINGS[1:]:
    for turn, far in ((-21, 53), (19, 60)):
        level.put("AlienSentinel", around(bearing + turn, far), bearing)
level.put("AlienSentinel", (9, 9))
# They hold the first gate while the player is away for the next.
for side in (-9, 9):
    level.put("Turret", (side, -60)).set("VRTurretController", teamId=0, structureActive=True)
# Who holds the summit shoves these down upon whatever comes up.
for climb in climbs:
    for share, aside in ((.96, 2.6), (.98, 2.9)):
        level.put("Loose slate", climb.at(share, aside), aside * 99, lift=.3)
modes.domination(level, intervals=(70, 60, 50, 20), on_normal=4, all_gates=True)
# On Easy it is won within four minutes. More help would hold the first gate for who does nothing.
level.hub("Onslaught", after=50, squad=["CombatDroid"], mending=.005)
level.hub("GameControllerDomination", prize=2300)

level.view("Home", (8, -50), (-2, 14, 0))
level.view("Summit", (-4, -14), (-8, 2, -62))
level.view("Ring", around(26, 51), (50, 5, 34))
level.card((6.5, 3.6, -55.5), (1.5, 12, 0), 58)
level.write()
