"""What one sees in the two jets of a crashed bomber: the last wheel of each turbine. The embers behind it are the bomber's own."""

import math

from mathutils import Vector

from frost import Sculpture, ramp

# As in `eagle.py`: just inside the nozzles, which open to the back.
WHEELS, AT, WIDE, BLADES = ((-.78, .1), (.78, .1)), -4.19, .335, 13
SOOT, STEEL, HEATED = (.025, .025, .03), (.2, .2, .22), (.3, .17, .1)

s = Sculpture("burnt_jets")
for x, z in WHEELS:
    def at(turn, radius, deep=0):
        return Vector((x + math.cos(turn) * radius, AT + deep, z + math.sin(turn) * radius))

    for blade in range(BLADES):
        turn, lost = blade * math.tau / BLADES, blade == 4
        reach = WIDE * (.62 if lost else 1)
        corners = [at(turn, .09), at(turn + .1, reach), at(turn + .42, reach, .05), at(turn + .5, .09, .05)]
        s.add("Blades", corners, [(0, 1, 2, 3), (3, 2, 1, 0)], [HEATED, STEEL, SOOT, SOOT])
    turns = [side * math.tau / 10 for side in range(10)]
    rings = [[at(turn, radius, deep) for turn in turns] for radius, deep in ((.1, .06), (.1, -.01), (.06, -.045), (.02, -.055))]
    s.skin("Blades", rings, [ramp([SOOT, STEEL], share) for share in (0, .3, .7, 1)])
s.write()
