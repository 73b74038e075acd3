"""Evening over the desert. The game adds the sun's disc and the planet."""

import numpy as np

from noise import clouds, mixed, smooth
from panorama import directions, write_panorama

SUN = (-.50, .225, .836)

x, y, z = directions(2048)
up = np.maximum(y, 0)
sunward = np.clip(x * SUN[0] + y * SUN[1] + z * SUN[2], -1, 1) * .5 + .5

horizon = mixed((.58, .36, .29), (1.0, .60, .28), sunward ** 3)
middle = mixed((.24, .26, .40), (.50, .44, .44), sunward ** 4)
light = mixed(mixed(horizon, middle, 1 - np.exp(-up * 6.5)), (.075, .17, .38), smooth(.08, .85, up))

# Thin clouds on a level high above, drawn long by the wind.
across, along = (x * .8 + z * .6) / (up + .13), (z * .8 - x * .6) / (up + .13)
bend = clouds(across * .7, along * .7, seed=2, octaves=3)
veil = smooth(.48, .78, clouds(across * .5 + bend, along * 1.7 + bend * 1.6, seed=4, octaves=6,
                               fading=.56)) * smooth(.02, .2, y)
light = mixed(light, mixed((.72, .50, .46), (1.0, .78, .52), sunward ** 3), veil * .62)

write_panorama("desert", mixed(light, (.36, .20, .10), smooth(-.02, -.2, y)))
