"""The valley of Tarn: a lake that is frozen to its ground, and the rig that drills for what lies below. Its halves are
one, turned around, and three maps lie in it."""

from biomes import Cliffs, Scatter
from map_folder import Camp, Map, turned_around
from regions import box, disc
from snow_biome import COMBED, SNOW, STRATA, UPRIGHT, ice_walls, pines, slate_walls, undergrowth
from swarm import BOMB, BRUTE, FLYER, FORKTAIL, LEAPER, MANTIS, RUNNER, SCORPION
from waves import Wave

RIM, ICE, CAMP, LOOKOUT = 16, 2, 5, 8
RIG = (0, 0)
HOME, WELL, FAR = Camp((4, 66), 180), Camp((0, -17), 180), Camp((-4, -66), 0)
SKY = {"skyBoxName": "Sky_Boreal", "LandscapeName": "Mountain_E", "LandscapeScale": {"x": 1, "y": .8, "z": 1}}


def valley(uid):
    level = Map(uid, SNOW, height=RIM, seed=3)
    ground = level.ground
    ground.roughen(1.8, 28)
    lake = box(RIG, (50, 62), corner=24).rough(3, 18, 4)
    camps = disc(HOME.at, 17).rough(2, 12).opposed()
    ground.plateau(lake.grown(6).rough(1, 9), ICE + 1.6, edge=3.5, bumps=.5)
    ground.plateau(camps, CAMP, edge=3, bumps=.3)
    roads = []
    for half in (list, turned_around):
        # Under the bridge of ice, along the low channel, and over the lookout.
        roads.append(ground.lane(half([HOME.at, (2, 42), (0, 24)]), [15, 12, 15], [CAMP, CAMP - 1, ICE + .4], edge=4, rough=.8))
        ground.lane(half([(-8, 64), (-27, 54), (-32, 34), (-20, 16)]), [9, 8, 8, 11], [CAMP, ICE + 2, ICE + .4, ICE], rough=.8)
        roads.append(ground.lane(half([(12, 64), (28, 53), (33, 36), (31, 18)]), [9, 9, 13, 13], [CAMP, 7, LOOKOUT, LOOKOUT], edge=2.5))
        ground.plateau(disc(*half([(31, 17)]), 8), LOOKOUT, edge=2.5)
        ground.lane(half([(30, 14), (15, 6)]), [8, 8], [LOOKOUT, ICE], edge=3)
    ground.plateau(lake, ICE, edge=4)
    level.raise_walls(LOOKOUT + .3, RIM - 1.7)
    level.weather_ground()
    ground.paint("ice", lake.grown(1.5) - ground.above(ICE + .3), 1.4)
    ground.paint("snow", box(RIG, (60, 7), turn=70).rough(2.5, 8) | box((4, -18), (40, 3), turn=70).rough(2, 6), 2)
    for road in roads:
        ground.paint("road", road.grown(-3).rough(.8, 5) - lake, 2)
        ground.tracks(road, colour=(.76, .83, .95))
    ground.keep_clear(disc(RIG, 12))
    level.skyline("Ice towers", "Slate spires", "Ice towers", height=-5)
    level.piece("Drill rig", (RIG[0], ICE, RIG[1]), 20)
    for half in (list, turned_around):
        # The wall beside the start would else be bare.
        for at, tall in zip(half([(12.8, 49.7), (13.9, 50.4), (10.7, 48.2)]), (1.25, .9, .8)):
            level.piece("Serac 1", at, at[0] * 31, scale=(.6, tall, .6))
        for at, template, scale in (((-14, 9), "Ice blades", 1.4), ((9, 17), "Ice block", 1.3), ((17, -6), "Ice blades", 1.1),
                                    ((-6, 25), "Slate boulder", 1), ((-17, -3), "Ice block", 1.5)):
            level.piece(template, *half([at]), at[0] * 37, scale=scale)
    near = lake.grown(12) | camps.grown(8)
    # Slim ice stands where there is no room for more beside a way, and closes the gaps.
    slim = [Cliffs(UPRIGHT, stands=.62, reaches=(.85, 1.25), width=(.65, 1.1), spacing=.78, higher=2.6),
            Cliffs(UPRIGHT, stands=.2, reaches=(.4, .95), width=(.35, .6), spacing=1, higher=2.6)]
    level.cliffs = ice_walls(near) + slim + slate_walls(~near)
    floor = ~ground.above(RIM - 4)
    level.scatter = [Scatter(STRATA, .8, (.5, 1.1), company=2, leans=0, drift="scree", turns=COMBED, where=~floor), pines(6, ~floor),
                     Scatter(["Slate boulder"], .8, (.5, 1), company=2, drift="scree", where=floor - lake.grown(3)),
                     Scatter(["Ice splinters"], 14, (.7, 1.8), company=3, where=lake.rim(8)), *undergrowth(floor - lake, 1.6)]
    return level


def equip(level, camp):
    level.piece("Polar station", camp(-13, -7), camp.turn + 60)
    for right, ahead, yaw in ((12, -4, 80), (12.4, -7.4, 95), (-10, 8, 40)):
        level.piece("Cargo", camp(right, ahead), camp.turn + yaw)
    for side in (-1, 1):
        level.piece("Light mast", camp(side * 10, 11), camp.turn + 180 - side * 30)
        level.piece("Ice block", camp(side * 7, 16), camp.turn, scale=1.1)
        level.piece("Road lamp", camp(side * 6, 26), camp.turn)


