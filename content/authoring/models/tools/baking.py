"""Bakes paints, markings, wear and dirt into the textures of a hard model."""

import hashlib
import math
import pathlib

import bpy

import images
from editing import edited
from materials import packed_image
from nodes import attribute, between, cloudy, grey, maths, mix, openness, wire
from paints import PAINTS
from shapes import Layer

KEPT = pathlib.Path(__file__).resolve().parents[4] / "build" / "baked"


def unwrap(mesh, margin):
    with edited(mesh) as thing:
        bpy.ops.uv.smart_project(angle_limit=math.radians(60), island_margin=margin, correct_aspect=False)
    bpy.data.objects.remove(thing)


def strata(t, paint, place, fine):
    """Level bands of colour, for stone only (other paints carry a zero in "stone")."""
    stone = attribute(t, "stone")
    level = wire(t, "ShaderNodeMapping",
                 {"Vector": place, "Scale": (.03 / fine * .12, .03 / fine * .12, .03 / fine)}).outputs[0]
    bands = wire(t, "ShaderNodeTexNoise",
                 {"Vector": level, "Scale": 1.0, "Detail": 4.0, "Roughness": .65}).outputs["Fac"]
    sharp = maths(t, "MULTIPLY", maths(t, "SUBTRACT", bands, 0.44), 7.0, clamp=True)
    dark = mix(t, 1.0, paint, (0.56, 0.44, 0.42, 1), "MULTIPLY")
    return mix(t, stone, paint, mix(t, sharp, dark, paint))


def worn_edges(t, paint, wear, chips, fine):
    """Brighter, slightly ragged edges: the eye reads them as thickness."""
    edge = maths(t, "MULTIPLY", maths(t, "SUBTRACT", 1.0, openness(t, fine * 1.3, inside=True)), 2.0, clamp=True)
    ragged = maths(t, "MULTIPLY", maths(t, "SUBTRACT", maths(t, "ADD", edge, chips), 0.95), 4.0, clamp=True)
    bright = mix(t, 1.0, mix(t, 1.0, paint, (1.35, 1.35, 1.35, 1), "MULTIPLY"), (.06, .06, .06, 1), "ADD")
    return mix(t, maths(t, "MULTIPLY", ragged, wear, clamp=True), paint, bright)


def dirt(t, place, blotch, fine):
    """Blotches, streaks that run down, and a darker foot that ties a model to the ground."""
    stretched = wire(t, "ShaderNodeMapping", {"Vector": place, "Scale": (1, 1, 0.07)}).outputs[0]
    streaks = cloudy(t, stretched, 0.22 / fine, 3.0)
    spots = maths(t, "ADD", maths(t, "MULTIPLY", blotch, 0.30), between(t, streaks, 0.70, 1.04))
    box = wire(t, "ShaderNodeSeparateXYZ", {0: wire(t, "ShaderNodeTexCoord").outputs["Generated"]})
    return maths(t, "MULTIPLY", spots, between(t, maths(t, "MULTIPLY", box.outputs[2], 1.6, clamp=True), 0.72))


def source_material(fine):
    """What the bake sees. Returns the material, its emission node, and the three outputs that are
    plugged into it in turn: colour, surface (occlusion, roughness, metal) and height."""
    material = bpy.data.materials.new("Source")
    material.use_nodes = True
    t = material.node_tree
    t.nodes.clear()
    place = wire(t, "ShaderNodeTexCoord").outputs["Object"]
    rough, metal, wear = wire(t, "ShaderNodeSeparateXYZ", {0: attribute(t, "surface", "Vector")}).outputs
    blotch, chips = cloudy(t, place, 0.05 / fine, 5.0), cloudy(t, place, 0.5 / fine)
    wide = openness(t, fine * 22)

    paint = worn_edges(t, strata(t, attribute(t, "paint", "Color"), place, fine), wear, chips, fine)
    shade = maths(t, "MULTIPLY", between(t, wide, 0.50), between(t, openness(t, fine * 4), 0.55))
    colour = mix(t, 1.0, paint, grey(t, maths(t, "MULTIPLY", dirt(t, place, blotch, fine), shade)), "MULTIPLY")
    patchy = maths(t, "ADD", rough, maths(t, "MULTIPLY", maths(t, "SUBTRACT", blotch, 0.5), 0.35), clamp=True)
    surface = wire(t, "ShaderNodeCombineXYZ", {0: wide, 1: patchy, 2: metal}).outputs[0]
    height = grey(t, maths(t, "ADD", attribute(t, "height"), maths(t, "MULTIPLY", chips, 0.05)))

    emission = wire(t, "ShaderNodeEmission")
    wire(t, "ShaderNodeOutputMaterial", {0: emission.outputs[0]})
    return material, emission, (colour, surface, height)


