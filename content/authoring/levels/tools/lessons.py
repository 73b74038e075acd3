"""What a new player's first battle needs of its level: `first_battle`, after the land and before `level.write()`.

    start       a ledge or yard from which one sees the way; the player and the robot stand here
    beacons     three places, at least 30 m apart along the way. At the first, 8 m around must be free for a crate and
                a droid. The second lies before the gap. The third has 12 m of free ground for the ship, and a free sky
    gap         (edge, landing): one jumps off at the first place and lands at the second. Between them the ground is
                at least 3 m lower, too wide and too high to be crossed on foot, and no other way leads across.
                The jet pack carries 20 m, and up to 4 m higher
    towers      two places within 13 m of the third beacon, but not nearer than 11 m
    guards      for each beacon, where aliens stand that are fought on the way to it
    swarms      where the waves at the last beacon come from, as `level.attack_group` wants it: unseen from there
    last_swarm  places some 40 m from the last beacon, where aliens rise once friends are there to help
    returns     places 20 m and more from the last beacon, off the ways of the swarm: while that is at the beacon,
                the fallen come back there

It names its things, so that lessons find them: "Robot", "Crate", "Jump from", "Jump to", "Tower 1", "Tower 2"."""

import modes
from returning import havens
from swarm import BRUTE, LEAPER, RUNNER
from waves import Wave


def step(task="", text="", voice="", control="", does="", screen="", lasts=0, may_skip=True, section=""):
    """A row of `Lessons`. Its class knows the task: a name of its `Task`, or none for what is only said. `screen` is
    for a flat screen, if another control does it there."""
    row = {"task": task, "instructions": text, "voiceOver": voice and f"lessons/{voice}", "section": section, "control": control,
           "controlText": does, "screenControl": screen, "completionDetectionDelay": lasts}
    return {**{key: value for key, value in row.items() if value}, **({} if may_skip else {"canBeSkipped": False})}


# The tasks are those of `SurvivalIntroController`.
STEPS = [
    step("", "LessonWelcome", "welcome", lasts=5),
    step(""),
    step("TakeWeapon", "LessonTakeGun", "take-gun", "Grip", "GripTake", screen="Weapons"),
    step("StartMatch"),
    step("FirstBeacon", "LessonFirstBeacon", "first-beacon", "Walk", "HintWalk", may_skip=False),
    step("OpenCrate", "LessonCrate", "crate", "Fire", "OpenCrate"),
    step("TakeMultitool", "LessonMultitool", "multitool", "HandMenu", "MultiLongName"),
    step("WinDroid", "LessonDroid", "droid", "Fire", "HintSelect"),
    step("SecondBeacon", "LessonSecondBeacon", "second-beacon", may_skip=False),
    step("Jump", "LessonJump", "jump", "Fly", "HintHoldToJump"),
    step("ThirdBeacon", "LessonThirdBeacon", "third-beacon", may_skip=False),
    step("BuildDroid", "LessonBuild", "build", "HandMenu", "Build"),
    step("BeatWave", "LessonWave", "wave", may_skip=False),
    step("Tower", "LessonTower", "tower", "Fly", "HintHoldToRise"),
    step("HoldOut", "LessonHoldOut", "hold-out", may_skip=False),
]


def first_battle(level, start, turn, beacons, gap, towers, guards, swarms, last_swarm, returns, crate, extraction=75):
    first, second, third = beacons
    starts = [level.starts(start, turn), *(level.starts(at, turn) for at in beacons)]
    swarm = [Wave("First swarm", [RUNNER], 7, 2, group=0, share=1), Wave("Second swarm", [RUNNER, LEAPER], 16, 2, share=.6),
             Wave("The last of them", [RUNNER, LEAPER], 24, 1.3, share=.6, bosses=[BRUTE])]
    # Those who stand on the way are the lessons', so no wave comes before the last beacon.
    for at, places in zip((start, first, second), starts):
        level.stage(level.base(at, template="Beacon", room=4), places)
    away = havens(level, returns, third)
    level.stage(level.base(third, template="Beacon", room=4), starts[3] + away, waves=swarm, groups=swarms)
    modes.survival(level, extraction)
    level.hub("PlaceRules", hasLessons=True, isFirstVisit=True, newUnitsGuard=False)
    # At each beacon one rests until the lessons there are over.
    level.hub("GameControllerSurvival", escortCheckpointTime=1_000_000)
    # One voice is enough.
    level.hub("Comentator", remove=True)
    # The first droid is won.
    level.hub("Companions", remove=True)
    for panel in ("In-game menu", "Hub/Panel"):
        level.match.written.setdefault("change", {}).setdefault(panel, {})["active"] = False

    robot = level.put("Lesson guide", _beside(start, .5, 4), turn + 180, "Robot")
    # Its sign comes with its lesson.
    box = level.put("Dropship_Rewards", crate, 20, "Crate", change={"Sign": {"active": False}}).set(
        "DropshipParachute", landed=True, despawnTimer=0, predefinedRewards="Unit,5,False")
    edge, landing = level.mark("Jump from", gap[0]), level.mark("Jump to", gap[1])
    decks = []
    for number, at in enumerate(towers, 1):
        level.ground.flatten(at, 3)
        decks.append(level.put("Map tower", at, name=f"Tower {number}") / "Top")
    level.hub("SurvivalIntroController", steps=STEPS, voice=robot, assistant=robot, rewardBox=box, jumpStart=edge,
              jetPackDestination=landing, towers=decks, letsTryAgain="lessons/try-again", armyComing="lessons/army", shipIsHere="lessons/board",
              havens=away, startsAcross=level.marks("Across", [_beside(gap[1], aside, 3) for aside in (0, 1.5, -1.5)]),
              **{f"{name}Guards": level.marks(f"{name.capitalize()} guard", places, turn + 180)
                 for name, places in zip(("first", "second", "third"), guards)})
    level.hub("SurvivalCinematicController", numberOfUnitsToSpawn=6,
              unitsToSpawn=[{"name": "CombatDroid", "numberToSpawn": 5}, {"name": "TankDroid", "numberToSpawn": 1}],
              # The last swarm comes for as long as the friends are there.
              minSpawnTime=1, maxSpawnTime=1.8, enemySpawnPoints=level.marks("Last swarm", last_swarm),
              spawnPoints=level.marks("Friend", [_beside(third, east, north) for east, north in ((-5, -6), (5, -6), (-8, -2), (8, -2), (-3, -9), (3, -9))]))
    level.put("Battle opening", (start[0], float(level.ground.height(*start)) + 2.6, start[1]), turn, "Opening").set(
        "IntroFadeController", introController=level.match / "Hub")


def _beside(at, east, north):
    return at[0] + east, at[1] + north
