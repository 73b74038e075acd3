"""Up an avenue of monoliths, across a courtyard, through the temple's dark hall and up the stairs to its roof, where
the ship can land. All of it is walked. The swarm comes out of clefts on both sides."""

import itertools

import numpy as np

import modes
from basalt import clad_walls
from level import Level
from peak import Peak
from regions import Way, box, disc
from swarm import BOMB, BRUTE, DRAKE, DROID, DRONE, FLYER, FORKTAIL, LEAPER, MANTIS, REAVER, RUNNER, SCORPION
from waves import DIFFICULTIES, Wave
from zephyr_biome import GOLD, ZEPHYR, at_hour, light_well, overgrow, spires, stair, tread

AVENUE, COURT, HALL, ROOF = 0, 6, 12, 24
# The middles of the four stages, from south to north.
# From that of the hall, the ring of light around its beacon passes between the pillars.
LANDING, YARD, NAVE, TOP = (0, -140), (0, -30), (0, 49.5), (0, 146)

level = Level("ZephyrTemple", ZEPHYR, size=3, height=8)
ground = level.ground

# ---- The land

ground.roughen(1.5, 36)
ground.lift(box((0, 500), (2000, 1120)), 6, edge=30)
ground.lift(box((0, 500), (2000, 1000)), 7, edge=16)
ground.roughen(20, 160, where=~box((0, 0), (300, 480), corner=80), edge=70)
avenue = (box((0, -118), (42, 84), corner=10) | disc(LANDING, 26)).rough(3, 18)
court = box(YARD, (68, 52), corner=8).rough(1.2, 14)
precinct = box((0, 54), (48, 76))
ground.lift(box((0, 0), (250, 430), corner=60) - box((0, 0), (158, 342), corner=30).rough(2.5, 17), 8, edge=3)
ground.plateau(avenue, AVENUE, edge=7)
ground.plateau(precinct.grown(5) - box((0, 0), (200, 44)), ROOF - .2, edge=5)
ground.plateau(box((0, 128), (60, 72), corner=14) | disc(TOP, 22), ROOF, edge=4)
ground.plateau(box((0, 7), (76, 30), corner=6), HALL, edge=4)
ground.plateau(court, COURT, edge=6)
ground.plateau(box((0, 54), (40, 68)), HALL, edge=1.9)
ground.lane([(0, 84), (0, 90)], 9, HALL, edge=2)
ground.reshape(lambda x, z, _: HALL + (z - 88) * .3, box((0, 110), (16, 36)), edge=4)

CLEFTS = {"Avenue west": ([(-18, -104), (-38, -98), (-50, -112), (-68, -108)], AVENUE, 2),
          "Avenue east": ([(18, -92), (38, -96), (50, -82), (68, -88)], AVENUE, 2),
          "Court west": ([(-30, -24), (-48, -18), (-56, -34), (-70, -44)], COURT, 6),
          "Court east": ([(30, -34), (48, -36), (56, -20), (69, -8)], COURT, 7),
          "Hall west": ([(-16, 54), (-36, 54), (-52, 60), (-66, 44)], HALL, 12),
          "Hall east": ([(16, 54), (36, 54), (52, 48), (66, 64)], HALL, 12),
          "Roof west": ([(-24, 130), (-42, 128), (-54, 116), (-66, 98)], ROOF, 15),
          "Roof east": ([(24, 136), (44, 140), (58, 128), (66, 108)], ROOF, 15)}
clefts = [ground.lane(points, [9, 8, 9, 17], [near, near, (near + far) / 2, far], edge=4, rough=.7) for points, near, far in CLEFTS.values()]
# Their walls keep away from the way, so that columns have room to stand before them.
for cleft in clefts:
    ground.reshape(lambda x, z, before: np.minimum(before, cleft.measure(x, z)[2]), cleft.grown(2.6) & ~box((0, 0), (76, 400)), edge=1.5)
stair(level, (0, -76), 0, AVENUE, COURT, 12)
stair(level, (0, -10), 0, COURT, HALL, 14)
stair(level, (0, 88), 0, HALL, ROOF, 10)
road = Way([(0, -160), (0, 128)], 15)
ground.keep_clear(road | box(YARD, (54, 40)) | box((0, 54), (48, 80)) | disc(TOP, 17) | disc(LANDING, 13))

level.weather_ground()
tread(ground, *clefts)
ground.paint("paving", (road.grown(-1) | box(YARD, (52, 38)) | disc(LANDING, 12) | box((0, 10), (62, 14))).rough(.7, 3) | precinct
             | disc(TOP, 17) | box((0, 110), (36, 44)), .6)
