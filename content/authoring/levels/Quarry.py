"""Two pits face each other across an open floor under a crane. A covered cut runs along each flank."""

from dataclasses import replace

import intruders
import modes
from biomes import Cliffs, Scatter
from desert_biome import DESERT, WARM, barricade, floodlight, growth, stores, walls_of
from level import Level
from regions import NOWHERE, Way, box, patches

PIT, BENCH, RIM = -3, 5, 11

level = Level("Quarry", replace(DESERT, material="desert-quarry-ground"), size=1, height=RIM + 6, cell=1.5)
ground = level.ground


def both(x, z):
    return (x, z), (-x, -z)


def paint(piece):
    """In the colour of its half, by which one knows where one is."""
    modes.paint_side(piece, int(piece.at[-1] > 0))


# ---- The land

ground.roughen(30, 150, where=~box((0, 0), (260, 340)), edge=80, crests=True)
for size, height in [((96, 186), RIM), ((78, 165), BENCH)]:
    ground.plateau(box((0, 0), size, corner=2), height, edge=1.5)
ground.plateau(box((0, 0), (36, 60), corner=3), 0, edge=1.5)
ground.plateau(box((0, -62), (62, 30), corner=3).opposed(), PIT, edge=1.5)
ways = []
for side in (-1, 1):
    ways.append(ground.lane([(0, 50 * side), (0, 28 * side)], 9, [PIT, 0], edge=1.5))
    ways.append(ground.lane([(28 * side, z) for z in (-52, -30, 30, 52)], 7.5, [PIT, -1, -1, PIT], edge=1.5, winds=False))
    ways.append(ground.lane([(28 * side, 0), (15 * side, 0)], 6, [-1, 0], edge=1.5))
    ground.lane([(14 * side, 14 * side), (14 * side, 33 * side)], 4, [0, BENCH], edge=1.5)
    ground.keep_clear(box((14 * side, 39 * side), (12, 10)) | box((14 * side, 25 * side), (5.4, 24)))
ground.keep_clear(box((0, -62), (50, 24)).opposed() | box((0, 0), (30, 54)))

level.weather_ground()
ground.paint("gravel", box((0, 0), (96, 186)).rough(3, 12), 6, .75)
ground.paint("track", (box((0, 0), (26, 50)) | box((0, -60), (44, 18)).opposed()).rough(3, 7), 3)
for way in ways:
    ground.paint("track", way.grown(-1).rough(.6, 5), 2)
ground.paint("clay", patches(9, .2, 5), 2)
ground.stain((.86, .76, .66), patches(12, .3, 6), 5)
ground.stain((.8, .58, .46), ground.above(BENCH - 1).rough(1, 6), 2)
ground.tracks(Way([(0, -60), (0, -28), (0, -10), (0, 10), (0, 28), (0, 60)], 4), colour=(.7, .66, .62))

# ---- What stands on it

level.piece("Gantry crane", (0, 0, 0))
for turn, side in [(0, 1), (180, -1)]:
    def at(x, z):
        return x * side, z * side
    for z in (-28, -20, -12, 12, 20, 28):
        level.piece("Cut roof", (28 * side, 0, z * side), turn)
    for x, z, twist, tiers in [(-5, -7, 10, 2), (-7.4, -6, 80, 1), (8, -14, -25, 1), (10.5, -13, -20, 2), (2, -22, 5, 1), (-13, -2, 90, 1),
                               (-11, -52, 15, 2), (-13.6, -53, 0, 1), (11, -53, -20, 1), (26, -16, 90, 1), (30, -24, 90, 1), (-14, -41, 0, 1)]:
        for tier in range(tiers):
            level.piece("Sawn block", at(x, z), turn + twist + tier * 14, lift=tier * 1.38)
    level.piece("Crew cabin", at(-10, -75), turn)
    level.piece("Awning", at(11, -74), turn)
    paint(level.piece("Derrick", at(14, -39), turn))
    paint(level.piece("Storage tank", at(-24, -88), turn, scale=.8))
    paint(level.piece("Disc saw", at(-18.5, -50.6), turn))
    stores(level, at(27, -62), turn + 60)
    stores(level, at(13, -25), turn)
    barricade(level, at(-3, -15), turn)
    level.piece("Hauler", at(20, -57), turn - 70)
    for x in (-11, -15, 11):
        paint(level.piece("Rampart", (x * side, BENCH, -44 * side), turn + 180))
    for x, z, twist in [(-8, -32.5, 20), (8, -32.5, -20), (-5.6, -71, 0), (5.6, -71, 0), (23.6, -44, -30)]:
        paint(level.piece("Standard", at(x, z), turn + twist))
    for z in (-28, -20, -12, 12, 20, 28):
        level.lamp((28 * side, 3.2, z), WARM, 75, 11)
    # Each flank is piped and stocked along its outer wall, in the colour of its half.
    for z in (-23.5, -15.5, 15.5, 23.5):
        level.piece("Pipe rack", (30.9 * side, z), 0, scale=.85)
    for z, twist in [(-34, 8), (-8.6, -12), (8.4, 95), (33, 20)]:
        paint(level.piece("Crate", (30.6 * side, z), twist))
        paint(level.piece("Crate", (30.7 * side, z + 1.5), twist + 70))
    for x in (-7, 7):
        floodlight(level, at(x, -49), at(0, -64))

