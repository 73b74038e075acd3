"""Writes what stands in Blender's scene as a model file."""

import pathlib

import bpy

from output import output
from packing import Packer


def clear_scene():
    bpy.ops.wm.read_factory_settings(use_empty=True)
    bpy.context.scene.world = bpy.data.worlds.new("World")


def write_glb(name):
    """What looks towards -y in Blender faces forward in the game. Every recorded clip is included."""
    for thing in bpy.data.objects:
        for track in thing.animation_data.nla_tracks if thing.animation_data else ():
            track.mute = False
    file = pathlib.Path(output(name + ".glb"))
    bpy.ops.export_scene.gltf(filepath=str(file), export_format="GLB", export_apply=True,
                              export_nla_strips=True, export_force_sampling=True)
    file.write_bytes(Packer(file.read_bytes()).packed())
