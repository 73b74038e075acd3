"""The pictures of maps in the menus: each scene in content/scenes/pictures, as the game draws it."""

import os
import pathlib
import subprocess

import images
from output import output

ROOT = pathlib.Path(__file__).resolve().parents[3]
WIDTH, HEIGHT = 960, 720

for scene in sorted((ROOT / "content/scenes/pictures").glob("*.json")):
    # Drawn twice as large, and then shrunk, for smooth edges.
    drawn = output("drawn.png")
    subprocess.run([ROOT / "play", "--look", f"pictures/{scene.stem}", "--size", f"{WIDTH * 2}x{HEIGHT * 2}",
                    "--after", "0.2", "--to", drawn], check=True)
    pixels = images.read(drawn)[:, :, :3].reshape(HEIGHT, 2, WIDTH, 2, 3).mean((1, 3))
    os.remove(drawn)
    images.write(output(f"map-{scene.stem}.jpg"), pixels, 82)
