"""Night in a terraced crater, around the planet's glowing heart. The players hold the rim; three ramps wind down to
the hive."""

from dataclasses import replace

import modes
from basalt import clad_walls
from biomes import Scatter
from level import Level
from peak import Peak
from regions import box, disc, patches
from returning import returns
from swarm import BOMB, BRUTE, CLUSTER, CORRUPTOR, DROID, DRONE, FLYER, FORKTAIL, LEAPER, MANTIS, REAVER, RUNNER, STRIDER
from things import Thing
from waves import tuned
from zephyr_biome import CORE, GOLD, PARASOLS, around, at_hour, light_well, overgrow, spires, stair, tread

HEIGHTS, RIM, UPPER, LOWER, FLOOR = 36, 27, 18, 9, 0
RAMPS, MIDDLE = (180, 300, 60), (0, 0)

level = Level("ZephyrCore", CORE, size=4, height=HEIGHTS)
ground = level.ground

# ---- The land

ground.roughen(1.5, 40)
ground.roughen(40, 150, where=~box(MIDDLE, (450, 450), corner=120), edge=70, crests=True)
crater = disc(MIDDLE, 140).rough(4, 34) | disc(around(180, 136), 28).rough(2, 14)
ground.plateau(crater, RIM, edge=6, bumps=.4)
for number, (radius, height) in enumerate(((108, UPPER), (76, LOWER), (46, FLOOR)), 1):
    ground.plateau(disc(MIDDLE, radius).rough(3.5, 26, number), height, edge=5, bumps=.35)
# Even up to the ring around the pool, so that no floor shows through the lava.
ground.plateau(disc(MIDDLE, 11), FLOOR, edge=4)
ground.plateau(disc(MIDDLE, 5), -1.2, edge=2.5)
# Each ramp goes down a wall, along a terrace, and so on: (turn, distance, width, height).
COURSE = [(10, 128, 13, RIM), (19, 119, 10, RIM), (30, 108, 8, 22.5), (42, 97, 11, UPPER), (56, 90, 12, UPPER), (70, 77, 8, 13.5),
          (86, 65, 11, LOWER), (102, 59, 11, LOWER), (120, 47, 8, 4.5), (140, 33, 13, FLOOR)]
ramps = [ground.lane([around(bearing + turn, far) for turn, far, _, _ in COURSE], [row[2] for row in COURSE], [row[3] for row in COURSE],
                     edge=4, rough=.6) for bearing in RAMPS]
rounds = [disc(MIDDLE, radius).rim(7) for radius in (129, 96, 64)]
for way in rounds:
    ground.keep_clear(way)
lookout = box(around(180, 114), (10, 16), corner=3)
ground.plateau(lookout.grown(1.5), RIM)
ground.keep_clear(disc(around(180, 138), 21) | lookout | disc(MIDDLE, 38))
# The short way: from the lookout straight down to the heart.
STAIRS = [(-85, UPPER), (-59, LOWER), (-29, FLOOR)]
for foot, low in STAIRS:
    stair(level, (0, foot), 180, low, low + 9, slope=.45)
axis = box((0, -67), (11, 82))

level.weather_ground()
ground.paint("basalt", disc(MIDDLE, 78).rough(5, 16) - patches(20, .25, 5), 3)
tread(ground, *(way.grown(1) for way in rounds[:2]))
ground.paint("embers", disc(MIDDLE, 27).rough(6, 12) | (disc(MIDDLE, 112) & patches(46, .5, 7).rim(2.4).rough(1, 5)), 2)
tread(ground, *ramps, disc(around(180, 138), 17))
ground.paint("basalt", lookout.grown(1) | axis)

# ---- What stands on it

level.piece("Molten pool", (0, -.09, 0), scale=(7.4, 1, 7.5))
level.piece("Floating ring", (0, .12, 0), scale=(.86, .5, .86))
heart = level.piece("Crystal heart", (0, 44, 0))
for bearing in range(0, 360, 60):
    level.piece("Shield pylon", around(bearing + 50, 22), bearing + 140, scale=(2.6, 3.3, 2.6))
for bearing, ramp in zip(RAMPS, ramps):
    level.piece("Cleft gate", ramp.at(.1), ramp.heading(.1))
    for share in (.04, .38, .72):
        light_well(level, ramp.at(share, -6.2), 160)
    level.piece("Cleft monolith", ramp.at(.42, -9), bearing, scale=1.3)
    spires(level, (around(bearing - 26, 86), 1.2), (around(bearing + 62, 116), 1.5))
