"""What stands around in bases."""

from framing import Building
from kit import Model
from stencils import Stencils


def crate():
    m = Model("crate", fine=.014, texture=512)
    m.box((1.16, .76, .66), (0, 0, .36), "grey", .02)
    m.mirrored()
    for y in (.36, -.36):
        m.box((.14, .14, .74), (.54, y, .37), "graphite", .02)
    m.box((.30, .80, .10), (.30, 0, .68), "shell")
    m.mirrored(False)
    m.box((.26, .80, .70), (0, 0, .37), "accent", .012)
    m.lamp((.10, .02, .03), (0, .405, .52))
    stencils = Stencils(m)
    stencils.number("front", (-.30, .36), .16, "07")
    stencils.hazard("front", (.30, .20), (.30, .06), stripes=5)
    return stencils


def barrier():
    m = Building("barrier", fine=.016, texture=512)
    m.plate([(-.34, 0), (-.34, .14), (-.13, .46), (-.11, 1.06), (.11, 1.06), (.13, .46), (.34, .14), (.34, 0)], 2.3,
            paint="shell", slope=.07, rim=.04)
    m.mirrored()
    m.plate([(-.37, 0), (-.37, .16), (-.17, .48), (-.15, 1.10), (.15, 1.10), (.17, .48), (.37, .16), (.37, 0)], .18,
            (.92, 0, 0), "graphite", slope=.03, rim=.02)
    m.mirrored(False)
    m.lamp((.5, .04, .04), (0, .125, .88), (-2, 0, 0))
    stencils = Stencils(m)
    for side in ("front", "back"):
        stencils.hazard(side, (0, .66), (1.3, .12), ("graphite", None), 9)
    return stencils


def barrel():
    m = Model("barrel", fine=.014, texture=512)
    m.lathe([(.27, .02), (.29, .05), (.29, .83), (.27, .86)], (0, 0, 0), "shell", "z", 20)
    for height in (.02, .42, .80):
        m.lathe([(.27, height), (.31, height + .012), (.31, height + .048), (.27, height + .06)], (0, 0, 0), "graphite", "z", 20)
    m.lathe([(.285, .54), (.298, .55), (.298, .72), (.285, .73)], (0, 0, 0), "accent", "z", 20)
    m.lathe([(.06, .85), (.06, .885)], (.14, 0, 0), "graphite", "z", 10)
    stencils = Stencils(m)
    stencils.number("front", (0, .27), .14, "12")
    return stencils


barrel().export()
crate().export()
barrier().export()
