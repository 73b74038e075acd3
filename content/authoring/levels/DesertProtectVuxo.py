"""A road winds up a mountain by night, to a launch tower. A bridge cuts off its second bend, and a lift its last."""

from dataclasses import replace

import numpy as np

import modes
from biomes import Horizon, Scatter
from desert_biome import DESERT, WARM, barricade, bedrock, floodlight, stores, walls_of
from level import Level
from regions import Way, box, disc, patches
from swarm import BOMB, BRUTE, CLUSTER, CORRUPTOR, DRAKE, DROID, DRONE, FLYER, FORKTAIL, LEAPER, MANTIS, REAVER, RUNNER, SCORPION, STRIDER
from waves import Wave, tuned

FOOT, SOUTH_RIM, NORTH_RIM, SHELF, SUMMIT = 0, 14, 14, 24, 38
CAMPS = [(-36, -148), (-36, -84), (-36, -6), (0, 122)]
EMBER = [1, .42, .14]
BRIDGE, LIFT = (-36, -45), (-14, 66)
WRECK = (-7, -155.5)
HIDING = [(-31, 147.5), (-29.5, 150.5)]

level = Level("DesertProtectVuxo", replace(DESERT, material="desert-night-ground"), size=3)
ground = level.ground

# ---- The land

bends = [(CAMPS[0], FOOT), ((-10, -148), FOOT), ((22, -146), 2), ((48, -130), 5), ((34, -108), 8), ((0, -104), 12),
         ((-26, -90), SOUTH_RIM), ((-4, -74), SOUTH_RIM), ((28, -70), 15), ((52, -48), 17), ((36, -20), 16), ((0, -14), NORTH_RIM),
         (CAMPS[2], NORTH_RIM), ((-52, 20), 17), ((-40, 46), 22), ((-12, 52), SHELF), ((22, 50), 26), ((50, 66), 30),
         ((50, 96), 35), ((26, 114), SUMMIT), (CAMPS[3], SUMMIT)]
road = Way([at for at, _ in bends], 9, [height for _, height in bends])
slope = box((0, -8), (128, 316), corner=30).rough(5, 30)
ground.reshape(lambda x, z, _: np.interp(z, [-330, -170, -110, -60, 10, 60, 100, 150, 420], [-10, 9, 21, 26, 28, 38, 47, 47, 20]))
ground.roughen(1.5, 30)
ground.roughen(45, 190, where=~box((0, -150), (420, 900)), edge=130, crests=True)
ground.reshape(lambda x, z, _: road.measure(x, z)[2], slope, 3)
ground.soften(2, slope.grown(-4))
summit = (disc((0, 124), 36) | box((LIFT[0], 84), (22, 32), corner=6)).rough(1, 12)
camps = disc(CAMPS[0], 17) | disc(CAMPS[1], 17) | disc(CAMPS[2], 17)
landings = box(BRIDGE, (10, 70)) | box((LIFT[0], 60), (16, 16))
spurs = (Way([(-64, -118), (-20, -124), (22, -127)], 9) | Way([(64, -90), (30, -89), (6, -89)], 9)
         | Way([(64, 14), (10, 16), (-26, 24)], 20) | Way([(6, 72), (30, 80)], 12))
ground.lift((spurs | patches(20, .2, 4)).rough(2, 10) - (road.grown(4) | camps | disc((-20, -73), 5) | landings | summit.grown(3)) & slope.grown(2), 6.5, 2.5)
ground.plateau(summit | disc(HIDING[0], 8), SUMMIT, edge=2)
ground.keep_clear(disc(HIDING[0], 6))
for camp, height in zip(CAMPS, (FOOT, SOUTH_RIM, NORTH_RIM)):
    ground.plateau(disc(camp, 16), height, edge=4)
ground.plateau(box(BRIDGE, (12, 56)), SOUTH_RIM)
ground.plateau(box((LIFT[0], 60), (14, 14)), SHELF, edge=1)
ground.lane([at for at, _ in bends], 9, [height for _, height in bends], edge=3)
ground.plateau(Way([(-120, -38), (-70, -47), BRIDGE, (0, -43), (26, -46)], [26, 20, 17, 18, 10]).rough(1, 12), -4, edge=3)
# Whoever falls into the ravine walks back up to the road, and no further out than a rockfall.
ground.ramp((-12, -42), (42, -57), 7)
ground.plateau(Way([(-78, -62), (-76, -46), (-79, -28)], 7).rough(1, 6), 9, edge=1)
# Behind that, the ravine is filled up to its top: who comes down there from the ridge walks back over it.
ground.reshape(lambda x, z, before: np.maximum(before, 9), box((-104, -44), (48, 56)), edge=1)
# So does who falls off the summit, east of the lift.
ground.lane([(0, 82), (8, 77), (10, 60)], 7, [31, 30, 25.5], edge=2)
# Hollows beside the first camp would be traps, too.
for ends in [(-67.5, -127), (-67.5, -135)], [(-65, -143.5), (-63.5, -147)]:
    ground.plateau(Way(ends, 5), 7, edge=2)
