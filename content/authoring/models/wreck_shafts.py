"""Light that falls through a torn wall 12 m wide and shows in the dust: sheets that fade along their way."""

from frost import Sculpture

ROWS = [(0, .0), (.12, .5), (.45, .42), (1, 0)]

s = Sculpture("wreck_shafts")
for x, wide, bright in ((-3.2, 1.0, .5), (-1.9, .5, .8), (-.5, 1.5, .6), (1.2, .7, 1), (2.4, 1.2, .6), (3.6, .5, .7)):
    for lean in (-.35, .35):
        points = [(x + side * wide * (.7 + .5 * share) + lean * side, .4 + share * 9, 5.4 - share * 5.6 + lean * side * .8)
                  for share, _ in ROWS for side in (-.5, 0, .5)]
        faces = [(first, first + 1, first + 4, first + 3) for first in (0, 1, 3, 4, 6, 7)]
        s.add("Light", points, faces, [[bright * strong * (side == 0)] * 3 for _, strong in ROWS for side in (-1, 0, 1)])
s.write()
