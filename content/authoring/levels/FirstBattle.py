"""A new player's first battle, at dawn on Titan. From a ledge one looks down on all of the way: past a beacon and a
pool, over a river that only a jump crosses since its bridge is gone, and up two terraces to the last stand below the
Stone Eye, through which the ship comes."""

from dataclasses import replace

import numpy as np

import lessons
import modes
from biomes import Scatter
from desert_biome import DESERT, WARM, barricade, bedrock, darken_above, debris, floodlight, growth, raise_tiers, stores, wear_down
from level import Level
from regions import Way, box, disc, outline
from trails import strewn

LEDGE, BASIN, FAR_BANK, TERRACE, CROWN, BED = 20, 0, 4, 9, 14, -6.5
START, FIRST, SECOND, LAST = (0, -73), (17, -33), (1, -10), (4, 70)
EDGE, LANDING = (1.5, -2.2), (2.5, 13.5)
RIVER, POND = BED + 4.1, -.42
EYE = (2, 112)

level = Level("FirstBattle", replace(DESERT, material="desert-river-ground"), size=2, height=12, cell=1.5,
              scene="f0f2e17e-c61c-4277-a6c1-40ea7f5a2d8d")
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
# It is narrowest where the bridge was, and closes before the land's end.
cleft = Way([(-99, -21), (-84, -15), (-52, 3), (-24, 8), (2, 5), (24, 1), (48, -12), (72, -30), (99, -37)], [7, 27, 24, 19, 10.5, 15, 25, 30, 7])
ground.plateau(cleft.rough(.9, 6), BED, edge=2)
# A wall behind the ledge.
ground.plateau((box((0, -104), (200, 40)) & ~disc(START, 11)).rough(2, 9), 29, edge=2)
ledge = (box((-1, -75.5), (17, 12.6), corner=4)).rough(.7, 5)
ground.plateau(ledge, LEDGE, edge=1.2)
# It sets out to the right of where players look, so that they see the robot go.
down = ground.lane([(6, -73), (16, -67), (30, -58), (34, -48), (28, -41), (17, -33)], [5, 6, 6, 6, 7, 9], [LEDGE - .8, 16.2, 10.5, 5.5, 2, 0], edge=1.5)
road = ground.lane([(17, -33), (13, -22), (8, -12), (1.5, -2)], [8, 9, 8, 7], [0, 0, 0, .3], edge=3)
far_road = ground.lane([(2.5, 14), (9, 21), (19, 27), (8, 34), (-6, 38), (-20, 44)], [7, 7, 9, 6, 6, 9], [FAR_BANK, FAR_BANK, FAR_BANK, 5.6, TERRACE, TERRACE], edge=2)
last_road = ground.lane([(-20, 44), (-23, 54), (-12, 62), (4, 69)], [8, 6, 6, 9], [TERRACE, 10.4, 13, CROWN], edge=2)
# Whoever heads straight for the beacon cuts the bends of both: no bank may stop them there that looks like sand to walk on.
shortcuts = [Way(points, width, height) for points, width, height in (
    ([(1.5, 25), (-1, 33.5)], 7, [FAR_BANK, 7.6]), ([(0, 34.5), (2, 42)], 6, [7.4, TERRACE + .2]),
    ([(-12.5, 46), (-10.5, 59)], 8, [TERRACE, CROWN - .4]))]
for way in shortcuts:
    ground.reshape(lambda x, z, before: np.maximum(before, way.measure(x, z)[2]), way, 4.5)
    ground.keep_clear(way)
ground.plateau(disc(LAST, 17), CROWN, edge=3)
dens = [ground.lane(points, width, height, edge=2, rough=.6) for points, width, height in (
    ([(-34, 22), (-52, 25), (-66, 18), (-80, 24)], [9, 8, 9, 14], FAR_BANK), ([(16, 76), (34, 78), (48, 68), (64, 74), (76, 62), (79, 50)], [9, 7, 8, 10, 8, 12], CROWN))]
# Cut last, so that no lane leads down to the water.
ground.plateau(cleft.rough(.5, 6), BED, edge=1)
pool = (disc((-17, -19), 7.5) | disc((-26, -26), 5) | disc((-12, -11), 3.5)).rough(1.5, 7)
ground.lift(pool, -1.1, edge=3.5)
wear_down(ground, 4)