# None at 330 degrees, where the wall is too steep to carry it.
for bearing in (210, 90):
    spires(level, (around(bearing, 54), .9))
for foot, _ in STAIRS:
    for side in (-1, 1):
        light_well(level, (side * 7.4, foot + 2.5), 110)
for foot, low in STAIRS[1:]:
    for side in (-1, 1):
        # Plants hide the blunt ends of the parapets from who comes down.
        for template, aside, scale in (("Glow pipes", 5.2, 1.8), ("Lantern reed", 6.1, 1.5), ("Coral grass", 5.6, 1.6), ("Coral grass", 4.6, 1.3)):
            level.piece(template, (side * aside, low + 9 - .05, foot - 20.9 - aside % 1), aside * 90 * side, scale=scale)
# In the end they send light to a point above the heart, which lies to the right of each.
TIP, rays = (1.3, 10, 0), []
for bearing in range(15, 360, 30):
    size = 5.5 + bearing // 30 % 2 * 2
    # Their shadows would lie on the rim as one hard triangle each.
    pylon = level.piece("Shield pylon", around(bearing, 168), bearing + 90, scale=size).set("Model", castsShadows=False)
    rays.append(pylon.add(Thing("Ray", "Pylon ray", TIP, active=False)).set("ObjectShowEffect", endPoint=TIP).set(
        "WorldLine", points=[[0, 0, 0], [round(168 / size - TIP[0], 2), round(50 / size - TIP[1], 2), 0]]))
for side in (-1, 1):
    level.piece("Tooth wall", around(180 + side * 7, 133), side * 75)
    level.piece("Cleft monolith", around(180 + side * 4.5, 121), scale=1.1)
    level.lamp(around(180 + side * 4.5, 124), GOLD, 200, 24, lift=6)

# ---- The match

# The hive settles at each but once. Most of those that it can reach lie near its heart, so that a match ends there.
deposits = [level.deposit(around(bearing, far)) for bearing, far in [(174, 148), (186, 148), (148, 128), (226, 130), (196, 96),
                                                                    (218, 64), (338, 64), (98, 64)]]
deposits += [level.deposit(around(bearing + 50, 33), 1.6, 6000) for bearing in RAMPS]
starts = level.starts(around(180, 132))
level.stage(
    level.base(around(180, 150)), starts, deposits=deposits,
    drops=[around(180 + side, 141) for side in (-3, 3)],
    # None right above a ramp: who comes up there would face its whole brood before the nest itself.
    nests=[around(bearing, far) for bearing, far in [(350, 33), (110, 34), (300, 96), (50, 96), (352, 64), (230, 64), (108, 64), (84, 96), (324, 96)]],
    groups=[level.attack_group("Heart", around(200, 32)), level.attack_group("West", around(280, 129)), level.attack_group("East", around(90, 129))],
    # On Normal, who builds slowly has to leave the base to few guns.
    waves=tuned([Peak("Embers", [RUNNER, LEAPER], 14, 1.2, bosses=[BRUTE]), Peak("Updraught", [FLYER], 14, 1.2), Peak("Eruption", [BOMB, CLUSTER, LEAPER], 14, 1.2),
                 Peak("Those who came before", [DROID, DROID, DRONE], 12, 1.5), Peak("Wardens", [LEAPER, FORKTAIL, MANTIS], 13, 1.4, bosses=[BRUTE]),
                 Peak("Whispers", [CORRUPTOR, LEAPER, LEAPER, FORKTAIL], 14, 1.3),
                 Peak("The first swarm", [LEAPER, FLYER, FORKTAIL, STRIDER], 14, 1.3, bosses=[REAVER])],
                spares=("Easy", "Normal"), Normal=(.6, -.25, -.5, .5)))
returns(level, starts, [around(162, 128), around(206, 130)], around(180, 150))
# The first aliens come up out of sight, soon after the start; others arrive along the rim, until the hive attacks.
scouts = level.marks("Scout", [(-5, -78), (5, -78), (0, -75)] + [around(bearing, 129) for bearing in (236, 124, 276, 80, 284, 72)])
level.hub("GameControllerConquer", prize=2300)
modes.conquer(level, scoutPoints=scouts, initialMinerals=2000, nestHealth=800, maxUnits=20, skipVisitedSpots=True, attackGrowth=.3, attackPeriod=20, upgradeToL2Cost=1200)
# Corruptors come in waves only: those that nests breed would stand guard until nobody gets through alone.
level.as_map(playerHealth=100, maxSupply=40, extraInitialSpawners=6, larvaSpawnTime=150, conquerDisableCorruptors=True,
             minAttackPeriodRange=2, maxAttackPeriodRange=4)

