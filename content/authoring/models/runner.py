"""The smallest hunter."""

from chitin import BOTTLE, Body, INK, MOSS, TUSK, WHITE, grow
from chitin_skin import EYE_LIME, GLOW_LIME, HORN, SHELL, SKIN, VENT_LIME
from organs import stinger
from puppet import rig, wave
from repertoire import write_unit_moves
from scuttling import Scuttler, carry_claws, carry_tail, work_jaws


def carry(beast, mood):
    carry_tail(beast, mood, ["tail1", "tail2", "tail3", "sting"])
    carry_claws(beast, mood)
    beast.turn_both("blade", "x", 4 * wave(mood.t) - 35 * mood.rear + 20 * mood.strike)
    work_jaws(beast, mood)


def runner():
    """Knee high and quick: one wide eye, two scythes, and a lime lantern for a tail."""
    body = Body("runner")
    shell = (INK, BOTTLE, MOSS)
    body.tube([(0, -.20, .20), (0, .0, .215), (0, .24, .21)], [.05, .085, .09, .07, .03], "body", GLOW_LIME,
              WHITE, 8, 6)
    body.carapace([(0, -.14, .20), (0, .05, .21), (0, .27, .205)], [.125, .155, .135, .08],
                  [.095, .12, .10, .06], 4,
                  "body", (SHELL, VENT_LIME), tint=shell, chevron=.035, barbs=.03, across=6,
                  flare=.34, overlap=1.15)
    body.plate([(0, -.335, .185), (0, -.22, .205), (0, -.09, .225)], [.065, .135, .165], [.05, .095, .12],
               "head",
               tint=shell, chevron=.05, barbs=.07, across=8, keel=.2)
    body.tube([(0, -.31, .17), (0, -.13, .19)], [.03, .085, .06], "head", SKIN, INK, 7, 4)
    with body.both_sides():
        body.orb((.066, -.290, .196), .042, "head", EYE_LIME, look=(.55, -.8, .35), sides=11, rows=4)
        body.mandible((.035, -.30, .16), (.010, -.405, .125), .019, "jaw.L", spread=.035)
        bones = body.leg("front", (.09, -.10, .19), (.23, -.17, .31), (.33, -.25, 0), .027, shell, .03)
        bones |= body.leg("middle", (.10, .02, .19), (.26, .04, .32), (.38, .06, 0), .027, shell, .03)
        bones |= body.leg("back", (.09, .14, .19), (.23, .25, .32), (.33, .38, 0), .027, shell, .03)
        body.shank((.08, -.19, .19), (.21, -.30, .27), .030, "arm.L", shell, spur=.03)
        body.tube([(.21, -.30, .27), (.20, -.42, .30), (.10, -.53, .17)], [.018, .040, .028, 0], "blade.L",
                  HORN, TUSK, 5, 6, 1.3, .5, up=(0, -.4, 1))
    bones |= {"body": ((0, .1, .2), (0, -.1, .2), None), "head": ((0, -.12, .2), (0, -.3, .2), "body"),
              "jaw.L": ((.035, -.30, .16), (.012, -.395, .125), "head"),
              "arm.L": ((.08, -.19, .19), (.21, -.30, .27), "body"),
              "blade.L": ((.21, -.30, .27), (.10, -.53, .17), "arm.L")}
    bones |= stinger(body, [(0, .24, .22), (0, .36, .29), (0, .40, .42), (0, .32, .53), (0, .08, .50)], .045,
                     shell, GLOW_LIME)
    thing = body.build()
    beast = Scuttler(rig(thing, bones), ["front", "middle", "back"], carry)
    beast.live(.22, .07, 12, rolls=(166, .75, .42))
    beast.biting(20, .48)
    write_unit_moves("runner", beast, 1.1, ["head", "arm.L", "arm.R", "tail1"])
    return [thing]


grow(runner)
