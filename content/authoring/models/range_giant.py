"""The giant with its rings before the window of the range, as one sees it from inside. It shines by itself, since no
lamp reaches so far: wear the material "flat"."""

import numpy as np

from frost import Sculpture
from noise import clouds, mixed, smooth

LIGHT = np.array([-.74, -.5, .45])
BANDS = np.array([(.10, .22, .30), (.30, .52, .56), (.80, .80, .70), (.62, .50, .44), (.86, .72, .56), (.34, .40, .46), (.74, .78, .74), (.22, .42, .48), (.09, .16, .24)])
TILT, NOD = np.radians((20, -17))


def turned(x, y, z):
    """One sees its rings from above."""
    y, z = y * np.cos(NOD) + z * np.sin(NOD), z * np.cos(NOD) - y * np.sin(NOD)
    return x * np.cos(TILT) - z * np.sin(TILT), y, x * np.sin(TILT) + z * np.cos(TILT)


def giant(s, high=72, around=96):
    """Only the half that faces the window, which lies to the south."""
    up, way = np.meshgrid(np.linspace(-np.pi / 2, np.pi / 2, high + 1), np.linspace(.85 * np.pi, 2.15 * np.pi, around + 1), indexing="ij")
    x, y, z = np.cos(up) * np.cos(way), np.cos(up) * np.sin(way), np.sin(up)
    stray = (clouds(x * 3, y * 3, z * 14, 5) - .5) * .16 + (clouds(x * 9, y * 9, z * 30, 6) - .5) * .05
    place = np.clip((z + stray + 1) / 2, 0, 1) * (len(BANDS) - 1)
    colours = np.dstack([np.interp(place, range(len(BANDS)), channel) for channel in BANDS.T])
    x, y, z = turned(x, y, z)
    lit = smooth(-.12, .75, x * LIGHT[0] + y * LIGHT[1] + z * LIGHT[2])
    rim = smooth(.55, 0, -y) * smooth(0, .5, lit)
    colours = mixed(colours ** 1.5 * (lit * .62 + .006)[..., None], (.3, .62, .8), rim * .4)
    wide = around + 1
    faces = [(row * wide + k, row * wide + k + 1, (row + 1) * wide + k + 1, (row + 1) * wide + k) for row in range(high) for k in range(around)]
    s.add("Light", np.dstack([x, y, z]).reshape(-1, 3), faces, colours.reshape(-1, 3))


def rings(s, around=120):
    turns = np.linspace(0, 2 * np.pi, around + 1)
    for near, far, colour in [(1.32, 1.40, .25), (1.41, 1.56, .6), (1.565, 1.70, .8), (1.74, 1.86, .5), (1.87, 1.95, .32), (2.02, 2.05, .2)]:
        flat = [np.stack(turned(np.cos(turns) * r, np.sin(turns) * r, 0 * turns), 1) + (0, 0, 0) for r in (near, far)]
        points = np.concatenate(flat)
        # The giant's shadow lies on what is behind it.
        along = points @ LIGHT / np.linalg.norm(LIGHT)
        aside = np.linalg.norm(points - along[:, None] * LIGHT / np.linalg.norm(LIGHT), axis=1)
        shade = 1 - smooth(1.04, .94, aside) * (along < 0)
        faces = [(k, k + 1, around + 2 + k, around + 1 + k) for k in range(around)]
        s.add("Light", points, faces, np.array((.62, .52, .42)) * colour * (shade * .95 + .05)[:, None])


s = Sculpture("range_giant", crease=180)
giant(s)
rings(s)
s.write()
