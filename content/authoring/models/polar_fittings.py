"""What stands along Boreal's roads: freight, lamps, and the pads on which ships land."""

import bpy

from floodlight import add_floodlight
from framing import around
from glb import write_glb
from hard_export import export
from materials import new_material
from polar import PolarBuilding
from stencils import Stencils


def cargo():
    """Its walls take the accent."""
    m = PolarBuilding("cargo", .025, 512)
    m.box((2.4, 5.9, 2.5), (0, 0, 1.25), "accent", 0)
    for rib in range(9):
        m.box((2.56, .3, 2), (0, (rib - 4) * .6, 1.3), "accent", 0)
    for y in (-2.88, 2.88):
        for z in (.05, 2.48):
            m.box((2.6, .28, .3), (0, y, z), "graphite", 0)
    m.mirrored()
    m.box((.14, 5.6, .4), (1.22, 0, 0), "graphite", 0)
    for y in (-2.88, 2.88):
        m.box((.28, .32, 2.9), (1.18, y, 1.2), "graphite", .03)
        m.strut((.2, y * 1.04, .2), (.2, y * 1.04, 2.4), .03, "steel", 4)
    m.mirrored(False)
    stencils = Stencils(m)
    for side in ("front", "back"):
        m.line(side, [(0, .25), (0, 2.3)], .04)
        # No number, since dozens stand side by side.
        for x, wide in ((.36, .1), (.56, .2), (.74, .06), (.89, .14)):
            stencils.patch(side, (x, 1.8), (wide, .34))
        stencils.hazard(side, (-.62, .6), (.6, .2), stripes=4)
    return stencils


def road_lamp():
    m = PolarBuilding("road_lamp", .01, 128)
    m.box((.38, .38, .9), (0, 0, .05), "graphite", top=(.5, .5))
    for band, paint in enumerate(("graphite", "hull", "polar white", "hull", "graphite")):
        m.tube(.05, .54, (0, 0, .7 + band * .54), paint, "z", 6, 0)
    m.lathe([(.05, 3.05), (.14, 3.15), (.14, 3.2)], paint="graphite", axis="z", sides=6)
    m.lathe([(.11, 3.2), (.13, 3.5)], paint="glow", axis="z", sides=6)
    m.lathe([(.21, 3.5), (.05, 3.64)], paint="graphite", axis="z", sides=6)
    return m


def light_mast():
    m = PolarBuilding("light_mast", .02, 512)
    m.box((1.7, 1.7, 1.4), (0, 0, .06), "grey", .05, top=(.75, .75))
    m.box((1.14, 1.14, .07), (0, 0, .79), "graphite", .012)
    for x, y in ((-1, -1), (1, -1), (1, 1), (-1, 1)):
        m.tube(.035, .1, (x * .5, y * .5, .85), "steel", "z", 6, .008)
    # Its switches, and the cable that feeds them.
    m.box((.56, .28, .8), (0, .62, 1.3), "yellow", .02)
    m.box((.62, .34, .05), (0, .62, 1.72), "graphite", .01)
    m.box((.44, .03, .62), (0, .77, 1.3), "graphite", .01)
    m.box((.38, .03, .56), (0, .785, 1.3), "yellow", .01)
    m.box((.04, .04, .14), (.13, .81, 1.32), "steel", .006)
    m.box((.1, .02, .04), (-.08, .805, 1.48), "glow", 0)
    m.hose([(-.16, .62, .95), (-.2, .74, .6), (-.3, .9, .1), (-.34, 1.05, -.3)], .03, sides=5)
    m.lattice(.8, 9, (.42, .2), 7, .045)
    m.box((3, .2, .2), (0, .15, 9.1), "graphite", 0)
    for x in (-1.05, 0, 1.05):
        add_floodlight(m, (.68, .35, .48), (x, .35, 9.35), (-35, 0, 0))
    m.icicles((-1.4, .15, 9), (1.4, .15, 9), 9, .9)
    return m


def pad():
    """It is heated, so no snow lies on it."""
    m = PolarBuilding("polar_pad", .05)
    stencils = Stencils(m)
    m.lathe([(12.6, -.5), (11.4, .12)], paint="grey", axis="z", sides=8)
    for turn in range(0, 360, 45):
        m.box((2.2, .22, .06), around(10.1, turn, .14), "glow", 0, (0, 0, turn))
        m.line("top", [around(far, turn + 22.5, 0)[:2] for far in (7.6, 11.2)], .08)
        stencils.line("top", [around(9.9, turn + way, 0)[:2] for way in (-21, 21)], .45, "yellow")
    for turn in range(0, 360, 30):
        stencils.line("top", [around(6.8, turn + way, 0)[:2] for way in (-10, 0, 10)], .5, "polar white")
    for at, size in (((-1.9, 0), (.9, 6)), ((1.9, 0), (.9, 6)), ((0, 0), (3, .9))):
        stencils.patch("top", at, size, "yellow")
    return stencils


def export_pad():
    """Its top wears the paint "Deck", which a template gives a material that is sharp below one's feet."""
    pad().export()
    mesh = bpy.data.objects["Base"].data
    mesh.materials.append(new_material("Deck"))
    top = max(mesh.polygons, key=lambda face: face.area * face.normal.z)
    for face in mesh.polygons:
        if face.normal.z > .99 and abs(face.center.z - top.center.z) < .001:
            face.material_index = len(mesh.materials) - 1
    write_glb("polar_pad")


cargo().export()
export_pad()
for make in (road_lamp, light_mast):
    export(make())