# It goes down to the heart with the players.
WALKER = (6.8, -123.2)
ground.flatten(WALKER, 3)
level.put("RideableWalker", WALKER, -8, lift=.1)

# ---- The end of the war: the night draws in, the heart breaks free, and its light fells the swarm and brings the day.

FLARE, CROWN, LANDED, HOME = 1.7, 5.8, 11.6, 12
ARRIVAL = 8.5
finale = level.group("Finale")
sunrise = finale.add(Thing("Sunrise", active=False)).set(
    "Surroundings", sky="zephyr-sunrise", skyLight=1.35, ambientLight=2.8, fog=.002, fogThinning=.04, bloom=.24, sunHaze=.15, saturation=1.08)
sunrise.add(Thing("Sun", turn=(9, 162, 0))).set("Sun", colour=[1, .56, .28], strength=9, size=3.4)
sunrise.add(Thing("Second sun", turn=(40, 350, 0))).set("Sun", colour=[.62, .78, 1], strength=2.2, shadows=False)
music = finale.add(Thing("Music", active=False)).set("SoundSource", group="Music", clip="finale/sunrise", playWhenEnabled=True)
freed = finale.add(Thing("Freed heart", "Freed heart", heart.at, active=False))
wave = finale.add(Thing("Light wave", "Light wave", (0, 0, 0), active=False)).set("LightWave", reach=176, seconds=CROWN - FLARE + .3)
# The fleet comes in under the sun.
beyond = finale.add(Thing("Beyond", at=(140, 135, -600)))
fleet = finale.add(Thing("Flypast", "Flypast", (-75, 120, 400), 168, active=False)).set("MoveThisObject", targetPos=beyond)
# Its open ramp looks at the heart, with the sun behind that, and it stops before the edge of the level.
ship = level.put("ExtractionShip", (33, 25, -57), 330, "Ship home", active=False, change={"Pad": {"active": False}, "Sign": {"active": False}}).set(
    "ExtractionShipController", approach=[0, 70, -264], arrivalSeconds=ARRIVAL, lookout=[0, 35, -132])
finale.set("Finale", ship=ship, departure=HOME, cues=[
    {"second": 0, "comes": [music]},
    {"second": FLARE, "goes": ["/Air", "/Lighting/Shadows", "/Second sun", heart], "comes": [sunrise, freed, wave]},
    {"second": LANDED - ARRIVAL, "comes": [ship]},
    {"second": CROWN, "comes": [*rays, fleet]}],
    exposure={"keys": [{"time": 0, "value": 0}, {"time": FLARE - .1, "value": -2.2, "slopeIn": -1},
                       {"time": FLARE + .3, "value": -1.7, "slopeIn": 1.2, "slopeOut": 1.2}, {"time": 7.5, "value": 0}]})

clad_walls(level, width=1.2, bare=axis)
overgrow(level, crater - disc(MIDDLE, 50), .55)
# From above, red grass would outshout the units.
level.scatter = [replace(one, density=one.density / 4) if "Coral grass" in one.props else one for one in level.scatter]
level.scatter.append(Scatter(["Hopper crystals"], 2, (.7, 1.8), leans=0, turns=(0, 0), where=disc(MIDDLE, 80)))
level.scatter.append(Scatter(PARASOLS, 3, (1, 1.7), company=1, leans=0, where=disc(MIDDLE, 140) - ground.clear))
level.light(**at_hour("night", [.72, .84, 1], 4.2, skyLight=1.5, ambientLight=5, fog=.004, fogThinning=.035, bloom=.26))
# Paler than gold, in which the teal stone would look like mustard.
level.light(second_sun=(24, 20, [1, .84, .7], 2.3))
level.view("Rim", around(180, 110), (0, 26, 0))
level.view("Stairs", (0, -108), (0, 14, 0))
level.view("Ramp", ramps[0].at(.45), (0, 24, -20))
level.view("Floor", around(202, 37), (0, 20, 0))
level.card((-3, 31, -106), (12, 36, 0), 56)
level.write()
