"""The reliefs of Boreal's layers, each 7 m wide in the game; and the faces of its ice and bones."""

import math

import numpy as np

import images
from noise import mixed, smooth, tiling
from output import output

SIZE = 1024
ROW, COLUMN = np.mgrid[0:SIZE, 0:SIZE] / SIZE


def noise(across, along=None, seed=0):
    return tiling(SIZE, across, along, seed)


TREMBLE = noise(60, seed=11)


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
    # Each gust has left a thin sheet that ends in a ragged brink.
    brinks = 0
    for count, bent, seed in ((8, .55, 63), (13, .5, 73)):
        sheets = (ROW * count + noise(5, 3, seed) * bent + noise(24, 15, seed + 1) * .11 + noise(70, seed=seed + 2) * .02) % 1
        brinks = brinks + (sheets * smooth(1, .84, sheets) - .43) * smooth(-.1, 1.1, noise(5, 7, seed + 3)) * 4 / count
    # At one's feet it has ripples, crumbs and grain.
    ripples = shifted(noise(12, 46, 95), noise(7, seed=96) * .006) * smooth(-1, 1, noise(3, 5, 97))
    crumbs = smooth(1.5, 2.1, noise(64, seed=98)) * smooth(-.4, 1.2, noise(6, seed=99))
    grain = noise(110, seed=5) * .011 + noise(230, seed=6) * .008
    heights = .56 + swell * .08 + (ledges - 1) * .11 * smooth(-1, 1, noise(3, seed=4)) + brinks * .55
    return heights - crust * .025 + ripples * .04 + crumbs * .06 + grain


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


def far_from(start, end):
    """How far each pixel is from a line, to which side of it, and at which share of its length; all repeat."""
    along, length = np.subtract(end, start), math.dist(start, end)
    right, down = ((grid - middle + .5) % 1 - .5 for grid, middle in zip((COLUMN, ROW), np.add(start, end) / 2))
    share = (right * along[0] + down * along[1]) / length ** 2
    aside = (right * along[1] - down * along[0]) / length
    return np.hypot(aside, np.maximum(np.abs(share) - .5, 0) * length), aside, share + .5


def fractures(count, seed, widest):
    """White cracks that run straight, bend and branch, each with the broken face that one sees below it on one side."""
    dice = np.random.default_rng(seed)
    bright, faces = np.zeros_like(ROW), np.zeros_like(ROW)
    open_ends = []
    for _ in range(count):
        at, way, wide = dice.random(2), dice.uniform(0, math.tau), dice.uniform(.7, 1) * widest
        open_ends += [(at, way, wide, 6), (at, way + math.pi, wide, 6)]
    while open_ends:
        at, way, wide, steps = open_ends.pop()
        side = dice.choice((-1, 1))
        for step in range(steps):
            way += dice.normal(0, .33)
            end = at + np.array((math.cos(way), math.sin(way))) * dice.uniform(.05, .13)
            thinner = wide * (.86 if step < steps - 1 else .2)
            far, aside, share = far_from(at, end)
            # None is thinner than a few pixels, or it would be a row of dots.
            width = np.maximum(wide + (thinner - wide) * np.clip(share, 0, 1), .0032)
            bright = np.maximum(bright, smooth(width * .5, width * .12, far + TREMBLE * width * .12) * min(1, .35 + wide * 70))
            # Such a face is broken like a shell.
            faces = np.maximum(faces, smooth(wide * 9, 0, far) * smooth(0, wide * 2.5, aside * side) * min(1, wide * .9 / widest))
            if wide > widest * .3 and dice.random() < .5:
                open_ends.append((end, way + dice.choice((-1, 1)) * dice.uniform(.5, 1.2), wide * dice.uniform(.4, .7), int(dice.integers(2, 5))))
            at, wide = end, thinner
    return bright, faces


