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
    """Turned in one piece from its foot to the sunken lid: caps in one plane would be black."""
    m = Model("barrel", fine=.014, texture=512)
    foot = [(.29, 0), (.306, .014), (.306, .05), (.287, .066)]
    hoops = [(radius, height + up) for height in (.3, .57)
             for radius, up in ((.287, -.03), (.303, -.016), (.303, .016), (.287, .03))]
    rim = [(.287, .814), (.306, .83), (.306, .866), (.296, .88), (.278, .88), (.264, .828)]
    lid = [(.228, .828), (.216, .84)]

    def paint(face):
        middle = face.calc_center_median()
        is_hoop = any(abs(middle.z - height) < reach for height, reach in ((0, .07), (.3, .028), (.57, .028), (.85, .04)))
        return "graphite" if is_hoop and middle.xy.length > .255 else "shell"
    m.lathe([*foot, *hoops, *rim, *lid], paint=paint, axis="z", sides=18)
    m.lathe([(.284, .618), (.293, .624), (.293, .784), (.284, .79)], paint="accent", axis="z", sides=18)
    for at, radius, cap in (((.13, -.02, 0), .06, "graphite"), ((-.15, .02, 0), .034, "steel")):
        m.lathe([(radius, .835), (radius, .856), (radius * .8, .863)], at, cap, "z", 10)
        m.box((radius * 1.5, radius * .35, .014), (at[0], at[1], .868), "steel", .003, (0, 0, 35))
    stencils = Stencils(m)
    stencils.number("front", (0, .18), .14, "12")
    stencils.hazard("top", (0, .15), (.22, .05), ("graphite", "caution"), 4)
    return stencils


barrel().export()
crate().export()
barrier().export()
