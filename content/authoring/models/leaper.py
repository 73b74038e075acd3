"""The hunter that leaps the last stretch."""

import math

from mathutils import Vector

from beast import STEP, Mood, pulse
from chitin import Body, INK, IVORY, LICHEN, MOSS, WHITE, grow
from chitin_parts import point, skull, spines, web
from chitin_skin import GLOW_LIME, SHELL, VENT_LIME
from puppet import keyed, rig, wave
from repertoire import write_unit_moves
from scuttling import Scuttler, work_jaws

TINT = (INK, MOSS, LICHEN)


def crest(body):
    """A fan of lit skin behind the head."""
    root = point(0, -.55, .86)
    rays = [[root, root + point(math.sin(a) * .5, .06, math.cos(a) * .55) * long,
             root + point(math.sin(a) * .85, .42, math.cos(a) * 1.0) * long]
            for a, long in ((0, 1.12), (.42, .98), (.85, .8), (1.3, .62))]
    for number, ray in enumerate(rays):
        tip = ray[2] + (ray[2] - ray[1]) * .35
        with body.both_sides():
            body.horn(root, tip, .045, "crest", bend=ray[1] - (root + tip) / 2 + (ray[2] - ray[1]) * .18, up=(0, 1, 0))
            if number:
                web(body, rays[number - 1], ray, "crest", GLOW_LIME, rows=5)
    return {"crest": (tuple(root), tuple(rays[0][2]), "head")}


def hind_leg(body):
    hip, knee, foot = (.26, .3, .72), (.74, 1.25, 1.55), (.8, .95, 0)
    bones = body.leg("hind", hip, knee, foot, .115, TINT, .16)
    body.plate([(.3, .26, .7), (.5, .68, 1.1), (.72, 1.18, 1.5)], [.15, .25, .09], [.12, .19, .08], "hind upper.L",
               VENT_LIME, TINT, up=(1, -.3, .3), arc=250, chevron=.1)
    body.horn(knee, (.86, 1.62, 1.85), .07, "hind upper.L", bend=(0, .04, -.04), tint=IVORY)
    spines(body, [(.8, 1.24, 1.2), (.83, 1.1, .5)], [.22, .14], .035, "hind lower.L", 4, up=(0, 1, 0), sides=4)
    return bones


def carry(beast, mood):
    beast.turn("head", "x", 12 * mood.strike - 16 * mood.rear + 18 * mood.limp)
    beast.turn("head", "z", 5 * wave(mood.t) * (1 - mood.effort))
    beast.turn("crest", "x", 26 * mood.rear - 24 * mood.effort - 62 * mood.limp + 3 * wave(2 * mood.t))
    beast.swell("crest", 1 + .25 * mood.rear - .3 * mood.limp)
    beast.turn("belly", "x", 4 * wave(2 * mood.t - .2) + 14 * mood.rear)
    work_jaws(beast, mood)


def add_leap(beast):
    def leap(t):
        """The hind legs push off and trail; the front ones reach for the prey."""
        out = keyed(t, (0, 0), (.3, 1), (1, .85))

        def stretch(foot, _):
            return foot + Vector((0, 1.75, .45) if foot.y > .6 else (-foot.x * .3, -.25, .4)) * out
        beast.pose(Mood(rear=out), pitch=keyed(t, (0, 0), (.25, -22), (1, 8)), tuck=0, step=stretch)

    def land(t):
        beast.pose(Mood(strike=pulse(t)), back=-.2 * pulse(t), up=-.4 * pulse(t), pitch=6 * pulse(t))
    beast.clip("leap", 18, leap)
    beast.clip("land", 9, land, [(.1, STEP)])


def leaper():
    """All thighs and crest: two knees stand higher than its back."""
    body = Body("leaper")
    chest, belly = [(0, -.55, .7), (0, -.1, .76), (0, .45, .72)], [(0, .35, .72), (0, .9, .78), (0, 1.5, 1.0)]
    body.tube(chest, [.16, .27, .22], "body", GLOW_LIME, WHITE, 8, 5)
    body.carapace(chest, [.3, .38, .3], [.26, .33, .26], 3, "body", tint=TINT, chevron=.1, barbs=.1, flare=.3, arc=200)
    body.tube(belly, [.18, .2, .12, 0], "belly", GLOW_LIME, WHITE, 8, 6)
    body.carapace(belly, [.25, .25, .08], [.22, .22, .08], 4, "belly", (SHELL, VENT_LIME), tint=TINT,
                  chevron=.1, flare=.35, arc=215, across=6)
    bones = {"body": ((0, .1, .72), (0, -.3, .72), None), "belly": (belly[0], belly[2], "body")}
    bones |= skull(body, point(0, -.52, .74), .58, .3, TINT, jaws=1.25) | crest(body)
    with body.both_sides():
        bones |= body.leg("front", (.2, -.4, .62), (.56, -.62, .82), (.58, -.85, 0), .065, TINT, .08)
        bones |= body.leg("middle", (.24, -.05, .62), (.72, -.02, .82), (.86, 0, 0), .065, TINT, .08)
        bones |= hind_leg(body)
    thing = body.build()
    beast = Scuttler(rig(thing, bones), ["front", "middle", "hind"], carry, sway=.6)
    beast.live(.62, .18, 16, rolls=(98, .75, .5))
    beast.biting(20, .48, .6)
    add_leap(beast)
    write_unit_moves("leaper", beast, 3.2)
    return [thing]


grow(leaper)
