"""A lit arrow on the derelict ship's floors, which shows the way out. It is 1 m wide and points ahead."""

from frost import Sculpture

s = Sculpture("wreck_guide")
for back, wide, bright in ((0, .5, 1), (-.42, .36, .5), (-.76, .24, .25)):
    thick = wide * .42
    s.add("Light", [(0, back + wide * .7, 0), (wide, back, 0), (wide, back - thick, 0), (0, back + wide * .7 - thick, 0), (-wide, back - thick, 0), (-wide, back, 0)],
          [(0, 3, 2, 1), (0, 5, 4, 3)], [[bright] * 3] * 6)
s.write()
