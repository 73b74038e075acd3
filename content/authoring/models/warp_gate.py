"""The base that a match defends: an upright ring in a cradle. "Rotor" turns in it; the light between is an effect."""

import math

from framing import Building, arc, cut_corners, girder, storeys
from glb import write_glb
from puppet import Puppet
from stencils import Stencils

HUB = (0, 0, 4.45)
COILS = 12


def on_ring(radius, degrees, y=0.0):
    return radius * math.sin(math.radians(degrees)), y, HUB[2] + radius * math.cos(math.radians(degrees))


def dais(m):
    storeys(m, [(cut_corners(7.2, 5.9, 1.2), -.5), (cut_corners(6.7, 5.4, 1.1), .24)], "graphite", .05)
    storeys(m, [(cut_corners(5.9, 4.4, .9), .2), (cut_corners(5.5, 2.9, .6), .92)], "grey", .06)
    # a ramp leads through the ring
    m.plate([(-3.2, -.2), (-3.2, .04), (-.95, 1.36), (.95, 1.36), (3.2, .04), (3.2, -.2)], 2.3, paint="grey", bevel=.03)
    m.mirrored()
    m.plate([(-3.3, -.2), (-3.3, .22), (-1.0, 1.58), (1.0, 1.58), (3.3, .22), (3.3, -.2)], .34, (1.28, 0, 0), "graphite")
    for side in (1, -1):
        girder(m, (1.28, side * 3.05, .365), (1.28, side * 1.2, 1.46), (.10, .05), "glow", 0)
    m.mirrored(False)


def cradle(m):
    m.mirrored()
    m.plate([(1.5, .2), (1.5, 1.4), (2.4, 2.1), (3.0, 3.0), (3.5, 3.0), (2.8, 1.6), (2.8, .2)], 1.5, paint="graphite", axis="y")
    for side in (1, -1):
        def outline(points):
            return [(side * y, z) for y, z in points]

        def leaning(p):
            p.x += (p.z - .2) * .2
            return p
        m.plate(outline([(.5, 3.75), (.98, 3.6), (1.5, 2.0), (2.5, .85), (2.62, .15), (1.15, .15), (.5, 1.7)]), 1.15,
                (2.42, 0, 0), slope=.18, rim=.12, shape=leaning)
        m.plate(outline([(1.0, 3.35), (1.12, 3.39), (1.57, 2.04), (2.43, 1.05), (2.33, .96), (1.42, 1.95)]), .52,
                (2.42, 0, 0), "accent", bevel=.02, shape=leaning)
        m.lamp((.56, .10, .13), (2.48, side * 2.57, .52), (side * 10, 0, 0))
        m.hose([(1.55, side * 1.45, .9), (1.68, side * 1.15, 1.75), (1.9, side * .5, 2.0)], .11, steps=3, sides=6)
    # a cell on each flank feeds the ring
    m.lathe([(.52, .2), (.52, .62), (.40, .74)], (3.1, 0, 0), "shell", "z", 10)
    m.tube(.32, 1.0, (3.1, 0, 1.2), "glow", "z", 10, 0.01)
    for z in (.98, 1.26):
        m.tube(.42, .10, (3.1, 0, z), "graphite", "z", 10, .02)
    m.lathe([(.40, 1.52), (.52, 1.64), (.52, 1.95), (.30, 2.2)], (3.1, 0, 0), "shell", "z", 10)
    m.mirrored(False)


def ring(m):
    arc(m, [(3.08, -.30), (3.2, -.46), (3.72, -.46), (3.72, .46), (3.2, .46), (3.08, .30)], 0, 360, 40, HUB, "graphite")
    for y in (.385, -.385):
        arc(m, [(3.10, y - .05), (3.17, y - .11), (3.17, y + .11), (3.10, y + .05)], 0, 360, 40, HUB, "glow")
    armour = [(3.36, -.56), (3.46, -.68), (3.80, -.68), (4.04, -.40), (4.04, .40), (3.80, .68), (3.46, .68), (3.36, .56)]
    m.mirrored()
    for start in (0, 45, 90):
        arc(m, armour, start + 5, start + 40, 5, HUB, "shell", .04)
        arc(m, [(4.0, -.33), (4.11, -.27), (4.11, .27), (4.0, .33)], start + 9, start + 36, 4, HUB, "accent", .015)
    for angle in (45, 90):
        clamp(m, angle, 4.3)
    m.mirrored(False)
    clamp(m, 0, 4.62)
    m.mirrored()
    m.plate([(-.55, 8.3), (-.42, 9.0), (-.10, 9.55), (.10, 9.55), (.42, 9.0), (.55, 8.3)], .16, (.36, 0, 0), slope=.04,
            rim=.04, bevel=.02)
    m.mirrored(False)
    m.box((.22, .22, .62), (0, 0, 9.3), "glow", 0, top=(.6, .6))


def clamp(m, angle, reach):
    """It grips the ring between two plates of armour."""
    m.plate([(-.62, 3.24), (-.80, 3.40), (-.80, reach - .38), (-.42, reach), (.42, reach), (.80, reach - .38),
             (.80, 3.40), (.62, 3.24)], .56, HUB, "graphite", turn=(0, angle, 0), slope=.08, rim=.05, bevel=0)
    m.box((.16, 1.66, reach - 3.9), on_ring((reach + 3.0) / 2, angle), "glow", 0, (0, angle, 0))


def rotor(m):
    m.part("Rotor", HUB, "Frame")
    arc(m, [(2.90, -.14), (3.10, -.22), (3.10, .22), (2.90, .14)], 0, 360, 36, HUB, "grey")
    for i in range(COILS):
        angle = i * 360 / COILS
        m.box((.46, .56, .30), on_ring(2.88, angle), "shell", .03, (0, angle + 180, 0), top=(.55, .7))
        m.box((.14, .26, .10), on_ring(2.71, angle), "glow", 0, (0, angle, 0))


def signs(m):
    stencils = Stencils(m)
    for side in (1, -1):
        stencils.hazard("top", (0, side * 2.95), (1.9, .26), stripes=7)
        for y in (1.3, 1.8, 2.3):
            stencils.line("top", [(-.7, side * (y + .28)), (0, side * y), (.7, side * (y + .28))], .13, "shell")
    for side in ("left", "right"):
        for y in (1, -1):
            stencils.number(side, (y * 1.42, 1.18), .40, "01")
            stencils.line(side, [(y * 1.25, .62), (y * 2.3, .62)], .03)
            stencils.bolts(side, [(y * 1.5, .42), (y * 2.2, .42), (y * .78, 3.3)], .045)
    for side in ("front", "back"):
        for middle in (-67.5, -22.5, 22.5, 67.5):
            stencils.line(side, [on_ring(r, middle)[::2] for r in (3.47, 3.79)], .03)
            stencils.bolts(side, [on_ring(3.63, middle + a)[::2] for a in (-14.5, -3, 3, 14.5)], .045)
    return stencils


def warp_gate():
    m = Building("warp_gate", fine=.04)
    m.part("Frame")
    dais(m)
    cradle(m)
    ring(m)
    rotor(m)
    return signs(m)


puppet = Puppet(warp_gate().skinned())
puppet.record("turn", 480, lambda t: puppet.turn("Rotor", "y", t * 360))
write_glb("warp_gate")
