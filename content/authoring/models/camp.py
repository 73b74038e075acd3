"""What crews put up in the desert: shelter, light, walkways and walls."""

from floodlight import add_floodlight
from framing import cut_corners
from hard_export import export
from machinery import Machine
from quarters import Quarters
from shapes import rings_to_mesh
from stencils import Stencils
from works import Works


def cabin():
    m = Quarters("cabin", .025)
    m.plate(cut_corners(3.4, 2.8, .55), 7, (0, 0, 1.9), axis="x", slope=.3, rim=.2)
    for x in (-2.9, -.2, 2.9):
        m.plate(cut_corners(3.56, 2.96, .58), .22, (x, 0, 1.9), "graphite", "x")
        for y in (-1.2, 1.2):
            m.box((.4, .5, 1.5), (x, y, -.05), "grey", top=(.7, .7))
    m.plate(cut_corners(3.46, 2.86, .56), .7, (-2.4, 0, 1.9), "petrol", "x")
    for y, turn in ((-1.7, 180), (1.7, 0)):
        m.windows((1.35, y, 2.2), 3, (.55, .5), .75, turn)
    m.box((1.4, .5, 2.48), (-1.1, 1.47, 1.74), "grey")
    m.door((-1.1, 1.72, .7), (.95, 1.9))
    m.lamp((.5, .1, .08), (-1.1, 1.82, 2.88))
    m.box((1.3, .9, 1), (-1.1, 2.1, -.1), "grey")
    m.box((1.2, .5, .3), (-1.1, 1.95, .52), "graphite")
    m.box((2.4, 2, .08), (1.35, 0, 3.7), "glass", .02, (14, 0, 0))
    m.box((1.6, .5, .5), (1.35, 0, 3.4), "graphite")
    m.tube(.45, .5, (-1.4, 0, 3.5), "grey", "z", 10)
    m.strut((-2.9, -.8, 3.2), (-2.9, -.8, 6), .03)
    for side in ("left", "right"):
        m.stencils.number(side, (0, 2.1), .7, "12")
    return m


def floodlight():
    m = Works("floodlight", .02, 512)
    m.box((.96, .96, .8), (0, 0, -.2), "concrete", .05, top=(.9, .9))
    # Forks lift it by these.
    for x in (-.24, .24):
        m.box((.2, .97, .11), (x, 0, .02), "hole", 0)
    m.box((.56, .56, .05), (0, 0, .22), "graphite", .01)
    for x in (-.22, .22):
        for y in (-.22, .22):
            m.tube(.028, .05, (x, y, .26), "steel", "z", 6, .005)
    for turn in range(0, 360, 90):
        m.plate([(.1, .2), (.1, .78), (.14, .78), (.27, .3), (.27, .2)], .03, paint="yellow", bevel=0, turn=(0, 0, turn + 45))
    # Its switches, and the cable up to the lamps.
    m.box((.34, .2, .42), (0, .2, 1.02), "yellow", .02)
    m.box((.27, .02, .33), (0, .305, 1.02), "yellow", .008)
    m.box((.03, .03, .09), (-.1, .32, 1.02), "graphite", 0)
    m.box((.4, .27, .03), (0, .2, 1.245), "graphite", .006)
    m.hose([(.1, .2, 1.24), (.13, .16, 1.5), (.1, .1, 1.9), (.09, .06, 4), (.08, .06, 5.9)], .016, steps=2, sides=5, rib=0)
    m.hose([(0, -.12, .9), (0, -.2, .5), (.02, -.34, .27), (.04, -.5, .16), (.04, -.56, -.2)], .022, steps=2, sides=5, rib=0)
    m.drum([(.13, .2), (.07, 6.2)], paint="graphite", sides=8)
    m.band(.14, 1.6, 2.4, paint="shell", sides=8)
    m.bar((-.8, 0, 6), (.8, 0, 6), .08)
    for x in (-.5, .5):
        add_floodlight(m, (.55, .25, .36), (x, .15, 6.2), (-25, 0, 0), "shell")
    return m


