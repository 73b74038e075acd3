"""The inside of a driver's pod, and its panes. It hangs on the bone "Seat" of a vehicle."""

from mathutils import Vector

from hard_export import export
from machinery import Machine, circle, dial, grips, screen, surface, switches
from pod import EYES, MIDDLE, frame_bars, inside

YOKE = (0, .66, 1.23)


def walls(m):
    m.put(inside(panes=False, scale=.97), "grey")
    m.box((1.28, 1.6, .04), (0, -.05, -.02), "deck")
    m.mirrored()
    for a, b in frame_bars():
        m.strut(a.lerp(MIDDLE, .02), b.lerp(MIDDLE, .02), .036, "graphite")
    m.rail([(.56, .0, 2.12), (.54, .06, 2.04), (.52, .3, 2.0), (.51, .38, 2.08)], .012, "caution")
    m.box((.26, .08, 1.5), (.5, -.8, 1.0), "shell", .02)
    m.vent((.18, .04, .3), (.5, -.75, 1.5))
    m.box((.02, .02, .4), (.5, -.755, 1.0), "glow", 0)
    m.box((.16, .36, .015), (.16, .05, .005), "steel", .004)
    m.mirrored(False)


def seat(m):
    """Players stand, so it is one to lean on."""
    m.box((.24, .24, .7), (0, -.55, .35), "graphite", .02)
    m.box((.46, .26, .12), (0, -.42, .76), "rubber", .035, (-20, 0, 0))
    m.box((.58, .08, 1.1), (0, -.56, 1.3), "shell", .025, (5, 0, 0), top=(.7, 1))
    for i in range(3):
        m.box((.42 - i * .03, .1, .2), (0, -.46 - i * .02, 1.0 + i * .215), "rubber", .03, (5, 0, 0))
    m.box((.26, .12, .2), (0, -.51, 1.7), "accent", .035, (4, 0, 0))
    m.mirrored()
    m.box((.07, .22, .5), (.27, -.45, 1.1), "accent", .025, (5, 0, 0))
    m.mirrored(False)


def dash(m):
    m.plate([(.96, .55), (.86, 1.01), (1.02, 1.29), (1.16, 1.29), (1.44, 1.12), (1.44, .62)], 1.16, paint="shell",
            slope=.05, rim=.02)
    m.box((1.06, .26, .025), (0, 1.1, 1.3), "graphite", .008, (-5, 0, 0))
    m.box((.9, .006, .005), (0, .972, 1.302), "glow", 0)
    face = surface((0, .94, 1.15), (-29.7, 0, 0))
    m.box((1.04, .02, .29), face @ Vector((0, .004, 0)), "grey", .004, (-29.7, 0, 0))
    face = face @ surface((0, -.006, 0))
    for u, degrees in ((-.42, -60), (-.28, 20), (.28, 70), (.42, -15)):
        dial(m, face, (u, .05), .058, degrees)
    for u in (-.35, .35):
        switches(m, face, (u, -.075), 7)
    for u, v in circle(.07, 24):
        m.lit(face, (u * .9, v * .9 - .035), (u, v - .035), .002)
    for side, u in ((".L", -.1), (".R", .1)):
        screen(m, "Gauge" + side, (.16, .03), face @ Vector((u, -.03, .1)), (-29.7, 0, 0))


def consoles(m):
    for sign, name in ((1, "Panel"), (-1, "Status")):
        x = sign * .66
        m.box((.36, 1.2, .6), (x, .12, .75), "shell", .025)
        m.box((.28, .8, .012), (x, .02, 1.05), "grey", .003)
        top = surface((x, .02, 1.056), (-90, 0, 0))
        for v in (.3, .23, -.3):
            switches(m, top, (0, v), 6)
        dial(m, top, (0, .08), .06, 40 * sign)
        m.box((.03, .18, .01), (x, -.1, 1.058), "hole", 0)
        m.strut((x, -.1, 1.05), (x, -.07, 1.15), .008)
        m.tube(.018, .09, (x, -.07, 1.15), "caution" if sign < 0 else "rubber", "x", 8)
        flank = surface((x - sign * .18, .12, .79), (0, 0, -90 * sign))
        m.lit(flank, (-.5, .22), (.5, .22), .008)
        m.box((.02, .5, .3), (x - sign * .18, -.14, .76), "accent", .006)
        m.vent((.3, .03, .24), (x - sign * .185, .42, .76), (0, 0, 90 * sign))
        screen(m, name, (.4, .26), (sign * .55, .5, 1.29), (-25, 0, -sign * 42))
        m.strut((sign * .64, .6, 1.03), (sign * .585, .54, 1.25), .025, "graphite")


def yoke(m):
    m.lathe([(.12, 0), (.07, .12), (.045, .2), (.045, 1.07)], (0, YOKE[1], 0), "graphite", "z", 10)
    m.part("Yaw", YOKE)
    m.tube(.06, .1, (0, YOKE[1], 1.11), "steel", "z", 12)
    m.part("Pitch", YOKE, "Yaw")
    m.box((.2, .16, .1), (0, YOKE[1] - .03, YOKE[2] - .03), "shell", .018, top=(.8, .8))
    m.box((.08, .09, .008), (0, YOKE[1] - .03, YOKE[2] + .022), "accent", .002)
    m.joint(.035, .23, (0, YOKE[1], YOKE[2] - .03))
    grips(m, (.22, .4, YOKE[2] + .02), (.09, YOKE[1] - .08, YOKE[2] - .03), "Pitch")


def cockpit():
    m = Machine("cockpit", fine=.006)
    for furnish in (walls, seat, dash, consoles, yoke):
        furnish(m)
    m.spot("Eyes", (0, 0, EYES))
    return m


def panes():
    m = Machine("cockpit_glass", fine=.02, texture=16)
    m.put(inside(panes=True, scale=.99), "glass")
    return m


export(cockpit())
export(panes())