DENS = {"Foot": ([(44, -134), (60, -149), (65, -138)], 4.5), "Ledge": ([(-44, -88), (-62, -98), (-66, -84)], SOUTH_RIM),
        "Bend": ([(50, -44), (64, -31), (66, -44)], 17), "Notch": ([(-50, 24), (-64, 39), (-66, 26)], 18),
        "Shoulder": ([(50, 80), (64, 91), (66, 77)], 32.5), "Crest": ([(-26, 132), (-52, 146), (-68, 130)], SUMMIT)}
dens = [ground.lane(points, [9, 8, 11], height, rough=.6) for points, height in DENS.values()]
ground.plateau(disc(WRECK, 5), FOOT, edge=4)
ground.keep_clear(disc(WRECK, 4.5))
# Who carries the payload can't fly: between the rocks beside the road the ground stays as high as that.
for ends in [[(14, -62), (31, -63)], [(-61, -61), (-55, -66)], [(-42, -110), (-37, -114)], [(-29, -114), (-24, -115)],
             [(-5, -26), (-1, -30)], [(0, 70), (1, 76)], [(-57, 99), (-33, 98)]]:
    ground.keep_firm(Way(ends, 6))
ground.keep_clear(camps | landings | disc(CAMPS[3], 26) | box((LIFT[0], 84), (10, 36)))

level.weather_ground()
ground.paint("track", (road.grown(-1.5) | camps.grown(-6) | landings.grown(-3)).rough(.8, 5), 2)
apron = (disc((2, 114), 21) | box((-3, 136), (34, 24), corner=8)).rough(3, 10)
ground.paint("track", apron, 5, .9)
ground.tracks(road)
ground.tracks(Way([(26, 114), (12, 102), (-6, 103), (-16, 114), (-14, 130), (-4, 134), (14, 130), (25, 138)], 5))
ground.stain((.6, .56, .55), disc((-3, 146), 17).rough(4, 7), 7)

# ---- What stands on it

level.piece("Launch tower", (-3, 148), 180, scale=1.15)
for at in [(-12, 52, 134), (4, 78, 136)]:
    level.lamp(at, WARM, 900, 60)
for at in [(-24, 144), (-27, 105)]:
    level.piece("Storage tank", at, 120, scale=.9)
level.piece("Landing plate", (6, SUMMIT, 109), 150)
level.piece("Landing plate", (25, SUMMIT, 140), 20, scale=.8)
level.piece("Parked bomber", (25, SUMMIT + .72, 140), 215)
level.piece("Crew cabin", (-15, 100), 25)
for at, turn in [((-8, 101), 40), ((14, 121), 100), ((-12, 124), 10)]:
    stores(level, at, turn)
for at, turn in [((19, 105), 60), ((22, 118), 100), ((-21, 124), -85), ((2, 96), 0)]:
    barricade(level, at, turn)
for at, toward in [((16, 99), (6, 106)), ((24, 124), (16, 114)), ((-19, 130), (-26, 122)), ((-11, 107), (-4, 112))]:
    floodlight(level, at, toward, 380)
# The first road leads around it.
level.piece("Watchtower", (31, -126), 200)
level.lamp((29, 28, -131), WARM, 700, 40)
modes.bridge(level, (BRIDGE[0], SOUTH_RIM + .08, BRIDGE[1]))
modes.lift(level, (LIFT[0], SHELF, LIFT[1] - 2), SUMMIT - SHELF)
for side in (-1, 1):
    level.piece("Derrick", (LIFT[0] + side * 3.4, LIFT[1] - 2), 0, scale=(.55, 1.2, .55))
