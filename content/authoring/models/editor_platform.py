"""The platforms from which maps are made, as they hover over the land: rim, railing, lamps, and what carries them. Their floors are at
height 0, and belong to their templates, as what one walks on."""

import math

from framing import Building, cut_corners, storeys
from hard_export import export

BAY = 2.2


def sides(half_wide, half_long):
    """Each side's degrees, how far out it is, and half its length."""
    return (0, half_long, half_wide), (90, half_wide, half_long), (180, half_long, half_wide), (270, half_wide, half_long)


def platform(name, half_wide, half_long, foot):
    """`foot` is how long that of the table is."""
    m = Building(name, .02)
    for turn, out, half in sides(half_wide, half_long):
        angle = math.radians(turn)

        def at(along, far, up, angle=angle):
            return along * math.cos(angle) - far * math.sin(angle), along * math.sin(angle) + far * math.cos(angle), up
        spin = (0, 0, turn)
        # A rim with light below its lip, and a strip along it that is darker than the floor.
        m.plate([(out - .14, -.3), (out - .14, .1), (out - .08, .15), (out + .16, .15), (out + .42, -.12), (out + .3, -.55), (out - .1, -.55)],
                half * 2 + .2, paint="shell", turn=spin, bevel=.02)
        m.box((half * 2 - .3, .012, .03), at(0, out - .146, .05), "glow", 0, spin)
        m.box((half * 2 - .3, .42, .012), at(0, out - .36, .004), "graphite", 0, spin)
        m.box((half * 2 - .5, .035, .012), at(0, out - .62, .004), "shell dim", 0, spin)
        count = round(half * 2 / BAY)
        for number in range(count + 1):
            along = (number / count * 2 - 1) * (half - .12)
            m.box((.09, .16, .14), at(along, out + .03, .21), "graphite", .01, spin)
            m.box((.05, .035, .86), at(along, out + .03, .6), "graphite", .008, spin)
            if number < count:
                middle = along + (half - .12) / count
                m.box((.5, .1, .016), at(middle, out - .36, .006), "steel", 0, spin)
                m.box((.42, .03, .02), at(middle, out - .36, .007), "glow", 0, spin)
        for height, radius, paint in ((1.04, .03, "shell"), (.74, .012, "steel"), (.46, .012, "steel")):
            m.strut(at(.1 - half, out + .03, height), at(half - .1, out + .03, height), radius, paint, 8 if radius > .02 else 5)
    for x, y in ((-1, -1), (1, -1), (1, 1), (-1, 1)):
        corner(m, x * (half_wide + .12), y * (half_long + .12), x, y)
    storeys(m, [(cut_corners(half_wide * 1.3, half_long * 1.3, 1), -1.5), (cut_corners(half_wide * 1.9, half_long * 1.9, 1), -.5)], "graphite")
    table_foot(m, foot)
    return m


def table_foot(m, long):
    """Around the block that collides."""
    m.box((1.16, long + .26, .08), (0, 0, .04), "graphite")
    m.box((.94, long + .04, .7), (0, 0, .36), "graphite", .01)
    m.box((1.3, long + .5, .05), (0, 0, .7), "shell dim", .01)
    count = round(long / .8)
    for number in range(count):
        y = ((number + .5) / count - .5) * long
        for side in (-1, 1):
            m.plate([(-.34, .12), (-.34, .52), (-.26, .6), (.26, .6), (.34, .52), (.34, .12)], .05, (side * .48, y, 0), "shell", bevel=.012)
            m.vent((.4, .05, .16), (side * .505, y, .26), (0, 0, -90 * side), 4)
            m.box((.012, .4, .02), (side * .506, y, .48), "glow", 0)
    for side in (-1, 1):
        m.box((.7, .05, .44), (0, side * (long / 2 + .03), .36), "shell", .012)
        m.box((.4, .012, .02), (0, side * (long / 2 + .056), .48), "glow", 0)


def corner(m, x, y, right, forward):
    """A drive that keeps it up, and a mast with a lamp that looks inwards."""
    m.lathe([(.5, -1.1), (.62, -.9), (.62, .02), (.5, .2), (.2, .22)], (x, y, 0), "shell", "z", 12)
    m.lathe([(.635, -.5), (.635, -.3)], (x, y, 0), "accent", "z", 12)
    m.lathe([(.3, -1.3), (.46, -1.08)], (x, y, 0), "glow", "z", 12)
    m.lathe([(.16, .2), (.1, .34), (.055, .4), (.045, 2.7)], (x, y, 0), "graphite", "z", 8)
    m.lathe([(.058, 1), (.058, 1.5)], (x, y, 0), "accent", "z", 8)
    turn = math.degrees(math.atan2(x, -y))
    m.box((.16, .62, .07), (x - right * .17, y - forward * .17, 2.72), "shell", .015, (0, 0, turn))
    m.box((.1, .44, .02), (x - right * .21, y - forward * .21, 2.682), "glow", 0, (0, 0, turn))


export(platform("editor_platform", 5.5, 6.5, 1.6))
export(platform("editor_platform_large", 7.5, 12, 4))
