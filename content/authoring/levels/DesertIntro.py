"""A refinery at the closed end of a canyon. The swarm comes down the canyon, later through a side gully too."""

import math
from dataclasses import replace

from biomes import Scatter
from desert_biome import CATWALK_LENGTH, DESERT, HOODOOS, barricade, bedrock, catwalk, darken_above, debris, floodlight, growth
from desert_biome import raise_tiers, stores, walls_of, wear_down
from level import Level
from regions import Way, box, disc, outline
from returning import returns
from swarm import BOMB, BRUTE, FLYER, FORKTAIL, LEAPER, MANTIS, RUNNER, SCORPION
from waves import Wave

TABLELAND, YARD, LOOKOUT, CREST = 10, 1.5, 6, 19
WEST_LEDGE, MIDDLE, EAST_LEDGE = (-25, 3), (9, -4), (37, -4)
EXCAVATOR = (11, 36)
SHIP = (-11.5, -34)
SLABS = 4

level = Level("DesertIntro", DESERT, size=1, height=TABLELAND)
ground = level.ground

# ---- The land

ground.roughen(1.2, 30)
ground.dunes(7, 70, where=~box((0, 0), (170, 260)), edge=60)
raise_tiers(ground, box((-4, 36), (44, 90), corner=20) | box((0, -70), (84, 130), corner=20), (6, 7))
ground.lift(Way([(8, 14), (11, 34), (8, 58)], [6, 4, 12]).rough(1, 8), 6, 2.5)
ground.plateau(disc(EXCAVATOR, 8), CREST, edge=3)
basin = outline((-33, -80), (28, -81), (35, -48), (30, -14), (12, -2), (-18, -4), (-34, -24)).rough(2, 14)
ground.plateau(basin, 0, bumps=.35)
ground.plateau(box((-2, -66), (56, 30), corner=8), YARD, edge=7)
ground.plateau(box((0, -100), (70, 26), corner=8).rough(1, 9), 7, edge=2)
for ledge, radius in [(WEST_LEDGE, 4.5), (MIDDLE, 8), (EAST_LEDGE, 2)]:
    ground.plateau(disc(ledge, radius), LOOKOUT, edge=2)
# The niche behind the eastern one has room for the rocks that clad it.
ground.plateau(box((37.2, -4), (8, 6.8), corner=1), LOOKOUT, edge=1.2)
# Or sand would climb the excavator's rock beside it.
ground.plateau(box((16.5, 6), (10, 10), corner=3), LOOKOUT, edge=2)
canyon = ground.lane([(-6, -12), (-12, 12), (-4, 32), (-16, 54), (-10, 74)], [18, 9, 20, 9, 16], [0, .3, 1, 2, 2.5], rough=.8)
gully = ground.lane([(23, -16), (27, 6), (24, 28), (31, 50), (24, 70)], [10, 7, 13, 7, 13], [0, .5, 2, 3, 3.5], edge=2, rough=.5)
# Its far end is round, or tips of the land would show between the rocks.
cove = disc((22.5, 72), 6.5)
ground.plateau(cove, 3.5, edge=1)
climb = Way([(10, -30), (10, -11.5)], 4)
ground.flatten(SHIP, 6, 4)
# From the gate to the canyon, as straight as it is paved. It comes last, for only the ground below it is solid.
haul_road = ground.lane([(.3, -48.2), (-5.5, -13)], 7.5, [YARD, .1], edge=4, winds=False)
walks = [((6, -3), WEST_LEDGE), ((15, -4), (35, -4))]
wear_down(ground, LOOKOUT)

level.weather_ground()
darken_above(ground, TABLELAND - 2, box((0, 0), (96, 190), corner=30).rough(5, 20))
road = Way([(0, -52), (-5, -32), (-7, -10), (-12, 12), (-4, 32), (-16, 54), (-10, 74)], 5)
for way in (road, gully.grown(-2.5), box((0, -58), (22, 16), corner=6)):
    ground.paint("track", way.rough(.8, 5), 2)
