"""A new player's first battle. From a ledge one looks down on all of the way: past a beacon, over a gap that only a
jump crosses, and up two terraces to the last stand."""

import lessons
from biomes import Horizon
from desert_biome import DESERT, debris, growth, raise_tiers, walls_of, wear_down
from level import Level
from regions import Way, box, disc, outline

LEDGE, BASIN, FAR_BANK, TERRACE, CROWN, BED = 20, 0, 4, 9, 14, -6.5
START, FIRST, SECOND, LAST = (0, -73), (17, -33), (1, -10), (4, 70)
EDGE, LANDING = (1.5, -2.2), (2.5, 13.5)

level = Level("FirstBattle", DESERT, size=2, height=12, cell=1.5, scene="f0f2e17e-c61c-4277-a6c1-40ea7f5a2d8d")
ground = level.ground

# ---- The land

ground.roughen(1.2, 30)
ground.dunes(12, 90, where=~box((0, 0), (250, 250)), edge=60)
basin = outline((-44, -58), (-14, -61), (22, -60), (42, -40), (46, -4), (20, 8), (-20, 12), (-54, 8)).rough(2, 14)
bank = outline((-50, 10), (50, 2), (54, 34), (30, 40), (-10, 36), (-48, 30)).rough(2, 14)
terrace = outline((-52, 34), (2, 33), (8, 50), (-14, 62), (-50, 60)).rough(1.5, 12)
crown = (disc(LAST, 20) | box((4, 84), (54, 24), corner=8)).rough(1.5, 12)
raise_tiers(ground, basin | bank | terrace | crown | disc(START, 20), (10, 7))
for region, height in ((bank, FAR_BANK), (terrace, TERRACE), (crown, CROWN), (basin, BASIN)):
    ground.plateau(region, height, edge=2.5, bumps=.4)
cleft = Way([(-130, -30), (-86, -16), (-52, 3), (-24, 8), (2, 5), (24, 1), (48, -12), (72, -30), (130, -40)], [36, 30, 24, 19, 10.5, 15, 25, 33, 36])
ground.plateau(cleft.rough(.9, 6), BED, edge=2)
# A wall behind the ledge.
ground.plateau((box((0, -104), (200, 40)) & ~disc(START, 11)).rough(2, 9), 29, edge=2)
ledge = (box((-1, -75.5), (17, 12.6), corner=4)).rough(.7, 5)
ground.plateau(ledge, LEDGE, edge=1.2)
# It sets out to the right of where players look, so that they see the robot go.
down = ground.lane([(3, -72), (16, -66), (30, -58), (34, -48), (28, -41), (17, -33)], [7, 6, 6, 6, 7, 9], [LEDGE, 16, 10.5, 5.5, 2, 0], edge=1.5)
road = ground.lane([(17, -33), (13, -22), (8, -12), (1.5, -2)], [8, 9, 8, 7], [0, 0, 0, .3], edge=3)
far_road = ground.lane([(2.5, 14), (9, 21), (19, 27), (8, 34), (-6, 38), (-20, 44)], [7, 7, 9, 6, 6, 9], [FAR_BANK, FAR_BANK, FAR_BANK, 5.6, TERRACE, TERRACE], edge=2)
last_road = ground.lane([(-20, 44), (-23, 54), (-12, 62), (4, 69)], [8, 6, 6, 9], [TERRACE, 10.4, 13, CROWN], edge=2)
ground.plateau(disc(LAST, 17), CROWN, edge=3)
dens = [ground.lane(points, width, height, edge=2, rough=.6) for points, width, height in (
    ([(-34, 22), (-52, 25), (-66, 18), (-80, 24)], [9, 8, 9, 14], FAR_BANK), ([(16, 76), (34, 78), (48, 68), (64, 74), (76, 62), (79, 50)], [9, 7, 8, 10, 8, 12], CROWN))]
# Cut last, so that no lane leads down to the water.
ground.plateau(cleft.rough(.5, 6), BED, edge=1)
wear_down(ground, 4)

level.weather_ground()
for way in (down, road, far_road, last_road, *dens):
    ground.paint("track", way.grown(-1.2).rough(.8, 5), 2)
    ground.tracks(way)
ground.keep_clear(disc(LAST, 16) | disc(START, 8) | Way([START, (0, -10)], [8, 10]) | Way([EDGE, LANDING], 8))

# ---- The battle

lessons.first_battle(
    level, START, 30, (FIRST, SECOND, LAST), (EDGE, LANDING), towers=[(-8.5, 67), (16.5, 67)], crate=(24, -30),
    guards=([(14, -30), (20, -29), (11, -35)], [(-2, -12), (4, -13), (-5, -8)], [(17, 27), (-18, 42), (-22, 46), (0, 64)]),
    swarms=[level.attack_group("Crown", (78, 50)), level.attack_group("West", (-79, 24))])

near = (basin | bank | terrace | crown | cleft).grown(9)
# Its rim stays low, or one would not see from afar that there is a gap.
low = cleft.grown(5)
level.cliffs = walls_of("Crag", near, ~low, reaches=(.9, 1.08)) + walls_of("Crag", near, low, reaches=(.8, .93))
level.scatter = [*debris("Crag", near - low), *growth(near.grown(8))]
level.horizon = [Horizon(["Butte", "Mesa"], 12, (60, 220), (.8, 1.4))]
level.light(sun=(13.5, 218), colour=[1, .66, .36], strength=11, weather=[])
level.view("Start", START, (0, 14, 0))
level.view("Gap", (6, -10), (2, 6, 14))
level.view("Last stand", (4, 56), (4, 18, 80))
level.card((0, 22, -73), (2, 14, 40), 58)
level.write()
