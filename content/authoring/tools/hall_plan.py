"""The measures of the training hall, in metres. It has twelve equal sectors, and its middle is the origin."""

TURN = 15  # half a sector, in degrees
RAIL, WALL, BACK = 9.5, 21.5, 30.6  # from the middle: the garden's edge, the arches, the back of the bays
SPRING, CROWN, WIDE = 5.4, 7.1, 4.5  # an arch: where its top begins, its height, half its width
RANGE = 32  # where the range begins, which is as wide and high as the ship's hangar
HALF, HIGH = 12, 12
LEDGE = 3  # how high one jumps
