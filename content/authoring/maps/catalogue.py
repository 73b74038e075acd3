"""What players can put into the land of their own maps: the editor's catalogue, and one sheet with all its pictures.
The game draws them side by side, before one camera."""

import json
import os
import pathlib
import re
import shlex
import subprocess

import numpy as np

import images
import templates
from level import file_for
from snap_pieces import PIECES, template_of

ROOT = pathlib.Path(__file__).resolve().parents[3]
PLAY = shlex.split(os.environ.get("KELTARS_PLAY", "")) or [ROOT / "play"]
SCENE = ROOT / "content/scenes/Catalogue.json"

# By theme, in the order in which pages show them. A number at the end is no part of a name.
PROPS = {
    "BasicShape": ["Cube", "Plate", "Straight wall", "Pillar", "Ball", "Straight ramp", "Steps", "Straight arch"],
    "TitanBase": ["Watchtower", "Climbed watchtower", "Storage tank", "Crew cabin", "Landing plate", "Launch tower", "Rampart", "Awning", "Floodlight",
                  "Warning sign", "Pipe rack", "Site office", "Stone silo", "Catwalk", "Light mast", "Road lamp", "Light tower", "Polar station",
                  "Polar pad", "Radio dish", "Cargo"],
    "SciFi": ["Hauler", "Ore hauler", "Gantry crane", "Derrick", "Excavator", "Great excavator", "Disc saw", "Wall drill", "Pipe pump", "Quarry belt",
              "Belt leg", "Stills", "Drill rig"],
    "Military": ["Burnt tank", "Parked bomber", "Downed dropship", "Crashed dropship", "Crashed eagle", "Freighter"],
    "Cliffs": ["Crag 1", "Crag 2", "Crag 3", "Crag slabs", "Crag rubble", "Bluff 1", "Bluff 2", "Bluff 3", "Bluff slabs", "Bluff rubble", "Fin 1", "Fin 2",
               "Fin 3", "Fin slabs", "Fin rubble", "Hoodoo", "Stone arch", "Butte", "Mesa", "Banded wall 1", "Banded wall 2", "Banded wall 3", "Rim wall 1",
               "Rim wall 2", "Stone 1", "Stone 2", "Serac 1", "Serac 2", "Serac 3", "Ice block", "Ice splinters", "Ice blades", "Ice span", "Ice arch", "Iceberg",
               "Slate boulder", "Slate stone", "Slate wall 1", "Slate wall 2", "Slate wall 3", "Strata 1", "Strata 2", "Strata 3", "Snow peak 1",
               "Snow peak 2", "Ice cave", *(f"Basalt {number}" for number in range(1, 10)),
               "Basalt stack", "Basalt terrace", "Basalt rubble", "Basalt mesa", "Crystal spire 1", "Crystal spire 2", "Hopper crystals", "Crystal range"],
    "Bright": ["Sawn block", "Cut block 1", "Cut block 2", "Cut block 3", "Cut slabs", "Cut roof", "Spalls", "Sawn wall 1", "Sawn wall 2", "Sawn wall 3",
               "Drilled wall 1", "Drilled wall 2", "Iron seam", "Haul road 1", "Haul road 2", "Haul ramp", "Ramp plate", "Open pit"],
    "Vegetation": ["Organ cactus", "Quiver tree", "Agave", "Ember reed", "Needle grass", "Thorn bush", "Flag pine 1", "Flag pine 2", "Lantern pod", "Flame reed",
                   "Snow cushion", "Rime fan", "Parasol 1", "Parasol 2", "Lantern reed", "Coral grass", "Kite pods", "Glow pipes"],
    "Ancient": ["Temple", "Temple hall", "Ancient stair", "Ancient seal", "Cleft gate", "Cleft monolith", "Tooth wall", "Shield pylon", "Floating ring",
                "Crystal heart", "Kindled heart"],
    "Dark": ["Carcass", "Fossil", "Dry leviathan", "Leviathan", "Leviathan skull", "Swarm roots"],
    "Thermogen": ["Steam vent", "Lime kiln", "Signal flare", "Pit lake", "Sump", "Lagoon", "Molten pool", "Light well"],
}

