"""Egg and larva."""

import math

import numpy as np

from chitin import BOTTLE, Body, INK, MOSS, WHITE, grow
from chitin_skin import EYE_LIME, GLOW_LIME, LIMB, SHELL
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


grow(egg)
grow(larva)
