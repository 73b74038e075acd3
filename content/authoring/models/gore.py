"""What is left of an alien that bursts. Each has its origin in its middle."""

import math

from chitin import Body, INK, PLUM, VIOLET, WHITE, grow
from chitin_skin import GLOW_LIME, LIMB

FLESH = (PLUM, VIOLET, PLUM)


def bowel(body, path, radius, bulges):
    """Pinched into beads, and lit where it is torn."""
    body.tube(path, [radius * (.7, 1.1)[i % 2] for i in range(2 * bulges + 1)], "body", LIMB, FLESH, 6,
              3 * bulges + 1, repeat=(bulges, 1))
    for end, before in ((path[0], path[1]), (path[-1], path[-2])):
        body.orb(end, radius * .9, "body", GLOW_LIME, look=[a - b for a, b in zip(end, before)], sides=6, rows=3)


def guts():
    body = Body("gore_guts")
    coil = [(math.cos(i * .9) * (.12 + .02 * i), math.sin(i * .9) * (.1 + .016 * i), .1 * math.sin(i * 1.5))
            for i in range(15)]
    bowel(body, coil, .075, 12)
    body.tube([(-.16, 0, 0), (.16, .04, 0)], [0, .13, .12, 0], "body", GLOW_LIME, WHITE, 7, 5)
    return [body.build()]


def gut():
    body = Body("gore_gut")
    bowel(body, [(-.28, -.08, 0), (-.12, .08, .04), (.08, -.05, -.03), (.28, .08, 0)], .07, 5)
    return [body.build()]


def heart():
    body = Body("gore_heart")
    body.tube([(0, 0, -.17), (.02, 0, 0), (0, 0, .12)], [0, .1, .135, .11, 0], "body", GLOW_LIME, WHITE, 8, 7,
              up=(0, 1, 0))
    with body.both_sides():
        body.tube([(.02, 0, -.18), (.085, 0, -.02), (.06, 0, .13)], [0, .07, .09, .075, 0], "body", LIMB, FLESH, 7, 6,
                  flat=1.2, up=(0, 1, 0))
        body.tube([(.03, 0, .08), (.05, .02, .17), (.12, .05, .2)], [.04, .03, .038], "body", LIMB, (PLUM, INK), 5, 4,
                  up=(0, 1, 0))
    return [body.build()]


for organ in (guts, gut, heart):
    grow(organ)
