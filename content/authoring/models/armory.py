"""The hall of research, with a "Dish" that turns on its tower."""

import math

from mathutils import Vector

from framing import Building, cut_corners, girder, storeys
from shapes import rings_to_mesh
from stencils import Stencils

TOWER = (0, -1.35)


def vault(grown=0.0):
    """The hall's section, so much larger all around."""
    half = [(1.62 + grown, .1), (1.62 + grown, 1.25 + grown * .3), (1.28 + grown * .8, 2.1 + grown * .6),
            (.62 + grown * .4, 2.58 + grown)]
    return half + [(-x, z) for x, z in reversed(half)]


def hall(m):
    storeys(m, [(cut_corners(4.2, 5.1, .4), -.5), (cut_corners(3.9, 4.8, .35), .2)], "graphite", .04)
    m.plate(vault(), 4.1, axis="y", slope=.12, rim=.10)
    for y in (-1.9, -.55, .8):
        m.plate(vault(.09), .20, (0, y, 0), "graphite", "y", .02)
    m.plate(vault(.14), .46, (0, 1.92, 0), axis="y", slope=.10, rim=.08)
    m.plate(vault(.06), .62, (0, 1.32, 0), "accent", "y", .015)
    m.mirrored()
    for y in (-1.9, -.55, .8):
        m.plate([(1.6, .1), (1.6, 1.2), (1.76, 1.15), (2.0, .3), (2.0, .1)], .30, (0, y, 0), axis="y", bevel=.025)
    for y in (-1.22, .12):
        m.box((.08, .92, .46), (1.455, y, 1.68), "graphite", .015, (0, -21.8, 0))
        m.box((.10, .76, .13), (1.46, y, 1.68), "glow", 0, (0, -21.8, 0))
    m.vent((.80, .10, .50), (1.64, .12, .72), (0, 0, -90), 4)
    for y in (-1.46, -.98):
        m.lathe([(.19, .2), (.19, .92), (.12, 1.04), (.06, 1.04), (.06, 1.14)], (1.76, y, 0), "grey", "z", 10)
        m.tube(.2, .12, (1.76, y, .74), "accent", "z", 10, .008)
    m.mirrored(False)
    m.box((.9, .9, .16), (0, .12, 2.62), "graphite", top=(.9, .9))
    m.vent((.62, .08, .62), (0, .12, 2.70), (90, 0, 0), 4)
    m.frame("back", (0, 1.1), (1.8, 1.3), cut=.2)


def door(m):
    opening = [(1.12, .15), (1.12, 1.45), (.72, 1.98), (-.72, 1.98), (-1.12, 1.45), (-1.12, .15)]
    m.plate(opening, .16, (0, 2.16, 0), "graphite", "y")
    for i in range(5):
        m.box((1.72 if i < 4 else 1.4, .08, .27), (0, 2.25, .37 + i * .3), "grey", .025)
    m.mirrored()
    m.box((.05, .05, 1.1), (.99, 2.24, .85), "glow", 0)
    girder(m, (.99, 2.24, 1.44), (.68, 2.24, 1.85), (.05, .05), "glow", 0)
    m.mirrored(False)
    m.box((1.2, .34, .14), (0, 2.26, 2.12), "accent", .025, top=(.85, .8))
    m.plate([(2.2, -.2), (2.2, .22), (2.4, .22), (2.95, .0), (2.95, -.2)], 1.9, paint="graphite")
    m.bolts("front", [(x, z) for x in (-1.4, 1.4) for z in (.45, 1.2)], .035)


def tower(m):
    storeys(m, [(cut_corners(1.5, 1.15, .25, TOWER), 2.2), (cut_corners(1.1, .95, .25, TOWER), 2.95)], "shell")
    m.tube(.46, .14, (*TOWER, 3.0), "graphite", "z", 16)
    m.strut((1.05, -1.9, 2.2), (1.05, -1.9, 3.3), .025, "graphite", 6)
    m.box((.06, .06, .10), (1.05, -1.9, 3.33), "glow", 0)


def dish(m):
    foot = Vector((*TOWER, 3.06))
    tilt, hub = 35, foot + Vector((0, .12, .85))

    def ahead(x, y, z):
        c, s = math.cos(math.radians(tilt)), math.sin(math.radians(tilt))
        return x, hub[1] + y * c - z * s, hub[2] + y * s + z * c

    m.part("Dish", foot)
    m.lathe([(.38, 0), (.36, .12), (.24, .2)], foot, "grey", "z", 12)
    m.mirrored()
    m.plate([(-.26, .1), (-.20, .78), (.06, .78), (.22, .1)], .10, foot + Vector((.19, 0, 0)), slope=.03, rim=.02)
    m.mirrored(False)
    m.joint(.13, .54, foot + Vector((0, -.07, .70)))
    profile = [(.2, -.14), (.62, .0), (.92, .18), (1.12, .36), (1.10, .40), (.90, .235), (.60, .075), (.2, -.01)]
    bowl = rings_to_mesh([[(r * math.cos(i * math.tau / 20), y, r * math.sin(i * math.tau / 20)) for i in range(20)]
                          for r, y in profile])
    m.put(bowl, lambda face: "accent" if face.calc_center_median().xz.length > .95 else "shell", hub, (tilt, 0, 0))
    m.tube(.22, .36, ahead(0, -.12, 0), "graphite", sides=10, turn=(tilt, 0, 0))
    for i in range(3):
        x, z = math.sin(i * math.tau / 3), math.cos(i * math.tau / 3)
        m.strut(ahead(x * .85, .2, z * .85), ahead(0, .95, 0), .02, "graphite", 5)
        m.strut(ahead(x * .15, -.26, -z * .15), ahead(x * .9, .14, -z * .9), .03, "graphite", 5)
    m.tube(.09, .18, ahead(0, .95, 0), "graphite", sides=8, turn=(tilt, 0, 0))
    m.tube(.06, .28, ahead(0, .95, 0), "glow", sides=8, turn=(tilt, 0, 0))
    for i in range(10):
        x, z = math.sin(i * math.tau / 10), math.cos(i * math.tau / 10)
        m.line("front", [ahead(x * r, y, z * r)[::2] for r, y in ((.26, 0), (.6, .075), (.88, .225))], paint="grey")


def armory():
    m = Building("armory", fine=.026)
    hall(m)
    door(m)
    tower(m)
    dish(m)
    stencils = Stencils(m)
    stencils.number("back", (0, 1.2), .5, "14")
    stencils.hazard("back", (0, .66), (1.3, .14), ("graphite", None), 7)
    stencils.hazard("top", (0, 2.68), (1.6, .22), stripes=7)
    stencils.number("front", (0, 2.40), .20, "14")
    return stencils


armory().export(has_levels=True)
