"""From a landing on the heights, down three terraces in a storm at night, to three floodlit pads."""

import modes
from biomes import Cliffs, Horizon, Scatter
from level import Level
from regions import NOWHERE, Way, box, disc, heading, patches
from returning import havens
from snow_biome import (BLUE, COMBED, PEAKS, RED, SNOW, STRATA, UPRIGHT, WALLS, WARM, YELLOW, before, heap_drifts, ice_walls, let_it_snow,
                        pines, put_cargo, put_station, slate_walls, undergrowth)
from swarm import BOMB, BRUTE, CLUSTER, CORRUPTOR, DRAKE, FLYER, FORKTAIL, LEAPER, MANTIS, REAVER, RUNNER, STRIDER, TANK
from waves import Wave, tuned

STEP, WALL = 9, 11
# The players stand at the brink of a shelf. Ahead is their ship, and to the right the whole valley, since a board hides the middle.
LOOKOUT, LANDING, SHELF = (12, -164), (1, -154.5), 7
# Of each terrace, from the highest: its camp, and how far north its brink is.
CAMPS, BRINKS = [(-14, -122), (22, -50), (-22, 26)], (-96, -22, 56)
PADS = [(-34, 124), (0, 146), (34, 124)]
TOWER = (0, 112)
# It came down toward the southeast, and ploughed the snow up before its bow.
WRECK, FURROW, BOW = (-11, -77), Way([(-16.5, -72.7), (-21, -69.5), (-27, -66.5)], [3.6, 3, 1]), (-4.6, -82)
# A camp's floodlight, and the snow below it. What is warmer turns to mud in the moon's shadows.
PALE, FLOODLIT = [1, .87, .72], (1, .97, .92)

level = Level("SnowRescue", SNOW, size=3)
ground = level.ground

# ---- The land

ground.reshape(lambda x, z, _: WALL + 3 * STEP * (1 - (z.clip(-90, 130) + 90) / 220))
ground.lift(box((0, -200), (300, 80)), 8, 30)
ground.roughen(2.5, 30)
ground.roughen(16, 110, where=~box((0, 150), (300, 760), corner=60), edge=60, crests=True)
valley = Way([(4, -153), (-4, -118), (6, -84), (8, -48), (-4, -10), (-6, 28), (0, 70), (0, 100)], [44, 66, 60, 74, 58, 74, 62, 70])
valley = (valley | box((0, 124), (118, 88), corner=34)).rough(3, 18)
for number, brink in enumerate((-400, *BRINKS)):
    ground.plateau(valley & box((0, brink + 303), (400, 600)).rough(3.5, 17, number), (3 - number) * STEP, bumps=.6)
heap_drifts(ground, valley)
# It leaves the walls behind it as steep as they are.
ground.reshape(lambda x, z, before: before.clip(3 * STEP + SHELF), Way([(-8, -166), LANDING, LOOKOUT], [20, 18, 9]).rough(.6, 7), 17)
ground.lane([(14, -162), (17, -150), (12, -138)], [8, 8, 12], [3 * STEP + SHELF - .3, 3 * STEP + 3.2, 3 * STEP], edge=9)
STAIRS = [[(16, -116), (22, -100), (16, -84), (8, -70)], [(-10, -44), (-20, -28), (-16, -10), (-6, 4)], [(8, 34), (20, 50), (16, 68), (4, 84)]]
stairs = [ground.lane(points, [10, 8, 8, 10], [(3 - number - share) * STEP + .3 for share in (0, .25, .7, 1)])
          for number, points in enumerate(STAIRS)]
# Each with the terrace that it opens on.
GULLIES = {"Saddle": (0, [(-28, -128), (-46, -138), (-54, -154), (-68, -150)]), "Chimney": (0, [(22, -128), (42, -132), (54, -146), (68, -140)]),
           "Pines": (1, [(-20, -62), (-42, -70), (-54, -56), (-69, -62)]), "Ledge": (1, [(36, -62), (52, -72), (66, -64), (70, -48)]),
           "Scar": (2, [(-30, 8), (-48, -2), (-62, 8), (-69, 24)]), "Drift": (2, [(22, 14), (42, 6), (54, 20), (69, 14)]),
           "West shore": (3, [(-26, 82), (-46, 70), (-62, 76), (-72, 64)]), "East shore": (3, [(28, 84), (48, 72), (62, 78), (72, 64)])}
