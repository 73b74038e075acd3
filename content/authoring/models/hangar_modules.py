"""Wall, floor and door of a hall, on a grid of 4 m. They are seen from their front."""

from hard_export import export
from kit import Model
from paints import WARM_LIGHT
from stencils import Stencils


def hangar_wall():
    m = Model("hangar_wall", fine=.02, light=WARM_LIGHT)
    m.box((4, .10, 4), (0, -.05, 2), "graphite", 0)
    m.plate([(0, 0), (0, .72), (.26, .62), (.34, 0)], 4.0, paint="graphite")
    m.mirrored()
    m.plate([(0, 0), (0, 4), (.46, 4), (.46, 3.3), (.30, 3.0), (.30, .9), (.46, .6), (.46, 0)], .17, (1.915, 0, 0),
            "grey", slope=.04, rim=.03)
    m.mirrored(False)
    m.box((2.35, .16, 1.72), (-.58, .10, 1.66), "shell", .035)
    m.box((1.10, .16, 1.72), (1.22, .10, 1.66), "shell", .035)
    m.box((3.5, .20, .34), (0, .10, 3.70), "shell", .03)
    m.vent((.78, .12, .62), (1.22, .19, 1.95), (0, 0, 0), 6)
    m.box((3.3, .12, .16), (0, .13, 2.70), "graphite")
    m.box((3.1, .05, .055), (0, .19, 2.70), "glow", 0)
    for z, r in ((3.06, .075), (3.26, .055), (3.40, .035)):
        m.tube(r, 4.0, (0, .16, z), "steel" if r < .05 else "grey" if r < .07 else "graphite", "x", 10, bevel=.001)
    for x in (-1.0, 1.0):
        m.box((.12, .32, .56), (x, .14, 3.22), "graphite")
    m.box((.30, .10, .40), (1.22, .22, 1.18), "graphite")
    m.box((.20, .03, .10), (1.22, .275, 1.26), "glow", 0)
    # The doors of a locker.
    m.box((2.06, .03, 1.46), (-.58, .17, 1.66), "graphite", 0)
    leaf = [(.02, -.7), (.02, .7), (.8, .7), (1, .5), (1, -.5), (.8, -.7)]
    for side in (-1, 1):
        m.plate([(x * side, z) for x, z in leaf[::side]], .05, (-.58, .2, 1.66), "shell", "y", bevel=.01)
        m.box((.05, .05, .3), (-.58 + side * .1, .24, 1.6), "steel", .008)
    stencils = Stencils(m)
    stencils.bolts("front", [(-1.67, .9), (.51, .9), (-1.67, 2.42), (.51, 2.42), (.78, .92), (1.66, .92)], .022)
    stencils.hazard("front", (0, .34), (3.4, .14), ("caution", None), 22)
    # What stands on the lockers: slots for air, a notice in small print, and a stripe for what must stay cool.
    for x in (-1.12, -.04):
        for row in range(3):
            stencils.patch("front", (x, 1.13 + row * .05), (.5, .018))
    stencils.patch("front", (-.12, 2.2), (.34, .03), "caution")
    for row, wide in enumerate((.3, .34, .22, .28)):
        stencils.patch("front", (-.12 + (.34 - wide) / 2, 2.14 - row * .03), (wide, .01))
    stencils.patch("front", (1.22, 1.44), (.5, .012))
    return stencils


def hangar_floor():
    m = Model("hangar_floor", fine=.018, light=WARM_LIGHT)
    m.box((4, 4, .10), (0, 0, -.09), "rubber", 0)
    for x in (-1, 1):
        for y in (-1, 1):
            m.box((1.96, 1.80, .09), (x, y * .98, -.045), "deck", .016)
    m.mirrored()
    m.box((.10, 4.0, .05), (1.95, 0, -.035), "graphite", .006)
    m.mirrored(False)
    for i in range(20):
        m.box((.07, .15, .03), (-1.9 + i * .2, 0, -.03), "steel", 0)
    for x in (-1, 1):
        for y in (-1, 1):
            m.bolts("top", [(x + a * .82, y * .98 + b * .74) for a in (-1, 1) for b in (-1, 1)], .028)
    m.line("top", [(-1.0, .3), (-1.0, 1.7)])
    m.line("top", [(.25, -1.0), (1.75, -1.0)])
    return m


def hangar_door():
    m = Model("hangar_door", fine=.025, light=WARM_LIGHT)
    m.mirrored()
    m.plate([(-.35, 0), (-.35, 6), (.45, 6), (.45, 5.2), (.30, 4.8), (.30, 1.3), (.55, .7), (.55, 0)], .62,
            (3.69, 0, 0), "shell", slope=.10, rim=.07)
    m.box((.14, .12, 3.2), (3.42, .34, 3.0), "graphite", .01)
    m.box((.06, .06, 3.0), (3.42, .39, 3.0), "glow", 0)
    m.mirrored(False)
    m.plate([(-.35, 5.15), (-.35, 6), (.50, 6), (.62, 5.6), (.42, 5.15)], 6.9, paint="shell", slope=.1, rim=.05)
    m.box((2.6, .16, .30), (0, .58, 5.62), "graphite")
    m.box((2.2, .05, .10), (0, .67, 5.62), "glow", 0)
    for letter, flip in (("R", False), ("L", True)):
        m.part("Leaf." + letter, (1.7, 0, 0), "Base", flip)
        m.box((3.38, .22, 5.1), (1.70, 0, 2.58), "graphite", .02)
        for z, h in ((.80, 1.36), (2.42, 1.62), (4.18, 1.62)):
            m.plate([(.10, z - h / 2), (.10, z + h / 2), (3.0, z + h / 2), (3.25, z + h / 2 - .25), (3.25, z - h / 2)],
                    .30, (0, .05, 0), "grey", "y", slope=.04, rim=.04)
        m.box((.12, .42, 5.0), (.07, .03, 2.55), "shell", .02)
        m.box((.9, .10, .16), (1.2, .22, 2.42), "graphite")
    stencils = Stencils(m)
    stencils.hazard("front", (0, 1.30), (6.2, .20), ("graphite", None), 30)
    for x in (-1.85, 1.85):
        stencils.number("front", (x, 4.15), .9, "02")
    return stencils


hangar_wall().export()
export(hangar_floor())
hangar_door().export()
