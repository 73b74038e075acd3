"""A tank on four tracks ("Turret" turns, "Gun" rises on it), its struts, its sister with a driver, and what a fire leaves of it."""

import math
import random

import numpy as np
from mathutils import Matrix, Vector
from mathutils.noise import noise

from glb import write_glb
from hard_export import export, skinned
from machinery import SIDES, Machine, glazed, gun_pod, missile_pod
from paints import BODY, PAINTS, Paint
from pod import pod
from puppet import Puppet, keyed
from stencils import Stencils

AXLES = (1.72, -1.72)
EMBERS = (1, .2, .03)
PAINTS |= {
    "soot":   Paint((.022, .02, .019), .95, 0, .3, BODY),
    "burnt":  Paint((.055, .044, .038), .85, 0, .7, BODY),
    "rust":   Paint((.115, .048, .023), .9, 0, .5, BODY),
    "ash":    Paint((.17, .155, .145), .95, 0, .3, BODY),
    "blistered": Paint((.24, .22, .19), .8, 0, .6, BODY),    # what is left of the paint
}


def track(m, outline, width, at, pitch=.25, running=()):
    """A belt of plates around an outline. The plates of its `running` sides, by number, are limbs, "Belt1" and so
    on: the game slides them along by one plate, again and again."""
    x, y, z = at
    home = list(m.nodes)[m.current]
    m.plate(outline, width * .92, at, "rubber", bevel=.03)
    points = [Vector(p) for p in outline]
    for number, (a, b) in enumerate(zip(points, points[1:] + points[:1]), 1):
        m.part(f"Belt{number}" if number in running else home)
        count = max(1, round((b - a).length / pitch))
        for i in range(count):
            p = a.lerp(b, (i + .5) / count)
            m.box((width, pitch * .62, .05), (x, y + p.x, z + p.y), "graphite", 0,
                  (math.degrees(math.atan2(b.y - a.y, b.x - a.x)), 0, 0))
    m.part(home)


def bogie(m, y, running=()):
    track(m, [(-1.30, .46), (-.95, .06), (.95, .06), (1.30, .46), (1.02, .92), (-1.02, .92)], .60, (1.36, y, 0),
          running=running)
    m.plate([(-1.46, .56), (-1.14, 1.12), (1.14, 1.12), (1.46, .56), (1.34, .52), (1.04, .98), (-1.04, .98),
             (-1.34, .52)], .74, (1.37, y, 0), slope=.08, rim=.03)
    for dy in (-.62, 0, .62):
        m.tube(.25, .10, (1.66, y + dy, .34), "graphite", "x", 12)
        m.tube(.11, .13, (1.66, y + dy, .34), "steel", "x", 8)
    m.plate([(-.80, .56), (-.62, .90), (.62, .90), (.80, .56), (.62, .48), (-.62, .48)], .10, (1.70, y, 0),
            slope=.04, rim=.03)
    m.box((.34, .5, .34), (.98, y, .66), "graphite")
    m.box((.56, 1.7, .05), (1.39, y, 1.13), "accent", .015)


