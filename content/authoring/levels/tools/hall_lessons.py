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
    /Range door             a closed `EditorDoorController`
    /Way out                the door through which one came
    /Range, /Range panel    where one stands, and a console with a Board
    /Range spawn 1 to 8     where enemies appear

In `content/templates/tutorials/hall` are what lessons bring: "Hall target", "Shield figure", "Jet pack figure"."""


def training_hall(level):
    """The hub gets its lessons."""
