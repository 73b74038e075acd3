"""The skies of Boreal: dusk under an aurora, a pale morning, and a stormy night. The first has a second picture,
from which its levels take their light: snow throws back far more than a sky shows."""

import numpy as np

from noise import clouds, mixed, smooth
from panorama import directions, enlarged, write_panorama


def sunward(x, y, z, sun):
    return np.clip(x * sun[0] + y * sun[1] + z * sun[2], -1, 1) * .5 + .5


def overhead(x, y, z, low=.13):
    """Places on a level high above."""
    return x / (np.maximum(y, 0) + low), z / (np.maximum(y, 0) + low)


def aurora(x, y, z):
    bearing, rise, light = np.arctan2(x, z), np.arcsin(y), 0
    for seed, (middle, reach, foot, slope, bright) in enumerate([(.35, 1.1, .4, .17, .62), (.1, .9, .28, -.05, .24), (.7, 1.3, .6, .2, .36),
                                                                 (2.7, 1.2, .38, -.15, .45), (1.8, .8, .3, .08, .22)]):
        along = (bearing - middle + np.pi) % (2 * np.pi) - np.pi
        along = along + .035 * np.sin(along * 15 + seed * 2) + (rise - .3) * .2 * along
        above = rise - (foot + slope * along + .04 * np.sin(along * 5.5 + seed * 2.2) + .012 * np.sin(along * 17 + seed))
        rays = .2 + 1.1 * clouds(along * 30 + 99, above * 1.2 + 9, seed=seed, octaves=3, fading=.7)
        curtain = smooth(-.014, .01, above) * np.exp(-np.maximum(above, 0) / (.025 + .07 * rays)) * rays * smooth(reach, reach * .4, np.abs(along))
        light = light + mixed((.08, .8, .42), (.35, .25, .95), smooth(.03, .2, above)) * (curtain * bright)[..., None]
    return light


def dusk():
    x, y, z = directions(2048)
    up, sun = np.maximum(y, 0), sunward(x, y, z, (-.85, .1, -.52))
    horizon, middle = mixed((.22, .4, .62), (1, .6, .3), smooth(.5, .97, sun)), mixed((.045, .15, .35), (.14, .27, .46), sun ** 3)
    light = mixed(mixed(horizon, middle, 1 - np.exp(-(up * 5) ** 1.7)), mixed((.012, .04, .14), (.03, .09, .24), sun ** 3), smooth(.12, .7, up))
    streaks = smooth(.5, .75, clouds(x * 3 + 9, y * 40 + 50, z * 3 + 9, 5, 4)) * smooth(.27, .1, y)
    light = mixed(light, mixed((.4, .46, .66), (1, .68, .46), smooth(.25, .85, sun)), streaks * .6)
    light[:512] += aurora(x[:512], y[:512], z[:512])
    light = enlarged(mixed(light, (.3, .42, .6), smooth(0, -.1, y)))
    y = directions(4096)[1]
    stars = smooth(.9994, 1, np.random.default_rng(2).random(y.shape) - y ** 4 * .0005) ** 3 * smooth(.2, .5, y) * .6
    write_panorama("boreal", light + stars[..., None], 90)

    x, y, z = directions(256)
    glow = mixed((.27, .43, .68), (.8, .62, .5), smooth(.6, 1, sunward(x, y, z, (-.85, .1, -.52))))
    write_panorama("boreal-light", mixed(mixed(glow, (.2, .34, .6), smooth(.1, .6, y)), (.42, .5, .66), smooth(0, -.3, y)))


def morning():
    x, y, z = directions(2048)
    up, sun = np.maximum(y, 0), sunward(x, y, z, (.75, .45, -.48))
    light = mixed(mixed((.42, .56, .74), (.7, .68, .62), sun ** 3), (.035, .15, .46), 1 - np.exp(-up * 4.5))
    across, along = overhead(x, y, z)
    cover, nearer = (clouds(across * .8 + 40 + way, along * 1.1 + 40 - way * .6, seed=7, octaves=6, fading=.55) for way in (0, .09))
    cloud = mixed((.36, .45, .62), (.95, .9, .84), smooth(-.07, .06, cover - nearer) * smooth(.85, .55, cover))
    light = mixed(light, cloud, smooth(.53, .66, cover) * smooth(.01, .14, y) * .92)
    write_panorama("cedar", mixed(light, (.55, .63, .76), smooth(0, -.1, y)))


def storm():
    x, y, z = directions(2048)
    moon, (across, along) = sunward(x, y, z, (.4, .5, .77)), overhead(x, y, z, .25)
    whirl = [clouds(across * .9 + 40, along * .9 + 40, seed=seed, octaves=3) * 1.3 for seed in (11, 12)]
    cover = clouds(across * 1.1 + whirl[0] + 40, along * 1.4 + whirl[1] + 40, seed=13, octaves=6, fading=.56)
    behind = mixed((.04, .075, .13), (.42, .55, .66), moon ** 14)
    light = mixed(behind, mixed((.011, .02, .04), (.035, .055, .09), moon ** 4), smooth(.36, .62, cover))
    light += behind * (smooth(.09, 0, np.abs(cover - .42)) * .35)[..., None]
    write_panorama("turbulent", mixed(light, (.06, .095, .15), smooth(.2, 0, y)))


for paint in (dusk, morning, storm):
    paint()