# The skins of the kit come first in their themes.
SKIN_OF_THEME = {"Space": "station", "City": "outpost", "Ancient": "ancient"}
KIT = {template_of(skin, piece): title for skin in SKIN_OF_THEME.values() for piece, title in PIECES.items()}
for theme, skin in SKIN_OF_THEME.items():
    PROPS[theme] = [template_of(skin, piece) for piece in PIECES] + PROPS.get(theme, [])

# Players read the same name for these.
ALIKE = {"Watchtower": ["Climbed watchtower"], "Floodlight": ["Light mast"], "Lamp": ["Road lamp"], "Landing plate": ["Polar pad"],
         "Excavator": ["Great excavator"], "Hauler": ["Ore hauler"], "Crashed fighter": ["Crashed eagle"], "Crashed dropship": ["Downed dropship"],
         "Slabs": ["Crag slabs", "Bluff slabs", "Fin slabs", "Cut slabs"], "Rubble": ["Crag rubble", "Bluff rubble", "Fin rubble", "Basalt rubble", "Spalls"],
         "Rock wall": ["Banded wall", "Rim wall", "Sawn wall", "Drilled wall", "Iron seam"], "Crag": ["Bluff", "Fin"], "Ice arch": ["Ice span"],
         "Ice blades": ["Ice splinters"], "Slate": ["Slate boulder", "Slate stone", "Slate wall", "Strata"], "Basalt": ["Basalt stack", "Basalt terrace"],
         "Mesa": ["Basalt mesa", "Butte"], "Crystals": ["Crystal range", "Crystal spire", "Hopper crystals"], "Stone block": ["Sawn block", "Cut block"],
         "Roof": ["Cut roof"], "Road": ["Haul road"], "Ramp": ["Ramp plate", "Haul ramp", "Straight ramp"], "Cactus": ["Organ cactus"], "Reeds": ["Ember reed", "Flame reed"],
         "Grass": ["Needle grass", "Coral grass"], "Pine": ["Flag pine"], "Lantern plant": ["Lantern pod", "Lantern reed"],
         "Bush": ["Snow cushion", "Rime fan", "Thorn bush"], "Parasol tree": ["Parasol"], "Seed pods": ["Kite pods"], "Glowing plant": ["Glow pipes"],
         "Plain arch": ["Straight arch"], "Wall": ["Straight wall"], "Temple": ["Temple hall"], "Stairs": ["Ancient stair", "Steps"], "Seal": ["Ancient seal"], "Ancient gate": ["Cleft gate"], "Monolith": ["Cleft monolith"],
         "Ancient wall": ["Tooth wall"], "Pylon": ["Shield pylon"], "Crystal heart": ["Kindled heart"], "Dead scorpion": ["Carcass"],
         "Skeleton": ["Dry leviathan", "Leviathan", "Fossil"], "Skull": ["Leviathan skull"], "Hive root": ["Swarm roots"],
         "Pool": ["Pit lake", "Sump", "Lagoon"], "Conveyor belt": ["Belt leg", "Quarry belt"], "Drill rig": ["Wall drill"], "Stone saw": ["Disc saw"],
         "Pump": ["Pipe pump"], "Refinery": ["Stills"], "Office": ["Site office"], "Silo": ["Stone silo"], "Container": ["Cargo"], "Ice block": ["Serac"],
         "Stone pillar": ["Hoodoo"]}
TITLES = {**KIT, **{name: title for title, names in ALIKE.items() for name in names}}

# What would surprise who builds with it.
ABOUT = {"Door leaf": "AboutDoorLeaf"}

# The first three of these rocks and the first five of these plants are at hand in each land.
AT_HAND = {"Rocks": ["Stone 1", "Stone 2", "Hoodoo", "Slate boulder", "Ice block", "Serac 1", "Basalt 3", "Basalt rubble", "Hopper crystals"],
           "Plants": ["Organ cactus", "Quiver tree", "Agave", "Ember reed", "Needle grass", "Flag pine 1", "Lantern pod", "Flame reed", "Snow cushion", "Rime fan",
                      "Parasol 1", "Lantern reed", "Coral grass", "Kite pods", "Glow pipes"]}

