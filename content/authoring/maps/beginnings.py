"""What a new map of each mode begins with: flat land, and just enough on it for a match."""

from level import file_for
from things import as_text
from waves import Wave, waves_of_map

RUNNER, LEAPER, FLYER = "BugModel2AI", "BugModel2AIL2", "Insect"
WAVES = [Wave("Scouts", [RUNNER], 5, 1),
         Wave("The pack", [RUNNER], 10, .9),
         Wave("Leapers", [RUNNER, RUNNER, LEAPER], 12, .9),
         Wave("Wings", [RUNNER, LEAPER, FLYER], 14, .9),
         Wave("The brute", [RUNNER, LEAPER, FLYER], 16, .9, bosses=["ArthromahreBoss"])]


def vector(x, y, z):
    return {"x": float(x), "y": float(y), "z": float(z)}


def point(x, z, turn=0, **fields):
    return {"Position": vector(x, 0, z), "Rotation": vector(0, turn, 0), **fields}


def actor(uid, kind, x, z, turn=0, **fields):
    return {"UID": uid, "Type": kind, **point(x, z, turn), "Scale": vector(1, 1, 1), **fields}


def gate(number, x, z, turn=0, team=0):
    return actor(f"gate-{number}", "WarpGate", x, z, turn, Team=team, editorId=number)


def lanes(*points):
    return {"AttackGroups": [{"Name": f"AttackGroup{number}", "EnemySpawns": [point(*at)]} for number, at in enumerate(points, 1)]}


def stage(number=0, waves=WAVES, **fields):
    return {"StageName": f"Stage {number}", "Waves": waves_of_map(waves)["Waves"], **fields}


def starts(x, z, turn=0, team=0, count=4):
    """Side by side, before a gate that faces the same way."""
    return [point(x + 2 * place - count + 1, z + (-8 if turn else 8), turn, Team=team) for place in range(count)]


def write_beginning(mode, size, stages, start, actors=(), **rules):
    record = {"mainGameMode": mode, "mainDifficulty": "Normal", "worldScale": 50, "startPoint": point(*start, 180), "networkActors": list(actors),
              "stages": stages, "terrain": {"size": size}, "environment": {"LandscapeName": "Mountain_D", "sunShadows": True}, "gameplayParameters": rules}
    with open(file_for(f"texts/maps/new-{mode.lower()}.json"), "w") as file:
        file.write(as_text(record) + "\n")


SOUTH, NORTH = (0, -60), (0, 60)
# Two more lie 30 m from each gate and away from the aliens: while those hold the others, the fallen come back there.
HOME = {"PlayerSpawns": starts(*SOUTH) + [point(-24, -78, 53), point(24, -78, -53)], "DropPoints": [point(10, -55)], "Targets": [gate(0, *SOUTH)]}
START = (0, -44)
write_beginning("Defense", 1, [stage(**HOME, **lanes((0, 20)))], START)
# One nest alone would fall within a minute. The others stand farther off, each beside minerals that feed it.
NESTS = [(0, 25), (-24, 58), (24, 70)]
write_beginning("Conquer", 1, [stage(**HOME, **lanes(*NESTS), MineralSpots=[actor(f"minerals-{number}", "Minerals", x, z)
                                                                            for number, (x, z) in enumerate([(-12, -45), (14, 32), (-10, 66)])])], START,
                [actor(f"nest-{number}", "Spawner", x, z) for number, (x, z) in enumerate(NESTS)], extraInitialSpawners=len(NESTS) - 1)
write_beginning("CaptureTheFlag", 1, [stage(**lanes((0, 0)), PlayerSpawns=starts(*SOUTH, count=2) + starts(*NORTH, 180, 1, 2),
                                            DropPoints=[point(10, -55)], Targets=[gate(0, *SOUTH), gate(1, *NORTH, 180, 1)])], START)


def cross(mode, size, reach, width, waves=WAVES, **rules):
    """A gate on each arm, with aliens beyond it."""
    arms = [(0, -1, reach), (0, 1, reach), (-1, 0, width), (1, 0, width)]
    stages = []
    for number, (east, north, far) in enumerate(arms):
        x, z = east * far * .45, north * far * .45
        stages.append(stage(number, waves, **lanes((east * far * .9, north * far * .9)), Targets=[gate(number, x, z, 180 if north < 0 else 90 * east)],
                            PlayerSpawns=[point(x * share + 6 * side * abs(north), z * share + 6 * side * abs(east)) for share in (1, .2) for side in (-1, 1)],
                            DropPoints=[point(x - 15 * (east or 1), z + 15 * (north or -1))],
                            MineralSpots=[actor(f"minerals-{number}", "Minerals", x + 15 * (east or 1), z + 15 * (north or 1))]))
    if mode == "Supremacy":
        for one in stages:
            one["PlayerSpawns"] = []
        stages[0]["PlayerSpawns"] = [point(4 * place - 2, -70 + 140 * team, 180 * team, Team=team) for team in (0, 1) for place in (0, 1)]
    write_beginning(mode, size, stages, (0, -reach * .45 + 14), **rules)


cross("Protect", 2, 85, 85, WAVES[:3], protectMode="Collector")
cross("Survival", 2, 85, 85, WAVES[:3])
cross("Domination", 2, 85, 85)
cross("Supremacy", 1, 85, 40)
