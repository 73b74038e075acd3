"""Three digs along a dry river, which runs through a stone arch. The nests lie in its side gullies."""

from dataclasses import replace

import numpy as np

import modes
from biomes import Horizon, Scatter
from desert_biome import DESERT, barricade, bedrock, darken_above, debris, floodlight, growth, raise_tiers, stores, walls_of, wear_down
from regions import Way, box, disc, heading, turned
from returning import havens
from shallows import sink
from swallowed import LevelOfBluffs
from swarm import BOMB, BRUTE, FLYER, FORKTAIL, LEAPER, MANTIS, RUNNER, SCORPION, STRIDER
from waves import Wave

TABLELAND = 10
ARCHES = [(4, -68), (2, 58)]
BED, WATER = -1.2, -1.46
DIGS = [(-24, -132), (30, -8), (-18, 128)]

level = LevelOfBluffs("DesertProtect", replace(DESERT, material="desert-river-ground"), size=3, height=TABLELAND)
ground = level.ground

# ---- The land

ground.roughen(1.2, 30)
ground.dunes(24, 120, where=~box((0, 0), (260, 440)), edge=60)
course = [(6, -160), (2, -128), (-8, -98), (4, -68), (2, -42), (0, -10), (14, 24), (2, 58), (-10, 84), (10, 116), (12, 146), (30, 162)]
valley = Way(course, [26, 44, 26, 13, 26, 40, 30, 9, 24, 42, 28, 14])
camps = disc(DIGS[0], 24) | disc(DIGS[1], 24) | disc(DIGS[2], 25)
GULLIES = {"Red gully": [(-10, -100), (-36, -92), (-52, -76), (-68, -84)], "Sink": [(14, -134), (40, -126), (54, -142), (66, -134)],
           "Fork": [(-8, -8), (-32, -16), (-48, 2), (-64, -6)], "Cleft": [(18, 26), (42, 36), (54, 56), (68, 48)],
           "Old bed": [(-10, 84), (-36, 78), (-52, 94), (-67, 86)], "Hollow": [(14, 114), (40, 104), (54, 118), (67, 108)]}
floor = valley | camps
for points in GULLIES.values():
    floor |= Way(points, 18)
raise_tiers(ground, floor, (12, 8))
ground.plateau((valley | camps).grown(1).rough(2.2, 15), 0, bumps=.5)
gullies = [ground.lane(points, [13, 8, 11, 20], [0, .6, 1.5, 2], rough=1) for points in GULLIES.values()]
bed = ground.lane(course, [9, 12, 10, 9, 10, 12, 10, 8, 9, 12, 10, 10], BED, edge=3.5, rough=.8)
for dig in DIGS:
    ground.plateau(disc(dig, 15), 1, edge=6)
    ground.keep_clear(disc(dig, 17))
# So that no rock shuts in who returns at the second dig.
ground.keep_clear(disc((49, -16.5), 4.5))
for at, foot in [((18, -108), (20, -124)), ((-14, 12), (-14, -5)), ((-26, 103), (-10, 97))]:
    ground.plateau(disc(at, 6).rough(.8, 7), 4, edge=2.5)
    ground.ramp(foot, at, 4.5)
    ground.keep_clear(disc(at, 4))
# Sand fills the gap beside the second ledge's ramp, on whose bare side the cracks of the clay were drawn out.
ground.reshape(lambda x, z, before: np.maximum(before, np.interp(z, (-5, 6), (.2, 4))), box((-17.3, 4.5), (5, 19)), edge=2)
# What the last flood has left of the river: long pools that follow its bed, with banks so gentle that their edges are round.
POOLS = [Way(places, [3.5, 8, 7, 3]) for places in (
    [(4, -122), (3, -114), (0, -107), (-3, -101)], [(-6, -95), (-6, -88), (-3, -80), (0, -75)], [(3, -62), (4, -58), (3, -54.5), (2.4, -51.5)],
    [(0, -13), (1, -6), (3, 2), (7, 9)], [(13, 27), (12, 33), (9, 40), (6, 46)], [(-1, 69), (-5, 75), (-8, 82), (-8, 89)], [(3, 98), (7, 104), (10, 111), (11, 119)])]
pools = POOLS[0].rough(.8, 9)
for pool in POOLS[1:]:
    pools |= pool.rough(.8, 9)
ground.lift(pools, -.8, edge=5)
wear_down(ground, 4)
# A tip of the tableland that no rock would hide.
ground.plateau(disc((-26, -104), 3.5), .5, edge=1)

