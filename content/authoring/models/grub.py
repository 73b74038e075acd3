"""The grub that crawls off to become a nest."""

import math

from mathutils import Matrix

from beast import Mood, about, rotation
from chitin import BONE, BOTTLE, Body, INK, IVORY, LICHEN, MOSS, PLUM, VIOLET, WHITE, blend, grow
from chitin_parts import point, sac
from chitin_skin import GLOW_LIME, GLOW_MAGENTA
from curves import curve
from puppet import rig, wave
from repertoire import write_unit_moves
from scuttling import Scuttler

TINT = (INK, BOTTLE, MOSS)
RINGS = [f"ring{i}" for i in range(1, 8)]
SPINE = [(0, -1.45, .62), (0, -.5, .68), (0, .6, .66), (0, 1.75, .45)]
GIRTH = [.42, .62, .6, .26]
JAWS = 4
MOUTH = point(*SPINE[0])


def jaw_ray(number):
    angle = math.tau * (number + .5) / JAWS
    return point(math.cos(angle), 0, math.sin(angle))


def mouth(body):
    """Four petals with teeth, around a lit throat."""
    body.orb(MOUTH + (0, -.02, 0), .33, RINGS[0], GLOW_LIME, squash=.4)
    bones, ahead = {}, point(0, -1, 0)
    for number in range(JAWS):
        bone, ray = f"jaw{number + 1}", jaw_ray(number)
        root = MOUTH + ray * .3 - ahead * .1
        body.plate([root, root + ahead * .35 + ray * .08, root + ahead * .7 - ray * .04], [.26, .26, .07],
                   [.14, .15, .05], bone, tint=TINT, up=ray, chevron=.12, keel=.3, across=4)
        body.horn(root + ahead * .55, root + ahead * .85 - ray * .2, .05, bone, tint=BONE, sides=4, rows=3, up=ray)
        bones[bone] = (tuple(root), tuple(root + ahead), RINGS[0])
    return bones


def carry(beast, mood):
    """A swelling runs from its tail to its head."""
    for number, bone in enumerate(RINGS):
        heave, front = wave(mood.t + number * .16), max(0, 1 - number / 2.5)
        beast.shift(bone, (.07 * mood.effort * wave(mood.t + number * .12) + .035 * (number - 3) ** 2 * mood.limp,
                           .05 * mood.effort * heave, .05 * mood.effort * heave + .3 * front ** 2 * mood.rear))
        beast.turn(bone, "x", -22 * front * mood.rear)
        beast.swell(bone, 1 + (.025 + .04 * mood.effort) * heave - .1 * mood.limp)
    beast.swell("seed", 1 + .04 * wave(2 * mood.t) - .5 * mood.limp)
    for number in range(JAWS):
        x, _, z = jaw_ray(number)
        beast.twist(f"jaw{number + 1}", (-z, 0, x), 8 + 8 * wave(mood.t) + 38 * mood.rear + 24 * mood.limp)


def add_burrow(beast):
    def burrow(t):
        """Head first, until only the seed shows."""
        beast.pose(Mood(3 * t, effort=1, rear=math.sin(math.pi * t)), tuck=.4 * t)
        dive = about((0, .6, .6), rotation("X", 38 * t))
        beast.carry_off(Matrix.Translation((0, 0, -1.25 * t * t)) @ dive)
    beast.clip("burrow", 12, burrow)


def grub():
    """Soft, blind and slow, with the seed of a nest on its back."""
    body = Body("grub")
    body.tube(SPINE, point(*GIRTH) * .97, blend(RINGS, 15), GLOW_LIME, WHITE, 10, 15, flat=.85, repeat=(3, 2))
    body.carapace(SPINE, point(*GIRTH) * 1.08, GIRTH, len(RINGS), RINGS, tint=(INK, MOSS, LICHEN), arc=170,
                  flare=.3, chevron=.1, overlap=.95, across=8)
    bones = {"body": ((0, .1, .66), (0, -.4, .66), None)} | mouth(body)
    middles, girths = curve(SPINE, 2 * len(RINGS) + 1)[1::2], curve(GIRTH, 2 * len(RINGS) + 1)[1::2]
    for ring, (_, y, z), girth in zip(RINGS, middles, girths):
        bones[ring] = ((0, y, z), (0, y - .3, z), "body")
        with body.both_sides():
            body.horn((girth * .8, y, z + girth * .5), (girth * 1.5, y + .25, z + girth * .95), .07, ring, rows=3,
                      tint=IVORY)
            if ring in RINGS[:6]:
                bones |= body.leg(ring, (girth * .7, y, z - .22), (girth + .36, y, z - .08), (girth + .36, y, 0), .075,
                                  TINT, parent=ring)
    body.horn(SPINE[-1], (0, 2.4, .7), .2, RINGS[-1], bend=(0, .05, -.1))
    seed = sac(body, (0, .3, 1.05), (0, .45, 2.05), .42, "seed", GLOW_MAGENTA, ribs=5, shell=(INK, VIOLET, PLUM))
    bones["seed"] = seed["seed"][:2] + (RINGS[3],)
    thing = body.build()
    beast = Scuttler(rig(thing, bones), RINGS[:6], carry, sway=.4, lag=.3)
    beast.live(.5, .13, 16, rolls=(84, .95, .85))
    add_burrow(beast)
    write_unit_moves("grub", beast, 1.8, [RINGS[0]])
    return [thing]


grow(grub)
