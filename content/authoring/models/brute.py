"""The alien that breaks walls."""

import math

from mathutils import Matrix

from beast import STEP, STRIKE, Beast, rotation, wind_up
from chitin import Body, INK, PLUM, TUSK, VIOLET, WHITE, blend, grow
from chitin_skin import EYE_MAGENTA, GLOW_MAGENTA, HORN, SHELL, SKIN, VENT_MAGENTA
from puppet import keyed, rig, stride, wave
from repertoire import write_unit_moves


def lumber(armature):
    """A heavy two-legged walk, an overhead smash with both arms, and a fall on its face."""
    puppet = Beast(armature)

    def stand(walk=None, length=1.0, planted=.6, degrees=0):
        for side, late in ((".L", 0), (".R", .5)):
            ankle = puppet.tail["shin" + side].copy()
            pitch = 0
            if walk is not None:
                ahead, up = stride(walk + late, length, .30, planted)
                ankle = rotation("Z", -stride(walk + late, degrees, 0, planted)[0]) @ ankle
                ankle.y, ankle.z = ankle.y - ahead, ankle.z + up + max(0, -ahead) * .10
                pitch = 34 * max(0, -ahead) + 40 * up
            puppet.reach("thigh" + side, "shin" + side, ankle, pole=(0, -1, .15))
            joint, goal = puppet.head["foot" + side], puppet.motion("shin" + side) @ puppet.head["foot" + side]
            puppet.moved["foot" + side] = Matrix.Translation(goal - joint)
            puppet.turn("foot" + side, "x", pitch)

    def walk(t):
        swing = math.sin(2 * math.pi * (t + .08))
        puppet.shift("body", (.07 * math.cos(2 * math.pi * (t - .05)), 0,
                              -.10 + .055 * math.cos(4 * math.pi * t + .6)))
        puppet.turn("body", "y", 3 * swing)
        stand(t)
        puppet.turn("chest", "z", -8 * swing)
        puppet.turn("chest", "x", 3 + 2 * math.sin(4 * math.pi * t))
        puppet.turn("head", "z", 6 * swing)
        for side, sign in ((".L", 1), (".R", -1)):
            puppet.turn("arm" + side, "x", -20 * sign * swing)
            puppet.turn("forearm" + side, "x", -9 - 10 * sign * math.sin(2 * math.pi * t - .5))
            puppet.turn("hand" + side, "x", 6 * sign * swing)

    def attack(t):
        """Both fists go up slowly, hang for a moment, and land at 0.5."""
        raise_arms = keyed(t, (0, 0), (.32, 118), (.40, 124), (.5, 22), (.68, 18), (1, 0))
        bow = keyed(t, (0, 0), (.36, -16), (.5, 26), (.68, 24), (1, 0))
        puppet.shift("body", (0, -.25 * keyed(t, (0, 0), (.36, -.4), (.5, 1), (.68, 1), (1, 0)),
                              -.15 * keyed(t, (0, 0), (.36, .1), (.5, 1), (.68, 1), (1, 0))))
        puppet.turn("body", "x", bow * .3)
        stand()
        puppet.turn("chest", "x", bow)
        puppet.turn("head", "x", -bow * .8)
        for side, sign in ((".L", 1), (".R", -1)):
            puppet.turn("pauldron" + side, "y", -sign * raise_arms * .16)
            puppet.turn("arm" + side, "x", -raise_arms)
            puppet.turn("forearm" + side, "x", -raise_arms * .25)

    def swing_arms(forwards, outwards):
        for side, sign in ((".L", 1), (".R", -1)):
            puppet.turn("arm" + side, "x", -forwards)
            puppet.turn("arm" + side, "y", -sign * outwards)

    def idle(t):
        puppet.shift("body", (0, 0, -.04 + .025 * wave(t)))
        stand()
        puppet.turn("chest", "x", -2 * wave(t - .1))
        puppet.turn("head", "z", 7 * wave(t + .3))
        swing_arms(3 * wave(t - .2), 0)

    def hit(t):
        blow = keyed(t, (0, 0), (.2, 1), (1, 0))
        puppet.shift("body", (0, .14 * blow, -.06 * blow))
        stand()
        puppet.turn("chest", "x", -13 * blow)
        puppet.turn("chest", "z", 9 * blow)
        puppet.turn("head", "x", -14 * blow)
        swing_arms(16 * blow, 10 * blow)

    def death(t):
        """A last roar; it hits the ground at 0.72."""
        roar = keyed(t, (0, 0), (.2, 1), (.3, 1), (.55, 0), (1, 0))
        fall = min(1, max(0, (t - .3) / .42)) ** 2 - keyed(t, (0, 0), (.72, 0), (.8, .06), (.9, 0), (1, 0))
        puppet.shift("body", (0, .1 * roar - .55 * fall, -.62 * fall))
        puppet.turn("body", "x", 58 * fall)
        stand()
        puppet.turn("chest", "x", -24 * roar + 16 * fall)
        puppet.turn("head", "x", -24 * roar - 48 * fall)
        swing_arms(30 * roar + 8 * fall, 28 * roar + 26 * fall)
        for side in (".L", ".R"):
            puppet.turn("forearm" + side, "x", 12 * fall)

    def run(t):
        """A charge: head down, the fists pumping."""
        puppet.shift("body", (.06 * wave(t + .2), -.08, -.2 - .07 * wave(2 * t - .1)))
        puppet.turn("body", "x", 8)
        stand(t, 1.1, .45)
        puppet.turn("chest", "z", -12 * wave(t + .2))
        puppet.turn("chest", "x", 8 + 3 * wave(2 * t - .2))
        puppet.turn("head", "x", -14)
        for side, sign in ((".L", 1), (".R", -1)):
            puppet.turn("arm" + side, "x", -14 + 30 * sign * wave(t + .2))
            puppet.turn("forearm" + side, "x", -42 + 14 * sign * wave(t + .1))

    def turn(t):
        puppet.shift("body", (.06 * wave(t), 0, -.08))
        stand(t, 0, degrees=40)
        swing_arms(8, 4 * wave(t))

    def swipe(t):
        """One fist, from far behind the shoulder."""
        rear, blow = wind_up(t, .5)
        puppet.shift("body", (0, .12 * rear - .3 * blow, -.1 * rear - .16 * blow))
        stand()
        puppet.turn("chest", "z", 32 * blow - 36 * rear)
        puppet.turn("head", "z", 26 * rear - 24 * blow)
        puppet.turn("arm.R", "x", 30 * rear - 78 * blow)
        puppet.turn("arm.R", "y", 50 * rear)
        puppet.turn("forearm.R", "x", -60 * rear)
        puppet.turn("arm.L", "x", 20 * blow - 35 * rear)

    def block(t):
        puppet.shift("body", (0, .1, -.2 + .015 * wave(t)))
        stand()
        puppet.turn("chest", "x", 6)
        puppet.turn_both("arm", "z", -40)
        puppet.turn_both("arm", "x", -52)
        puppet.turn_both("forearm", "x", -88)

    def roar(t):
        loud = keyed(t, (0, 0), (.25, 1), (.75, 1), (1, 0))
        puppet.shift("body", (0, 0, -.12 * loud))
        stand()
        puppet.turn("chest", "x", -20 * loud)
        puppet.turn("head", "z", 9 * loud * wave(4 * t))
        swing_arms(30 * loud, 42 * loud)
        puppet.turn_both("forearm", "x", -65 * loud)

    def birth(t):
        """Heaves itself out of the ground."""
        roar(t)
        puppet.carry_off(Matrix.Translation((0, 0, keyed(t, (0, -2.6), (.6, 0), (1, 0)))))

    steps = [(.02, STEP), (.52, STEP)]
    puppet.clip("idle", 64, idle)
    puppet.clip("hit", 13, hit)
    puppet.clip("death", 28, death, [(.72, STEP)])
    puppet.clip("walk", 30, walk, steps, covers=1.0 / .6)
    puppet.clip("run", 24, run, steps, covers=1.1 / .45)
    puppet.clip("turn", 24, turn, covers=40 / .6)
    puppet.clip("attack", 40, attack, [(.48, STRIKE)])
    puppet.clip("swipe", 40, swipe, [(.48, STRIKE)])
    puppet.clip("block", 24, block)
    puppet.clip("warn", 40, roar)
    puppet.clip("birth", 20, birth)
    write_unit_moves("brute", puppet, 2.3, ["chest"])
    return armature