level.weather_ground()
darken_above(ground, TABLELAND - 3, floor.grown(22).rough(5, 20))
ground.paint("gravel", bed.grown(2).rough(1, 6), 2, .9)
ground.paint("clay", bed.grown(-.5).rough(1, 6), 1.5)
ground.paint("clay", pools.grown(2.5).rough(.8, 4), 2)
ground.stain((.8, .76, .72), pools.grown(2.5).rough(1, 5), 3)
# The wind has laid the same sand around the bones by the water as on them.
ground.paint("sand", disc((.4, -41), 5).rough(1, 5), 3)
for gully in gullies:
    # It fades before the river, at which it would end like a carpet.
    ground.paint("track", (gully.grown(-3) - bed.grown(4)).rough(1.5, 6), 4)
for dig in DIGS:
    ground.paint("track", disc(dig, 11).rough(2.5, 8), 4)

# ---- What stands on it


def equip(dig, turn, awning):
    """The camp lies behind its gate; the awning's place leaves the crystals free."""
    def behind(right, back):
        east, north = turned(right, -back, turn)
        return dig[0] + east, dig[1] + north
    level.piece("Derrick", behind(-7, 15), turn)
    level.piece("Crew cabin", behind(5, 17), turn - 15)
    level.piece("Awning", behind(*awning), turn + 70)
    stores(level, behind(8, 7), turn)
    for side in (-1, 1):
        # Close behind the barricade: a tank would jam between the two.
        floodlight(level, behind(side * 9, -12), dig)
        barricade(level, behind(side * 9, -13), turn + side * 30)
    ground.paint("gravel", disc(behind(-7, 15), 6).rough(1, 4))


for dig, turn, awning in zip(DIGS, (50, -70, 110), ((-10, 9), (-12, 3), (-12, 3))):
    equip(dig, turn, awning)
# The way up to the first ledge is too narrow for the tank further on, and lies in the direction of the next dig.
level.piece("Barrier", (19.8, -118.8), -7)
level.piece("Stone arch", (ARCHES[0][0], -1.5, ARCHES[0][1]), 8, scale=(1.15, 1.25, 1.3))
level.piece("Stone arch", (ARCHES[1][0], -1, ARCHES[1][1]), -28, scale=.8)
level.piece("Fossil", (1, -24), 178, scale=1.1, lift=-.9, seated=False)
level.piece("Fossil", (22, 134), 215, scale=.55)
level.piece("Hauler", (-10.5, -143), 20)
# The river has left this one in its mud.
level.piece("Hauler", (6.3, 19), 200, lift=-.2)
for share, aside in [(.17, 9), (.37, -8), (.56, -9), (.6, 8), (.79, 9), (.84, -8)]:
    level.piece("Bluff rubble", bed.at(share, aside), share * 900, scale=1.3)

level.piece("Lagoon", (0, 0, 0)).set("Model", name="canyon_pools", material="river-water")
near, banks = floor.grown(7), bed.grown(5) - bed
# Damp ground, pebbles and reeds lie along the water's edge, which would be a bare line.
basins = pools.grown(3.5)
ground.stain((.66, .6, .54), basins - ground.above(WATER + .1), .8)
sink(ground, WATER, basins)
shore = ground.above(WATER + .03).rim(.36) & basins
# Who begins at a dig sees the arch, and no tree before it.
STARTS = [(-14, -124), (18, -4), (-7, 124)]
sights = [Way([start, ARCHES[number > 0]], [5, 14]) for number, start in enumerate(STARTS)]
overgrown = near - sights[0] - sights[1] - sights[2] - pools.grown(1)
level.cliffs = walls_of("Bluff", near)
level.scatter = [replace(bedrock("Bluff", floor.grown(42) - floor.grown(6)), density=11, scale=(1, 2.1)),
                 Scatter(["Quiver tree"], 4.5, (1, 1.6), company=1, leans=0, where=banks.grown(2) & overgrown),
                 Scatter(["Stone 1", "Stone 2"], 1100, (.35, 1.1), (0, 40), company=2, leans=1, where=shore),
                 Scatter(["Ember reed", "Needle grass"], 350, (.5, 1), (0, 40), where=shore),
                 Scatter(["Needle grass"], 60, (1, 1.8), (0, 40), patches=9, company=3, where=banks),
                 *(replace(rule, density=rule.density * .6) for rule in debris("Bluff", floor) + growth(overgrown))]
level.horizon = [Horizon(["Mesa"], 6, (120, 260), (1.6, 2.4))]

# ---- The match


def from_gully(name):
    return level.attack_group(name, GULLIES[name][-2])