STAGED, VERSUS = ["Protect", "Domination", "Supremacy", "Survival"], ["CaptureTheFlag", "Supremacy"]


def mark(title, look, name, kind="", place="StandardActors", theme="Units", neutral=True, words="", **more):
    """What is no prop. `look` is the template that stands for it; the rest is what maps call it, and in which of their lists it is."""
    actor = {"Type": kind, "isNeutral": neutral, "SpawnParams": words}
    thing = {"list": place, "actor": {key: value for key, value in actor.items() if value}}
    return {"id": name, "title": title, "theme": theme, "look": look, "thing": thing, **more}


def shared(title, look, name, kind, **more):
    return mark(title, look, name, kind, "NetworkActors", **more)


def zone(title, look, name, size=(10, 6, 10), **more):
    """A zone of a metre could not be seen."""
    made = mark(title, look, name, "Prop", theme="Special", **more)
    made["thing"]["actor"]["Scale"] = size
    return made


MARKS = [
    mark("Gate", "Editor gate", "Editor_WarpGate", "WarpGate", "Targets", neutral=False, most=4, about="AboutGate"),
    mark("Starting place", "Editor start", "Editor_PlayerSpawnPoint", place="PlayerSpawns", neutral=False, modes=VERSUS, about="AboutStartingPlace"),
    mark("Alien start", "Editor alien start", "Editor_EnemySpawnPoint", place="EnemySpawns", aboutAmongRivals="AboutAliensAmongRivals"),
    shared("Nest", "Editor nest", "Editor_EnemySpawner", "Spawner", modes=["Conquer"], about="AboutNest"),
    mark("Landing site", "Editor drop point", "Editor_DropShipPoint", place="DropPoints", about="AboutLandingSite"),
    mark("Minerals", "Editor minerals", "Editor_Minerals", "Minerals", "MineralSpots"),
    mark("Way point", "Editor way point", "Editor_CollectorWayPoints", place="MinerWayPoints", modes=["Protect"], about="AboutWayPoint"),
    mark("Arrow", "Editor arrow", "Editor_PathHint", "PathIndicator", "PathIndicators", modes=STAGED, about="AboutArrow"),
    shared("Supply crate", "Editor loot", "Editor_LootBox", "LootBox", words="Minerals,False"),
    shared("Manned turret", "Editor turret", "RideableTurret", "Turret"),
    shared("Artifact", "Editor artifact", "Network_AlienArtifact", "AlienArtifact", about="AboutArtifact"),
    mark("Gun tower", "Editor tower", "Tower", "Tower", about="AboutTower"),
    mark("Teleport pad", "Editor pad", "TeleportPad", "TeleportPad"),
    mark("Wall", "Editor wall", "Wall", "Walkable"),
    shared("Energy wall", "Editor shield", "DestroyableShieldWall_Addr", "Walkable"),
    mark("Steel arch", "Editor arch", "Gate", "Walkable"),
    shared("Door", "Editor door", "Spaceship_Wall_Int_Door_Animated", "AnimatedDoor", about="AboutSmallDoor"),
    shared("Large door", "Editor large door", "P_E_Gate_Full_01", "AnimatedDoor", about="AboutDoor"),
    mark("Start button", "Editor start button", "StartPoint", place="StartPoint", isOffered=False, most=1, about="AboutStartButton"),
    shared("Energy wall", "Editor shield", "EnergyWall_Addr", "Walkable", isOffered=False),
    mark("Crag", "Crag 1", "CliffA", "Prop", isOffered=False),
    mark("Crag", "Crag 2", "CliffB", "Prop", isOffered=False),
    zone("Nothing built here", "Editor no-build zone", "SpawnBlocked", about="AboutNoBuilding"),
    zone("Unseen wall", "Editor unseen wall", "InvisibleWall", about="AboutUnseenWall"),
    zone("Deadly zone", "Editor deadly zone", "KillVolume", about="AboutDeadlyZone"),
    zone("Closed ground", "Editor closed ground", "NavVolume", about="AboutClosedGround"),
    zone("Open ground", "Editor open ground", "InvisibleNavmesh", size=(10, 0.4, 10), about="AboutUnseenFloor"),
    zone("Hidden from afar", "Editor hiding zone", "OcclusionVolume_Runtime", about="AboutHidden"),
    zone("Viewing area", "Editor hiding trigger", "OcclusionTrigger_Runtime", about="AboutShown"),
]


