"""What lies on the mountains of Boreal's horizon, seen from above: snow, bare on ridges and steep faces."""

import numpy as np

import images
from blur import blurred
from mountain import MOUNTAINS, directions, fine_heights, smoothed
from noise import clouds, mixed, smooth
from output import output

SIZE = 1024
SNOW, ROCK, PALE_ROCK = (.8, .85, .92), (.09, .115, .18), (.2, .23, .32)

for name, (high, radius, seed) in MOUNTAINS.items():
    fine = fine_heights(seed, SIZE)
    smoother = smoothed(fine)
    own, below = (directions(ground, high, radius) for ground in (fine, smoother))
    y, x = np.mgrid[-1:1:SIZE * 1j, -1:1:SIZE * 1j]

    layers = clouds(fine * 40 + x * 3 + 9, y * 3 + 9, seed=seed + 6, octaves=4)
    bare = 1 - directions(blurred(fine, 2), high, radius)[..., 2] + (fine - smoother) * 1.6 + (layers - .5) * .34
    colour = mixed(SNOW, mixed(ROCK, PALE_ROCK, smooth(.3, .75, layers)), smooth(.47, .55, bare))
    colour *= 1 - .5 * smooth(.0, .05, smoother - fine)[..., None]

    east = np.dstack([below[..., 2], np.zeros_like(fine), -below[..., 0]])
    east /= np.linalg.norm(east, axis=2, keepdims=True)
    bent = np.dstack([(own * way).sum(2) for way in (east, np.cross(below, east), below)])
    images.write(output(f"{name}.jpg"), images.to_screen(colour[::-1]), 82)
    images.write(output(f"{name}-normal.jpg"), bent[::-1] * .5 + .5, 82)
