"""The eye that guards a hive: the burrow in which it sleeps, and a stalk, two horns and the eye, which fall apart when it dies."""

import math

import numpy as np

from beast import Beast, pulse
from chitin import Body, INK, PLUM, VIOLET, WHITE, grow
from chitin_skin import EYE_MAGENTA, GLOW_MAGENTA, LIMB, SKIN, VENT_MAGENTA
from curves import unit
from puppet import keyed, rig, wave
from repertoire import way, write_moves

TINT = (INK, VIOLET, PLUM)
SHUT = -27      # degrees of each lid


def stalk():
    """Three strands twist into one stem."""
    body = Body("sentinel_stalk")
    for i in range(3):
        def turn(angle, far, z):
            return math.cos(angle + i * 2.094 + .52) * far, math.sin(angle + i * 2.094 + .52) * far, z
        body.tube([turn(-.5, 1.25, -.05), turn(-.2, .62, .30), turn(.4, .24, 1.1), turn(1.5, .17, 1.9),
                   turn(2.6, .20, 2.7), turn(3.1, .34, 3.1)],
                  [.10, .26, .24, .18, .16, .20, .06], "stem", LIMB, (INK, VIOLET), 7, 15, 1, .3, up=turn(0, 1, 0))
        body.horn(turn(-.25, .70, .40), turn(-.3, 1.12, .85), .10, "stem", bend=(0, 0, -.07), sides=5, rows=4)
    body.tube([(0, 0, .9), (0, 0, 3.1)], [.05, .13, .12, .05], "stem", GLOW_MAGENTA, WHITE, 6, 6, up=(0, 1, 0))
    return [body.build(ground=True)]


def burrow():
    """What it sleeps in, and grows out of: shells that close around its eye, and leave room for the horns at both sides."""
    body = Body("sentinel_burrow")
    around = np.linspace(0, math.tau, 16, endpoint=False)
    body.grid([[(math.cos(angle) * far, math.sin(angle) * far, up) for angle in around]
               for far, up in ((1.4, -.7), (1.36, .02), (1.12, .26), (.75, .36), (0, .38))], GLOW_MAGENTA, (PLUM, WHITE), "burrow", wrap=True)
    for number in range(8):
        angle, long = (number + .5) * math.tau / 8, 1 + .14 * math.sin(number * 2.4)
        out = np.array((math.cos(angle), math.sin(angle), 0))
        body.plate([out * far + (0, 0, up * long) for far, up in ((1.5, -.75), (1.46, .02), (1.2, .32), (.72, .46))],
                   [.56, .6, .5, .26], [.14, .16, .14, .08], "burrow", tint=TINT, up=out + (0, 0, .8), chevron=.24, across=6, rows=6)
    return [body.build(ground=True)]


def horn():
    """The left one, about its middle, which is 1 m beside the eye. Turned around it is the right one."""
    body = Body("sentinel_horn")
    body.tube([(-.9, 0, -.9), (-.2, 0, -.7), (.22, 0, .1), (-.02, 0, 1.0), (-.66, 0, 1.7)],
              [.12, .24, .27, .22, .13, 0], "horn", LIMB, TINT, 8, 13, 1.25, .3, up=(0, 0, -1))
    for x, z, long in ((-.04, -.6, .5), (.3, .05, .62), (.18, .7, .5)):
        root = np.array((x, 0, z))
        body.horn(root, root + unit((x + 1.1, 0, z)) * long, .10, "horn", bend=(0, 0, .05), sides=5, rows=4)
    body.plate([(-.28, 0, -.77), (.12, 0, -.45), (.32, 0, .2)], [.2, .3, .22], [.2, .28, .2], "horn", VENT_MAGENTA,
               TINT, up=(1, 0, -.6), chevron=.12, across=6)
    return [body.build()]


def add_glances(beast):
    def lids(wide, lens=1.0):
        beast.turn("lid top", "x", -wide)
        beast.turn("lid low", "x", wide)
        beast.swell("lens", lens)

    def watch(t):
        blink = keyed(t, (0, 0), (.7, 0), (.74, 1), (.8, 0), (1, 0))
        lids(2 * wave(t) + SHUT * blink, 1 - .14 * blink)

    def fire(t):
        beast.shift("eye", (0, .3 * pulse(t), 0))
        lids(20 - 26 * t, 1.2 - .2 * t)

    beast.clip("sleep", 48, lambda t: lids(SHUT + wave(t), .86))
    beast.clip("watch", 72, watch)
    beast.clip("charge", 8, lambda t: lids(20 + 2 * wave(t), 1.12 + .03 * wave(2 * t)))
    beast.clip("fire", 10, fire)
    states = [{"name": clip.capitalize(), "clip": clip, "loops": clip != "fire"} for clip in beast.seconds]
    ways = [way(None, "Sleep", "not Awake", seconds=.8), way("Sleep", "Watch", "Awake", seconds=1.2),
            way(None, "Fire", "Firing", "Awake", seconds=.03), way("Watch", "Charge", "Charging", seconds=.4),
            way("Charge", "Watch", "not Charging"), way("Fire", "Watch", "not Firing")]
    write_moves("sentinel_eye", [{"name": name, "kind": "Bool"} for name in ("Awake", "Charging", "Firing")],
                [{"states": states, "transitions": ways}])


def eye():
    """It watches, and then it burns."""
    body = Body("sentinel_eye")
    body.tube([(0, .62, -.02), (0, .2, 0), (0, -.3, 0)], [.12, .56, .64, .50], "eye", SKIN, INK, 12, 7)
    body.orb((0, -.12, 0), .52, "lens", EYE_MAGENTA, squash=.86, sides=16, rows=8)
    for bone, up, wide in (("lid top", 1, 1), ("lid low", -1, .9)):
        body.plate([(0, -.64, .34 * up), (0, -.25, .34 * up), (0, .5, .16 * up)], np.array([.40, .66, .44]) * wide,
                   np.array([.20, .40, .36]) * wide, bone, tint=TINT, up=(0, 0, up), chevron=.45 * wide, barbs=.2,
                   keel=.25, across=10, rows=6)
    thing = body.build()
    bones = {name: ((0, 0, 0), (0, -.5, 0), None if name == "eye" else "eye")
             for name in ("eye", "lens", "lid top", "lid low")}
    add_glances(Beast(rig(thing, bones)))
    return [thing]


for part in (stalk, burrow, horn, eye):
    grow(part)
