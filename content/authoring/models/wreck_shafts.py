"""Light that falls through a torn wall 12 m wide and shows in the dust: sheets that fade along their way."""

from frost import Sculpture

ROWS = [(0, 0), (.12, .14), (.45, .11), (1, 0)]

s = Sculpture("wreck_shafts")
# Each falls through a place of its own and has two sheets that cross, or all would be one white bar from the side.
for x, wide, bright, high in ((-3.2, 1.0, .5, .9), (-1.9, .5, .8, -.6), (-.5, 1.5, .6, .3), (1.2, .7, 1, -1.2), (2.4, 1.2, .6, 1.5), (3.6, .5, .7, -.2)):
    for lean in (-.35, .35):
        points = [(x + side * wide * (.7 + .5 * share) + lean * side, .4 + share * 9, 5.4 - share * 5.6 + high * (1 - share) + lean * side * 4)
                  for share, _ in ROWS for side in (-.5, 0, .5)]
        faces = [(first, first + 1, first + 4, first + 3) for first in (0, 1, 3, 4, 6, 7)]
        s.add("Light", points, faces, [[bright * strong * (side == 0)] * 3 for _, strong in ROWS for side in (-1, 0, 1)])
s.write()