def prop(theme, name):
    kind = next((kind for kind, names in AT_HAND.items() if name in names), "")
    biome = templates.files()[name].parent.name.capitalize()
    title = re.sub(r" \d+$", "", name)
    return {"id": name, "title": TITLES.get(title, title), "theme": theme, "biome": biome if biome in BIOMES else "", "kind": kind, "isCommon": bool(kind),
            "about": ABOUT.get(TITLES.get(title, title), "")}


BIOMES = "Desert", "Snow", "Zephyr"
# Only the editor shows that something begins or lands there.
PLACES = "PlayerSpawns", "EnemySpawns", "DropPoints", "MinerWayPoints", "StartPoint"

# The pictures of one sheet: all are as large, and are drawn twice so.
WIDE, HIGH, COLUMNS, FINER = 128, 100, 12, 2
# How a thing is seen: from the left and above.
PITCH, YAW = np.radians(24), np.radians(28)
AHEAD = np.array([np.sin(YAW) * np.cos(PITCH), -np.sin(PITCH), np.cos(YAW) * np.cos(PITCH)])
RIGHT = np.array([np.cos(YAW), 0, -np.sin(YAW)])
UP = np.cross(AHEAD, RIGHT)
FILLED, CELL = .98, 3
# What would reach into the pictures of others.
EFFECTS = "Particles", "WorldLine", "Lamp"


def turned(angles):
    (sx, sy, sz), (cx, cy, cz) = np.sin(np.radians(angles)), np.cos(np.radians(angles))
    return np.array([[cy, 0, sy], [0, 1, 0], [-sy, 0, cy]]) @ [[1, 0, 0], [0, cx, -sx], [0, sx, cx]] @ [[cz, -sz, 0], [sz, cz, 0], [0, 0, 1]]


def corners_of(thing):
    """Of all that is seen of it."""
    parts = thing["components"]
    corners = list(templates.corners_of_model(parts["Model"]["name"])) if "Model" in parts else []
    if "Shape" in parts:
        corners += [np.multiply(parts["Shape"].get("size", (1, 1, 1)), way) for way in (-.5, .5)]
    if corners:
        low, high = np.min(corners, 0), np.max(corners, 0)
        corners = [np.where(ends, high, low) for ends in np.ndindex(2, 2, 2)]
    for child in thing["children"]:
        if child.get("active", True):
            corners += [turned(child.get("rotation", (0, 0, 0))) @ (corner * child.get("scale", 1)) + child.get("position", (0, 0, 0)) for corner in corners_of(child)]
    return corners


def with_turns(name):
    """Levels don't ask how the parts of a template are turned."""
    written = {child["name"]: child for child in json.loads(templates.files()[name].read_text()).get("children", [])}
    thing = templates.template(name)
    children = [{**child, "rotation": written.get(child.get("name"), {}).get("rotation", (0, 0, 0))} for child in thing["children"]]
    return {**thing, "children": children}