ground.tracks(road)
ground.keep_clear(box((0, -42), (44, 40)) | disc(MIDDLE, 4) | climb | disc(WEST_LEDGE, 2) | Way(walks[0], 8.6) | Way(walks[1], 7.6))
ground.keep_firm(disc(WEST_LEDGE, 5) | disc(MIDDLE, 8) | disc(EAST_LEDGE, 4) | climb.grown(1))

# ---- What stands on it

level.piece("Stills", (-8, -98), 0, scale=1.15)
for at, turn, scale in [((-24, -73), 30, 1.1), ((-12.5, -76), 5, .9), ((21, -74), -25, 1.15), ((18, -99), -10, 1.5), ((-29, -100), 20, 1.2)]:
    level.piece("Storage tank", at, turn, scale=scale)
    ground.stain((.7, .66, .64), disc(at, 5.5 * scale).rough(1.5, 4))
level.row("Pipe rack", Way([(-8, -75), (16, -75)], 1), 8)
level.row("Pipe rack", Way([(-27, -66), (-27, -34)], 1), 8)
level.piece("Crew cabin", (25, -44), -80)
level.piece("Awning", (23, -34), -75)
# The eastern one is narrow, or the rocks at its end would lead over its railing.
for (start, end), width in zip(walks, (1, .75)):
    catwalk(level, start, end, LOOKOUT, width)
# Cliffs keep away from its railings, so these clad the niche that it leads into.
for stone, east, north, turn, tall in [("Crag 1", 37.2, .3, 182, 1.46), ("Crag 2", 40.6, -4.8, 266, 1.43), ("Crag 1", 37.6, -8.6, 4, .54)]:
    level.piece(stone, (east, LOOKOUT - .4, north), turn, scale=(.95, tall, .95))
for share in (.25, .75):
    x, z = climb.at(share)
    level.piece("Catwalk", (x, LOOKOUT * share, z), (-math.degrees(math.atan2(LOOKOUT, climb.length)), 0, 0),
                scale=(1, 1, math.hypot(LOOKOUT, climb.length) / 2 / CATWALK_LENGTH))
for number in range(SLABS):
    share = (number + .5) / SLABS
    x, z = haul_road.at(share)
    level.piece(f"Haul road {1 + number % 2}", (x, YARD + (.1 - YARD) * share, z),
                (math.degrees(math.atan2(YARD - .1, haul_road.length)), haul_road.heading(share), 0), scale=(1, 1, haul_road.length / SLABS / 8))
level.piece("Warning sign", (-8.6, LOOKOUT - .1, -.3), -11)
level.piece("Carcass", (-15.5, -8), 205)
ground.stain((.42, .46, .4), disc((-15.5, -8), 3.2).rough(1.2, 3), 2)
level.piece("Carcass", (-4.5, 24), 40, scale=.8)
for at in [(-8, -13), (-3, -9), (-12, 4), (-6, 14)]:
    ground.stain((.5, .46, .43), disc(at, 1.6).rough(.8, 2), 1.5)
level.piece("Excavator", (EXCAVATOR[0], CREST, EXCAVATOR[1]), -82, scale=.9)
for at, turn in [((-6.5, -41.5), -25), ((10, -40), 25), ((-14, -16), -10), ((1, -20), 15), ((21, -22), 10), ((-11, 29), -20)]:
    barricade(level, at, turn)
for at, turn in [((9, -63), 15), ((-9, -64), -30), ((22, -49), 70), ((11, -1), 0)]:
    stores(level, at, turn)
for at in [(-13, -47), (14, -47), (-18, -10)]:
    floodlight(level, at, (0, -25))
level.piece("Hauler", (-22.5, -38), 65)
level.piece("Hoodoo", (0, 34), 40, scale=1.2)
level.piece("Crag rubble", (-17, 66), 10, scale=1.4)
level.piece("Quiver tree", (-21, -30), 0, scale=1.3)
level.piece("Organ cactus", (5, -17), 30)
level.piece("Organ cactus", (-11, 38), 130, scale=1.2)