def tank():
    m = Machine("tank", fine=.028)
    hull = [(-2.85, .80), (-3.05, 1.16), (-2.60, 1.52), (1.55, 1.52), (2.80, 1.14), (3.12, .86), (2.60, .52),
            (-2.45, .52)]
    m.plate(hull, 2.14, slope=.30, rim=.13)
    m.plate([(-2.3, .38), (-2.5, .70), (2.7, .70), (2.3, .38)], 1.5, paint="graphite")
    m.mirrored()
    for y in AXLES:
        m.part("Track." + ("F" if y > 0 else "B"), (0, y, .5))
        bogie(m, y, running=(1, 2, 3, 4, 6))    # the fifth is under the armour
    m.part("Base")
    m.box((.05, 1.0, .24), (1.06, 0, .98), "accent", .01)
    m.lamp((.26, .06, .07), (.72, 2.86, 1.06), (-50, 0, 0))
    m.box((.30, .50, .16), (.80, -2.55, 1.50), "graphite")
    m.mirrored(False)
    m.vent((1.2, .10, .62), (0, -2.10, 1.535), (90, 0, 0), 7)
    m.box((.62, .10, .26), (0, 2.96, .78), "graphite", turn=(38, 0, 0))
    m.plate([(1.42, 1.44), (1.42, 1.66), (1.86, 1.60), (2.16, 1.38)], .84, paint="grey", slope=.10, rim=.04)
    m.box((.56, .06, .07), (0, 2.02, 1.535), "glass", .008, (-42, 0, 0))

    m.part("Turret", (0, -.35, 1.52))
    m.tube(.86, .14, (0, -.35, 1.57), "graphite", "z", 20)

    def wedge(p):      # seen from above the front narrows too
        return Vector((p.x * (1 - .30 * max(0, p.y + .1) / 1.4), p.y, p.z))
    m.plate([(-1.75, 1.66), (-1.95, 1.92), (-1.60, 2.26), (-.15, 2.34), (.95, 2.08), (1.20, 1.84), (1.00, 1.64)], 1.92,
            slope=.46, rim=.20, shape=wedge)
    m.mirrored()
    m.plate([(-1.05, 1.78), (-1.00, 2.02), (.10, 2.06), (.50, 1.94), (.52, 1.78)], .09, (.955, 0, 0), "accent",
            slope=.03, rim=.02,
            shape=lambda p: Vector((p.x - max(0, p.y + .1) * .20, p.y, p.z)))
    for i in range(3):
        m.tube(.055, .24, (.84, -1.12 - i * .15, 2.16), "graphite", "y", 8, turn=(28, 0, -18))
    m.mirrored(False)
    m.box((.7, .95, .05), (0, .42, 2.215), "accent", .015, (-13.3, 0, 0))
    m.tube(.30, .10, (-.38, -.72, 2.32), "graphite", "z", 14)
    m.tube(.23, .13, (-.38, -.72, 2.33), "shell", "z", 14)
    m.box((.34, .40, .20), (.42, -.46, 2.36), "graphite", top=(.8, .8))
    m.lamp((.20, .03, .06), (.42, -.262, 2.36))
    m.strut((.62, -1.5, 2.1), (.70, -1.75, 3.5), .012, "graphite", 5)
    m.plate([(-2.35, 1.72), (-2.40, 2.08), (-1.70, 2.14), (-1.70, 1.70)], 1.50, paint="grey", slope=.10, rim=.05)

    m.part("Gun", (0, .85, 1.88), "Turret")
    m.box((.62, .56, .44), (0, 1.06, 1.88), "graphite", top=(.8, .85))
    for z, paint in ((1.99, "shell"), (1.77, "shell")):
        m.plate([(1.20, -.055), (1.20, .055), (3.62, .040), (3.86, .0), (3.62, -.055)], .25, (0, 0, z), paint,
                slope=.04, rim=.02)
    m.box((.10, 2.35, .09), (0, 2.42, 1.88), "glow", 0)
    for i in range(7):
        m.box((.19, .13, .17), (0, 1.50 + i * .36, 1.88), "graphite", .012)
    m.box((.30, .20, .40), (0, 3.52, 1.88), "graphite")
    m.spot("Muzzle", (0, 3.88, 1.88), "Gun")
    for side in ("left", "right"):
        m.number(side, (-1.32, 1.90), .22, "21")
        m.line(side, [(-2.6, 1.25), (-.9, 1.25), (-.7, 1.05), (-.7, .8)])
        for y in AXLES:
            m.bolts(side, [(y - .52, .84), (y + .52, .84), (y - .62, .57), (y + .62, .57)], .028)
            m.hazard(side, (y, .69), (.52, .10), stripes=6)
    # the deck: one darker field, few lines
    m.patch("top", (0, 2.45), (1.3, .30), "shell dim")
    m.line("top", [(-1.0, -1.35), (1.0, -1.35)])
    m.line("top", [(-.9, .9), (-.55, 1.35), (-.55, 2.75)])
    m.line("top", [(.9, .9), (.55, 1.35), (.55, 2.75)])
    m.patch("top", (.0, -.25), (.56, .40), "shell dim")
    m.frame("top", (0, -.25), (.62, .46), cut=.08)
    m.line("top", [(-.85, -1.25), (.85, -1.25)])
    m.bolts("top", [(-.52, 1.1), (.52, 1.1), (-.6, -1.2), (.6, -1.2)], .028)
    return m


