"""The valley of Marrow, where a leviathan has died across the way. Its halves are one, turned around, and three maps
lie in it: players begin in the north, where they have the sun behind them. Each has a sky of its own."""

from desert_biome import DESERT, HOODOOS, bedrock, darken_above, debris, growth, walls_of
from map_folder import Camp, Map, turned_around
from regions import box, disc
from swarm import BOMB, BRUTE, FLYER, FORKTAIL, LEAPER, MANTIS, RUNNER, SCORPION
from waves import Wave

TABLELAND, FLOOR, LEDGE = 16, 3, 8.5
HOME, BONES, FAR = Camp((-4, 64), 180), Camp((0, 0), 180), Camp((4, -64), 0)
SKY = {"skyBoxName": "Sky_Titan", "LandscapeName": "Mountain_D", "LandscapeScale": {"x": 1, "y": .8, "z": 1}}
STORM, RINGS = ({**SKY, "skyBoxName": sky} for sky in ("Sky_QuantumArid", "Sky_Zephyr"))


def valley(uid):
    level = Map(uid, DESERT, height=TABLELAND, seed=5)
    ground = level.ground
    ground.roughen(1.6, 26)
    hollow = box(BONES.at, (64, 46), corner=20).rough(2, 14)
    camps = (disc(HOME.at, 19) | box((-2, 76), (34, 12), corner=5)).rough(2, 12).opposed()
    ground.plateau(hollow | camps, FLOOR, edge=3, bumps=.4)
    roads = []
    for half in (list, turned_around):
        # The straight way, the low one in the shade of the wall, and the ledge that looks down on the bones.
        roads.append(ground.lane(half([HOME.at, (-2, 42), (0, 16)]), [16, 12, 17], FLOOR, rough=.8))
        roads.append(ground.lane(half([(9, 62), (28, 55), (33, 37), (24, 14)]), [10, 8, 9, 12], [FLOOR, FLOOR - 1, FLOOR - 1, FLOOR], rough=.8))
        ledge = ground.lane(half([(-18, 62), (-31, 50), (-33, 36), (-32, 19)]), [9, 8, 10, 12], [FLOOR, 6, LEDGE, LEDGE], edge=2.5)
        ground.keep_firm(ledge | ground.lane(half([(-32, 19), (-19, 6)]), [7, 8], [LEDGE, FLOOR], edge=2.5))
    level.raise_walls(LEDGE + .3, TABLELAND - 1.5)
    floor = ~ground.above(TABLELAND - 4)
    level.weather_ground()
    darken_above(ground, TABLELAND - 3, box((0, 0), (66, 156), corner=20))
    for road in roads:
        ground.paint("track", road.grown(-3.5).rough(1, 6), 2)
        ground.tracks(road)
    for camp in (HOME, FAR):
        ground.paint("track", disc(camp.at, 10).rough(2.5, 8), 4)
    ground.paint("gravel", box(BONES.at, (46, 13), corner=6).rough(2, 6), 3, .8)
    ground.stain((.8, .76, .72), box(BONES.at, (44, 15), corner=7).rough(2, 7), 5)

    level.skyline("Far butte")
    level.piece("Dry leviathan", (0, FLOOR - .6, 0), 12, scale=.66)
    # What fell off it is cover for both halves.
    for half in (list, turned_around):
        (cover,) = half([(-11, 15)])
        level.piece("Crag rubble", cover, 40, scale=1.3)
        for at, scale in zip(half([(12, 19), (-3, 27), (31, 34), (-31, 27)]), (1.1, .8, .8, .7)):
            level.piece("Crag rubble", at, at[0] * 31, scale=scale)
        # Or the tablelands beside the way would be seen from above as pits. They reach deep, since they jut out over the
        # edges, and have no undersides.
        for (x, z), scale in zip(half([(-18, 37), (-16, 31), (18, 38), (18, 31)]), (1.2, 1, 1.3, 1)):
            level.piece("Crag slabs", (x, TABLELAND - 6, z), x * 23, scale=(scale, scale + 1.7, scale))
        for at, template in zip(half([(-13, 30), (-21, 42), (15, 44), (22, 33)]), ("Hoodoo", "Quiver tree", "Organ cactus", "Quiver tree")):
            level.piece(template, at, at[0] * 23, scale=1.2)
    # Stands where sand ends right below a ledge of the wall, which would seem to hang over it.
    level.piece("Crag 3", (24.3, 5.5, -28.2), 80, scale=(.8, .72, .8))
    level.cliffs = walls_of("Crag")
    level.scatter = [HOODOOS, bedrock("Crag", ~floor), *debris("Crag", floor), *growth(floor)]
    return level


