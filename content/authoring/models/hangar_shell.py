"""The large parts of the hangar: 24 m wide, 12 m high, in bays of 8 m."""

import math

from hard_export import export
from kit import Model
from paints import WARM_LIGHT
from stencils import Stencils


def hangar_rib():
    """One arch across the hall."""
    m = Model("hangar_rib", fine=.04, light=WARM_LIGHT)
    m.mirrored()
    m.plate([(12, 0), (10.5, 0), (10.5, .9), (10.85, 1.6), (10.85, 8.3), (8.2, 11.1), (0, 11.1), (0, 12), (12, 12)],
            .9, paint="grey", axis="y", bevel=.07)
    m.plate([(11.6, .3), (10.4, .3), (10.4, .85), (10.74, 1.55), (10.74, 2.1), (11.6, 2.1)], 1.06, paint="graphite",
            axis="y")
    m.plate([(11.5, 7.3), (10.72, 7.3), (10.72, 8.25), (8.15, 10.97), (7.2, 10.97), (7.2, 11.6), (8.5, 11.6),
             (11.5, 8.5)],
            1.08, paint="shell dim", axis="y", slope=.1, rim=.06)
    m.box((.12, .42, 4.7), (10.83, 0, 4.7), "graphite", .02)
    m.box((.08, .16, 4.4), (10.77, 0, 4.7), "glow", 0)
    for y in (.47, -.47):
        m.piston((11.35, y, 2.1), (11.35, y, 7.3), .11)
    # What one stands before: the hatch to each piston, the bolts of the foot, and a step that boots have worn.
    for side in (-1, 1):
        m.box((.62, .05, .7), (11.14, side * .54, 1.4), "grey", .012)
        m.box((.3, .05, .05), (11.14, side * .57, 1.62), "steel", .01)
        for z in (.98, 1.94):
            m.tube(.035, .04, (10.86, side * .545, z), "steel", "y", 6, bevel=0)
    m.box((.06, .8, .3), (10.72, 0, 1.84), "grey", .012)
    m.box((.05, .9, .12), (10.38, 0, .42), "steel", .012)
    m.mirrored(False)
    m.box((10.4, .6, .14), (0, 0, 11.05), "graphite", .03)
    m.box((10, .26, .06), (0, 0, 10.97), "cool glow", 0)
    stencils = Stencils(m)
    for side in ("front", "back"):
        for x in (-11.1, 11.1):
            stencils.hazard(side, (x, .58), (1.0, .3), ("graphite", "caution"), 5)
        for x in (-6, -3, 0, 3, 6):
            m.frame(side, (x, 11.55), (2.2, .5), cut=.12)
    return stencils


def hangar_roof():
    m = Model("hangar_roof", fine=.05, texture=512)
    m.box((24, 8, .2), (0, 0, 12.2), "graphite", 0)
    m.mirrored()
    for x, wide in ((2.6, 4.6), (8.4, 4.4)):
        for y in (-1.8, 1.8):
            m.box((wide, 3.3, .2), (x, y, 12.05), "grey", .08)
    m.box((.5, 8, .6), (5.5, 0, 11.45), "grey", 0)
    m.box((.8, 8, .1), (5.5, 0, 11.12), "graphite", 0)
    for x in (7.0, 7.45):
        m.strut((x, -4, 11.75), (x, 4, 11.75), .16, "shell dim", 8)
    m.mirrored(False)
    return m