# Pale stone is cut in the pits, iron runs through the benches above them, and the rim is as the weather has left it.
rim, flanks = ground.above(RIM - .5), box((28, 0), (14, 64)).opposed()
pits, benches = ~ground.above(BENCH - 1.2) - flanks, (ground.above(BENCH - 1.2) - rim) | (flanks - rim)
PALE, SEAMS = ["Drilled wall 1", "Drilled wall 1", "Drilled wall 2", "Sawn wall 1", "Sawn wall 2"], ["Iron seam", "Iron seam", "Iron seam", "Sawn wall 2"]
level.cliffs = [Cliffs(PALE, .5, (1, 1.04), (1, 1), 1.02, turns=0, where=pits), Cliffs(SEAMS, .5, (1, 1.08), (1, 1), 1.02, turns=0, where=benches),
                Cliffs(["Sawn wall 3"], .45, (.6, 1), (.9, 1), 1.1, turns=0, where=pits), *walls_of("Crag", NOWHERE, rim, (.8, 1.5))]
level.scatter = [Scatter(["Sawn block"], 16, (.15, .5), in_hollows=True, company=3, leans=1),
                 Scatter(["Sawn block"], 1.5, (.8, 1.3), (0, 10), company=2, where=ground.above(RIM - 1)),
                 Scatter(["Needle grass", "Thorn bush"], 16, in_hollows=True, company=3), *growth(ground.above(RIM + 3))]

# ---- The match

gates = [level.base(at, turn) for at, turn in zip(both(0, -69), (0, 180))]
starts = [level.starts(at, turn) for at, turn in zip(both(0, -57), (0, 180))]
deposits = [level.deposit(at) for place in [(-20, -70), (21, -71), (-11, -19)] for at in both(*place)]
level.stage(gates[0], starts[0], deposits=deposits, drops=both(0, -12))
level.sides(*starts)
# At ten lives a side was dead before its gate had a scratch.
level.hub("GameControllerCTF", respawnLimit=20)
modes.versus(level, gates, returns=[at for place in [(-26, -58), (28, -40), (-28, -18), (-14, -37)] for at in both(*place)])
# Like the starts, they look along the pit and not at its end.
for mark in level.group("Places").children:
    if mark.name.startswith("Return") and mark.at[1] > 0:
        mark.turn = 180
intruders.let_in(level, [(28, -1, 0), (-28, -1, 0)])

# ---- The look

level.light(sun=(40, 52), colour=[1, .86, .68], strength=7.2, weather=["Wind"], air={"sky": "cumulus", "ambientLight": 1.35, "fog": .0015, "saturation": 1.06},
            planet=(32, 140, {"size": 9, "colourMap": "planets/pale.jpg", "haze": .85}))
level.view("Start", (-4, -61), (4, 6, -30))
level.view("Pit", (4, -68), (10, 6, -30))
level.view("Bench", (-14, -31), (4, 8, 10))
level.view("Flank", (28, -36), (28, 0))
level.card((-20, 12, -46), (2, 9, 4))
level.write()
