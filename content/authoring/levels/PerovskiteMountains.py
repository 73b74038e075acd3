"""A ridge of crystal parts the players' valley from the hive's. Its saddle holds the richest deposits; a narrow cleft
in the west is the only other way."""

import numpy as np

import modes
from basalt import clad_walls
from level import Level
from peak import Peak
from regions import Way, box, disc, outline
from returning import returns
from swarm import BOMB, BRUTE, CLUSTER, FLYER, FORKTAIL, LEAPER, MANTIS, RUNNER, SCORPION, STRIDER
from waves import tuned
from zephyr_biome import ZEPHYR, around, at_hour, far_ranges, light_well, overgrow, raise_tiers, spires, tread

HEIGHTS, SHELF, SADDLE = 11, 3, 10
HOME, PASS, POOL = (-8, -140), (8, 0), (34, -92)
NESTS = [(-14, 142), (44, 130), (-48, 92), (28, 70), (-56, 34), (-20, 110), (-58, 8), (-30, 62), (50, 74), (14, 114), (17, 57), (-42, 138), (-54, 68)]

level = Level("PerovskiteMountains", ZEPHYR, size=3, height=HEIGHTS)
ground = level.ground

# ---- The land

ground.roughen(1.5, 36)
ground.roughen(36, 150, where=~box((0, 0), (290, 470), corner=80), edge=70, crests=True)
south = outline((-40, -162), (26, -160), (60, -126), (64, -72), (36, -44), (-24, -50), (-64, -60), (-62, -116)).rough(4, 22)
north = outline((-62, 44), (-16, 46), (44, 52), (66, 84), (60, 146), (14, 162), (-46, 154), (-66, 104)).rough(4, 22, 1)
raise_tiers(level, south | north | box((0, 0), (150, 90)), (12, 6))
ridge = Way([(-130, -16), (-40, -6), (40, 4), (130, 20)], 38)
ground.plateau(ridge.rough(5, 18, 2), 21, edge=7, bumps=1.5)
ground.plateau(south | north, 0, edge=7, bumps=.5)
ground.plateau(disc(HOME, 25).rough(2, 14), SHELF, edge=13)
ground.plateau(disc(POOL, 11).rough(3, 12), -.9, edge=7)
for at, radius, height in (((-22, -84), 10, 5), ((-1, 96), 11, 8), ((-44, 118), 6, 6), ((38, 118), 5, 5)):
    ground.plateau(disc(at, radius).rough(2, 10), height, edge=4)
saddle = disc(PASS, 20).rough(2, 12)
ground.plateau(saddle, SADDLE, edge=6)
lanes = [ground.lane([(-4, -122), (6, -98), (6, -72), (20, -52), (18, -32), (10, -14)], [14, 12, 12, 14, 9, 13], [SHELF, .3, .2, 1, 6, SADDLE], edge=5, rough=1),
         ground.lane([(6, 14), (-4, 32), (2, 54), (24, 76), (26, 104), (18, 134)], [13, 9, 14, 12, 10, 12], [SADDLE, 6, 1, .2, .2, .2], edge=5, rough=1),
         ground.lane([(-24, -124), (-46, -96), (-50, -62), (-62, -32), (-52, -6), (-60, 20), (-48, 50), (-28, 84), (-22, 128)],
                     [10, 9, 11, 8, 7, 8, 11, 10, 10], [SHELF - .5, .2, .3, 2, 3, 2, .3, .2, .2], edge=5, rough=.8),
         ground.ramp((-16, -108), (-21, -89), 6)]
ground.keep_clear(disc(HOME, 20) | disc(PASS, 17) | disc((-22, -84), 7))
# Here the heights are so low that one could climb out.
ground.lift(disc((15, 30), 9) - ground.clear.grown(3), 3.5, edge=3)

