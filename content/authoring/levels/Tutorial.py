"""The training hall: ten stations along a ring around a garden from Titan, and a range behind its last door."""

from hall_lessons import training_hall
from hall_plan import HALF, LEDGE, RANGE, WALL
from indoors import Indoors
from regions import box, disc, turned
from things import Thing

# In the order of the way around, with what their signs show and say. Each has a bay of the ring.
STATIONS = {"moving": ("move", "HallMoving"), "weapons": ("weapon", "Weapons"), "alien": ("alien", "Aliens"),
            "reloading": ("ammunition", "HallReloading"), "shield": ("defend", "HallShieldName"),
            "building": ("build", "Building"), "orders": ("army", "HallOrders"), "crate": ("supply", "HallSupplies"),
            "jet pack": ("upgrade", "HallFlying"), "maps": ("map", "HallMapsName")}
ENTRANCE, RANGE_DOOR = 180, 210
# From the middle, in metres.
STANDS, DISPLAY = 12.4, 26.4
RANGE_LONG = 48


def bay_of(number):
    """The way it lies, seen from the middle."""
    return (RANGE_DOOR + 30 * (number + 1)) % 360


def out(way, ahead, aside=0, height=0):
    """A place so many metres from the middle that way."""
    x, z = turned(aside, ahead, way)
    return x, height, z


def beyond(ahead, aside=0, height=0):
    return out(RANGE_DOOR, RANGE + ahead, aside, height)


floors = disc((0, 0), WALL) | box(beyond(RANGE_LONG / 2)[::2], (2 * HALF, RANGE_LONG), RANGE_DOOR)
for way in [RANGE_DOOR, *map(bay_of, range(len(STATIONS)))]:
    floors |= box(out(way, (WALL + RANGE) / 2)[::2], (9, 12), way)
level = Indoors("Tutorial", 2, floors)

# ---- The ring

for number in range(12):
    way = 30 * number
    level.put("Hall sector", (0, 0, 0), way, f"Sector {number + 1}", "Ring")
    if way in (ENTRANCE, RANGE_DOOR):
        level.put("Hall lines", (0, 0, 0), way, f"Lines {number + 1}", "Ring")
    if way != ENTRANCE:
        level.put("Hall passage" if way == RANGE_DOOR else "Hall bay", (0, 0, 0), way, f"Bay {number + 1}", "Ring")
level.put("Hall entrance", out(ENTRANCE, 22.2), 0, "Way out")
level.put("Hall range door", out(RANGE_DOOR, 22.2), RANGE_DOOR + 180, "Range door")
# Its door is beside who enters, out of their view.
level.put("Way board", out(223, 20, height=4.2), 255, "Way to the range").set(
    "Text", "Name", icon="back", iconColour="own", text="Firing range")

level.group("Ring").set("StaticBatch")
level.put("Hall garden", (0, 0, 0), 0, "Garden")
level.put("Hall light", (0, 0, 0), 0, "Light")
level.put("Hall people", (0, 0, 0), 0, "People")

# ---- The stations

for number, (name, (icon, text)) in enumerate(STATIONS.items()):
    way = bay_of(number)
    station = level.put(None, out(way, STANDS), way, f"Station {name}")
    # What is to be read hangs on the left, and the robot waits on the right, where the way goes on.
    for child, at, turn in (("Guide", (3.2, 0, 2.6), 225), ("Board", (-2.7, 1.7, 3.2), -40),
                            ("Deed", (0, LEDGE, 15.6) if name == "jet pack" else (0, 0, 6.3), 180)):
        station.add(Thing(child, at=at, turn=turn))
    for lamp in ("done", "here", "ahead"):
        is_on = lamp == ("ahead" if number else "here")
        station.add(Thing(f"Lamp {lamp}", f"Hall lamp {lamp}", (0, 0, -STANDS), active=is_on)).set(
            "Text", "Sign/Name", icon=icon, text=text)
    level.put(f"{name.capitalize()} display", out(way, DISPLAY), way + 180, name.capitalize(), "Displays")

# Before who enters, with the button that begins the lessons in the middle of the view.
start = level.put("Hall start", out(190, 13.9), 144, "Index")
start.set("PhysicsPusherListener", "Button", MaxLimitReachedEvent=[{"object": "/Index panel", "method": "Begin"}])

# ---- The range

level.put("Hall range", beyond(0), RANGE_DOOR, "Range hall")
level.put("Way board", beyond(.5, -7, 3.4), RANGE_DOOR + 180, "Way to the hall").set("Text", "Name", icon="back", iconColour="own")
level.put(None, beyond(6), RANGE_DOOR, "Range")
level.put("Hall console", beyond(8.6, -4), RANGE_DOOR + 124, "Range panel")
for number, (ahead, aside) in enumerate([(44, -9), (44, -3), (44, 3), (44, 9), (35, -10), (35, 10), (25, -10), (25, 10)]):
    level.put("Range hatch", beyond(ahead, aside), RANGE_DOOR + 180, f"Range spawn {number + 1}")

# ---- The match

level.stage(None, level.starts(out(ENTRANCE, 17), -43))
level.hub("Comentator", remove=True)
level.hub("Companions", remove=True)
for panel in ("In-game menu", "Hub/Panel"):
    level.match.written["change"].setdefault(panel, {})["active"] = False
training_hall(level)
level.light(planet=(42, -12, {"size": 34, "colourMap": "planets/ochre.jpg", "air": [.45, .72, 1], "lightFrom": [-1, .6, -.6]}),
            air={"sky": "space", "sunHaze": 0, "skyLight": 1.6, "lightFrom": "hangar-light", "ambientLight": 1.45, "fog": .011,
                 "fogThinning": 0, "bloom": .2, "contrast": 1.06, "saturation": 1.1})
level.view("Entrance", (4.2, 1.75, -18.6), (-9.6, 4.3, -3.6))
level.write()
