"""Clusters of basalt columns that fit together without a gap, however they are turned by sixths. Their models are
made from this, and levels choose among them by it."""

import math

# From one column to the next, and the height of the models.
PITCH, TALL = 1.9, 6
# The middle column, then the six around it, from north to the right.
PLACES = [(0, 0)] + [(PITCH * math.sin(math.radians(turn)), PITCH * math.cos(math.radians(turn))) for turn in range(0, 360, 60)]
# The share of the height that each has; 0 is none. All fall to the north.
CLUSTERS = [(.68, .3, .46, .84, 1, .92, .38),
            (.5, .16, .3, .66, 1, .8, .22),
            (.9, .5, .72, .95, 1, .86, .62),
            (.74, .4, .24, .56, .9, 1, .82),
            (.96, .78, .87, 1, .91, .98, .7),
            (.55, 0, 0, .74, 1, .86, 0),
            (0, 0, 0, .6, 1, .76, 0),
            (0, 0, 0, 0, 1, .7, 0),
            (0, 0, 0, 0, 1, 0, 0)]