def placed(number, count, name):
    """It fills its cell of the wall that the camera sees."""
    corners = np.array(corners_of(with_turns(name)))
    across, upward = corners @ RIGHT, corners @ UP
    scale = CELL * FILLED / max(np.ptp(across), np.ptp(upward) * WIDE / HIGH)
    middle = (RIGHT * (across.min() + across.max()) + UP * (upward.min() + upward.max())) / 2 * scale
    row, column = divmod(number, COLUMNS)
    rows = -(-count // COLUMNS)
    cell = RIGHT * (column - (COLUMNS - 1) / 2) * CELL - UP * (row - (rows - 1) / 2) * CELL * HIGH / WIDE
    calm = {"": {}}
    for effect in EFFECTS:
        for path in templates.paths_with(effect, templates.template(name)):
            calm.setdefault(path, {})[effect] = {"enabled": False}
    # What is written on zones would reach into other pictures.
    hidden = {child["name"]: {"active": False} for child in templates.template(name)["children"] if "Canvas" in child["components"]}
    return {"name": f"Thing {number}", "template": name, "components": calm.pop(""), "change": {path: {"components": parts} for path, parts in calm.items()} | hidden, "position": (cell - middle).round(4).tolist(), "scale": round(float(scale), 5)}


def draw(names, file):
    rows = -(-len(names) // COLUMNS)
    size = COLUMNS * WIDE * FINER, rows * HIGH * FINER
    turn = [float(np.degrees(PITCH)), float(np.degrees(YAW)), 0]
    camera = {"enabled": False, "output": "Nowhere", "background": "None", "orthographicSize": rows * CELL * HIGH / WIDE / 2,
              "farthest": 400}
    things = [{"name": "Air", "components": {"Surroundings": {"sky": "desert", "skyLight": 0.8, "ambientLight": 1.1, "fog": 0}}},
              {"name": "Sun", "rotation": [42, 56, 0], "components": {"Sun": {"colour": [1, .95, .88], "strength": 5.5}}},
              {"name": "Card", "position": (AHEAD * -60).tolist(), "rotation": turn, "components": {"Camera": camera}}]
    things += [placed(number, len(names), name) for number, name in enumerate(names)]
    drawn = file_for("drawn.png")
    try:
        SCENE.write_text(json.dumps({"objects": things}))
        subprocess.run([*PLAY, "--look", "Catalogue", "--through", "/Card", "--size", "x".join(map(str, size)), "--after", "1.5", "--to", drawn], check=True)
    finally:
        SCENE.unlink()
    pixels = images.read(drawn).reshape(rows * HIGH, FINER, COLUMNS * WIDE, FINER, 4).mean((1, 3))
    os.remove(drawn)
    # A soft light behind each, as on other cards.
    x, y = np.meshgrid(np.linspace(-1, 1, WIDE), np.linspace(-1, 1, HIGH))
    light = np.clip(1 - np.hypot(x, y) / 1.3, 0, 1)[..., None]
    behind = np.tile(np.array([.15, .2, .24]) * (1 - light) + np.array([.27, .37, .43]) * light, (rows, COLUMNS, 1))
    images.write(file_for(file), pixels[..., :3] + behind * (1 - pixels[..., 3:]), 84)



def triangles(thing):
    """Of the second level of detail, where a model has some."""
    count = 0
    if name := thing["components"].get("Model", {}).get("name"):
        text = templates.model(name)[0]
        parts = {}
        for node in text["nodes"]:
            if "mesh" in node:
                level = re.search(r"[ _]LOD(\d)", node["name"])
                parts.setdefault(int(level[1]) if level else 0, []).append(node["mesh"])
        chosen = parts[1] if 1 in parts else parts[0]
        count = sum(text["accessors"][part["indices"]]["count"] // 3 for mesh in chosen for part in text["meshes"][mesh]["primitives"])
    return count + sum(triangles(child) for child in thing["children"] if child.get("active", True))


entries = MARKS + [prop(theme, name) for theme, names in PROPS.items() for name in names]
looks = [entry.get("look", entry["id"]) for entry in entries]
draw(looks, "panels/pictures/things.jpg")
lines = []
for place, (entry, look) in enumerate(zip(entries, looks)):
    is_seen = entry.get("thing", {}).get("list") not in PLACES
    entry.update(triangles=triangles(templates.template(look)) if is_seen else 0, picture=place)
    # What has its usual value is left out.
    lines.append(" " * 16 + json.dumps({key: value for key, value in entry.items() if value or key == "isOffered"}))
sheet = {"picture": "things.jpg", "columns": COLUMNS, "rows": -(-len(entries) // COLUMNS)}
with open(file_for("templates/editor/pages/Catalogue.json"), "w") as file:
    file.write('{\n    "components": {\n        "Catalogue": {\n            "sheet": ' + json.dumps(sheet) + ',\n            "entries": [\n' + ",\n".join(lines) + "\n            ]\n        }\n    }\n}\n")