floodlight(level, (LIFT[0] - 6, LIFT[1] - 9), LIFT, 130)
# The tents stand beside the way to the next camp.
for (x, z), tent in zip(CAMPS, (-6, -6, 8)):
    level.piece("Crew cabin", (x - 12, z + 1), 90)
    stores(level, (x + 2, z + 9), 20)
    floodlight(level, (x + 9, z - 8), (x, z), 330)
    floodlight(level, (x + 13, z + 8), (x + 8, z), 110)
    level.piece("Awning", (x + tent, z + 12), 160, scale=.8)
    level.lamp((x + tent, z + 11), EMBER, 60, 12, lift=2.2)
for share in np.arange(.08, 1, .076):
    floodlight(level, road.at(share, 5.2), road.at(share), 260)
    barricade(level, road.at(share + .03, -4), road.heading(share + .03) + 60)
for share, aside in [(.13, 7.6), (.45, -9)]:
    ground.flatten(road.at(share, aside), 4)
    level.piece("Hauler", road.at(share, aside), road.heading(share) + 15)
for end in (-1, 1):
    floodlight(level, (BRIDGE[0] - 4, BRIDGE[1] + end * 16), BRIDGE, 110)

# The swarm has taken root where it comes out of the rock: one sees from the road what glows there.
for den in dens:
    ground.stain((.74, .6, .78), den.grown(-.6).rough(1.5, 6), 4)
    ground.paint("gravel", (den.grown(1) & patches(7, .5, 9)).rough(.8, 4), 1.5, .9)
    # A truck stands beside the first.
    for share, aside in ((.35 if den is not dens[0] else .52, 2.9), (.8, -3.6)):
        level.piece("Swarm roots", den.at(share, aside), den.heading(share) - (90 if aside > 0 else -90), seated=False).set(
            "Lamp", "Light", colour=[.8, .3, 1], strength=80, range=13)

# Somebody tried this road before: that is the first thing one sees on it.
level.piece("Burnt tank", WRECK, 62, seated=False)
ground.stain((.5, .46, .48), disc(WRECK, 3.6).rough(1, 4), 3)
for at, scale in [((-16.5, -143.4), 1.5), ((-15.2, -142.6), 1.1), ((-17.4, -142.5), 1), ((-11, -152.8), 1.2), ((-12.2, -153.6), .9)]:
    level.piece("Ember reed", at, at[0] * 90, scale=scale)

# One would see the aliens appear in the den behind it.
level.piece("Fin 2", (-60, 22), 40)
# This one hides another den, where the wall is bare.
level.piece("Fin 2", (71.4, 85), 270, scale=(1, 1.9, .8), lift=-3)

# The slope would stick out between two rocks behind the den at the ledge.
level.piece("Fin 3", (-53, 13.2, -101), 20, scale=(.85, .44, .85))
# So it would beside the roots further in, with only the tips of the rocks looking out of it.
level.piece("Fin 2", (-71, 13, -94.6), 88, scale=(.8, 1, .75))

# Who ran too close past the corner beside it would lose the payload there.
level.piece("Fin 3", (-7.6, -94.3), 170, scale=(.86, .5, .86))

near = slope.grown(8)
level.cliffs = walls_of("Fin", near, reaches=(.9, 1.3))
level.scatter = [replace(bedrock("Fin", slope.grown(24) - slope.grown(5)), density=5, scale=(1, 2)),
                 Scatter(["Fin rubble"], 2.5, (.6, 1.6), company=2, leans=0, drift="gravel", where=near),
                 Scatter(["Organ cactus"], .9, (.7, 1.2), (0, 20), company=2, leans=0, where=near),
                 Scatter(["Ember reed"], 22, (.8, 1.5), patches=14, company=3, where=road.grown(10) | camps | summit),
                 Scatter(["Agave", "Needle grass", "Needle grass"], 16, (.8, 1.5), patches=12, company=3, where=slope)]
level.horizon = [Horizon(["Fin 2", "Fin 3"], 22, (60, 170), (5, 9))]

# ---- The match


# On the road to the next camp, ahead of the payload; the last one is close to the summit.
AMBUSHES = [(44, -135), (2, -14), (18, 51), (49, 94)]


def camp_at(number, turn, start, deposits, dens, waves, more=()):
    return level.stage(level.base(CAMPS[number], turn), level.starts(start, turn), deposits=[level.deposit(at, minerals=900) for at in deposits],
                       groups=[level.attack_group(name, DENS[name][0][-1], spread=2) for name in dens]
                       + [level.attack_group("Ambush", at, spread=2) for at in AMBUSHES[number:number + 1]] + list(more), waves=waves,
                       drops=[(start[0] + 3, start[1] + aside) for aside in (-3, 0, 3)])