# Steeper walls would show between their rocks as teeth of snow and stretched slate.
gullies = [ground.lane(points, [12, 8, 9, 16], (3 - terrace) * STEP + .5, edge=6, rough=.8) for terrace, points in GULLIES.values()]
# Spurs in the bends of the second and the third would end in bare teeth.
ground.wear(6, disc((56, -134), 9) | disc((-56, -65), 7))
ground.keep_clear(disc(LANDING, 9))
for at, radius in [*((camp, 13) for camp in CAMPS), *((pad, 13) for pad in PADS), (TOWER, 8), (WRECK, 7)]:
    ground.flatten(at, radius)
    ground.keep_clear(disc(at, radius + 1))
ground.lift(Way([(-15.4, -73.6), (-7, -80.1)], 6.4).rough(.5, 4), .55, 2.4)
ground.lift(FURROW, -.55, 1.6)
ground.lift(FURROW.grown(1.2).rim(.8), .3, 1.4)
ground.lift(disc(BOW, 1.8).rough(.5, 3), 1.1, 2.4)
ground.keep_clear(FURROW | disc(BOW, 3))
trails = [Way(points, 5) for points in ([LOOKOUT, (17, -150), (12, -138), (4, -124), *STAIRS[0]], [STAIRS[0][-1], (6, -56), *STAIRS[1]],
                                        [STAIRS[1][-1], (-5, 20), *STAIRS[2]], [STAIRS[2][-1], (-12, 102), (-18, 122), (0, 132), (18, 122), (14, 102), STAIRS[2][-1]])]

# Nothing hides the view from there.
ground.keep_clear(Way([LOOKOUT, (10, -118)], [8, 26]))
# One walks, and sees the arrows, straight from each camp to the next stairs.
for camp, (first, *_, last), goal in zip(CAMPS, STAIRS, [*CAMPS[1:], TOWER]):
    ground.keep_clear(Way([camp, first], 7) | Way([last, goal], 7))
# Low ice on the bank beside the last stairs would seem to float.
ground.keep_clear(disc((27, 49), 4.5))
# Nor may any stand further on, where it would close a pocket that one slides into and can't walk out of.
ground.keep_clear(disc((28, 60), 5))
# At the foot of the northern wall, a boulder would hang over.
ground.keep_clear(disc((-31, 173), 2))

level.weather_ground()
ground.paint("ice", (ground.hollows(.25, 6) & valley.grown(-7) & patches(30, .3, 5)).rough(.4, 4), 1)
for trail in trails:
    ground.paint("road", trail.rough(.6, 5), 2)
    ground.tracks(trail, colour=(.66, .75, .88))
    ground.keep_clear(trail.grown(1))

# ---- What stands there

# Its beams are seen from where the players arrive.
level.piece("Light tower", TOWER, seated=False, change={"Beams": {"scale": 2}}).set("Model", "Beams", values={"colour": [1, .85, .6, .7]})
level.lamp(TOWER, WARM, 1100, 60, lift=34)
for pad in PADS:
    turn = heading(pad, TOWER)
    ground.stain(FLOODLIT, disc(pad, 12), 9)
    level.piece("Polar pad", pad, turn, seated=False)
    for aside in (-9, -6.4, 6.4, 9):
        level.piece("Barrier", before(pad, turn, aside, 16 - abs(aside) * .4), turn + aside * 3)
    for side in (-1, 1):
        mast = before(pad, turn, side * 13, -6)
        level.piece("Light mast", mast, heading(mast, pad))
level.piece("Light mast", (-3, -167), 40).set("Lamp", "Light", strength=900, colour=WARM)
ground.stain(FLOODLIT, disc(LANDING, 9), 9)
for camp, mast, cabin, turn in zip(CAMPS, [(-4, -110), (14, -38), (-12, 38)], [(-20, -155), (31, -35), (-30, 46)], (100, -140, 130)):
    level.piece("Light mast", mast, heading(mast, camp)).set("Lamp", "Light", strength=520, colour=PALE)
    ground.stain(FLOODLIT, disc(camp, 7), 9)
    put_station(level, cabin, turn)
