"""The valley of the burning heart, for Ember, Umbra and who fights there for fun: terraces around a pit, over which a
crystal of the ancients turns. Its halves are one, turned around."""

from basalt import clad_walls
from map_folder import STEP, Camp, Map, turned_around
from regions import Way, disc, heading, patches
from swarm import BOMB, BRUTE, FLYER, FORKTAIL, LEAPER, MANTIS, REAVER, RUNNER, SCORPION
from waves import Wave
from zephyr_biome import ZEPHYR, around, light_well, overgrow, spires, stair, tread

EMBER, UMBRA, DAWN = ({"skyBoxName": sky, "land": land, "LandscapeName": "Mountain_D"}
                      for sky, land in (("Sky_Fire", "Ash gardens"), ("Epic_Night_Turbulent", "Brood lands"), ("Sky_Zephyr", "Old ways")))
# Between the steps of a map's heights, level ground would get edges.
RIM, RING, PIT = 153 * STEP, 77 * STEP, 26 * STEP
HOME, FAR, HEART = Camp((0, 66), 180), Camp((0, -66), 0), (0, 0)


def valley(uid, put_landmark):
    level = Map(uid, ZEPHYR, height=RIM, seed=2)
    ground = level.ground
    ground.roughen(1.8, 24)
    ring = disc(HEART, 35).rough(1.5, 16, 2)
    camps = disc(HOME.at, 17).rough(2, 12).opposed()
    ground.plateau(ring | camps, RING, edge=3)
    ways = []
    for half in (list, turned_around):
        ways.append(ground.lane(half([HOME.at, (0, 48), (0, 28)]), [15, 12, 16], RING, rough=.5))
        ways.append(ground.lane(half([(10, 64), (27, 57), (34, 42), (27, 22)]), [9, 8, 8, 11], [RING, 7, 7, RING], rough=.6))
        ways.append(ground.lane(half([(-10, 64), (-27, 57), (-34, 42), (-27, 22)]), [9, 7, 7, 11], [RING, 11, 11, RING], rough=.6))
    ground.plateau(disc(HEART, 20), PIT, edge=3)
    # Their feet and heads are at points of the ground.
    for foot, turn in ((-12, 180), (12, 0)):
        stair(level, (0, foot), turn, PIT, RING, width=9, slope=.4)
    ground.keep_clear(disc(HEART, 17) | disc(HEART, 28).rim(6))
    level.raise_walls(RING + 2.3, RIM - 1.7)
    level.weather_ground()
    ground.paint("basalt", disc(HEART, 21).rough(2, 8), 2)
    ground.paint("silt", ~(ring | camps | ways[1] | ways[2] | ways[4] | ways[5]).grown(5).rough(2, 9), 6)
    tread(ground, *ways, disc(HEART, 28).rim(9), disc(HOME.at, 13).opposed())
    stairs = Way([(0, -27), (0, 27)], 11) - disc(HEART, 12)
    floor = (ring | camps | Way([HOME.at, FAR.at], 16)) - stairs
    # A paved walk circles the pit. Around it moss grows into the silt, which feet have worn to a warm grey.
    walk = disc(HEART, 27).rim(5)
    ground.paint("moss", ((ring | camps) & patches(8, .3, 6)).rough(1.2, 4) - walk.grown(.6), 1.2)
    ground.paint("paving", walk.rough(.5, 3), .6)
    for way in ways:
        ground.stain((1, .84, .68), way.grown(-1.5).rough(1.4, 6), 3)

    put_landmark(level)
    for bearing in range(30, 360, 60):
        level.piece("Shield pylon", around(bearing, 19.5), bearing + 90, scale=(1.7, 1.7, 1.7))
    for half in (list, turned_around):
        for at in half([(8, 30), (-8, 30), (30, 6)]):
            light_well(level, at)
        for at, yaw in zip(half([(17, 30), (-22, 24), (5, 40), (-5, 42)]), (30, -40, 10, -8)):
            level.piece("Tooth wall", at, yaw)
    overgrow(level, floor, 1.1)
    return level


def finish(level, title, description, mode, environment, rules=None):
    clad_walls(level, width=1.25)
    level.write(title, description, mode, environment, rules)


def furnish(level, camp):
    for side in (-1, 1):
        level.piece("Cleft monolith", camp(side * 13, -8), camp.turn, scale=.8)
        light_well(level, camp(side * 8, 8))
        for right, ahead, yaw in ((5, 17, 8), (9.4, 15.4, 24)):
            level.piece("Tooth wall", camp(side * right, ahead), camp.turn + side * yaw, scale=(1, .6, 1))


def beam(level):
    """It goes up where the swarm has come down."""
    level.skyline("Swarm claws")
    level.piece("Shield beam", (0, PIT, 0), scale=.45)
    level.piece("Scorched ring", (0, PIT + .1, 0))
    for bearing in range(0, 360, 45):
        level.piece("Swarm roots", around(bearing + 20, 15), bearing + 110, scale=.8)


def rings(level):
    level.skyline("Giant parasols")
    for height, scale, lean in ((9, 1.5, 8), (15, 1.15, -10), (21, .8, 6), (26, .5, -5)):
        level.piece("Floating ring", (0, PIT + height, 0), (lean, 0, -lean), scale=scale)
    spires(level, ((0, 0), 1.5))
    for half in (list, turned_around):
        # One that has come down spans the way: from each camp the others are seen through it.
        (foot,) = half([(0, 45)])
        level.piece("Floating ring", (foot[0], RING + 1.2, foot[1]), (90, 0, 0), scale=1.05)
        (camp,) = half([HOME.at])
        level.piece("Ancient seal", camp, scale=1.4)
        for at in half([(-9, 70), (9, 70), (-7, 57), (7, 57)]):
            level.piece("Cleft monolith", at, at[0] * 10, scale=.7 if abs(at[1]) > 60 else .45)
        for at in half([(-4.6, 51), (4.6, 51), (-4.6, 38), (4.6, 38)]):
            light_well(level, at)


