"""What is torn off machines that are shot to pieces. Each has its origin in its middle."""

from hard_export import export
from kit import Model


def torn(name):
    return Model("torn_" + name, fine=.007, texture=256)


def forearm():
    m = torn("forearm")
    m.joint(.041, .086, (0, 0, .13))
    m.plate([(-.058, .08), (-.07, .005), (-.048, -.115), (.04, -.115), (.056, .005), (.046, .105), (-.02, .12)], .118,
            slope=.026, rim=.016)
    m.tube(.03, .06, (0, 0, -.13), "rubber", "z", 8)
    m.box((.066, .06, .075), (0, .004, -.18), "graphite", .012)
    m.box((.058, .034, .045), (0, .03, -.21), "graphite", .008, (20, 0, 0))
    m.hose([(.01, 0, .14), (.03, .02, .2), (-.01, .05, .23)], .011, steps=3, sides=5)
    return m


def shoulder():
    m = torn("shoulder")
    m.plate([(-.085, -.07), (-.095, .03), (-.055, .095), (.055, .095), (.095, .03), (.05, -.03), (.03, -.09)], .138,
            paint="accent", slope=.04, rim=.026)
    m.joint(.05, .07, (-.06, 0, 0))
    return m


def shell():
    """A piece of the chest, broken along one side."""
    m = torn("shell")
    m.plate([(-.13, -.10), (-.15, .06), (-.09, .13), (.02, .12), (.05, .05), (.13, .03), (.09, -.05), (.02, -.13)], .05,
            slope=.02, rim=.018, turn=(0, 0, 90))
    m.plate([(-.11, -.07), (-.12, .05), (-.07, .10), (.05, .03), (.07, -.05)], .03, (0, .03, 0), "graphite", slope=.01,
            rim=.01, turn=(0, 0, 90))
    m.strut((-.06, .04, -.05), (.07, .07, .08), .008, "steel", 5)
    return m


def shin():
    m = torn("shin")
    m.joint(.05, .1, (0, 0, .17))
    m.plate([(-.062, .1), (-.082, 0), (-.05, -.17), (.04, -.17), (.074, 0), (.07, .115), (0, .135)], .12, slope=.038,
            rim=.02)
    m.piston((0, -.08, .16), (0, -.06, -.2), .013)
    return m


def pack():
    m = torn("pack")
    m.plate([(-.05, -.14), (-.06, .1), (-.02, .15), (.05, .13), (.05, -.12)], .2, paint="accent", slope=.03, rim=.02)
    m.vent((.13, .02, .1), (0, -.065, 0), (-4, 0, 180), 3)
    m.tube(.03, .2, (.09, .05, 0), "graphite", "z", 7)
    m.hose([(-.05, .05, .1), (-.09, .09, .18), (-.02, .12, .22)], .012, steps=3, sides=5)
    return m


for piece in (forearm, shoulder, shell, shin, pack):
    export(piece())