def driven_tank():
    m = Machine("driven_tank", fine=.028)
    m.part("Hull")
    pod(m, (0, 1.1, .95), "Hull")
    m.plate([(-2.3, .38), (-2.5, .8), (2.8, .8), (2.3, .38)], 1.6, paint="graphite")
    m.plate([(-2.85, .8), (-3.05, 1.16), (-2.6, 1.6), (-1.7, 1.7), (-1.1, 2.6), (.18, 2.9), (.18, .52), (-2.45, .52)],
            2.14,
            slope=.3, rim=.13)
    m.plate([(2.5, .4), (2.3, 1.05), (2.75, 1.3), (3.2, .8), (3.0, .35)], 1.9, paint="grey", slope=.15, rim=.06)
    m.box((1.0, 1.0, .05), (0, -.48, 2.77), "accent", .015, (13.2, 0, 0))
    m.vent((1.2, .1, .62), (0, -2.15, 1.66), (96, 0, 0), 7)
    m.strut((.7, -1.3, 2.1), (.78, -1.55, 4.0), .012, "graphite", 5)
    m.mirrored()
    for y in AXLES:
        bogie(m, y)
    m.box((.4, .8, .9), (1.15, -.4, 1.9), "graphite", .05)
    m.mirrored(False)
    for side, flip in SIDES:
        gun_pod(m, side, (1.6, .0, 1.85), "Hull", 1.05)
        m.part("Missile" + side, (1.15, .1, 2.75), "Hull", flip)
        missile_pod(m, (1.15, -.65, 2.7), (.85, 1.3, .62), 3, 2)
    # One stands beside it, and reads them.
    stencils = Stencils(m)
    stencils.hazard("front", (0, .95), (1.4, .16), stripes=8)
    for side in ("left", "right"):
        stencils.number(side, (-1.27, 1.5), .24, "22")
        for y in AXLES:
            stencils.hazard(side, (y, .69), (.52, .10), stripes=6)
    return stencils


def struts():
    """Four arms with spades, between the tracks and behind them."""
    m = Machine("tank_struts", fine=.022, texture=512)
    for side, flip in SIDES:
        for name, at, angle in (("Side", (1.1, 0, 1.15), -90), ("Rear", (.6, -2.75, 1.15), -155)):
            turn = (0, 0, angle)
            m.part(name + side, at, flip=flip)
            m.plate([(-.15, -.2), (-.1, .2), (1.0, .28), (1.75, -.3), (1.55, -.55), (.9, -.14)], .4, at, slope=.08,
                    rim=.05, turn=turn)
            m.plate([(1.0, .24), (1.04, .32), (1.62, -.13), (1.56, -.2)], .24, at, "accent", bevel=.01, turn=turn)
            m.plate([(1.5, -.3), (1.72, -.3), (1.82, -1.0), (1.58, -1.0)], .22, at, "steel", turn=turn)
            m.plate([(1.25, -1.15), (1.4, -.95), (2.0, -.95), (2.2, -1.15), (2.1, -1.4)], .8, at, "graphite", slope=.1,
                    rim=.05, turn=turn)
            m.plate([(.1, -.5), (.1, -.36), (1.55, -.62), (1.55, -.74)], .12, at, "graphite", turn=turn)
    return m


