"""Egg, larva and the three stages of a nest."""

import math

import numpy as np

from chitin import BONE, BOTTLE, Body, INK, MOSS, PLUM, VIOLET, WHITE, grow
from chitin_skin import EYE_LIME, GLOW_LIME, GLOW_MAGENTA, HORN, LIMB, SHELL, SKIN, VENT_MAGENTA
from curves import crag, curve
from organs import clutch


def egg():
    body = Body("egg")
    clutch(body, (0, 0, 0), .95, GLOW_LIME, (INK, BOTTLE, MOSS), .4)
    for i in range(7):
        angle = i * 2 * math.pi / 7
        ray = np.array((math.cos(angle), math.sin(angle), 0))
        body.tube([ray * .10 + (0, 0, .16), ray * .36 + (0, 0, .07),
                   ray * (.55 + .12 * math.sin(i * 4)) + (0, 0, -.03)],
                  [.08, .055, .03], "body", LIMB, (BOTTLE, INK), 5, 5)
    return [body.build(ground=True)]


def larva():
    """What leaves the egg: soft, blind, and mostly mouth."""
    body = Body("larva")
    spine = [(0, -.30, .13), (0, -.10, .17), (0, .14, .14), (0, .36, .09)]
    body.tube(spine, [.07, .13, .135, .11, .03], "body", GLOW_LIME, WHITE, 10, 9)
    body.carapace(spine, [.11, .155, .15, .07], [.10, .145, .14, .07], 6, "body", (SHELL,),
                  tint=(INK, BOTTLE, MOSS),
                  flare=.3, across=6, arc=150, chevron=.03)
    with body.both_sides():
        body.mandible((.05, -.32, .12), (.01, -.46, .09), .025, "body", spread=.05)
        body.orb((.06, -.34, .18), .026, "body", EYE_LIME, look=(.5, -.8, .4), sides=11, rows=4)
        for y in (-.18, -.05, .08, .20):
            body.horn((.09, y, .09), (.19, y - .03, 0), .024, "body", bend=(.03, 0, .03), sides=4, rows=3)
    return [body.build(ground=True)]


def nest(stage):
    """Three stages of one plan: a lit sac in a spiral of ribs. Each stage adds ribs, shells, eggs."""
    radius, height, ribs, shells = ((.75, 1.4, 6, 0), (1.6, 3.1, 8, 4), (2.7, 5.8, 11, 7))[stage - 1]
    body = Body(f"nest{stage}")
    tint, glow = (INK, VIOLET, PLUM), GLOW_MAGENTA
    polar = lambda a, r, z: np.array((math.cos(a) * r, math.sin(a) * r, z))

    # The mound: a skirt of roots that flattens into the ground.
    angles = np.linspace(0, 2 * math.pi, 26, endpoint=False)
    rings = []
    for far, z in ((1.75, -.06), (1.4, .03), (1.1, .12), (.85, .24), (.55, .30)):
        ring = np.array([polar(a, radius * far * (1 + .13 * math.sin(ribs * a) * (far > .9)),
                               z * radius) for a in angles])
        ring[:, 2] += crag(ring, radius * .45) * radius * .16 * (far < 1.7)
        rings.append(ring)
    body.grid(rings, SKIN, (INK, VIOLET), "body", wrap=True, v=np.linspace(0, 1, 27))

    body.tube([(0, 0, .1 * radius), (0, 0, height * .4), (0, 0, height * .82)],
              [radius * .55, radius * .80, radius * .72, radius * .42, 0], "body", glow, WHITE, 15, 11,
              up=(0, 1, 0),
              repeat=(1, (3, 5, 5)[stage - 1]))
    entrance = (.0, .45, .52)[stage - 1]                        # older nests leave a gate at the front
    for i in range(ribs):
        a = -math.pi / 2 + entrance + (i + .5 * (stage == 1)) * (2 * math.pi - 2 * entrance) / (ribs - (stage > 1))
        tall = height * (1 + .10 * math.sin(i * 2.3))
        path = [polar(a - .10, radius * 1.62, -.1), polar(a, radius * 1.26, tall * .22),
                polar(a + .12, radius * 1.12, tall * .52),
                polar(a + .34, radius * .74, tall * .84), polar(a + .8, radius * .30, tall * 1.12)]
        body.tube(path, np.array([.14, .15, .11, .085, .06, 0]) * radius, "body", HORN,
                  (INK, INK, VIOLET, BONE), 6, 11,
                  1.3, .35, up=polar(a, 1, 0))
        body.carapace(curve(path, 20)[:16], np.array([.22, .20, .16, .12]) * radius,
                      np.array([.22, .21, .17, .12]) * radius,
                      2 + stage, "body", tint=tint, up=polar(a, 1, 0), across=4, flare=.4,
                      chevron=radius * .07, keel=.3, arc=190, thick=.2)
        if stage > 1:
            mid = curve(path, 11)[5]
            body.horn(mid, mid + polar(a, radius * .46, radius * .26), radius * .075, "body",
                      bend=(0, 0, -radius * .06), sides=5, rows=4)
    for i in range(shells):                                    # armour grows from the back forwards
        a = math.pi / 2 + (i - (shells - 1) / 2) * 2 * math.pi / ribs
        for low, high, wide in ((.02, .50, .40), (.38, .80, .32)):
            body.plate([polar(a + .05, radius * (1.16 - low * .2), height * low),
                        polar(a + .12, radius * 1.06, height * (low + high) / 2),
                        polar(a + .2, radius * (1.10 - high * .5), height * high)],
                       np.array([.8, 1, .55]) * wide * radius, np.array([.1, .2, .12]) * radius, "body",
                       (SHELL, VENT_MAGENTA)[i % 2], tint, up=polar(a, 1, 0), chevron=radius * .2,
                       barbs=radius * .08, keel=.2)
    for i in range((0, 3, 6)[stage - 1]):                      # eggs wait on the lit side
        a = -math.pi / 2 + (i - 1 - (stage - 2) * 1.5) * .55 + .12
        clutch(body, polar(a, radius * (1.72 + .16 * math.sin(i * 9)), -.02), .62 + .16 * math.sin(i * 5),
               glow, tint, i)
    return [body.build(ground=True)]


grow(egg)
grow(larva)
for age in (1, 2, 3):
    grow(nest, age)
