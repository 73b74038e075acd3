"""Maps of gas giants. Their bands are tilted as the rings in Zephyr's skies are."""

import math

import numpy as np

from noise import clouds
from panorama import directions, write_panorama
from zephyr_hours import TILT

BANDS = {"rose": [(.5, .14, .2), (.8, .42, .36), (.98, .84, .66), (.85, .58, .46), (.5, .15, .24)],
         "grey": [(.25, .25, .28), (.6, .6, .6), (.95, .95, .92), (.55, .55, .58), (.3, .3, .34)]}

x, y, z = directions(2048)
latitude = y * math.cos(math.radians(TILT)) - x * math.sin(math.radians(TILT))
eddies = clouds(x * 6, y * 6 + latitude * 9, z * 6, 3, 4) - .5
band = clouds(latitude * 7 + eddies * .5, .5, .5, 11, 4, .55)
for name, colours in BANDS.items():
    write_panorama(name, np.dstack([np.interp(band, np.linspace(.32, .68, 5), channel) for channel in zip(*colours)]), 84)
