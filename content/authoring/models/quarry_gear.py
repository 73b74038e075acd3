"""What people have left in the quarry: the pumps at both ends of its pipes, drills along its walls, the site office, and
the silo for what the saws grind off. What tells their side's colour is in the paint "accent"."""

from hard_export import export
from quarters import Quarters
from stencils import Stencils
from works import Works


def pump():
    """Racks of pipes end in its sides, which are alike."""
    m = Works("quarry_pump", .025, 512)
    m.box((2.5, 1.9, .5), (0, 0, -.05), "concrete", .04, top=(.94, .92))
    m.box((2.2, 1.3, 1.5), (0, 0, .95), "yellow", .08, top=(.96, .86))
    m.box((2.3, 1.42, .1), (0, 0, 1.74), "graphite", .03)
    stencils = Stencils(m)
    for side in ("front", "back"):
        stencils.hazard(side, (0, .45), (1.9, .26), ("graphite", None), 7)
    for side in (-1, 1):
        m.box((2.1, .16, .95), (0, side * .66, 1.3), "graphite", .03)
    m.tube(.34, .95, (-.35, 0, 2.05), "shell", "x", 14)
    m.tube(.4, .12, (-.35, 0, 2.05), "oxide", "x", 14)
    m.pipe([(.5, 0, 1.7), (.5, 0, 2.3), (1.25, 0, 2.3), (1.25, 0, -.2)], .09, "oxide")
    m.lathe([(.24, -.03), (.27, 0), (.24, .03), (.19, 0), (.24, -.03)], (.5, 0, 2.5), "accent", "z", 14)
    m.bar((.5, 0, 2.2), (.5, 0, 2.5), .05)
    for turn in ((.24, 0), (0, .24)):
        m.bar((.5 - turn[0], -turn[1], 2.5), (.5 + turn[0], turn[1], 2.5), .04)
    m.box((.08, .5, .34), (-1.12, 0, 1.2), "graphite", .02)
    m.box((.04, .36, .12), (-1.16, 0, 1.26), "glow", 0)
    return stencils


def drill():
    """It climbs the wall at its back, and drills the rows of holes along which that will split."""
    m = Works("quarry_drill", .03, 512)
    m.box((4.2, 1.5, .5), (0, 0, -.05), "graphite", .04)
    m.box((1.5, 1.3, 1.5), (-1.3, 0, .95), "yellow", .08, top=(.94, .9))
    stencils = Stencils(m)
    stencils.hazard("front", (-1.3, .5), (1.2, .26), ("graphite", None), 5)
    m.box((.9, .08, .5), (-1.3, .62, 1.2), "graphite", .02)
    # What feeds the drills is rolled up beside the mast.
    for x in (.92, 1.88):
        m.tube(.66, .08, (x, .05, .84), "oxide", "x", 14)
    m.tube(.46, .9, (1.4, .05, .84), "rubber", "x", 14)
    for x in (-.42, .42):
        m.box((.2, .34, 6.7), (x, -.3, 3.4), "yellow", .03)
        m.box((.06, .06, 6.3), (x, -.1, 3.5), "steel", 0)
    m.box((1.3, .5, .36), (0, -.3, 6.8), "graphite", .04)
    m.tube(.3, .16, (0, -.1, 7.05), "oxide", "x", 14)
    m.bar((0, .16, 4.9), (0, .16, 7.05), .05)
    m.box((2.7, .55, .7), (0, .1, 4.5), "yellow", .06, top=(.96, .8))
    m.box((1.5, .06, .44), (0, .4, 4.5), "accent", .02)
    for x in (-1.1, -.75, .75, 1.1):
        m.tube(.12, .9, (x, 0, 4.95), "graphite", "y", 10)
        m.tube(.045, .9, (x, -.6, 4.95), "steel", "y", 6)
    m.hose([(1.4, .05, 1.2), (1.5, .05, 2.3), (1, .3, 3.2), (1.1, .2, 4.2)], .07)
    m.hose([(-1.3, 0, 1.6), (-1.3, .1, 2.4), (-.9, .3, 3.3), (-1, .2, 4.2)], .07)
    m.box((.3, .2, .16), (0, 0, 6.5), "glow", 0)
    return stencils


def office():
    """Two containers, one on the other, with the door and the lit windows in front."""
    m = Quarters("quarry_office", .03)
    for x in (-2.6, 0, 2.6):
        m.box((.5, 2.6, .7), (x, 0, 0), "concrete", .04)
    m.box((6.6, 2.9, 2.7), (0, 0, 1.7), "shell", .06)
    m.box((5, 2.9, 2.6), (-.8, -.05, 4.38), "shell dim", .06)
    for x, z, high in ((-3.24, 1.7, 2.76), (3.24, 1.7, 2.76), (-3.24, 4.38, 2.66), (1.64, 4.38, 2.66)):
        m.box((.2, 3, high), (x, 0, z), "graphite", .03)
    m.box((6.3, 3.02, .34), (0, 0, 2.72), "accent", .02)
    m.box((5.2, 3.3, .14), (-.8, 0, 5.74), "graphite", .03)
    m.windows((-1.2, 1.45, 1.75), 3, (.8, .7), 1)
    m.windows((-1, 1.4, 4.5), 4, (.8, .8), 1)
    m.door((2, 1.45, .42))
    m.box((1.5, 1.2, .14), (2, 2, .32), "graphite", .02)
    m.box((1.4, .7, .1), (2, 1.8, 2.95), "accent", .02)
    m.box((1.5, 1.1, .7), (2.5, -.4, 3.42), "grey", .05)
    m.railing([(1.8, 1.3, 3.05), (3.2, 1.3, 3.05), (3.2, -1.3, 3.05)])
    m.bar((-2.9, -1, 5.8), (-2.9, -1, 9), .07)
    m.beacon((-2.9, -1, 9), .12)
    m.lathe([(.1, 0), (.7, .22), (.74, .24), (.1, .06)], (-1.2, -.4, 6.3), "shell", "z", 14, (35, 0, 30))
    m.bar((-1.2, -.4, 5.8), (-1.2, -.4, 6.4), .09)
    return m


def silo():
    """12 m high, on legs, with the pipe that fills it."""
    m = Works("quarry_silo", .04)
    for x in (-1.9, 1.9):
        for y in (-1.9, 1.9):
            m.bar((x, y, -.8), (x, y, 6), .3)
        m.bar((x, -1.9, .6), (x, 1.9, 3.6), .12, "oxide")
        m.bar((-1.9, x, .6), (1.9, x, 3.6), .12, "oxide")
    m.drum([(.5, 1.8), (.6, 2.2), (2.6, 4.9), (2.75, 5.1), (2.75, 10.6), (2.5, 11), (.5, 11.7), (.1, 11.8)], paint="shell", sides=20)
    m.band(2.82, 8.4, 9.8, paint="accent", sides=20)
    for height in (5.3, 10.5):
        m.band(2.85, height, height + .2, paint="graphite", sides=20)
    m.pipe([(3.3, .5, -.6), (3.3, .5, 12.4), (.4, .2, 12.4), (.4, .2, 11.5)], .16, "oxide")
    m.gallery(3.5, 5.2, sides=10)
    m.beacon((-.6, 0, 11.6), .16)
    return m


office().export()
for make in (pump, drill):
    make().export(has_levels=True)
export(silo(), has_levels=True)
