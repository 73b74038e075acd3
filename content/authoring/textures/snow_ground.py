"""The reliefs of Boreal's layers, each 7 m wide in the game; and the faces of its ice, slate and bones."""

import numpy as np

import images
from noise import mixed, smooth, tiling
from output import output

SIZE = 1024
ROW, COLUMN = np.mgrid[0:SIZE, 0:SIZE] / SIZE


def noise(across, along=None, seed=0):
    return tiling(SIZE, across, along, seed)


def shifted(picture, down, right=0):
    return picture[((ROW + down) * SIZE).astype(int) % SIZE, ((COLUMN + right) * SIZE).astype(int) % SIZE]


def plates(across, along, seed, bent=.02):
    """A broken sheet: how far each pixel is from a crack, and a number from 0 to 1 for its plate."""
    dice = np.random.default_rng(seed)
    points, numbers = dice.uniform(.05, .95, (along, across, 2)), dice.random((along, across))
    row, column = ROW * along + noise(across * 4, seed=seed + 1) * bent, COLUMN * across + noise(across * 4, seed=seed + 2) * bent
    first, second, number = np.full(row.shape, 9.0), np.full(row.shape, 9.0), 0
    for down, right in np.ndindex(3, 3):
        i, j = np.floor(row).astype(int) + down - 1, np.floor(column).astype(int) + right - 1
        point = points[i % along, j % across]
        far = np.hypot(i + point[..., 0] - row, j + point[..., 1] - column)
        number = np.where(far < first, numbers[i % along, j % across], number)
        first, second = np.minimum(first, far), np.minimum(second, np.maximum(first, far))
    return second - first, number


def snow():
    """The wind carves it into long shallow ledges."""
    swell = shifted(noise(2.2, 6, 1), noise(3, seed=2) * .018) + noise(9, 26, 3) * .13
    ledges = smooth(.35, .85, swell) + smooth(-.9, -.4, swell)
    crust = smooth(.9, 1.15, noise(14, 22, 60) + noise(70, seed=61) * .12) * smooth(-.4, .8, noise(4, seed=62))
    grain = noise(60, seed=5) * .006 + noise(170, seed=6) * .006
    return .5 + swell * .13 + (ledges - 1) * .13 * smooth(-1, 1, noise(3, seed=4)) - crust * .05 + grain


def road():
    lumps = smooth(1.1, 2.4, noise(34, seed=7)) * smooth(-.5, 1, noise(5, seed=8))
    return .48 + noise(6, seed=9) * .07 + noise(22, seed=10) * .03 + noise(140, seed=11) * .012 + lumps * .16


def ruts():
    """A road that runs from south to north, with the prints of tracks on it."""
    heights = road()
    for number, middle in enumerate((.08, .45, .27, .64, .84)):
        aside = np.abs((COLUMN + np.sin(ROW * 2 * np.pi + number // 2 * 2) * .012 - middle + .5) % 1 - .5)
        fresh = smooth(-1.6, .2, noise(2, 2, 50 + number // 2)) * (1 if number < 2 else .45)
        cleats = smooth(-.4, .4, np.sin((ROW + aside * .5) * 2 * np.pi * 30))
        heights += fresh * (smooth(.052, .04, aside) * (cleats * .16 - .4) + smooth(.022, 0, np.abs(aside - .062)) * .14)
    return heights


def ice():
    """Cracks that wander and heal. No cells, since one looks down on a whole lake, where these would stand in rows."""
    def cracks(size, wide, seed):
        return smooth(wide, wide * .2, np.abs(noise(size, seed=seed) + noise(size * 9, seed=seed + 1) * .045)) * smooth(-.6, .5, noise(size + 1, seed=seed + 2))
    lines = np.maximum(cracks(2.6, .022, 12) * .72, cracks(6, .03, 15) * .36)
    clouded = smooth(-.6, 2, noise(5, seed=63) + noise(18, seed=64) * .35)
    bubbles = smooth(2.3, 3, noise(90, seed=20)) * smooth(0, 1, noise(6, seed=65)) * .3
    return .13 + noise(3, seed=19) * .02 + clouded * .06 + np.maximum(lines, bubbles)


def scree():
    """Snow lies on what is high, between dark chips."""
    crack, number = plates(24, 30, 21, .05)
    chips = smooth(.05, .16, crack) * (number < .5 + noise(5, seed=24) * .2)
    return .72 + noise(9, seed=25) * .08 - chips * (.72 - .4 * number) + noise(200, seed=26) * .012


def glacier():
    """Old winters lie in it as level lines, crossed by cracks that catch the light."""
    crack, number = plates(4, 2, 30, .03)
    hair, _ = plates(11, 5, 33, .03)
    winters = shifted(noise(1.5, 42, 36), noise(3, seed=37) * .006 + number * .1)
    # They taper off and come again, and a haze of bubbles hangs around some.
    open_ = smooth(-.7, 1.3, noise(5, seed=66) + noise(24, seed=67) * .3)
    lines = smooth(.001 + .02 * open_, 0, crack) * (.12 + .42 * open_) + smooth(.2, 0, crack) * .16 * open_
    lines += smooth(.03, 0, hair) * .2 * smooth(0, 1.2, noise(3, seed=38)) + smooth(1.9, 2.8, noise(120, seed=68)) * .18 * smooth(0, 1.4, noise(5, seed=69))
    tone = .4 + (number - .5) * .3 + winters * .045 + noise(36, 2, 39) * .045 + lines
    return mixed((.5, .72, .88), (1, 1, 1), np.clip(tone, 0, 1)), number * .5 + noise(14, 7, 40) * .1 + smooth(0, .05, crack) * .06


def slate():
    crack, number = plates(3, 9, 41, .03)
    leaves = noise(4, 70, 44)
    tone = (.45 + (number - .5) * .55 + leaves * .05 + noise(90, seed=45) * .04) * (.45 + .55 * smooth(0, .05, crack))
    colour = mixed((.42, .44, .52), (.92, .9, .92), np.clip(tone, 0, 1))
    heights = number * .8 + leaves * .025 + smooth(0, .08, crack) * .16 + noise(24, seed=46) * .04
    return shifted(colour, COLUMN), shifted(heights, COLUMN)


def bone():
    """Weathered along its fibres, with pits, and with hair cracks in which old dirt lies."""
    crack, _ = plates(6, 14, 51, .12)
    fibres, stains = noise(9, 60, 57), smooth(-.4, 1.8, noise(5, 7, 58))
    pits = smooth(1.7, 2.5, noise(60, seed=59)) * smooth(0, 1.2, noise(5, seed=60))
    split = smooth(.045, 0, crack) * smooth(.2, 1.3, noise(4, 6, seed=61))
    tone = (.97 - stains * .17 + fibres * .018 + noise(30, 40, 63) * .03) * (1 - .55 * split) * (1 - .4 * pits)
    return mixed((.3, .2, .13), (1, .97, .9), np.clip(tone, 0, 1)), fibres * .025 + noise(16, 24, 62) * .06 - split * .22 - pits * .16


for relief in (snow, road, ruts, ice, scree):
    images.write(output(f"{relief.__name__}.jpg"), np.dstack([relief()] * 3), 95 if relief is snow else 82)
for face in (glacier, slate, bone):
    colour, heights = face()
    images.write(output(f"{face.__name__}.jpg"), colour, 82)
    images.write(output(f"{face.__name__}-normal.jpg"), images.normals_of(heights, 4), 82)
