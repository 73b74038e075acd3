"""A tank on four tracks. "Turret" turns, "Gun" rises on it."""

import math

from mathutils import Vector

from hard_export import export
from kit import Model


def track(m, outline, width, at, pitch=.25):
    """A belt of plates around an outline."""
    x, y, z = at
    m.plate(outline, width * .92, at, "rubber", bevel=.03)
    points = [Vector(p) for p in outline]
    for a, b in zip(points, points[1:] + points[:1]):
        count = max(1, round((b - a).length / pitch))
        for i in range(count):
            p = a.lerp(b, (i + .5) / count)
            m.box((width, pitch * .62, .05), (x, y + p.x, z + p.y), "graphite", 0,
                  (math.degrees(math.atan2(b.y - a.y, b.x - a.x)), 0, 0))


def tank():
    m = Model("tank", fine=.028)
    hull = [(-2.85, .80), (-3.05, 1.16), (-2.60, 1.52), (1.55, 1.52), (2.80, 1.14), (3.12, .86), (2.60, .52),
            (-2.45, .52)]
    m.plate(hull, 2.14, slope=.30, rim=.13)
    m.plate([(-2.3, .38), (-2.5, .70), (2.7, .70), (2.3, .38)], 1.5, paint="graphite")
    m.mirrored()
    for y in (1.72, -1.72):
        m.part("Track." + ("F" if y > 0 else "B"), (0, y, .5))
        track(m, [(-1.30, .46), (-.95, .06), (.95, .06), (1.30, .46), (1.02, .92), (-1.02, .92)], .60, (1.36, y, 0))
        m.plate([(-1.46, .56), (-1.14, 1.12), (1.14, 1.12), (1.46, .56), (1.34, .52), (1.04, .98), (-1.04, .98),
                 (-1.34, .52)], .74, (1.37, y, 0), slope=.08, rim=.03)
        for dy in (-.62, 0, .62):
            m.tube(.25, .10, (1.66, y + dy, .34), "graphite", "x", 12)
            m.tube(.11, .13, (1.66, y + dy, .34), "steel", "x", 8)
        m.plate([(-.80, .56), (-.62, .90), (.62, .90), (.80, .56), (.62, .48), (-.62, .48)], .10, (1.70, y, 0),
                slope=.04, rim=.03)
        m.box((.34, .5, .34), (.98, y, .66), "graphite")
    m.part("Base")
    m.box((.05, 1.0, .24), (1.06, 0, .98), "accent", .01)
    m.lamp((.26, .06, .07), (.72, 2.86, 1.06), (-50, 0, 0))
    m.box((.30, .50, .16), (.80, -2.55, 1.50), "graphite")
    m.mirrored(False)
    m.vent((1.2, .10, .62), (0, -2.10, 1.535), (90, 0, 0), 7)
    m.box((.62, .10, .26), (0, 2.96, .78), "graphite", turn=(38, 0, 0))
    m.plate([(1.42, 1.44), (1.42, 1.66), (1.86, 1.60), (2.16, 1.38)], .84, paint="grey", slope=.10, rim=.04)
    m.box((.56, .06, .07), (0, 2.02, 1.535), "glass", .008, (-42, 0, 0))

    m.part("Turret", (0, -.35, 1.52))
    m.tube(.86, .14, (0, -.35, 1.57), "graphite", "z", 20)

    def wedge(p):      # seen from above the front narrows too
        return Vector((p.x * (1 - .30 * max(0, p.y + .1) / 1.4), p.y, p.z))
    m.plate([(-1.75, 1.66), (-1.95, 1.92), (-1.60, 2.26), (-.15, 2.34), (.95, 2.08), (1.20, 1.84), (1.00, 1.64)], 1.92,
            slope=.46, rim=.20, shape=wedge)
    m.mirrored()
    m.plate([(-1.05, 1.78), (-1.00, 2.02), (.10, 2.06), (.50, 1.94), (.52, 1.78)], .09, (.955, 0, 0), "accent",
            slope=.03, rim=.02,
            shape=lambda p: Vector((p.x - max(0, p.y + .1) * .20, p.y, p.z)))
    for i in range(3):
        m.tube(.055, .24, (.84, -1.12 - i * .15, 2.16), "graphite", "y", 8, turn=(28, 0, -18))
    m.mirrored(False)
    m.tube(.30, .10, (-.38, -.72, 2.32), "graphite", "z", 14)
    m.tube(.23, .13, (-.38, -.72, 2.33), "shell", "z", 14)
    m.box((.34, .40, .20), (.42, -.46, 2.36), "graphite", top=(.8, .8))
    m.lamp((.20, .03, .06), (.42, -.262, 2.36))
    m.strut((.62, -1.5, 2.1), (.70, -1.75, 3.5), .012, "graphite", 5)
    m.plate([(-2.35, 1.72), (-2.40, 2.08), (-1.70, 2.14), (-1.70, 1.70)], 1.50, paint="grey", slope=.10, rim=.05)

    m.part("Gun", (0, .85, 1.88), "Turret")
    m.box((.62, .56, .44), (0, 1.06, 1.88), "graphite", top=(.8, .85))
    for z, paint in ((1.99, "shell"), (1.77, "shell")):
        m.plate([(1.20, -.055), (1.20, .055), (3.62, .040), (3.86, .0), (3.62, -.055)], .25, (0, 0, z), paint,
                slope=.04, rim=.02)
    m.box((.10, 2.35, .09), (0, 2.42, 1.88), "glow", 0)
    for i in range(7):
        m.box((.19, .13, .17), (0, 1.50 + i * .36, 1.88), "graphite", .012)
    m.box((.30, .20, .40), (0, 3.52, 1.88), "graphite")
    m.spot("Muzzle", (0, 3.88, 1.88), "Gun")
    for side in ("left", "right"):
        m.number(side, (-1.32, 1.90), .22, "21")
        m.line(side, [(-2.6, 1.25), (-.9, 1.25), (-.7, 1.05), (-.7, .8)])
        for y in (1.72, -1.72):
            m.bolts(side, [(y - .52, .84), (y + .52, .84), (y - .62, .57), (y + .62, .57)], .028)
            m.hazard(side, (y, .69), (.52, .10), stripes=6)
    # the deck: one darker field, few lines
    m.patch("top", (0, 2.45), (1.3, .30), "shell dim")
    m.line("top", [(-1.0, -1.35), (1.0, -1.35)])
    m.line("top", [(-.9, .9), (-.55, 1.35), (-.55, 2.75)])
    m.line("top", [(.9, .9), (.55, 1.35), (.55, 2.75)])
    m.patch("top", (.0, -.25), (.56, .40), "shell dim")
    m.frame("top", (0, -.25), (.62, .46), cut=.08)
    m.line("top", [(-.85, -1.25), (.85, -1.25)])
    m.line("top", [(-.55, .55), (-.30, .12), (.30, .12), (.55, .55)])
    for x in (-1.37, 1.37):
        for y in (1.72, -1.72):
            m.patch("top", (x, y), (.42, .95), "shell dim")
            m.frame("top", (x, y), (.46, 1.0), cut=.07)
            m.hazard("top", (x, y + .62), (.44, .09), stripes=5)
    m.bolts("top", [(-.52, 1.1), (.52, 1.1), (-.6, -1.2), (.6, -1.2)], .028)
    return m


export(tank(), has_levels=True)