def ice():
    """Clear and deep, with fractures, bubbles that froze as they rose, and a bloom of frost here and there."""
    bright, faces = fractures(2, 12, .012)
    shells = .6 + .4 * np.sin(noise(7, seed=17) * 5 + noise(26, seed=18) * .5)
    frost = smooth(.5, 1.9, noise(4, seed=63) + noise(17, seed=64) * .4) * (.75 + .25 * smooth(-1, 1, noise(110, seed=68)))
    bubbles = smooth(2.3, 3, noise(90, seed=20)) * smooth(0, 1, noise(6, seed=65)) * .3
    return .1 + noise(3, seed=19) * .015 + frost * .13 + np.maximum(bright * .85, np.maximum(faces * shells * .2, bubbles))


def firn():
    """Old snow that no wind touches: grains of ice, trodden flat between crumbs, and cracks as the ground below moves."""
    cracks, _ = fractures(2, 70, .007)
    crumbs = smooth(1.5, 2.1, noise(48, seed=76)) * smooth(-.6, 1.2, noise(6, seed=77))
    grain = noise(120, seed=78) * .035 + noise(240, seed=79) * .03
    trodden = smooth(.2, .5, noise(9, seed=80) + noise(34, seed=81) * .15)
    return .54 + noise(5, seed=82) * .05 + trodden * .12 + grain + crumbs * .2 - cracks * .4


def scree():
    """Splinters of slate, a few large ones among small, stick out of the snow in patches. It has melted back around them."""
    patches = smooth(-.5, 1.1, noise(3, 4, 24) + noise(9, seed=25) * .25)
    stones, hollows = np.zeros_like(ROW), np.zeros_like(ROW)
    for across, along, seed, share in ((8, 13, 21, .3), (17, 26, 22, .32), (38, 52, 23, .12)):
        crack, number = plates(across, along, seed, .035)
        stands = smooth(.16, .26, crack + (patches - 1) * .5 + TREMBLE * .012) * (number < share)
        stones = np.maximum(stones, stands * (.6 + number / share * .4))
        hollows = np.maximum(hollows, smooth(-.05, .3, crack + (patches - 1) * .5) * (number < share))
    return .84 + noise(7, seed=26) * .05 + noise(60, seed=5) * .01 - hollows * .14 - stones * (.58 + noise(40, 90, 27) * .04)


def glacier():
    """One looks into it: old winters lie in it as soft level bands, between clouds, strings of bubbles and the faces of fractures.
    From near, the game shows all of it again and far finer. Whatever is rough then looks like leather, so only cracks are sharp."""
    bright, faces = fractures(3, 30, .008)
    winters = smooth(-.6, 1.2, shifted(noise(1.2, 15, 36), noise(2.5, seed=37) * .02))
    clouded = smooth(-.2, 1.9, noise(3, 5, 66) + noise(14, 19, 67) * .3)
    dimples = noise(13, 10, 40) + noise(31, 26, 39) * .2
    frost = smooth(.2, 1.3, noise(16, 21, 92) + noise(7, seed=93) * .7)
    tone = (.13 + winters * .13 + clouded * .27 + dimples * .03 + faces * .33 + frost * .07
            + np.maximum(bright * .65, bubbles(113) * .4))
    return mixed((.42, .66, .84), (1, 1, 1), np.clip(tone, 0, 1)), dimples * .07 + faces * .2 - bright * .12


