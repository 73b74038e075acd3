"""Six skies over dry land. Each is brightest where its level has the sun, which the game adds."""

import math

import numpy as np

from noise import clouds, mixed, smooth
from panorama import directions, enlarged, write_panorama

x, y, z = directions(1024)
up = np.maximum(y, 0)


def toward(height, way):
    """1 at the sun that stands so high and shines that way, 0 opposite."""
    height, way = math.radians(height), math.radians(way)
    return (y * math.sin(height) - (x * math.sin(way) + z * math.cos(way)) * math.cos(height)) * .5 + .5


def gradient(horizon, middle, top, falling=6.5):
    return mixed(mixed(horizon, middle, 1 - np.exp(-up * falling)), top, smooth(.08, .85, up))


def deck(size, cover, seed, stretch=1, soft=.1):
    """A layer of clouds: how much they hide, and how much light their upper edges catch."""
    def thickness(rise):
        return clouds(x / (rise + .22) / size / stretch, z / (rise + .22) / size, seed=seed, octaves=6, fading=.52)
    here = thickness(up)
    lit = smooth(-.07, .07, here - thickness(up + .025)) * .65 + .35 * smooth(1.25 - cover, 1 - cover, here)
    return smooth(1 - cover, 1 - cover + soft, here) * smooth(.01, .12, y), lit


def clouded(light, layer, shade, shine, strength=1):
    return mixed(light, mixed(shade, shine, layer[1]), layer[0] * strength)


def write(name, light, ground, stars=0):
    light = enlarged(mixed(light, ground, smooth(-.02, -.2, y)))
    rise = directions(2048)[1]
    dice = np.random.default_rng(3).random((2, *rise.shape))
    shining = (dice[0] > 1 - .005 * np.sqrt(1 - rise ** 2)) * dice[1] ** 5 * smooth(.03, .3, rise)
    write_panorama(name, light + shining[..., None] * stars)


def titan():
    sun = toward(30, 250)
    light = gradient(mixed((.95, .5, .2), (1, .72, .36), sun ** 3), mixed((.13, .33, .42), (.5, .5, .38), sun ** 4), (.03, .15, .32), 5.5)
    write("titan", clouded(light, deck(.45, .45, 5, 3, .14), (.7, .42, .28), (1, .76, .46), .85), (.42, .25, .13))


def arid():
    """A storm stands behind the sunlit land."""
    sun = toward(33, 35)
    light = gradient(mixed((.5, .47, .44), (.85, .76, .62), sun ** 2), (.17, .25, .36), (.1, .2, .38))
    light = clouded(light, deck(.8, .56, 9, 1.3, .07), mixed((.05, .08, .14), (.13, .17, .25), sun ** 2), mixed((.3, .35, .44), (.8, .76, .7), sun ** 2))
    write("arid", light, (.45, .33, .22))


def nebula_night():
    """A nebula stands in the north and the west; in the east, the galaxy rises from the first light of the day."""
    band = np.exp(-((x * .75 + y * .62 - z * .25 + (clouds(x * 2, y * 2, z * 2, 1, 3) - .5) * .5) / .3) ** 2)
    gas, dust = (clouds(x * size, y * size, z * size, seed, 6, .58) for size, seed in ((3, 2), (5, 3)))
    glow = mixed((.03, .2, .34), (.42, .08, .3), smooth(.4, .6, clouds(x * 1.6, y * 1.6, z * 1.6, 4, 3)))
    light = gradient((.085, .12, .22), (.022, .04, .11), (.008, .014, .05), 5)
    light += (glow + band[..., None] ** 4 * (.14, .1, .08)) * (band * smooth(.3, .75, gas) * smooth(.66, .45, dust) * smooth(0, .2, y))[..., None]
    east = smooth(-.25, .95, x)
    light += mixed((.3, .115, .05), (.05, .08, .14), smooth(0, .3, up)) * (east ** 2 * np.exp(-up * 6))[..., None]
    aside = np.abs(y * .55 - x * .12 + z * .83 + (clouds(x * 3, y * 3, z * 3, 6, 4) - .5) * .22)
    lane = smooth(.0, .09, np.abs(aside + (dust - .5) * .3 - .03)) * smooth(.75, .4, dust)
    milk = np.exp(-(aside / .2) ** 2) * smooth(.25, .7, gas) * (.25 + .75 * lane) * smooth(.02, .25, y) * smooth(-.1, .6, x)
    light += mixed((.13, .2, .42), (.62, .42, .34), np.exp(-(aside / .1) ** 2) * smooth(.3, .9, x)) * milk[..., None]
    write("nebula-night", light, (.04, .045, .08), .9)


def fire():
    sun = toward(27, 108)
    light = gradient(mixed((.66, .3, .24), (1, .52, .16), sun ** 2), mixed((.26, .2, .38), (.7, .34, .26), sun ** 4), (.07, .11, .32), 5)
    light = clouded(light, deck(.7, .5, 12, 2, .14), mixed((.2, .13, .26), (.42, .15, .18), sun ** 2), mixed((.9, .36, .3), (1, .6, .24), sun ** 2), .92)
    write("fire", light, (.4, .22, .13))


def cumulus():
    light = gradient((.62, .68, .72), (.17, .36, .64), (.05, .17, .48), 7)
    write("cumulus", clouded(light, deck(.6, .43, 17, soft=.05), (.46, .53, .66), (1, .98, .94)), (.5, .44, .36))


def quarry():
    """Dust from the pits warms the horizon of a clear day; streaks of it hang high up."""
    sun = toward(26, 68)
    light = gradient(mixed((.82, .68, .54), (1, .84, .58), sun ** 3), mixed((.19, .46, .7), (.62, .72, .68), sun ** 5), (.045, .2, .5), 5.5)
    write("quarry", clouded(light, deck(.32, .43, 21, 5, .2), (.74, .62, .56), (1, .9, .76), .8), (.6, .43, .31))


for paint in (quarry, titan, arid, nebula_night, fire, cumulus):
    paint()
