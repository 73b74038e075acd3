"""The foot soldier and its clips. It is made standing straight, with hanging arms."""

from mathutils import Vector

from glb import write_glb
from hard_export import skinned
from kit import Model
from puppet import keyed, stride, wave
from soldier import Soldier

GRIP = (.262, .05, .84)


def carbine(m):
    """The rifle as a soldier carries it: same silhouette, a tenth of the triangles. It points at the ground."""
    x, y, z = GRIP

    def side(outline, width, paint, **more):
        m.plate([(y + b, z - a) for a, b in outline], width, (x, 0, 0), paint, **more)
    side([(-.13, .02), (-.12, .085), (.20, .085), (.23, .06), (.23, .02)], .058, "shell", slope=.012, rim=.008)
    side([(-.12, -.005), (-.12, .03), (.42, .03), (.40, .005), (.10, -.01)], .044, "graphite", bevel=0)
    side([(.24, .05), (.24, .085), (.40, .085), (.43, .06), (.43, .05)], .05, "shell", bevel=.004)
    side([(.22, .028), (.22, .052), (.425, .052), (.425, .028)], .036, "glow", bevel=0)
    side([(-.02, .0), (.015, .0), (-.01, -.10), (-.05, -.10)], .034, "rubber", bevel=0)
    side([(.09, .0), (.15, .0), (.165, -.12), (.105, -.12)], .032, "grey", bevel=.004)
    side([(-.12, .03), (-.12, .065), (-.27, .06), (-.28, -.05), (-.24, -.05), (-.235, .025)], .034, "graphite",
         bevel=.004)
    m.tube(.02, .16, (x, y + .045, z - .50), "graphite", "z", 8)
    m.box((.03, .035, .08), (x, y + .105, z - .04), "graphite", .004)
    m.spot("Muzzle", (x, y + .045, z - .59), "Rifle", turn=(-90, 0, 0))


