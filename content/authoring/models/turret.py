"""A gun on a pedestal. "Yaw" turns, "Pitch" rises on it."""

import math

from mathutils import Euler, Vector

from kit import Model
from stencils import Stencils


def turret():
    m = Model("turret", fine=.014)
    # pedestal: a hexagon on four feet that bite into the ground
    m.tube(.62, .16, (0, 0, .13), "graphite", "z", 8, .03)
    m.lathe([(.50, .18), (.46, .34), (.34, .44), (.32, .62)], paint="grey", axis="z", sides=8)
    for angle in (0, 90, 180, 270):      # armour between the feet, with a gap that shows the core
        m.plate([(.40, .20), (.36, .52), (.44, .55), (.62, .36), (.64, .20)], .44, slope=.07, rim=.03,
                turn=(0, 0, angle))
    m.tube(.40, .07, (0, 0, .64), "graphite", "z", 16)
    for angle in (45, 135, 225, 315):
        way = Euler((0, 0, math.radians(angle)))
        m.plate([(.40, .04), (.40, .34), (.58, .36), (1.02, .12), (1.05, .0), (.80, .0)], .22, paint="shell", slope=.05,
                rim=.03, turn=(0, 0, angle))
        # They reach into the ground where it falls away.
        spot = Vector((0, .93, -.36))
        spot.rotate(way)
        m.box((.34, .26, .84), spot, "graphite", turn=(0, 0, angle))
        spot = Vector((0, .74, .29))
        spot.rotate(way)
        m.tube(.035, .10, spot, "steel", "z", 8)
    for angle in (0, 90, 180, 270):
        way = Vector((0, .640, .275))
        way.rotate(Euler((0, 0, math.radians(angle))))
        m.lamp((.18, .03, .025), way, (0, 0, angle))

    m.part("Yaw", (0, 0, .68))
    m.tube(.34, .09, (0, 0, .72), "grey", "z", 16)
    m.box((.50, .52, .10), (0, -.02, .79), "graphite")
    m.mirrored()
    m.plate([(-.36, .74), (-.42, 1.02), (-.26, 1.40), (.06, 1.44), (.30, 1.22), (.34, .96), (.20, .74)], .13,
            (.345, 0, 0), slope=.045, rim=.035)
    m.plate([(-.20, 1.00), (-.12, 1.24), (.06, 1.26), (.17, 1.12), (.17, 1.00)], .03, (.418, 0, 0), "accent",
            bevel=.006)
    m.mirrored(False)
    m.tube(.19, .20, (.52, -.10, 1.00), "graphite", "x", 14)
    m.tube(.12, .23, (.52, -.10, 1.00), "grey", "x", 14)
    m.hose([(.56, .02, 1.12), (.50, .22, 1.26), (.30, .30, 1.20)], .045, steps=5)

    m.part("Pitch", (0, .0, 1.16), "Yaw")
    m.joint(.11, .62, (0, 0, 1.16))
    m.plate([(-.46, 1.00), (-.52, 1.22), (-.34, 1.40), (.22, 1.42), (.46, 1.30), (.50, 1.06), (.36, .96)], .46,
            slope=.09, rim=.05)
    m.plate([(-.50, .97), (-.50, 1.04), (.50, 1.04), (.44, .93)], .36, paint="graphite")
    m.vent((.26, .05, .17), (0, -.475, 1.23), (-24, 0, 180), 4)
    m.mirrored()
    m.box((.15, .24, .17), (.125, .54, 1.17), "graphite", top=(.9, .85))
    m.tube(.036, .74, (.125, .98, 1.17), "steel", sides=12)
    for i in range(4):
        m.tube(.054, .045, (.125, .72 + i * .085, 1.17), "graphite", sides=12, bevel=.006)
    m.tube(.043, .20, (.125, .84, 1.17), "glow", sides=10, bevel=.002)
    m.muzzle(.058, .20, (.125, 1.38, 1.17), "graphite", 12)
    m.tube(.062, .03, (.125, 1.30, 1.17), "shell", sides=12, bevel=.004)
    m.mirrored(False)
    m.spot("Muzzle.L", (-.125, 1.48, 1.17), "Pitch")
    m.spot("Muzzle.R", (.125, 1.48, 1.17), "Pitch")
    # the eye
    m.box((.17, .26, .12), (0, .22, 1.46), "graphite", top=(.8, .8))
    m.tube(.046, .06, (0, .355, 1.46), "shell", sides=14)
    m.tube(.033, .07, (0, .358, 1.46), "glow", sides=12, bevel=.004)
    m.strut((-.16, -.30, 1.36), (-.19, -.38, 1.86), .008, "graphite", 6)
    stencils = Stencils(m)
    for side in ("left", "right"):
        stencils.line(side, [(-.30, .96), (-.24, .96), (-.20, .90), (.16, .90)], .012)
        stencils.bolts(side, [(-.30, 1.10), (.24, 1.02), (-.20, .80), (.14, .80)], .013)
        stencils.hazard(side, (-.02, .83), (.22, .045), stripes=5)
        stencils.number(side, (-.02, 1.13), .10, "3")
    m.line("top", [(-.2, -.12), (.2, -.12)])
    m.line("top", [(-.2, .08), (-.08, .08), (-.08, .2)])
    m.bolts("top", [(-.15, -.30), (.15, -.30), (-.15, .14), (.15, .14)], .012)
    return stencils


turret().export(has_levels=True)
