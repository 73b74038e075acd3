"""Steel laid on level ground, on which ships land. It has no edge that one could stumble over, and is so thin that
feet, which stand on the ground below, don't sink into it."""

from framing import cut_corners, storeys
from stencils import Stencils
from works import Works

WIDTH, CUT, TOP = 13, 3.8, .02


def corners(width):
    return cut_corners(width, width, CUT * width / WIDTH)


def landing_plate():
    m = Works("landing_plate", .02)
    storeys(m, [(corners(WIDTH), -.7), (corners(WIDTH), TOP)], "petrol", .03)
    storeys(m, [(corners(WIDTH - .9), TOP - .04), (corners(WIDTH - .9), TOP + .01)], "concrete", 0)
    for along in (-4.3, 0, 4.3):
        m.line("top", [(-WIDTH / 2 + .6, along), (WIDTH / 2 - .6, along)], .05)
        m.line("top", [(along, -WIDTH / 2 + .6), (along, WIDTH / 2 - .6)], .05)
    stencils, ring = Stencils(m), corners(9.6)
    stencils.line("top", ring + ring[:1], .4, "shell")
    for ahead, paint in ((-1.7, "graphite"), (0, "petrol"), (1.7, "shell")):
        stencils.line("top", [(-1.9, ahead - 1.3), (0, ahead + .4), (1.9, ahead - 1.3)], .7, paint)
    for side in (-1, 1):
        stencils.hazard("top", (0, side * 5.6), (4, .5), ("graphite", "yellow"), 8)
    for x, y in corners(WIDTH - .5):
        m.drum([(.2, TOP), (.17, .16), (.1, .18)], (x, y, 0), "shell", 8)
        m.drum([(.09, .16), (.07, .23)], (x, y, 0), "glow", 6)
    return stencils


landing_plate().export()
