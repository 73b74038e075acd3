"""Zephyr's teal sky at five hours. The game adds the giant that it circles."""

import math

import numpy as np

from noise import clouds, mixed, smooth
from panorama import directions, enlarged, write_panorama
from zephyr_hours import HOURS, Hour

# How the night over the core ends, once the war is won. `levels/ZephyrCore.py` has its sun there, too.
HOURS = {**HOURS, "sunrise": Hour((9, 162), HOURS["night"].planet)}
WIDTH = 4096
HEIGHTS = (0, .07, .2, .42, .9)
# The air at those heights; the glow around the sun; clouds far from it and near it; how much is clouded.
PAINTS = {
    "day": ([(.72, .72, .56), (.4, .62, .55), (.12, .43, .48), (.015, .17, .33), (.006, .055, .17)],
            (.5, .33, .14), (.78, .66, .62), (1, .85, .68), .5),
    "dawn": ([(.86, .58, .46), (.72, .46, .46), (.34, .34, .5), (.08, .2, .38), (.02, .08, .2)],
             (.7, .42, .12), (.82, .44, .46), (1, .76, .5), .46),
    "dusk": ([(.8, .42, .16), (.55, .36, .2), (.13, .23, .27), (.012, .06, .15), (.003, .012, .055)],
             (.55, .2, .03), (.3, .18, .26), (.95, .4, .2), .52),
    "night": ([(.06, .15, .17), (.025, .1, .135), (.008, .045, .09), (.003, .014, .045), (.002, .005, .02)],
              (0, .02, .04), (.04, .1, .14), (.08, .16, .22), .55),
    "sunrise": ([(.8, .36, .16), (.52, .27, .22), (.1, .23, .31), (.012, .07, .16), (.002, .012, .05)],
                (.5, .17, .02), (.42, .18, .26), (1, .46, .22), .5)}
STARS = {"dusk": .35, "night": 1, "sunrise": .4}


def toward(height, bearing):
    height, bearing = math.radians(height), math.radians(bearing)
    return np.array([math.sin(bearing) * math.cos(height), math.sin(height), math.cos(bearing) * math.cos(height)], np.float32)


def air(hour, seed):
    colours, glow, far_cloud, near_cloud, clear = PAINTS[hour]
    x, y, z = ways = directions(WIDTH // 2)
    height, way = HOURS[hour].sun
    up, sunward = np.maximum(y, 0), np.dstack(ways) @ toward(height, way + 180) * .5 + .5
    light = np.dstack([np.interp(up, HEIGHTS, channel) for channel in zip(*colours)])
    light += np.multiply.outer(sunward ** 5 * np.exp(-up * 3.5), glow)

    top = np.s_[:WIDTH // 8]
    across, along = ((x * .6 + z * .8) / (up + .16))[top], ((z * .6 - x * .8) / (up + .16))[top]
    bend = clouds(across * .6, along * .6, seed=seed, octaves=3)
    veil = smooth(clear, clear + .22, clouds(across * .42 + bend, along * 1.1 + bend * 1.7, seed=seed + 1, octaves=6, fading=.57))
    light[top] = mixed(light[top], mixed(far_cloud, near_cloud, sunward[top] ** 2), veil * (smooth(.01, .1, y) * smooth(.6, .22, y))[top] * .8)
    return mixed(light, np.multiply(colours[0], (.3, .22, .26)), smooth(-.03, -.25, y))


ways = np.dstack(directions(WIDTH))
for number, (hour, stands) in enumerate(HOURS.items()):
    light = enlarged(air(hour, 7 + number * 2).astype(np.float32))
    if hour in STARS:
        dice, up = np.random.default_rng(number), ways[..., 1]
        in_the_open = ways @ toward(*stands.planet[:2]) < math.cos(math.radians(stands.planet[2] / 2))
        stars = (dice.random(up.shape) < .0008 * (1 - up * up) * smooth(.15, .5, up)) & in_the_open
        light[stars] += (.04 + dice.random((stars.sum(), 1)) ** 6) * STARS[hour]
    write_panorama(f"zephyr-{hour}", light, 86)
