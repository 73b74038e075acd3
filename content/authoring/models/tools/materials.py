"""The materials that hard models carry into the game.

  Body     one baked set: colour, normal, occlusion + roughness + metal
  Accent   the same textures, multiplied by the colour of a side
  Glow     light from inside, no textures; rooms also have "Cool glow"
  Crystal  the same textures, which also glow
"""

import bpy

from nodes import tinted, wire
from paints import COOL_LIGHT, TEAL


def occlusion_group():
    """The exporter finds the occlusion texture through a group of this name."""
    name = "glTF Material Output"
    group = bpy.data.node_groups.get(name) or bpy.data.node_groups.new(name, "ShaderNodeTree")
    if not group.inputs:
        group.inputs.new("NodeSocketFloat", "Occlusion")
        group.nodes.new("NodeGroupInput")
    return group


def new_material(name):
    material = bpy.data.materials.new(name)
    material.use_nodes = True
    material.use_backface_culling = True    # otherwise the export says "double sided", which costs time
    return material


def textured_material(name, textures, tint=None, glow=0.0):
    material = new_material(name)
    t = material.node_tree
    shader = t.nodes["Principled BSDF"]
    colour, surface, normal = (wire(t, "ShaderNodeTexImage", image=i).outputs[0] for i in textures)
    channels = wire(t, "ShaderNodeSeparateColor", {0: surface}).outputs
    group = t.nodes.new("ShaderNodeGroup")
    group.node_tree = occlusion_group()
    t.links.new(channels[0], group.inputs[0])
    t.links.new(channels[1], shader.inputs["Roughness"])
    t.links.new(channels[2], shader.inputs["Metallic"])
    t.links.new(wire(t, "ShaderNodeNormalMap", {"Color": normal}).outputs[0], shader.inputs["Normal"])
    t.links.new(tinted(t, colour, tint) if tint else colour, shader.inputs["Base Color"])
    if glow:
        t.links.new(colour, shader.inputs["Emission"])
        shader.inputs["Emission Strength"].default_value = glow
    return material


def glow_material(name, light):
    material = new_material(name)
    shader = material.node_tree.nodes["Principled BSDF"]
    shader.inputs["Base Color"].default_value = (0, 0, 0, 1)
    shader.inputs["Emission"].default_value = (*light, 1)
    return material


def materials_of(model, textures):
    """By the slots of the paints."""
    return [textured_material("Body", textures), textured_material("Accent", textures, TEAL),
            glow_material("Glow", model.light), textured_material("Crystal", textures, glow=0.6),
            glow_material("Cool glow", COOL_LIGHT)]


def packed_image(path, is_colour):
    """The exporter takes packed JPEG data as it is: small files, no second loss."""
    image = bpy.data.images.load(str(path))
    image.colorspace_settings.name = "sRGB" if is_colour else "Non-Color"
    image.pack()
    return image
