"""Four rooms side by side, as seen through a window from 2 m before it: what shines in the panes of cabins and offices."""

import pathlib
import tempfile

import bmesh
import bpy
import numpy as np

import images
from output import output

SIDE, FAR = 256, 2.0
WALL, WOOD, STEEL, DARK, PAPER = (.62, .5, .36), (.34, .17, .07), (.3, .31, .32), (.03, .035, .04), (.8, .76, .66)
TEAL, RUST, OCHRE = (.03, .26, .25), (.42, .09, .04), (.7, .4, .05)


def paint(colour, light=0.0):
    material = bpy.data.materials.new("Paint")
    material.use_nodes = True
    shader = material.node_tree.nodes["Principled BSDF"].inputs
    shader["Base Color"].default_value = shader["Emission"].default_value = (*colour, 1)
    shader["Emission Strength"].default_value, shader["Roughness"].default_value = light, .7
    return material


def put(size, at, colour, light=0.0, is_round=False):
    """Metres: to the right, into the room, and up from the middle of the pane."""
    mesh, bm = bpy.data.meshes.new("Thing"), bmesh.new()
    if is_round:
        bmesh.ops.create_uvsphere(bm, u_segments=24, v_segments=12, radius=.5)
    else:
        bmesh.ops.create_cube(bm, size=1)
    bmesh.ops.scale(bm, verts=bm.verts, vec=size)
    bmesh.ops.translate(bm, verts=bm.verts, vec=at)
    bm.to_mesh(mesh)
    bm.free()
    mesh.materials.append(paint(colour, light))
    bpy.context.collection.objects.link(bpy.data.objects.new("Thing", mesh))


def lamp(x, y, z):
    put((.02, .02, 1.4 - z), (x, y, (1.4 + z) / 2), DARK)
    put((.34, .34, .1), (x, y, z + .04), TEAL)
    put((.26, .26, .04), (x, y, z - .03), (1, .76, .46), 24)


def shelf(z, seed, left=-1.1, right=1.1):
    """Files, boxes and tins on a board."""
    put((right - left, .3, .04), ((left + right) / 2, 2.8, z), WOOD)
    dice, x = np.random.default_rng(seed), left + .06
    while x < right - .2:
        wide, high = dice.choice((.05, .06, .07, .2)), dice.uniform(.2, .32)
        put((wide, .2, high), (x + wide / 2, 2.78, z + .02 + high / 2), (PAPER, RUST, TEAL, OCHRE, STEEL)[dice.integers(5)])
        x += wide + dice.choice((.008, .01, .16))


def desk():
    shelf(.34, 3)
    shelf(-.12, 5, -1.1, .1)
    lamp(.3, 1.5, .42)
    put((2.4, .8, .05), (0, 1.5, -.52), WOOD)
    put((.62, .05, .38), (.34, 1.5, -.24), DARK)
    put((.5, .12, .44), (-.34, .9, -.5), RUST)


def plans():
    put((1.5, .04, .95), (-.1, 2.94, .1), WOOD)
    for x, z, wide, high, colour in ((-.5, .22, .5, .55, PAPER), (.1, .28, .5, .36, (.2, .42, .5)), (.12, -.14, .34, .3, PAPER), (.46, .1, .16, .2, OCHRE)):
        put((wide, .02, high), (x, 2.9, z), colour)
    for x, z, wide in ((-.52, .36, .36), (-.46, .25, .28), (-.56, .13, .3), (.1, .3, .4), (.1, .2, .3)):
        put((wide, .01, .02), (x, 2.88, z), DARK)
    lamp(-.3, 1.7, .5)
    put((.5, .5, 2), (1, 2.6, -.1), STEEL)


def suits():
    """Two of them hang below their helmets."""
    put((2.2, .05, .08), (0, 2.9, .5), WOOD)
    for x, colour in ((-.52, OCHRE), (.3, PAPER)):
        put((.3, .3, .32), (x, 2.72, .5), PAPER, is_round=True)
        put((.22, .1, .14), (x, 2.58, .5), DARK, is_round=True)
        put((.56, .3, .44), (x, 2.78, .12), colour, is_round=True)
        put((.42, .2, .6), (x, 2.78, -.08), colour)
        put((.24, .06, .16), (x, 2.66, .08), STEEL)
        put((.43, .22, .05), (x, 2.78, -.3), DARK)
        for side in (-1, 1):
            put((.17, .2, .74), (x + side * .28, 2.8, -.12), colour, is_round=True)
            put((.12, .14, .14), (x + side * .29, 2.8, -.48), DARK, is_round=True)
            put((.2, .2, .8), (x + side * .11, 2.78, -.7), colour)
    lamp(-.1, 1.5, .46)


def blind():
    shelf(-.05, 8, -.2, 1.1)
    lamp(-.2, 1.6, .36)
    put((.05, .05, .34), (.18, .3, -.3), WOOD)
    for x, z in ((.1, -.1), (.22, -.04), (.16, -.16), (.28, -.14)):
        put((.15, .1, .08), (x, .3, z), (.08, .2, .05), is_round=True)
    put((.2, .2, .18), (.18, .3, -.42), RUST)
    for step in range(9):
        put((1.2, .03, .026), (0, .06, .5 - step * .05), PAPER)


def render(furnish, file):
    bpy.ops.wm.read_factory_settings(use_empty=True)
    for size, at in (((4, .1, 3), (0, 3, 0)), ((4, 4, .1), (0, 1.4, 1.45)), ((4, 4, .1), (0, 1.4, -1.3)),
                     ((.1, 4, 3), (-1.6, 1.4, 0)), ((.1, 4, 3), (1.6, 1.4, 0))):
        put(size, at, WALL)
    put((4, .02, .5), (0, 2.94, -1), TEAL)
    furnish()
    scene, eye = bpy.context.scene, bpy.data.cameras.new("Eye")
    eye.sensor_width, eye.lens, eye.clip_start = 1, FAR, .01
    scene.camera = bpy.data.objects.new("Eye", eye)
    scene.camera.location, scene.camera.rotation_euler = (0, -FAR, 0), (np.pi / 2, 0, 0)
    bpy.context.collection.objects.link(scene.camera)
    scene.render.engine, scene.cycles.samples, scene.cycles.use_denoising = "CYCLES", 144, False
    scene.cycles.sample_clamp_indirect = 2
    scene.render.resolution_x = scene.render.resolution_y = SIDE
    scene.view_settings.view_transform, scene.view_settings.exposure, scene.render.dither_intensity = "Standard", 1.5, 0
    # By day some light also comes in from the outside.
    scene.world = bpy.data.worlds.new("Day")
    scene.world.color = (.16, .18, .2)
    scene.render.filepath = file
    bpy.ops.render.render(write_still=True)
    return images.read(file)[:, :, :3]


with tempfile.TemporaryDirectory() as folder:
    rooms = [render(furnish, str(pathlib.Path(folder, f"{furnish.__name__}.png"))) for furnish in (desk, plans, suits, blind)]
images.write(output("rooms.jpg"), np.hstack(rooms), 88)