def glowing_heart(level):
    level.skyline("Giant parasols")
    level.piece("Molten pool", (0, PIT + .1, 0), scale=(7, 1, 7))
    level.piece("Kindled heart", (0, 25, 0), scale=.42)


HIDEOUTS = [(34, 44), (-34, -44), (34, -42)]
AT_CAMP, ON_RING = [(-11, 1), (10, 3)], [(-26, -6), (26, 6)]
LANES = {"Stairs": (0, -30), "Low way": (-34, -42), "High way": (34, -42), "Far camp": (0, -58), "Near camp": (0, 56),
         "North": (0, 28), "East": (28, -4), "West": (-28, 4)}


def defense():
    level = valley("GAL00007-0000-4000-8000-000000000001", glowing_heart)
    furnish(level, HOME)
    level.hideouts = HIDEOUTS
    level.hold(HOME, AT_CAMP + [(-26, 60), (26, 72), (33, 26), (-33, 26)], [(name, LANES[name]) for name in ("Stairs", "Low way", "High way")],
               [Wave("Sparks", [RUNNER, LEAPER], 14, 1.2, group=0),
                Wave("Smoke", [FLYER, FLYER, RUNNER], 24, .8, group=0, share=.6),
                Wave("Out of the low way", [RUNNER, LEAPER, BOMB], 34, .7, group=1, share=.6, damage=.1),
                Wave("Slag", [RUNNER, LEAPER, MANTIS, FORKTAIL], 40, .7, group=2, share=.5, bosses=[BRUTE], damage=.05),
                Wave("Embers on the wind", [FLYER, FLYER, FORKTAIL, LEAPER], 44, .65, share=.4, bosses=[BRUTE], damage=.1),
                Wave("The furnace opens", [RUNNER, LEAPER, MANTIS, BOMB, FLYER], 56, .55, group=0, share=.5, bosses=[BRUTE, BRUTE], health=.1, damage=.2)],
               returns=[(27, 57), (-27, 57), (0, 40)])
    finish(level, "The kiln", "A heart of the ancients burns over the pit. What it has drawn here wants your gate.", "Defense", EMBER)


def survival():
    """Around the pit, then through it, to the terrace where the ship can land."""
    level = valley("GAL00008-0000-4000-8000-000000000001", beam)
    level.hideouts = HIDEOUTS
    stages = [(Camp((0, 28), 180), Camp(HOME(0, 9), 180), ("Far camp", "High way"),
               [Wave("Eyes", [RUNNER], 12, 2.6, damage=-.4), Wave("The dark stirs", [RUNNER, RUNNER, LEAPER], 18, 2, share=.5, damage=-.3)]),
              (Camp((28, -2), 180), Camp((20, 20), 150), ("Far camp", "Near camp"),
               [Wave("Both sides of the beam", [RUNNER, LEAPER, FLYER], 18, 2, share=.5, damage=-.2), Wave("Claws", [RUNNER, FORKTAIL, MANTIS], 18, 1.8, share=.5, bosses=[BRUTE], damage=-.2)]),
              (FAR, Camp((0, -44), 180), ("North", "East", "West"),
               [Wave("Night wings", [FLYER, LEAPER, RUNNER], 44, 1.4, share=.5, bosses=[BRUTE], damage=-.2),
                Wave("The homeworld wakes", [MANTIS, FORKTAIL, LEAPER, RUNNER, RUNNER], 56, 1.2, share=.4, bosses=[SCORPION], damage=-.2),
                Wave("No morning", [FLYER, LEAPER, BOMB, RUNNER], 44, .8, share=.4, bosses=[REAVER], damage=-.2)])]
    for camp, start, names, waves in stages:
        for wave in waves:
            wave.damage -= .2
        level.hold(camp, AT_CAMP if camp is FAR else [], [(name, LANES[name]) for name in names], waves, start)
    finish(level, "Eclipse", "No sun rises over the home of the swarm. Follow the beacons past the beam to the ship.", "Survival", UMBRA,
           {"initialMinerals": 1000, "playerHealth": 180, "respawnLimit": 2, "escortCheckpointTime": 70, "maxSupply": 40, "survivalExtractionTimer": 180})


def deathmatch():
    level = valley("7c0e4d52-0000-4000-8000-000000000003", rings)
    level.duel([HOME, FAR], [], AT_CAMP, ON_RING)
    # The deposits have tilted the ground below the seals.
    level.ground.plateau(disc(HOME.at, 6.7).opposed(), RING, edge=2)
    # Everybody begins somewhere else.
    places = [(0, 62), (-33, 44), (33, 40), (-28, 8), (14, 58), (-12, 58), (26, 16), (0, 40)]
    level.sides(*([level.mark(f"Start {side} {number}", at, heading(at, HEART)) for number, at in enumerate(half(places))]
                  for side, half in enumerate((list, turned_around))))
    finish(level, "Ring of the ancients", "Everybody against everybody, around and through the pit.", "DeathMatch", DAWN)


defense()
survival()
deathmatch()
