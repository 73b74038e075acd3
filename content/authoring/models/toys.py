"""What players push about in the gallery. Both have their origin in the middle."""

import math

from hard_export import export
from kit import Model


def cube():
    m = Model("cube", fine=.014, texture=512)
    m.box((.92, .92, .92), paint="shell", bevel=.04)
    for size in ((.97, .56, .56), (.56, .97, .56), (.56, .56, .97)):
        m.box(size, paint="accent", bevel=.02)
    m.mirrored()
    for y in (.39, -.39):
        for z in (.39, -.39):
            m.box((.22, .22, .22), (.39, y, z), "graphite", .035)
    m.lamp((.3, .03, .06), (.485, 0, 0), (0, 0, -90))
    m.mirrored(False)
    m.lamp((.3, .03, .06), (0, .485, 0))
    m.lamp((.3, .03, .06), (0, -.485, 0), (0, 0, 180))
    return m


def ball():
    def zone(radius, low, high, steps):
        """Of a sphere, between two latitudes in degrees."""
        angles = [math.radians(low + (high - low) * i / steps) for i in range(steps + 1)]
        return [(radius * math.cos(angle), radius * math.sin(angle)) for angle in angles]

    m = Model("ball", fine=.014, texture=512)
    m.lathe(zone(.445, -88, 88, 16), paint="shell", sides=32)
    for axis, radius in (("x", .47), ("y", .466), ("z", .462)):
        m.lathe(zone(radius, -9, 9, 2), paint="graphite" if axis == "z" else "accent", axis=axis, sides=32)
    return m


export(cube())
export(ball())
