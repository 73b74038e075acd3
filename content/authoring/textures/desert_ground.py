"""The reliefs of the desert's four layers: grey heights that repeat on all sides, each 6 m wide in the game.
And the face of its rocks, which is nearly white: their corners give the colour."""

import numpy as np

import images
from blur import blurred
from noise import smooth, tiling
from output import output

SIZE = 1024


def write_relief(name, heights):
    images.write(output(f"{name}.jpg"), np.dstack([heights] * 3), 80)


def cells(count, seed):
    """The distances to the nearest and the second nearest of count by count points, in cells, and a number from
    0 to 1 for the nearest."""
    dice = np.random.default_rng(seed)
    points, numbers = dice.uniform(.1, .9, (count, count, 2)), dice.random((count, count))
    row, column = np.mgrid[0:SIZE, 0:SIZE] * count / SIZE + np.array([tiling(SIZE, count * 2, seed=seed + way) for way in (1, 2)]) * .04
    first, second, number = np.full(row.shape, 9.0), np.full(row.shape, 9.0), 0
    for down, right in np.ndindex(3, 3):
        i, j = np.floor(row).astype(int) + down - 1, np.floor(column).astype(int) + right - 1
        point = points[i % count, j % count]
        far = np.hypot(i + point[..., 0] - row, j + point[..., 1] - column)
        number = np.where(far < first, numbers[i % count, j % count], number)
        first, second = np.minimum(first, far), np.minimum(second, np.maximum(first, far))
    return first, second, number


def pebbles(count, share, seed):
    far, _, number = cells(count, seed)
    radius = .12 + .3 * (number / share) ** 2
    return np.sqrt(np.maximum(1 - (far / radius) ** 2, 0)) * (number < share) * radius / .42


def sand():
    row, column = np.mgrid[0:SIZE, 0:SIZE] / SIZE
    share = (row * 22 + column * 4 + tiling(SIZE, 3, seed=1) * .5 + tiling(SIZE, 10, 7, 2) * .13) % 1
    ripples = smooth(0, 1, np.minimum(share / .66, (1 - share) / .34)) - .5
    return .5 + ripples * .3 * smooth(-1, 1.2, tiling(SIZE, 3, seed=3)) + tiling(SIZE, 5, seed=4) * .06 + tiling(SIZE, 300, seed=5) * .02


def track():
    return .48 + tiling(SIZE, 7, seed=6) * .07 + tiling(SIZE, 40, seed=7) * .025 + tiling(SIZE, 300, seed=8) * .02 + pebbles(40, .1, 9) * .3


def gravel():
    return .36 + tiling(SIZE, 8, seed=10) * .06 + tiling(SIZE, 250, seed=11) * .025 + np.maximum(pebbles(26, .4, 12) * .6, pebbles(70, .6, 13) * .35)


def clay():
    first, second, number = cells(9, 14)
    return .12 + smooth(0, .07, second - first) * (.42 + .12 * number + .08 * first) + tiling(SIZE, 120, seed=15) * .015


def write_rock():
    """Flakes that have split off along faint beds."""
    first, second, number = cells(7, 20)
    cracks = (1 - smooth(0, .03, second - first)) * smooth(0, 1, tiling(SIZE, 4, seed=21))
    beds = tiling(SIZE, 5, 22, 22)
    # Their edges are worn, or they would look stitched from near.
    steps = np.pad(number * .8 + cells(13, 23)[2] * .3 - cracks * .6, 9, "wrap")
    heights = blurred(steps, 2)[9:-9, 9:-9] * 1.5 + beds * .09 + tiling(SIZE, 90, seed=24) * .035
    shade = .84 + (number - .5) * .16 + beds * .02 + tiling(SIZE, 24, seed=25) * .02 + tiling(SIZE, 200, seed=26) * .025 - cracks * .25
    images.write(output("rock.jpg"), images.to_screen(np.dstack([shade] * 3)), 76)
    images.write(output("rock-normal.jpg"), images.normals_of(heights, 2.4), 80)


write_rock()
for relief in (sand, track, gravel, clay):
    write_relief(relief.__name__, relief())
