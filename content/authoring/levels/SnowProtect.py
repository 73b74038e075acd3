"""A road climbs the glacier, under one bridge of ice, past a frozen freighter and over another. The swarm lies in
wait at both bridges."""

import modes
from biomes import Cliffs, Horizon, Scatter
from level import Level
from regions import Way, box, disc, patches
from snow_biome import BLUE, GLACIER, PEAKS, RED, SERACS, UPRIGHT, YELLOW, before, heap_drifts, ice_walls, let_it_snow, pines, put_cargo, put_station, slate_walls, undergrowth
from swarm import BOMB, BRUTE, CLUSTER, FLYER, FORKTAIL, LEAPER, MANTIS, REAVER, RUNNER, STRIDER, TANK
from waves import Wave, tuned

WALL, DEPTH = 11, 8
SWARM = [1, .2, .8]
# The collector stops at each of them.
CAMPS = [(-22, -150), (14, -48), (-22, 40), (16, 146)]
ARRIVAL = (-17, -165.5)
ARCH, SPAN = (0, -92), (0, 92)
COURSE = [(-12, -152), (-8, -128), (0, -108), ARCH, (2, -72), (4, -48), (-6, -18), (-12, 12), (-11, 40), (-2, 62), (0, 76), SPAN,
          (0, 108), (3, 126), (6, 146)]

level = Level("SnowProtect", GLACIER, size=3, height=WALL)
ground = level.ground


def rise(z):
    """The glacier is level under the last bridge, and from there on."""
    return (min(z, 62) + 150) * .03


# ---- The land

ground.roughen(2.2, 26)
ground.reshape(lambda x, z, before: before + (z.clip(-150, 62) + 150) * .03)
ground.dunes(10, 90, where=~box((0, 0), (280, 460)), edge=60)
valley = Way(COURSE, [44, 46, 34, 22, 30, 48, 34, 16, 46, 30, 36, 36, 36, 30, 46])
valley = (valley | disc(CAMPS[0], 21) | disc(CAMPS[1], 22) | disc(CAMPS[2], 22) | disc(CAMPS[3], 22)).rough(2.5, 15)
ground.reshape(lambda x, z, _: (z.clip(-150, 62) + 150) * .03, valley, 3)
heap_drifts(ground, valley)
CLEFTS = {"West of the arch": [(-6, -74), (-28, -70), (-42, -84), (-60, -80)], "East of the arch": [(10, -114), (34, -116), (48, -100), (66, -104)],
          "Under the keel": [(2, -12), (24, -8), (42, -20), (62, -14)], "Moulin": [(-20, 22), (-42, 12), (-52, -6), (-68, -10)],
          "Icefall": [(-6, 138), (-30, 134), (-44, 152), (-64, 150)], "Cornice": [(20, 128), (42, 122), (56, 138), (68, 156)]}
clefts = [ground.lane(points, [12, 8, 9, 18], rise(points[0][1]) + .5, rough=.8) for points in CLEFTS.values()]
road = ground.lane(COURSE, 9, [rise(z) + .1 for _, z in COURSE], edge=4)
DECK = rise(SPAN[1]) + .1
crevasse = ground.lane([(-66, 98), (-36, 90), SPAN, (34, 95), (66, 86)], [14, 10, 14, 10, 14], DECK - DEPTH, edge=2, rough=.6)
# The swarm climbs out of it to both sides, and so does whoever has fallen in.
clefts += [ground.lane([(side * 46, 92), (side * 42, 92 + side * 13), (side * 28, 92 + side * 22), (side * 10, 92 + side * 22)],
                       7.5, [DECK - DEPTH, DECK - 6, DECK - 2, DECK], edge=2) for side in (-1, 1)]
# The wind heaps snow against their walls.
for number, cleft in enumerate(clefts[:len(CLEFTS)]):
    ground.lift(cleft.grown(-.3).rim(1) & patches(9, .6, number), 1.6, 4)
# Whoever falls off the bridge must not get caught between ice and bridge.
ground.keep_clear(box(SPAN, (24, 34)))
for camp in CAMPS:
    ground.plateau(disc(camp, 13), rise(camp[1]) + .2, edge=5)
    ground.keep_clear(disc(camp, 14))
