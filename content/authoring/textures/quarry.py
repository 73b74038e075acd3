"""What a saw leaves in a quarry: the relief of a floor from which blocks have been cut, 6 m wide in the game, and
the face of the blocks, which is nearly white."""

import numpy as np

import images
from noise import smooth, tiling
from output import output

SIZE = 1024
ROW, COLUMN = np.mgrid[0:SIZE, 0:SIZE] / SIZE


def lines(count, seed, bend=.1):
    """Rises between lines from side to side, which are nearly straight."""
    share = (ROW * count + tiling(SIZE, 3, seed=seed) * bend) % 1
    return np.abs(share - .5) * 2


def write_floor():
    """Courses of blocks, some of which were cut deeper, and dust that hides half of the cuts."""
    dice = np.random.default_rng(1)
    courses, longest = 4, 3
    heights, cut = np.zeros((SIZE, SIZE)), np.full((SIZE, SIZE), 9.0)
    for course in range(courses):
        share = ROW * courses - course
        inside = (share >= 0) & (share < 1)
        ends = (np.arange(longest) + dice.uniform(-.3, .3, longest) + course / 2) / longest % 1
        far = np.min([np.abs((COLUMN - end + .5) % 1 - .5) for end in ends], axis=0)
        block = sum((COLUMN >= end).astype(int) for end in ends) % longest
        heights[inside] = dice.uniform(-1, 1, longest)[block][inside]
        cut[inside] = np.minimum(far, np.minimum(share, 1 - share) / courses)[inside]
    kerf = 1 - smooth(.002, .006, cut + tiling(SIZE, 40, seed=2) * .0006)
    bare = smooth(-.6, .5, tiling(SIZE, 4, seed=3))
    relief = .6 + bare * (heights * .07 + (lines(64, 4) - .5) * .05 - kerf * .42)
    relief += tiling(SIZE, 9, seed=5) * .03 + tiling(SIZE, 300, seed=6) * .03
    images.write(output("floor.jpg"), np.dstack([relief] * 3), 80)


def cracks(shards, seed):
    """Along the borders between so many shards; they begin and end."""
    nearest, next_one = np.full((2, SIZE, SIZE), 9.0)
    for column, row in np.random.default_rng(seed).random((shards, 2)):
        far = np.hypot((COLUMN - column + .5) % 1 - .5, (ROW - row + .5) % 1 - .5)
        nearest, next_one = np.minimum(nearest, far), np.minimum(next_one, np.maximum(nearest, far))
    border = next_one - nearest
    pixels = border / np.hypot(*np.gradient(border)).clip(1e-4) + tiling(SIZE, 30, seed=seed + 1) * .7
    return smooth(2.6, .6, pixels) * smooth(-.1, .8, tiling(SIZE, 3, seed=seed + 2))


def write_stone():
    """Grain of all sizes, pits where shells have fallen out, cracks, and the faint marks of the blade. From near it is seen
    once more and finer, where anything that runs in one direction would look like wood."""
    clouds = sum(tiling(SIZE, size, seed=20 + size) * share for size, share in ((3, .5), (7, .6), (16, .6), (38, .5)))
    grain, fine = tiling(SIZE, 160, seed=10), tiling(SIZE, 480, seed=11)
    pores = smooth(1.6, 2.4, tiling(SIZE, 90, seed=12)) * smooth(-.5, 1, tiling(SIZE, 5, seed=13))
    pits = smooth(1.5, 1.9, tiling(SIZE, 34, seed=17)) * smooth(-.2, 1, tiling(SIZE, 4, seed=18))
    marks = (lines(40, 14, .5) - .5) * smooth(.4, 1.6, tiling(SIZE, 4, seed=15))
    open_cracks = np.maximum(cracks(9, 16), cracks(26, 19) * .6)
    shade = .83 + clouds * .026 + grain * .022 + fine * .022 + marks * .016
    shade -= pores * .2 + pits * .16 + open_cracks * .2
    images.write(output("stone.jpg"), images.to_screen(np.dstack([shade] * 3)), 78)
    heights = clouds * .1 + grain * .045 + fine * .02 + marks * .05 - pores * .4 - pits * .8 - open_cracks * .7
    images.write(output("stone-normal.jpg"), images.normals_of(heights, 2.4), 80)


write_floor()
write_stone()