ground.stain((.55, .57, .62), box((0, 55), (42, 64)), 3)

# ---- What stands on it

level.piece("Temple", (0, HALL, 19))
level.piece("Temple hall", (0, HALL, 54))
# The view from above looks below the hall's roof, and there into the hills around, which are hollow.
level.put(None, (0, HALL - 1, 106), name="Bedrock", scale=(216, 1, 184)).set(
    "Model", name="cube", material="basalt", values={"colour": [.1, .1, .13]}, castsShadows=False)
for side in (-1, 1):
    for north in range(-124, -78, 14):
        level.piece("Cleft monolith", (side * 10.5, north), scale=1.25)
        # The last one stands before the parapet of the stairs.
        light_well(level, (side * 7.6, min(north + 7, -78.2)), 70 if north in (-124, -96) else 0)
    level.piece("Cleft monolith", (side * 16, -146), side * 20, scale=1.5)
    for north in (-46, -30, -14):
        level.piece("Shield pylon", (side * 25, north + side * 2), 90 + side * 90, scale=1.5 + (north + 46) / 40)
    for at, turn in (((10.5, -44), 20), ((16.8, -27), 80), ((10.5, -16), -20), ((14, -117), 90), ((10.5, 132), 20), ((17, 148), 90)):
        level.piece("Tooth wall", (side * at[0], at[1]), side * turn)
    light_well(level, (side * 9, -52), 90)
    light_well(level, (side * 10, -11), 90)
    level.piece("Shield pylon", (side * 44, 26), 90 + side * 90, scale=4.4)
    level.piece("Parasol 1", (side * 19, -45), side * 70, scale=1.3)
    for north in (32, 76):
        light_well(level, (side * 6, north), 260)
    level.lamp((side * 9, HALL + 6, 54), [.5, .84, 1], 330, 22)
    # Whoever comes in from the side stands before this light.
    level.lamp((side * 25, HALL + 5, 54), GOLD, 480, 24)
    for north in (104, 120):
        level.piece("Cleft monolith", (side * 15, north))
        level.lamp((side * 4, north - 8), GOLD, 90, 16, lift=4)
    for east in (15, 27):
        level.piece("Cleft monolith", (side * east, 7), scale=1.1)
    for at, turn in (((19, 156), 30), ((9, 165), 65)):
        level.piece("Shield pylon", (side * at[0], at[1]), 90 + side * (90 - turn), scale=1.3)
# A lit gate shows from afar where the swarm comes out.
for name, cleft in zip(CLEFTS, clefts):
    if "Hall" not in name:
        level.piece("Cleft gate", cleft.at(.3), cleft.heading(.3))
    level.lamp(cleft.at(.34), GOLD, 500, 26, lift=6)
    # And nobody comes out of the dark.
    level.lamp(cleft.at(.92), GOLD, 620, 26, lift=6)
# What waits in the court's side pockets has light behind it.
for cleft, side in zip(clefts[2:4], (1, -1)):
    light_well(level, cleft.at(.62, 3.9 * side), 300)
for north in (40, 68):
    level.lamp((0, HALL + 6.5, north), GOLD, 300, 22)
level.piece("Cleft gate", (0, -55), scale=1.25)
level.lamp((0, HALL + 8, 4), GOLD, 400, 40)
for at, scale in (((0, -122), 1), ((0, -98), 1), (YARD, 1.8), (NAVE, 1.3), (TOP, 2.6)):
    level.piece("Ancient seal", at, scale=(scale, 1, scale))
spires(level, ((52, -126), 2), ((62, -58), 2.2), ((-40, -150), 1.2))

# ---- The match

class Crowd(Wave):
    """On Hard and Insane there are more of them, closer together: who builds well would else never fall."""

    def data(self, difficulty, progress):
        data, more = super().data(difficulty, progress), {"Hard": 1.6, "Insane": 2}.get(difficulty, 1)
        return {**data, "enemiesToSpawn": round(data["enemiesToSpawn"] * more), "secondsBetweenEnemies": round(data["secondsBetweenEnemies"] / more, 2)}


