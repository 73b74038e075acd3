"""A fort on a mesa, above a pass. Three ramps lead up to it, and most of the minerals lie exposed below."""

import math

import numpy as np

from biomes import Horizon
from desert_biome import DESERT, HOODOOS, barricade, bedrock, darken_above, debris, floodlight, growth, stores, walls_of, wear_down
from level import Level
from regions import Way, box, disc, heading, outline, turned
from returning import returns
from swarm import BOMB, BRUTE, CLUSTER, FLYER, FORKTAIL, LEAPER, REAVER, RUNNER
from trails import strewn
from waves import Wave, tuned

PASS, TABLELAND = -6, -.5
RAMPART_LENGTH = 4
RIM = [(-5, 18), (-16, 15), (-22, 7), (-22, -3), (-23, -18), (-14, -30), (14, -30), (23, -18), (22, -3), (22, 7), (16, 15), (5, 18)]
DROPSHIP = 14, 84
# From the foot to the top.
RAMPS = [((0, 40), (0, 20)), ((-44, 2), (-24, 2)), ((44, 2), (24, 2))]

level = Level("Desert", DESERT, size=2, height=TABLELAND)
ground = level.ground

# ---- The land

ground.roughen(.7, 30)
ground.dunes(8, 80, where=~box((0, 0), (260, 260)), edge=60)
floor = outline((-54, -22), (-36, -50), (6, -56), (42, -46), (56, -16), (55, 22), (32, 46), (0, 53), (-34, 45), (-56, 22)).rough(2.5, 16)
GAPS = {"North": [(0, 46), (6, 60), (-6, 72), (-22, 72)], "West": [(-50, 4), (-64, 10), (-72, 24), (-70, 38)],
        "East": [(50, 0), (64, -6), (73, -20), (70, -34)]}
for at, radius, height in [((-46, 66), 8, 11), ((38, 68), 13, 7), ((42, 72), 6, 9), ((-74, -14), 10, 7), ((76, 22), 9, 15), ((-30, -72), 14, 10)]:
    ground.lift(disc(at, radius).rough(2, 9), height, 2.5)
ground.plateau(floor, PASS, bumps=.45)
gaps = [ground.lane(points, [16, 9, 11, 15], PASS, rough=.8) for points in GAPS.values()]
mesa = outline(*RIM)
ground.plateau(mesa.grown(2), 0, edge=2.5)
for foot, top in RAMPS:
    ground.lane([foot, top], 8.5, [PASS, 0], edge=2)
wear_down(ground, 0)
# A dropship has slid up to the rim, and heaped up sand before its nose.
furrow = ground.gully([DROPSHIP, (20, 93), (27, 104)], 7, 1.1, edge=3)
ground.lift(disc((9, 76), 2.5).rough(.8, 4), 1, 2.5)

level.weather_ground()
darken_above(ground, TABLELAND - 2, floor.grown(34).rough(5, 20) - floor)
road = Way([(-70, 32), (-65, 11), (-50, 12), (-34, 34), (0, 45), (32, 34), (49, 6), (64, -6), (72, -26)], 5)
for way in (road, gaps[0].grown(-3), Way([(-22, 2), (22, 2)], 5), Way([(0, -10), (0, 18)], 6), disc((0, -6), 9)):
    ground.paint("track", way.rough(.8, 5), 2)
ground.paint("track", (floor - mesa.grown(6)).rough(3, 9), 5, .45)
ground.tracks(road)
ground.keep_clear(mesa.grown(-3) | road)

# ---- What stands on it

for foot, top in RAMPS:
    run = math.dist(foot, top)
    for share in (.1, .3, .5, .7, .9):
        x, z = np.add(foot, np.subtract(top, foot) * share)
        level.piece("Ramp plate", (x, PASS * (1 - share) + .05, z), (math.degrees(math.atan2(PASS, run)), heading(foot, top), 0),
                    scale=(1, 1, math.hypot(run, PASS) / 20))
    for side in (-1, 1):
        floodlight(level, tuple(np.add(top, turned(side * 5.5, 4, heading(foot, top)))), foot)
        # They keep everybody from stepping onto the ramp from aside, where one gets caught on its edge.
        for number, share in enumerate(np.arange(.04, .7, .1)):
            at = np.add(foot, np.subtract(top, foot) * share) + turned(side * 5.6, 0, heading(foot, top))
            level.piece("Crag rubble", tuple(at), heading(foot, top) + 90 + number * 37 % 24 - 12 + 180 * (number % 2),
                        scale=(.75, .65 + share, .75))
