"""A deposit of crystals that break out of the ground: full, half mined, and its stumps."""

import math
import random

import bmesh
import bpy
from mathutils import Vector

from kit import Model
from paints import BLUE_LIGHT, CRYSTAL, PAINTS
from shapes import bevel_sharp, rings_to_mesh
from stencils import Stencils

BURIED = .3
# What lies around them lies that high, since levels sink the whole a little.
RAISED = .14
# How wide and deep the ring of small ones is. Levels keep their rocks as far away as it reaches.
AROUND = 1.1939, 1.2631


class Facets(Stencils):
    """All faces of its crystals are even, so that their pale edges are sharp from near. They are darker toward the ground."""

    def _faces_on(self, solid):
        return [(0, (), paint, ()) for paint in solid.paints if PAINTS[paint].slot == CRYSTAL]

    def _lay(self, name, limb, pots, pivot):
        mesh = bpy.data.objects[name].data
        for face, paint in zip(mesh.polygons, self.model.solid.paints):
            if paint in pots:
                middle, side = pots[paint]
                for number, loop in enumerate(face.loop_indices):
                    turn = number * math.tau / len(face.loop_indices)
                    mesh.uv_layers.active.data[loop].uv = middle + (side * math.cos(turn) + side.orthogonal() * math.sin(turn)) * .2
        bpy.data.materials["Crystal"].node_tree.nodes["Principled BSDF"].inputs["Emission Strength"].default_value = .28
        for thing in (thing for thing in bpy.data.objects if thing.type == "MESH"):
            shade = thing.data.color_attributes.new("shade", "FLOAT_COLOR", "POINT").data
            for corner, point in zip(thing.data.vertices, shade):
                point.color = (*[min(.25 + .6 * max(corner.co.z, 0), 1)] * 3, 1)


def stump(m, radius, height, at, turn, seed, paints):
    """What is left of a crystal; `paints` are those of its sides and of where it broke."""
    dice = random.Random(seed)
    corners = [Vector((math.cos(i * math.tau / 6), math.sin(i * math.tau / 6), 0)) * radius * dice.uniform(.8, 1.1)
               for i in range(6)]
    slant = Vector((dice.uniform(-.6, .6), dice.uniform(-.6, .6), 0))
    bm = rings_to_mesh([[p * .8 for p in corners], [p + Vector((0, 0, height + p.dot(slant))) for p in corners]])
    bevel_sharp(bm, radius * .06, above=.2)
    m.put(bm, lambda face: paints[face.normal.z > .5], at, turn)


def rubble(m):
    """What broke off as it grew lies around it, half in the ground, and thins out."""
    dice = random.Random(9)
    for i in range(64):
        far, angle = .58 + .5 * dice.random() ** 1.2, i * 2.4 + dice.uniform(-.3, .3)
        size = dice.uniform(.045, .085) + .12 * dice.random() ** 3 * (1.5 - far)
        corners = [(math.cos(turn) * size * dice.uniform(.7, 1.3), math.sin(turn) * size * dice.uniform(.7, 1.3), up) for turn in (.3, 1.9, 3.3, 4.9)
                   for up in (-BURIED * .7, RAISED + size * dice.uniform(.05, .6))]
        bm = bmesh.new()
        bmesh.ops.convex_hull(bm, input=[bm.verts.new(corner) for corner in (*corners, (size * dice.uniform(-.5, .5), 0, RAISED + size * dice.uniform(.7, 1.3)))])
        bmesh.ops.delete(bm, geom=[face for face in bm.faces if face.normal.z < -.7], context="FACES")
        tones = ["crystal", "crystal dark", "crystal", "crystal pale"]
        m.put(bm, lambda face: dice.choice(tones), (math.cos(angle) * far * AROUND[0], math.sin(angle) * far * AROUND[1], 0), (0, 0, dice.uniform(0, 360)))


def deposit(name, is_left, broken):
    """The same crystals stand in the same places at every stage; `is_left` tells by its height whether one is whole."""
    m, dice = Model(name, fine=.02, texture=512, light=BLUE_LIGHT), random.Random(4)
    for i in range(14):
        far = 0 if i == 0 else .28 + i * .042
        angle, lean = i * 2.4, far * 42 + 4
        tall = 2.35 if i == 0 else (2.25 - far * 1.75) * dice.uniform(.8, 1.1)
        at = (math.cos(angle) * far * .85, math.sin(angle) * far * .8, -BURIED)
        turn = (0, lean, math.degrees(angle))
        radius, left = .11 + tall * .10, dice.uniform(.18, .34) + tall * .10
        if is_left(tall):
            m.crystal(radius, tall + BURIED, at, turn, seed=i)
        else:
            stump(m, radius, left + BURIED, at, turn, i, broken)
    # Of small ones only the points show, and they go so deep that none hangs over a slope.
    for i in range(8):
        far, angle, tall = dice.uniform(.9, 1.2), i * .785 + dice.uniform(-.3, .3), dice.uniform(.34, .55)
        if is_left(tall):
            m.crystal(.07 + tall * .16, tall * 2.9, (math.cos(angle) * far * AROUND[0], math.sin(angle) * far * AROUND[1], -tall * 1.9),
                      (0, dice.uniform(0, 9), math.degrees(angle)), 5, i)
    # Low ones crowd at its foot, and lean out over the ground. They are rooted deep, too.
    for i in range(7):
        far, angle = dice.uniform(.62, .8), i * .9 + .4
        tall, turn = dice.uniform(.9, 1.25), (0, dice.uniform(30, 44), math.degrees(angle))
        at = math.cos(angle) * (far - .25), math.sin(angle) * (far - .25), -.4
        if is_left(tall):
            m.crystal(dice.uniform(.13, .19), tall, at, turn, 5, i + 20)
        else:
            stump(m, .15, tall * .72, at, turn, i + 20, broken)
    rubble(m)
    return m


for left in (deposit("mineral", lambda tall: True, None), deposit("mineral_half", lambda tall: tall < 1.3, ("crystal dark", "crystal")),
             deposit("mineral_stumps", lambda tall: False, ("crystal dark", "crystal"))):
    Facets(left).export(has_levels=True)
