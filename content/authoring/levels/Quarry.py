"""Two pits face each other across an open floor under a crane. A covered cut runs along each flank."""

import math
from dataclasses import replace

import numpy as np

import intruders
import modes
import pit_plan
from biomes import Horizon, Scatter
from desert_biome import DESERT, WARM, barricade, floodlight, stores
from level import Level
from masonry import set_back, stone_wall
from regions import Region, Way, box, disc, heading, patches
from things import Thing

PIT, BENCH, RIM = -3, 5, 11
# Where the lane leaves a pit its walls stand back above a ledge, which ends where their beds do.
WALL = 8.6
LEDGE = round(BENCH - WALL + WALL * 4.3 / 6, 2)
# The surface of the moon, and what lies below the model of the open pit.
MOON, BELOW = 68, -48

# The dust of the moon is ash grey, and its material has a sawn floor in the place of the desert's clay.
BIOME = replace(DESERT, material="quarry-moon-ground", layers=("sand", "track", "gravel", "sawn"))
# The middle one stands where its button, and not the gate, is in the very middle: all ways there are equally long.
MIDDLE = (4.4, -2.2)
GATES = [(0, -69), (-14, -40), MIDDLE, (14, 40), (0, 69)]
level = Level("Quarry", BIOME, size=1, height=MOON, cell=1.5)
ground = level.ground


def both(x, z):
    return (x, z), (-x, -z)


def run_belt(start, end, legs):
    """It runs on legs at these places to the east, which reach whatever is below."""
    count, way = round(math.dist(start, end) / 12), np.subtract(end, start)
    turn, pitch = heading((0, 0), (way[0], way[2])), -math.degrees(math.atan2(way[1], math.hypot(way[0], way[2])))
    for number in range(count):
        at = np.add(start, way * (number + .5) / count)
        level.piece("Quarry belt", tuple(map(float, at)), (pitch, turn, 0), scale=(1, 1, math.dist(start, end) / count / 12))
    for leg in legs:
        x, y, z = map(float, np.add(start, way * (leg - start[0]) / way[0]) - (0, .9, 0))
        foot = pit_plan.height(x, z) if abs(x) > pit_plan.HALF[0] else float(ground.height(x, z))
        level.piece("Belt leg", (x, y, z), turn, scale=(1, (y - foot) / 8, 1))


# ---- The land

# All cuts lie on the ground's grid, so that their walls are as steep as it allows.
ground.roughen(46, 170, where=~box((0, 0), (600, 690), corner=200), edge=90, crests=True)
ground.plateau(box((0, 0), (470, 560), corner=190), BELOW, edge=25)
ground.plateau(box((0, 0), (92.8, 182.8)), RIM, edge=1.5)
ground.plateau(box((0, 0), (78, 165)), BENCH, edge=1)
ground.plateau(box((0, 0), (36, 60)), 0, edge=1)
ground.plateau(box((0, -61.5), (63, 30)).opposed(), PIT, edge=1)
for middle, size in (((6.75, -42.75), (4.5, 7.5)), ((-6, -43.5), (3, 6))):
    ground.plateau(box(middle, size).opposed(), LEDGE, edge=1)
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

set_back(ground, box((0, 0), (84, 171)) - box((-12, -24), (7, 24)).opposed())

# Water gathers in the corners of the pits, ankle-deep.
SUMPS = [at for place in [(28.4, -73.4), (-28.4, -73.6)] for at in both(*place)]
pools = [disc(at, 4.6) for at in SUMPS]
for pool in pools:
    ground.lift(pool, -.35, edge=1.5)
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

ground.stain((.84, .95, .9), box((0, -90), (200, 178)).rough(4, 14), 9)
ground.stain((1, .84, .74), box((0, 90), (200, 178)).rough(4, 14), 9)
# The floor cuts through beds that lie aslant.
for number, colour in enumerate([(.74, .93, .87), (1, .74, .62), (.74, .6, .72), (1, .84, .55)]):
    def beds(x, z, number=number):
        along = (z + x * .42 + 1.5 * np.sin(x / 9)) / 46 + number / 4
        return (np.abs(along % 1 - .5) - (.05, .07, .035, .06)[number]) * 46
    ground.stain(colour, Region(beds) & box((0, 0), (90, 180)), .4, .85)
