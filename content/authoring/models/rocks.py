"""Sandstone in broken pillars, with textures of its own."""

from hard_export import export
from kit import Model


def rocks():
    """A stack of pillars, twice as high as a man."""
    m = Model("rocks", fine=.04)
    m.mesa((3.9, 3.1, 5.0), (0, 0, -.3), 5, 7)
    m.rock((1.0, .8, .7), (2.1, -.9, .1), 7, "rock pale")
    m.rock((.6, .5, .4), (-1.7, -1.4, .05), 9, "rock dark")
    return m


def cliff():
    """For the far edge of a map: broken masses that read as one wall."""
    m = Model("cliff", fine=.30)
    m.mesa((34, 19, 18), (0, 0, -2), 21, 11)
    m.mesa((20, 15, 12), (20, 3, -2), 23, 8)
    m.mesa((17, 14, 8), (-19, 3, -2), 26, 7)
    return m


export(rocks(), has_levels=True)
export(cliff(), has_levels=True)
