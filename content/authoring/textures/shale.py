"""Split rock, 7 m of it: thin flat beds that dip gently and have broken off in flakes, with large faces between. Shale is
nearly grey, since the corners of the rocks give the colour. Slate lies level, is broken deeper, and snow lies on its ledges."""

import numpy as np

import images
from noise import mixed, smooth, tiling
from output import output

SIZE = 1024
# Each bed goes around the picture so often before it meets its own beginning, and rises by its height meanwhile.
TURNS = 3
# Few are thick, and the thin ones lie together.
BEDS = np.array([.33, .05, .04, .24, .04, .06, .24])


def soft(field, across, up=None, dip=1):
    """Without what is finer than so many forms to a side, counted along the beds and across them. Level beds have no dip."""
    waves = np.fft.fftfreq(SIZE) * SIZE
    along, aside = waves[None] - waves[:, None] * dip / TURNS, waves[:, None] + waves[None] * dip / TURNS
    keep = np.exp(-(along / across) ** 2 - (aside / (up or across)) ** 2)
    return np.fft.ifft2(np.fft.fft2(field) * keep).real


def bedded(across, up, seed, dip=1):
    """Noise as `tiling` makes it, whose forms lie as the beds do."""
    field = soft(np.random.default_rng(seed).normal(size=(SIZE, SIZE)), across, up, dip)
    return (field - field.mean()) / field.std()


def broken_beds(seed=4, shares=(.22, .56, .22), dip=1):
    """How far out each flake stands, and a number from -1 to 1 for its bed's tone. The shares are of those that lie deep, stand
    like most, and stand out."""
    dice = np.random.default_rng(seed)
    row, column = np.mgrid[0:SIZE, 0:SIZE] / SIZE
    rise = (row + tiling(SIZE, 3, seed=1) * (.003 if dip else .009) + tiling(SIZE, 60, 16, 2) * .0011) * TURNS + column * dip
    turn, up = np.floor(rise), rise % 1
    tops = np.cumsum(BEDS / BEDS.sum())
    bed = np.minimum(np.searchsorted(tops, up), len(BEDS) - 1)
    # Level ones meet their own beginnings at once, so that there are more of them, and they are shorter.
    rounds, kinds, fewest, most = (TURNS, len(BEDS), 5, 9) if dip else (1, len(BEDS) * TURNS, 2, 4)
    flakes = dice.integers(fewest, most, kinds)
    lean = (up - tops[bed]) * dice.uniform(-.5, .5, len(BEDS))[bed]
    if not dip:
        bed = bed + len(BEDS) * (turn.astype(int) % TURNS)
    # Each breaks at places of its own, along lines that lean and are ragged.
    along = (column - turn * dip + lean + tiling(SIZE, 9, 14, 3) * .006 + tiling(SIZE, 50, seed=4) * .002) % rounds / rounds
    flake = (along * flakes[bed] + dice.random(kinds)[bed]).astype(int) % flakes[bed]
    # Neighbours often stand alike, and are one face then.
    out = dice.choice((0, .5, 1), (kinds, 9), p=shares)[bed, flake]
    return out, dice.uniform(-1, 1, kinds)[bed]


def split(dip=1):
    """Where a face has split along its bed, it lies a little deeper, within sharp edges and corners. With it come the thinnest
    layers, and stains that follow them."""
    along = bedded(2, 10, 5, dip) + bedded(30, 60, 6, dip) * .1
    across = bedded(9, 2, 12, dip) + bedded(30, 60, 13, dip) * .1
    scales = smooth(.3, .36, along) * smooth(-.1, -.04, across) - smooth(-.45, -.51, along) * smooth(.1, .04, across)
    return scales, bedded(7, 130, 7, dip) * smooth(-.4, 1.4, bedded(3, 7, 8, dip)), bedded(3, 6, 10, dip)


out, tone = broken_beds()
scales, laminae, dust = split()
grain = tiling(SIZE, 300, seed=9)
heights = soft(out, 330) * .5 + soft(scales, 330) * .13 + laminae * .014 + tiling(SIZE, 26, seed=11) * .035 + grain * .017
# What lies deeper than its surroundings is in their shade.
hollow = np.clip(soft(heights, 45) - heights, -.1, .3)
shade = .78 + tone * .012 + (out - .5) * .035 + dust * .012 + laminae * .009 + grain * .014 - hollow * .6
colour = mixed((.965, .985, 1.03), (1.025, 1, .97), smooth(-1.8, 1.8, dust + tone * .8)) * shade[..., None]
images.write(output("face.jpg"), images.to_screen(colour), 80)
images.write(output("face-normal.jpg"), images.normals_of(heights, 2.5), 80)


def above(field, pixels):
    """What is so many pixels higher up."""
    return np.roll(field, pixels, 0)


def slate():
    """Its colour with the shade below each ledge and the snow on it, so that it needs no light to look broken; and its heights."""
    out, tone = broken_beds(21, (.33, .34, .33), 0)
    thin, other = broken_beds(8, (.3, .4, .3), 0)
    scales, laminae, dust = split(0)
    stands = soft(out + thin * .45, 300, dip=0)
    heights = stands * .5 + soft(scales, 330, dip=0) * .15 + laminae * .03 + tiling(SIZE, 26, seed=33) * .04 + grain * .02
    # A ledge shades what is below it, and holds the snow that lies above it.
    shade, snow, deep = np.zeros_like(out), np.zeros_like(out), 4 + 9 * smooth(-1.2, 1.8, bedded(12, 9, 34, 0))
    for pixels in range(1, 15):
        shade = np.maximum(shade, np.clip(above(stands, pixels) - stands, 0, 1) * (1 - pixels / 15))
        snow = np.maximum(snow, smooth(.2, .42, above(stands, -pixels) - stands) * smooth(0, 2, deep - pixels))
    snow *= smooth(-.9, .1, bedded(6, 14, 35, 0) + tiling(SIZE, 90, seed=36) * .25)
    light = .3 + tone * .035 + other * .03 + (stands - .7) * .15 + laminae * .03 + grain * .018 + dust * .015
    light = np.clip(light * (1 - shade * .8), .03, 1)
    rock = mixed((.92, .97, 1.07), (1.03, 1, .97), smooth(-1.8, 1.8, dust + tone)) * light[..., None]
    return mixed(rock, (.93, .97, 1), snow), heights + snow * .12


colour, heights = slate()
images.write(output("slate.jpg"), images.to_screen(colour), 82)
images.write(output("slate-normal.jpg"), images.normals_of(heights, 2.5), 80)
