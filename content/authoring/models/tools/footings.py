"""What the foot of a tall building shows to whoever stands before it."""

from framing import around


def buttressed(m, profile, turn=0, paint="grey"):
    """On a foot of eight sides, through (radius, height) from below: a rib at each corner, lamps between them, and a porch with a door that
    faces as far to the left as it is turned."""
    (low, _), (high, top) = profile[0], profile[-1]
    outline = [(radius + .18, height) for radius, height in profile] + [(radius - .2, height) for radius, height in profile[::-1]]
    cap = [(high - .2, top - .45), (high + .28, top - .45), (high + .24, top + .04), (high - .2, top + .04)]
    for corner in range(8):
        m.plate(outline, .42, paint=paint, bevel=.04, turn=(0, 0, corner * 45 + 22.5))
        m.plate(cap, .56, paint="graphite", bevel=.03, turn=(0, 0, corner * 45 + 22.5))
        if corner * 45 != turn % 360:
            m.box((1, .3, .26), around(high * .924 + .12, corner * 45, top - .42), "graphite", .03, (0, 0, corner * 45))
            m.box((.74, .32, .06), around(high * .924 + .12, corner * 45, top - .42), "glow", 0, (0, 0, corner * 45))
    porch(m, low * .96, turn)


def porch(m, out, turn):
    def fit(size, aside, far, up, paint, bevel=.012):
        x, y, _ = around(out + far, turn, 0)
        sideways = around(aside, turn - 90, 0)
        m.box(size, (x + sideways[0], y + sideways[1], up), paint, bevel, (0, 0, turn))
    fit((1.7, 1.6, 3.5), 0, -.75, .7, "polar white", .06)
    fit((1.9, 1.8, .14), 0, -.72, 2.5, "graphite", .03)
    fit((1.16, .08, 2.2), 0, .05, 1.1, "graphite")
    fit((.98, .08, 2.04), 0, .08, 1.07, "yellow", .02)
    for height in (.55, 1.02):
        fit((.74, .03, .36), 0, .12, height, "yellow")
    fit((.36, .03, .42), 0, .12, 1.62, "graphite")
    fit((.28, .03, .34), 0, .13, 1.62, "glow", 0)
    fit((.05, .08, .2), .4, .14, 1.12, "steel")
    for height in (.4, 1.1, 1.8):
        fit((.06, .08, .16), -.5, .12, height, "steel")
    fit((.7, .1, .1), 0, .1, 2.32, "glow", 0)
    fit((1.5, .7, .2), 0, .35, .02, "graphite", .03)
