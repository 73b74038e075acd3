"""The heavy gunner: a broad droid with a rotary cannon on its right shoulder, fed from a drum on its back."""

from mathutils import Vector

from glb import write_glb
from hard_export import skinned
from machinery import SIDES, Machine, moved, rotary_barrels
from puppet import keyed, wave
from striding import Gait, Strider

HIP, KNEE, ANKLE = (.2, 0, 1.0), (.26, .14, .58), (.29, -.02, .15)
SHOULDER, ELBOW = (.52, 0, 1.68), (.64, -.04, 1.3)
CANNON = (.36, -.05, 2.14)
WALK, RUN = Gait(.8, .13, .58, 24, 3), Gait(.92, .22, .4, 17, 10)      # 1.38 and 3.25 m/s


def broad(point):
    return Vector((point.x * (.55 + .45 * min(1, (point.z - 1.2) / .34)), point.y, point.z))


def body(m):
    m.part("Hips", (0, 0, 1.0))
    m.plate([(-.15, .92), (-.17, 1.12), (.15, 1.12), (.12, .88), (-.04, .84)], .34, paint="graphite", slope=.05,
            rim=.025)
    m.plate([(.11, .86), (.14, 1.12), (.21, 1.1), (.18, .9), (.13, .76)], .2, slope=.04, rim=.02)
    m.part("Torso", (0, 0, 1.14), "Hips")
    for z in (1.14, 1.19, 1.24):
        m.tube(.18, .04, (0, 0, z), "rubber", "z", 10)
    m.plate([(-.18, 1.24), (-.27, 1.5), (-.25, 1.82), (-.1, 1.92), (.06, 1.8), (.25, 1.74), (.33, 1.56), (.24, 1.34),
             (.12, 1.22)],
            .86, slope=.15, rim=.05, shape=broad, bevel=.014)
    m.plate([(.2, 1.3), (.33, 1.5), (.35, 1.58), (.3, 1.68), (.2, 1.68)], .24, paint="graphite", slope=.04, rim=.02)
    m.lamp((.1, .02, .03), (0, .345, 1.56))
    m.mirrored()
    m.vent((.11, .03, .1), (.21, .29, 1.65), (24, 0, 0), 3)
    m.mirrored(False)
    m.tube(.27, .5, (0, -.44, 1.6), "grey", "x", 14, .03)
    m.tube(.28, .2, (0, -.44, 1.6), "accent", "x", 14)
    m.joint(.16, .54, (0, -.44, 1.6))
    m.hose([(.24, -.46, 1.76), (.38, -.5, 1.95), (.36, -.34, 2.1)], .05, "caution", 4, 6)
    m.box((.14, .2, .26), (CANNON[0], -.08, 1.93), "graphite")
    m.part("Head", (0, .08, 1.78), "Torso")
    m.plate([(-.04, 1.76), (-.05, 1.93), (.04, 1.99), (.18, 1.96), (.26, 1.86), (.24, 1.75)], .25, slope=.06, rim=.03)
    m.plate([(.14, 1.82), (.14, 1.89), (.255, 1.895), (.28, 1.86), (.27, 1.82)], .22, paint="glass", slope=.03,
            rim=.01, bevel=.004)
    m.box((.16, .01, .016), (0, .28, 1.855), "glow", 0)


def cannon(m):
    m.part("Cannon", CANNON, "Torso")
    m.plate([(-.34, -.07), (-.36, .07), (-.24, .14), (.24, .14), (.4, .07), (.4, -.08), (.2, -.13), (-.2, -.13)], .26,
            CANNON,
            slope=.05, rim=.03)
    m.box((.17, .44, .025), moved(CANNON, z=.142), "accent")
    m.joint(.08, .29, moved(CANNON, z=-.04))
    m.part("Barrels", moved(CANNON, y=.4), "Cannon")
    rotary_barrels(m, moved(CANNON, y=.38), .09, .72)
    m.spot("Muzzle", moved(CANNON, y=1.14), "Cannon")


def arm(m, side, flip):
    m.part("UpperArm" + side, SHOULDER, "Torso", flip)
    m.joint(.1, .2, SHOULDER)
    m.plate([(-.19, 1.58), (-.21, 1.76), (-.12, 1.89), (.12, 1.89), (.21, 1.76), (.19, 1.58), (0, 1.52)], .32,
            (.62, 0, 0),
            "accent", slope=.09, rim=.055)
    m.strut(moved(SHOULDER, .08), ELBOW, .07, "graphite")
    m.part("LowerArm" + side, ELBOW, "UpperArm" + side, flip)
    m.joint(.08, .18, ELBOW)
    m.plate([(-.08, -.06), (-.02, .1), (.36, .09), (.4, -.08), (.06, -.14)], .23, ELBOW, slope=.05, rim=.03,
            turn=(-35, 0, 0))
    m.box((.16, .17, .16), moved(ELBOW, 0, .38, -.27), "graphite", .03, (-35, 0, 0))


