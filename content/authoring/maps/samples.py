"""The maps of the tests, one for each mode: all the same small valley, with four stations along it."""

import json
import random

import numpy as np

import images
from charts import write_png
from level import file_for
from noise import mixed, smooth
from regions import Way, ripple
from waves import Wave, waves_of_map

# A terrain of size 1: two halves of 30 cells, each of 3 m, and 30 m for full red.
HALF, CELLS, HIGHEST = 45, 30, 30
STATIONS = [(0, -66), (-12, -22), (12, 22), (0, 66)]
ROAD = Way(STATIONS, 7)
OPEN = ROAD.grown(15)
FLANKS = [(-24, -48), (22, -6), (-22, 6), (24, 48)]
RUNNER, LEAPER = "BugModel2AI", "BugModel2AIL2"
WAVES = [Wave("Scouts", [RUNNER], 4, .8), Wave("The pack", [RUNNER, LEAPER], 8)]


def height(x, z):
    rim = smooth(0, 9, np.maximum(np.abs(x) - 33, np.abs(z) - 80) + ripple(x, z, 18, 1) * 2)
    hills = (1 + ripple(x, z, 26, 2, 2)) * 1.2 * (1 - OPEN.cover(x, z, 10) * .7)
    return np.round((1 + hills + rim * 9) / HIGHEST * 255) * HIGHEST / 255


def places_of_half(north, pixels):
    """A half is turned around, so its pictures begin in the north-east."""
    steps = np.linspace(0, 2 * HALF, pixels)
    return np.meshgrid(HALF - steps, north - steps)


def weights(x, z):
    track, gravel = ROAD.grown(-2).rough(1, 6).cover(x, z, 2), smooth(.3, .8, ripple(x, z, 14, 3))
    return np.dstack([(1 - track) * (1 - gravel), track, gravel * (1 - track), 0 * track])


def write_terrain(uid):
    names = {"size": 1, "miniMapFileName": "minimap.jpg", "thumbnailFileName": "minimap.jpg"}
    for side, north in (("L", 2 * HALF), ("R", 0)):
        names.update({f"heightMapFileName{side}": f"heights-{side}.png", f"splatMapFileName{side}": f"weights-{side}.png"})
        red = np.round(height(*places_of_half(north, CELLS + 1)) / HIGHEST * 255)
        write_png(file_for(f"test-maps/{uid}/heights-{side}.png"), np.dstack([red] * 3))
        write_png(file_for(f"test-maps/{uid}/weights-{side}.png"), np.round(weights(*places_of_half(north, 128)) * 15) * 17)
    x, z = np.meshgrid(np.linspace(-90, 90, 256), np.linspace(90, -90, 256))
    picture = mixed(mixed((.6, .45, .3), (.72, .6, .44), weights(x, z)[..., 1]), (.25, .18, .14), smooth(4, 8, height(x, z)))
    images.write(file_for(f"test-maps/{uid}/minimap.jpg"), picture, 80)
    return names


def vector(x, y, z):
    return {way: round(float(value), 2) for way, value in zip("xyz", (x, y, z))}


def point(at, turn=0, lift=0, **fields):
    return {"Position": vector(at[0], height(*np.array(at, float)) + lift, at[1]), "Rotation": vector(0, turn, 0), **fields}


def actor(uid, kind, at, turn=0, scale=1, lift=0, **fields):
    return {"UID": uid, "Type": kind, **point(at, turn, lift), "Scale": vector(scale, scale, scale), **fields}


def beside(at, east, north):
    return at[0] + east, at[1] + north


def starts(station, team=0):
    ahead = -1 if team else 1
    return [point(beside(station, east, 8 * ahead), 180 * team, Team=team) for east in (-1, 1, -3, 3)]


