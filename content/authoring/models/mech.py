"""The heavy walker: a driver's pod on backward knees, with a gun and a missile pod on each side."""

from framing import girder
from glb import write_glb
from machinery import SIDES, Machine, glazed, gun_pod, missile_pod, moved
from pod import pod
from puppet import keyed, wave
from striding import Gait, Strider

FLOOR = 3.3
HIP, KNEE, ANKLE = (1.0, -.25, 2.75), (1.12, -1.3, 1.7), (1.12, -.15, .5)
WALK, RUN = Gait(2.5, .5, .58, 36, 1), Gait(2.9, .7, .44, 24, 5)      # 2.87 and 6.59 m/s


def hips(m):
    m.part("Hips", (0, HIP[1], HIP[2]))
    m.plate([(-.85, 2.5), (-.95, 2.95), (.35, 2.95), (.55, 2.6), (.2, 2.2), (-.5, 2.2)], 1.1, paint="graphite",
            slope=.15, rim=.08)
    m.plate([(.3, 2.98), (.52, 2.98), (.72, 2.6), (.38, 2.08), (.18, 2.16)], .66, slope=.14, rim=.06)
    m.tube(.24, 1.8, (0, HIP[1], HIP[2]), "steel", "x", 10)
    m.tube(.62, .2, (0, HIP[1], 3.03), "grey", "z", 16)


def torso(m):
    m.part("Torso", (0, HIP[1], 3.1), "Hips")
    pod(m, (0, 0, FLOOR), "Torso")
    m.plate([(-.92, 3.2), (-1.6, 3.35), (-2.05, 3.9), (-2.0, 4.8), (-1.55, 5.25), (-.92, 5.3)], 1.8, slope=.3, rim=.14)
    m.plate([(-1.0, 5.2), (-1.0, 5.38), (-1.55, 5.33), (-1.9, 4.98), (-1.8, 4.9)], .9, paint="accent", bevel=.02)
    m.vent((.9, .12, .6), (0, -2.05, 4.35), (-3, 0, 180), 5)
    m.strut((-.6, -1.5, 5.1), (-.66, -1.75, 6.7), .016, "graphite", 5)
    m.mirrored()
    m.lathe([(.2, 0), (.24, -.35), (.17, -.35), (.15, -.2)], (.42, -1.72, 3.62), "graphite", sides=10, turn=(30, 0, 0))
    m.lathe([(.16, -.26), (.02, -.28)], (.42, -1.72, 3.62), "glow", sides=8, turn=(30, 0, 0))
    m.box((.5, .7, 1.3), (1.25, -.85, 4.4), "graphite", .06, top=(.9, .8))
    girder(m, (1.3, -.85, 4.0), (1.5, -.1, 3.85), (.3, .34), "grey")
    m.rail([(.8, -1.6, 3.8), (1.4, -1.5, 3.45), (1.75, -.7, 3.45)], .08, "rubber")
    m.mirrored(False)
    for side, flip in SIDES:
        gun_pod(m, side, (1.72, .1, 3.85), "Torso", 1.05)
        m.part("Pod" + side, (1.5, -.6, 5.1), "Torso", flip)
        missile_pod(m, (1.5, -.6, 5.4), (1.05, 1.5, .8), 3, 2)
        m.side_spot("Missile" + side, (1.5, .35, 5.4), "Pod" + side)


def leg(m, side, flip):
    x = (KNEE[0], 0, 0)
    m.part("Thigh" + side, HIP, "Hips", flip)
    m.joint(.4, .6, HIP)
    m.plate([(.3, 2.95), (-.05, 3.2), (-.6, 3.05), (-1.4, 2.05), (-1.3, 1.8), (-.95, 1.75), (.25, 2.42)], .66,
            moved(x, .1),
            slope=.13, rim=.09)
    m.plate([(-.05, 2.9), (-.45, 2.9), (-.95, 2.25), (-.75, 2.12), (.0, 2.55)], .06, moved(x, .43), "accent",
            bevel=.015)
    m.piston((KNEE[0] - .36, -.1, 2.4), (KNEE[0] - .36, -.85, 1.35), .085)
    m.part("Shin" + side, KNEE, "Thigh" + side, flip)
    m.joint(.34, .86, KNEE)
    girder(m, KNEE, ANKLE, (.3, .36), "graphite")
    m.plate([(-1.0, 1.72), (-.68, 1.62), (.05, .85), (-.05, .62), (-.4, .55), (-1.2, 1.25)], .64, x, slope=.12, rim=.07)
    m.plate([(-1.45, 2.05), (-1.85, 2.1), (-1.75, 1.55), (-1.35, 1.2), (-1.3, 1.4)], .36, x, "grey", slope=.08, rim=.05)
    m.piston((KNEE[0], -1.45, 1.3), (KNEE[0], -.55, .38), .075)
    m.lamp((.07, .05, .4), (KNEE[0], -.3, 1.235), (43, 0, 0))
    m.part("Foot" + side, ANKLE, "Shin" + side, flip)
    m.joint(.26, .76, ANKLE)
    m.box((.62, .8, .36), (ANKLE[0], ANKLE[1], .2), "graphite", .05, top=(.7, .6))
    for angle, length in ((20, 1.25), (-20, 1.25), (180, .9)):
        at = (ANKLE[0], ANKLE[1], 0)
        m.plate([(.2, 0), (.2, .2), (length, .1), (length + .08, 0)], .42, at, "graphite", turn=(0, 0, angle))
        m.plate([(.28, .14), (.3, .4), (length * .62, .34), (length - .06, .12)], .48, at, slope=.08, rim=.04,
                turn=(0, 0, angle))