camp_at(0, 90, (-23, -148), [(-46, -139), (-47, -156), (14, -155)], ["Foot", "Ledge"], [
    # They follow the payload past the next two camps.
    Wave("Eyes in the dark", [RUNNER, RUNNER, LEAPER, FLYER], 40, 1.5, group=0, share=1, damage=-.2),
    Wave("Lanterns", [RUNNER, BOMB], 16, 1, group=0, share=.8, damage=-.2)])
camp_at(1, 90, (-23, -84), [(-46, -74), (22, -77)], ["Ledge", "Bend"], [
    Wave("Over the ravine", [FLYER], 18, .6, group=1, share=.9, damage=.1),
    Wave("Pincers", [RUNNER, LEAPER, FORKTAIL], 15, .8, share=.5)])
camp_at(2, 90, (-23, -9), [(-48, -13), (24, -10)], ["Bend", "Notch"], [
    Wave("The lost patrol", [DROID, DROID, DRONE], 10, 1.1, group=0, bosses=[CORRUPTOR]),
    Wave("Rockfall", [RUNNER, CLUSTER, LEAPER], 18, .8, group=1)])
camp_at(3, 150, (6, 111), [(-22, 116), (20, 132), (-4, 46)], ["Shoulder", "Crest"], tuned([
    Wave("Up the shoulder", [RUNNER, LEAPER, MANTIS], 46, .65, group=2, share=.6, health=.2, damage=.4),
    Wave("Stings", [FORKTAIL, FORKTAIL, FLYER, STRIDER], 64, .6, group=2, share=.5, bosses=[BRUTE], health=.5, damage=.9),
    Wave("The cold hour", [FLYER, RUNNER, BOMB], 76, .5, group=1, share=.6, bosses=[BRUTE, REAVER], health=.7, damage=1.1),
    Wave("Siege", [RUNNER, LEAPER, MANTIS, STRIDER], 76, .5, group=0, share=.6, bosses=[BRUTE, SCORPION], health=.75, damage=1.1),
    Wave("Fire in the sky", [FLYER, RUNNER, LEAPER], 90, .42, share=.5, bosses=[DRAKE, BRUTE, BRUTE], health=.8, damage=1.1)],
        # The players arrive with the swarm behind them, and nothing is built there yet.
        spares=("Easy", "Normal"), Easy=(.45, -.3, -.7, .34), Normal=(.45, -.3, -.7, .5), Hard=(.85, .05, .1, 1.25)),
        # They rise behind the tank, and are upon the players at once.
        more=[level.attack_group("Behind the tank", HIDING, only=[FLYER])])
# An eye watches the first and the last road between the camps, so that one has to put the payload down, or run. None sees a
# deposit. On the road between those, who fell would come back too far behind to catch up with the clock.
for share, aside in [(.165, 8), (.69, -8)]:
    level.put("AlienSentinel", road.at(share, aside), road.heading(share))
# Who followed the players attacks while the payload rests.
modes.payload(level, seconds=120, rest=20)
level.hub("GameControllerProtect", escortCheckpointAllowEnemies=True, prize=2500)
# Beginners arrive at the summit worn out, and with nothing built there yet. Who only looks on never gets there.
level.hub("Onslaught", after=300, helps=2)
# On Easy and Normal, each wave leaves time to build for the next.
level.hub("WavePace", start=5, pause=20)
# From the tower come bombers, too.
level.hub("WaveManager", callEagle=True, eaglePeriod=45)
level.hub("DropshipCaller", eagleSpawnPoint=level.mark("Bombers", (500, 130, -310)),
          eagleDropPoints=level.marks("Strike", [(-62, -98), (64, -33), (-62, 35), (54, 83), (-48, 143)]))

# ---- The look

level.light(sun=(46, 62), colour=[.62, .78, 1], strength=5.6, weather=["Wind"], second_sun=(11, 258, [1, .55, .32], 2.8),
            planet=(24, -32, {"size": 24, "colourMap": "planets/ochre.jpg", "haze": .1, "air": [.9, .6, .4]}),
            air={"sky": "nebula-night", "sunHaze": .1, "skyLight": 1.3, "ambientLight": 3.7, "saturation": 1.25, "fog": .003, "fogThinning": .02, "bloom": .2})
level.view("Lift", (-6, 46), (-14, 33, 66))
level.view("Bridge", (-35, -66), (-24, 26, 0))
level.view("Summit", (30, 108), (-2, 60, 148))
level.card((40, 46, 44), (-8, 62, 140))
level.write()
