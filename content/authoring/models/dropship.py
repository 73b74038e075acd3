"""The ship that brings troops down. "Ramp" closes, the engines tilt."""

import math

from mathutils import Vector

from hard_export import export
from kit import Model


def dropship():
    m = Model("dropship", fine=.045)

    def nose(p, start=1.0, end=7.0, left=.42):
        k = max(0, min(1, (p.y - start) / (end - start)))
        return Vector((p.x * (1 - (1 - left) * k ** 1.4), p.y, p.z))
    body = [(-5.2, 1.45), (-5.7, 2.6), (-4.7, 3.66), (1.9, 3.66), (4.1, 3.10), (6.5, 2.14), (6.95, 1.66), (6.1, 1.18),
            (3.4, .92), (-3.7, .92)]
    m.plate(body, 3.5, slope=.72, rim=.34, shape=nose)
    m.plate([(-3.8, .70), (-4.6, 1.30), (5.4, 1.30), (3.6, .74)], 2.1, paint="graphite", shape=nose)
    # lower armour, a tone darker, breaks the big flank in two
    m.plate([(-5.1, 1.30), (-5.45, 1.95), (5.9, 1.95), (6.75, 1.62), (5.95, 1.10), (3.4, .84), (-3.7, .84)], 3.62,
            paint="grey", slope=.46, rim=.22, shape=nose)
    # the team's colour as a hoop around the hull: seen from every side
    m.plate([(2.30, .92), (2.62, 3.52), (3.06, 3.40), (2.74, .90)], 3.60, paint="accent", slope=.74, rim=.10, bevel=.01,
            shape=lambda p: nose(Vector((p.x, p.y, min(p.z, 3.70 - max(0, abs(p.x) - .95) * .50)))))
    # canopy: one dark shape, ribs over it
    glass = [(1.55, 3.35), (2.05, 3.90), (3.30, 3.74), (5.70, 2.58), (5.55, 2.15), (2.0, 2.9)]
    m.plate(glass, 1.95, paint="glass", slope=.46, rim=.16, shape=lambda p: nose(p, 1.5, 7.5, .40))
    for y, z, tilt in ((2.10, 3.66, 0), (3.45, 3.50, -25), (4.65, 2.92, -27)):
        m.plate([(y - .09, z - .7), (y - .09, z + .25), (y + .09, z + .25 - tilt * -.002), (y + .09, z - .7)], 2.02,
                slope=.46, rim=.02,
                shape=lambda p: nose(Vector((p.x, p.y, p.z - max(0, abs(p.x) - .5) * .55)), 1.5, 7.5, .40))
    m.box((.40, 1.3, .10), (0, 5.95, 2.42), "accent", turn=(-22, 0, 0))
    # spine and tail
    m.plate([(-5.0, 3.5), (-4.6, 4.02), (.6, 4.02), (1.5, 3.6)], 1.15, paint="grey", slope=.2, rim=.1)
    m.vent((.74, .10, 1.5), (0, -3.2, 4.03), (90, 0, 0), 8)
    m.mirrored()
    m.plate([(-5.9, 3.3), (-6.7, 5.35), (-5.95, 5.45), (-4.0, 3.5)], .20, (1.35, 0, 0), slope=.06, rim=.05,
            turn=(0, 0, 0),
            shape=lambda p: Vector((p.x + max(0, p.z - 3.3) * .42, p.y, p.z)))
    m.plate([(-6.42, 4.75), (-6.62, 5.28), (-6.0, 5.36), (-5.42, 4.82)], .24, (1.35, 0, 0), "accent", bevel=.02,
            shape=lambda p: Vector((p.x + max(0, p.z - 3.3) * .42, p.y, p.z)))
    # wing root, sponson, lights
    m.plate([(1.45, -2.9), (1.45, 1.9), (3.6, .55), (3.6, -2.0)], .46, (0, 0, 2.95), "shell", axis="z", slope=.14,
            rim=.10)
    m.plate([(1.55, -1.6), (1.55, .6), (3.4, -.1), (3.4, -1.2)], .50, (0, 0, 2.95), "grey", axis="z", bevel=.02)
    m.plate([(-3.6, 1.0), (-4.0, 1.7), (-3.3, 2.2), (1.6, 2.2), (2.6, 1.6), (2.0, 1.0)], .62, (1.78, 0, 0), "shell",
            slope=.2, rim=.14)
    m.box((.06, 2.2, .20), (2.10, -.7, 1.62), "accent", .02)
    m.lamp((.30, .10, .10), (1.74, 2.32, 1.62), (0, 0, -14))
    # legs
    for y in (3.0, -3.0):
        m.strut((1.15, y, 1.2), (1.62, y, .30), .10, "steel", 8)
        m.strut((1.0, y - .7, 1.1), (1.58, y, .42), .06, "graphite", 6)
        m.box((.52, 1.05, .16), (1.66, y, .10), "graphite", .04, top=(.6, .7))
        m.box((.34, .34, .26), (1.62, y, .28), "graphite", .03)
    # rear frame of the hold
    m.plate([(-5.95, 1.3), (-5.95, 2.9), (-5.3, 3.0), (-5.0, 1.25)], .34, (1.28, 0, 0), "graphite")
    m.mirrored(False)
    m.box((2.5, .5, .30), (0, -5.62, 2.98), "graphite")
    m.box((2.1, .20, 1.6), (0, -5.42, 2.05), "hole", 0)
    m.box((1.7, .05, .07), (0, -5.74, 2.80), "glow", 0)
    m.part("Ramp", (0, -5.3, 1.30))
    m.box((2.15, 2.75, .12), (0, -6.42, .69), "graphite", turn=(24.5, 0, 0))
    m.box((1.7, 2.45, .05), (0, -6.42, .77), "grey", .01, turn=(24.5, 0, 0))

    for letter, flip in (("R", False), ("L", True)):
        m.part("Engine." + letter, (4.35, -.75, 2.95), "Base", flip)
        x, z = 4.35, 2.95
        m.joint(.34, 1.2, (3.85, -.75, z))
        m.lathe([(.64, 1.00), (.70, 1.60), (.80, 1.72), (.95, 1.50), (1.03, .75), (1.03, -.85), (.90, -1.55),
                 (.78, -1.55)], (x, -.75, z), "shell", "y", 20)
        m.lathe([(.30, 1.02), (.26, 1.22), (.04, 1.52)], (x, -.75, z), "shell", "y", 12)
        for i in range(11):      # fan blades in front of a dim blue fire
            turn = i * math.tau / 11
            m.box((.20, .05, .52), Vector((x, .40, z)) + Vector((math.sin(turn), 0, math.cos(turn))) * .42, "steel", 0,
                  (0, math.degrees(turn), 28))
        m.lathe([(.80, -1.45), (.80, -1.78), (.66, -2.15), (.60, -2.15), (.62, -1.60)], (x, -.75, z), "graphite", "y",
                20)
        m.lathe([(.60, -1.62), (.60, -1.72), (.10, -1.50)], (x, -.75, z), "glow", "y", 16)
        m.spot("Exhaust." + letter, (-x if flip else x, -2.9, z), "Engine." + letter)
        m.tube(1.05, .26, (x, -1.05, z), "accent", sides=20, bevel=.02)
        m.plate([(-1.6, z + .9), (-1.2, z + 1.25), (.2, z + 1.2), (.7, z + .9)], .34, (x, 0, 0), "grey", slope=.06,
                rim=.04)
    for side in ("left", "right"):
        m.number(side, (-3.0, 2.72), .62, "12")
        m.number(side, (4.05, 2.12), .50, "12")
        m.line(side, [(-4.9, 2.35), (-1.8, 2.35)])
        m.line(side, [(3.2, 1.15), (3.2, 2.1), (2.7, 2.6), (1.6, 2.6)])
        m.patch(side, (.2, 2.75), (2.2, .62), "shell dim")
        m.frame(side, (.2, 2.75), (2.3, .70), cut=.14)
        m.line(side, [(5.6, 1.2), (5.6, 2.2)])
        m.hazard(side, (-3.15, 1.52), (1.1, .17), stripes=8)
        m.bolts(side, [(3.78, 1.42), (4.52, 1.42), (3.78, 2.08), (4.52, 2.08)], .035)
    m.hazard("top", (0, -7.35), (1.6, .22), stripes=9)
    for x in (-4.35, 4.35):
        m.line("top", [(x - .8, .25), (x + .8, .25)])
        m.line("top", [(x - .8, -1.9), (x + .8, -1.9)])
    for x in (-2.6, 2.6):
        m.hazard("top", (x, -1.35), (.9, .14), stripes=6)
        m.frame("top", (x, -.5), (1.1, 1.0), cut=.15)
    m.line("top", [(-1.2, 1.4), (-1.2, -4.4)])
    m.line("top", [(1.2, 1.4), (1.2, -4.4)])
    return m


export(dropship())