# Where the river comes from is out of sight of each dig, but players see the arch through which it does.
def dig_at(number, turn, start, returns, deposits, gullies, upriver, waves):
    x, z = DIGS[number]
    base = level.base((x, z), turn)
    # The collector goes to the first two; the others lie where the swarm comes by.
    spots = [level.deposit(at, minerals=700) for at in deposits]
    return level.stage(base, level.starts(start, heading(start, ARCHES[number > 0])) + havens(level, returns, (x, z)), deposits=spots[:2],
                       groups=[level.attack_group("River", upriver), *map(from_gully, gullies)], waves=waves,
                       drops=[(start[0] + aside, start[1] + 4) for aside in (-4, 0, 4)], nests=[GULLIES[name][-1] for name in gullies])


# The nests breed what the present wave is made of, and none is over while they do. So the first of each dig is the lightest.
dig_at(0, 50, STARTS[0], [(-8, -154), (-36, -150)], [(-36, -122), (-18, -148), (16, -146), (-17, -96)], ["Red gully", "Sink"], (-4, -46), [
    Wave("Down the river", [RUNNER, RUNNER, FLYER], 22, 2.4, group=0, share=.8, damage=-.4),
    Wave("Out of the gully", [RUNNER, LEAPER, FORKTAIL], 34, 1.4, group=1, share=.7, damage=-.2),
    Wave("Wings behind", [FLYER, FLYER, RUNNER], 38, 1.3, group=2)])
dig_at(1, -70, STARTS[1], [(29, -33), (50, -17)], [(38, 7), (34, -24), (-12, -22), (24, 24)], ["Fork", "Cleft"], (4.5, 88), [
    Wave("Spitters", [RUNNER, RUNNER, MANTIS], 20, 3, group=1, damage=-.1),
    Wave("Bombs in the cleft", [RUNNER, BOMB, FLYER], 40, 1.3, group=2, damage=.3),
    Wave("The brute", [RUNNER, LEAPER, FLYER], 44, 1.2, group=0, share=.7, bosses=[BRUTE], health=.1, damage=.4)])
dig_at(2, 110, STARTS[2], [(1, 148), (-39, 122)], [(-24, 113), (-12, 145), (24, 128), (0, 90)], ["Old bed", "Hollow"], (26, 31), [
    Wave("Stings", [FORKTAIL, FORKTAIL, FLYER], 16, 3.8, group=2),
    Wave("The flood", [RUNNER, RUNNER, LEAPER], 56, 1, group=0, share=.9, health=.2, damage=.5),
    Wave("Stilts", [RUNNER, LEAPER, LEAPER, STRIDER], 48, 1.2, group=1, health=.2, damage=.6),
    Wave("The river's lord", [RUNNER, LEAPER, MANTIS, FLYER], 54, 1.1, share=.4, bosses=[SCORPION, BRUTE], health=.3, damage=.7)])
# Eyes watch the bed on the way to the next dig. The first stands free, before a cliff of its own.
level.piece("Bluff 1", (-13, -44.3), 92, scale=(.75, 1.05, .75))
for at in [(-8, -44), (-15, 72)]:
    level.put("AlienSentinel", at)
# The later nests are guarded.
for name in ("Fork", "Cleft", "Old bed", "Hollow"):
    level.put("AlienSentinel", [sum(ends) / 2 for ends in zip(*GULLIES[name][-2:])])
# From the last ledge a gun commands the river and both gullies.
level.put("RideableTurretEditor_Networked", (-23, 103.5), 95, name="Ledge gun", lift=.05)
# Who has no time for it gives these a push.
for x, z in [(-21.7, 105.1), (-20.1, 103.9), (-22.9, 105.6)]:
    level.put("Loose stone", (x, z), x * 99, lift=.3)
modes.protect(level)
# They don't hold up for long who has come to storm them, and pay less than others.
for stage in level.stages:
    for nest in stage.written["components"]["SpawnerController"]["spawners"]:
        nest.set("AlienSpawner", StartingHealth=700, killPoints=300)
# The players drive up the river with it, from camp to camp.
TANK = (-7.5, -114)
ground.flatten(TANK, 4)
ground.keep_clear(disc(TANK, 5))
level.put("RideableTank", TANK, heading(TANK, ARCHES[0]), lift=.1)
# At each dig there is time for two turrets.
level.hub("WaveManager", gameStartCoolDown=25)
level.hub("WavePace", start=25)

# ---- The look

# A clear noon after rain: no sand is in the air.
level.light(sun=(48, 32), colour=[1, .94, .84], strength=7.6, planet=None, weather=["Wind"],
            air={"sky": "cumulus", "sunHaze": .15, "ambientLight": 1.6, "fog": .0014, "saturation": 1.22, "contrast": 1.14})
level.view("First dig", STARTS[0], (4, 6, -68))
level.view("Arch", (-7, -108), (4, 11, -68))
level.view("Bones", (14, -47), (2, 4, -26))
level.card((-8, 3, -114), (4, 11, -68))
level.write()
