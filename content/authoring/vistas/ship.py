"""What one sees through the doors between the ship's hangar and its training hall: each place without its door."""

import json
import os
import pathlib
import shlex
import subprocess

import images
from output import output

ROOT = pathlib.Path(__file__).resolve().parents[3]
PLAY = shlex.split(os.environ.get("KELTARS_PLAY", "")) or [ROOT / "play"]
SCENE = ROOT / "content/scenes/Vista.json"
SIDE = 1536

GONE = {"remove": True}
HALL_PARTS = ("Air", "Planet", "Glows", "Ring", "Garden", "Light", "Displays", "Station moving", "Station weapons", "Station alien")
NEAR = ("Mech", "Shade of the mech", "Shade of foot 1", "Shade of foot 2", "Turret", "Shade of the turret", "Collector",
        "Shade of the collector", *(f"Crate {number}" for number in range(1, 10)))


def without_boards(things):
    """Words would be in one language."""
    for thing in things:
        if thing.get("template") != "Way board":
            signed = {"change": {"Sign": GONE}} if "Sign/Name" in thing.get("change", {}) else {}
            yield {**thing, **signed, "children": list(without_boards(thing.get("children", [])))}


def draw(name, things, place, turn=0):
    """Drawn twice as large and then shrunk, for smooth edges."""
    eye = {"name": "Card", "position": place, "rotation": [0, turn, 0],
           "components": {"Camera": {"enabled": False, "output": "Nowhere", "hiddenLayers": ["Signs"], "fieldOfView": 90}}}
    drawn = output("drawn.png")
    try:
        SCENE.write_text(json.dumps({"objects": [*things, eye]}))
        subprocess.run([*PLAY, "--look", "Vista", "--through", "/Card", "--size", f"{SIDE * 2}x{SIDE * 2}", "--after", "0.2",
                        "--to", drawn], check=True)
    finally:
        SCENE.unlink()
    pixels = images.read(drawn)[:, :, :3].reshape(SIDE, 2, SIDE, 2, 3).mean((1, 3))
    os.remove(drawn)
    images.write(output(name), pixels, 85)


# As newcomers first see it: along the ring, to where the lessons begin.
hall = json.loads((ROOT / "content/scenes/Tutorial.json").read_text())["objects"]
range_door = next(thing for thing in hall if thing["name"] == "Range door")
draw("hall.jpg", [*without_boards(thing for thing in hall if thing["name"] in HALL_PARTS),
                  {**range_door, "change": {"Sign": GONE, "Locked": GONE}}], [4.5, 1.7, -18], -58)
# What stands near would lie flat on the ground and the walls.
draw("hangar.jpg", [{"template": "Hangar", "change": {"Door": GONE, "Training sign": GONE, **{f"Things/{name}": GONE for name in NEAR}}}],
     [2, 1.7, -12])
