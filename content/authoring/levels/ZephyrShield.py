"""Four generators on mesas feed the beam of the shield. A sheltered ring joins them the long way, and bare causeways
over a lagoon the short way. The swarm comes out of the four corners."""

from functools import reduce
from operator import or_

import numpy as np

import modes
from basalt import clad_walls
from biomes import Scatter
from level import Level
from regions import Way, box, disc, turned
from shallows import sink
from swarm import BOMB, BRUTE, CLUSTER, CORRUPTOR, DROID, DRONE, FLYER, FORKTAIL, LEAPER, MANTIS, REAVER, RUNNER, SCORPION, TANK
from waves import Wave, tuned
from zephyr_biome import GOLD, PARASOLS, ZEPHYR, around, far_ranges, light_well, overgrow, raise_tiers, spires, stair, tread

HEIGHTS, MESA, RING, BED = 11, 8, 2, -.55
MESAS, CORNERS, MIDDLE = (180, 270, 90, 0), (225, 315, 135, 45), (0, 0)

level = Level("ZephyrShield", ZEPHYR, size=4, height=HEIGHTS)
ground = level.ground

# ---- The land

ground.roughen(1.5, 40)
ground.roughen(22, 170, where=~box(MIDDLE, (460, 460), corner=90), edge=70)
floor = disc(MIDDLE, 140)
for bearing in CORNERS:
    floor |= disc(around(bearing + 4, 172), 22)
