"""Two pits face each other across an open floor under a crane. A covered cut runs along each flank."""

from dataclasses import replace

import intruders
import modes
from biomes import Scatter
from desert_biome import DESERT, WARM, barricade, floodlight, growth, stores, walls_of
from level import Level
from masonry import set_back, stone_wall
from regions import NOWHERE, Way, box, patches

PIT, BENCH, RIM = -3, 5, 11

# Its material has a sawn floor in the place of the desert's clay.
BIOME = replace(DESERT, material="desert-quarry-ground", layers=("sand", "track", "gravel", "sawn"))
level = Level("Quarry", BIOME, size=1, height=RIM + 6, cell=1.5)
ground = level.ground


def both(x, z):
    return (x, z), (-x, -z)


# ---- The land

# All cuts lie on the ground's grid, so that their walls are as steep as it allows.
ground.roughen(30, 150, where=~box((0, 0), (260, 340)), edge=80, crests=True)
ground.plateau(box((0, 0), (96, 186), corner=2), RIM, edge=1.5)
ground.plateau(box((0, 0), (78, 165)), BENCH, edge=1)
ground.plateau(box((0, 0), (36, 60)), 0, edge=1)
ground.plateau(box((0, -61.5), (63, 30)).opposed(), PIT, edge=1)
ways = []
for side in (-1, 1):
    ways.append(ground.lane([(0, 50 * side), (0, 28 * side)], 9, [PIT, 0], edge=1))
    ways.append(ground.lane([(27.75 * side, z) for z in (-52, -30, 30, 52)], 7.5, [PIT, -1, -1, PIT], edge=1, winds=False))
    ways.append(ground.lane([(28 * side, 0), (15 * side, 0)], 6, [-1, 0], edge=1))
# They level the ground around them, which the ramps must not lose.
deposits = [level.deposit(at) for place in [(-20, -70), (21, -71), (-7, -19)] for at in both(*place)]
for side in (-1, 1):
    ground.lane([(15 * side, 14 * side), (15 * side, 33 * side)], 6, [0, BENCH], edge=1)
    ground.keep_clear(box((14 * side, 39 * side), (12, 10)) | box((15 * side, 25 * side), (5.4, 24)))
ground.keep_clear(box((0, -62), (50, 24)).opposed() | box((0, 0), (30, 54)))

set_back(ground, box((0, 0), (96, 186)) - box((-12, -24), (7, 24)).opposed())

# Sawn rock shows wherever carts and boots keep the dust off it; chips lie at the feet of the walls.
floors = box((0, 0), (36, 60)) | box((0, -61.5), (63, 30)).opposed()
ground.paint("gravel", box((0, 0), (96, 186)).rough(3, 12), 6, .75)
ground.paint("sawn", floors.grown(-1.5).rough(1.5, 7) - patches(11, .22, 5), 2)
for way in ways:
    ground.paint("track", way.grown(-1).rough(.6, 5), 2, .8)
benches = ground.above(BENCH - .5) - ground.above(BENCH + .5)
ground.paint("track", benches & patches(7, .6, 8), 3)
ground.stain((.93, .86, .78), patches(12, .3, 6), 5)
ground.stain((.93, .84, .76), ground.above(RIM - 1).rough(1, 6), 2)
for haul in ([(0, -60), (0, -28), (0, -10), (0, 10), (0, 28), (0, 60)],
             [(20, -57), (12, -62), (-8, -63), (-22, -60), (-28, -46), (-28, -20), (-28, 20)],
             [(-14, -32), (-15, -38), (-8, -41), (8, -41), (16, -35)]):
    for turn in (1, -1):
        ground.tracks(Way([(x * turn, z * turn) for x, z in haul], 4), colour=(.79, .76, .72))

# ---- What stands on it