def awning():
    m = Works("awning", .03, 512)

    def cloth(x, y):
        return x * 3.6 * (1 - .1 * (1 - y * y)), y * 2.8 * (1 - .1 * (1 - x * x)), 2.7 + 1.3 * (1 - abs(x)) ** 1.6 + .25 * y * y
    for strip in range(8):
        left, right = strip / 4 - 1, strip / 4 - .75
        rings = [[(a, b, c + up) for (a, b, c), up in ((cloth(left, y), 0), (cloth(right, y), 0), (cloth(right, y), .03), (cloth(left, y), .03))]
                 for y in (-1, -.5, 0, .5, 1)]
        m.put(rings_to_mesh(rings), "oxide" if strip in (1, 6) else "canvas")
    for x in (-1, 0, 1):
        for y in (-1, 1):
            m.strut((x * 3.9, y * 2.9, -.6), cloth(x, y), .05, "graphite", 5)
    return m


def catwalk():
    """12 m long, along y; one walks at its origin."""
    m = Works("catwalk", .025)
    m.box((3.2, 12, .16), (0, 0, -.08), "grey")
    for y in range(-5, 6, 2):
        m.box((2.6, 1.8, .04), (0, y, 0), "shell dim", 0)
    m.mirrored()
    m.box((.2, 12, .5), (1.6, 0, -.15), "petrol")
    m.railing([(1.6, y, .1) for y in range(-6, 7, 2)])
    m.bar((1.5, -4.5, -1.2), (1.5, 4.5, -1.2), .14)
    for bay in range(8):
        m.bar((1.5, bay * 1.5 - 6, -.3 - .9 * (bay % 2)), (1.5, bay * 1.5 - 4.5, -1.2 + .9 * (bay % 2)), .1)
    for y in (-4, 0, 4):
        m.box((.24, .4, .08), (1.6, y, .12), "glow", 0)
    return m


def rampart():
    """4 m long, and low enough to shoot over."""
    m = Machine("rampart", .022, 512)
    m.plate([(-.5, -1.2), (-.5, .9), (-.35, 1.15), (.3, 1.15), (.8, .1), (.8, -1.2)], 3.7, slope=.15, rim=.06)
    m.mirrored()
    m.plate([(-.6, -1.2), (-.6, 1), (-.4, 1.3), (.36, 1.3), (.95, .1), (.95, -1.2)], .36, (1.85, 0, 0), "graphite", slope=.06, rim=.04)
    m.mirrored(False)
    m.box((2.6, .36, .08), (0, -.02, 1.16), "accent")
    m.lamp((1.2, .08, .07), (0, .5, .76), (25, 0, 0))
    m.frame("back", (0, .48), (2.8, .6), cut=.1)
    stencils = Stencils(m)
    stencils.hazard("front", (0, .36), (2.4, .2), ("graphite", None), 11)
    stencils.hazard("back", (-.95, .48), (.54, .24), ("graphite", None), 3)
    return stencils


def ramp_plate():
    """8 m wide and 4 m long; its arrow points along y."""
    m = Machine("ramp_plate", .025, 512)
    m.box((7.6, 3.94, .8), (0, 0, -.4), "grey", .04)
    m.mirrored()
    m.box((.5, 3.96, 1.5), (3.9, 0, -.5), "shell", .08)
    m.box((.14, 1.2, .04), (3.9, 0, .26), "glow", 0)
    m.mirrored(False)
    stencils = Stencils(m)
    for side in (-1, 1):
        stencils.mark("top", [(0, .9), (side * 1.3, -.3), (side * 1.3, -.9), (0, .3)], "shell")
        for y in range(-3, 4):
            stencils.patch("top", (side * 2.6, y / 2), (1.4, .12))
    return stencils


for make in (awning, catwalk):
    export(make())
export(floodlight(), has_levels=True)
cabin().export()
for make in (rampart, ramp_plate):
    make().export(has_levels=make != ramp_plate)