level.weather_ground()
ground.paint("clay", pool.grown(2.5).rough(.8, 3), 1.5)
ground.stain((.6, .56, .5), pool.grown(2.6).rough(.8, 4), 1.6)
darken_above(ground, 10.5, box((0, 0), (180, 180), corner=30).rough(5, 20) - crown - last_road.grown(3) - disc(START, 12))
ground.paint("gravel", (crown - disc(LAST, 13)).rough(3, 9), 4, .7)
for way in (down, road, far_road, last_road, *shortcuts, *dens):
    ground.paint("track", way.grown(-1.2).rough(.8, 5), 2)
    ground.tracks(way)
ground.keep_clear(pool.grown(-.5) | disc(LAST, 16) | disc(START, 8) | Way([START, (0, -10)], [8, 10]) | Way([EDGE, LANDING], 19))

# ---- The battle

lessons.first_battle(
    level, START, 12, (FIRST, SECOND, LAST), ((EDGE[0], .37, EDGE[1]), LANDING), towers=[(-8.5, 67), (16.5, 67)], crate=(24, -30),
    guards=([(14, -30), (20, -29), (11, -35)], [(-2, -12), (4, -13), (-5, -8)], [(17, 27), (-18, 42), (-22, 46), (0, 64)]),
    swarms=[level.attack_group("Crown", (78, 50)), level.attack_group("West", (-79, 24))],
    last_swarm=[(42, 73), (46, 69), (-22, 50), (-23, 56)], returns=[(-18, 84), (4, 89), (25, 88)])

# The ledge falls away to its brink, over which players see more of the way.
ground.reshape(lambda x, z, before: before - 2 * np.clip((z + 72.6) / 4, 0, 1.2) ** 1.3, disc(START, 9), edge=2)
# The ship comes from behind the last beacon, through the Eye.
modes.bases(level)[-1].turn = 180

# ---- What stands there

level.piece("Titan canyon", (0, 0, 0))
# Who waits there would stand in the rock of the brink.
level.put(None, (-3.5, 18.5, -67.6), name="Brink").set("WalkSurface", size=[13, 7, 5.6], isWalkable=False)
level.piece("Stone eye", (EYE[0], CROWN - 3, EYE[1]))
for water in ("titan_river", "titan_pond"):
    level.piece("Lagoon", (0, 0, 0)).set("Model", name=water, material="still-water")
# Its bank is damp.
ground.stain((.7, .63, .58), pool.grown(4) - ground.above(POND + .2), .8)
level.piece("Waterfall", (54.5, 12.2, -1.2), 200)
# What is left of the bridge: a stump on this side, and on the far one a span that hangs over the water.
level.piece("Catwalk", (1.6, .38, -1.2), (-2, 3, -.5), scale=(1.5, 1.3, .46))
level.piece("Catwalk", (2.4, 4.08, 10.9), 183, scale=(1.5, 1.3, .46))
level.put(None, (2.4, 4.08, 10.9), 183, "Bridge struts").set("Model", name="bridge_struts")
level.piece("Warning sign", (-3.4, 3.3, -3), 8, scale=.6)
for at, strength in [((1, 4.8, -2), 50), ((3, 5, 6), 260)]:
    level.lamp(at, WARM, strength, 15)
level.piece("Fossil", (37, 19), 285, scale=.9, lift=-.5, seated=False)
level.piece("Landing plate", (LAST[0], CROWN, LAST[1] - 2))
level.piece("Crew cabin", (-11, 86.5), 160)
level.piece("Awning", (17, 87), 200)
for at, turn in [((5, -22), -60), ((21, 35), 10), ((11.5, 87), 20), ((-4.5, 87.5), 70)]:
    stores(level, at, turn)
for at, turn in [((-9, -5), 10), ((10, -7), -15), ((25, 30), 40), ((-16.5, 52), 20), ((23, 72), 85), ((-15, 73), 100)]:
    barricade(level, at, turn)
for at, toward in [((-2.6, -3), (2, -1)), ((7.5, 13), (3, 8)), ((-8, 83), LAST), ((16, 83), LAST)]:
    floodlight(level, at, toward)
# Tips of the land would show at the foot of the wall around the swarm, and the rock on its way be one smooth loaf.
for at, turn, scale in [((88.4, 54.6), 70, 1.1), ((86, 57.2), 20, .9), ((71.6, 50.4), 140, 1), ((74, 58), 200, .8), ((66, 47.6), 10, 1.2)]:
    level.piece("Bluff rubble", at, turn, scale=scale)
