"""A nodding drill. A crank rocks the beam, whose head lifts and drops the turning bit."""

import math

from mathutils import Vector

from framing import Building, arc, cut_corners, girder, storeys
from glb import write_glb
from hard_export import skinned
from puppet import Puppet

# Seen from the side: (y, z).
PIVOT, TAIL, AXLE, PIN = Vector((-.1, 2.1)), Vector((-.92, 2.1)), Vector((-.72, .80)), Vector((-.92, .80))
WELL = .95
HEAD = WELL - PIVOT.x   # the radius on which the head rolls along the rod


def frame(m):
    m.part("Frame")
    storeys(m, [(cut_corners(1.5, 2.0, .25, (0, -.3)), -.35), (cut_corners(1.3, 1.8, .22, (0, -.3)), .18)], "graphite")
    m.mirrored()
    for y in (.3, -.95):
        m.plate([(.5, -.1), (.5, .34), (.66, .34), (.98, .08), (1.0, -.1)], .28, (0, y, 0), axis="y", slope=.05, rim=.03)
        m.tube(.04, .14, (.84, y, .2), "steel", "z", 6)
    girder(m, (.52, .36, .12), (.23, -.08, 2.1), (.17, .36), "shell", .03, (.8, .7))
    girder(m, (.545, .30, .62), (.435, .13, 1.36), (.08, .19), "accent", .012)
    girder(m, (.24, -.50, .9), (.20, -.14, 2.0), (.09, .12), "graphite")
    m.mirrored(False)
    m.box((.72, .12, .16), (0, .13, 1.32), "graphite")
    m.lamp((.40, .05, .06), (0, .20, 1.32))
    m.joint(.16, .68, (0, *PIVOT))
    # the gear box, and a bin of what has come up
    m.plate([(-1.15, .15), (-1.15, .72), (-.95, 1.05), (-.50, 1.05), (-.34, .80), (-.34, .15)], .62, slope=.07, rim=.05)
    m.vent((.36, .06, .30), (0, -1.15, .48), (0, 0, 180), 4)
    m.box((.52, .56, .42), (0, .05, .38), "grey", top=(1.2, 1.12))
    for i, (x, y) in enumerate(((-.13, -.08), (.12, .0), (-.04, .18))):
        m.crystal(.10, .40, (x, y, .50), (-y * 120, x * 160, 0), 5, i)
    # the collar around the hole
    m.lathe([(.52, -.35), (.46, .14), (.40, .18)], (0, WELL, 0), "graphite", "z", 8)
    m.lathe([(.39, .16), (.33, .42), (.27, .45), (.24, .30)], (0, WELL, 0), "shell", "z", 8)
    m.tube(.25, .04, (0, WELL, .37), "crystal pale", "z", 8, .005)
    m.mirrored()
    m.hose([(.30, WELL - .1, .30), (.36, .62, .52), (.2, .34, .48)], .055, steps=3, sides=6)
    m.mirrored(False)
    m.hazard("back", (0, .22), (.44, .08), stripes=4)


def beam(m):
    m.part("Beam", (0, *PIVOT), "Frame")
    m.plate([(-1.08, 2.04), (-1.08, 2.28), (-.2, 2.42), (.62, 2.32), (.62, 2.02), (-.1, 1.98)], .30, slope=.04, rim=.03)
    m.plate([(-.98, 2.27), (-.98, 2.33), (-.2, 2.455), (.46, 2.375), (.46, 2.3)], .34, paint="accent", bevel=.012)
    m.tube(.07, 1.16, (0, *TAIL), "graphite", "x", 8)
    nose = [(PIVOT.x + (HEAD - .06) * math.cos(a), PIVOT.y + (HEAD - .06) * math.sin(a))
            for a in map(math.radians, (-30, -15, 0, 15, 30))]
    m.plate([*nose, (.55, 2.66), (.36, 2.40), (.40, 2.0), (.62, 1.64)], .50, slope=.07, rim=.05)
    arc(m, [(HEAD - .12, -.10), (HEAD - .03, -.10), (HEAD - .03, .10), (HEAD - .12, .10)], 60, 120, 4, (0, *PIVOT),
        "graphite", turn=(0, 0, 90))
    m.box((.54, .17, .34), (0, .62, 2.22), "accent", .012, (-8, 0, 0))
    m.box((.53, .05, .20), (0, .68, 1.89), "glow", 0, (14, 0, 0))
    for side in ("left", "right"):
        m.number(side, (-.56, 2.18), .13, "03")
        m.line(side, [(.12, 2.08), (.12, 2.30)])
        m.bolts(side, [(.24, 2.1), (.24, 2.26), (.6, 2.52)], .018)


def drive(m):
    m.part("Crank", (0, *AXLE), "Frame")
    m.tube(.07, .96, (0, *AXLE), "steel", "x", 8)
    m.mirrored()
    weight = [(AXLE.x + .46 * math.cos(a), AXLE.y + .46 * math.sin(a)) for a in map(math.radians, range(-60, 61, 24))]
    m.plate([*weight, (PIN.x - .08, PIN.y + .10), (PIN.x - .08, PIN.y - .10)], .11, (.41, 0, 0), "grey")
    m.tube(.075, .16, (.52, *PIN), "graphite", "x", 8)
    m.part("Rods", (0, *PIN), "Frame")
    girder(m, (.53, *PIN), (.53, *TAIL), (.06, .09), "steel", .01)
    m.mirrored(False)

    m.part("Bit", (0, WELL, 1), "Frame")
    m.strut((0, WELL, 1.3), (0, WELL, 2.3), .035)
    m.lathe([(.05, 1.42), (.17, 1.32), (.17, 1.12), (.11, 1.06)], (0, WELL, 0), "graphite", "z", 8)
    m.tube(.18, .045, (0, WELL, 1.22), "glow", "z", 8, .004)
    m.strut((0, WELL, -.3), (0, WELL, 1.1), .085, "graphite")
    for i in range(7):
        m.tube(.20, .035, (0, WELL, -.05 + i * .17), "steel", "z", 10, .012, (16, 0, i * 90))


def extractor():
    m = Building("extractor", fine=.018)
    frame(m)
    beam(m)
    drive(m)
    return m


def swung(point, about, angle):
    way = point - about
    return about + Vector((way.x * math.cos(angle) - way.y * math.sin(angle),
                           way.x * math.sin(angle) + way.y * math.cos(angle)))


def nod(drill, t):
    """The rods keep their length, and so tell how far the beam tilts. The puppet's y and x run against the kit's."""
    pin, tilt = swung(PIN, AXLE, t * math.tau), 0
    for _ in range(12):
        tilt += ((swung(TAIL, PIVOT, tilt) - pin).length - (TAIL - PIN).length) / (TAIL - PIVOT).length
    rod = swung(TAIL, PIVOT, tilt) - pin
    drill.turn("Crank", "x", -360 * t)
    drill.turn("Beam", "x", -math.degrees(tilt))
    drill.shift("Rods", (0, PIN.x - pin.x, pin.y - PIN.y))
    drill.turn("Rods", "x", math.degrees(math.atan2(rod.x, rod.y)))
    drill.shift("Bit", (0, 0, tilt * HEAD))
    drill.turn("Bit", "z", 1080 * t)


puppet = Puppet(skinned(extractor()))
puppet.record("nod", 60, lambda t: nod(puppet, t))
write_glb("extractor")