level.weather_ground()
ground.paint("basalt", (disc(PASS, 15) | disc(HOME, 13) | disc((-22, -84), 7)).rough(3, 9))
tread(ground, *lanes, disc(POOL, 17))
# A beach, wet where the water licks it.
ground.paint("silt", disc(POOL, 24) - ground.above(-.15), 1)
ground.stain((.6, .66, .72), disc(POOL, 24) - ground.above(-.36), .6)

# ---- What stands on it

level.piece("Lagoon", (0, 0, 0)).set("Model", name="mountain_pool")
for at, scale in (((29, -97), 1.1), ((41, -89), .9), ((36, -83), .6)):
    level.piece("Basalt terrace", at, at[0] * 20, scale=(scale, scale * .3, scale))
for number, turn in enumerate((20, 75, 130, 165, 205, 250, 300, 335)):
    level.piece("Glow pipes" if number % 3 else "Basalt rubble", [way + far for way, far in zip(POOL, around(turn, 13.5 + number % 2))], turn, scale=1.3)
spires(level, ((-32, -4), 5.2), ((42, 8), 6.4), ((-20, 16), 2.2), ((62, 2), 3.6), ((-80, -12), 4), ((80, 20), 4.4), ((-34, -26), 2), ((40, -20), 2.4),
       ((-26, -20), 1.2), ((30, 24), 1.8), ((62, -22), 1.5), ((-78, 14), 2.4), ((-1, 97), 2), ((50, -62), .9), ((-56, -128), 1.1),
       ((48, -132), .7), ((-44, 118), 1), ((56, 70), 1), ((-76, -78), 2), ((78, -100), 1.6), ((-78, 130), 2), ((70, 158), 2.2))
# The ancients have harnessed the crystal above the pass. It shows the way from all over the level.
for at, scale in (((48.7, 37, 9), 3), ((51.5, 53, 9), 2.2), ((55, 67, 9), 1.4)):
    level.piece("Floating ring", at, (0, 0, -17), scale=scale)
far_ranges(level, ((-150, -14), 1.2), ((160, 30), 1.35), ((-270, 0), 1.6), ((290, 60), 1.7), ((-90, 270), 1.3), ((110, 300), 1.6), ((60, -280), 1))
for at, scale in (((-4, -8), 1.6), ((21, 6), 1.3), ((14, -66), 1.5), ((-2, -104), 1.1), ((14, -112), 1.2), ((-6, 56), 1.5), ((34, 88), 1.3)):
    level.piece("Hopper crystals", at, scale=scale)
for at in ((-8, 9), (25, -3), (5, -2)):
    level.piece("Basalt terrace", at, at[0] * 20, scale=.7)
level.piece("Cleft gate", (18, -34), -5)
level.piece("Cleft gate", (-4, 32), 0)
for at, turn in (((-13, -119), -10), ((7, -123), 25), ((-20, -77), 10), ((-30, -131), -55)):
    level.piece("Tooth wall", at, turn)
for at in ((11, -48), (28, -48), (-42, -64)):
    ground.flatten(at, 1.5)
    light_well(level, at)
level.piece("Parasol 2", (46, -102), 200, scale=2.3)


def beside(nest, turn, far=8.5):
    return [way + more for way, more in zip(nest, around(turn, far))]


def turn_of_roots(nest, first):
    """The first one from there on at which they lie on even ground, and don't stick out of a wall."""
    def unevenness(turn):
        spots = [beside(nest, turn), beside(nest, turn, 5.5), beside(nest, turn, 11.5), beside(nest, turn - 20), beside(nest, turn + 20)]
        return np.ptp(ground.height(*np.transpose(spots)))
    return next(turn for turn in range(first, first + 360, 20) if unevenness(turn) < .7)


# Whoever has crossed the ridge sees whose valley this is.
for number, at in enumerate(NESTS):
    ground.stain((.62, .5, .78), disc(at, 11).rough(4, 8, number), 6)
    for first in (40, 200):
        turn = turn_of_roots(at, first + number * 47)
        level.piece("Swarm roots", beside(at, turn), turn + 180, seated=False)
