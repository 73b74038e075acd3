"""What the floors and armour inside a room mirror, and the light that its walls throw back. These are never
seen themselves."""

import numpy as np

from noise import mixed, smooth
from panorama import directions, write_panorama

WARM, COOL = (1, .62, .32), (.42, .68, 1)

x, y, z = directions(512)
turn, rise = np.degrees(np.arctan2(x, z)), np.degrees(np.arcsin(y))


def patch(middle, size, soft=3):
    """In degrees: around and up."""
    off = np.abs((turn - middle[0] + 180) % 360 - 180)
    return smooth(soft, -soft, off - size[0] / 2) * smooth(soft, -soft, np.abs(rise - middle[1]) - size[1] / 2)


def hangar():
    light = mixed((.085, .07, .06), (.04, .07, .13), smooth(-.5, .7, z + y * .6))
    light = mixed(light, (.045, .05, .06), smooth(0, -.2, y))
    light = mixed(light, (.22, .40, .75), patch((4, 13), (54, 22), 5))
    light = mixed(light, (.95, .78, .62), patch((0, 15), (20, 18), 6))
    for side in (-140, -105, -68, -42, 48, 76, 108, 142):
        light = mixed(light, WARM, patch((side, 17), (3.5, 24), 1.5))
    for high in (38, 62):
        light = mixed(light, COOL, np.maximum(patch((4, high), (56, 4), 2), patch((180, high), (56, 4), 2)))
    return light


def deck():
    light = mixed((.15, .125, .105), (.075, .07, .17), smooth(-.35, -.1, z))
    light = mixed(light, (.05, .075, .085), smooth(0, -.2, y))
    light = mixed(light, (.45, .68, 1), patch((-14, 17), (44, 38), 9))
    light = mixed(light, (.9, .75, .55), patch((0, 63), (400, 5)))
    for side in range(15, 360, 30):
        light = mixed(light, WARM, patch((side, 6), (1.5, 12), 1))
    return light


write_panorama("hangar-light", hangar())
write_panorama("deck-light", deck())
