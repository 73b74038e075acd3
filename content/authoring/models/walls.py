"""A plated wall, and the pylons that hold a shield in its place. Both are 4.2 m long and alike from either side."""

import math

from framing import Building
from hard_export import export
from stencils import Stencils


def posts(m):
    m.mirrored()
    m.plate([(-.72, -.5), (-.72, .22), (-.42, .95), (-.36, 2.85), (-.22, 3.14), (.22, 3.14), (.36, 2.85), (.42, .95),
             (.72, .22), (.72, -.5)], .40, (1.9, 0, 0), "graphite")
    m.plate([(-.40, 2.62), (-.39, 2.88), (-.24, 3.19), (.24, 3.19), (.39, 2.88), (.40, 2.62)], .30, (1.9, 0, 0), "accent",
            bevel=.015)
    for side in (1, -1):
        m.plate([(side * y, z) for y, z in ((.40, -.3), (.36, 1.1), (.47, 1.0), (.78, .25), (.78, -.3))], .26, (1.9, 0, 0),
                bevel=.02)
        m.box((.07, .05, .9), (1.9, side * .385, 1.9), "glow", 0, (side * 1.8, 0, 0))
    m.mirrored(False)


def wall():
    m = Building("wall", fine=.028)
    posts(m)
    m.box((3.5, .40, 2.7), (0, 0, 1.55), "graphite", 0)
    m.plate([(-.58, -.5), (-.58, .16), (-.34, .78), (.34, .78), (.58, .16), (.58, -.5)], 3.44, paint="grey")
    m.mirrored()
    # courses of armour, each shedding blows over the one below
    for foot, wide in ((.72, .52), (1.46, .47), (2.2, .42)):
        half = [(wide - .1, foot), (wide, foot + .1), (wide - .14, foot + .72), (wide - .22, foot + .8)]
        m.plate(half + [(-y, z) for y, z in reversed(half)], 1.52, (.93, 0, 0), slope=.07, rim=.04, bevel=.015)
    m.box((1.2, .34, .08), (.93, 0, 3.01), "accent", .02)
    m.mirrored(False)
    rib = [(.66, -.4), (.66, .2), (.50, .9), (.36, 2.8), (.2, 3.08)]
    m.plate(rib + [(-y, z) for y, z in reversed(rib)], .36, paint="grey", slope=.06, rim=.05, bevel=.015)
    m.box((.13, .80, .22), (0, 0, 2.5), "glow", 0, top=(1, .96))
    stencils = Stencils(m)
    for side in ("front", "back"):
        stencils.number(side, (1.2, 2.6), .30, "12")
        m.bolts(side, [(0, z) for z in (1.1, 1.55, 2.0)], .035)
        for x in (-.93, .93):
            stencils.hazard(side, (x, .46), (1.2, .22), stripes=5)
            m.bolts(side, [(x + u, z) for u in (-.58, .58) for z in (.98, 1.72)], .03)
            m.patch(side, (x * .9, 1.86), (.34, .44), "shell dim", math.copysign(.12, -x))
            m.patch(side, (x * 1.2, 1.12), (.34, .44), "shell dim", math.copysign(.12, -x))
    for side in ("left", "right"):
        m.frame(side, (0, 1.7), (.4, 1.4), paint="grey", cut=.08)
        stencils.hazard(side, (0, .42), (.8, .2), stripes=4)
    return stencils


def pylons():
    m = Building("shield_pylons", fine=.028, texture=512)
    posts(m)
    m.plate([(-.30, -.5), (-.30, .06), (-.14, .2), (.14, .2), (.30, .06), (.30, -.5)], 3.44, paint="grey")
    m.box((3.3, .07, .04), (0, 0, .21), "glow", 0)
    m.mirrored()
    for z in (.7, 1.6, 2.5):
        m.box((.5, .36, .18), (1.64, 0, z), "shell", .02, (0, -90, 0), top=(.6, .5))
    m.box((.05, .07, 2.7), (1.69, 0, 1.55), "glow", 0)
    m.mirrored(False)
    return m


wall().export(has_levels=True)
export(pylons(), has_levels=True)
