"""The boss that flies, and breathes fire."""

import numpy as np

from beast import Mood
from chitin import BONE, Body, INK, RUST, WHITE, blend, grow
from chitin_parts import chain, glare, point, spines, web
from chitin_skin import AMBER, GLOW_LIME, HORN, LIMB, SHELL, VENT_LIME, WING_LIME
from flying import Flier
from puppet import keyed, rig, wave
from repertoire import write_unit_moves

TINT = (INK, INK, RUST)
HORNS = (INK, RUST, BONE, BONE)
NECK = [f"neck{i}" for i in range(1, 5)]
TAIL = [f"tail{i}" for i in range(1, 6)]
NAPE = point(0, -3.7, 1.25)
WING = {"wing": .6, "forewing": 2.2, "hand": 3.8, "fingers": 5.8}      # how far out each joint is


def trunk(body):
    back = [(0, -1.2, .15), (0, -.3, .1), (0, .8, 0), (0, 1.7, -.1)]
    body.tube(back, [.4, .74, .58, .3], "body", GLOW_LIME, WHITE, 10, 7, flat=1.1, repeat=(2, 2))
    body.carapace(back, [.62, .95, .74, .46], [.6, .9, .72, .46], 4, "body", (SHELL, VENT_LIME), tint=TINT,
                  chevron=.25, barbs=.2, flare=.3, arc=195)
    spines(body, [(0, -.9, .85), (0, 0, 1), (0, 1.4, .5)], [.8, 1.0, .6], .17, "body", 4, tint=HORNS)
    with body.both_sides():
        for y, wide in ((-.85, .68), (-.4, .84), (.05, .8), (.5, .7)):
            body.tube([(wide, y, .1), (wide * .85, y - .08, -wide * .62), (.04, y - .25, -wide * 1.06)],
                      [.11, .12, .08, 0], "body", HORN, (INK, INK, RUST), 4, 6, up=(1, 0, 0))
    return {"body": ((0, .3, 0), (0, -.6, 0), None)}


