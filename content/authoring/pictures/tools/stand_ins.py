"""Rough shapes of what has a build card but no model yet. Delete each when its model is there.

Their front looks along -y.
"""

import math

import bpy

SHELL, GRAPHITE, STEEL, PAINT, TEAL, GLASS = "shell", "graphite", "steel", "paint", "teal", "glass"

#            base colour            rough  metal  glow
LOOKS = {
    SHELL:    ((0.66, 0.65, 0.61),  0.42,  0.0,   0.0),
    GRAPHITE: ((0.050, 0.055, 0.063), 0.50, 0.1,  0.0),
    STEEL:    ((0.27, 0.28, 0.29),  0.45,  0.3,   0.0),
    PAINT:    ((0.0, 0.36, 0.33),   0.40,  0.0,   0.0),
    TEAL:     ((0.05, 0.90, 0.75),  0.40,  0.0,   1.3),
    GLASS:    ((0.010, 0.016, 0.020), 0.08, 0.0,  0.0),
}


def material(name):
    made = bpy.data.materials.get(name)
    if made:
        return made
    colour, rough, metal, glow = LOOKS[name]
    made = bpy.data.materials.new(name)
    made.use_nodes = True
    inputs = made.node_tree.nodes["Principled BSDF"].inputs
    inputs["Base Color"].default_value = (*colour, 1)
    inputs["Roughness"].default_value = rough
    inputs["Metallic"].default_value = metal
    inputs["Emission"].default_value = (*colour, 1)
    inputs["Emission Strength"].default_value = glow
    return made


def solid(rings, look, at, turn, bevel):
    """Closes a stack of equal rings of points into one bevelled solid."""
    points = [p for ring in rings for p in ring]
    n = len(rings[0])
    faces = [tuple(reversed(range(n))), tuple(range(len(points) - n, len(points)))]
    for level in range(len(rings) - 1):
        for i in range(n):
            a, b = level * n + i, level * n + (i + 1) % n
            faces.append((a, b, b + n, a + n))
    mesh = bpy.data.meshes.new(look)
    mesh.from_pydata(points, [], faces)
    mesh.materials.append(material(look))
    mesh.use_auto_smooth = True
    mesh.auto_smooth_angle = math.radians(35)
    for face in mesh.polygons:
        face.use_smooth = True
    body = bpy.data.objects.new(look, mesh)
    body.location = at
    body.rotation_euler = [math.radians(a) for a in turn]
    bpy.context.collection.objects.link(body)
    if bevel:
        edge = body.modifiers.new("edge", "BEVEL")
        edge.width, edge.segments, edge.limit_method = bevel, 3, "ANGLE"
    return body


def block(size, at, look=SHELL, top=(1, 1), turn=(0, 0, 0), bevel=0.04):
    """A box standing on `at`; `top` narrows its roof."""
    x, y, z = size[0] / 2, size[1] / 2, size[2]
    corners = ((-1, -1), (1, -1), (1, 1), (-1, 1))
    return solid([[(cx * x, cy * y, 0) for cx, cy in corners],
                  [(cx * x * top[0], cy * y * top[1], z) for cx, cy in corners]],
                 look, at, turn, bevel)


def drum(radius, height, at, look=SHELL, top=1.0, sides=32, turn=(0, 0, 0), bevel=0.03):
    """A cylinder or cone standing on `at`; few sides make a faceted base."""
    def ring(r, z):
        return [(r * math.cos((i + .5) * math.tau / sides),
                 r * math.sin((i + .5) * math.tau / sides), z) for i in range(sides)]
    return solid([ring(radius, 0), ring(radius * top, height)], look, at, turn, bevel)


def mirrored(make, x):
    """Calls make(side, x) for the right and the left half of a machine."""
    for side in (1, -1):
        make(side, side * x)


def mine():
    drum(1.0, .16, (0, 0, .12), GRAPHITE, .94, 12)
    drum(.86, .10, (0, 0, .27), STEEL, .95, 12)
    drum(.80, .26, (0, 0, .36), SHELL, .62, 12, bevel=.05)
    drum(.36, .08, (0, 0, .60), GRAPHITE, .9, 12)
    drum(.24, .13, (0, 0, .64), TEAL, .75)
    for i in range(6):
        a = math.radians(60 * i - 90)
        way = (math.cos(a), math.sin(a))
        if i % 2 == 0:
            block((.40, .66, .24), (1.02 * way[0], 1.02 * way[1], 0), SHELL, (.55, .7), turn=(0, 0, 60 * i))
            block((.16, .16, .1), (1.1 * way[0], 1.1 * way[1], .22), GRAPHITE, turn=(0, 0, 60 * i))
        else:
            block((.30, .05, .10), (.70 * way[0], .70 * way[1], .43), PAINT, turn=(-35, 0, 60 * i), bevel=.01)


def trap():
    mirrored(lambda s, x: (block((.62, .9, .18), (x, 0, 0), GRAPHITE, (.84, .84)),
                           block((.44, .62, .16), (x, 0, .16), STEEL, (.8, .8)),
                           block((.34, .46, 1.25), (x, 0, .28), SHELL, (.72, .72), bevel=.05),
                           block((.2, .05, .34), (x, -.205, .62), PAINT, turn=(-3, 0, 0), bevel=.01),
                           block((.26, .34, .16), (x, 0, 1.52), GRAPHITE),
                           drum(.03, .4, (x + s * .05, .08, 1.66), STEEL)), 1.05)
    for z in (.52, .86, 1.2):
        drum(.026, 1.8, (-.9, 0, z), TEAL, turn=(0, 90, 0), bevel=0)
        mirrored(lambda s, x: drum(.075, .1, (x - .05, 0, z), GRAPHITE, turn=(0, 90, 0)), .86)


