"""A road of concrete slabs, over which ore is hauled, and the sign that warns of what comes the other way. Like a
landing plate, the road lies on the ground without an edge that one could stumble over."""

from stencils import Stencils
from works import Works

TOP, WIDE, LONG = .06, 3.3, 8


def slabs(name, gone):
    """Two lanes of four; the two in `gone` have sunk into the sand."""
    m = Works(name, .03)
    for lane in (-1, 1):
        for number in range(4):
            sinks = .05 if (lane, number) in gone else .012 * ((lane + number * 3) % 3)
            m.box((WIDE - .08, LONG / 4 - .08, .8), (lane * WIDE / 2, (number - 1.5) * LONG / 4, TOP - .4 - sinks), "concrete", .03,
                  ((lane + number) % 3 * .2, (number * 5 + lane) % 3 * .25 - .2, 0))
    stencils = Stencils(m)
    for side in (-1, 1):
        stencils.line("top", [(side * (WIDE - .25), -LONG / 2 + .2), (side * (WIDE - .25), LONG / 2 - .2)], .14, "yellow")
    for ahead in (-1.4, 1.4):
        stencils.line("top", [(-.9, ahead - .7), (0, ahead + .2), (.9, ahead - .7)], .3, "shell")
    return stencils


def warning_sign():
    """It hangs 3.4 m down from its origin, and is read from behind: toward -z."""
    m = Works("warning_sign", .03)
    m.mirrored()
    m.bar((2.6, 0, 0), (2.6, 0, -.9), .14)
    m.mirrored(False)
    m.box((6.4, .22, 2.5), (0, 0, -2.1), "graphite", .05)
    m.box((6.1, .1, 2.2), (0, -.1, -2.1), "yellow", .02)
    stencils = Stencils(m)
    for up in (-1.16, -3.04):
        stencils.hazard("back", (0, up), (6, .3), ("graphite", None), 14)
    stencils.line("back", [(-.85, -2.78), (0, -1.42), (.85, -2.78), (-.85, -2.78)], .17, "graphite")
    stencils.patch("back", (0, -2.22), (.15, .52))
    stencils.patch("back", (0, -2.62), (.15, .15))
    for side in (-1, 1):
        for number in range(2):
            x = side * (1.5 + number * .6)
            stencils.line("back", [(x - side * .25, -2.5), (x + side * .25, -2.1), (x - side * .25, -1.7)], .17, "graphite")
        m.box((.5, .34, .5), (side * 2.75, -.1, -2.1), "graphite", .05)
        m.lamp((.34, .1, .34), (side * 2.75, -.3, -2.1))
        m.beacon((side * 3, 0, -.85), .16)
    return stencils


slabs("haul_road", [(1, 2)]).export()
slabs("haul_road_worn", [(-1, 0), (1, 3)]).export()
warning_sign().export()