HIDEOUTS = [(33, 34), (-33, -34), (-32, 36)]
AT_CAMP, ON_ICE = [(-11, 1), (10, 3)], [(-19, 12), (19, -12)]


def protect():
    """From the northern camp over the ice to the southern one."""
    level = valley("GAL00006-0000-4000-8000-000000000001")
    equip(level, HOME)
    equip(level, FAR)
    level.hideouts = HIDEOUTS
    level.hold(HOME, AT_CAMP, [("Lake", (1, 12)), ("Channel", (-31, 34))],
               [Wave("Under the snow", [RUNNER], 14, 1, group=0), Wave("Along the channel", [RUNNER, RUNNER, LEAPER], 24, .8, group=1, share=.6),
                Wave("Wings in the dark", [FLYER, LEAPER], 24, .8, share=.5)],
               returns=[(28, 53), (-25, 55), (2, 40)])
    level.hold(WELL, [(-15, 3), (14, 8)], [("Far neck", (-2, -42)), ("Far lookout", (-32, -24)), ("Far channel", (31, -34))],
               [Wave("Thin ice", [RUNNER, LEAPER, FORKTAIL], 20, .7, share=.5), Wave("Warm lights", [FLYER, FLYER, LEAPER], 26, .6, share=.5, bosses=[BRUTE]),
                Wave("Out of both channels", [RUNNER, MANTIS, LEAPER], 28, .6, share=.5, damage=.1)],
               returns=[(18, 10), (-18, 8), (2, 22)])
    level.hold(FAR, AT_CAMP, [("Lake", (-1, -12)), ("Far lookout", (-32, -24)), ("Far channel", (31, -34))],
               [Wave("The way back", [RUNNER, LEAPER, MANTIS], 30, .6, share=.5, health=.1, damage=.1),
                Wave("Stings", [FORKTAIL, LEAPER, FLYER, BOMB], 34, .5, share=.4, health=.2, damage=.2),
                Wave("What the drill has woken", [RUNNER, LEAPER, MANTIS, FLYER], 44, .45, share=.4, bosses=[BRUTE, SCORPION], health=.3, damage=.3)],
               returns=[(-28, -53), (25, -55), (-2, -40)])
    level.write("The warm well", "The drill has woken what slept below the lake. Keep the collector safe, camp by camp.", "Protect", SKY)


def survival():
    """Over a lookout and the lake to the landing place."""
    level = valley("GAL00006-0000-4000-8000-000000000002")
    equip(level, HOME)
    level.piece("Crashed dropship", HOME(-2, -9), 30)
    level.ground.flatten(FAR.at, 13)
    level.piece("Polar pad", FAR.at, seated=False)
    for side in (-1, 1):
        level.piece("Light mast", FAR(side * 13, 6), 180 - side * 60)
    level.hideouts = HIDEOUTS
    lanes = {"Lake": (1, 12), "Channel": (-31, 34), "Far neck": (-2, -40), "Far lookout": (-32, -24), "Far channel": (31, -34)}
    stages = [(Camp((31, 18), 200), Camp(HOME(0, 9), 180), ("Far neck", "Far lookout"),
               [Wave("Breath in the snow", [RUNNER], 12, 2.6, damage=-.4), Wave("Cracks", [RUNNER, RUNNER, LEAPER], 18, 2, share=.5, damage=-.3)]),
              (Camp((-13, -10), 180), Camp((31, 28), 190), ("Far neck", "Far channel"),
               [Wave("Open ice", [RUNNER, LEAPER, FLYER], 18, 2, share=.5, damage=-.2), Wave("Around the rig", [RUNNER, FORKTAIL, MANTIS], 18, 1.8, share=.5, bosses=[BRUTE], damage=-.2)]),
              (FAR, Camp((-2, -44), 180), ("Lake", "Far lookout", "Far channel"),
               [Wave("Lights from above", [FLYER, LEAPER, RUNNER], 44, 1.4, share=.5, bosses=[BRUTE], damage=-.2),
                Wave("Before the ship", [MANTIS, FORKTAIL, LEAPER, RUNNER, RUNNER], 56, 1.2, share=.4, bosses=[SCORPION], damage=-.2),
                Wave("Last light", [FLYER, LEAPER, BOMB, RUNNER], 44, .8, share=.4, bosses=[BRUTE], damage=-.2)])]
    for camp, start, names, waves in stages:
        for wave in waves:
            wave.damage -= .2
        level.hold(camp, AT_CAMP if camp is FAR else [(6, -9)], [(name, lanes[name]) for name in names], waves, start)
    level.write("Thin ice", "Your ship is down and the next one lands beyond the lake. Run from beacon to beacon.", "Survival", SKY,
                {"initialMinerals": 1000, "playerHealth": 180, "respawnLimit": 2, "escortCheckpointTime": 70, "maxSupply": 40, "survivalExtractionTimer": 180})


def supremacy():
    level = valley("7c0e4d52-0000-4000-8000-000000000002")
    gates = [Camp((-13, 0), 90), Camp((31, 17), 200), Camp((-31, -17), 20)]
    for camp in (HOME, FAR):
        equip(level, camp)
    level.duel([HOME, FAR], gates[:1], AT_CAMP, ON_ICE)
    for gate, start in zip(gates[1:], [(32, 29), (-32, -29)]):
        level.hold(gate, start=Camp(start, gate.turn))
    # Or a side that is quick has them all within a minute.
    for camp in (HOME, FAR):
        level.hold(camp)
    level.write("Three lights", "A gate on the ice, one on each lookout, one at each camp. Who holds more of them for longer wins.", "Supremacy", SKY)


protect()
survival()
supremacy()
