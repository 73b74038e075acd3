"""What the lessons in the training hall need of their level: `training_hall`, before `level.write()`.

These things keep their names, and can be referred to by their paths:

    /Station NAME           where the player stands, turned to what happens; NAME is a key of STATIONS in `Tutorial.py`
    /Station NAME/Guide     where the robot waits
    /Station NAME/Board     where words or a panel hang, turned so that the player reads them
    /Station NAME/Deed      where the target, alien, crate or building comes, with 4 m around it. That of "jet pack" is
                            on a ledge that only a jump reaches
    /Station NAME/Lamp done, /Lamp here, /Lamp ahead
                            one of them is active: its light, and the line on the floor
    /Displays/Moving ...    what tells from afar what the station is about; it may be hidden
    /Index                  a console before who enters, with a Board
    /Range door             a closed `EditorDoorController`, and "Locked" on it, which goes when it opens
    /Way out                the door through which one came
    /Range, /Range panel    where one stands, and a console with a Board
    /Range spawn 1 to 8     where enemies appear

In `content/templates/tutorials/hall` are what lessons bring: "Hall target", "Shield figure", "Jet pack figure"."""

from lessons import step

SCREEN, HEADSET = {"gear": "Screen"}, {"gear": "Headset"}

# The tasks are those of `GameControllerTutorial`.
STEPS = [
    step("Welcome", "HallWelcome", "hall-welcome", "Fire", "GripPress", may_skip=False),

    step("WalkThere", "HallWalk", "hall-walk", "Walk", "HintWalk", section="moving"),
    {**step("FollowOn", "HallTurn", "hall-turn", "Run", "HintRun", section="moving"), **SCREEN},
    {**step("TurnAndFollowOn", "HallTurn", "hall-turn", "Turn", "HintTurn", section="moving"), **HEADSET},

    {**step("OpenSelector", "HallSelector", "hall-selector", "Weapons", "Weapons", section="weapons"), **HEADSET},
    step("TakeGun", "HallTakeGun", "hall-take-gun", "Grip", "GripTake", screen="Weapons", section="weapons"),

    step("ShootAlien", "HallAlien", "hall-alien", "Fire", "HintFire", section="alien"),
    step("TakeCrystal", "HallCrystal", "hall-crystal", section="alien"),

    step("Reload", "HallReload", "hall-reload", lasts=4, section="reloading"),
    step("ShootTargets", "HallTargets", "hall-targets", "Fire", "HintFire", section="reloading"),

    step("RaiseShield", "HallShield", "hall-shield", "Pulse", "HallShieldName", section="shield"),

    step("BuildTurret", "HallTurret", "hall-turret", section="building"),
    step("BuildExtractor", "HallExtractor", "hall-extractor", section="building"),
    step("UpgradeTurret", "HallUpgrade", "hall-upgrade", section="building"),
    {**step("BuildShelter", "HallShelter", "hall-shelter", section="building"), **SCREEN},
    {**step("EnterShelter", "HallEnterShelter", "hall-enter-shelter", "Fly", "HintBoard", section="building"), **SCREEN},

    step("BuildDroid", "HallDroid", "hall-droid", section="orders"),
    step("MoveDroid", "HallOrder", "hall-order", section="orders"),

    step("OpenCrate", "HallCrate", "hall-crate", "Fire", "HintFire", section="crate"),
    step("TakeGifts", "HallGifts", "hall-gifts", section="crate"),

    step("Fly", "HallJetPack", "hall-jet-pack", "Fly", "HintHoldToJump", section="jet pack"),

    step("SeeMaps", "HallMaps", "hall-maps", section="maps"),

    step("Farewell", "HallFarewell", "hall-farewell", lasts=6, may_skip=False),
]


def training_hall(level):
    places = {thing.name: thing for thing in level._top}
    start, first = places["Index"], places["Station moving"]
    robot = level.put("Lesson guide", first.at, first.turn + 180, "Robot")
    index = level.put("Hall index", start.at, start.turn, "Index panel")
    panel = level.put("Range spawner", places["Range"].at, name="Spawner", active=False)
    level.hub("PlaceRules", hasLessons=True, hasGoal=False, needsStart=False)
    level.hub("GameControllerTutorial", steps=STEPS, voice=robot, guide=robot, index=index, spawner=panel,
              reloadNow="lessons/hall-reload-now")
