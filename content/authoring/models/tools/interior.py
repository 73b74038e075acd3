"""What the rooms of ships are lined with: steel that is only seen from inside."""

import math

from mathutils import Vector

from framing import cut_corners
from paints import BODY, PAINTS, Paint
from works import Works

# As dark as they are deep: the game shows light from inside three times as bright.
EMBER_LIGHT, FROST_LIGHT, SCREEN_LIGHT, BLOOM_LIGHT = (.8, .24, .035), (.012, .16, .34), (.015, .2, .36), (.5, .03, .24)

PAINTS["bulkhead"] = Paint((.235, .26, .29), .45, .2, .8, BODY)
PAINTS["bulkhead dark"] = Paint((.095, .11, .13), .5, .2, .7, BODY)
PAINTS["bulkhead pale"] = Paint((.43, .455, .47), .42, 0, .8, BODY)
PAINTS["signal"] = Paint((.74, .27, .015), .5, 0, .8, BODY)
PAINTS["scorched"] = Paint((.03, .028, .03), .75, .1, .5, BODY)


class Interior(Works):
    def __init__(self, name, fine, texture=1024, light=EMBER_LIGHT):
        super().__init__(name, fine, texture)
        self.light = light

    def panel(self, size, at, paint="bulkhead", depth=.14, cut=.14, turn=(0, 0, 0)):
        """An upright panel with cut corners that bulges forward."""
        self.plate(cut_corners(*size, cut), depth, at, paint, "y", slope=depth * .45, rim=depth * .3, turn=turn)

    def run(self, along, paint, width, thick, start=0):
        """A flat strip over the bends of a line of (y, z) places, square to x."""
        for (y, z), (to_y, to_z) in zip(along[start:], along[start + 1:]):
            long, tilt = math.hypot(to_y - y, to_z - z), math.degrees(math.atan2(to_y - y, to_z - z))
            self.box((width, thick, long + thick * .6), (0, (y + to_y) / 2, (z + to_z) / 2), paint, turn=(-tilt, 0, 0))

    def open_back(self, *ways):
        """Leaves out all that is turned to one of these sides, where nobody can stand."""
        solid, ways = self.solid, [Vector(way) for way in ways]

        def is_seen(face):
            corners = [Vector(solid.points[corner]) for corner in face]
            normal = sum(((a - corners[0]).cross(b - corners[0]) for a, b in zip(corners[1:], corners[2:])), Vector())
            return all(normal.normalized().dot(way) < .75 for way in ways)
        kept = [number for number, face in enumerate(solid.faces) if is_seen(face)]
        for name in ("faces", "paints", "parts"):
            setattr(solid, name, [getattr(solid, name)[number] for number in kept])
        corners = sorted({corner for face in solid.faces for corner in face})
        places = {corner: place for place, corner in enumerate(corners)}
        solid.points = [solid.points[corner] for corner in corners]
        solid.faces = [[places[corner] for corner in face] for face in solid.faces]
        return self
