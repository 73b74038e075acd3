"""The way through the wall to the training hall, behind the gate of `depot_door.py`, and the porch before that gate in the
dock. Both are seen from their front alone."""

from interior import Interior
from paints import WARM_LIGHT
from stencils import Stencils

HALF, HIGH = 1.62, 2.86             # of the room between the walls
MOUTH, END = -.3, -2.7
MIDDLE, LONG = (MOUTH + END) / 2, MOUTH - END
CUT = .5                            # of the corners of its frames


def frame(m, y, thick, inner, paint, rim=.03):
    """With cut corners, as all arches of the hall have them."""
    wide, high = HALF - inner, HIGH - inner
    side = [(HALF + .2, HIGH + .2), (HALF + .2, 0), (wide, 0), (wide, high - CUT), (wide - CUT, high)]
    m.plate(side + [(-x, z) for x, z in reversed(side)], thick, (0, y, 0), paint, "y", bevel=rim)


def passage():
    m = Interior("gateway_passage", .016, 1024, WARM_LIGHT)
    stencils = Stencils(m)
    # The ground, and a sill that covers where the floors of both rooms end. The gate sinks into its slot.
    m.box((HALF * 2 + .2, LONG, .1), (0, MIDDLE, -.04), "graphite", 0)
    for y, long in ((-.86, 1.0), (-1.96, 1.08)):
        for side in (-1, 1):
            m.box((.62, long, .05), (side * 1.12, y, -.005), "deck", .01)
        m.box((1.5, long, .05), (0, y, -.005), "grey", .01)
    m.box((3.04, .42, .05), (0, -.13, 0), "grey", .01)
    m.box((3.04, .22, .05), (0, .29, 0), "grey", .01)
    m.box((3.04, .12, .03), (0, .13, 0), "hole", 0)
    stencils.hazard("top", (0, -.17), (2.8, .14), ("caution", None), 20)
    for y in (-.86, -1.96):
        m.plate([(0, y - .3), (.38, y + .02), (.38, y + .2), (0, y - .12), (-.38, y + .2), (-.38, y + .02)], .012, (0, 0, .024), "accent", "z", bevel=0)

    m.mirrored()
    # A wall with two panels, a strip of light that runs along it, and a rail before its foot.
    m.box((.1, LONG - .1, HIGH), (HALF + .06, MIDDLE, HIGH / 2), "graphite", 0)
    for y, long in ((-.86, .92), (-1.96, 1.0)):
        m.box((.1, long, 1.0), (HALF, y, .86), "shell", .02)
        m.box((.1, long, .74), (HALF, y, 1.94), "shell dim", .02)
        m.box((.05, long - .3, .28), (HALF - .05, y, 1.98), "grey", .012)
        m.box((.03, .05, .3), (HALF - .06, y + .3, .9), "steel", .008)
    m.box((.1, LONG, .07), (HALF - .02, MIDDLE, 1.46), "graphite", 0)
    m.box((.04, LONG - .1, .03), (HALF - .065, MIDDLE, 1.46), "glow", 0)
    m.plate([(HALF + .1, 0), (HALF - .2, 0), (HALF - .2, .16), (HALF - .08, .28), (HALF + .1, .28)], LONG, (0, MIDDLE, 0), "graphite", "y", bevel=.01)
    # The slant below the ceiling, with a pipe.
    m.box((.9, LONG - .1, .08), (HALF - .2, MIDDLE, HIGH - .2), "grey", 0, (0, 45, 0))
    m.tube(.05, LONG - .1, (HALF - .12, MIDDLE, 2.42), "steel", "y", 8, bevel=0)
    # The last frame is the hall's own, lined with its light.
    inner = HALF - .24
    m.box((.03, .05, HIGH - .24 - CUT), (inner - .005, END + .16, (HIGH - .24 - CUT) / 2), "cool glow", 0)
    m.box((.03, .05, CUT * 1.414), (inner - CUT / 2 - .005, END + .16, HIGH - .24 - CUT / 2 - .005), "cool glow", 0, (0, -45, 0))
    m.mirrored(False)
    for y, thick in ((-.34, .1), (-1.4, .16)):
        frame(m, y, thick, .14, "grey", .015)
    frame(m, END + .1, .3, .24, "shell")
    m.box((inner * 2 - CUT * 2, .05, .03), (0, END + .16, HIGH - .245), "cool glow", 0)
    m.box((HALF * 2, LONG - .1, .1), (0, MIDDLE, HIGH + .06), "graphite", 0)
    m.box((HALF * 2, .04, HIGH), (0, END - .05, HIGH / 2), "graphite", 0)  # no sun shines in from behind the picture of the hall
    for y in (-.86, -1.96):
        m.box((1.7, .5, .08), (0, y, HIGH), "shell dim", .02)
        m.box((1.4, .2, .03), (0, y, HIGH - .045), "cool glow", 0)
    return stencils


