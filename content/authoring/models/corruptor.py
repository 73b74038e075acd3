"""The floating bell that turns units against their side."""

import math

from beast import STRIKE, Mood, wind_up
from chitin import BONE, Body, INK, IVORY, PLUM, VIOLET, WHITE, blend, grow
from chitin_parts import chain, point
from chitin_skin import EYE_MAGENTA, GLOW_MAGENTA, LIMB, SHELL, VENT_MAGENTA, WING_MAGENTA
from flying import Flier
from puppet import rig, wave
from repertoire import write_unit_moves

TINT = (INK, VIOLET, PLUM)
PETALS = 7      # the gap between two of them is at the front
JOINTS = 4      # of a tendril
TILT = 28       # degrees, in death


def around(number, far, z):
    angle = math.tau * number / PETALS
    return point(math.sin(angle) * far, -math.cos(angle) * far, z)


def petal(body, number):
    """A strip of the bell: three plates from the crown to the rim, where a horn curls up."""
    at, bone = number + .5, f"petal{number + 1}"
    path = [around(at, *each) for each in ((.2, 1.35), (.8, 1.05), (1.08, .35), (1.42, -.35))]
    body.carapace(path, [.14, .33, .36, .5], [.08, .16, .17, .18], 3, bone, (SHELL, VENT_MAGENTA, SHELL), tint=TINT,
                  up=around(at, .3, 1), across=4, arc=140, flare=.25, chevron=.2, keel=.35)
    body.horn(around(at, 1.4, -.15), around(at, 2.15, .2), .11, bone, bend=(0, 0, -.22), tint=IVORY)
    body.horn(around(at, .4, 1.25), around(at, .35, 2.15), .1, "body", bend=around(at, .25, 0), up=around(at, 1, 0))
    return {bone: (tuple(path[0]), tuple(path[-1]), "body")}


def skirt(body):
    rows = [[around(-i / 2, far - dip * (1 - i % 2) * .3, z + dip * (1 - i % 2)) for i in range(2 * PETALS)]
            for far, z, dip in ((1.0, -.05, 0), (1.25, -.45, .05), (1.5, -.95, .3))]
    body.grid(rows, WING_MAGENTA, WHITE, "skirt", wrap=True, v=[abs(i % 4 - 2) / 2 for i in range(2 * PETALS + 1)])
    return {"skirt": ((0, 0, 0), (0, 0, -.8), "body")}


def tendril(body, number):
    long = 2.75 + .35 * math.sin(number * 2.4)
    names = [f"tendril{number + 1}.{joint + 1}" for joint in range(JOINTS)]
    path = [around(number + .5, far, -long * down) for far, down in ((.6, 0), (.82, .33), (.66, .66), (.74, 1))]
    out = around(number + .5, 1, 0)
    body.tube(path, [.15, .12, .075, .035], blend(names, 13), LIMB, (INK, VIOLET, PLUM, INK), 5, 13, up=out,
              repeat=(4, 1))
    body.tube([path[-1] + (0, 0, .1), path[-1] - (0, 0, .3)], [.03, .12, .08, 0], names[-1], GLOW_MAGENTA, WHITE, 6,
              5, up=out)
    body.horn(path[-1] - (0, 0, .15), path[-1] - (0, 0, .55) - out * .15, .045, names[-1], tint=BONE, sides=4, rows=3,
              up=out)
    veil = [around(number, far, -.72 * long * down) for far, down in ((.3, 0), (.46, .4), (.3, .75), (.4, 1))]
    body.tube(veil, [.16, .13, .09, 0], blend(names[:3], 9), GLOW_MAGENTA, WHITE, 4, 9, flat=.3, up=out, repeat=(3, 1))
    return chain(names, path, "body")


def carry(beast, mood):
    """It swims: the bell closes, it rises, and the stroke runs down the tendrils. Dead, it lies on its side."""
    alive = 1 - mood.limp
    beast.shift("body", (0, .3 * mood.rear - .25 * mood.shot, .16 * wave(mood.t - .2) * alive + .32 * mood.limp))
    beast.turn("body", "x", 12 * mood.effort - 14 * mood.rear + 6 * mood.shot - 8 * mood.limp)
    beast.turn("body", "y", TILT * mood.limp)
    beast.swell("heart", 1 + .03 * wave(mood.t) + .08 * mood.rear - .45 * mood.limp)
    beast.swell("eye", 1 + .4 * mood.rear + .15 * mood.shot - .6 * mood.limp)
    beast.swell("skirt", 1 + .1 * wave(mood.t + .4) * alive + .2 * mood.rear)
    for number in range(PETALS):
        outwards, slope = -around(number + .5 + PETALS / 4, 1, 0), TILT * around(number + .5, 1, 0)[0]
        beast.twist(f"petal{number + 1}", outwards, -6 * wave(mood.t) * alive + 26 * mood.rear + 14 * mood.limp)
        for joint in range(JOINTS):
            bone = f"tendril{number + 1}.{joint + 1}"
            sway = 9 * wave(mood.t - .2 - joint * .24 + .22 * math.sin(number * 2)) * alive
            sway += (7, 0, -3, 0)[joint]
            beast.twist(bone, outwards, sway + 22 * mood.rear + (76 + slope, 8, -8, -4)[joint] * mood.limp)
            beast.turn(bone, "x", 8 * mood.effort - 17 * mood.shot)


def add_cast(beast):
    def cast(t):
        rear, shot = wind_up(t, .5)
        beast.pose(Mood(t, rear=rear, shot=shot))
    beast.clip("attack", 24, cast, [(.5, STRIKE)])


def corruptor():
    """A crowned bell with one eye, over a curtain of tendrils."""
    body = Body("corruptor")
    body.tube([(0, 0, -.55), (0, 0, .4), (0, 0, 1.4)], [0, .88, .98, .76, 0], "heart", GLOW_MAGENTA, WHITE, 14, 9,
              up=(0, 1, 0), repeat=(1, 2))
    body.orb((0, 0, 1.55), .2, "body", GLOW_MAGENTA, look=(0, 0, 1), sides=8)
    eye = point(0, -1.18, .3)
    body.tube([eye + (0, .4, 0), eye + (0, -.1, 0)], [.52, .5, .42], "body", LIMB, TINT, 10, 3)
    body.orb(eye, .42, "eye", EYE_MAGENTA, sides=14, rows=6)
    body.plate([eye + (0, -.5, .25), eye + (0, -.1, .35), eye + (0, .35, .6)], [.3, .52, .3], [.14, .26, .16], "body",
               tint=TINT, chevron=.3, keel=.35)
    bones = {"body": ((0, 0, 0), (0, -.5, 0), None), "heart": ((0, 0, .4), (0, 0, 1), "body"),
             "eye": (tuple(eye), tuple(eye + (0, -.4, 0)), "body")} | skirt(body)
    for number in range(PETALS):
        bones |= petal(body, number) | tendril(body, number)
    thing = body.build()
    beast = Flier(rig(thing, bones), carry, 1.2)
    beast.live(44, 26)
    add_cast(beast)
    write_unit_moves("corruptor", beast, flinches=["eye", "skirt"])
    return [thing]


grow(corruptor)
