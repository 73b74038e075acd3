"""The clips of all that flies. The game carries it through the air, and lets it fall."""

from mathutils import Matrix

from beast import Beast, Mood, pulse
from puppet import keyed


class Flier(Beast):
    """`carry(beast, mood)` poses all of it; `mood.t` counts the beats of its wings."""

    def __init__(self, armature, carry, size):
        super().__init__(armature)
        self.carry, self.size = carry, size

    def pose(self, mood):
        self.carry(self, mood)

    def live(self, frames, dies_in):
        """One beat takes so many frames."""
        self.clip("idle", frames, lambda t: self.pose(Mood(t)))
        self.clip("fly", frames, lambda t: self.pose(Mood(t, effort=1)))
        self.clip("hit", max(10, frames // 2), self.hit)
        self.clip("warn", max(frames, 20), lambda t: self.pose(Mood(t * max(1, 20 // frames), rear=pulse(t, .4))))
        self.clip("birth", max(frames, 16), self.birth)
        self.clip("death", dies_in, self.die)

    def hit(self, t):
        self.shift("body", (0, .2 * self.size * pulse(t), 0))
        self.turn("body", "y", 12 * pulse(t))
        self.pose(Mood(t, rear=.6 * pulse(t)))

    def birth(self, t):
        self.pose(Mood(t, limp=keyed(t, (0, .8), (.6, 0), (1, 0)), rear=pulse(t, .6)))
        self.carry_off(Matrix.Scale(keyed(t, (0, .25), (.7, 1), (1, 1)), 4))

    def die(self, t):
        # Half a beat is all that it still has in it.
        self.pose(Mood(keyed(t, (0, 0), (.25, .5), (1, .5)), rear=keyed(t, (0, 0), (.1, 1), (.4, 0), (1, 0)),
                       limp=keyed(t, (0, 0), (.08, 0), (.45, 1), (1, 1))))
