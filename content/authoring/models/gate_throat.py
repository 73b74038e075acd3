"""What is seen of a warp gate's inside from before it: a whirl that sinks into the ring. It ends above the ramp behind."""

import math

import numpy as np
from frost import Sculpture

MOUTH, DEPTH = 2.92, 2.36
RINGS, AROUND = 34, 72
ARMS, WINDING = 4, .36


def light(share, wide):
    """Around a ring, whose corners follow the arms. They darken toward the mouth, and all end in the core."""
    phase = ARMS * share * math.tau
    arm = (.5 + .5 * math.cos(phase)) ** 2.2 + .35 * (.5 + .5 * math.cos(phase * 3 + 1)) ** 5
    sink = .22 + .78 * (1 - wide / MOUTH) ** .7
    core = math.exp(-(wide / .5) ** 2)
    return [min(.06 + .85 * sink * arm + .9 * core, 1)] * 3


s = Sculpture("gate_throat")
points, colours = [], []
for ring in range(RINGS):
    wide = MOUTH * (1 - ring / (RINGS - .98))
    deep = .06 + (DEPTH - .06) * (1 - (wide / MOUTH) ** 1.7)
    for step in range(AROUND):
        turn = (step / AROUND + WINDING * math.log(wide + .12)) * math.tau
        points.append((wide * math.sin(turn), -deep, wide * math.cos(turn)))
        colours.append(light(step / AROUND, wide))
faces = [(ring * AROUND + step, ring * AROUND + (step + 1) % AROUND, (ring + 1) * AROUND + (step + 1) % AROUND, (ring + 1) * AROUND + step)
         for ring in range(RINGS - 1) for step in range(AROUND)]
s.add("Light", points, faces, np.array(colours))
s.write()
