"""The miner: a hopper on six wheels, with a cutting drum on an arm. Its load is a model of its own."""

import random

from framing import cut_corners, storeys
from glb import write_glb
from hard_export import export
from kit import Model
from machinery import SIDES, Machine, circle, moved
from puppet import Puppet, keyed, wave
from stencils import Stencils

WHEEL, AXLES = .42, (.95, -.05, -1.05)
ARM, DRUM = (0, .9, .95), (0, 2.0, .62)
LOAD = (0, -.6, 1.2)


def wheel(m, at):
    m.lathe([(.26, -.17), (.36, -.18), (.4, -.11), (.4, .11), (.36, .18), (.26, .18), (.24, .1)], at, "rubber", "x", 12)
    m.lathe([(.25, .08), (.22, .17), (.1, .21)], at, "shell", "x", 6)
    for i, (y, z) in enumerate(circle(.4, 12)):
        m.box((.24, .1, .05), moved(at, .04 * (-1) ** i, y, z), "graphite", 0, (-30 * i, 0, 0))


def body(m):
    m.part("Body", (0, 0, .6), "Chassis")
    m.plate([(-1.45, .6), (-1.5, .95), (1.4, .95), (1.45, .7), (1.1, .42), (-1.2, .42)], 1.2, paint="grey", slope=.1,
            rim=.05)
    m.plate([(.35, .9), (.4, 1.62), (.95, 1.58), (1.42, 1.15), (1.45, .9)], 1.05, slope=.18, rim=.08)
    m.box((.66, .42, .04), (0, .68, 1.61), "accent", turn=(-4, 0, 0))
    m.box((.62, .05, .24), (0, 1.19, 1.37), "glass", .01, (47, 0, 0))
    m.box((.46, .06, .04), (0, 1.195, 1.375), "glow", 0, (47, 0, 0))
    m.tube(.06, .14, (.28, .48, 1.7), "glow", "z", 8)
    m.strut((-.3, .45, 1.6), (-.32, .4, 2.4), .01, "graphite", 5)

    def plan(width, depth):
        return cut_corners(width, depth, .2, (0, LOAD[1]))
    storeys(m, [(plan(1.15, 1.4), .95), (plan(1.75, 1.95), 1.62), (plan(1.55, 1.75), 1.62),
                (plan(1.15, 1.35), LOAD[2])], "shell")
    m.mirrored()
    m.box((.2, 1.6, .1), (.83, LOAD[1], 1.64), "accent")
    m.plate([(-1.55, .72), (-1.35, .98), (1.25, .98), (1.5, .72), (1.44, .7), (1.2, .9), (-1.3, .9), (-1.48, .7)], .46,
            (.82, 0, 0))
    m.box((.3, .8, .03), (.84, .78, .985), "accent", .008)
    for y in (-1.05, -.15):
        m.plate([(.6, .98), (.88, 1.6), (.94, 1.58), (.74, .98)], .1, (0, y, 0), "graphite", "y")
    m.mirrored(False)
    m.box((1.3, .2, .1), (0, -1.53, 1.64), "accent")
    m.patch("top", (0, LOAD[1]), (1.0, 1.1), "graphite")


def cutter(m):
    m.part("Arm", ARM, "Body")
    m.mirrored()
    m.plate([(.8, .98), (.9, 1.14), (1.55, 1.1), (2.1, .66), (1.95, .52), (1.48, .88)], .1, (.57, 0, 0), "graphite")
    m.joint(.11, .14, moved(DRUM, .58))
    m.mirrored(False)
    m.plate([(1.6, .92), (1.66, 1.08), (2.05, 1.06), (2.3, .9), (2.02, .98)], 1.04, paint="grey")
    m.part("Drum", DRUM, "Arm")
    m.tube(.22, 1.0, DRUM, "grey", "x", 10)
    for row in range(5):
        for i, (y, z) in enumerate(circle(.27, 5, row * .6)):
            m.box((.1, .12, .16), moved(DRUM, (row - 2) * .2, y, z), "steel", 0, (-72 * i - row * 34.4, 0, 0),
                  top=(.3, .2))


def collector():
    m = Machine("collector", fine=.016)
    m.part("Chassis")
    for y in AXLES:
        m.tube(.08, 1.5, (0, y, WHEEL), axis="x", sides=6)
    body(m)
    cutter(m)
    for side, flip in SIDES:
        for number, y in enumerate(AXLES, 1):
            m.part(f"Wheel{number}{side}", (.84, y, WHEEL), "Chassis", flip)
            wheel(m, (.84, y, WHEEL))
    m.spot("Load", LOAD, "Body")
    stencils = Stencils(m)
    stencils.hazard("back", (0, 1.38), (1.0, .12), ("graphite", "caution"), 8)
    stencils.hazard("top", (0, 1.86), (.9, .2), ("graphite", "caution"))
    for side in ("left", "right"):
        stencils.number(side, (LOAD[1], 1.35), .2, "16")
    return stencils


def load():
    m, dice = Model("collector_load", fine=.012, texture=256), random.Random(4)
    for seed in range(12):
        at = ((seed % 3 - 1) * .33, (seed // 3 - 1.5) * .3, 0)
        m.crystal(dice.uniform(.15, .22), dice.uniform(.6, 1.0), at,
                  (dice.uniform(-15, 15) - at[1] * 40, at[0] * 50, seed * 7), seed=seed)
    return m


def drive(miner, t):
    """The wheels turn once: 2.64 m."""
    miner.shift("Body", (0, 0, .012 * wave(3 * t)))
    miner.turn("Body", "y", .8 * wave(2 * t))
    miner.turn("Arm", "x", -10 + 1.5 * wave(3 * t - .2))
    for side, _ in SIDES:
        for number in range(1, len(AXLES) + 1):
            miner.turn(f"Wheel{number}{side}", "x", 360 * t)


def gather(miner, t):
    miner.turn("Body", "x", 1.2 + .5 * wave(12 * t))
    miner.turn("Arm", "x", keyed(t, (0, -22), (.7, 10), (1, -22)))
    miner.turn("Drum", "x", -1440 * t)


def hit(miner, t):
    miner.turn("Body", "y", keyed(t, (0, 0), (.2, 5), (.6, -2), (1, 0)))


def death(miner, t):
    jolt, sag = keyed(t, (0, 0), (.2, 1), (.5, 0), (1, 0)), keyed(t, (0, 0), (.25, 0), (.55, 1), (1, 1))
    miner.shift("Chassis", (0, 0, .3 * jolt - .14 * sag))
    miner.turn("Body", "y", 9 * sag - 6 * jolt)
    miner.turn("Arm", "x", 10 * sag)
    for side, sign in ((".L", -1), (".R", 1)):
        for number in range(1, len(AXLES) + 1):
            miner.turn(f"Wheel{number}{side}", "y", sign * (14 + 7 * number) * sag)


puppet = Puppet(collector().skinned())
puppet.record("idle", 48, lambda t: puppet.turn("Arm", "x", -4 + wave(t)))
puppet.record("walk", 24, lambda t: drive(puppet, t))
puppet.record("gather", 48, lambda t: gather(puppet, t))
puppet.record("hit", 10, lambda t: hit(puppet, t))
puppet.record("death", 26, lambda t: death(puppet, t))
write_glb("collector")
export(load())
