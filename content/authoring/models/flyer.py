"""The alien that attacks from the air."""

from beast import STRIKE, Mood, wind_up
from chitin import BOTTLE, Body, INK, MOSS, WHITE, blend, grow
from chitin_skin import EYE_LIME, GLOW_LIME, LIMB, SHELL, SKIN, VENT_LIME
from flying import Flier
from puppet import rig, wave
from repertoire import write_unit_moves


def carry(beast, mood):
    """It hovers upright and flies flat; dead, it curls up on its back, between wings that lie flat."""
    alive = 1 - mood.limp
    beast.shift("body", (0, -.35 * mood.strike, -.09 * wave(mood.t) * alive))
    beast.turn("body", "x", -14 * (1 - mood.effort) * alive - 16 * mood.rear - 26 * mood.strike)
    beast.turn("body", "y", 172 * mood.limp)
    beast.turn_both("wing", "y", -26 * wave(mood.t) * alive + 18 * mood.limp)
    beast.turn_both("wing tip", "y", -22 * wave(mood.t - .175) * alive + 6 * mood.limp)
    curl = 18 * mood.rear - 42 * mood.strike - 27 * mood.limp + 10 * mood.effort
    beast.turn("belly", "x", curl + 5 * wave(mood.t - .16) * alive)
    beast.turn("sting", "x", curl)
    for claw in ("fore claw", "hind claw"):
        beast.turn_both(claw, "x", 30 * mood.effort - 40 * mood.rear)


def add_sting(beast):
    def sting(t):
        rear, strike = wind_up(t, .5)
        beast.pose(Mood(2 * t, rear=rear, strike=strike))
    beast.clip("attack", 24, sting, [(.5, STRIKE)])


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
    beast = Flier(rig(thing, bones), carry, 1)
    beast.live(10, 24)
    add_sting(beast)
    write_unit_moves("flyer", beast, flinches=["head", "belly"])
    return [thing]


grow(flyer)
