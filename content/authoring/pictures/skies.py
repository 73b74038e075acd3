"""The skies from which makers of maps choose, each as one sees it over the land."""

import json
import os
import pathlib
import shlex
import subprocess

from output import output

ROOT = pathlib.Path(__file__).resolve().parents[3]
PLAY = shlex.split(os.environ.get("KELTARS_PLAY", "")) or [ROOT / "play"]
SCENE = ROOT / "content/scenes/SkyPicture.json"

for sky in json.loads((ROOT / "content/templates/world/builder/Map.json").read_text())["components"]["WorldBuilder"]["skies"]:
    card = {"name": "Card", "rotation": [-17, 20, 0], "components": {"Camera": {"enabled": False, "output": "Nowhere", "fieldOfView": 52}}}
    try:
        SCENE.write_text(json.dumps({"objects": [{"template": "Lighting"}, {"template": sky}, card]}))
        subprocess.run([*PLAY, "--look", "SkyPicture", "--through", "/Card", "--size", "300x180", "--after", "0.2",
                        "--to", output(f"sky-{sky}.jpg")], check=True)
    finally:
        SCENE.unlink()