def droid():
    m = Model("droid", fine=.007)
    m.part("Hips", (0, 0, .95))
    m.plate([(-.085, .90), (-.10, 1.00), (-.06, 1.05), (.06, 1.05), (.095, .99), (.05, .86), (-.03, .85)], .20,
            paint="graphite", slope=.03, rim=.015)
    m.plate([(.055, .90), (.085, 1.00), (.115, 1.00), (.095, .90), (.060, .83)], .13, slope=.03, rim=.012)
    m.mirrored()
    m.plate([(-.075, .93), (-.085, 1.03), (.075, 1.03), (.085, .95), (.02, .90)], .045, (.135, 0, 0), slope=.018,
            rim=.014)
    m.mirrored(False)

    m.part("Torso", (0, 0, 1.05), "Hips")
    m.tube(.088, .16, (0, 0, 1.10), "rubber", "z", 10)
    for z in (1.065, 1.105, 1.145):
        m.tube(.104, .018, (0, 0, z), "graphite", "z", 10, .003)
    m.mirrored()
    m.hose([(.085, .060, 1.02), (.120, .080, 1.10), (.100, .060, 1.19)], .016, steps=3, sides=6)
    m.mirrored(False)

    def chest(p):      # narrow waist, broad shoulders
        return Vector((p.x * (0.66 + 0.34 * min(1, (p.z - 1.15) / 0.24)), p.y, p.z))
    m.plate([(-.10, 1.17), (-.135, 1.34), (-.12, 1.48), (-.06, 1.545), (.05, 1.54), (.125, 1.46), (.150, 1.37),
             (.11, 1.24), (.055, 1.16)],
            .43, slope=.085, rim=.032, shape=chest, bevel=.010)
    m.plate([(.10, 1.215), (.150, 1.33), (.160, 1.365), (.135, 1.43), (.10, 1.43), (.10, 1.30)], .135, paint="graphite",
            slope=.03, rim=.012)
    m.lamp((.052, .016, .012), (0, .152, 1.392), (15, 0, 0))
    m.box((.20, .17, .035), (0, -.01, 1.545), "graphite", .008, top=(.75, .8))
    # pack
    m.plate([(-.12, 1.20), (-.215, 1.23), (-.235, 1.46), (-.19, 1.54), (-.10, 1.52)], .23, paint="accent", slope=.035,
            rim=.02)
    m.vent((.13, .02, .10), (0, -.232, 1.36), (-4, 0, 180), 4)
    m.strut((.085, -.19, 1.50), (.095, -.215, 1.86), .0045, "graphite", 5)
    m.mirrored()
    m.tube(.030, .20, (.125, -.175, 1.36), "graphite", "z", 8)
    m.mirrored(False)

    m.part("Head", (0, 0, 1.57), "Torso")
    # Long enough to stay in the coarsest level, where the head would hang in the air.
    m.tube(.045, .17, (0, 0, 1.555), "rubber", "z", 8)
    m.plate([(-.085, 1.625), (-.115, 1.71), (-.095, 1.79), (-.03, 1.835), (.045, 1.825), (.100, 1.775), (.115, 1.70),
             (.085, 1.625), (.03, 1.60)],
            .168, slope=.052, rim=.026, bevel=.008)
    m.plate([(.03, 1.690), (.03, 1.752), (.104, 1.762), (.130, 1.722), (.122, 1.690)], .150, paint="glass", slope=.030,
            rim=.010, bevel=.004)
    m.box((.108, .006, .0095), (0, .1285, 1.722), "glow", 0)
    m.plate([(.070, 1.610), (.082, 1.675), (.124, 1.675), (.112, 1.620)], .085, paint="graphite", slope=.02, rim=.008)
    m.plate([(-.10, 1.795), (-.03, 1.850), (.05, 1.840), (.085, 1.800), (.04, 1.79)], .075, paint="accent", bevel=.004)
    m.mirrored()
    m.tube(.033, .022, (.086, -.010, 1.705), "graphite", "x", 10)
    m.mirrored(False)
    m.spot("Eyes", (0, .11, 1.722), "Head")

    for letter, flip in (("R", False), ("L", True)):
        m.part("UpperArm." + letter, (.262, 0, 1.465), "Torso", flip)
        m.joint(.052, .085, (.240, 0, 1.465))
        m.plate([(-.085, 1.40), (-.095, 1.50), (-.055, 1.565), (.055, 1.565), (.095, 1.50), (.085, 1.40), (.0, 1.375)],
                .138, (.296, 0, 0),
                "accent", slope=.040, rim=.026)
        m.plate([(-.040, 1.20), (-.046, 1.42), (.046, 1.42), (.040, 1.20)], .088, (.266, 0, 0), "graphite", slope=.016,
                rim=.010)
        m.part("LowerArm." + letter, (.262, 0, 1.175), "UpperArm." + letter, flip)
        m.joint(.041, .086, (.264, 0, 1.175))
        m.plate([(-.058, 1.125), (-.070, 1.05), (-.048, .93), (.040, .93), (.056, 1.05), (.046, 1.150), (-.02, 1.165)],
                .118, (.266, 0, 0),
                slope=.026, rim=.016)
        m.plate([(-.030, .90), (-.034, .95), (.034, .95), (.030, .90)], .062, (.264, 0, 0), "rubber", bevel=.004)
        m.part("Hand." + letter, (.262, 0, .91), "LowerArm." + letter, flip)
        m.box((.066, .060, .075), (.262, .004, .865), "graphite", .012)
        m.box((.058, .034, .045), (.262, .030, .835), "graphite", .008)

        m.part("Thigh." + letter, (.108, 0, .93), "Hips", flip)
        m.joint(.058, .095, (.112, 0, .93))
        m.plate([(-.070, .60), (-.078, .86), (.045, .90), (.088, .84), (.074, .62), (.03, .555), (-.04, .555)], .150,
                (.122, 0, 0), slope=.040, rim=.020)
        m.plate([(-.052, .52), (-.052, .62), (.046, .62), (.046, .52)], .080, (.116, 0, 0), "graphite", bevel=.004)
        m.piston((.118, -.082, .80), (.118, -.062, .55), .013)
        m.part("Shin." + letter, (.116, 0, .51), "Thigh." + letter, flip)
        m.joint(.050, .100, (.116, 0, .51))
        m.plate([(.030, .425), (.026, .56), (.062, .575), (.090, .53), (.082, .43)], .100, (.116, 0, 0),
                "accent" if letter == "L" else "shell", slope=.02, rim=.012)
        m.plate([(-.062, .44), (-.082, .34), (-.050, .15), (.040, .14), (.074, .34), (.070, .455), (.0, .475)], .138,
                (.118, 0, 0), slope=.038, rim=.020)
        m.hose([(.116, -.055, .48), (.116, -.090, .40), (.116, -.060, .18)], .014, steps=3, sides=6)
        m.part("Foot." + letter, (.116, 0, .10), "Shin." + letter, flip)
        m.joint(.036, .090, (.116, -.005, .105))
        m.plate([(-.095, .0), (-.100, .05), (-.04, .105), (.045, .105), (.165, .052), (.180, .0)], .104, (.116, 0, 0),
                "graphite", slope=.020, rim=.012)
        m.plate([(.020, .098), (.055, .120), (.150, .070), (.172, .035), (.10, .045)], .086, (.116, 0, 0), slope=.016,
                rim=.008)
    m.part("Rifle", GRIP, "Hand.R")
    carbine(m)

    m.number("back", (0, 1.475), .035, "07")
    m.line("front", [(-.115, 1.475), (-.06, 1.475), (-.045, 1.45)])
    m.line("front", [(.115, 1.475), (.06, 1.475), (.045, 1.45)])
    for side in ("left", "right"):
        m.line(side, [(-.07, .33), (-.02, .33), (.0, .30), (.0, .20)])
        m.line(side, [(-.06, .76), (.0, .76), (.02, .73), (.02, .62)])
        m.bolts(side, [(.05, .40), (-.05, .40), (.06, .82), (-.055, .82)], .006)
        m.line(side, [(-.05, 1.50), (.05, 1.50)])
    return m


