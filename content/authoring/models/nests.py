"""The three stages of a nest: a lit sac in a spiral of ribs. Each stage adds ribs, shells and eggs."""

import math
from dataclasses import dataclass

import numpy as np

from beast import Beast, fall
from chitin import BONE, Body, INK, PLUM, VIOLET, WHITE, grow
from chitin_skin import GLOW_MAGENTA, HORN, SHELL, SKIN, VENT_MAGENTA
from curves import crag, curve
from organs import clutch
from puppet import keyed, rig, wave
from repertoire import way, write_moves

TINT = (INK, VIOLET, PLUM)
FRONT = -math.pi / 2


@dataclass
class Stage:
    age: int
    radius: float
    height: float
    ribs: int
    shells: int
    eggs: int
    gate: float     # half the gap at its front, in radians

    def rib_angle(self, number):
        if not self.gate:
            return FRONT + (number + .5) * math.tau / self.ribs
        return FRONT + self.gate + number * (math.tau - 2 * self.gate) / (self.ribs - 1)


def polar(angle, far, z):
    return np.array((math.cos(angle) * far, math.sin(angle) * far, z))


def mound(body, stage):
    """A skirt of roots that flattens into the ground."""
    rings, radius = [], stage.radius
    for far, z in ((1.65, -.06), (1.4, .03), (1.1, .12), (.85, .24), (.55, .30)):
        ring = np.array([polar(a, radius * far * (1 + .06 * math.sin(stage.ribs * a) * (far > .9)), z * radius)
                         for a in np.linspace(0, math.tau, 26, endpoint=False)])
        ring[:, 2] += crag(ring, radius * .45) * radius * .16 * (far < 1.6)
        rings.append(ring)
    body.grid(rings, SKIN, (INK, VIOLET), "body", wrap=True, v=np.linspace(0, 1, 27))


def rib(body, stage, number):
    a, radius, bone = stage.rib_angle(number), stage.radius, f"rib{number + 1}"
    tall = stage.height * (1 + .10 * math.sin(number * 2.3))
    path = [polar(a - .10, radius * 1.5, -.1), polar(a, radius * 1.24, tall * .22),
            polar(a + .12, radius * 1.12, tall * .52), polar(a + .34, radius * .74, tall * .84),
            polar(a + .8, radius * .30, tall * 1.12)]
    body.tube(path, np.array([.14, .15, .11, .085, .06, 0]) * radius, bone, HORN, (INK, INK, VIOLET, BONE), 6, 11,
              1.3, .35, up=polar(a, 1, 0))
    body.carapace(curve(path, 20)[:16], np.array([.21, .19, .15, .11]) * radius,
                  np.array([.22, .21, .17, .12]) * radius, 2 + stage.age, bone, tint=TINT, up=polar(a, 1, 0),
                  across=4, flare=.4, chevron=radius * .07, keel=.3, arc=190, thick=.2)
    if stage.age > 1:
        middle = curve(path, 11)[5]
        body.horn(middle, middle + polar(a, radius * .5, radius * .3), radius * .075, bone,
                  bend=(0, 0, -radius * .06), sides=5, rows=4)
    return {bone: (tuple(path[0]), tuple(path[2]), "body")}


def armour(body, stage):
    """It grows from the back forwards."""
    radius, height = stage.radius, stage.height
    for i in range(stage.shells):
        a = -FRONT + (i - (stage.shells - 1) / 2) * math.tau / stage.ribs
        for low, high, wide in ((.02, .50, .40), (.38, .80, .32)):
            body.plate([polar(a + .05, radius * (1.16 - low * .2), height * low),
                        polar(a + .12, radius * 1.06, height * (low + high) / 2),
                        polar(a + .2, radius * (1.10 - high * .5), height * high)],
                       np.array([.8, 1, .55]) * wide * radius, np.array([.1, .2, .12]) * radius, "sac",
                       (SHELL, VENT_MAGENTA)[i % 2], TINT, up=polar(a, 1, 0), chevron=radius * .2,
                       barbs=radius * .08, keel=.2)


def add_clips(beast, stage):
    def pose(opened, full, t=0.0, uneven=0.0):
        beast.swell("sac", full)
        for number in range(stage.ribs):
            beast.twist(f"rib{number + 1}", polar(stage.rib_angle(number) + math.pi / 2, 1, 0),
                        opened * (1 + uneven * math.sin(number * 2.7)) + 1.3 * wave(t - number / stage.ribs))

    def grow_up(t):
        beast.swell("body", keyed(t, (0, .6), (.6, 1.04), (1, 1)))
        pose(keyed(t, (0, -6), (.5, 14), (1, 0)), 1)

    beast.clip("grow", 30, grow_up)
    beast.clip("idle", 60, lambda t: pose(1.5 * wave(t), 1 + .035 * wave(t) + .012 * wave(3 * t), t))
    beast.clip("spawn", 18, lambda t: pose(keyed(t, (0, 0), (.22, -5), (.45, 20), (.6, 17), (1, 0)),
                                           keyed(t, (0, 1), (.22, .88), (.42, 1.2), (.7, .95), (1, 1))),
               [(.4, "Spawn"), (.9, "SetAnimFalse")])
    beast.clip("death", 36, lambda t: pose(80 * fall(t, .1, .65), keyed(t, (0, 1), (.1, 1.25), (.4, .45), (1, .4)),
                                           uneven=.15))


def write_nest_moves(beast):
    states = [{"name": clip.capitalize(), "clip": clip, "loops": clip == "idle"} for clip in beast.seconds]
    ways = [way(None, "Death", "Dead", seconds=.05),
            *(way(state, "Spawn", "Spawn", seconds=.05) for state in ("Idle", "Grow")),
            way("Spawn", "Idle"), way("Grow", "Idle")]
    write_moves("nest", [{"name": name, "kind": "Bool"} for name in ("Spawn", "Dead")],
                [{"states": states, "transitions": ways}], beast.events)


def nest(stage):
    body, radius = Body(f"nest{stage.age}"), stage.radius
    mound(body, stage)
    body.tube([(0, 0, .1 * radius), (0, 0, stage.height * .4), (0, 0, stage.height * .82)],
              np.array([.55, .82, .76, .44, 0]) * radius, "sac", GLOW_MAGENTA, WHITE, 15, 11, up=(0, 1, 0),
              repeat=(1, 3 if stage.age == 1 else 5))
    armour(body, stage)
    bones = {"body": ((0, 0, 0), (0, -.5, 0), None), "sac": ((0, 0, .1 * radius), (0, 0, radius), "body")}
    for number in range(stage.ribs):
        bones |= rib(body, stage, number)
    for i in range(stage.eggs):
        at = polar(FRONT + (i - (stage.eggs - 1) / 2) * .55, radius * (1.56 + .06 * math.sin(i * 9)), -.02)
        clutch(body, at, radius * (.32 + .07 * math.sin(i * 5)), GLOW_MAGENTA, TINT, i)
    thing = body.build(ground=True)
    beast = Beast(rig(thing, bones))
    add_clips(beast, stage)
    write_nest_moves(beast)
    return [thing]


# The game shows the last one 1.6 times as large, and its brood still has to find room 4 m from its middle.
for each in (Stage(1, .7, 1.3, 6, 0, 0, 0), Stage(2, 1.12, 2.3, 8, 4, 3, .45), Stage(3, 1.22, 2.9, 11, 7, 6, .52)):
    grow(nest, each)