def serpent(body, path, radii, bones, plates, spine, backwards=False):
    """A lit cord under plates, whose path runs from the front to the back."""
    names = bones[::-1] if backwards else bones
    each = [names[i * len(names) // plates] for i in range(plates)]
    body.tube(path, point(*radii) * .8, blend(names, 11), GLOW_LIME, WHITE, 6, 11, repeat=(3, 1))
    body.carapace(path, radii, radii, plates, each, tint=TINT, arc=255, across=6, flare=.36, chevron=.16)
    spines(body, path, spine, .13, names, plates, tint=HORNS, sides=4)
    return chain(bones, path[::-1] if backwards else path, "body")


def head(body):
    def at(*offsets):
        return NAPE + point(*offsets)
    body.plate(at((0, -1.65, -.3), (0, -.85, -.14), (0, .1, -.05)), [.14, .36, .52], [.14, .32, .52], "head",
               tint=(INK, RUST, INK), chevron=.5, barbs=.35, keel=.35, rows=6)
    body.plate(at((0, -1.45, -.42), (0, -.75, -.32), (0, .05, -.2)), [.1, .28, .42], [.08, .18, .28], "jaw",
               tint=TINT, up=(0, 0, -1), keel=.4, across=6, barbs=.3)
    body.tube(at((0, -1.2, -.3), (0, .2, -.12)), [.05, .25, .36], "head", GLOW_LIME, WHITE, 7, 4, flat=.7)
    body.horn(at(0, -1.2, -.08), at(0, -1.35, .45), .1, "head", bend=(0, -.1, 0), tint=HORNS, up=(0, 1, 0))
    with body.both_sides():
        glare(body, at(.22, -.98, -.06), at(.4, -.42, .14), .09, "head")
        body.horn(at(.28, -.2, .25), at(.95, 1.25, 1.3), .17, "head", bend=(.22, .15, -.22), tint=HORNS, rows=7)
        body.horn(at(.42, -.05, -.05), at(1.15, .75, .1), .11, "head", bend=(.1, -.1, -.08), tint=HORNS)
        for x, y, z in ((.12, -1.5, -.27), (.22, -1.2, -.2), (.3, -.9, -.15)):
            body.horn(at(x, y, z), at(x, y - .04, z - .32), .05, "head", tint=BONE, sides=4, rows=3, up=(0, 1, 0))
    return {"head": (tuple(NAPE), tuple(at(0, -1.5, -.3)), NECK[-1]),
            "jaw": (tuple(at(0, 0, -.2)), tuple(at(0, -1.4, -.4)), "head")}


def wing(body):
    shoulder, elbow, wrist = point((.6, -.6, .5), (2.2, -.5, 1.05), (3.8, -1.7, 1.6))
    fingers = [[wrist, (6.1, -1.6, 1.75), (8.2, -.1, 1.2)], [wrist, (5.8, -.2, 1.35), (7.0, 2.0, .55)],
               [wrist, (4.7, .5, 1.1), (4.9, 2.9, .2)]]
    strut, flank = [elbow, (2.55, 1.0, .6), (2.6, 2.7, -.05)], [shoulder, (.55, .6, .3), (.35, 2.0, 0)]
    body.shank(shoulder, elbow, .3, "wing.L", TINT, spur=.4, bow=.02)
    body.shank(elbow, wrist, .22, "forewing.L", TINT, bow=.02)
    body.horn(wrist, wrist + (.25, -1.15, .3), .16, "hand.L", bend=(.12, 0, .16), tint=HORNS)
    first = len(body.points)
    for rib, radius in zip(fingers + [strut], (.15, .1, .09, .08)):
        tip = point(*rib[2]) * 1.12 - point(*rib[1]) * .12
        body.tube([rib[0], rib[1], tip], point(1, .85, .6, 0) * radius, "hand.L", LIMB, (INK, INK, RUST, BONE), 5, 9,
                  keel=.3, repeat=(2, 1))
    ribs = fingers + [strut, flank]
    for rib, next_rib in zip(ribs, ribs[1:]):
        web(body, rib, next_rib, "hand.L", WING_LIME, scallop=.24, rows=8, across=6)
    hang_on_wings(body, first)
    joints = [shoulder, elbow, wrist, point(5.8, -1, 1.6), point(8, 0, 1.2)]
    names = [name + ".L" for name in WING]
    return {name: (tuple(joints[i]), tuple(joints[i + 1]), (["body"] + names)[i]) for i, name in enumerate(names)}


def hang_on_wings(body, first):
    """Skin and fingers follow the joint that they lie beyond."""
    for number in range(first, len(body.points)):
        x = body.points[number][0]
        names = ["body"] + [name + (".L" if x > 0 else ".R") for name in WING]
        where = sum(np.clip((abs(x) - joint) / .9 + .5, 0, 1) for joint in WING.values())
        body.bones[number] = {name: 1 - abs(where - i) for i, name in enumerate(names) if abs(where - i) < 1}


def talon(body):
    hip, knee, ankle = (.45, 1.0, -.25), (.85, .55, -1.0), (.8, 1.3, -1.55)
    body.shank(hip, knee, .3, "leg.L", TINT, up=(1, 0, 0), sides=6)
    body.shank(knee, ankle, .18, "leg.L", TINT, up=(1, 0, 0), sides=6)
    for x in (.55, .82, 1.08):
        body.horn(ankle, (x, .9, -2.15), .09, "leg.L", bend=(0, .18, -.1), tint=HORNS, sides=4, rows=4, up=(1, 0, 0))
    return {"leg.L": (hip, ankle, "body")}


def carry(beast, mood):
    """The wings come down fast and spread, and go up slowly, bent; the body rises on each stroke."""
    alive = 1 - mood.limp
    beat = mood.t + .06 * wave(mood.t + .25)
    upright = (14 * (1 - mood.effort) + 14 * mood.rear) * alive
    beast.shift("body", (0, .5 * mood.shot, .32 * wave(beat + .42) * alive + .45 * mood.limp))
    beast.turn("body", "x", -upright + 3 * wave(beat + .2) * alive)
    beast.turn("body", "y", 10 * mood.limp)
    for number, (bone, swing, rest) in enumerate(zip(WING, (27, 12, 20, 16), (24, 2, 6, -16))):
        beast.turn_both(bone, "y", -swing * wave(beat - number * .09) * alive + rest * mood.limp - 3 * mood.rear)
    beast.turn_both("hand", "z", 10 * mood.effort + 28 * mood.limp)
    for bone, down in zip(NECK, (34, 12, -4, -12)):
        beast.turn(bone, "x", upright / 4 + down * (mood.shot + .9 * mood.limp + .3 * mood.effort) - 9 * mood.rear)
    beast.ripple(NECK, "x", 3 * alive * (1 - mood.shot), beat + .7)
    for bone in NECK:
        beast.turn(bone, "z", 13 * mood.limp)
    beast.turn("head", "x", 20 * mood.rear - 6 * mood.shot - 30 * mood.limp - 8 * mood.effort)
    beast.turn("jaw", "x", 22 * mood.rear + 40 * mood.shot + 16 * mood.limp + 3)
    beast.ripple(TAIL, "x", 6 * alive, beat, bend=upright / 8)
    beast.ripple(TAIL, "z", 4 * alive, mood.t + .3, bend=15 * mood.limp)
    beast.turn_both("leg", "x", 45 * mood.effort - 30 * mood.rear + 75 * mood.limp + 6 * wave(beat) * alive)


def add_breath(beast):
    def breathe(t):
        beast.pose(Mood(2 * t, rear=keyed(t, (0, 0), (.15, 1), (.27, 0), (1, 0)),
                        shot=keyed(t, (0, 0), (.15, 0), (.27, 1), (.85, 1), (1, 0))))
    beast.clip("attack", 48, breathe, [(.25, "CreateFireFlame"), (.85, "StopFireFlame")])


def drake():
    """Sixteen metres of wing like glowing coals, and a furnace behind its ribs."""
    body = Body("drake", AMBER)
    bones = trunk(body) | head(body)
    bones |= serpent(body, [NAPE, (0, -2.8, 1.25), (0, -2.0, .6), (0, -1.05, .2)], [.32, .33, .4, .55], NECK, 8,
                     [.65, .75, .95], backwards=True)
    bones |= serpent(body, [(0, 1.55, -.1), (0, 3.2, -.3), (0, 4.9, -.2), (0, 6.5, 0)], [.44, .3, .2, .11], TAIL, 10,
                     [.85, .55, .35])
    with body.both_sides():
        bones |= wing(body) | talon(body)
        fin = [(0, 5.7, -.1), (.6, 6.4, 0), (.95, 7.5, .1)]
        body.tube(fin, [.08, .08, 0], TAIL[-1], HORN, HORNS, 4, 5)
        web(body, fin, [fin[0], (0, 6.4, 0), (0, 7.0, 0)], TAIL[-1], WING_LIME, rows=4, across=2, scallop=.1)
    thing = body.build()
    beast = Flier(rig(thing, bones), carry, 1.5)
    beast.live(30, 40)
    add_breath(beast)
    write_unit_moves("drake", beast)
    return [thing]


grow(drake)