def stand(droid, sink=.03):
    droid.shift("Hips", (0, 0, -sink))
    droid.step(".L", .1, 0, out=.04, yaw=8)
    droid.step(".R", -.1, 0, out=.05, yaw=-16)


def carry(droid, raised, kick=0.0):
    """Between holding the rifle low across the chest, at 0, and aiming straight ahead, at 1."""
    twist = 6 + 20 * raised
    droid.turn("Torso", "z", -twist - 3 * kick)
    droid.turn("Head", "z", twist)
    droid.turn("Head", "x", 7 * raised)
    grip = Vector((-.12, -.24, 1.19)).lerp((-.12, -.29, 1.40), raised) + Vector((-.02, .045, 0)) * kick
    droid.hold(grip, yaw=48 - 22 * raised, pitch=20 * (1 - raised) - 5 * kick)


def idle(droid, t):
    stand(droid, .03 + .004 * wave(t * 2))
    droid.turn("Torso", "x", 1 + wave(t * 2 - .1))
    carry(droid, 0)
    droid.turn("Head", "z", keyed(t, (0, 0), (.12, 0), (.22, 26), (.42, 26), (.56, -20), (.76, -20), (.86, 0), (1, 0)))


def brace(droid, t):
    """How it stands while it shoots: a foot ahead, and its weight low between the two."""
    droid.shift("Hips", (.01 * wave(t), .02, -.105 - .005 * wave(2 * t)))
    droid.step(".L", .21, 0, out=.05, yaw=6)
    droid.step(".R", -.2, .022, out=.08, pitch=9, yaw=-34)
    droid.turn("Torso", "x", 6)
    carry(droid, 1)


