"""What lies on the dropship's ramp for whoever stands in its hold: the ship's own paint is too coarse from there. The
origin is the hinge, and the shut ramp stands above it."""

import math

from kit import Model
from stencils import Stencils

INSIDE = [(1.2, .02), (1.58, .4), (1.6, 1.3), (1.54, 1.95), (1.05, 2.42)]

m = Model("dropship_ramp", fine=.008, texture=512)
m.box((1.84, .012, 2.38), (0, .058, 1.23), "grey", .004)
for tread in range(8):
    at = .16 + tread * .225
    m.box((1.7, .016, .15), (0, .066, at), "graphite", .005)
    for up in (-.04, .04):
        m.box((1.62, .026, .026), (0, .076, at + up), "steel", .008)
m.mirrored()
# A seal over the joint between the ramp and its frame, through which one would see outside.
for (x, up), (far, high) in zip(INSIDE, INSIDE[1:]):
    along, rise = far - x, high - up
    m.box((.09, .03, math.hypot(along, rise) + .05), ((x + far) / 2, .07, (up + high) / 2), "rubber", .008, (0, math.degrees(math.atan2(along, rise)), 0))
m.box((.05, .03, 1.78), (.885, .07, .95), "graphite", .008)
for bolt in range(5):
    m.tube(.014, .014, (.885, .088, .16 + bolt * .39), "steel", "y", 6, .003)
m.mirrored(False)
stencils = Stencils(m)
stencils.hazard("front", (0, 2.29), (1.7, .13), ("graphite", "caution"), 12)
stencils.number("front", (0, 1.97), .17, "12")
stencils.export()