def stage(number, stations, sides=1):
    """With a gate at each of these stations."""
    station = stations[0] if stations else STATIONS[0]
    lair = (18, 72) if station[1] < 0 else (-18, -72)
    return {"StageName": f"Stage {number}", "PlayerSpawns": starts(station) + (starts(STATIONS[-1], 1) if sides > 1 else []),
            "DropPoints": [point(beside(station, 6, 5))], "MinerWayPoints": [point(beside(station, 0, 22))],
            "AttackGroups": [{"Name": "AttackGroup0", "EnemySpawns": [point(lair), point(beside(lair, 3, 0), Tag="NoBoss")]}],
            "MineralSpots": [actor(f"minerals-{number}", "Minerals", FLANKS[number])],
            "PathIndicators": [actor(f"hint-{number}", "PathIndicator", beside(station, 0, 14))],
            "Targets": [actor(f"gate-{number}-{team}", "WarpGate", at, 180 * team, Team=team) for team, at in enumerate(stations)],
            **waves_of_map(WAVES)}


def props():
    dice, rocks = random.Random(1), []
    rim = [(side * 38, z) for side in (-1, 1) for z in range(-85, 86, 4)] + [(x, side * 85) for side in (-1, 1) for x in range(-34, 35, 4)]
    for number, at in enumerate(rim):
        rocks.append(actor(f"rock-{number}", "Prop", at, dice.uniform(0, 360), dice.uniform(1.1, 1.5), -5,
                           AddressableId=dice.choice(["CliffA", "CliffB"])))
    return rocks + [actor("stone", "Prop", (6, -50), scale=2, AddressableId="Stone 1", isAddressable=True),
                    actor("tower", "Tower", (14, -44), isNeutral=True), actor("pad", "TeleportPad", (-16, 40), AddressableId="TeleportPad", isNeutral=True),
                    actor("wall", "Prop", (-22, -34), AddressableId="Wall"),
                    actor("vent", "Prop", (13, -52), AddressableId="Steam vent", isAddressable=True, SpawnParams="4,5")]


def write_sample(number, mode, stages, actors=(), **rules):
    uid = f"5a3b1e00-0000-4000-8000-{number:012}"
    record = {"UID": uid, "title": f"Valley: {rules.get('protectMode', mode)}", "description": "A sample of what a map can be.",
              "mainGameMode": mode, "mainDifficulty": "Normal", "autoDifficulties": False, "createdBy": "Keltars", "version": 1,
              "worldScale": 50, "startPoint": point(beside(STATIONS[0], 0, 13), 180), "stages": stages,
              "standardActors": props(), "networkActors": list(actors), "terrain": write_terrain(uid),
              "environment": {"biome": "Desert", "skyBoxName": "Sky_Titan", "LandscapeName": "Mountain_D", "sunShadows": True},
              "gameplayParameters": rules, "leaderBoardId": uid, "leaderBoardKey": uid[:10]}
    with open(file_for(f"test-maps/{uid}/{uid}.txt"), "w") as file:
        file.write(json.dumps(record, separators=(",", ":")) + "\n")


FOUR = [stage(number, [station]) for number, station in enumerate(STATIONS)]
write_sample(1, "Defense", FOUR[:1], [
    actor("door", "AnimatedDoor", (-14, -56), 90, AddressableId="P_E_Gate_Full_01", SpawnParams="3"),
    actor("hatch", "AnimatedDoor", (20, -34)), actor("turret", "Turret", (8, -48)),
    actor("crate", "LootBox", (-6, -48), SpawnParams="Minerals,True"), actor("field", "Prop", (-24, -10), AddressableId="EnergyWall_Addr"),
    *(actor(f"artifact-{east}", "AlienArtifact", (east, 0), lift=1) for east in (-26, 0, 26))], artifactsEnabled=True)
for number, kind in enumerate(("Collector", "Escort", "Payload"), 2):
    write_sample(number, "Protect", FOUR, protectMode=kind)
write_sample(5, "Domination", FOUR)
write_sample(6, "CaptureTheFlag", [stage(0, [STATIONS[0], STATIONS[-1]], 2)])
write_sample(7, "DeathMatch", [stage(0, [], 2)])
write_sample(8, "TeamDeathMatch", [stage(0, [], 2)])
write_sample(9, "Conquer", FOUR[:1], [actor("nest", "Spawner", STATIONS[-1])], initialMinerals=1200)
write_sample(10, "Supremacy", [stage(0, [STATIONS[0]], 2), *FOUR[1:3]])
write_sample(11, "Survival", FOUR)
