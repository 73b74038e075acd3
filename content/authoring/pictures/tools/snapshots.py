"""Scenes as the game draws them, through their own cameras."""

import json
import os
import pathlib
import subprocess

import images
from output import output

ROOT = pathlib.Path(__file__).resolve().parents[4]


def scenes_in(folder):
    return sorted(file.stem for file in (ROOT / "content/scenes" / folder).glob("*.json"))


def snapshot(scene, name, width, height, seconds):
    """It is drawn twice as large and then shrunk, for smooth edges. A scene that is played has displays before its
    eyes, so it is seen through its object "Card"."""
    text = json.loads((ROOT / "content/scenes" / f"{scene}.json").read_text())
    through = ["--through", "/Card"] if any(thing.get("name") == "Card" for thing in text["objects"]) else []
    drawn = output("drawn.png")
    subprocess.run([ROOT / "play", "--look", scene, "--size", f"{width * 2}x{height * 2}", "--after", str(seconds),
                    *through, "--to", drawn], check=True)
    pixels = images.read(drawn)[:, :, :3].reshape(height, 2, width, 2, 3).mean((1, 3))
    os.remove(drawn)
    images.write(output(name), pixels, 82)
