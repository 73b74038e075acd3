"""The head of a floodlight: a lamp that looks like one from near, too."""

import math

from mathutils import Euler, Vector


def add_floodlight(m, size, at, turn=(0, 0, 0), frame="graphite"):
    """A lamp whose pane lies in cells between the bars of a guard, below a visor; size = width, depth, height."""
    wide, deep, high = size
    aim = Euler([math.radians(angle) for angle in turn]).to_matrix()

    def fit(part, place, paint):
        m.box(part, Vector(at) + aim @ Vector(place), paint, 0, turn)
    m.lamp(size, at, turn, frame)
    bar = high * .07
    for share in (-1 / 6, 1 / 6):
        fit((bar, .03, high), (share * wide, deep * .56 + .01, 0), "graphite")
    fit((wide, .03, bar), (0, deep * .56 + .01, 0), "graphite")
    fit((wide * 1.16, deep * .7, .03), (0, deep * .8, high * .64), frame)
