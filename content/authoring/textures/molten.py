"""The crust on molten stone, 3 m wide: ropes that the flow has folded, and cracks through which it glows."""

import numpy as np

import images
from noise import mixed, smooth, tiling
from output import output

SIZE = 512
ROW = (np.mgrid[0:SIZE, 0:SIZE][0] / SIZE).astype(np.float32)


def noise(across, seed):
    return tiling(SIZE, across, None, seed).astype(np.float32)


def ropes():
    """Folds that bend with the flow, in patches that it has torn apart."""
    bend = noise(2, 1) * .045 + noise(6, 2) * .012
    folds = np.abs(np.sin((ROW * 14 + bend * 14) * np.pi)) ** .6
    return folds * smooth(-.9, .6, noise(4, 3))


folds, blisters, grit = ropes(), smooth(.9, 1.9, noise(34, 4)), noise(120, 5)
cracks = smooth(.05, 0, np.abs(noise(5, 6) + noise(19, 7) * .16)) * smooth(0, .9, noise(3, 8))
tone = .28 + folds * .42 + blisters * .2 + grit * .05 + noise(6, 9) * .06 - cracks * .4
colour = mixed((.62, .5, .47), (.95, .97, 1), smooth(-1, 1.2, noise(5, 10)))
images.write(output("crust.jpg"), np.clip(tone[..., None] * colour, 0, 1), 82)
images.write(output("crust-normal.jpg"), images.normals_of(folds * 2.2 + blisters * .25 + grit * .03 - cracks * .5, 4), 82)
images.write(output("crust-glow.jpg"), np.clip(cracks[..., None] ** 1.5 * (1, .42, .1), 0, 1), 82)
