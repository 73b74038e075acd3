"""The face of the first battle's canyon, 5 m of it: thin beds that weather back one by one, broken by joints and
pitted by sand. It repeats on all sides, and is nearly white, since the corners of the walls give the colour."""

import numpy as np

import images
from blur import blurred
from noise import smooth, tiling
from output import output

SIZE, BEDS = 1024, 17


def face():
    """Heights, and how much of them is crack or hollow."""
    dice = np.random.default_rng(5)
    row, column = np.mgrid[0:SIZE, 0:SIZE] / SIZE
    thickness = dice.uniform(.35, 1.7, BEDS)
    tops = np.cumsum(thickness / thickness.sum())
    up = (row + tiling(SIZE, 3, seed=1) * .007 + tiling(SIZE, 14, seed=2) * .003) % 1
    bed = np.minimum(np.searchsorted(tops, up), BEDS - 1)
    above, below = tops[bed] - up, up - np.append(0, tops)[bed]
    out = dice.uniform(0, 1, BEDS)[bed]
    # Each bed breaks at places of its own, the thick ones more seldom.
    count = np.round(.1 / (thickness / thickness.sum())).astype(int) + 1
    along = (column + tiling(SIZE, 24, seed=3) * .004 + dice.random(BEDS)[bed]) % 1 * count[bed]
    block = (along.astype(int) * 7 + bed * 13) % 31 / 31
    joint = np.minimum(along % 1, 1 - along % 1) / count[bed]
    edge = np.minimum(np.minimum(above, below), joint * 1.4)
    worn = .006 + .005 * tiling(SIZE, 40, seed=4)
    crack = 1 - smooth(0, 1, edge / np.maximum(worn, .002))
    pits = smooth(.9, 1.7, tiling(SIZE, 46, seed=6)) * smooth(.2, 1.2, tiling(SIZE, 5, seed=7))
    laminae = tiling(SIZE, 6, 70, 8)
    heights = out * .55 + block * .35 + laminae * .03 + tiling(SIZE, 22, seed=9) * .12 + tiling(SIZE, 150, seed=10) * .03 - crack * .6 - pits * .45
    shade = .84 + (out - .5) * .13 + (block - .5) * .1 + laminae * .008 + tiling(SIZE, 8, seed=11) * .025 + tiling(SIZE, 200, seed=12) * .02 - crack * .3 - pits * .2
    return heights, shade


heights, shade = face()
images.write(output("face.jpg"), images.to_screen(np.dstack([np.clip(shade, 0, 1)] * 3)), 78)
# Sand has worn all edges round.
heights = blurred(np.pad(heights, 6, "wrap"), 1)[6:-6, 6:-6]
images.write(output("face-normal.jpg"), images.normals_of(heights, 3.4), 80)
