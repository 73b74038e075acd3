"""The spider that shoots over the heads of the swarm."""

from beast import STRIKE, Mood, pulse
from chitin import Body, INK, IVORY, PLUM, VIOLET, WHITE, grow
from chitin_parts import point, sac, skull, spines
from chitin_skin import EYE_MAGENTA, GLOW_MAGENTA, LIMB, SHELL, VENT_MAGENTA
from curves import unit
from puppet import rig, wave
from repertoire import write_unit_moves
from scuttling import Scuttler, work_jaws

TINT = (INK, VIOLET, PLUM)
HEIGHT = 2.9
LEGS = (("first", -.4, (1.35, -1.7), (2.0, -2.7)), ("second", -.15, (1.95, -.65), (3.0, -.95)),
        ("third", .12, (1.95, .75), (3.0, 1.1)), ("fourth", .38, (1.4, 1.8), (2.1, 2.85)))


def stilt(body, name, hip, knee, foot):
    """A thigh that rises steeply, a lit knee under a shield, and a needle down to the ground."""
    upper, lower, out = f"{name} upper.L", f"{name} lower.L", unit((foot - hip) * (1, 1, 0))
    body.shank(hip, knee, .135, upper, TINT, bow=.04, sides=6)
    body.orb(knee, .15, lower, GLOW_MAGENTA, look=(0, 0, 1), sides=7, rows=4)
    body.horn(knee + out * .08, knee + (0, 0, .62) - out * .1, .08, lower, bend=out * .1, rows=4, up=out, tint=IVORY)
    shin = [knee, knee * .68 + foot * .32 + out * .26, knee * .34 + foot * .66 + out * .24, foot]
    body.tube(shin, [.11, .15, .1, .12, .08, 0], lower, LIMB, (INK, VIOLET, INK, PLUM, INK), 6, 11, 1.2, .4, up=out,
              repeat=(2, 1))
    body.plate([shin[0], (shin[0] + shin[1]) / 2 + out * .06, shin[1]], [.12, .22, .1], [.14, .2, .12], lower,
               tint=TINT, up=out, rows=4, across=4, chevron=.3, keel=.4)
    return {upper: (tuple(hip), tuple(knee), "body"), lower: (tuple(knee), tuple(foot), upper)}


def gun(body):
    """The abdomen stands over its back and ends in a barrel of horn."""
    root, top = point(0, .45, HEIGHT + .05), point(0, 1.35, HEIGHT + 1.5)
    bones = sac(body, root, top, .66, "belly", GLOW_MAGENTA, shell=TINT)
    barrel = [top + (0, .12, -.35), top + (0, -.1, .2), top + (0, -.8, .42), top + (0, -1.7, .5)]
    body.tube(barrel, [.26, .2, .13, .11], "belly", GLOW_MAGENTA, WHITE, 7, 8, up=(0, 1, 0))
    body.carapace(barrel, [.38, .28, .19, .17], [.34, .27, .19, .17], 4, "belly", tint=TINT, up=(0, 1, 0), arc=280,
                  across=6, flare=.3, chevron=.12)
    with body.both_sides():
        body.horn(barrel[3] + (.12, .25, 0), barrel[3] + (.08, -.55, .03), .07, "belly", bend=(.12, 0, 0), tint=IVORY)
    return bones


def carry(beast, mood):
    beast.turn("belly", "x", 8 * mood.shot - 20 * mood.rear - 62 * mood.limp + 2 * wave(2 * mood.t - .2))
    beast.turn("belly", "y", 3 * wave(mood.t - .2) + 35 * mood.limp)
    beast.swell("belly", 1 + .16 * mood.rear - .08 * mood.shot + .015 * wave(mood.t))
    beast.turn("head", "x", 10 * mood.shot - 14 * mood.rear)
    beast.turn("head", "z", 8 * wave(mood.t))
    work_jaws(beast, mood)


def add_healing(beast):
    def heal(t):
        """It sinks between its knees and pumps its abdomen."""
        sunk = pulse(t, .5)
        beast.pose(Mood(3 * t), up=-1.1 * sunk)
        beast.swell("belly", 1 + sunk * (.2 + .08 * wave(4 * t)))
    beast.clip("heal", 36, heal, [(.5, STRIKE)])


def strider():
    """A droid can walk under it."""
    body = Body("strider")
    back = [(0, -.6, HEIGHT), (0, 0, HEIGHT + .04), (0, .6, HEIGHT)]
    body.tube(back, [.2, .44, .42, .2], "body", GLOW_MAGENTA, WHITE, 8, 6, flat=.8)
    body.carapace(back, [.48, .64, .48], [.32, .42, .32], 3, "body", (SHELL, VENT_MAGENTA), tint=TINT, chevron=.14,
                  barbs=.14, flare=.3, arc=200)
    spines(body, [(0, -.3, HEIGHT - .25), (0, .35, HEIGHT - .25)], [.6, .4], .09, "body", 3, up=(0, 0, -1))
    bones = {"body": (back[1], back[0], None)} | gun(body)
    bones |= skull(body, point(0, -.55, HEIGHT), .72, .44, TINT, eye=EYE_MAGENTA, eyes=1.15, jaws=1.5)
    with body.both_sides():
        for name, y, knee, foot in LEGS:
            bones |= stilt(body, name, point(.4, y, HEIGHT - .05), point(*knee, HEIGHT + 1.15), point(*foot, 0))
    thing = body.build()
    beast = Scuttler(rig(thing, bones), [leg[0] for leg in LEGS], carry, sway=1.2)
    beast.live(1.3, .5, 24, rolls=(112, .5, .3, 1.15))
    beast.shooting(36)
    add_healing(beast)
    write_unit_moves("strider", beast, 2.8, ["head", "belly"])
    return [thing]


grow(strider)
