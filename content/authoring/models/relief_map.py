"""A map that stands over a table: canyons between mesas, with a gate, ore and the ways of a swarm. It shines by itself; wear
the material "far-off"."""

import numpy as np

from frost import Sculpture
from noise import clouds, mixed, smooth

WIDE, LONG, HIGH = 2.0, 1.5, .42
COLUMNS, ROWS, STEPS = 84, 63, 4

x, y = np.meshgrid(np.linspace(-1, 1, COLUMNS + 1), np.linspace(-1, 1, ROWS + 1))
# A canyon winds through, and everything falls to the edge of the table.
canyon = np.abs(y - .35 * np.sin(x * 2.6 + .4) + .12 * np.sin(x * 7))
land = clouds(x * 2.1 + 5, y * 1.6 + 3, 0, 11, 4) * 1.5 - .25
land = land * smooth(.05, .42, canyon) * smooth(1.0, .8, np.maximum(np.abs(x), np.abs(y)))
level = np.clip(land, 0, 1) * STEPS
terraces = (np.floor(level) + smooth(.72, 1, level % 1)) / STEPS
north, east = np.gradient(terraces)
edge = smooth(.01, .09, np.hypot(north, east))
light = np.clip(.5 + (east * .8 - north * .6) * 9, .12, 1)
# The land is grey, so that the colours of the two sides and of the ore stand out from it.
colours = mixed((.012, .017, .022), (.06, .075, .088), terraces) + (edge * light)[..., None] * np.array((.13, .16, .18))
rim = np.maximum(np.abs(x), np.abs(y)) > .99
colours[rim] = (.3, .36, .4)
points = np.dstack([x * WIDE / 2, y * LONG / 2, terraces * HIGH]).reshape(-1, 3)
wide = COLUMNS + 1
s = Sculpture("relief_map", crease=180)
s.add("Light", points, [(row * wide + k, row * wide + k + 1, (row + 1) * wide + k + 1, (row + 1) * wide + k) for row in range(ROWS) for k in range(COLUMNS)], colours.reshape(-1, 3))


def pin(across, along, colour, tall=.2, wide=.035):
    """An arrow that points at a place."""
    column, row = round((across + 1) / 2 * COLUMNS), round((along + 1) / 2 * ROWS)
    foot = np.array((across * WIDE / 2, along * LONG / 2, terraces[row, column] * HIGH + .02))
    s.tube("Light", [foot, foot + (0, 0, tall * .45), foot + (0, 0, tall * .46)], [.004, wide, .001], [colour], 4)


OWN, FOE, ORE = (.03, .75, .53), (.6, .12, 1), (.05, .25, 1)


def bed(across):
    return .35 * np.sin(across * 2.6 + .4) - .12 * np.sin(across * 7)


for across in np.arange(-.8, .85, .1):
    pin(across, bed(across), FOE if across > -.55 else OWN, .07, .018)
pin(-.78, bed(-.78), OWN, .4, .075)
pin(.8, bed(.8), FOE, .4, .075)
for place in ((-.35, bed(-.35) + .2), (.3, bed(.3) - .18)):
    pin(*place, ORE, .34, .065)
s.write()
