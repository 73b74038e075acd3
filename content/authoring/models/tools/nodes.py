"""Short ways to write the nodes of Blender's materials."""

import bpy


def wire(tree, kind, inputs=None, **settings):
    """Adds a shader node; inputs are values or other nodes' outputs."""
    node = tree.nodes.new(kind)
    for key, value in settings.items():
        setattr(node, key, value)
    for key, value in (inputs or {}).items():
        if isinstance(value, bpy.types.NodeSocket):
            tree.links.new(value, node.inputs[key])
        else:
            node.inputs[key].default_value = value
    return node


def maths(tree, operation, a, b=0.0, clamp=False):
    return wire(tree, "ShaderNodeMath", {0: a, 1: b}, operation=operation, use_clamp=clamp).outputs[0]


def mix(tree, factor, a, b, blend="MIX"):
    return wire(tree, "ShaderNodeMixRGB", {0: factor, 1: a, 2: b}, blend_type=blend).outputs[0]


def tinted(tree, colour, tint):
    """The one kind of multiplication the exporter turns into a baseColorFactor."""
    node = wire(tree, "ShaderNodeMix", {0: 1.0, 6: colour, 7: (*tint, 1)}, data_type="RGBA", blend_type="MULTIPLY")
    return node.outputs[2]


def attribute(t, name, output="Fac"):
    return wire(t, "ShaderNodeAttribute", attribute_name=name).outputs[output]


def openness(t, reach, inside=False):
    """1 where nothing lies within reach; from inside, it finds the outer edges instead."""
    return wire(t, "ShaderNodeAmbientOcclusion", {"Distance": reach}, samples=8, inside=inside).outputs["AO"]


def cloudy(t, place, scale, detail=4.0):
    return wire(t, "ShaderNodeTexNoise", {"Vector": place, "Scale": scale, "Detail": detail}).outputs["Fac"]


def between(t, value, low, high=1.0):
    """Stretches 0..1 to low..high."""
    return maths(t, "ADD", maths(t, "MULTIPLY", value, high - low), low)


def grey(t, value):
    return wire(t, "ShaderNodeCombineXYZ", {0: value, 1: value, 2: value}).outputs[0]