def paint_faces(mesh, layer_paints, heights):
    """Writes each face's paint where the source material reads it."""
    paints = [PAINTS[p] for p in layer_paints]
    mesh.attributes.new("paint", "FLOAT_VECTOR",
                        "FACE").data.foreach_set("vector", [c for p in paints for c in p.colour])
    mesh.attributes.new("surface", "FLOAT_VECTOR", "FACE").data.foreach_set(
        "vector", [c for p in paints for c in (p.rough, p.metal, p.wear)])
    mesh.attributes.new("stone", "FLOAT",
                        "FACE").data.foreach_set("value", [float(p.startswith("rock")) for p in layer_paints])
    mesh.attributes.new("height", "FLOAT", "FACE").data.foreach_set("value", heights)


def bake(model, mesh, ink, folder):
    """Bakes shapes and markings onto the unwrapped shapes alone."""
    scene, fine = bpy.context.scene, model.fine
    scene.render.engine, scene.cycles.use_denoising = "CYCLES", False
    whole = Layer()
    for layer in (model.solid, ink):
        whole.add(layer.points, layer.faces, layer.paints, 0)
    source, target = bpy.data.objects.new("source", whole.mesh("source")), bpy.data.objects.new("target", mesh.copy())
    # lines are engraved, other markings are a film of paint with a barely visible edge
    paint_faces(source.data, whole.paints,
                [1.0] * len(model.solid.faces) + [0.0 if p == "hole" else 0.9 for p in ink.paints])
    material, emission, (colour, surface, height) = source_material(fine)
    source.data.materials.append(material)
    canvas = bpy.data.materials.new("Canvas")
    canvas.use_nodes = True
    target.data.materials.append(canvas)
    node = canvas.node_tree.nodes.active = canvas.node_tree.nodes.new("ShaderNodeTexImage")
    for thing in (source, target):
        bpy.context.collection.objects.link(thing)
        thing.select_set(True)
    bpy.context.view_layer.objects.active = target

    def baked(result, size, samples):
        node.image = bpy.data.images.new("baked", size, size, float_buffer=True, is_data=True)
        scene.cycles.samples = samples
        material.node_tree.links.new(result, emission.inputs[0])
        bpy.ops.object.bake(type="EMIT", use_selected_to_active=True, cage_extrusion=fine * 0.35,
                            max_ray_distance=fine * 0.9, margin=6, use_clear=True)
        return images.pixels_of(node.image)[:, :, :3]

    images.write(str(folder / "colour.jpg"), images.to_screen(baked(colour, model.texture, 5)), 82)
    images.write(str(folder / "surface.jpg"), baked(surface, model.texture // 2, 5), 78)
    images.write(str(folder / "normal.jpg"), images.normals_of(baked(height, model.texture, 1)[:, :, 0], 1.6), 80)
    # With their meshes, whose names would otherwise shift those in the file.
    for thing in (source, target):
        bpy.data.meshes.remove(thing.data)


def baked_mesh(model):
    """The unwrapped mesh of a model and its textures: colour, surface, normal. Baking is slow, so what was
    baked is kept, and taken again as long as nothing has changed that it shows."""
    mesh, ink = model.solid.mesh(model.name), model.ink_on(model.solid)
    unwrap(mesh, 0.0035)
    seen = [model.fine, model.texture, pathlib.Path(__file__).read_text()]
    for layer in (model.solid, ink):
        seen += [layer.points, layer.faces, [(paint, PAINTS[paint]) for paint in layer.paints]]
    folder = KEPT / f"{model.name}-{hashlib.sha256(repr(seen).encode()).hexdigest()[:12]}"
    if not (folder / "normal.jpg").exists():
        folder.mkdir(parents=True, exist_ok=True)
        bake(model, mesh, ink, folder)
    return mesh, [packed_image(folder / f"{name}.jpg", name == "colour") for name in ("colour", "surface", "normal")]
