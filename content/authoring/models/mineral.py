"""A deposit of crystals."""

import math
import random

from hard_export import export
from kit import Model
from paints import BLUE_LIGHT


def mineral():
    m = Model("mineral", fine=.02, light=BLUE_LIGHT)
    dice = random.Random(4)
    m.rock((2.7, 2.3, .75), (0, 0, .12), 3, "rock dark")
    m.rock((1.2, 1.0, .7), (.95, .65, .12), 8, "rock")
    m.rock((.9, 1.1, .6), (-1.0, -.5, .10), 11, "rock")
    for i in range(13):
        far = 0 if i == 0 else dice.uniform(.28, .95)
        angle = i * 2.4
        lean = far * 34
        tall = 1.95 if i == 0 else (1.55 - far * .95) * dice.uniform(.75, 1.1)
        at = (math.cos(angle) * far, math.sin(angle) * far * .85, .15)
        m.crystal(.10 + tall * .10, tall, at, (-lean * math.sin(angle), lean * math.cos(angle), dice.uniform(0, 60)),
                  seed=i)
    return m


export(mineral(), has_levels=True)
