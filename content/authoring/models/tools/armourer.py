"""What the weapons beyond the guns add to `gunsmith`: hafts for the whole fist, lit studs, rings of lamps."""

from gunsmith import Gun, around

# Holograms and crates show one model at rest. This limb repeats for them what is a model of its own in the hand,
# where the template hides it.
LIKENESS = "Likeness"
UPRIGHT = (90, 0, 0)


class Weapon(Gun):
    def haft(self, turn=(0, 0, 0)):
        """Along y and around the origin, as the pose "Handle" holds it."""
        self.hull("-64,29,-19,19 -50,26,-16,16 0,28,-17,17 50,26,-16,16 62,29,-19,19", "rubber", 8, 8, turn=turn)
        for y in range(-42, 43, 14):
            self.hull([(y - 4, 29.4, -11, 11), (y + 4, 29.4, -11, 11)], "deck", 2, 2, turn=turn, bevel=0)

    def stud(self, y, z, radius, width):
        """A hinge with a light on each end."""
        self.tube(radius, width, (0, y, z), "graphite", "x", 12, 2)
        self.tube(radius * .5, width + 3, (0, y, z), "glow", "x", 10, 1)

    def cage(self, count, radius, size, at, paint="graphite", start=0):
        """Bars along y, standing around a drum."""
        for angle, s, c in around(count, start):
            self.block(size, (at[0] + s * radius, at[1], at[2] + c * radius), paint, turn=(0, angle, 0))
