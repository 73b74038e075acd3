"""The hollows of the frozen caves, which the level digs into its ground and the model "ice_cave" roofs."""

from collections import namedtuple

DOME_RADIUS, DOME_HEIGHT = 40, 30
SKYLIGHT, SKYLIGHT_RADIUS = (0, 8), 7
DEN_RADIUS, DEN_HEIGHT = 10, 10

# Each leads from the dome to a den. Widths are those of the floor, one for each point.
Tunnel = namedtuple("Tunnel", "points widths height")
TUNNELS = {
    "Maw": Tunnel([(14, 30), (22, 47), (38, 60), (54, 58), (68, 68)], [16, 14, 12, 13, 14], 12),
    "Blue gallery": Tunnel([(-20, 27), (-31, 42), (-33, 58), (-48, 66), (-66, 66)], [10, 8, 7, 8, 9], 7),
    "Crawl": Tunnel([(-33, -7), (-50, -11), (-62, -24), (-58, -43), (-67, -60)], [9, 7, 6.5, 7, 9], 6.5),
    "Old shaft": Tunnel([(33, -6), (50, -8), (63, -21), (58, -41), (66, -60)], [10, 7, 8, 7, 9], 7),
    "Rift": Tunnel([(6, -37), (11, -49), (2, -60), (-3, -72)], [7, 6, 6, 8], 6)}
