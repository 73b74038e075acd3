"""The upright alien that spits."""

from chitin import BONE, BOTTLE, Body, INK, IVORY, LICHEN, MOSS, WHITE, grow
from chitin_parts import point, skull, spines, web
from chitin_skin import GLOW_LIME, HORN, SHELL, VENT_LIME
from puppet import rig, wave
from repertoire import write_unit_moves
from scuttling import Scuttler, work_jaws

TINT = (INK, INK, LICHEN)
NECK = point(0, -.55, 2.62)


def trunk(body):
    chest = [(0, -.56, 2.6), (0, -.42, 2.05), (0, -.3, 1.55), (0, .02, 1.12)]
    body.tube(chest, [.12, .21, .14, .2], "chest", GLOW_LIME, WHITE, 8, 7, up=(0, 1, 0))
    body.carapace(chest, [.2, .38, .2, .27], [.17, .27, .19, .24], 4, "chest", tint=TINT, up=(0, 1, .3), arc=235,
                  chevron=.12, barbs=.1, flare=.3)
    spines(body, [(0, -.25, 2.4), (0, -.06, 1.6)], [.36, .2], .06, "chest", 3, up=(0, 1, .3), rake=-.5)
    hips = [(0, -.25, 1.1), (0, .1, 1.12), (0, .5, 1.1)]
    body.carapace(hips, [.28, .36, .3], [.24, .28, .24], 2, "body", tint=TINT, arc=270, flare=.25)
    belly = [(0, .4, 1.08), (0, 1.0, 1.0), (0, 1.6, 1.2), (0, 2.0, 1.7)]
    body.tube(belly, [.18, .4, .38, .2, 0], "belly", GLOW_LIME, WHITE, 10, 9, repeat=(1, 2))
    body.carapace(belly, [.3, .48, .38, .1], [.26, .46, .38, .12], 5, "belly", (SHELL, VENT_LIME), tint=TINT,
                  chevron=.12, barbs=.1, flare=.3, across=6)
    return {"body": ((0, .15, 1.1), (0, -.2, 1.1), None), "chest": (chest[3], chest[0], "body"),
            "belly": (belly[0], belly[2], "body")}


def head(body):
    """A hammer with an eye at each end, and under it the crop that it spits from."""
    bones = skull(body, NECK, .5, .26, TINT, "chest", eyes=.9)
    body.orb(NECK + (0, -.1, -.3), .17, "crop", GLOW_LIME, look=(0, -1, -.4), sides=9)
    with body.both_sides():
        body.shank(NECK + (.05, -.16, .04), NECK + (.48, -.14, .2), .12, "head", TINT, taper=.8)
        body.orb(NECK + (.47, -.19, .2), .135, "head", GLOW_LIME, look=(.55, -.8, .15))
        body.horn(NECK + (.1, -.2, .16), NECK + (.36, .3, .85), .035, "head", bend=(-.04, -.2, .08), rows=6)
    return bones | {"crop": (tuple(NECK + (0, 0, -.3)), tuple(NECK + (0, -.3, -.3)), "chest")}


def scythe(body):
    shoulder, elbow, wrist, tip = (.28, -.45, 2.15), (.66, -.62, 1.55), (.62, -1.25, 2.15), (.52, -1.62, 1.0)
    body.shank(shoulder, elbow, .1, "arm.L", TINT, up=(1, 0, 0), spur=.12)
    body.shank(elbow, wrist, .135, "forearm.L", TINT, spur=.14)
    spines(body, [(.65, -.82, 1.66), (.62, -1.14, 1.96)], [.2, .26], .035, "forearm.L", 3, up=(0, -1, -1), sides=4)
    body.tube([wrist, (.6, -1.62, 1.75), tip], [.05, .1, .075, 0], "blade.L", HORN, IVORY, 5, 7,
              1.9, .6, up=(0, -1, 1))
    return {"arm.L": (shoulder, elbow, "chest"), "forearm.L": (elbow, wrist, "arm.L"),
            "blade.L": (wrist, tip, "forearm.L")}


def wing(body):
    root = (.16, -.1, 1.75)
    upper, lower = [root, (.62, .45, 2.2), (1.05, 1.3, 2.35)], [root, (.42, .55, 1.62), (.62, 1.25, 1.62)]
    body.tube(upper, [.05, .06, .04, 0], "wing.L", HORN, (INK, BOTTLE, MOSS, BONE), 5, 6)
    web(body, upper, lower, "wing.L", GLOW_LIME, scallop=0)
    return {"wing.L": (root, upper[2], "chest")}


def carry(beast, mood):
    out = max(mood.strike, mood.shot)
    beast.turn("chest", "x", 20 * out - 20 * mood.rear + 8 * mood.effort + 62 * mood.limp + 2 * wave(2 * mood.t))
    beast.turn("chest", "y", 3 * wave(mood.t + .1) + 22 * mood.limp)
    beast.turn("head", "x", -26 * out - 14 * mood.rear - 12 * mood.effort - 25 * mood.limp)
    beast.turn("head", "y", 12 * wave(mood.t) * (1 - mood.effort))
    beast.swell("crop", 1 + .8 * mood.rear - .3 * mood.shot)
    beast.turn("belly", "x", 16 * mood.rear - 14 * mood.limp + 3 * wave(2 * mood.t - .2))
    beast.turn_both("wing", "z", -34 * mood.rear - 22 * mood.shot + 3 * wave(mood.t))
    beast.turn_both("wing", "x", -50 * mood.limp - 22 * out - 12 * mood.effort)
    beast.turn_both("arm", "y", -38 * mood.rear - 34 * mood.shot - 60 * mood.limp)
    beast.turn_both("arm", "x", -50 * mood.rear - 62 * mood.strike - 40 * mood.limp + 4 * wave(mood.t - .2))
    beast.turn_both("forearm", "x", 85 * mood.strike + 30 * mood.limp)
    beast.turn_both("blade", "x", -55 * mood.rear - 45 * mood.strike - 50 * mood.limp)
    work_jaws(beast, mood)


def mantis():
    """Taller than a door, narrow, with its scythes folded as if in prayer."""
    body = Body("mantis")
    bones = trunk(body) | head(body)
    with body.both_sides():
        bones |= scythe(body) | wing(body)
        bones |= body.leg("front", (.22, -.05, 1.05), (.88, -.42, 1.4), (1.05, -.6, 0), .095, TINT, .12)
        bones |= body.leg("back", (.22, .35, 1.05), (.92, .85, 1.45), (1.12, 1.15, 0), .095, TINT, .12)
    thing = body.build()
    beast = Scuttler(rig(thing, bones), ["front", "back"], carry, sway=.8, lag=.5)
    beast.live(.95, .26, 20)
    beast.biting(24)
    beast.shooting(28)
    write_unit_moves("mantis", beast, 2.8, ["chest"], starts_ranged=True)
    return [thing]


grow(mantis)