level.piece("Gantry crane", (0, 0, 0))
for turn, side in [(0, 1), (180, -1)]:
    def at(x, z):
        return x * side, z * side
    for z in (-28, -20, -12, 12, 20, 28):
        level.piece("Cut roof", (28 * side, 0, z * side), turn)
    for x, z, twist, tiers in [(-5, -7, 10, 2), (-7.4, -6, 80, 1), (8, -14, -25, 1), (10.5, -13, -20, 2), (2, -22, 5, 1), (-13, -2, 90, 1),
                               (-11, -52, 15, 2), (-13.6, -53, 0, 1), (11, -53, -20, 1), (26, -16, 90, 1), (28.4, -24, 90, 1), (-20, -37.5, 0, 1)]:
        for tier in range(tiers):
            level.piece("Sawn block", at(x, z), turn + twist + tier * 14, lift=tier * 1.3)
    level.piece("Site office", at(-10.5, -74.9), turn)
    level.piece("Awning", at(11, -73.1), turn)
    level.piece("Derrick", at(14, -39), turn)
    level.piece("Stone silo", at(-24, -88), turn)
    level.piece("Disc saw", at(-18.5, -50.6), turn)
    stores(level, at(27, -62), turn + 60)
    stores(level, at(13, -25), turn)
    stores(level, at(-8.2, -33.5), turn + 100)
    barricade(level, at(-3, -15), turn)
    level.piece("Hauler", at(20, -57), turn - 70)
    for x in (-11, -15, 11):
        level.piece("Rampart", (x * side, BENCH, -44 * side), turn + 180)
    for x, z, twist in [(-8, -32.5, 20), (8, -32.5, -20), (-5.6, -71, 0), (5.6, -71, 0), (23.6, -44, -30), (-30, -58, 90), (-30, -66, 90),
                        (16.9, -4.6, -90), (-16.9, -4.6, 90)]:
        level.piece("Standard", at(x, z), turn + twist)
    for z in (-28, -20, -12, 12, 20, 28):
        level.lamp((28 * side, 3.2, z), WARM, 75, 11)
    # Each flank is piped and stocked along its outer wall, in the colour of its half.
    for z in (-23.5, -15.5, 15.5, 23.5):
        level.piece("Pipe rack", (30.2 * side, z), 0, scale=(.85, .85, 1))
    for z in (-28, -11, 11, 28):
        level.piece("Pipe pump", (30.2 * side, z), 0, scale=.85)
    for z, twist in [(-34, 8), (-8.6, -12), (8.4, 95), (33, 20)]:
        level.piece("Crate", (30.3 * side, z), twist)
        level.piece("Crate", (30.4 * side, z + 1.5), twist + 70)
    for x in (-7, 7):
        floodlight(level, at(x, -49), at(0, -64))
    for x, z, twist in [(15.5, -47.75, 180), (30.25, -68, -90), (-30.25, -50, 90), (16.8, -17, -90)]:
        level.piece("Wall drill", at(x, z), turn + twist)
    for x, z in [(20.2, -9), (-20.2, -28)]:
        floodlight(level, at(x, z), at(0, z))
    for x, z, twist in [(-27, -73.5, 12), (28, -74, 80), (29, -50, 95), (-20.5, -33, 6), (-7.5, -44, 95), (20.5, -43, 0), (15.8, -28, 4),
                        (16.2, -8.5, 92), (-16, -8, 84)]:
        level.piece("Cut slabs", at(x, z), turn + twist)

# ---- Its walls

# Each kind is two lists of stones, which take turns along a wall. Pale stone is cut in the pits, iron runs along the
# flanks and through the benches, and the rim is as the weather left it.
PALE = ["Drilled wall 1", "Drilled wall 1", "Drilled wall 2"], ["Sawn wall 1", "Sawn wall 2"]
IRON = ["Iron seam"], ["Iron seam", "Sawn wall 2"]
KERB = ["Sawn wall 3"], ["Sawn wall 3"]
# The walls of the southern half, which face to the right of the way along their corners: kind, upper end, height, corners.
WALLS = [
    # Around the pit, along both flanks, and above the benches.
    (PALE, BENCH, 8.6, [(31.5, -46.5), (31.5, -76.5), (-31.5, -76.5), (-31.5, -46.5)]),
    (IRON, BENCH, 8.6, [(-31.5, -46.5), (-31.5, 46.5)]),
    (IRON, RIM, 6.5, [(39, 0), (39, -82.5), (-39, -82.5), (-39, 0)]),
    # The rock between the middle lane and the eastern flank: toward the pit, the flank and the crane.
    (PALE, BENCH, 8.6, [(4.5, -30), (4.5, -46.5), (24, -46.5)]),
    (IRON, BENCH, 8.6, [(24, -46.5), (24, -3), (18, -3)]),
    (PALE, BENCH, 8.6, [(18, -3), (18, -30), (4.5, -30)]),
    # The same in the west, where a ramp leads up between the last two.
    (IRON, BENCH, 8.6, [(-18, -3), (-24, -3), (-24, -46.5)]),
    (PALE, BENCH, 8.6, [(-24, -46.5), (-4.5, -46.5), (-4.5, -30), (-12, -30)]),
    (PALE, BENCH, 8.6, [(-18, -32), (-18, -3)]),
]