for at, scale in [((-27, -15), 1.5), ((-13, -29), 1.3), ((-24, -34), 1.2), ((-21, -6), 1.6), ((28, -22), 1.3), ((-34, -22), 1.4), ((-8, -24), 1.5), ((-32, -30), 1.7),
                  ((-18, -31), 1.6), ((-12, -3), 1.4), ((-28, -9), 1.8), ((-36, -14), 1.5), ((-5, -17), 1.2)]:
    level.piece("Quiver tree", at, at[0] * 40, scale=scale)

# What one sees from near: the brink from which one looks down, and the way to the bridge.
level.piece("Quiver tree", (-8.4, -74), 20, scale=1.15)
for prop, places in {"Agave": [(-4.6, -70.9, .95), (-5.7, -72.5, 1.25), (6.6, -77, 1.1), (-6.4, -71.2, .7), (3.7, -70.2, .8),
                               (3.9, -12.4, .8), (3, -11.2, .55), (10.9, -11.4, .95)],
                     "Needle grass": [(-3.6, -71.7, .8), (-4.6, -73.2, 1), (5.7, -77.4, .9), (2.7, -69.8, .7),
                                      (4.6, -70.9, .9), (4.6, -11.4, .8), (4.9, -12.9, .8), (10.2, -12.6, .8), (10.4, -10.4, .9), (3.2, -13, .8)],
                     "Stone 1": [(3.2, -69.6, 1.1), (-5.2, -71.2, .8), (5.3, -12, .8), (9.9, -11.2, 1.1), (3.7, -10.2, .6)]}.items():
    for x, z, scale in places:
        level.put(prop, (x, z), x * 50, group="Litter", scale=scale, lift=-.04)

trails = dens[0] | dens[1]
near = (basin | bank | terrace | crown | cleft | trails).grown(9)
overgrown = near.grown(8) - cleft.grown(1.5) - Way([(1.6, -5), (2.4, 15)], 8) - disc(LAST, 9)
# Pebbles lie along the water's edge, which would be a bare line.
shore = ground.above(POND + .03).rim(.36) & pool.grown(4)
# Its walls are those of the canyon.
level.cliffs = []
level.scatter = [replace(bedrock("Bluff", near.grown(16) - near.grown(-3)), scale=(.5, 1.4), density=8),
                 Scatter(["Bluff rubble"], 13, (.4, 1.2), (0, 35), in_hollows=True, company=3, drift="gravel", where=near - cleft.grown(5)),
                 *strewn(trails), *debris("Bluff", near - cleft.grown(5)), *growth(overgrown),
                 Scatter(["Stone 1", "Stone 2"], 900, (.5, 1.4), (0, 40), company=1, leans=1, where=shore),
                 Scatter(["Ember reed", "Needle grass"], 260, (.7, 1.3), (0, 40), where=pool.grown(1.6) - pool.grown(-.6)),
                 Scatter(["Agave", "Needle grass"], 60, (.6, 1.2), company=2, where=pool.grown(6) - pool.grown(1))]
level.horizon = []
for prop, at, turn, scale in [("Mesa", (150, 260), 20, 1.3), ("Butte", (-150, 210), 70, 1.1), ("Butte", (230, 190), 160, 1.2), ("Butte", (-260, 60), 0, 1.3),
                              ("Mesa", (-230, -120), 200, 1), ("Butte", (270, -40), 80, 1), ("Mesa", (60, -280), 100, 1.2)]:
    level.put(prop, at, turn, group="Horizon", scale=scale, lift=-1, seated=True).set("Model", castsShadows=False)

level.light(sun=(13.5, 218), colour=[1, .66, .36], strength=11, weather=["Wind", "Sand gusts"], second_sun=(24, 296, [1, .56, .46], 2.3),
            planet=(12.4, 3, {"size": 25, "colourMap": "planets/pale.jpg", "haze": .93, "colour": [.9, .8, .73], "lightFrom": [.8, .2, -.56]}),
            air={"sky": "titan-dawn", "sunHaze": .8, "skyLight": 1.2, "ambientLight": 2.1, "fog": .0038, "fogHeight": -2, "fogThinning": .05,
                 "exposure": 0, "saturation": 1.08, "contrast": 1.18, "bloom": .16})
level.view("Start", (-2.2, -71.8), (6, 10, 0))
level.view("Gap", (6, -10), (2, 6, 14))
level.view("Last stand", (4, 56), (4, 18, 80))
level.card((-1.7, 20.9, -72.4), (5, 15, -20), 60)
level.write()