def mech():
    m = Machine("mech", fine=.024)
    hips(m)
    torso(m)
    for side, flip in SIDES:
        leg(m, side, flip)
    for side in ("left", "right"):
        m.number(side, (-.95, 5.4), .22, "33")
        m.number(side, (.35, 3.87), .18, "33")
        m.hazard(side, (-.72, 1.12), (.36, .09), stripes=4)
        m.bolts(side, [(-1.1, 2.0), (.1, 2.7), (-.3, .75), (-1.6, 4.7), (-1.7, 4.0)], .03)
        m.line(side, [(-1.3, 5.0), (-1.45, 4.8), (-1.45, 3.6)])
    m.hazard("front", (0, 2.72), (.3, .1), stripes=4)
    return m


def go(walker, t, gait, sway=1.0):
    walker.go(t, gait, sway)
    for side, late in ((".L", 0), (".R", .5)):
        walker.turn("Gun" + side, "x", (2.5 * wave(2 * t - .2) + 2 * wave(t + late)) * sway - gait.lean * sway)


def attack(walker, t):
    """One gun and then the other."""
    for side, sign, start in ((".R", -1, 0), (".L", 1, .3)):
        kick = keyed(t - start, (0, 0), (.1, 1), (.65, 0), (1, 0))
        walker.turn("Torso", "z", 2.5 * kick * sign)
        walker.turn("Torso", "x", -kick)
    for side, start in ((".R", 0), (".L", .3)):
        walker.shift("Gun" + side, (0, keyed(t - start, (0, 0), (.1, .22), (.65, 0), (1, 0)), 0))
    spin(walker, t)


def spin(walker, t):
    for side, _ in SIDES:
        walker.turn("Barrel" + side, "y", 720 * t)


def load(walker, t):
    """With half a step it brings its load to where that belongs, lets it down, waits, and takes it up again."""
    ahead = keyed(t, (.06, 0), (.16, 1), (.7, 1), (.8, 0))
    stepping = keyed(t, (.05, 0), (.11, 1), (.17, 0), (.69, 0), (.75, 1), (.81, 0))
    low = keyed(t, (.22, 0), (.36, 1), (.52, 1), (.66, 0))
    breath = .006 * wave(3 * t)
    walker.shift("Hips", (-.16 * stepping, -.4 * ahead, -.07 * ahead - .42 * low - .05 * stepping + breath))
    walker.turn("Hips", "y", 3 * stepping)
    walker.step(".R")
    walker.step(".L", .8 * ahead, .34 * stepping, -14 * stepping)
    walker.turn("Torso", "x", 3 * ahead + 5 * low - 2 * stepping)
    walker.turn("Torso", "z", keyed(t, (0, 0), (.08, -3), (.2, 5), (.38, 0), (.44, -7), (.5, 0), (.82, -4), (.92, 6), (1, 0)))
    for side, _ in SIDES:
        walker.turn("Gun" + side, "x", 4 * low + 1.5 * wave(2 * t + .2))


def death(walker, t):
    """Its legs fold under it, and it comes down on its belly and one gun."""
    fallen = walker.give_way(t, pitch=4, roll=-16)
    walker.turn("Torso", "x", 9 * fallen)
    walker.turn("Torso", "y", -10 * fallen)
    walker.turn("Torso", "z", -9 * fallen)
    walker.turn("Gun.L", "x", 30 * fallen)
    walker.turn("Gun.R", "x", 3 * fallen)
    walker.lie_down(fallen, L=((.5, -.7, 0), (12, 0), (.3, 1, .8)), R=((-.55, .1, 0), (-25, 0), (-.6, 1, .6)))


puppet = Strider(glazed(mech()), knees=-1)
puppet.record("idle", 144, puppet.idle)
puppet.record("walk", WALK.frames, lambda t: go(puppet, t, WALK))
puppet.record("run", RUN.frames, lambda t: go(puppet, t, RUN))
puppet.record("load", 264, lambda t: load(puppet, t))
puppet.record("turn", 26, lambda t: puppet.mark_time(t, .3))
# With a driver in it the pod keeps still, for the sake of the stomach.
puppet.record("carry", RUN.frames, lambda t: go(puppet, t, RUN._replace(length=2.5, planted=.5), 0))      # 5 m/s
puppet.record("attack", 12, lambda t: attack(puppet, t))
puppet.record("spin", 12, lambda t: spin(puppet, t))
puppet.record("hit", 12, puppet.hit)
puppet.record("death", 44, lambda t: death(puppet, t))
write_glb("mech")