def build(kind, top, tall, corners, **more):
    for turn in (1, -1):
        stone_wall(level, [(x * turn, z * turn) for x, z in corners], top + .2, tall, kind, **more)


for wall in WALLS:
    build(*wall)
# Beside that ramp the stones rise with it, and are thinner, to leave it its width.
for z in range(-30, -15, 3):
    top = (-14 - z) / 19 * BENCH
    build(KERB, top, top + .5, [(-10.5, z), (-10.5, z + 3)], thick=2.8)
rim = ground.above(RIM - .5)
level.cliffs = walls_of("Crag", NOWHERE, rim, (.8, 1.5))
level.scatter = [Scatter(["Spalls"], 60, (.7, 1.5), (0, 20), in_hollows=True, leans=1, where=~rim),
                 Scatter(["Spalls"], 9, (.5, 1), (0, 12), company=2, leans=1, where=~rim),
                 Scatter(["Sawn block"], 16, (.15, .5), in_hollows=True, company=3, leans=1),
                 Scatter(["Sawn block"], 1.5, (.8, 1.3), (0, 10), company=2, where=ground.above(RIM - 1)),
                 Scatter(["Needle grass", "Thorn bush"], 16, in_hollows=True, company=3), *growth(ground.above(RIM + 3))]

# What carries a colour tells whose half it stands in.
for piece in level.group("Pieces").children + level.group("Aloft").children:
    if piece.template in ("Crate", "Site office", "Stone silo", "Disc saw", "Rampart", "Standard", "Wall drill", "Pipe pump"):
        modes.paint_side(piece, int(piece.at[-1] > 0))

# ---- The match

gates = [level.base(at, turn) for at, turn in zip(both(0, -69), (0, 180))]
starts = [level.starts(at, turn) for at, turn in zip(both(0, -57), (0, 180))]
level.stage(gates[0], starts[0], deposits=deposits, drops=both(0, -12))
# Only Supremacy has the three between them (one above each ramp, one beside the crane's load) and the guards of the
# pits, without which a side held all within two minutes.
decks = [level.base((x, BENCH, z), turn) for (x, z), turn in zip(both(-14, -40), (0, 180))]
# Its sign stands above that of the deck behind it.
middle = level.base((8.5, 0, 0), -90, change={"TargetGateUI": {"position": [0, 14.5, 0]}})
for base, start in [(decks[0], starts[0]), (middle, starts[0]), (decks[1], starts[1]), (gates[1], starts[1])]:
    level.stage(base, start)
level.sides(*starts)
modes.supremacy(level)
guards = [level.put("Turret", (x, z), turn).set("VRTurretController", teamId=team, structureActive=True)
          for x in (-9, 9) for team, (z, turn) in enumerate([(-63, 0), (63, 180)])]
# At ten lives a side was dead before its gate had a scratch. At twenty, who had the rivals' all but down might be out of
# lives, and look on for minutes.
level.hub("GameControllerCTF", respawnLimit=25, guards=guards)
# At the usual health, whoever walks up and shoots has one down in a minute and a half.
for gate in gates:
    gate.set("ZelvorStructure", StartingHealth=8000)
modes.versus(level, gates, returns=[at for place in [(-26, -58), (28, -40), (-28, -18), (-14, -37)] for at in both(*place)])
# Like the starts, they look along the pit and not at its end.
for mark in level.group("Places").children:
    if mark.name.startswith("Return") and mark.at[1] > 0:
        mark.turn = 180
intruders.let_in(level, [(28, -1, 0), (-28, -1, 0)])

# ---- The look

level.light(sun=(40, 52), colour=[1, .86, .68], strength=7.2, weather=["Wind"],
            air={"sky": "cumulus", "ambientLight": 1.6, "fog": .0022, "saturation": 1.08, "bloom": .14},
            planet=None)
level.view("Start", (-4, -61), (4, 6, -30))
level.view("Pit", (4, -68), (10, 6, -30))
level.view("Bench", (-14, -31), (4, 8, 10))
level.view("Flank", (28, -36), (28, 0))
level.card((-20, 12, -46), (2, 9, 4))
level.write()