def brute():
    """Three metres of shoulders. The chest is a lantern behind ribs; the back is all shield."""
    body = Body("brute")
    shell, limb = (INK, VIOLET, PLUM), (INK, VIOLET)
    glow = GLOW_MAGENTA
    body.tube([(0, .10, 1.15), (0, .08, 1.55), (0, -.08, 2.05), (0, -.22, 2.45)], [.26, .36, .50, .50, .3],
              blend(["body", "chest", "chest"], 7), glow, WHITE, 12, 7, flat=.9, up=(0, -1, 0), repeat=(2, 3))
    body.tube([(0, .10, 1.02), (0, .08, 1.42)], [.2, .42, .43, .36], "body", SKIN, INK, 9, 4, up=(0, -1, 0))
    body.carapace([(0, -.62, 2.62), (0, -.1, 2.78), (0, .42, 2.45), (0, .62, 1.85), (0, .45, 1.2)],
                  [.50, .86, .98, .78, .42], [.20, .32, .36, .34, .22], 5, ["chest"] * 4 + ["body"],
                  (SHELL, VENT_MAGENTA), tint=shell, chevron=.20, barbs=.16, across=10, flare=.3,
                  arc=165)
    body.plate([(0, -1.22, 2.02), (0, -1.0, 2.26), (0, -.62, 2.42)], [.13, .27, .36], [.10, .24, .26], "head",
               tint=shell,
               chevron=.12, barbs=.1, keel=.3)
    body.tube([(0, -1.12, 1.98), (0, -.5, 2.2)], [.08, .24, .24], "head", SKIN, INK, 8, 4)
    body.plate([(0, -1.20, 1.93), (0, -.95, 1.90), (0, -.62, 2.05)], [.11, .21, .25], [.07, .13, .14], "head",
               tint=limb, up=(0, 0, -1),
               keel=.3, across=6)
    bones = {"body": ((0, .1, 1.2), (0, .1, 1.5), None), "chest": ((0, .08, 1.5), (0, -.2, 2.4), "body"),
             "head": ((0, -.55, 2.25), (0, -1.2, 2.0), "chest")}
    with body.both_sides():
        body.orb((.205, -1.12, 2.05), .085, "head", EYE_MAGENTA, look=(.55, -.8, .1), sides=11, rows=4)
        body.orb((.30, -.92, 2.14), .06, "head", EYE_MAGENTA, look=(.8, -.6, .1), sides=11, rows=4)
        body.mandible((.13, -1.08, 1.95), (.04, -1.40, 1.70), .075, "head", spread=.13)
        body.horn((.22, -.78, 2.42), (.42, -1.22, 2.78), .085, "head", bend=(.12, .02, .04), sides=6, rows=6)
        for i in range(4):                                     # the cage around the light
            z, wide = 2.22 - .22 * i, .66 - .07 * i
            body.tube([(wide, .05, z + .12), (wide * .96, -.42 + .05 * i, z + .02),
                       (wide * .5, -.74 + .09 * i, z - .08),
                       (.05, -.72 + .09 * i, z - .16)], [.07, .085, .07, .05, 0], "chest", HORN, TUSK, 6,
                       8, 1.3, .25)
        body.plate([(.50, -.14, 2.62), (.95, -.14, 2.72), (1.42, -.12, 2.30)], [.36, .50, .44],
                   [.16, .26, .22], "pauldron.L",
                   tint=shell, chevron=.16, barbs=.12, keel=.25, across=8)
        body.horn((.98, -.14, 2.92), (1.38, -.10, 3.28), .12, "pauldron.L", bend=(-.05, 0, .10), sides=6,
                  rows=5)
        body.horn((1.22, .10, 2.72), (1.62, .28, 2.92), .085, "pauldron.L", bend=(-.02, 0, .07), sides=5,
                  rows=4)
        body.shank((.82, -.12, 2.38), (1.30, .06, 1.52), .25, "arm.L", limb, up=(1, 0, .3))
        body.shank((1.30, .06, 1.58), (1.24, -.46, .66), .31, "forearm.L", limb, up=(1, .3, 0), taper=1.0,
                   spur=.24)
        body.plate([(1.46, .12, 1.68), (1.60, -.14, 1.20), (1.52, -.46, .70)], [.22, .33, .28],
                   [.12, .20, .16], "forearm.L",
                   VENT_MAGENTA, tint=shell, up=(1, 0, 0), chevron=.10, keel=.3, across=6)
        for x, y in ((1.08, -.66), (1.28, -.76), (1.46, -.64)):
            body.horn((x * .9 + .12, -.42, .70), (x, y, .10), .115, "hand.L", bend=(x * .3 - .38, -.16, .03),
                      sides=6, rows=6)
        body.horn((1.06, -.38, .70), (.88, -.56, .34), .09, "hand.L", bend=(-.09, 0, 0), sides=5, rows=4)
        body.shank((.34, .12, 1.30), (.56, -.30, .86), .26, "thigh.L", limb, up=(.3, -1, 0))
        body.shank((.56, -.30, .90), (.56, .24, .38), .19, "shin.L", limb, up=(0, -1, .6), spur=.16)
        body.shank((.56, .26, .42), (.58, -.10, .08), .15, "foot.L", limb, up=(0, 0, 1), taper=1.0)
        for x, y in ((.42, -.36), (.60, -.44), (.78, -.32)):
            body.horn((.58 + (x - .6) * .4, -.04, .12), (x, y, 0), .085, "foot.L", bend=(0, 0, .07), sides=5,
                      rows=4)
        body.horn((.56, .26, .34), (.56, .46, .02), .06, "foot.L", sides=5, rows=4, bend=(0, .06, .04))
        bones |= {"pauldron.L": ((.5, -.12, 2.5), (1.2, -.12, 2.5), "chest"),
                  "arm.L": ((.82, -.12, 2.38), (1.30, .06, 1.55), "chest"),
                  "forearm.L": ((1.30, .06, 1.55), (1.24, -.46, .68), "arm.L"),
                  "hand.L": ((1.24, -.46, .68), (1.28, -.7, .15), "forearm.L"),
                  "thigh.L": ((.34, .12, 1.30), (.56, -.30, .88), "body"),
                  "shin.L": ((.56, -.30, .88), (.56, .25, .40), "thigh.L"),
                  "foot.L": ((.56, .25, .40), (.58, -.40, .02), "shin.L")}
    thing = body.build()
    return [thing, lumber(rig(thing, bones))]


grow(brute)
