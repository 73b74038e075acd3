"""The folding table from which a crew works: a map, drill cores, and the case with which it talks to its base."""

import math

from stencils import Stencils
from works import Works

TOP = .93


def frame(m):
    for side in (-1, 1):
        m.box((1.28, .94, .035), (side * .645, 0, TOP - .0175), "shell dim", .006)
        m.box((2.6, .04, .055), (0, side * .48, TOP - .024), "graphite", .006)
        m.box((.04, .92, .055), (side * 1.28, 0, TOP - .024), "graphite", .006)
        for y in (-.4, .4):
            m.bar((side * 1.16, y, TOP - .05), (side * 1.02, -y, .02), .035, "steel")
            m.box((.1, .08, .03), (side * 1.02, y, .012), "rubber", .006)
        m.tube(.022, .84, (side * 1.09, 0, TOP / 2 + .01), "steel", "y", 6)
        m.bar((side * 1.09, 0, TOP / 2), (side * .4, 0, TOP - .04), .02, "graphite")


def case(m, x, y):
    """A screen in the lid of a case, with its keys before it."""
    m.box((.52, .36, .075), (x, y, TOP + .04), "petrol", .012)
    m.box((.46, .3, .01), (x, y, TOP + .079), "graphite", .002)
    for row in range(3):
        for column in range(8):
            m.box((.038, .03, .01), (x + (column - 3.5) * .046, y + .1 - row * .038, TOP + .087), "grey" if (row + column) % 7 else "caution", 0)
    m.box((.16, .07, .006), (x, y - .06, TOP + .085), "rubber", 0)
    lean = 14
    across, up = math.sin(math.radians(lean)), math.cos(math.radians(lean))

    def on_lid(height, out):
        return y - .17 - height * across + out * up, TOP + .08 + height * up + out * across
    m.box((.52, .05, .36), (x, *on_lid(.18, 0)), "petrol", .012, (lean, 0, 0))
    m.box((.46, .012, .29), (x, *on_lid(.18, .026)), "glass", 0, (lean, 0, 0))
    for height, left, wide in ((.29, -.13, .16), (.26, -.16, .1), (.24, -.14, .14), (.22, -.17, .08), (.09, 0, .4)):
        m.box((wide, .004, .007), (x - left, *on_lid(height, .033)), "glow", 0, (lean, 0, 0))
    # The land that it surveys, as steps of light.
    for number, high in enumerate((.04, .07, .06, .1, .13, .11, .07, .09)):
        m.box((.018, .004, high), (x - .02 - number * .025, *on_lid(.11 + high / 2, .033)), "glow", 0, (lean, 0, 0))
    for side in (-1, 1):
        m.tube(.016, .07, (x + side * .19, y - .175, TOP + .08), "steel", "x", 8)
        m.box((.05, .06, .05), (x + side * .24, *on_lid(.34, 0)), "graphite", .01, (lean, 0, 0))
    m.strut((x - .23, y - .19, TOP + .1), (x - .3, y - .3, TOP + .72), .005, "graphite", 5)


def cores(m, x, y):
    """What the drill has brought up, in the order of its depth."""
    m.box((.56, .34, .02), (x, y, TOP + .01), "yellow", 0)
    for side in (-1, 1):
        m.box((.6, .02, .06), (x, y + side * .17, TOP + .03), "yellow", .004)
        m.box((.02, .34, .06), (x + side * .29, y, TOP + .03), "yellow", .004)
    paints = ("rock pale", "concrete", "canvas", "rock dark")
    for row in range(4):
        left = -.265
        for number, length in enumerate(((.2, .15, .16), (.12, .24, .15), (.25, .1), (.16, .17, .18))[row]):
            m.tube(.033, length - .008, (x + left + length / 2, y + (row - 1.5) * .078, TOP + .052), paints[(row + number * 3) % 4], "x", 9, .005)
            left += length


def lantern(m, x, y):
    m.lathe([(.07, 0), (.075, .02), (.06, .05), (.045, .055)], (x, y, TOP), "graphite", "z", 10)
    m.lathe([(.042, .05), (.046, .07), (.046, .15), (.042, .17)], (x, y, TOP), "glow", "z", 10)
    m.lathe([(.06, .165), (.06, .18), (.03, .21)], (x, y, TOP), "graphite", "z", 10)
    for turn in range(4):
        a = math.radians(turn * 90 + 45)
        m.strut((x + math.cos(a) * .056, y + math.sin(a) * .056, TOP + .04), (x + math.cos(a) * .056, y + math.sin(a) * .056, TOP + .17), .004, "steel", 4)
    m.rail([(x - .05, y, TOP + .18), (x - .04, y, TOP + .26), (x + .04, y, TOP + .26), (x + .05, y, TOP + .18)], .004, "steel")


def mug(m, x, y):
    m.lathe([(.036, 0), (.04, .006), (.04, .095), (.035, .095), (.033, .07)], (x, y, TOP), "oxide", "z", 12)
    m.rail([(x + .038, y, TOP + .08), (x + .07, y, TOP + .075), (x + .07, y, TOP + .03), (x + .038, y, TOP + .022)], .006, "oxide")


def stores(m):
    """They stand below the table."""
    m.box((.62, .42, .3), (-.45, .05, .17), "petrol", .02)
    m.box((.64, .44, .07), (-.45, .05, .34), "graphite", .012)
    for side in (-1, 1):
        m.box((.06, .03, .1), (-.45 + side * .18, .27, .31), "steel", .004)
    m.box((.17, .34, .42), (.32, 0, .22), "yellow", .03)
    m.box((.19, .2, .26), (.32, 0, .22), "yellow", .02)
    m.box((.03, .2, .03), (.32, -.02, .48), "graphite", .006)
    for y in (-.1, .06):
        m.box((.03, .03, .06), (.32, y, .45), "graphite", 0)
    m.tube(.03, .05, (.32, .13, .45), "steel", "z", 8)


def chart(m, stencils, x, y):
    """The map lies flat below the mug, but for its rolled edge."""
    m.box((.72, .52, .004), (x, y, TOP + .002), "canvas", 0)
    m.tube(.022, .52, (x - .37, y, TOP + .022), "canvas", "y", 8, .002)
    for reach, paint in ((.2, "rock pale"), (.14, "caution"), (.08, "rock dark")):
        ring = [(x + .08 + math.cos(a) * reach * (1 + .18 * math.sin(3 * a)), y + math.sin(a) * reach * (.95 + .12 * math.cos(2 * a)))
                for a in (step * math.tau / 14 for step in range(14))]
        m.mark("top", ring, paint)
        stencils.line("top", ring + ring[:1], .005, "graphite")
    stencils.line("top", [(x - .3, y - .2), (x - .2, y - .06), (x - .22, y + .1), (x - .14, y + .2)], .01, "petrol")
    stencils.patch("top", (x + .27, y - .2), (.12, .05), "graphite")


def field_table():
    m = Works("field_table", .008, 512)
    stencils = Stencils(m)
    frame(m)
    case(m, .62, -.08)
    chart(m, stencils, -.12, .1)
    cores(m, -.86, -.14)
    lantern(m, 1.1, .28)
    mug(m, .1, .36)
    stores(m)
    return stencils


field_table().export(has_levels=True)