# Around each gate the floor is black from what comes through it, and so one counts five from above.
for at in GATES:
    ground.stain((.42, .4, .47), disc(at, 5.9).rough(.2, 2), .5, .85)
# Its lime has whitened the shore, wet rock is dark, and the deeper the water the more it swallows.
for pool in pools:
    ground.paint("sawn", pool.grown(2), 1)
    for colour, far, edge in [((.9, .95, .9), 1.2, 1), ((.7, .75, .73), .5, .5), ((.75, .92, .9), -1, 1.6)]:
        ground.stain(colour, pool.grown(far).rough(.3, 3), edge)

# ---- What stands on it

for at in GATES:
    level.piece("Gate ring", (at[0], float(ground.height(*at)), at[1]))
for number, at in enumerate(SUMPS):
    turn = number % 2 * 180
    level.piece("Sump", (at[0], PIT + .05, at[1]), number // 2 * 80 + turn)
    for east, north, twist, scale in [(-2.1, 1.7, 25, .5), (-.9, 2.6, 70, .28)]:
        side = 1 if at[0] > 0 else -1, 1 if at[1] < 0 else -1
        level.piece("Cut block 2", (at[0] + east * side[0], at[1] + north * side[1]), turn + twist, scale=scale, lift=-.3)

level.piece("Gantry crane", (0, 0, 0))
for turn, side in [(0, 1), (180, -1)]:
    def at(x, z):
        return x * side, z * side
    for z in (-28, -20, -12, 12, 20, 28):
        level.piece("Cut roof", (28 * side, 0, z * side), turn)
    for x, z, twist, tiers in [(-5, -7, 10, 2), (-7.4, -6, 80, 1), (8, -14, -25, 1), (10.5, -13, -20, 2), (2, -22, 5, 1), (-13, -2, 90, 1),
                               (-18, -50, 15, 2), (-20.6, -51, 0, 1), (11, -53, -20, 1), (26, -16, 90, 1), (28.4, -24, 90, 1), (-19, -37.5, 0, 1)]:
        for tier in range(tiers):
            level.piece(f"Cut block {1 + round(abs(x) + tier) % 3}", at(x, z), turn + twist + tier * 14, lift=tier * 1.3)
    level.piece("Site office", at(-10.5, -74.9), turn)
    level.piece("Awning", at(11, -73.1), turn)
    level.piece("Derrick", at(14, -39), turn)
    level.piece("Stone silo", at(-24, -88), turn)
    level.piece("Disc saw", at(-11, -49.4), turn + 90)
    stores(level, at(27, -62), turn + 60)
    stores(level, at(13, -25), turn)
    stores(level, at(-8.2, -34.2), turn + 100)
    barricade(level, at(-3, -15), turn)
    level.piece("Hauler", at(20, -57), turn - 70)
    for x in (-11, -15, 11):
        level.piece("Rampart", (x * side, BENCH, -44 * side), turn + 180)
    for x, z, twist in [(-10.4, -34.2, 20), (8.8, -34, -20), (-5.6, -71, 0), (5.6, -71, 0), (23.6, -44, -30), (-30, -58, 90), (-30, -66, 90),
                        (16.9, -4.6, -90), (-16.9, -4.6, 90)]:
        level.piece("Standard", at(x, z), turn + twist)
    for z in (-28, -20, -12, 12, 20, 28):
        level.lamp((28 * side, 3.2, z), WARM, 75, 11)
    # Each flank is piped and stocked along its outer wall, in the colour of its half.
    for z in (-23.5, -15.5, 15.5, 23.5):
        level.piece("Pipe rack", at(30.2, z), turn, scale=(.85, .85, 1))
    for z in (-28, -11, 11, 28):
        level.piece("Pipe pump", at(30.2, z), turn, scale=.85)
    for z, twist in [(-34, 8), (-8.6, -12), (8.4, 95), (33, 20)]:
        level.piece("Crate", at(30.3, z), turn + twist)
        level.piece("Crate", at(30.4, z + 1.5), turn + twist + 70)
    for x in (-6, 6.4):
        level.piece("Floodlight", (x * side, LEDGE + .1, -44.6 * side), turn + 180 + x * 3)
    # Blocks that the crane has not fetched yet, and what fell from them.
    for x, z, twist, scale in [(7.2, -41.2, 12, 1), (5.9, -40.6, 70, .6), (-6.1, -42.1, -8, .8)]:
        level.piece("Cut block 1", (x * side, LEDGE + .1, z * side), turn + twist, scale=scale)
    for x, z, scale in [(5.9, -47.3, 1.7), (-5.6, -47.2, 1.4), (3.9, -43.2, 1.2)]:
        level.piece("Spalls", at(x, z), turn + (180 if z < -46 else -90), scale=scale)
    for x in (12.5, 18.5, -10.5, -16.5):
        level.piece("Quarry edge", (x * side, BENCH, -46.1 * side), 0)
    for x, z, twist in [(9.4, -47.75, 180), (30.25, -68, -90), (-30.25, -50, 90), (16.8, -17, -90)]:
        level.piece("Wall drill", at(x, z), turn + twist)
    # They stand on the stones of the walls, not on the ground within.
    for x, z in [(20.2, -11), (-20.2, -28)]:
        floodlight(level, (x * side, BENCH + .15, z * side), at(0, z))
    # Chips at the feet of the walls.
    for x, z, twist, scale in [(-30.4, -63.3, 74, .48), (-31.2, -55.5, 278, .31), (-21.5, -75.7, 247, .5), (-20.9, -76.7, 354, .28),
                               (22.8, -48.3, 120, .5), (16.4, -24.6, 13, .3)]:
        level.piece("Cut block 1", at(x, z), turn + twist, scale=scale)
    for x, z, twist in [(-28.6, -75.2, 12), (29.4, -75, 80), (29, -50, 95), (-19.6, -35, 6), (-7.5, -44, 95), (19.2, -41.6, 0), (15.8, -28, 4),
                        (16.2, -8.5, 92), (-16, -8, 84)]:
        level.piece("Cut slabs", at(x, z), turn + twist)

# ---- What lies around it

level.piece("Open pit", (0, 0, 0))
level.piece("Pit lake", (108, pit_plan.WATER, 0))
# Each gate has its landmark. South: the wheel. North: the bones that the miners found.
level.piece("Great excavator", pit_plan.terrace("south", -36, 0, 11.6), 90, scale=1.1)
x, y, z = pit_plan.terrace("north", 6, 0, 26)
level.piece("Found leviathan", (x, y - 1.4, z), 180, scale=1.25)
# South-west: the belt. North-east: the kiln.
run_belt((-13, 12.2, -45.5), (-102, 40, -45.5), [-20.5, -35.4, -51, -64, -77, -90])
level.piece("Stone silo", pit_plan.terrace("west", -45.5, 3, 9), 90, scale=1.1)
level.piece("Lime kiln", (42.4, RIM, 36), 0)
level.lamp((38, 15, 36), [1, .45, .16], 900, 30)
for at in ((42.4, RIM + 16.5, 36), pit_plan.terrace("south", 3, 0, 11)):
    level.piece("Lime smoke", at)
# A road winds up to the surface in the west.
for step in range(6):
    (x, low, _), (next_x, high, _) = (pit_plan.terrace("west", 0, number, 0) for number in (step, step + 1))
    level.piece("Haul ramp", (next_x + 4, low, 20), step % 2 * 180, scale=(1, high - low + .1, 1))
    level.piece("Ore hauler", (next_x + 4, (low + high) / 2, 20), (-8.5, step % 2 * 180, 0))
# The edge is seen before it is felt.
for side in (-1, 1):
    for number in range(30):
        level.piece("Quarry edge", (side * 45.4, RIM, number * 6 - 87), 90)
    for number in range(15):
        level.piece("Quarry edge", (number * 6 - 42, RIM, side * 90.4), 0)
for side, along, step, turn in [("west", -10, 1, 4), ("west", 38, 3, 176), ("north", -48, 2, 88), ("east", -70, 4, 2), ("east", 20, 5, 181), ("south", 30, 2, 92),
                                ("west", 70, 0, 3), ("south", -20, 4, 268)]:
    level.piece("Ore hauler", pit_plan.terrace(side, along, step, 6), turn)

# ---- Its walls

# Each kind is two lists of stones, which take turns along a wall. The beds of coloured stone run on from wall to wall.
PALE = ["Banded wall 2", "Banded wall 2", "Banded wall 1"], ["Banded wall 1"]
IRON = ["Banded wall 3"], ["Banded wall 3", "Banded wall 1"]
WORN = ["Rim wall 1"], ["Rim wall 1", "Rim wall 2"]
KERB = ["Banded wall 1"], ["Banded wall 1"]
# The walls of the southern half, which face to the right of the way along their corners: kind, upper end, height, corners.
WALLS = [
    # Around the pit, along both flanks, and above the benches.
    (PALE, BENCH, WALL, [(31.5, -46.5), (31.5, -76.5), (-31.5, -76.5), (-31.5, -46.5)]),
    (IRON, BENCH, WALL, [(-31.5, -46.5), (-31.5, 46.5)]),
    (WORN, RIM, 6.5, [(39, 0), (39, -82.5), (-39, -82.5), (-39, 0)]),
    # The rock between the middle lane and the eastern flank: toward the pit, the flank and the crane.
    (PALE, BENCH, WALL, [(4.5, -30), (4.5, -39), (9, -39), (9, -46.5), (24, -46.5)]),
    (IRON, BENCH, WALL, [(24, -46.5), (24, -3), (18, -3)]),
    (PALE, BENCH, WALL, [(18, -3), (18, -30), (4.5, -30)]),
    # The same in the west, where a ramp leads up between the last two.
    (IRON, BENCH, WALL, [(-18, -3), (-24, -3), (-24, -46.5)]),
    (PALE, BENCH, WALL, [(-24, -46.5), (-7.5, -46.5), (-7.5, -40.5), (-4.5, -40.5), (-4.5, -30), (-12, -30)]),
    (PALE, BENCH, WALL, [(-18, -32), (-18, -3)]),
]


def build(kind, top, tall, corners, **more):
    """Both halves get the very same stones, since some jut out far enough to stop a shot or to hide behind."""
    props = level.group("Props")
    before = len(props.children)
    stone_wall(level, corners, top + .2, tall, kind, **more)
    for stone in props.children[before:]:
        x, y, z = stone.at
        props.add(Thing(stone.template, stone.template, (-x, y, -z), stone.turn + 180, stone.scale))


for wall in WALLS:
    build(*wall)
before = len(level.group("Props").children)
for corners in ([(4.5, -39), (4.5, -46.5), (9, -46.5)], [(-7.5, -46.5), (-4.5, -46.5), (-4.5, -40.5)]):
    build((["Banded wall 2"], ["Banded wall 2"]), LEDGE, LEDGE - BENCH + WALL, corners)
for stone in level.group("Props").children[before:]:
    stone.set("Model", name="quarry_bands_ledge")
# Beside that ramp the stones rise with it, and are thinner, to leave it its width.
for z in range(-30, -15, 3):
    top = (-14 - z) / 19 * BENCH
    build(KERB, top, top + .5, [(-10.5, z), (-10.5, z + 3)], thick=2.8)
# South is cut in green stone, north in red: one always knows where one is.
for stone in level.group("Props").children:
    if stone.at[-1] > 0 and stone.template.startswith(("Banded", "Rim")):
        stone.set("Model", material="quarry-rose")
inside = box((0, 0), (89, 179))
rim = ground.above(RIM - .5) & inside
# Where players fight, blocks stand only as they do in the other half.
field = box((0, 0), (66, 156))
level.cliffs = []
level.horizon = [Horizon(["Butte", "Mesa"], 13, (290, 420), (1.3, 2.4))]
level.scatter = [Scatter(["Spalls"], 60, (.7, 1.5), (0, 20), in_hollows=True, leans=1, where=inside - rim),
                 Scatter(["Spalls"], 9, (.5, 1), (0, 12), company=2, leans=1, where=inside - rim),
                 Scatter(["Cut block 1", "Cut block 2"], 16, (.15, .5), in_hollows=True, company=3, leans=1, where=inside - field),
                 Scatter(["Cut block 2", "Cut block 3"], 1.5, (.8, 1.3), (0, 10), company=2, where=rim & box((0, 0), (84, 174))),
                 Scatter(["Ember reed", "Needle grass"], 330, (.6, 1.1), (0, 30), where=(pools[0] | pools[1] | pools[2] | pools[3]).rim(.9)),
                 Scatter(["Needle grass", "Thorn bush"], 16, in_hollows=True, company=3, where=inside)]

# What carries a colour tells whose half it stands in.
for piece in level.group("Pieces").children + level.group("Aloft").children:
    if piece.template in ("Crate", "Site office", "Stone silo", "Disc saw", "Rampart", "Standard", "Wall drill", "Pipe pump"):
        modes.paint_side(piece, int(piece.at[-1] > 0))

# ---- The match

gates = [level.base(at, turn) for at, turn in zip(both(0, -69), (0, 180))]
starts = [level.starts(at, turn) for at, turn in zip(both(0, -57), (0, 180))]
# Crates come down 17 m to the north of these: as far from the one side as from the other.
level.stage(gates[0], starts[0], deposits=deposits, drops=[(0, -29), (0, -5)])
# Only Supremacy has the three between them (one above each ramp, one beside the crane's load) and the guards of the
# pits, without which a side held all within two minutes.
decks = [level.base((x, BENCH, z), turn) for (x, z), turn in zip(both(-14, -40), (0, 180))]
# Its sign stands above that of the deck behind it.
middle = level.base((MIDDLE[0], 0, MIDDLE[1]), -90, change={"TargetGateUI": {"position": [0, 14.5, 0]}})
for base, start in [(decks[0], starts[0]), (middle, starts[0]), (decks[1], starts[1]), (gates[1], starts[1])]:
    level.stage(base, start)
level.sides(*starts)
modes.supremacy(level)
guards = [level.put("Turret", (x, z), turn).set("VRTurretController", teamId=team, structureActive=True)
          for x in (-9, 9) for team, (z, turn) in enumerate([(-63, 0), (63, 180)])]
level.hub("GameControllerCTF", guards=guards)
modes.versus(level, gates, returns=[at for place in [(-26, -58), (28, -40), (-28, -18), (-14, -37)] for at in both(*place)])
# Like the starts, they look along the pit and not at its end.
for mark in level.group("Places").children:
    if mark.name.startswith("Return") and mark.at[1] > 0:
        mark.turn = 180
intruders.let_in(level, [(28, -1, 0), (-28, -1, 0)])

# ---- The look

level.light(sun=(26, 68), colour=[1, .76, .54], strength=10.5, weather=["Wind"],
            air={"sky": "quarry", "sunHaze": .5, "skyLight": 1.1, "ambientLight": 1.4, "fog": .0022, "fogThinning": .045, "saturation": 1.2,
                 "contrast": 1.12, "bloom": .16, "exposure": 0},
            planet=(27, 31, {"size": 18, "colourMap": "giants/rose.jpg", "haze": .5, "air": [.42, .36, .46], "rings": [.84, .78, .74, .85],
                              "lightFrom": [-1, .35, -.85]}))
level.view("Start", (-4, -61), (4, 6, -30))
level.view("Pit", (4, -68), (10, 6, -30))
level.view("Bench", (-14, -31), (4, 8, 10))
level.view("Flank", (28, -36), (28, 0))
level.card((-20, 11, -41), (1, 10.5, 4))
level.write()