# Nests bite, from the first to the last.
for at, turn in (((10, 64), 190), ((-38, 56), 150), ((-36, 106), 130), ((39, 105), 230)):
    level.put("AlienSentinel", at, turn)

# ---- The match

deposits = [level.deposit(at) for at in [(-22, -146), (8, -148), (-48, -76), (46, -72), (-44, 70), (46, 96), (-30, 140), (38, 140)]]
deposits += [level.deposit(at, 1.6, 6000) for at in [(-3, 3), (17, -6), (13, 11)]]
starts = level.starts((-7, -132))
level.stage(
    level.base((-8, -148)), starts, deposits=deposits, drops=[(-14, -138), (0, -138), (-16, -131)],
    nests=NESTS,
    groups=[level.attack_group("Far valley", (16, 132)), level.attack_group("Cleft", (-30, 80))],
    # So that who builds slowly gets through to the last nest on Normal.
    waves=tuned([Peak("Foragers", [RUNNER, LEAPER], 12, 1.4), Peak("Over the saddle", [RUNNER, LEAPER], 12, 1.4, bosses=[BRUTE]),
                 Peak("Over the ridge", [FLYER], 12, 1.4), Peak("Splinters", [LEAPER, BOMB, CLUSTER], 13, 1.3),
                 Peak("Miners", [FORKTAIL, RUNNER], 12, 1.5, bosses=[BRUTE]), Peak("Glint", [MANTIS, LEAPER], 12, 1.5, bosses=[SCORPION]),
                 Peak("Rockfall", [LEAPER, FLYER, FORKTAIL, STRIDER], 13, 1.4)],
                spares=("Easy", "Normal"), Normal=(.85, -.2, -.35, 1)))
returns(level, starts, [(30, -124), (-36, -112)], HOME)
# The first aliens come up out of sight, soon after the start; the farther ones arrive later, until the hive attacks.
scouts = level.marks("Scout", [(20, -58), (24, -55), (17, -54), (14, -8), (6, 8), (0, 44), (4, 56), (24, 78), (26, 96)])
level.hub("GameControllerConquer", prize=1900)
modes.conquer(level, scoutPoints=scouts, initialMinerals=1400, maxUnits=22, skipVisitedSpots=True, attackGrowth=.6, attackPeriod=20, upgradeToL2Cost=700)
level.put(None, None, name="Introduction").set("ConquerIntroController", levelName=level.name)
# Corruptors that nests breed would stand guard until nobody gets through alone.
level.as_map(playerHealth=100, maxSupply=40, extraInitialSpawners=7, larvaSpawnTime=150, conquerDisableCorruptors=True,
             minAttackPeriodRange=2, maxAttackPeriodRange=4)

# The ridge is no obstacle for who flies. What the ancients have left up there shines into both valleys.
PAD, SHRINE = (11, -137), (-13, -22.5)
for at, room in ((PAD, 8), (SHRINE, 6)):
    ground.flatten(at, room)
    ground.keep_clear(disc(at, room + 1))
level.piece("Landing plate", PAD, 20, scale=.8, lift=.03)
level.put("RideableDropship", PAD, -20, lift=.1)
level.piece("Ancient seal", SHRINE)
level.put("AlienArtifact", SHRINE, lift=1.2)
for side in (-1, 1):
    light_well(level, (SHRINE[0] + side * 5, SHRINE[1]), 160)

clad_walls(level)
# Nothing hides the first look.
overgrow(level, (south | north | saddle | lanes[2]) - box((-4, -118), (20, 28)), 1.15)
level.light(**at_hour("dawn", [1, .84, .68], 9, 2.2, skyLight=1.2, ambientLight=1.8, fog=.0024, fogThinning=.05, bloom=.18))
level.view("Home", (-4, -126), (4, 24, 0))
level.view("Saddle", (12, -14), (4, 14, 60))
level.view("Pool", (30, -113), (14, 18, -40))
level.card((24, 7, -120), (8, 30, 0), 56)
level.write()