for at, turn, colours in [((22, -136), 20, (RED, BLUE)), ((-4, -66), 70, (YELLOW,)), ((8, 8), -30, (BLUE, RED, YELLOW)), ((-20, 88), 50, (RED, YELLOW, BLUE)),
                          ((26, 96), -40, (YELLOW, RED)), ((-22, 154), 60, (BLUE, BLUE, RED))]:
    put_cargo(level, at, turn, *colours)
for trail in trails[:3]:
    level.row("Road lamp", trail, 15, 3.4, between=(.16, 1))
level.row("Road lamp", trails[3], 22, -3.4)

# Red flares warn of the gullies out of which the swarm comes; farther in, it has taken root.
for number, gully in enumerate(gullies):
    ground.stain((.8, .72, .9), (gully - disc(gully.at(0), 12)).grown(-.5).rough(1.5, 7), 4)
    side = 1 - number % 2 * 2
    level.piece("Signal flare", gully.at(.07, 4.6 * side), seated=False, lift=-.08)
    level.piece("Signal flare", gully.at(.2, -3.6 * side), seated=False, lift=-.08)
    for share, aside in ((.4, side), (.68, -side)):
        level.piece("Swarm roots", gully.at(share, 3.5 * aside), gully.heading(share) - 90 * aside, seated=False)
# Rock breaks through the bank below the landing, which would be a bare slope.
for prop, at, turn, scale in [("Strata 2", (4.2, -146), 96, (.5, .3, .55)), ("Strata 3", (-.8, -144.6), 108, (.42, .34, .42)), ("Slate boulder", (6.8, -143.2), 40, .7),
                              ("Strata 1", (-8.6, -146.4), 92, (.45, .36, .45)), ("Slate boulder", (-4.6, -141), 120, .9), ("Slate boulder", (1.6, -141.8), 200, .5)]:
    level.piece(prop, at, turn, scale=scale, lift=-.25)
for at, scale in [((2.2, -143), 1.3), ((5.8, -144.6), 1.1), ((-3, -142.6), 1.4), ((-6.4, -143.4), 1.2), ((-10.6, -143.2), 1.3)]:
    level.piece("Flame reed", at, at[0] * 60, scale=scale)
# One of the ships that nobody came for.
level.piece("Crashed dropship", WRECK, (-1, 128, -8), lift=-1.95, seated=False)
ground.stain((.45, .44, .48), disc(WRECK, 7).rough(2, 6), 5)
ground.stain((.6, .6, .66), FURROW.rough(.6, 3), 1.4)
for at in ((-3, -69), (-13, -66)):
    level.piece("Signal flare", at, seated=False, lift=-.08)

yards = disc((0, 98), 26)
for place in (*CAMPS, *PADS):
    yards |= disc(place, 24)
ICEFALLS = box((50, -126), (60, 84)) | box((0, BRINKS[1]), (70, 20)) | box((0, BRINKS[2]), (74, 20)) | box((0, 170), (90, 30))
pockets = NOWHERE
for gully in gullies:
    pockets |= gully.grown(9) - valley
# There, rock stands between the ice, and low rocks and blocks hide where the ground bends up.
level.cliffs = slate_walls(~ICEFALLS) + ice_walls(ICEFALLS) + [
    Cliffs(WALLS, stands=.6, reaches=(.8, 1.1), width=(1.3, 1.9), spacing=.95, higher=3, turns=14, where=pockets & ICEFALLS),
    Cliffs(UPRIGHT, stands=.12, reaches=(.25, .6), width=(.5, .9), spacing=.9, higher=3, where=pockets & ICEFALLS),
    Cliffs(WALLS, stands=.12, reaches=(.3, .6), width=(.6, 1), spacing=1.1, higher=3, turns=14, where=pockets - ICEFALLS)]
level.scatter += [Scatter(STRATA, 1.6, (.3, .6), company=1, leans=0, drift="scree", turns=COMBED, where=valley),
                  Scatter(["Ice blades", "Ice block"], 1.8, (.7, 1.4), company=2, where=valley),
                  pines(26, valley.grown(6) - box((0, 128), (70, 60))), *undergrowth(valley, 1.1, built_on=yards)]
level.horizon = [Horizon(PEAKS, 16, (5, 130), (.8, 1.3))]
level.light(sun=(40, 282), colour=[.66, .8, 1], strength=3.5, air={
    "sky": "turbulent", "lightFrom": "", "sunHaze": .3, "skyLight": 1.8, "ambientLight": 2.1, "fog": .0042, "fogThinning": .022, "bloom": .22})