ground.plateau(disc((ARRIVAL[0], ARRIVAL[1] - 1.5), 4.5), .2, edge=4)
ground.keep_clear(disc(ARRIVAL, 7))
for at, foot in [((12, -130), (6, -146)), ((-15, -38), (-10, -54)), ((6, 44), (2, 28)), ((-11, 154), (2, 160))]:
    ground.plateau(disc(at, 4.5).rough(.6, 7), rise(at[1]) + 3.2, edge=4)
    ground.ramp(foot, at, 4)
    ground.keep_clear(disc(at, 4))

level.weather_ground()
ground.paint("road", road.grown(-1.2).rough(.5, 5) - crevasse.grown(3), 2)
ground.paint("ice", crevasse.grown(-4.5).rough(1.5, 6), 1.5)
NUNATAKS = disc((-44, -150), 24) | disc((-46, 44), 22) | disc((44, 150), 22)
# There, what shows between the rocks is slate as well.
ground.stain((.8, .52, .48), NUNATAKS.grown(3) & ground.steeper(52), 1)

# ---- What stands there

level.piece("Ice arch", (ARCH[0], rise(ARCH[1]) + 15, ARCH[1]), 90)
level.piece("Ice span", (SPAN[0], DECK + .16, SPAN[1]))
level.piece("Freighter", (42, 35, 14), (-15, -82, 0))
for at, scale in [((34, 8), 1.7), ((46, 5), 2), ((58, 3), 1.9), ((70, 2), 2.4), ((84, 3), 2.6), ((40, 20), 2), ((62, 22), 2.2)]:
    level.piece(SERACS[at[0] % 3], at, at[0] * 31, scale=(scale * 1.4, scale * .9, scale * 1.4))
# A drift there is narrower than the cargo on it.
ground.flatten((-15, -62), 5.5, 3)
for at, turn, colours in [((-16, -10), 30, (RED,)), ((6, -24), -50, (YELLOW, BLUE)), ((-3, 26), 10, (BLUE,)), ((-15, -62), 12, (RED, YELLOW, BLUE)),
                          ((2, -163), 80, (YELLOW, BLUE, RED)), ((-9, 128), -20, (RED, YELLOW))]:
    put_cargo(level, at, turn, *colours)
put_station(level, (11, -139), -100)
# Its steps come down there.
ground.plateau(disc((5, -146.2), 2.4), float(ground.height(11, -139)), edge=3)
put_station(level, (29, 139), -75)
# The ice of the clefts glows with what hides in it.
for cleft in clefts[:len(CLEFTS)]:
    for share, strength in ((.3, 100), (.62, 160)):
        level.lamp(cleft.at(share), SWARM, strength, 19, lift=3.5)
    level.piece("Swarm roots", cleft.at(.56, 3.4), cleft.heading(.56) - 90, seated=False)
    ground.stain((.86, .74, .92), cleft.grown(-1).rough(1, 6), 4)
for side, between in [(1, (.03, .76)), (-1, (.86, 1))]:
    level.row("Road lamp", road, 24, 4.6 * side, between=between)
for aside, along in [(-5, -14), (5, -14), (-5, 14), (5, 14)]:
    level.piece("Road lamp", (SPAN[0] + aside, SPAN[1] + along))

yards = disc(CAMPS[0], 24) | disc(CAMPS[1], 24) | disc(CAMPS[2], 24) | disc(CAMPS[3], 24)
level.cliffs = slate_walls(NUNATAKS) + ice_walls(~NUNATAKS)
# There is no room for wide ones where the swarm climbs out.
level.cliffs.append(Cliffs(UPRIGHT, .45, (1, 1.25), (.5, .75), .95, higher=3, turns=14, where=crevasse.grown(9) - box(SPAN, (34, 40))))
level.scatter += [Scatter(SERACS, .25, (1, 2.2), company=1, leans=0, where=~valley.grown(8)), pines(14, NUNATAKS.grown(8)), *undergrowth(valley, .7, built_on=yards)]
level.horizon = [Horizon(PEAKS, 9, (5, 150), (.8, 1.3))]
let_it_snow(level, "Light")

