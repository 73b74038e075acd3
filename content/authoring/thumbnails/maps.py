"""The pictures of the maps that come with the game, in their folders. Each is drawn in a scene of its own, which says
where to look from and, for generated worlds, which seed they have."""

import json
import math
import os
import pathlib
import shlex
import subprocess

from output import output

ROOT = pathlib.Path(__file__).resolve().parents[3]
PLAY = shlex.split(os.environ.get("KELTARS_PLAY", "")) or [ROOT / "play"]
SCENE = ROOT / "content/scenes/Thumbnail.json"


def shoot(uid, objects, start, toward):
    east, up, north = (to - at for at, to in zip(start, toward))
    turn = [-math.degrees(math.atan2(up, math.hypot(east, north))), math.degrees(math.atan2(east, north)), 0]
    card = {"name": "Card", "position": start, "rotation": turn, "components": {"Camera": {"enabled": False, "output": "Nowhere", "hiddenLayers": ["Signs"], "fieldOfView": 55}}}
    os.makedirs(output(uid))
    try:
        SCENE.write_text(json.dumps({"objects": [*objects, card]}))
        subprocess.run([*PLAY, "--look", "Thumbnail", "--through", "/Card", "--size", "800x600", "--after", "0.4",
                        "--to", output(f"{uid}/thumbnail.jpg")], check=True)
    finally:
        SCENE.unlink()


def draw(uid, start, toward, seed=0):
    scene = json.loads((ROOT / "content/scenes/WorldBuilder.json").read_text())
    parts = scene["objects"][0]["change"]["Map"]["components"]
    parts["WorldBuilder"]["UID"] = uid
    if seed:
        parts["WorldGenerator"] = {"RandomizeSeed": False, "Seed": seed}
    shoot(uid, scene["objects"], start, toward)


def warmed(room, colour):
    """Changes that give this colour to a room's cool lamps and its shafts of light, as the game does near a sun."""
    written = json.loads((ROOT / f"content/templates/world/builder/rooms/{room}.json").read_text())
    lamps = next(child["children"] for child in written["children"] if child["name"] == "Lamps")
    changes = {}
    for lamp in lamps:
        parts = lamp["components"]
        red, green, blue = parts.get("Lamp", {"colour": (1, 1, 1)})["colour"]
        if blue > red and blue > .9 * green:
            changes[f"Lamps/{lamp['name']}"] = {"components": {"Lamp": {"colour": colour}}}
        elif parts.get("Model", {}).get("name") == "wreck_shafts":
            changes[f"Lamps/{lamp['name']}"] = {"components": {"Model": {"values": {"colour": [*colour, .42]}}}}
    return changes


def draw_room(uid, room, aliens, start, toward, sky="Wreck air", light=None):
    """One of the rooms that a wreck can have; the aliens are (model, place, turn)."""
    air = {"name": "Air", "template": sky}
    glows = {"name": "Glows", "components": {"BuiltMesh": {"material": "glow", "castsShadows": False, "values": {"glow": .3}},
                                             "DoomGlowManager": {"takesStrays": True}}}
    figures = [{"name": f"Alien {number}", "position": at, "rotation": [0, turn, 0], "components": {"Model": {"name": model}}}
               for number, (model, at, turn) in enumerate(aliens)]
    shoot(uid, [air, glows, {"name": "Room", "template": room, "change": warmed(room, light) if light else {}}, *figures], start, toward)


def mission(planet, number):
    return f"GAL{planet:05}-0000-4000-8000-{number:012}"


def duel(number):
    return f"7c0e4d52-0000-4000-8000-{number:012}"


draw(mission(5, 1), (3, 4.2, -36), (1, 10, 0))
draw(mission(5, 2), (-4, 4.8, 26), (3, 9, -2))
draw(mission(6, 1), (-15, 3.8, 24), (0, 11, 0))
draw(mission(6, 2), (31, 10.5, 27), (3, 9, 0))
draw(mission(7, 1), (5, 12.3, -26), (0, 14, 0))
draw(mission(8, 1), (0, 10.7, 46), (0, 17, 0))
draw(mission(5, 3), (9, 7, -37), (-9, 11, 7), 7)
draw(mission(6, 3), (9, 6, -36), (-9, 11, 7), 7)
draw(mission(7, 2), (9, 6, -36), (-8, 13, 7), 7)
draw(mission(8, 3), (24, 7, -122), (42, 14, -81), 7)
draw_room(mission(7, 3), "Wreck sun deck", [("scorpion", (-.4, 0, 13.5), 165), ("runner", (3.4, 0, 10.5), 200), ("runner", (5, 0, 15), 190)], (3, 1.5, 4), (-1.6, 3.2, 20), "Sky_Cinder", [1, .56, .24])
draw_room(mission(8, 2), "Wreck guard post", [("brute", (1.2, 0, 16), 190), ("runner", (4.4, 0, 10.4), 210), ("droid", (-2.6, 0, 9.4), 20)], (-1.4, 1.5, 4.4), (2.8, 2.6, 18), "Sky_Orbit2")
draw(duel(1), (5, 4.6, 31), (1, 9, 0))
draw(duel(2), (-2, 26, -46), (0, 5, 6))
draw(duel(3), (-1, 14, 60), (0, 17.5, 0))