for wall in (RIM[:3], RIM[3:9], RIM[9:]):
    for start, end in zip(wall, wall[1:]):
        count = round(math.dist(start, end) / RAMPART_LENGTH)
        # Cliffs may stand under a wall, which is why it is not laid on the ground.
        for share in np.arange(.5, count) / count:
            x, z = np.add(start, np.subtract(end, start) * share)
            level.piece("Rampart", (x, 0, z), heading(start, end) + 90, scale=(math.dist(start, end) / count / RAMPART_LENGTH, 1, 1))
# Its ladder faces who stands on the landing plate.
level.piece("Climbed watchtower", (-9, -23), 111)
level.piece("Crew cabin", (6, -26), 0)
level.piece("Storage tank", (19, -15.5), -40, scale=.45)
level.piece("Awning", (-16, 9), 130, scale=.85)
for at, turn in [((6, -13), 15), ((-17.5, -18), 60), ((14, 11), 130)]:
    stores(level, at, turn)
for at, turn in [((-8, 10), -25), ((8, 10), 25), ((-9, 42), 0), ((46, 12), 70), ((-46, -8), -100)]:
    barricade(level, at, turn)
level.piece("Landing plate", (0, 0, 3))
# Paved from there to the head of each ramp.
for side in (-1, 1):
    for number in range(2):
        level.piece(f"Haul road {1 + number}", (side * (10.7 + 8 * number), .01, 2), side * 90)
level.piece("Haul road 2", (0, .01, 13.7))
level.piece("Landing plate", (14.1, 0, -22.5), 45, scale=.7)
level.piece("Parked bomber", (14.5, .72, -23), -140)
level.piece("Hauler", (-20, 31), 62)
# It came down on the rim, in sight of the fort.
level.piece("Downed dropship", DROPSHIP, 212, seated=False)
ground.stain((.5, .45, .43), (disc(DROPSHIP, 7) | furrow.grown(-1)).rough(2, 5), 4)
level.piece("Burnt tank", (15, 47), 205)
# Who begins sees it beyond the north ramp, and the planet within it.
level.piece("Stone arch", (-4, -6, 136), 6, scale=3.1)
for at, scale in [((-30, 22), 1.5), ((-33, 14), .9), ((39, -22), 1.9), ((-24, -48), 1.1)]:
    level.piece("Hoodoo", at, at[0] * 9, scale=scale)

near = (floor | gaps[0] | gaps[1] | gaps[2]).grown(7)
fort = mesa.grown(8) | box((0, 2), (92, 18)) | box((0, 30), (18, 24))
plated = Way(RAMPS[0], 13) | Way(RAMPS[1], 13) | Way(RAMPS[2], 13)
level.cliffs = walls_of("Crag", near, ~fort) + walls_of("Crag", where=fort, reaches=(.86, .97))
level.scatter = [HOODOOS, *strewn(gaps[0] | gaps[1] | gaps[2]), bedrock("Crag", near.grown(14) - near.grown(-2)), *debris("Crag", near - plated), *growth(near.grown(4) - plated.grown(2))]
level.horizon = [Horizon(["Butte", "Butte", "Mesa"], 16, (30, 240), (1, 1.9))]

# ---- The match

# What lies outside is worth the risk.
deposits = [level.deposit(at, minerals=1200) for at in [(-15, -11), (15, -10)]]
deposits += [level.deposit(at, minerals=1300) for at in [(15, 37), (-43, 30), (38, -11), (-8, -45)]]
# In easy matches some lie at the foot of the fort.
for deposit, at in zip(deposits[2:5], [(9.5, 28), (-31, 9.5), (31, -5)]):
    place = level.put(None, at, name=f"Easy place of {deposit.name}", group="Places", lift=-.1)
    deposit.set("MineralPositioner", difficultPositions=[{"transform": place, "difficulty": "Easy"}]).set("Obstacle", size=[2, 4, 2])
