"""What upgrades add to turrets and launchers, and the missile of the latter."""

from framing import DEEP_TEAL_LIGHT, cut_corners
from hard_export import export
from kit import Model


def fitting(name, light=DEEP_TEAL_LIGHT):
    return Model(name, fine=.008, texture=256, light=light)


def drum():
    m = fitting("upgrade_drum")
    m.tube(.22, .20, paint="graphite", axis="x")
    m.tube(.228, .03, paint="glow", axis="x", bevel=.002)
    m.mirrored()
    m.lathe([(.235, .04), (.235, .09), (.19, .125), (.12, .125), (.11, .10)], paint="shell", axis="x")
    m.tube(.06, .05, (.11, 0, 0), "steel", "x", 8)
    return m


def band():
    """Cooling fins around a glowing core."""
    m = fitting("upgrade_band", (.7, .14, .01))
    m.plate(cut_corners(.40, .16, .04), .08, paint="glow", axis="y", bevel=0)
    for y in (-.04, .04):
        m.plate(cut_corners(.45, .21, .06), .03, (0, y, 0), "graphite", "y")
    m.box((.08, .12, .23), paint="shell")
    return m


def mast():
    m = fitting("upgrade_mast", (.04, .2, .8))
    m.lathe([(.07, -.05), (.06, .2), (.035, .26), (.03, .45)], axis="z", sides=8)
    m.strut((0, 0, .4), (0, 0, .9), .016)
    m.box((.20, .04, .24), (0, .03, .62), "shell", turn=(12, 0, 0), top=(.75, 1))
    m.lathe([(.03, .84), (.055, .88), (.055, .90)], axis="z", sides=8)
    m.lathe([(.048, .90), (.04, .98), (.015, 1.0)], paint="glow", axis="z", sides=8)
    return m


def missile():
    m = fitting("missile")
    m.lathe([(.06, -.33), (.085, -.26), (.085, .2), (.075, .29), (.046, .36)], paint="shell", sides=10)
    m.lathe([(.046, .36), (.008, .42)], paint="glow", sides=10)
    m.tube(.088, .09, (0, .12, 0), "accent", sides=10, bevel=.002)
    m.tube(.05, .06, (0, -.34, 0), sides=8)
    for angle in (45, 135, 225, 315):
        m.plate([(-.30, .06), (-.35, .19), (-.26, .19), (-.08, .06)], .014, paint="graphite", bevel=0, turn=(0, angle, 0))
    return m


for model in (drum, band, mast, missile):
    export(model())