# ---- The match

LAIRS = {**{name: points[-1] for name, points in CLEFTS.items()}, "Crevasse, west": (-64, 97), "Crevasse, east": (64, 87)}


def camp_at(number, turn, deposits, lairs, waves, start=None, looks=10):
    # On Normal, who builds slowly has little at the last camp when the swarm comes.
    rows = {"Easy": (.45, -.3, -.7, .34), "Normal": (.45, -.3, -.7, .5)} if number == 3 else {"Normal": (.65, -.2, -.4, .67)}
    # Between the camps the collector has nobody but the players, and at the last one little else.
    if number > 0:
        rows["Hard"] = (.9 if number == 3 else .97, .05, .1, 1.25)
    tuned(waves, spares=("Easy", "Normal"), **rows)
    ahead, *drops = [before(CAMPS[number], turn, *place) for place in [(0, 12), (-7, 8), (7, 8)]]
    level.stage(level.base(CAMPS[number], turn), level.starts(start or ahead, looks), deposits=[level.deposit(at, minerals=900) for at in deposits], drops=drops,
                groups=[level.attack_group(name, LAIRS[name]) for name in lairs], waves=waves)


camp_at(0, 70, [(-32, -144), (-26, -163), (-13, -112)], ["West of the arch", "East of the arch"], [
    Wave("Under the arch", [RUNNER], 8, 2, group=0, share=1, damage=-.7),
    Wave("The ambush", [RUNNER, LEAPER, LEAPER], 12, 2.5, share=.5, damage=-.5)], start=ARRIVAL, looks=-5)
camp_at(1, -80, [(26, -40), (24, -59)], ["Under the keel", "Moulin"], [
    Wave("Stowaways", [RUNNER, FORKTAIL, FLYER], 13, .8, group=0),
    Wave("The freighter's guard", [RUNNER, RUNNER, MANTIS], 13, .8, group=1, bosses=[TANK], damage=-.1)])
camp_at(2, 80, [(-34, 48), (-32, 29), (12, 70)], ["Crevasse, west", "Crevasse, east"], [
    Wave("Out of the crevasse", [FLYER, FLYER, LEAPER], 14, .7, share=.5),
    Wave("Bombs on the bridge", [RUNNER, BOMB, CLUSTER], 13, .8, group=1)])
camp_at(3, -110, [(28, 154), (14, 161), (-12, 118)], ["Icefall", "Cornice", "Crevasse, east"], [
    Wave("Calving", [RUNNER, LEAPER, FLYER], 34, .35, group=1, health=.6, damage=.6),
    Wave("Icefall", [RUNNER, LEAPER, FORKTAIL], 35, .25, group=0, health=.8, damage=.7),
    Wave("Stilts", [LEAPER, MANTIS, STRIDER], 28, .5, group=1, bosses=[BRUTE], health=.45, damage=.4),
    Wave("The glacier's heart", [LEAPER, MANTIS, STRIDER, FLYER], 35, .3, share=.4, bosses=[REAVER, BRUTE, TANK], health=.65, damage=.5)])
# It waits where the players look as they arrive, and where the gate's ramps are not in its way.
modes.protect(level, collector=False, isEscort=True, escortMinerSpeed=1, escortCheckpointTime=18,
              actorToProtect=level.put("Collector", (-12.3, -149.2), 50, "Collector"))

# At the last camp, where nobody is left behind. What gnaws at gates would let the collector be.
level.hub("Onslaught", after=400, swarm=["Hunter"])
# On Easy and Normal, each wave leaves time to build for the next.
level.hub("WavePace", start=5, pause=20)

# It clears the road for the collector.
PARKED = (-9, -154.5)
ground.flatten(PARKED, 4)
ground.keep_clear(disc(PARKED, 5))
level.put("RideableTank", PARKED, 2, lift=.1)

level.view("Road", (-11, -138), (0, 11, -92))
level.view("Freighter", (-2, -60), (14, 20, 10))
level.view("Crevasse", (-24, 91), (0, 4, 92))
level.card((-3, 7, -64), (10, 21, 10), 56)
level.write()