def tower():
    for x in (-1, 1):
        for y in (-1, 1):
            block((.34, .34, .16), (x * 1.12, y * 1.12, 0), SHELL, (.7, .7))
            block((.22, .22, 1.85), (x * 1.08, y * 1.08, .08), GRAPHITE, turn=(11 * y, -11 * x, 0))
    for z, half in ((.62, .96), (1.2, .85)):
        for y in (-1, 1):
            block((half * 2, .07, .07), (0, y * half, z), STEEL, bevel=.01)
            block((.07, half * 2, .07), (y * half, 0, z), STEEL, bevel=.01)
    block((1.75, 1.75, .16), (0, 0, 1.78), GRAPHITE)
    block((1.5, 1.5, .74), (0, 0, 1.93), SHELL, (1.12, 1.12), bevel=.06)
    block((1.24, .1, .24), (0, -.80, 2.27), GLASS, turn=(6, 0, 0), bevel=.02)
    block((.1, 1.24, .24), (-.80, 0, 2.27), GLASS, turn=(0, 6, 0), bevel=.02)
    block((.42, .05, .2), (-.42, -.78, 2.0), PAINT, turn=(6, 0, 0), bevel=.01)
    block((.5, .05, .05), (.3, -.79, 2.06), TEAL, turn=(6, 0, 0), bevel=0)
    block((1.95, 1.95, .12), (0, 0, 2.66), GRAPHITE)
    block((1.8, 1.8, .16), (0, 0, 2.77), SHELL, (.66, .66))
    drum(.2, .16, (.3, .2, 2.92), GRAPHITE)
    drum(.025, .8, (-.4, .4, 2.8), STEEL)
    drum(.07, .8, (0, -.75, 2.44), STEEL, turn=(90, 0, 0))
    drum(.1, .2, (0, -1.45, 2.44), GRAPHITE, turn=(90, 0, 0))


def drone():
    block((.80, 1.2, .34), (0, 0, .92), SHELL, (.7, .75), bevel=.08)
    block((.62, .9, .16), (0, .02, .80), GRAPHITE, (1.1, 1.1))
    block((.3, .5, .06), (0, .1, 1.25), GRAPHITE)
    block((.14, .34, .04), (0, .1, 1.30), PAINT, bevel=.01)
    drum(.20, .12, (0, -.50, 1.06), GRAPHITE, turn=(90, 0, 0))
    drum(.12, .15, (0, -.52, 1.06), TEAL, turn=(90, 0, 0))
    drum(.05, .6, (0, -.25, .74), STEEL, turn=(90, 0, 0))
    for x in (-1, 1):
        for y in (-1, 1):
            block((.15, 1.0, .1), (x * .55, y * .48, 1.0), STEEL, turn=(0, 0, -x * y * 50))
            drum(.50, .16, (x * .98, y * .82, .96), SHELL, .94, bevel=.03)
            drum(.42, .03, (x * .98, y * .82, 1.11), GRAPHITE, bevel=0)
            for blade in (0, 90):
                block((.78, .07, .02), (x * .98, y * .82, 1.14), STEEL, turn=(0, 0, blade + 30 * x), bevel=0)
            drum(.09, .08, (x * .98, y * .82, 1.13), TEAL)


def mech():
    mirrored(lambda s, x: (block((.56, 1.05, .16), (x, -.1, 0), GRAPHITE, (.85, .85)),
                           block((.4, .6, .2), (x, -.02, .14), SHELL, (.7, .6)),
                           block((.32, .40, .85), (x, .14, .26), SHELL, (.85, .85), turn=(14, 0, 0)),
                           block((.2, .06, .4), (x, -.09, .5), PAINT, turn=(12, 0, 0), bevel=.01),
                           drum(.2, .44, (x - .22, .0, 1.1), GRAPHITE, turn=(0, 90, 0)),
                           block((.36, .44, .8), (x, -.02, 1.0), STEEL, turn=(-16, 0, 0)),
                           block((.56, .80, .62), (x * 2.0, 0, 2.05), SHELL, (.8, .8), bevel=.07),
                           block((.05, .4, .28), (x * 2.0 + s * .265, 0, 2.2), PAINT, turn=(0, -5 * s, 0), bevel=.01),
                           drum(.16, .3, (x * 1.55 - .15, 0, 2.3), GRAPHITE, turn=(0, 90, 0)),
                           block((.36, 1.0, .40), (x * 2.0, -.35, 1.62), GRAPHITE),
                           *[drum(.055, .62, (x * 2.0 + a, -.8, 1.78 + b), STEEL, turn=(90, 0, 0))
                             for a, b in ((-.08, 0), (.08, 0), (0, .13))]), .5)
    block((.9, .6, .34), (0, 0, 1.6), GRAPHITE)
    block((1.3, 1.2, .86), (0, -.02, 1.88), SHELL, (.72, .68), bevel=.09)
    block((.78, .12, .36), (0, -.56, 2.16), GLASS, (.8, 1), turn=(-13, 0, 0), bevel=.03)
    block((.36, .05, .06), (0, -.63, 2.0), TEAL, turn=(-13, 0, 0), bevel=0)
    block((.6, .5, .14), (0, .1, 2.72), GRAPHITE, (.8, .8))
    drum(.025, .7, (.3, .3, 2.7), STEEL)


STAND_INS = (mine, trap, tower, drone, mech)
