"""The small scorpion that stings from afar."""

from beast import SIDES
from chitin import BOTTLE, Body, INK, IVORY, LICHEN, WHITE, grow
from chitin_parts import point, skull
from chitin_skin import EYE_LIME, GLOW_LIME, LIMB, SHELL, VENT_LIME
from curves import curve
from organs import pincer
from puppet import rig
from repertoire import write_unit_moves
from scuttling import Scuttler, carry_claws, carry_tail, work_jaws

TINT = (INK, BOTTLE, LICHEN)
STEM = [(0, .7, .5), (0, 1.08, .68), (0, 1.26, 1.02)]
PRONG = [(.02, 1.26, 1.0), (.34, 1.28, 1.36), (.62, 1.05, 1.66), (.72, .66, 1.78)]


def beads(body, path, names, radius, parent):
    bones = {}
    for name, start, end in zip(names, point(*path), point(*path[1:])):
        body.tube([start, end], [radius * .55] * 2, name, GLOW_LIME, WHITE, 6, 2, up=(1, 0, 0))
        body.tube([start * .92 + end * .08, end], point(.45, .85, 1, 1.15, .5) * radius, name, LIMB, TINT, 7, 6,
                  up=(1, 0, 0))
        bones[name], parent = (tuple(start), tuple(end), parent), name
    return bones


def sting(body):
    root, tip = point(*PRONG[-1]), point(.66, -.1, 1.66)
    bulb = curve([root, tip], 3)[:2]
    body.tube(bulb, [.05, .15, .15, .05], "sting.L", GLOW_LIME, WHITE, 8, 6)
    body.plate(bulb[::-1], [.08, .17, .12], [.1, .19, .12], "sting.L", tint=TINT, across=4, rows=4, arc=130, barbs=.06)
    body.horn(root * .6 + tip * .4, tip, .07, "sting.L", bend=(0, 0, .04), tint=IVORY)
    return {"sting.L": (tuple(root), tuple(tip), "prong3.L")}


def carry(beast, mood):
    carry_tail(beast, mood, ["tail1", "tail2"], topples=0)
    beast.turn("tail1", "x", -42 * mood.limp - 34 * mood.shot)
    beast.turn("tail2", "x", -20 * mood.limp)
    for side, sign in SIDES:
        beast.turn("prong1" + side, "y", sign * (16 * mood.rear - 20 * mood.shot + 44 * mood.limp))
        beast.ripple([f"prong{i}{side}" for i in (1, 2, 3)], "x", 4, mood.t + sign / 4,
                     bend=-12 * mood.shot - 46 * mood.limp)
        beast.turn("sting" + side, "x", -20 * mood.limp)
        beast.swell("sting" + side, 1 + .35 * mood.rear)
    carry_claws(beast, mood)
    work_jaws(beast, mood)


def forktail():
    """Flat as a crab, under a tail that parts like a sling."""
    body = Body("forktail")
    back = [(0, -.45, .45), (0, .1, .48), (0, .8, .48)]
    body.tube(back, [.16, .27, .24, .1], "body", GLOW_LIME, WHITE, 8, 6, flat=.7)
    body.carapace(back, [.42, .52, .42, .2], [.22, .26, .22, .14], 5, "body", (SHELL, VENT_LIME), tint=TINT,
                  chevron=.08, barbs=.16, flare=.34, overlap=1.15, across=6)
    bones = {"body": ((0, .2, .46), (0, -.2, .46), None)} | skull(body, point(0, -.4, .48), .5, .33, TINT, jaws=.8)
    bones |= beads(body, STEM, ["tail1", "tail2"], .17, "body")
    shoulder, elbow, wrist = (.28, -.42, .42), (.76, -.66, .56), (.7, -1.0, .46)
    with body.both_sides():
        bones |= beads(body, PRONG, ["prong1.L", "prong2.L", "prong3.L"], .115, "tail2") | sting(body)
        for name, y, spread in (("front", -.15, -.2), ("middle", .18, .14), ("back", .48, .5)):
            bones |= body.leg(name, (.32, y, .42), (.8, y + spread * .6, .74), (1.05, y + spread, 0), .065, TINT, .07)
        body.shank(shoulder, elbow, .09, "arm.L", TINT, spur=.1)
        body.shank(elbow, wrist, .09, "arm.L", TINT, taper=.7)
        bones |= pincer(body, "claw", wrist, .75, .14, TINT, EYE_LIME, IVORY) | {"arm.L": (shoulder, elbow, "body")}
    bones["claw hand.L"] = bones["claw hand.L"][:2] + ("arm.L",)
    thing = body.build()
    beast = Scuttler(rig(thing, bones), ["front", "middle", "back"], carry)
    beast.live(.5, .15, 16)
    beast.shooting(36)
    write_unit_moves("forktail", beast, 2.3, ["head", "arm.L", "arm.R", "tail1"])
    return [thing]


grow(forktail)
