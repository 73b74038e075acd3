"""The map table: a projector in a ring of armour. Its top is 0.61 m high, and 1.36 m wide."""

import math

from framing import arc
from hard_export import export
from kit import Model


def glow_ring(m, radius, wide, height, sides):
    """A closed band, which a lathe would fill."""
    arc(m, [(radius - wide, height - .004), (radius + wide, height - .004), (radius + wide, height), (radius - wide, height)], 0, 360, sides, (0, 0, 0), "glow", turn=(90, 0, 0))


def table():
    m = Model("hologram_table", fine=.006, texture=1024)
    tall = .61
    # The foot, and the drum that carries the ring
    m.lathe([(.0, 0), (.40, 0), (.42, .02), (.40, .07), (.25, .12), (.23, .36), (.44, .47), (.56, .50)], (0, 0, 0), "graphite", "z", 32)
    for number in range(8):
        turn = number * 45 + 22.5
        a = math.radians(turn)
        m.box((.05, .10, .30), (math.cos(a) * .27, math.sin(a) * .27, .25), "grey", .008, (0, 0, turn))
        m.box((.012, .02, .20), (math.cos(a) * .325, math.sin(a) * .325, .25), "glow", 0, (0, 0, turn))
    # The well: dark glass in steps, with the lens in the middle
    m.lathe([(.555, .50), (.575, tall - .012), (.548, tall - .012), (.540, tall - .035), (.40, tall - .038), (.392, tall - .046), (.235, tall - .048)],
            (0, 0, 0), "hole", "z", 48)
    for radius, wide, high in ((.538, .004, .034), (.396, .0025, .0365), (.245, .006, .044)):
        glow_ring(m, radius, wide, tall - high, 48)
    for number in range(48):
        a = math.radians(number * 7.5)
        long = .030 if number % 4 == 0 else .012
        m.box((long, .0022, .002), (math.cos(a) * (.528 - long / 2), math.sin(a) * (.528 - long / 2), tall - .0345), "glow", 0, (0, 0, number * 7.5))
    m.lathe([(.236, tall - .05), (.225, tall - .030), (.205, tall - .026), (.195, tall - .040), (.10, tall - .058), (.0, tall - .062)], (0, 0, 0), "graphite", "z", 36)
    glow_ring(m, .168, .004, tall - .0415, 36)
    m.lathe([(.060, tall - .060), (.052, tall - .046), (.0, tall - .040)], (0, 0, 0), "glow", "z", 24)
    # Twelve armoured segments, with joints between them
    for number in range(12):
        turn = number * 30
        a, steps = math.radians(turn), 5
        half = math.radians(14.2)

        def ring(radius):
            return [(math.cos(a - half + 2 * half * i / steps) * radius, math.sin(a - half + 2 * half * i / steps) * radius) for i in range(steps + 1)]
        m.plate(ring(.682) + ring(.582)[::-1], .075, (0, 0, tall - .030), "shell", "z", .005, slope=.022, rim=.012)
        if number % 3 == 0:
            m.plate([(x * 1, y * 1) for x, y in [p for p in ring(.664)][1:-1] + [p for p in ring(.604)][1:-1][::-1]], .010, (0, 0, tall + .006), "accent", "z", .003)
        else:
            m.plate([(x, y) for x, y in ring(.650)[1:-1] + ring(.618)[1:-1][::-1]], .008, (0, 0, tall + .006), "graphite", "z", .002)
        b = math.radians(turn + 15)
        m.box((.085, .012, .05), (math.cos(b) * .630, math.sin(b) * .630, tall - .034), "graphite", .002, (0, 0, turn + 15))
        m.box((.010, .085, .014), (math.cos(a) * .684, math.sin(a) * .684, tall - .034), "glow", 0, (0, 0, turn))
    m.lathe([(.56, .485), (.66, .500), (.675, .535)], (0, 0, 0), "grey", "z", 48)
    return m


export(table(), has_levels=True)
