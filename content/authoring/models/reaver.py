"""The boss that rolls, and breathes ice."""

import math

import numpy as np
from mathutils import Matrix

from beast import STEP, Mood, about, rotation
from chitin import Body, FROST, INK, NAVY, WHITE, grow
from chitin_parts import point, skull
from chitin_skin import GLOW_LIME, ICE, SHELL, SKIN, VENT_LIME, WING_LIME
from puppet import keyed, rig, wave
from repertoire import write_unit_moves
from scuttling import Scuttler, work_jaws

TINT = (INK, NAVY, FROST)
TUSKS = (NAVY, FROST, WHITE, WHITE)
RADIUS = 1.85
MIDDLE = point(0, .1, 1.0)
BANDS = 7
BAND_DEGREES, OPEN_DEGREES, FIRST_DEGREES = 56, 23, 20      # each band's width, its step to the next, the brow
LEGS = (("front", -.75, -.5), ("middle", .1, 0), ("back", .9, .5))


def ray(around, aside):
    """Out from the middle: so many degrees from the nose over the back, and towards the left."""
    around, aside = math.radians(around), math.radians(aside)
    return point(math.sin(aside), -math.cos(around) * math.cos(aside), math.sin(around) * math.cos(aside))


def scute(body, bone, start, aside, width, patch):
    """Its back edge stands off, over the front of the next."""
    path = [MIDDLE + ray(start + BAND_DEGREES * share, aside) * RADIUS * (.79 + .15 * share)
            for share in (0, .33, .67, 1)]
    body.plate(path, point(.6, 1.05, .95) * width, point(.04, .2, .28), bone, patch, TINT, ray(start, aside), rows=5,
               across=4 if aside else 6, arc=130, chevron=.22, barbs=.08, keel=.3)


def band(body, number):
    """One of the hoops of its shell. They all turn about its middle, and so close to a ball."""
    bone, start = f"band{number + 1}", FIRST_DEGREES + number * OPEN_DEGREES - 10 * (number > 0)
    body.grid([[MIDDLE + ray(start + BAND_DEGREES * share, aside) * RADIUS * (.77 + .004 * number)
                for aside in np.linspace(90, -90, 9)] for share in (0, .5, 1)], GLOW_LIME, WHITE, bone)
    scute(body, bone, start, 0, .56, SHELL)
    edge = start + BAND_DEGREES * .8
    body.horn(MIDDLE + ray(edge, 0) * RADIUS, MIDDLE + ray(edge + 9, 0) * RADIUS * (1.55 - .07 * abs(number - 2)),
              .2, bone, tint=WHITE, patch=GLOW_LIME, rows=3, sides=4, up=(1, 0, 0))
    with body.both_sides():
        scute(body, bone, start, 35, .5, VENT_LIME)
        scute(body, bone, start, 65, .42, SHELL)
        body.horn(MIDDLE + ray(edge, 38) * RADIUS * .98, MIDDLE + ray(edge + 12, 42) * RADIUS * 1.38, .15, bone,
                  tint=TUSKS, rows=3, up=(1, 0, 0))
    return {bone: (tuple(MIDDLE), tuple(MIDDLE + ray(start, 0)), "body")}


def carry(beast, mood):
    beast.turn("band1", "x", -9 * mood.rear - 7 * mood.shot + 9 * mood.limp)
    for number in range(BANDS):
        beast.swell(f"band{number + 1}", 1 + .012 * wave(mood.t - number * .1) + .06 * mood.rear * (number % 2))
    beast.shift("head", (0, .2 * mood.rear - .3 * max(mood.strike, mood.shot), 0))
    beast.turn("head", "x", -24 * mood.strike + 10 * mood.rear - 8 * mood.shot)
    beast.turn("head", "z", 5 * wave(mood.t) + 14 * mood.limp)
    work_jaws(beast, mood)


def add_roll(beast):
    soft = [bone for bone in beast.rest if bone != "body" and not bone.startswith("band")]

    def ball(closed, degrees):
        beast.pose(Mood())
        beast.carry_off(about(MIDDLE, Matrix.Scale(1 - .62 * closed, 4)), soft)
        for number in range(BANDS):
            beast.turn(f"band{number + 1}", "x", -closed * (number - 2) * (360 / BANDS - OPEN_DEGREES))
        lift = Matrix.Translation((0, 0, closed * (RADIUS * 1.05 - MIDDLE[2])))
        beast.carry_off(lift @ about(MIDDLE, rotation("X", degrees)))

    def curl(t):
        closed = keyed(t, (0, 0), (1, 1))
        ball(closed, 90 * t * t)
    beast.clip("curl", 6, curl)
    beast.clip("roll", 24, lambda t: ball(1, 90 + 360 * t), covers=math.tau * RADIUS * 1.05)
    beast.clip("uncurl", 10, lambda t: ball(keyed(t, (0, 1), (1, 0)), 0), [(.9, STEP)])


def add_breath(beast):
    def breathe(t):
        rear, out = keyed(t, (0, 0), (.1, 1), (.2, 0), (1, 0)), keyed(t, (0, 0), (.1, 0), (.2, 1), (.85, 1), (1, 0))
        beast.pose(Mood(t, rear=rear, shot=out), back=.15 * rear + .02 * out * wave(t * 6), up=-.12 * out,
                   pitch=-6 * rear)
    beast.clip("shoot", 24, breathe, [(.14, "CreateFireFlame"), (.82, "StopFireFlame")])


def reaver():
    """A dome of plates with a ridge of ice, and tusks under its brow."""
    body = Body("reaver", ICE)
    bones = {"body": (tuple(MIDDLE), tuple(MIDDLE + (0, -1, 0)), None),
             "belly": (tuple(MIDDLE), tuple(MIDDLE + (0, 1, 0)), "body")}
    body.tube([(0, -1.45, 1.05), (0, .1, 1.05), (0, 1.55, 1.0)], [.45, 1.15, 1.35, 1.1, .2], "belly", SKIN, NAVY, 10, 7,
              flat=.5)
    for number in range(BANDS):
        bones |= band(body, number)
    bones |= skull(body, point(0, -1.3, 1.12), 1.15, .74, TINT, jaws=.9)
    body.orb((0, -2.15, .66), .2, "head", GLOW_LIME, sides=8, rows=3)
    body.horn((0, -1.9, 1.4), (0, -2.5, 2.35), .2, "head", bend=(0, -.14, -.06), tint=WHITE, patch=GLOW_LIME, sides=4,
              up=(0, 1, 0))
    with body.both_sides():
        body.orb(MIDDLE + (RADIUS * .74, 0, .05), .42, "body", WING_LIME, look=(1, 0, 0), squash=.5, sides=10, rows=4)
        body.horn((.6, -1.7, .8), (1.0, -3.05, 1.55), .2, "head", bend=(.36, -.25, -.42), tint=TUSKS, sides=6, rows=7)
        for name, y, spread in LEGS:
            bones |= body.leg(name, (.95, y, .8), (1.85, y + spread * .7, 1.08), (2.1, y + spread, 0), .22, TINT,
                              parent="belly")
    thing = body.build()
    beast = Scuttler(rig(thing, bones), [leg[0] for leg in LEGS], carry)
    beast.live(.9, .28, 24, rolls=(118, 1.6, 1.7))
    beast.biting(20, .48)
    add_breath(beast)
    add_roll(beast)
    write_unit_moves("reaver", beast, 2.6, starts_ranged=True)
    return [thing]


grow(reaver)
