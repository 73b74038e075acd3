"""Ten seconds of a scene in `content/scenes/clips`, as the game draws it, for the training hall's index."""

import os
import pathlib
import shlex
import subprocess
import tempfile

import bpy

from output import output

ROOT = pathlib.Path(__file__).resolve().parents[4]
PLAY = shlex.split(os.environ.get("KELTARS_PLAY", "")) or [ROOT / "play"]
WIDTH, HEIGHT, RATE, SECONDS = 854, 480, 15, 10


def film(name, begins):
    """Its scene plays alike in every run, and is seen from so many seconds on."""
    with tempfile.TemporaryDirectory() as scratch:
        folder = pathlib.Path(scratch)
        script = folder / "script.txt"
        script.write_text(f"wait {begins}\nalbum {.99 / RATE:.3f} {folder}\nwait {SECONDS + 1}\n")
        subprocess.run([*PLAY, "--headless", "--scene", f"clips/{name}", "--window", f"{WIDTH}x{HEIGHT}",
                        "--script", script, "--with", "mouse"], check=True)
        encode([folder / f"{number}.jpg" for number in range(1, RATE * SECONDS + 1)], f"{name}.ogv")


def encode(pictures, name):
    scene = bpy.context.scene
    strip = scene.sequence_editor_create().sequences.new_image("film", str(pictures[0]), 1, 1)
    for picture in pictures[1:]:
        strip.elements.append(picture.name)
    scene.frame_end = len(pictures)
    scene.view_settings.view_transform = "Standard"
    render = scene.render
    render.resolution_x, render.resolution_y, render.fps = WIDTH, HEIGHT, RATE
    render.image_settings.file_format = "FFMPEG"
    render.ffmpeg.format, render.ffmpeg.codec = "OGG", "THEORA"
    render.ffmpeg.constant_rate_factor, render.ffmpeg.video_bitrate = "NONE", 700
    render.filepath = str(output(name))
    bpy.ops.render.render(animation=True)
