"""The miniatures on build cards, and of the enemies that waves are made of."""

import math
import pathlib

import bpy
import numpy as np
from mathutils import Matrix, Vector

import images
from output import output

MODELS = pathlib.Path(__file__).resolve().parents[2] / "models"
MODEL_OF_CARD = {"turret": "turret", "bunker": "shelter", "droid": "droid", "tank": "tank", "wall": "wall", "sam": "sam",
                 "extractor": "extractor", "armory": "armory", "mine": "mine", "trap": "booby_trap", "tower": "tower",
                 "drone": "drone", "mech": "mech", "repeater": "repeater", "beacon": "beacon", "collector": "collector",
                 **{alien: alien for alien in ("runner", "leaper", "flyer", "forktail", "bomb", "bomb_cluster", "mantis", "strider", "brute",
                                               "reaver", "corruptor", "scorpion", "drake")}}
# The model that stands on another, and how high.
TOP_OF_MODEL = {"tower": ("cannon", 5)}
# Degrees, for what is known by its side rather than by its front.
TURN_OF_MODEL = {"extractor": 30}
FOUNDATIONS_BELOW = -.05
FLYERS = {"drone", "flyer", "corruptor", "drake"}
# Their wings reach further in the model than in the air.
WINGED = {"flyer", "drake"}
# The lamps are set up for things no higher than this.
LARGEST = 3.5

np.bool = bool  # Blender 3.4's importer still asks for this old name


def add_model(name):
    """Its finest level, standing at ease if it has a clip for that."""
    if name in TOP_OF_MODEL:
        top, height = TOP_OF_MODEL[name]
        bpy.ops.import_scene.gltf(filepath=str(MODELS / f"{top}.glb"))
        bpy.data.objects["Base"].location.z += height
    bpy.ops.import_scene.gltf(filepath=str(MODELS / f"{name}.glb"))
    for thing in list(bpy.data.objects):
        if "_LOD" in thing.name:
            bpy.data.objects.remove(thing)
        elif thing.type == "ARMATURE":
            at_ease = (clip for clip in bpy.data.actions if clip.name.startswith("idle"))
            thing.animation_data.action = next(at_ease, None)
    for thing in bpy.data.objects:
        if thing.type == "MESH" and name not in FLYERS:
            flatten_foundations(thing)
        if not thing.parent and name in TURN_OF_MODEL:
            thing.matrix_world = Matrix.Rotation(math.radians(TURN_OF_MODEL[name]), 4, "Z") @ thing.matrix_world


def flatten_foundations(thing):
    """A card has no ground to hide them."""
    for corner in thing.data.vertices:
        place = thing.matrix_world @ corner.co
        if place.z < FOUNDATIONS_BELOW:
            corner.co = thing.matrix_world.inverted() @ Vector((place.x, place.y, FOUNDATIONS_BELOW))


def shrink_to(height):
    bpy.context.view_layer.update()
    top = max((thing.matrix_world @ Vector(corner)).z for thing in bpy.data.objects if thing.type == "MESH"
              for corner in thing.bound_box)
    for thing in bpy.data.objects:
        if not thing.parent and top > height:
            thing.matrix_world = Matrix.Scale(height / top, 4) @ thing.matrix_world


def add_aimed(data, at, target):
    thing = bpy.data.objects.new(data.name, data)
    thing.location = at
    thing.rotation_euler = (Vector(target) - thing.location).to_track_quat("-Z", "Y").to_euler()
    bpy.context.collection.objects.link(thing)
    return thing


def add_lamps():
    """A warm key from the left and a teal rim from behind: that reads on a dark card."""
    for at, energy, size, colour in (((-4, -5, 6), 680, 2.5, (1, .93, .82)), ((4.5, 3.5, 3.5), 520, 2, (.35, 1, .9))):
        light = bpy.data.lights.new("Lamp", "AREA")
        light.energy, light.size, light.color = energy, size, colour
        add_aimed(light, at, (0, 0, .9))


def corners(thing, is_posed):
    if is_posed:
        posed = thing.evaluated_get(bpy.context.evaluated_depsgraph_get())
        return [posed.matrix_world @ corner.co for corner in posed.data.vertices]
    return [thing.matrix_world @ Vector(corner) for corner in thing.bound_box]


def add_camera(is_posed):
    """It is centred on what it sees, and fitted to it."""
    camera = bpy.context.scene.camera = add_aimed(bpy.data.cameras.new("Camera"), (-5.2, -8, 5.2), (0, 0, 1))
    bpy.context.view_layer.update()
    seen = np.array([camera.matrix_world.inverted() @ corner
                     for thing in bpy.data.objects if thing.type == "MESH" for corner in corners(thing, is_posed)])
    middle = (seen.min(0) + seen.max(0)) / 2
    camera.location = camera.matrix_world @ Vector((middle[0], middle[1], 0))
    camera.data.type, camera.data.ortho_scale = "ORTHO", np.ptp(seen, axis=0)[:2].max() * 1.04


def draw(card, model):
    bpy.ops.wm.read_factory_settings(use_empty=True)
    add_model(model)
    shrink_to(LARGEST)
    add_lamps()
    add_camera(model in WINGED)
    scene = bpy.context.scene
    scene.world = bpy.data.worlds.new("World")
    scene.world.color = (.165, .21, .25)
    scene.render.engine, scene.cycles.samples, scene.cycles.max_bounces = "CYCLES", 64, 3
    scene.cycles.use_denoising, scene.cycles.sample_clamp_indirect = False, 2   # not every Blender can denoise
    scene.render.film_transparent, scene.render.dither_intensity = True, 0
    scene.render.resolution_x = scene.render.resolution_y = 320
    scene.view_settings.view_transform = "Standard"
    scene.render.filepath = output(card + ".png")
    bpy.ops.render.render(write_still=True)
    # Written anew, it loses the time of day that Blender notes in a picture.
    images.write(scene.render.filepath, images.read(scene.render.filepath))


for card, model in MODEL_OF_CARD.items():
    draw(card, model)