# Here nobody comes back more than three times, so beginners meet fewer, who bite less. On Normal, too, some build slowly.
DIFFICULTIES.update(Easy=(.3, -.3, -.7, .34), Normal=(.5, -.25, -.55, .5))
# Who holds his ground moves on after one or two waves: the first of each stage already has what is worth fleeing.
WAVES = [[Wave("Pilgrims", [RUNNER, RUNNER, LEAPER], 22, 2), Wave("Between the stones", [RUNNER, LEAPER, FORKTAIL], 24, 1.8, share=.5, bosses=[BRUTE]),
          Wave("Dusk wings", [FLYER, RUNNER], 18, 1.5)],
         [Crowd("The lost expedition", [DROID, RUNNER, FORKTAIL], 26, 1.7, share=.5, bosses=[BRUTE]), Crowd("Both gates", [RUNNER, FORKTAIL, DRONE], 22, 1.6, share=.5),
          Crowd("The doorkeeper", [LEAPER, MANTIS], 17, 1.6, bosses=[BRUTE])],
         [Crowd("Lights in the dark", [RUNNER, LEAPER, RUNNER, BOMB], 28, 1.5, share=.5, bosses=[REAVER], damage=-.15), Crowd("Behind the pillars", [LEAPER, LEAPER, FORKTAIL], 20, 1.6, share=.5),
          Crowd("The choir", [RUNNER, RUNNER, LEAPER], 20, 1.4, bosses=[REAVER])],
         # Each wave lasts until the next, is denser, and comes from more sides. The third is at its height as the ship
         # comes down, and the last one begins then.
         [Peak("Open sky", [FLYER, LEAPER, RUNNER], 110, .72, share=.5, bosses=[BRUTE], health=.3, damage=.1),
          Peak("Siege", [LEAPER, FORKTAIL, RUNNER, RUNNER], 120, .68, share=.35, bosses=[SCORPION, REAVER], health=.3, damage=.15),
          Peak("Thunderheads", [FLYER, LEAPER, RUNNER, MANTIS], 115, .45, share=.35, bosses=[DRAKE, REAVER], health=.5, damage=.35),
          Peak("Last light", [FLYER, LEAPER, BOMB, RUNNER], 90, .25, share=.35, bosses=[DRAKE, BRUTE], health=.5, damage=.5)]]
# Only crates heal here, and everybody comes back only twice.
for wave in itertools.chain(*WAVES):
    wave.damage -= .3
groups = [level.attack_group(name, points[-1]) for name, (points, _, _) in CLEFTS.items()]
DEPOSITS = [[(-17, -134), (17, -134)], [(19, -38)], [(-15, 42)], [(-16, 138)]]
# Who fell at a beacon comes back farther south. The swarm follows: at the first one, where little is built yet, there
# are some 20 s to prepare for it.
RETURNS = [LANDING[1] - 7, -128, 8, 82]
for number, (east, north) in enumerate((LANDING, YARD, NAVE, TOP)):
    # The last stand also has the hall at its back.
    fronts = groups[5:] if number == 3 else groups[2 * number:2 * number + 2]
    level.stage(level.base((east, north), template="Beacon", room=4), level.starts((east, RETURNS[number])), waves=WAVES[number],
                groups=fronts, drops=[(side * 5, north + 6) for side in (-1, 1)] if number != 2 else [(-34, 54), (34, 54)],
                deposits=[level.deposit(at) for at in DEPOSITS[number]])
modes.survival(level, extraction=265)
level.hub("Onslaught", mending=.05, helps=2)
level.hub("GameControllerSurvival", prize=16000)
level.hub("WaveManager", maxAliveEnemies=220)
# Everybody may come back twice. Who only runs from beacon to beacon would stand on the roof after a minute, with
# nothing built: the next one calls when this one has been held for a while.
level.as_map(respawnLimit=3, escortCheckpointTime=45, maxSupply=40)

clad_walls(level, bare=box((0, 19), (66, 9)) | box((0, 108), (13, 44)))
overgrow(level, (avenue | court | box((0, 134), (60, 60)) | box((0, -70), (140, 120)) - ground.above(COURT + .5)) - precinct, 1.7)
# The court's heights reach into the temple, where trees would grow out of its walls and its paved floor.
for growth in level.scatter:
    growth.where -= precinct | box((0, 14), (100, 22))
level.light(**at_hour("dusk", [1, .76, .54], 10, 2.4, skyLight=1.25, ambientLight=2.1, fog=.003, fogThinning=.06, bloom=.22))
level.view("Avenue", (1, -136), (0, 26, 0))
level.view("Court", (-13, -50), (2, 27, 19))
level.view("Hall", (-3, 27), (2, HALL + 3.5, 70))
level.view("Roof", (8, 154), (0, 40, 20))
level.view("Stairs", (2, 84), (0, 22, 128))
level.card((2, 2.5, -131), (0, 34, 19), 54)
level.write()
