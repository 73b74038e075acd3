"""Lamplight in cold air: a halo around each lamp and a cone below it. It is there also where few lamps shine."""

from framing import around
from warm import Haze, cone, halo

s = Haze("drill_light")
for turn in range(45, 360, 90):
    lamp = around(3.2, turn, 12.1)
    halo(s, lamp, 3, 1)
    cone(s, lamp, around(9.5, turn, .4), 2.6, .6)
s.write()

s = Haze("lamp_light")
halo(s, (0, 0, 3.35), 2, 1, 10)
cone(s, (0, 0, 3.3), (0, 0, .1), 1.7, .6)
s.write()