near = (basin | canyon | gully).grown(9)
low = disc(MIDDLE, 13) | disc(EXCAVATOR, 18)
level.cliffs = walls_of("Crag", near, ~low) + walls_of("Crag", where=low, reaches=(.85, .97))
# What broke off the walls between which the swarm comes lies at their feet, with some grass between.
feet = (canyon | gully | cove).grown(-1.5).rim(3.4)
level.scatter = [HOODOOS, Scatter(["Stone 1", "Stone 2"], 110, (.5, 1.5), company=1, leans=1, where=feet),
                 Scatter(["Needle grass", "Thorn bush"], 36, (.8, 1.4), company=1, where=feet),
                 bedrock("Crag", near.grown(16) - near.grown(-3)),
                 # None hangs on the steep ground beside the bridges.
                 *(replace(rule, slopes=(0, 26)) for rule in debris("Crag", near)), *growth(near.grown(8))]
# Nothing grows on the slabs, nor strays onto them from their edge.
for rule in level.scatter:
    rule.where -= haul_road.grown(2)

# ---- The match

# What lies down the canyon is worth the risk.
deposits = [level.deposit(at, minerals=700) for at in [(-17, -56), (16, -54), (-24, -22)]]
deposits += [level.deposit(at, minerals=1300) for at in [(-8, 36), (23, 28)]]
starts = level.starts((0, -46))
level.stage(
    level.base((0, -58)), starts, deposits=deposits, drops=[(-5, -51), (5, -51), (-9, -47)],
    # Some of each wave come over the ledges, and are near at once, while the others still have the canyon before them.
    # Wings also rise behind the hauler and the cabin, on either side of the gate.
    groups=[level.attack_group("Canyon", (-10, 73)), level.attack_group("Gully", (24, 69)),
            level.attack_group("Ledges", [(-26.2, 3.2), (-25, 1.8), (11.6, 1.4), (12.4, 1)], only=[RUNNER, LEAPER, FLYER]),
            level.attack_group("Yard", [(-24, -32.5), (30, -41)], only=[FLYER])],
    # No striders: newcomers would look for the last one for minutes.
    waves=[Wave("Scouts", [RUNNER], 14, 1.4, group=2, share=1),
           Wave("The pack", [RUNNER, RUNNER, LEAPER], 28, .8, group=2, share=.7, damage=-.2),
           Wave("Wings", [FLYER, FLYER, RUNNER], 38, .7, group=3, share=.7),
           Wave("Both ways", [RUNNER, LEAPER, LEAPER, BOMB], 56, .7, group=2, share=.5, bosses=[BRUTE], health=.2, damage=.3),
           Wave("Wings and stings", 4 * [FLYER] + 3 * [LEAPER] + 2 * [FORKTAIL], 64, .5, group=3, share=.5, bosses=[BRUTE, BRUTE, SCORPION], health=.5, damage=.6),
           Wave("The scorpion", [RUNNER, LEAPER, LEAPER, MANTIS, BOMB, FLYER], 80, .45, group=2, share=.5, bosses=[BRUTE, SCORPION, SCORPION], health=.4, damage=.45)])
returns(level, starts, [(17, -26), (-15, -28), (3, -71)], (0, -58))
# Who plays for the first time has to find the build menu before anybody comes.
level.hub("WaveManager", gameStartCoolDown=20)
level.hub("WavePace", start=25)
level.hub("Comentator", initialExplanation="voices/introduction-defense")
# It has brought the players, and leaves them to it.
ground.keep_clear(disc(SHIP, 8))
level.put("Landed dropship", SHIP, 22).set("LandedDropship", verticalLandingThrust=3.5).set("RigidBody", kinematic=True).set(
    "BoxCollider", size=[3.6, 3.4, 10.4], centre=[0, 2.1, .6])

# ---- The look

# It stands behind the player's left shoulder, and lights the walls ahead.
level.light(sun=(29, 98), colour=[1, .83, .62], strength=10.5, air={"sunHaze": .7, "saturation": 1.15, "contrast": 1.16})
level.view("Start", (1, -44), (-2, 4, 0))
level.view("Catwalk", (-6, 7.9, -1.5), (0, 10, -60))
level.view("Canyon", (-7, 34), (-12, 5, 0))
level.card((-4, 3.5, -40), (3, 14, 30), 58)
level.write()
