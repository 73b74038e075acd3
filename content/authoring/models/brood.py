"""What a nest lays."""

import math

import numpy as np

from chitin import BOTTLE, Body, INK, MOSS, grow
from chitin_skin import GLOW_LIME, LIMB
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


grow(egg)