def cave():
    """Ice that air has melted for ages: shallow hollows like those of spoons, and behind them clouds, cracks and strings of bubbles.
    It comes with its shading, since nothing lights the walls of a cave. From near, "flat.mat" lets one look into it, layer below layer."""
    def hollows(across, along, seed, bent):
        rim, _ = plates(across, along, seed, bent)
        return smooth(.8, 0, rim) * smooth(-1.6, .6, noise(4, seed=seed + 3))

    heights = hollows(6, 9, 101, .05) + hollows(15, 22, 105, .02) * .2
    lit = np.roll(heights, 3, 0) - np.roll(heights, -3, 0) + (np.roll(heights, 3, 1) - np.roll(heights, -3, 1)) * .4
    clouded = smooth(-.4, 1.7, noise(3, 4, 110) + noise(15, 18, 111) * .35)
    _, plate = plates(5, 4, 112, .04)
    cracks, faces = fractures(4, 117, .011)
    shells = .6 + .4 * np.sin(noise(6, seed=118) * 6 + noise(26, seed=119) * .4)
    tone = .395 + lit * .45 + heights * .06 + clouded * .12 + plate * .08 + faces * shells * .3
    return mixed((.3, .5, .7), (1, 1, 1), np.clip(np.maximum(tone, np.maximum(cracks * .95, bubbles(116))), 0, 1))


def bubbles(seed):
    """Air that froze as it rose, in strings; each is a ring with a glint in it."""
    dice, shown, reach = np.random.default_rng(seed), np.zeros_like(ROW), 12
    right, down = np.meshgrid(*[np.arange(-reach, reach + 1) / SIZE] * 2)
    for _ in range(26):
        at, size = dice.random(2), dice.uniform(.0025, .007)
        for _ in range(int(dice.integers(4, 13))):
            at, wide = at + (dice.normal(0, .007), dice.uniform(.012, .035)), size * dice.uniform(.4, 1.3)
            ring = smooth(.35, 0, np.abs(np.hypot(right, down * .8) / wide - .8)) * .75
            glint = smooth(.4, .1, np.hypot(right + wide * .3, down + wide * .35) / wide)
            column, row = (at * SIZE).astype(int)
            there = np.ix_((np.arange(-reach, reach + 1) + row) % SIZE, (np.arange(-reach, reach + 1) + column) % SIZE)
            shown[there] = np.maximum(shown[there], np.maximum(ring, glint))
    return shown


def glacier_light(colour):
    """What is white in the ice catches the light that wanders through it."""
    return mixed((.03, .2, .34), (.8, .95, 1), smooth(.08, .85, (colour[..., 0] - .42) / .58))


def bone():
    """Weathered along its fibres, with pits, and with hair cracks in which old dirt lies."""
    crack, _ = plates(6, 14, 51, .12)
    fibres, stains = noise(9, 60, 57), smooth(-.4, 1.8, noise(5, 7, 58))
    pits = smooth(1.7, 2.5, noise(60, seed=59)) * smooth(0, 1.2, noise(5, seed=60))
    split = smooth(.045, 0, crack) * smooth(.2, 1.3, noise(4, 6, seed=61))
    tone = (.97 - stains * .17 + fibres * .018 + noise(30, 40, 63) * .03) * (1 - .55 * split) * (1 - .4 * pits)
    return mixed((.3, .2, .13), (1, .97, .9), np.clip(tone, 0, 1)), fibres * .025 + noise(16, 24, 62) * .06 - split * .22 - pits * .16


def halved(picture):
    """Half the size will do for what is soft, and is read faster."""
    return picture.reshape(SIZE // 2, 2, SIZE // 2, 2, -1).mean((1, 3))


for relief in (snow, road, ruts, ice, firn, scree):
    images.write(output(f"{relief.__name__}.jpg"), np.dstack([relief()] * 3), 95 if relief is snow else 82)
images.write(output("cave.jpg"), cave(), 82)
colour, heights = bone()
images.write(output("bone.jpg"), colour, 82)
images.write(output("bone-normal.jpg"), images.normals_of(heights, 4), 82)
# Ice is smooth, and from near the squares of the file would show on it: most of all where it mirrors the sun.
colour, heights = glacier()
images.write(output("glacier.jpg"), colour, 94)
images.write(output("glacier-normal.png"), halved(images.normals_of(heights, 4)))
images.write(output("glacier-light.jpg"), images.to_screen(halved(glacier_light(colour))), 94)