def hangar_gallery():
    """The wall above the modules, 8 m wide: a walkway, the lit windows of a control room, and ducts."""
    m = Model("hangar_gallery", fine=.028, light=WARM_LIGHT)
    m.box((8, .1, 8), (0, -.05, 8), "graphite", 0)
    m.box((7.1, 1.25, .2), (0, .62, 4.1), "graphite")
    m.box((6.4, .04, .05), (0, 1.26, 4.1), "cool glow", 0)
    for z, radius in ((5.2, .035), (4.72, .018)):
        m.strut((-3.6, 1.18, z), (3.6, 1.18, z), radius, "caution" if z > 5 else "steel", 6)
    for i in range(5):
        m.box((.05, .05, 1.0), (-2.8 + i * 1.4, 1.18, 4.7), "grey", 0)
    for x in (-2.3, 0, 2.3):
        m.box((2.2, .2, 1.0), (x, .08, 4.8), "shell dim", .04)
        m.box((2.2, .16, 1.5), (x, .06, 6.15), "grey", .04)
        m.box((1.9, .06, 1.15), (x, .14, 6.15), "glass", .01)
        m.box((1.7, .03, .05), (x, .18, 6.58), "glow", 0)
        for i in range(3):
            m.box((.3, .02, .14), (x - .55 + i * .42, .175, 5.78), "cool glow", 0)
    m.plate([(0, 7.0), (.5, 7.15), (.5, 7.5), (0, 7.7)], 8, paint="grey")
    m.box((6.6, .05, .08), (0, .51, 7.32), "glow", 0)
    m.box((4.5, .22, 2.3), (-1.2, .1, 9.05), "shell", .06)
    m.box((2.2, .22, 2.3), (2.3, .1, 9.05), "shell dim", .06)
    m.vent((1.6, .2, 1.6), (2.3, .25, 9.05), slats=7)
    m.box((.35, .05, 2.0), (-2.95, .22, 9.05), "accent", .01)
    for z, radius in ((10.7, .28), (11.35, .2)):
        m.strut((-4, .35, z), (4, .35, z), radius, "grey", 10)
    for x in (-2, 2):
        m.box((.2, .75, 1.4), (x, .33, 11.0), "graphite")
    m.frame("front", (-.9, 9.05), (3.2, 1.8), cut=.25)
    m.line("front", [(-.9, 8.15), (-.9, 9.95)])
    return m


def hangar_window():
    """The end of the hall. It is seen from its front."""
    m = Model("hangar_window", fine=.045, light=WARM_LIGHT)
    opening = [(0, 1.0), (9.0, 1.0), (10.2, 2.2), (10.2, 8.4), (7.9, 10.8), (0, 10.8)]
    m.mirrored()
    m.plate(opening + [(0, 12.3), (12.2, 12.3), (12.2, -.2), (0, -.2)], 1.0, (0, -.5, 0), "graphite", "y", bevel=0)
    for (x, z), (to_x, to_z) in zip(opening, opening[1:]):
        long, tilt = math.hypot(to_x - x, to_z - z), -math.degrees(math.atan2(to_z - z, to_x - x))
        m.box((long + .15, 1.5, .42), ((x + to_x) / 2, -.3, (z + to_z) / 2), "shell dim", .08, (0, tilt, 0))
        m.box((long - .7, .06, .09), ((x + to_x) / 2, .46, (z + to_z) / 2), "cool glow", 0, (0, tilt, 0))
    m.plate([(-.8, 1), (.3, 1), (-.2, 2.2), (-.2, 9.6), (.3, 10.8), (-.8, 10.8)], .26, (4.6, 0, 0), "grey")
    for x in (1.5, 4.5, 7.5):
        m.box((2.8, .2, .6), (x, .1, .42), "grey")
    m.mirrored(False)
    stencils = Stencils(m)
    for x in (-7.5, -4.5, -1.5, 1.5, 4.5, 7.5):
        stencils.hazard("front", (x, .42), (2.5, .22), ("caution", None), 9)
    return stencils


def hangar_marks():
    """Paint on the deck: the dashed ring of a landing place."""
    m = Model("hangar_marks", fine=.02, texture=128)

    def arc(start, end, inner, outer, paint):
        angles = [math.radians(start + (end - start) * i / 4) for i in range(5)]
        outline = [(math.cos(a) * r, math.sin(a) * r) for r, way in ((outer, 1), (inner, -1)) for a in angles[::way]]
        m.plate(outline, .008, (0, 0, .002), paint, "z", bevel=0)
    for start in range(0, 360, 30):
        arc(start, start + 22, 6.6, 6.86, "caution")
        arc(start, start + 30, 6.28, 6.36, "shell")
    return m


for make in (hangar_rib, hangar_window):
    make().export()
for make in (hangar_roof, hangar_gallery, hangar_marks):
    export(make())