def go(droid, t, length, lift, planted, sink, lean):
    """One cycle is two steps; the hips are lowest when the legs are apart, or in a run when a foot lands."""
    bob = -.022 * wave(2 * t + .25) if planted > .5 else -.035 * wave(2 * t - .08)
    droid.shift("Hips", (.016 * wave(t), 0, bob - sink))
    droid.turn("Hips", "z", -4 * wave(t + .25))
    for side, late in ((".L", 0), (".R", .5)):
        ahead, up = stride(t + late, length, lift, planted)
        back = -ahead / length * 2
        heel = max(0, back - .3) / .7
        droid.step(side, ahead - lean * .006, up + .075 * heel ** 2, out=-.015,
                   pitch=32 * heel ** 2 + 14 * min(0, back) + up * 110)
    droid.turn("Torso", "x", lean)
    droid.turn("Torso", "z", 8 * wave(t + .25))
    carry(droid, lean * .015)
    droid.turn("Head", "x", -lean * .8)


def mark_time(droid, t):
    """Its steps while it turns on the spot."""
    droid.shift("Hips", (.016 * wave(t), 0, -.045 - .012 * wave(2 * t + .25)))
    for side, late, ahead in ((".L", 0, .05), (".R", .5, -.05)):
        _, up = stride(t + late, .001, .09, .55)
        droid.step(side, ahead, up, out=.03, pitch=up * 160)
    droid.turn("Torso", "x", 2)
    carry(droid, 0)


def aim(droid, kick):
    stand(droid, .05)
    droid.turn("Torso", "x", -2 * kick)
    carry(droid, 1, kick)


def hit(droid, t, raised=0):
    """Who aims keeps turning its torso to the target, so there the blow shows in its rifle."""
    blow = keyed(t, (0, 0), (.18, 1), (1, 0))
    stand(droid, .03 + .03 * blow)
    droid.turn("Torso", "x", -15 * blow)
    droid.turn("Torso", "y", 5 * blow)
    carry(droid, max(raised, .35 * blow), 3 * raised * blow)
    droid.turn("Head", "x", -14 * blow)


def death(droid, t):
    """Thrown back, its knees give: it sits down, rolls onto its back, and lies there at 0.7."""
    fall = min(1, max(0, (t - .06) / .64)) ** 2
    bounce = keyed(t, (0, 0), (.7, 0), (.78, 1), (.9, 0), (1, 0))
    droid.shift("Hips", (0, .62 * fall ** .8, -.03 - .76 * fall ** .7 + .04 * bounce))
    droid.turn("Hips", "x", -82 * fall ** 1.7)
    droid.step(".L", .1 + .04 * fall, .02 * fall, out=.04 + .1 * fall, pitch=-60 * fall, yaw=8 + 25 * fall)
    droid.step(".R", -.1 + .04 * fall, 0, out=.05 + .06 * fall, pitch=-20 * fall, yaw=-16)
    droid.turn("Torso", "x", keyed(t, (0, 0), (.12, -20), (.5, 16), (.74, -2), (1, 0)))
    carry(droid, 0)
    droid.let_go(keyed(t, (0, 0), (.12, .3), (.72, 1), (1, 1)), {".L": -62, ".R": 30})
    droid.turn("Head", "x", keyed(t, (0, 0), (.12, -22), (.55, 22), (.8, -16), (1, -16)))
    droid.turn("Head", "z", keyed(t, (0, 0), (.7, 0), (1, 38)))


puppet = Soldier(skinned(droid()))
puppet.record("idle", 120, lambda t: idle(puppet, t))
puppet.record("walk", 22, lambda t: go(puppet, t, .76, .09, .58, .055, 3))      # 1.43 m/s
puppet.record("run", 16, lambda t: go(puppet, t, .86, .26, .34, .085, 13))      # 3.8 m/s
puppet.record("turn", 14, lambda t: mark_time(puppet, t))
puppet.record("brace", 48, lambda t: brace(puppet, t))
puppet.record("aim", 2, lambda t: aim(puppet, 0))
puppet.record("shoot", 6, lambda t: aim(puppet, keyed(t, (0, 0), (1 / 6, 1), (1, 0))))
puppet.record("hit", 11, lambda t: hit(puppet, t))
puppet.record("flinch", 11, lambda t: hit(puppet, t, 1))
puppet.record("death", 32, lambda t: death(puppet, t))
write_glb("droid")