let_it_snow(level, "Heavy")

# ---- The match


def stop_at(at, turn, returns, deposits, gullies, waves, start=None, **rows):
    # On Normal, who builds slowly is still without a gun when the swarm comes.
    tuned(waves, spares=("Easy", "Normal"), **{"Normal": (.65, -.2, -.4, .67), **rows})
    ahead, *drops = [before(at, turn, *place) for place in [(0, 12), (-7, 8), (7, 8)]]
    level.stage(level.base(at, turn), level.starts(start or ahead) + havens(level, returns, at), deposits=[level.deposit(place) for place in deposits], drops=drops,
                groups=[level.attack_group(name, GULLIES[name][1][-1]) for name in gullies], waves=waves)


stop_at(CAMPS[0], 110, [(-18, -142), (-5, -100)], [(-26, -112), (-12, -137)], ["Saddle", "Chimney"], start=(6, -132), waves=[
    Wave("Shapes in the storm", [RUNNER], 12, 2, group=0, share=1, damage=-.4),
    Wave("Down the chimney", [RUNNER, LEAPER], 20, .8, group=1, share=.6, damage=-.1)],
    # As few as on Normal, but no fewer, or the first camp would hold by itself.
    Easy=(.65, -.2, -.4, .5))
stop_at(CAMPS[1], -90, [(16, -77), (11, -24)], [(34, -41), (26, -66), (-16, -52)], ["Pines", "Ledge"], [
    Wave("Out of the pines", [RUNNER, FORKTAIL, FLYER], 28, .45, group=0, share=.6, health=.4, damage=.4),
    Wave("Lights that crawl", [RUNNER, BOMB, CLUSTER, MANTIS], 34, .4, group=1, share=.6, bosses=[BRUTE], health=.35, damage=.35)])
stop_at(CAMPS[2], 90, [(-11, 0), (-11, 52)], [(-33, 36), (-18, 43), (20, 24)], ["Scar", "Drift"], [
    Wave("Blown in", [FLYER, FLYER, LEAPER], 28, .45, share=.5, health=.3, damage=.35),
    Wave("The search party", [RUNNER, RUNNER, LEAPER, CORRUPTOR], 24, .6, group=1, share=.6, bosses=[TANK, TANK], health=.4, damage=.25)])
stop_at((0, 98), 180, [(0, 70), (14, 121)], [(-18, 142), (18, 142), (-40, 100), (40, 100)], ["West shore", "East shore"], [
    Wave("The first ship", [RUNNER, LEAPER], 48, .45, group=0, health=.5, damage=.45),
    Wave("The second ship", [RUNNER, MANTIS, STRIDER], 36, .5, group=1, bosses=[BRUTE], health=.6, damage=.5),
    Wave("The third ship", [FLYER, FLYER, FORKTAIL, BOMB], 60, .35, share=.6, bosses=[DRAKE, BRUTE], health=1, damage=.9),
    Wave("The last to leave", [RUNNER, LEAPER, MANTIS, STRIDER], 62, .35, share=.6, bosses=[REAVER, BRUTE, TANK, TANK], health=.9, damage=.55)],
    Easy=(.45, -.3, -.6, .34), Normal=(.45, -.3, -.6, .5))
modes.rescue(level, (LANDING, -70), [(pad, heading(TOWER, pad)) for pad in PADS],
             leftShelter={"template": "Left shelter"})

# From inside, its hold would be all that they see as they arrive.
holds = [place for place in level.group("Places").children if place.name.startswith("Hold")]
for place, (aside, ahead) in zip(holds, [(0, 0), (2, -1), (-2, -1), (0, -2.2), (3.6, -2), (-3.6, -2), (2, -3.4), (-2, -3.4)]):
    place.at, place.turn, place.lift = before(LOOKOUT, -28, aside, ahead), -28, 0

level.hub("WavePace", start=8)
# Four droids would leave one runner of the first wave alive, and that gnaws at the camp for half an hour.
level.hub("Onslaught", squad=["CombatDroid"], guards=8, mending=.01)

level.view("Heights", (4, -128), (14, 28, -100))
level.view("Brink", (19, 54), (0, 9, 120))
level.view("Pads", (-44, 112), (0, 9, 126))
level.card((-30, 15, 74), (2, 11, 122))
level.write()
