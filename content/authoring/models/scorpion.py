"""The beast that leads a wave."""

from chitin import Body, INK, PLUM, VIOLET, WHITE, grow
from chitin_skin import EYE_MAGENTA, GLOW_MAGENTA, SHELL, SKIN, VENT_MAGENTA
from organs import pincer, stinger
from puppet import rig, wave
from repertoire import write_unit_moves
from scuttling import Scuttler, carry_claws, carry_tail, work_jaws


def carry(beast, mood):
    carry_tail(beast, mood, ["tail1", "tail2", "tail3", "tail4", "tail5", "sting"])
    beast.swell("sting", 1 + .25 * mood.rear)
    carry_claws(beast, mood)
    beast.turn_both("forearm", "x", 4 * wave(mood.t))
    work_jaws(beast, mood)


def scorpion():
    """Four metres of scorpion: a horned shield, great claws, and a magenta lantern overhead."""
    body = Body("scorpion")
    shell = (INK, VIOLET, PLUM)
    glow = GLOW_MAGENTA
    body.tube([(0, -1.5, 1.45), (0, 0, 1.5), (0, 2.1, 1.6)], [.4, .62, .66, .55, .2], "body", glow, WHITE, 10,
              7, repeat=(2, 2))
    body.carapace([(0, -.80, 1.42), (0, .4, 1.5), (0, 2.25, 1.58)], [1.0, 1.08, .92, .5],
                  [.66, .78, .66, .36], 5, "body",
                  (SHELL, VENT_MAGENTA), tint=shell, chevron=.24, barbs=.22, keel=.16, flare=.34,
                  overlap=1.15)
    body.plate([(0, -1.62, 1.50), (0, -1.05, 1.66), (0, -.38, 1.98)], [.70, 1.12, 1.42], [.52, .72, .80],
               "head", tint=shell,
               chevron=.38, barbs=.55, rows=6, across=10, keel=.2)
    body.plate([(0, -2.62, 1.16), (0, -2.05, 1.44), (0, -1.15, 1.66)], [.26, .56, .74], [.20, .42, .56],
               "head", tint=shell,
               chevron=.30, barbs=.30, rows=6, across=8, keel=.35)
    body.plate([(0, -2.42, 1.06), (0, -1.95, 1.12), (0, -1.2, 1.22)], [.20, .42, .55], [.10, .24, .30],
               "head", tint=INK, up=(0, 0, -1),
               keel=.3, across=6)
    body.tube([(0, -2.35, 1.14), (0, -1.7, 1.32), (0, -1.2, 1.42)], [.12, .44, .54], "head", SKIN, INK, 9,
              4)
    body.tube([(0, -1.45, 1.36), (0, -.6, 1.48)], [.40, .68, .6], "head", glow, WHITE, 9, 4, repeat=(1, 2))
    with body.both_sides():
        for x, y, z, r in ((.46, -2.08, 1.36, .155), (.62, -1.72, 1.46, .115), (.29, -2.40, 1.20, .08)):
            body.orb((x, y, z), r, "head", EYE_MAGENTA, look=(.5, -.8, .35), sides=11, rows=4)
        body.horn((.95, -.95, 2.02), (1.55, -1.95, 2.78), .19, "head", bend=(.26, .16, .10), sides=7, rows=7)
        body.horn((.46, -.80, 2.36), (.74, -1.45, 3.12), .13, "head", bend=(.08, .18, .06), sides=6, rows=6)
        body.mandible((.24, -2.2, 1.15), (.05, -2.95, .80), .13, "jaw.L", spread=.26)
        body.horn((.34, -1.95, 1.08), (.24, -2.45, .70), .08, "jaw.L", bend=(.16, 0, .02), sides=5, rows=4)
        for i, y in enumerate((.12, .72, 1.30, 1.82)):
            top = 2.16 - .05 * i - .05 * i * i * .4
            body.horn((.34 - .03 * i, y, top), (.52 - .05 * i, y + .34, top + .52 - .07 * i), .09, "body",
                      bend=(.03, -.05, .08), sides=5, rows=4)
        bones = {}
        for name, y, spread in (("first", -.62, -.95), ("second", .05, -.25), ("third", .70, .55),
                                ("fourth", 1.3, 1.45)):
            bones |= body.leg(name, (.66, y, 1.42), (1.75, y + spread * .62, 2.25),
                              (2.65, y + spread * 1.25, 0), .20, shell, .24)
        body.shank((.62, -1.35, 1.30), (1.72, -2.05, 1.75), .25, "arm.L", shell, spur=.3)
        body.shank((1.72, -2.05, 1.75), (1.62, -3.05, 1.42), .26, "forearm.L", shell, spur=.26, taper=.7)
        hand = pincer(body, "claw", (1.62, -3.0, 1.42), 1.75, .30, shell, EYE_MAGENTA)
    hand["claw hand.L"] = hand["claw hand.L"][:2] + ("forearm.L",)
    bones |= hand | {"body": ((0, .8, 1.5), (0, -.6, 1.5), None),
                     "head": ((0, -.7, 1.5), (0, -2.2, 1.4), "body"),
                     "jaw.L": ((.24, -2.2, 1.15), (.05, -2.85, .82), "head"),
                     "arm.L": ((.62, -1.35, 1.30), (1.72, -2.05, 1.75), "body"),
                     "forearm.L": ((1.72, -2.05, 1.75), (1.62, -3.05, 1.42), "arm.L")}
    bones |= stinger(body, [(0, 2.05, 1.66), (0, 2.75, 2.0), (0, 3.15, 2.7), (0, 3.02, 3.45), (0, 2.45, 3.98),
                            (0, 1.65, 4.1), (0, .05, 3.35)], .34, shell, glow)
    thing = body.build()
    beast = Scuttler(rig(thing, bones), ["first", "second", "third", "fourth"], carry)
    beast.live(1.3, .5, 28)
    beast.biting(36, .5)
    write_unit_moves("scorpion", beast, 2.5, ["head", "arm.L", "arm.R", "tail1"])
    return [thing]


grow(scorpion)