def porch():
    """5.2 m wide and high. The gate stands at its back, 2.4 m behind the origin; an arch of the dock hides the front of its walls."""
    m = Interior("gateway_porch", .02, 1024, WARM_LIGHT)
    half, high, back = 2.6, 5.2, -2.4
    middle = back / 2
    m.box((half * 2, -back, .1), (0, middle, -.06), "graphite", 0)
    for y in (-.6, -1.78):
        for side in (-1, 1):
            m.box((1.06, 1.12, .05), (side * 1.96, y, -.015), "deck", .01)
        m.box((2.76, 1.12, .05), (0, y, -.015), "grey", .01)
    for y in (-.56, -1.5):
        m.plate([(0, y - .32), (.5, y + .04), (.5, y + .26), (0, y - .1), (-.5, y + .26), (-.5, y + .04)], .012, (0, 0, .014), "accent", "z", bevel=0)
    m.mirrored()
    m.box((.1, -back, high), (half + .05, middle, high / 2), "graphite", 0)
    for z, tall, paint in ((1.22, 1.8, "shell"), (3.5, 1.9, "shell dim")):
        m.box((.12, 1.08, tall), (half, -1.78, z), paint, .03)
    m.box((.05, .7, .5), (half - .07, -1.78, 3.9), "grey", .02)
    m.box((.04, .06, .4), (half - .08, -1.44, 1.2), "steel", .01)
    m.box((.14, 1.2, .2), (half, -1.8, 2.33), "graphite", 0)
    m.box((.04, 1.06, .06), (half - .08, -1.8, 2.33), "glow", 0)
    m.plate([(half + .1, 0), (half - .24, 0), (half - .24, .14), (half - .1, .26), (half + .1, .26)], 1.2, (0, -1.8, 0), "graphite", "y", bevel=.01)
    m.box((.9, -back, .08), (half - .24, middle, high - .24), "grey", 0, (0, 45, 0))
    # Beside the gate.
    m.box((.7, .1, high), (half - .33, back - .06, high / 2), "graphite", 0)
    m.box((.5, .1, 3.0), (half - .31, back, 1.7), "grey", .02)
    m.mirrored(False)
    m.box((half * 2, -back, .1), (0, middle, high + .05), "graphite", 0)
    m.box((3.6, 1.0, .1), (0, -1.3, high - .02), "shell dim", .03)
    m.box((3.2, .24, .04), (0, -1.3, high - .08), "glow", 0)
    # Over the gate.
    m.box((half * 2, .1, high - 3.3), (0, back - .06, (high + 3.3) / 2), "graphite", 0)
    m.panel((3.9, 1.1), (0, back + .02, 4.0), "shell", .12, .24)
    m.vent((1.5, .1, .5), (0, back + .12, 4.0), slats=5)
    stencils = Stencils(m)
    for x in (-1.36, 1.36):
        stencils.hazard("front", (x, 3.62), (.9, .1), ("caution", None), 7)
        stencils.number("front", (x, 4.1), .44, "07")
    return stencils


for make in (passage, porch):
    make().export()