def equip(level, camp):
    """Behind the gate a camp of prospectors, before it a half ring of ramparts."""
    level.piece("Crew cabin", camp(-13, -9), camp.turn + 55)
    level.piece("Storage tank", camp(13, -13), camp.turn, scale=.55)
    level.piece("Awning", camp(13, -3), camp.turn - 80, scale=.8)
    for side in (-1, 1):
        level.piece("Floodlight", camp(side * 9, 9), camp.turn + 180 - side * 30)
        for right, forward, yaw in ((5, 16, 8), (9.3, 14.6, 28)):
            level.piece("Rampart", camp(side * right, forward), camp.turn + side * yaw)


HIDEOUTS = [(-32, 28), (32, -28), (33, 38)]
AT_CAMP, BESIDE_BONES = [(-11, 3), (9, 3)], [(-20, -5), (20, 5)]


def defense():
    level = valley("GAL00005-0000-4000-8000-000000000001")
    equip(level, HOME)
    level.piece("Downed dropship", (18, -37), 200, seated=False)
    level.hideouts = HIDEOUTS
    level.hold(
        HOME, AT_CAMP + [(29, 31), (-36, 26), (16, 69), (-25, 60)],
        [("Bones", (2, -36)), ("Low way", (-32, -38)), ("Ledge", (32, -30))],
        [Wave("Scouts", [RUNNER], 12, 1.3, group=0),
         Wave("The pack", [RUNNER, RUNNER, LEAPER], 26, .8, group=1, share=.6),
         Wave("Wings over the bones", [FLYER, FLYER, RUNNER], 34, .7, group=0, share=.6),
         Wave("What feeds on marrow", [RUNNER, LEAPER, MANTIS, BOMB], 48, .7, group=2, share=.4, bosses=[BRUTE], health=.1, damage=.3),
         Wave("Three ways", [RUNNER, LEAPER, LEAPER, FORKTAIL, FLYER], 62, .5, share=.4, bosses=[BRUTE], health=.3, damage=.5),
         Wave("The bone breaker", [RUNNER, LEAPER, MANTIS, BOMB, FLYER], 76, .5, group=0, share=.5, bosses=[BRUTE, SCORPION], health=.35, damage=.55)],
        returns=[(27, 55), (-30, 50), (-2, 40)])
    level.write("The Ribs", "Three ways lead past the bones of a leviathan, and all of them end at your gate.", "Defense", SKY)


def domination():
    """The second gate stands among the ribs, and the third in the camp that the swarm has taken."""
    level = valley("GAL00005-0000-4000-8000-000000000002")
    # The swarm begins there.
    level.ground.keep_clear(disc((1, -30), 9))
    equip(level, HOME)
    equip(level, FAR)
    level.piece("Burnt tank", (-9, -42), 70)
    level.hideouts = HIDEOUTS
    level.hold(HOME, AT_CAMP, [("Bones", (1, -30)), ("Ledge", (32, -30))],
               [Wave("Watchers", [RUNNER, RUNNER, LEAPER], 14, 1),
                Wave("The pack", [RUNNER, LEAPER], 20, .8),
                Wave("Wings", [FLYER, FLYER, RUNNER], 22, .7),
                Wave("Stings", [RUNNER, FORKTAIL, LEAPER], 24, .7, damage=.1),
                Wave("The ram", [RUNNER, LEAPER, MANTIS], 24, .7, bosses=[BRUTE], damage=.2),
                Wave("Bone and shell", [LEAPER, MANTIS, BOMB, FLYER], 30, .6, bosses=[BRUTE], health=.1, damage=.3)])
    level.hold(BONES, BESIDE_BONES, [("South", (2, -42)), ("Low way", (-32, -38))])
    level.hold(FAR, AT_CAMP, [("West", (-32, -30)), ("East", (32, -30))])
    level.write("Bone market", "One gate is yours, one stands among the ribs, one has been overrun. Hold all three.", "Domination", STORM)


def gates():
    level = valley("7c0e4d52-0000-4000-8000-000000000001")
    for camp in (HOME, FAR):
        equip(level, camp)
    level.duel([HOME, FAR], [HOME, FAR], AT_CAMP + [(-36, 26)], BESIDE_BONES)
    level.write("Backbone", "Two gates, and a leviathan between them. Bring theirs down first.", "CaptureTheFlag", RINGS)


defense()
domination()
gates()
