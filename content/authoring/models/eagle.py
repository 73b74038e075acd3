"""The bomber: a dart with two jets. Its origin is in its middle."""

from hard_export import export
from machinery import Machine, hull, moved

JET = (.78, -3.0, .1)


def wings(m):
    def drooping(point):
        point.z = point.z * (1.25 - point.x * .22) - max(0, point.x - 1) * .1
        return point
    m.plate([(.4, 3.6), (1.5, .3), (4.1, -3.0), (4.1, -4.0), (1.5, -2.9), (.4, -3.2)], .26, axis="z", slope=.1,
            rim=.16, shape=drooping)
    m.plate([(1.7, -.45), (3.85, -3.15), (3.85, -3.6), (1.7, -1.7)], .29, paint="accent", axis="z", bevel=.01,
            shape=drooping)
    m.plate([(-2.6, -.08), (-4.3, .75), (-4.7, .75), (-4.2, -.3)], .09, (4.08, 0, -.3), "grey", turn=(0, 12, 0))
    m.box((.06, .5, .06), (4.14, -3.2, -.33), "glow", 0)
    m.plate([(-1.7, .3), (-3.6, 1.75), (-4.25, 1.8), (-3.6, .3)], .13, (.7, 0, 0), slope=.04, rim=.06, turn=(0, 22, 0))
    m.plate([(-2.95, 1.3), (-3.6, 1.79), (-4.29, 1.84), (-4.06, 1.3)], .15, (.7, 0, 0), "accent", bevel=.01,
            turn=(0, 22, 0))
    m.lathe([(.3, 3.2), (.4, 3.3), (.52, 2.2), (.54, 0), (.48, -.6)], JET, "shell", sides=12)
    m.tube(.31, .06, moved(JET, y=3.28), "hole", sides=12)
    m.lathe([(.47, -.55), (.46, -.9), (.36, -1.25), (.32, -1.25), (.33, -.9)], JET, "graphite", sides=12)
    m.lathe([(.33, -1.0), (.04, -1.2)], JET, "glow", sides=10)
    for x, y in ((1.7, -1.2), (2.4, -2.0)):
        m.lathe([(.02, 1.0), (.16, .65), (.18, -.3), (.08, -.8), (.18, -1.0)], (x, y, -.48), "grey", sides=8)
        m.tube(.19, .12, (x, y + .35, -.48), "caution", sides=8)
        m.box((.06, .7, .26), (x, y, -.26), "graphite", 0)


def eagle():
    m = Machine("eagle", fine=.03, texture=1024)
    hull(m, [(6.0, [(.02, -.14), (.06, -.1), (.02, -.06)]), (4.2, [(.2, -.34), (.5, -.04), (.2, .22)]),
             (1.5, [(.42, -.46), (.85, 0), (.34, .55)]), (-2.4, [(.42, -.42), (.8, 0), (.3, .55)]),
             (-4.4, [(.08, -.05), (.2, .05), (.08, .15)])])
    hull(m, [(4.0, [(.14, .1), (.15, .22), (.06, .27)]), (2.8, [(.34, .2), (.32, .52), (.13, .72)]),
             (1.3, [(.3, .3), (.28, .55), (.12, .68)])], "glass")
    m.box((.4, 3.4, .12), (0, -.4, .58), "accent")
    m.box((.66, 2.6, .08), (0, -.4, -.46), "graphite")
    m.mirrored()
    wings(m)
    m.mirrored(False)
    for side, x in ((".L", -1), (".R", 1)):
        m.spot("Exhaust" + side, (x * JET[0], JET[1] - 1.3, JET[2]))
        m.number("top", (x * 2.0, -2.45), .34, "3")
        m.line("bottom", [(x * 1.5, -2.4), (x * 3.9, -3.6)])
        m.mark("bottom", [(x * 2.9, -2.1), (x * 3.7, -3.0), (x * 3.7, -3.4), (x * 2.9, -3.0)], "graphite")
    return m


export(eagle(), has_levels=True)
