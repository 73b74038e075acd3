"""What one sees through the round windows of the training hall: the desert world at dawn, and the stars above it."""

import numpy as np

import images
from noise import clouds, mixed, smooth
from output import output

SIDE = 448

x, y = np.meshgrid(np.linspace(-1, 1, SIDE), np.linspace(1, -1, SIDE))
far = np.hypot(x, y)

# The world is a ball below and to the left, lit from the upper right.
middle, size = np.array((-.42, -.98)), 1.22
across, up = (x - middle[0]) / size, (y - middle[1]) / size
out = np.hypot(across, up)
depth = np.sqrt(np.maximum(1 - out ** 2, 0))
sunlight = np.clip(across * .62 + up * .7 + depth * .12, 0, 1)
bend = clouds(across * 3, up * 3, depth * 3, 5, 3) * 1.4
land = mixed((.2, .06, .04), (.86, .5, .24), smooth(.36, .62, clouds(across * 4 + bend, up * 9 + bend, depth * 4, 6, 6, .56)))
land = mixed(land, (.9, .86, .82), smooth(.55, .75, clouds(across * 3 + bend, up * 8, depth * 3, 7, 5)) * .8)
air = np.exp(-np.maximum(out - 1, 0) / .035) * smooth(-.1, .9, across * .62 + up * .7)

dice = np.random.default_rng(8)
stars = np.zeros_like(far)
for column, row, shine in zip(dice.integers(2, SIDE - 2, 260), dice.integers(2, SIDE - 2, 260), dice.random(260) ** 5):
    stars[row, column] += .25 + shine
    stars[row - 1:row + 2, column - 1:column + 2] += shine * .3
gas = smooth(.45, .8, clouds(x * 1.6 + 3, y * 1.6, 0, 9, 5)) * .5
sky = mixed((.008, .014, .04), (.05, .1, .22), gas) + stars[..., None] * (.85, .92, 1)

picture = np.where((out < 1)[..., None], land * (sunlight[..., None] * 1.25 + (.012, .016, .03)), sky)
picture = picture + air[..., None] * (.32, .62, 1) * (.45 + .55 * (out >= 1))[..., None] * .9
picture *= (1 - .45 * smooth(.75, 1, far))[..., None]
images.write(output("view.png"), np.dstack([images.to_screen(picture), smooth(1, .985, far)]))
