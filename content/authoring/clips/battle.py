"""Three seconds of the gallery's battle."""

import pathlib
import subprocess
import tempfile

import bpy

from output import output

ROOT = pathlib.Path(__file__).resolve().parents[3]
WIDTH, HEIGHT, RATE, FRAMES = 1280, 720, 18, 54


def film(folder):
    """The pictures, in their order. A scene plays alike in every run."""
    pictures = [folder / f"{number:03}.png" for number in range(FRAMES)]
    for number, picture in enumerate(pictures):
        subprocess.run([ROOT / "play", "--look", "gallery/look", "--size", f"{WIDTH}x{HEIGHT}",
                        "--after", str(19 + number / RATE), "--to", picture], check=True)
    return pictures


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
    render.ffmpeg.constant_rate_factor, render.ffmpeg.video_bitrate = "NONE", 1800
    render.filepath = str(output(name))
    bpy.ops.render.render(animation=True)


with tempfile.TemporaryDirectory() as scratch:
    encode(film(pathlib.Path(scratch)), "battle.ogv")
