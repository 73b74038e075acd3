"""What others see of a player or a bot. Heads have their origin between the eyes, the torso at the neck."""

import math

from mathutils import Vector

from hard_export import export
from kit import Model
from shapes import bevel_sharp, rings_to_mesh


def shell_of_head(m, rows, paint, start=0, end=360, steps=16):
    """A piece of an egg around the skull. Rows are (height, half width, reach forwards, reach backwards);
    angles count from straight ahead."""
    whole, rings = end - start == 360, []
    for z, wide, front, back in rows:
        angles = [math.radians(start + (end - start) * i / steps) for i in range(steps if whole else steps + 1)]
        rings.append([(math.sin(a) * wide, -.075 + math.cos(a) * (front if math.cos(a) > 0 else back), z)
                      for a in angles]
                     + ([] if whole else [(0, -.075, z)]))
    bm = rings_to_mesh(rings)
    bevel_sharp(bm, m.fine, above=.8)
    m.put(bm, paint)


def helmet():
    m = Model("helmet", fine=.004, texture=512)
    shell_of_head(m, [(-.125, .07, .085, .07), (-.09, .1, .11, .1), (-.02, .115, .12, .125), (.05, .115, .122, .13),
                      (.1, .098, .104, .112), (.135, .062, .066, .074), (.148, .02, .02, .025)], "shell")
    shell_of_head(m, [(-.05, .114, .135, .1), (-.02, .121, .142, .1), (.02, .122, .14, .1), (.05, .119, .13, .1)],
                  "glass", -80, 80, 12)
    shell_of_head(m, [(.004, .122, .1428, .1), (.012, .122, .1422, .1)], "glow", -48, 48, 8)
    shell_of_head(m, [(.044, .126, .15, .1), (.06, .124, .146, .1), (.092, .106, .112, .1)], "accent", -84, 84, 12)
    shell_of_head(m, [(-.14, .07, .122, .1), (-.1, .106, .146, .1), (-.046, .122, .146, .1)], "shell dim", -90, 90, 6)
    m.vent((.05, .016, .04), (0, .068, -.085), (-4, 0, 0), 3)
    m.plate([(.03, .08), (-.005, .128), (-.075, .158), (-.15, .142), (-.205, .08), (-.213, .0), (-.1, .0)], .056,
            paint="accent", slope=.01, rim=.006)
    m.tube(.075, .05, (0, -.085, -.13), "rubber", "z", 12)
    m.mirrored()
    m.tube(.052, .03, (.116, -.085, -.015), "graphite", "x", 12)
    m.tube(.034, .036, (.118, -.085, -.015), "accent", "x", 12)
    m.mirrored(False)
    m.strut((.128, -.11, .01), (.132, -.16, .17), .004, "graphite", 5)
    m.box((.1, .03, .06), (0, -.19, -.06), "graphite", turn=(16, 0, 0))
    return m


def bot_head():
    """Flat and one-eyed, so that nobody takes it for a person."""
    m = Model("bot_head", fine=.005, texture=512)
    m.plate([(-.17, -.06), (-.2, .02), (-.16, .085), (-.01, .085), (.04, .05), (.04, -.05), (.0, -.09), (-.1, -.09)],
            .21, slope=.04, rim=.022)
    m.box((.15, .03, .075), (0, .035, 0), "glass", .012)
    m.muzzle(.04, .04, (0, .055, 0), "graphite", 14, hole=.75)
    m.tube(.024, .03, (0, .054, 0), "glow", sides=12)
    m.plate([(-.17, .075), (-.15, .1), (.0, .1), (.065, .06), (.05, .05)], .15, paint="accent", slope=.02, rim=.006)
    m.tube(.04, .07, (0, -.075, -.115), "rubber", "z", 10)
    m.vent((.1, .014, .05), (0, -.188, -.015), (20, 0, 180), 3)
    m.mirrored()
    m.joint(.042, .03, (.108, -.08, 0), cap="accent")
    m.plate([(-.1, .02), (-.17, .19), (-.15, .19), (-.06, .02)], .008, (.122, 0, 0), "graphite", bevel=.002)
    m.mirrored(False)
    m.line("front", [(-.05, -.06), (.05, -.06)])
    return m


def torso():
    m = Model("torso", fine=.006, texture=512)

    def waisted(p):
        return Vector((p.x * (.66 + .34 * min(1, (p.z + .42) / .26)), p.y, p.z))
    m.plate([(-.085, -.36), (-.12, -.2), (-.105, -.07), (-.05, -.015), (.045, -.02), (.115, -.09), (.135, -.18),
             (.1, -.31), (.05, -.37)],
            .39, slope=.08, rim=.03, shape=waisted, bevel=.01)
    m.lathe([(.085, -.04), (.098, .0), (.088, .015), (.07, .015), (.06, -.01)], (0, -.005, 0), "graphite", "z", 12)
    m.plate([(-.035, -.27), (-.12, -.17), (-.12, -.11), (0, -.15), (.12, -.11), (.12, -.17), (.035, -.27)], .05,
            (0, .115, 0), "accent", "y", slope=.012, rim=.008)
    m.lamp((.05, .014, .014), (0, .141, -.205))
    for i, wide in enumerate((.112, .102, .09)):
        m.lathe([(wide - .012, -.395 - i * .04), (wide, -.385 - i * .04), (wide, -.36 - i * .04),
                 (wide - .02, -.34 - i * .04)], paint="graphite", axis="z", sides=10)
    m.lathe([(.03, -.485), (.06, -.47)], paint="glow", axis="z", sides=10)
    m.plate([(-.1, -.33), (-.19, -.3), (-.205, -.1), (-.165, -.03), (-.09, -.05)], .22, paint="grey", slope=.03,
            rim=.018)
    m.box((.12, .02, .12), (0, -.198, -.18), "accent", turn=(4, 0, 0))
    m.mirrored()
    m.joint(.05, .07, (.2, 0, -.115))
    m.plate([(-.078, -.16), (-.085, -.075), (-.05, -.02), (.05, -.02), (.085, -.075), (.078, -.16), (0, -.185)], .115,
            (.245, 0, 0), "accent", slope=.036, rim=.024)
    m.tube(.028, .19, (.12, -.15, -.19), "graphite", "z", 8)
    m.mirrored(False)
    for side in (-1, 1):
        m.line("front", [(side * .1, -.22), (side * .06, -.3), (0, -.3)])
    return m


for make in (helmet, bot_head, torso):
    export(make())