def dig_in(arms, t):
    raised = keyed(t, (0, 70), (.7, -2), (.85, 2), (1, 0))
    for side, sign in ((".L", -1), (".R", 1)):
        arms.turn("Side" + side, "y", sign * raised)
        arms.turn("Rear" + side, "x", raised)


def burnt_tank():
    """It has burnt out: its tower has slipped, and the fire still glows where it had most to eat."""
    m, dice = tank(), random.Random("burnt tank")
    m.name, m.light = "burnt_tank", EMBERS
    m.part("Turret")
    m.lathe([(.3, 2.34), (.3, 2.46), (.21, 2.46), (.21, 2.4)], (-.38, -.72, 0), "graphite", "z", 14)
    m.tube(.2, .02, (-.38, -.72, 2.42), "glow", "z", 10, 0)
    m.tube(.27, .07, (-.38, -1.06, 2.66), "shell", "z", 14, .015, (104, 0, 12))
    m.part("Base")
    m.vent((1.3, .1, .36), (0, -2.84, 1.35), (128.5, 0, 0), 4)

    limbs, solid = list(m.nodes), m.solid
    slips = {"Turret": Matrix.Translation((.1, -.5, 1.47)) @ Matrix.Rotation(math.radians(-24), 4, "Z")
             @ Matrix.Rotation(math.radians(4), 4, "Y") @ Matrix.Translation((0, .35, -1.52))}
    slips["Gun"] = slips["Turret"] @ Matrix.Translation((0, .85, 1.88)) @ Matrix.Rotation(math.radians(-5), 4, "X") @ Matrix.Translation((0, -.85, -1.88))
    moved = {}
    for number, (face, paint, part) in enumerate(zip(solid.faces, solid.paints, solid.parts)):
        middle = sum((Vector(solid.points[corner]) for corner in face), Vector()) / len(face)
        heat = noise(middle * .9) + noise(middle * 3.1) * .35 + (middle.z - 1.2) * .12
        is_open = paint in ("glow", "hole") and limbs[part] != "Gun" and middle.y < 1.5
        solid.paints[number] = ("glow" if is_open else "soot" if paint in ("rubber", "glass", "hole", "glow") or heat < -.2 else
                                "rust" if heat > .22 else "burnt")
        moved |= dict.fromkeys(face, slips.get(limbs[part]))
    for corner, slip in moved.items():
        if slip:
            solid.points[corner] = tuple(slip @ Vector(solid.points[corner]))
    solid.parts = [0] * len(solid.faces)
    m.nodes = {"Base": m.nodes["Base"]}

    m.marks = [mark for mark in m.marks if mark[2] == "hole"]
    for side, wide, low, high in (("left", 3, .5, 2.3), ("right", 3, .5, 2.3), ("top", 1.7, -3, 3), ("front", 1.6, .5, 2.3), ("back", 1.6, .5, 2.3)):
        for across, up in ((u, v) for u in np.arange(-wide, wide, .42) for v in np.arange(low, high, .42)):
            flake(m, side, (across + dice.uniform(0, .2), up + dice.uniform(0, .2)), dice)
    return m


def flake(m, side, at, dice):
    """A ragged patch where paint has held, or rust has begun. They lie apart, as two cannot be baked on one place."""
    paint, size = dice.choice((("blistered", .09), ("ash", .08), ("rust", .19), ("soot", .19), ("soot", .19), ("burnt", .19)))
    size *= dice.uniform(.35, 1)
    m.mark(side, [(at[0] + math.cos(turn) * size * reach, at[1] + math.sin(turn) * size * reach)
                  for turn in np.arange(13) * math.tau / 13 for reach in [dice.uniform(.35, 1.1)]], paint)


export(tank(), has_levels=True)
export(burnt_tank(), has_levels=True)
glazed(driven_tank())
write_glb("driven_tank")
puppet = Puppet(skinned(struts()))
puppet.record("dig in", 20, lambda t: dig_in(puppet, t))
write_glb("tank_struts")