def leg(m, side, flip):
    m.part("Thigh" + side, HIP, "Hips", flip)
    m.joint(.1, .18, HIP)
    m.plate([(-.11, .98), (-.04, 1.07), (.14, 1.02), (.24, .7), (.17, .62), (.02, .63)], .24, (.27, 0, 0), slope=.06,
            rim=.03)
    m.part("Shin" + side, KNEE, "Thigh" + side, flip)
    m.joint(.085, .2, KNEE)
    m.plate([(.19, .46), (.2, .66), (.27, .67), (.31, .58), (.26, .46)], .17, (KNEE[0], 0, 0), "accent", slope=.035,
            rim=.02)
    m.plate([(.0, .54), (-.12, .42), (-.14, .2), (.11, .17), (.22, .44), (.16, .52)], .27, (.28, 0, 0), slope=.07,
            rim=.035)
    m.piston((.28, -.05, .56), (.29, -.17, .15), .025)
    m.part("Foot" + side, ANKLE, "Shin" + side, flip)
    m.joint(.06, .2, ANKLE)
    m.plate([(-.21, 0), (-.2, .08), (-.08, .15), (.08, .15), (.28, .07), (.3, 0)], .25, (ANKLE[0], 0, 0), "graphite",
            slope=.04, rim=.02)
    m.plate([(.06, .14), (.11, .17), (.26, .1), (.29, .05), (.14, .06)], .2, (ANKLE[0], 0, 0), slope=.03, rim=.012)


def repeater():
    m = Machine("repeater", fine=.01)
    body(m)
    cannon(m)
    for side, flip in SIDES:
        arm(m, side, flip)
        leg(m, side, flip)
    for side in ("left", "right"):
        m.number(side, (0, 1.73), .1, "08", "shell")
        m.line(side, [(-.06, .4), (.04, .4), (.06, .36), (.04, .24)])
        m.bolts(side, [(.14, .72), (.0, .98), (.13, .44), (.28, 2.14), (-.26, 2.14)], .01)
    return m


def go(gunner, t, gait):
    gunner.go(t, gait)
    gunner.turn("Cannon", "x", 2 * wave(2 * t - .2) - gait.lean)
    for side, late in ((".L", 0), (".R", .5)):
        gunner.turn("UpperArm" + side, "x", (22 + gait.lean) * wave(t + late + .25))
        gunner.turn("LowerArm" + side, "x", -gait.lean * 3 + 14 * wave(t + late + .2))


def aim(gunner, kick=0.0, spun=0.0):
    """It leans into the recoil, with its fists up."""
    gunner.turn("Torso", "x", 7 - 3 * kick)
    gunner.turn("Torso", "z", -2 * kick)
    gunner.turn("Head", "x", -6)
    gunner.turn("Cannon", "x", -7 + 2 * kick)
    gunner.shift("Cannon", (0, .06 * kick, 0))
    gunner.turn("Barrels", "y", 180 * spun)
    for side, sign in ((".L", -1), (".R", 1)):
        gunner.turn("UpperArm" + side, "x", -12)
        gunner.turn("LowerArm" + side, "z", 18 * sign)
        gunner.turn("LowerArm" + side, "x", -40)


def death(gunner, t):
    """It falls on its knees and then on its face, with its gun ahead of it."""
    fallen = gunner.give_way(t, ahead=.72, pitch=74)
    gunner.turn("Torso", "x", 10 * fallen)
    gunner.turn("Cannon", "x", -80 * fallen)
    gunner.turn("Head", "x", -30 * fallen)
    gunner.turn("Head", "z", 25 * fallen)
    gunner.turn("UpperArm.L", "y", -118 * fallen)
    gunner.turn("UpperArm.L", "z", -18 * fallen)
    gunner.turn("UpperArm.R", "y", 28 * fallen)
    for side in (".L", ".R"):
        gunner.turn("LowerArm" + side, "x", 40 * fallen)
    gunner.lie_down(fallen, L=((.05, 0, 0), (10, 120), (.6, -.3, -.3)), R=((-.16, -.2, 0), (-35, 115), (-1, -.2, .2)))


puppet = Strider(skinned(repeater()), knees=1)
puppet.record("idle", 120, puppet.idle)
puppet.record("walk", WALK.frames, lambda t: go(puppet, t, WALK))
puppet.record("run", RUN.frames, lambda t: go(puppet, t, RUN))
puppet.record("turn", 16, lambda t: puppet.mark_time(t, .13))
puppet.record("brace", 48, lambda t: puppet.brace(t, .2))
puppet.record("aim", 2, lambda t: aim(puppet))
puppet.record("attack", 4, lambda t: aim(puppet, keyed(t, (0, 0), (.25, 1), (1, 0)), t))
puppet.record("hit", 11, puppet.hit)
puppet.record("death", 36, lambda t: death(puppet, t))
write_glb("repeater")