raise_tiers(level, floor, (10, 7))
ground.plateau(disc(MIDDLE, 66).rough(5, 24), BED, edge=6, bumps=.25)
ring = ground.lane([around(bearing, 126 + (0, 3, -4, -6, -2, 4)[bearing // 15 % 6]) for bearing in range(0, 361, 15)],
                   [9, 15, 24, 26, 22, 14] * 4 + [9], RING, edge=6, rough=1.5)
lanes = []
for bearing in MESAS:
    ground.plateau(disc(around(bearing, 84), 25).rough(2, 14, bearing), MESA, edge=5)
ground.plateau(disc(MIDDLE, 25).rough(1.5, 12), MESA, edge=6)
for bearing in MESAS:
    lanes += [ground.lane([around(bearing + side * 9, 90), around(bearing + side * 19, 103), around(bearing + side * 31, 119)],
                          [10, 8, 11], [MESA, MESA - 1.5, RING], edge=4) for side in (-1, 1)]
causeways = [ground.lane([around(bearing, 18), around(bearing, 68)], 7, MESA, edge=4.5, rough=1.3) for bearing in MESAS]
for bearing in CORNERS:
    lanes.append(ground.lane([around(bearing, 58), around(bearing + 4, 80), around(bearing - 2, 100), around(bearing, 118)],
                             [16, 9, 13, 14], [BED, 1, 1.5, RING], edge=5, rough=1))
    lanes.append(ground.lane([around(bearing - 3, 126), around(bearing - 5, 146), around(bearing + 1, 160), around(bearing + 5, 176)],
                             [14, 9, 11, 22], [RING, 2.5, 3, 3.5], edge=5, rough=1))
# Who falls off a causeway finds stairs on that side, which lead on to the base.
STAIRS = [(bearing, side) for bearing in MESAS for side in (-1, 1)]
for bearing, side in STAIRS:
    landing = box(turned(side * 8, 60, bearing), (12, 5), bearing)
    ground.plateau(landing, MESA, edge=2)
    ground.keep_clear(landing)
    stair(level, turned(side * 9.4, 38, bearing), bearing, MESA - 9, MESA, width=6, slope=.45)
for bearing in MESAS:
    # Straight down to the parapets: nobody may get caught between those and a slope.
    ground.lane([around(bearing, 38), around(bearing, 62)], 7, MESA, edge=1)
# The water runs into bays.
lagoon = disc(MIDDLE, 76)
beaches = reduce(or_, (disc(around(bearing + 2, 66), 8) for bearing in CORNERS))
ground.soften(4, beaches)
ground.roughen(.3, 13, beaches)
# Rocks may stand on the ring's verges.
ground.clear -= ring - ring.grown(-3) - reduce(or_, lanes)
for bearing in MESAS:
    ground.keep_clear(disc(around(bearing, 84), 20))
ground.keep_clear(disc(MIDDLE, 22))

level.weather_ground()
ground.paint("silt", ~ground.above(.2), 1)
shore = ground.above(.03).rim(.36) & lagoon
# Damp ground and small growth lie along the water's edge, which would be a bare line.
ground.stain((.42, .55, .6), lagoon - ground.above(.12), .4)
sink(ground, 0, lagoon)
tread(ground, Way(ring.knots[:, :2], np.minimum(ring.knots[:, 2], 14), winds=False), *lanes)
for bearing, causeway in zip(MESAS, causeways):
    ground.paint("basalt", disc(around(bearing, 84), 17).rough(2.5, 8))
    ground.paint("paving", causeway.grown(-.8) | box(around(bearing, 78.5), (13, 33), bearing) | box(around(bearing, 60), (26, 5), bearing), .5)
    # Nothing grows through the steps.
    for side in (-1, 1):
        ground.paint("basalt", box(turned(side * 9.4, 47, bearing), (10, 22), bearing))
ground.paint("paving", disc(MIDDLE, 20), .5)

# ---- What stands on it

level.piece("Lagoon", (0, 0, 0)).set("Model", name="shield_lagoon")
for bearing in range(20, 360, 45):
    level.piece("Basalt terrace", around(bearing + 4, 40 + bearing % 17), bearing, scale=(1.2, .5, 1.2))
level.piece("Shield beam", (0, MESA, 0))
level.piece("Light well", MIDDLE, scale=(6, 2.4, 6))
for bearing in range(0, 360, 90):
    level.piece("Shield pylon", around(bearing + 45, 19), bearing + 135, scale=4.6)
    level.piece("Shield pylon", around(bearing, 10), bearing + 90, scale=(1.5, 2.2, 1.5))
for bearing in MESAS:
    level.piece("Cleft gate", around(bearing, 64), bearing)
    level.piece("Ancient seal", around(bearing, 76))
    for side in (-1, 1):
        level.piece("Shield pylon", around(bearing + side * 4.6, 99), bearing + 90 + side * 90, scale=1.6)
        level.piece("Tooth wall", around(bearing + side * 13, 78), bearing + side * 70)
        light_well(level, around(bearing + side * 5, 70))
        level.piece("Cleft monolith", around(bearing + side * 12, 128), bearing + 90)
for bearing, side in STAIRS:
    light_well(level, turned(side * 14.6, 36.5, bearing), 110)
for bearing in CORNERS:
    # A lit gate shows from afar where the swarm comes out.
    level.piece("Cleft gate", around(bearing - 5, 146), bearing - 8)
    level.lamp(around(bearing - 5, 146), GOLD, 600, 28, lift=6)
    level.piece("Basalt terrace", around(bearing + 9, 123), bearing)
    level.piece("Hopper crystals", around(bearing - 8, 120), scale=1.4)
    level.piece("Parasol 2", around(bearing + 16, 50), bearing, scale=2.2)
    level.piece("Basalt terrace", around(bearing + 16, 50), bearing, scale=(.9, .35, .9))
# Nobody walks the ring in peace: the swarm has taken root at its corners, and watches the way from gate to gate.
WATCHES = [(239, 123), (121, 123), (329, 125), (31, 125)]
for turn, far in WATCHES:
    for side in (-1, 1):
        level.piece("Swarm roots", around(turn + side * 3, far + side * 8), turn + 90 + side * 90, seated=False)
    ground.stain((.72, .6, .8), disc(around(turn, far), 7).rough(2.5, 5), 4)
for turn, far, yaw in ((253, 136, 10), (105, 134, 200), (345, 135, 80)):
    level.piece("Shield pylon", around(turn, far), (80, yaw, 0), scale=2.1, lift=.6, seated=False)
for turn, yaw in ((214, 60), (147, 10)):
    level.piece("Burnt tank", around(turn, 121), yaw, seated=False)
    ground.stain((.5, .5, .5), disc(around(turn, 121), 4).rough(1.2, 4), 3)
spires(level, (around(245, 86), 1.8), (around(298, 86), 3.2), (around(291, 77), 1.8), (around(280, 152), 3), (around(262, 154), 2.2))
far_ranges(level, ((-225, 70), 1.3), ((-215, 190), 1.5))
for bearing in (28, 63, 116, 152, 206, 333):
    level.piece("Parasol 1", around(bearing, 82), bearing * 3, scale=3)

# ---- The match

WAVES = [Wave("Ripples", [RUNNER, RUNNER, LEAPER], 20, .7),
         Wave("Over the lagoon", [FLYER, FLYER, RUNNER], 24, .6),
         Wave("Stingers", [RUNNER, FORKTAIL, FORKTAIL], 22, .7),
         Wave("The first landing party", [DROID, DROID, DRONE], 14, 1, bosses=[BRUTE]),
         Wave("Seed pods", [BOMB, BOMB, CLUSTER, RUNNER], 22, .6, damage=.1),
         Wave("The ram", [LEAPER, MANTIS, RUNNER], 18, .8, bosses=[BRUTE, SCORPION], damage=.1),
         Wave("Long shots", [MANTIS, RUNNER, LEAPER, CORRUPTOR], 24, 1, bosses=[REAVER], damage=.1),
         Wave("Turned steel", [DROID, DRONE, DRONE, TANK], 18, 1.2, damage=.1),
         Wave("Eclipse", [FLYER, FLYER, LEAPER, FORKTAIL], 28, .6, bosses=[REAVER, BRUTE], damage=.2)]
# No striders: they would shell a gate from below its mesa, where nobody looks for them.
# The first come one by one, so that it is never quiet until the next wave. The others crowd in: who is still on the way
# when the next wave begins turns to another gate, and would never reach one.
for number, wave in enumerate(WAVES):
    wave.gap = (36 if number < 3 else 14) / wave.count
# Who builds slowly on Normal also has to hold each gate that they have taken.
tuned(WAVES, Easy=(.45, -.3, -.6, .34), Normal=(.45, -.3, -.6, .5))
NAMES = dict(zip(CORNERS, ("South-west", "North-west", "South-east", "North-east")))
groups = {bearing: level.attack_group(name, around(bearing + 5, 175)) for bearing, name in NAMES.items()}
# Who has taken more than the first gate finds the swarm on the ring: from the corners it is on its way for 40 seconds.
forward = {bearing: level.attack_group(f"{name}, ring", around(bearing + 1, 127)) for bearing, name in NAMES.items()}
for bearing in MESAS:
    level.stage(level.base(around(bearing, 94), bearing + 180), level.starts(around(bearing, 79), bearing + 180), waves=() if level.stages else WAVES,
                groups=[(forward if level.stages else groups)[(bearing + side) % 360] for side in (-45, 45)], nests=[around(bearing + 8, 82)],
                deposits=[level.deposit(around(bearing - 9, 72)), level.deposit(around(bearing + 40, 124))]
                + ([level.deposit(around(bearing + 10, 72))] if bearing == MESAS[0] else []),
                drops=[around(bearing + side, 87) for side in (-5, 5)])
for bearing in MESAS[1:]:
    for turn, far in ((-9, 75), (9, 75), (-12, 90), (12, 90)):
        level.put("AlienSentinel", around(bearing + turn, far), bearing)
for turn, far in WATCHES:
    level.put("AlienSentinel", around(turn, far), turn)
# Without them, who left at once for the next gate had lost this one, and the match, after two minutes.
for side in (-9, 9):
    level.put("Turret", (side, -88)).set("VRTurretController", teamId=0, structureActive=True)
modes.domination(level, intervals=(55, 55, 55, 38), on_normal=4)
level.hub("GameControllerDomination", prize=5800)
level.hub("WaveManager", gameStartCoolDown=1)

clad_walls(level, width=1.15)
overgrow(level, (disc(MIDDLE, 138) - ground.above(MESA + 1) - reduce(or_, causeways)) & ground.above(.15), .8)
level.scatter += [Scatter(["Basalt rubble"], 260, (.5, 1.1), where=shore),
                  Scatter(["Lantern reed", "Coral grass", "Coral grass"], 240, (.7, 1.3), leans=1, sinks=0, where=shore)]
level.scatter.append(Scatter(PARASOLS, 4, (1, 2), company=1, leans=0, where=disc(MIDDLE, 118) & ground.above(MESA + 1)))
level.view("Home", around(193, 68), (-10, 26, 0))
level.view("Ring", around(222, 122), (-113, 8, -41))
level.view("Generator", around(181, 62), (1, 13, -94))
level.card((19, 12, -66), (2, 34, 0), 62)
level.write()
