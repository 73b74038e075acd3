"""Night under the violet nebula of the hive. The game adds the stars and the moon."""

import numpy as np

from noise import clouds, mixed, smooth
from panorama import directions, enlarged, write_panorama

SHADES = ((.004, .005, .028), (.012, .013, .08), (.05, .026, .2), (.2, .06, .38), (.62, .2, .52))

x, y, z = directions(2048)
folded = [axis * 4 + clouds(x * 5, y * 5, z * 5, seed, 4) * 1.5 for seed, axis in enumerate((x, y, z))]
# It is brightest ahead and high, between the walls of the canyon.
heart = np.exp((x * .1 + y * .52 + z * .85 - 1) * 7)
cloud = smooth(.2, .95, clouds(*folded, 41, 7, .56) + heart * .2)
light = np.dstack([np.interp(cloud, np.linspace(0, 1, len(SHADES)), channel) for channel in zip(*SHADES)])

veins = smooth(.09, 0, np.abs(clouds(*folded, 61, 6, .55) - .5)) * cloud
light += veins[..., None] * (.025, .04, .16)
light = mixed(light, (.10, .075, .30), np.exp(-np.maximum(y, 0) * 7))

write_panorama("nebula", enlarged(mixed(light, (.03, .015, .07), smooth(-.02, -.2, y))))