starts = level.starts((0, 0))
level.stage(level.base((0, -11)), starts, deposits=deposits, drops=[(-4, -6), (4, -6), (-8, -4)],
            groups=[*(level.attack_group(name, points[-1]) for name, points in GAPS.items()),
                    # Some climb out of the ground beside the north ramp, which the players face, and are up it while the others
                    # still come through the gaps.
                    level.attack_group("Foot of the fort", [(-12, 36), (11, 42)], only=[RUNNER, LEAPER])],
            # The siege has begun: the fort's own guns and the bombers are needed from the first wave on.
            waves=tuned([Wave("Up the north ramp", [RUNNER, RUNNER, LEAPER], 26, .45, group=3, share=.7),
                         Wave("Wings", [FLYER, FLYER, FLYER, FORKTAIL, RUNNER], 44, .45, group=2, share=.6, damage=.2),
                         Wave("Swarm", [RUNNER, RUNNER, LEAPER], 64, .28, group=0, share=.6, bosses=[BRUTE], damage=.1),
                         Wave("The brutes", [RUNNER, LEAPER, LEAPER, FLYER], 50, .4, group=1, share=.5, bosses=[BRUTE, BRUTE], health=.1, damage=.1),
                         Wave("Bombs on the flanks", [RUNNER, LEAPER, LEAPER, BOMB, CLUSTER], 50, .55, group=0, share=.2, bosses=[REAVER], damage=-.1),
                         Wave("Through every gap", [RUNNER, RUNNER, LEAPER, FLYER], 60, .45, share=.34, bosses=[BRUTE], damage=-.1),
                         Wave("Wings over the fort", [FLYER, FLYER, FORKTAIL, RUNNER], 54, .45, group=2, share=.5, bosses=[BRUTE], damage=-.1),
                         # None that bites from afar: newcomers would look for the last one for minutes.
                         Wave("All they have", [LEAPER, LEAPER, RUNNER, RUNNER, FLYER, FORKTAIL], 60, .6, group=0, share=.5, bosses=[BRUTE, BRUTE], damage=-.1)],
                        # The fort's guns alone don't hold it.
                        Easy=(.45, -.3, -.1, .34)))
for side in (-1, 1):
    level.put("Turret", (side * 7.5, .05, 15.5), side * 15).set("VRTurretController", teamId=0, structureActive=True)
# Bombers answer as soon as a crowd has come through the gaps.
level.hub("WaveManager", callEagle=True, eaglePeriod=40)
level.hub("DropshipCaller", eagleSpawnPoint=level.mark("Bombers", (-260, 90, 420)),
          eagleDropPoints=level.marks("Strike", [(0, 47), (-50, 6), (50, 0), (-30, 34), (32, 32)]))
# Whoever mans the gun at the head of the north ramp has the whole pass before it. What is stacked beside it can be shoved
# down the ramp by a pulse, or hurled with what lies in the crate behind it.
level.put("RideableTurretEditor_Networked", (0, .06, 17.4), name="Ramp gun")
for side in (-1, 1):
    for template, aside, ahead, height in [("Loose barrel", 3.5, 19, .46), ("Loose barrel", 4.2, 18.8, .46), ("Loose barrel", 3.7, 18.2, .46),
                                           ("Loose prop", 4.1, 17.2, .36), ("Loose prop", 4.1, 17.2, 1.04)]:
        level.put(template, (aside * side, height, ahead), aside * 70 * side)


def leave_weapon(weapon, at, turn):
    level.put("Dropship_Rewards", at, turn, name=f"{weapon} crate").set(
        "DropshipParachute", landed=True, despawnTimer=0, predefinedRewards=f"Weapon,{weapon},True")


leave_weapon("Gravity", (7.5, .05, 14.4), -35)
# The watchtower's gallery overlooks the gaps, at a sniper's distance.
leave_weapon("AK8", (-4.35, 16.95, -21.1), 67)
# The fallen come back there too, and only there while the swarm holds the landing plate.
returns(level, starts, [(17, -4), (-17, -4), (1, -21)], (0, 0))
level.hub("WavePace", start=12)
level.hub("Comentator", initialExplanation="voices/introduction-defense",
          messagesOnWaveClear=[{"waveIndex": wave, "clip": f"voices/wave-cleared-{line}"}
                               for wave, line in enumerate((2, 3, 4, 6, 5, 2, 7), 1)])

# ---- The look

# The sun goes down behind the fort, whose lamps are lit.
level.light(sun=(9, 118), planet=(15, -2, {"size": 19, "colourMap": "planets/pale.jpg", "haze": .45}), colour=[1, .5, .38], strength=10,
            air={"sky": "fire", "sunHaze": .6, "skyLight": 1, "ambientLight": 2.6, "fog": .0034, "fogThinning": .05, "saturation": 1.14, "bloom": .2})
level.view("Fort", (4, 13), (-4, 7, -20))
level.view("Ramp", (2, 18), (-8, -2, 60))
level.view("Pass", (30, 36), (0, 4, -6))
level.card((14, 7.5, -37), (-2, 9, 40))
level.write()
