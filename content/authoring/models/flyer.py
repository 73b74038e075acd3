"""The alien that attacks from the air."""

import math

from chitin import BOTTLE, Body, INK, MOSS, WHITE, blend, grow
from chitin_skin import EYE_LIME, GLOW_LIME, LIMB, SHELL, SKIN, VENT_LIME
from puppet import Puppet, keyed, rig, wave


def flyer():
    """A hunting wasp as wide as a car is long; its wings are lit like stained glass."""
    body = Body("flyer")
    shell = (INK, BOTTLE, MOSS)
    body.tube([(0, -.30, .02), (0, .10, .04), (0, .42, 0)], [.08, .15, .14, .05], "body", GLOW_LIME,
              WHITE, 8, 5)
    body.carapace([(0, -.34, .03), (0, 0, .07), (0, .42, .02)], [.20, .27, .17], [.18, .25, .15], 3, "body",
                  tint=shell, chevron=.10, barbs=.10, across=8, flare=.3, arc=215)
    spine = [(0, .36, .02), (0, .80, -.02), (0, 1.15, -.25), (0, 1.25, -.62), (0, 1.02, -.92)]
    body.tube(spine, [.07, .12, .10, .06, .03], blend(["body", "belly", "sting"], 8), GLOW_LIME, WHITE, 8,
              8)
    body.carapace(spine, [.13, .21, .18, .11, .05], [.12, .20, .17, .10, .05], 6,
                  ["belly", "belly", "belly", "sting", "sting", "sting"], (SHELL, VENT_LIME),
                  tint=shell, chevron=.06, across=8, flare=.35, arc=262)
    body.horn((0, 1.05, -.88), (0, .62, -1.06), .05, "sting", bend=(0, .02, -.07), sides=5, rows=5)
    body.plate([(0, -.80, -.03), (0, -.55, .08), (0, -.26, .10)], [.07, .17, .20], [.06, .16, .17], "head",
               tint=shell,
               chevron=.30, barbs=.05, keel=.35)
    body.tube([(0, -.74, -.05), (0, -.34, .02)], [.04, .13, .09], "head", SKIN, INK, 7, 4)
    bones = {"body": ((0, .2, 0), (0, -.2, .05), None), "head": ((0, -.28, .03), (0, -.75, -.03), "body"),
             "belly": ((0, .38, 0), (0, 1.12, -.22), "body"),
             "sting": ((0, 1.12, -.22), (0, 1.0, -.9), "belly")}
    with body.both_sides():
        body.orb((.105, -.60, .03), .085, "head", EYE_LIME, look=(.8, -.55, .15), sides=11, rows=4,
                 squash=.7)
        body.mandible((.05, -.72, -.06), (.015, -1.0, -.20), .032, "head", spread=.08)
        body.horn((.10, -.42, .20), (.26, .12, .50), .04, "head", bend=(.02, -.06, .09), sides=5, rows=5)
        arm, tip = "wing.L", "wing tip.L"
        spar = [(.17, -.16, .16), (.85, -.50, .40), (1.45, -.30, .50), (2.05, .35, .42)]
        rib = [(.17, -.04, .15), (.75, .08, .32), (1.20, .45, .36), (1.50, 1.02, .26)]
        low = [(.16, .10, .13), (.48, .38, .20), (.72, .72, .18), (.80, 1.12, .08)]
        soft = blend([arm, arm, tip], 9)
        body.tube(spar, [.055, .052, .036, .022, 0], soft, LIMB, shell, 6, 9, 1, .3)
        body.tube(rib, [.03, .028, .018, 0], soft, LIMB, shell, 5, 9)
        body.tube(low, [.03, .026, .016, 0], soft, LIMB, shell, 5, 9)
        body.sheet(spar, rib, soft, rows=9, sag=.05)
        body.sheet(rib, low, soft, rows=9, sag=.06)
        body.horn((.85, -.50, .40), (1.02, -.82, .50), .045, arm, sides=5, rows=4)
        bones |= {arm: ((.17, -.10, .15), (1.1, -.2, .40), "body"), tip: ((1.1, -.2, .40), (2.0, .4, .4), arm)}
        for name, y in (("fore", -.16), ("hind", .14)):
            claw = f"{name} claw.L"
            body.shank((.12, y, -.08), (.34, y - .10, -.20), .042, claw, shell)
            body.shank((.34, y - .10, -.20), (.30, y + .06, -.50), .034, claw, shell, up=(1, 0, 0))
            body.horn((.30, y + .05, -.47), (.22, y - .14, -.66), .022, claw, bend=(0, .05, -.03), sides=4,
                      rows=4)
            bones[claw] = ((.12, y, -.08), (.30, y + .06, -.50), "body")
    thing = body.build()
    armature = rig(thing, bones)
    puppet = Puppet(armature)

    def fly(t, dive=0.0):
        beat = math.sin(2 * math.pi * t)
        puppet.shift("body", (0, 0, -.09 * beat))
        puppet.turn("body", "x", dive)
        for side, sign in ((".L", -1), (".R", 1)):
            puppet.turn("wing" + side, "y", sign * 26 * beat)
            puppet.turn("wing tip" + side, "y", sign * 22 * math.sin(2 * math.pi * t - 1.1))
        puppet.turn("belly", "x", 5 * math.sin(2 * math.pi * t - 1))

    def attack(t):
        """Rears up, then the sting swings through under the body."""
        fly(t * 2, keyed(t, (0, 0), (.35, -28), (.55, -38), (1, 0)))
        swing = keyed(t, (0, 0), (.35, 18), (.5, -42), (1, 0))
        puppet.turn("belly", "x", swing)
        puppet.turn("sting", "x", swing)

    def death(t):
        """It curls up and rolls onto its back where it is; letting it fall is left to the game."""
        limp = keyed(t, (0, 0), (.7, 1), (1, 1))
        puppet.turn("body", "y", 160 * keyed(t, (0, 0), (1, 1)))
        for side, sign in ((".L", -1), (".R", 1)):
            puppet.turn("wing" + side, "y", sign * (30 * wave(t * 3) * (1 - limp) - 30 * limp))
            puppet.turn("wing tip" + side, "y", -sign * 35 * limp)
        puppet.turn("belly", "x", -25 * limp)
        puppet.turn("sting", "x", -30 * limp)

    puppet.record("death", 24, death)
    puppet.record("fly", 10, fly)
    puppet.record("attack", 24, attack)
    return [thing, armature]


grow(flyer)
