"""The clips of heavy machines on two legs, with the bones Hips, Torso, and Thigh, Shin and Foot on each side."""

from collections import namedtuple

from mathutils import Matrix, Vector

from puppet import Puppet, keyed, stride, wave
from soldier import SIGNS, turned

# In metres, frames, and the share of the cycle in which a foot stands. It goes length / planted * 24 / frames a second.
Gait = namedtuple("Gait", "length lift planted frames lean")


class Strider(Puppet):
    """`knees` is 1 where they bend forward, and -1 where backward."""

    def __init__(self, armature, knees):
        super().__init__(armature)
        self.knee, self.height = Vector((0, -knees, 0)), self.head["Hips"].z
        for side in SIGNS:
            self.tail["Thigh" + side], self.tail["Shin" + side] = self.head["Shin" + side], self.head["Foot" + side]

    def step(self, side, ahead=0.0, up=0.0, pitch=0.0):
        ankle = self.head["Foot" + side]
        self.reach("Thigh" + side, "Shin" + side, ankle + Vector((0, -ahead, up)), self.knee)
        self.moved["Foot" + side] = (Matrix.Translation(self.motion("Shin" + side) @ ankle) @ turned(0, pitch)
                                     @ Matrix.Translation(-ankle))

    def stand(self, sink=0.0, back=0.0):
        """Both in shares of the height of the hips."""
        self.shift("Hips", (0, back * self.height, -sink * self.height))
        for side in SIGNS:
            self.step(side)

    def idle(self, t):
        self.stand(.008 - .008 * wave(2 * t + .25))
        self.turn("Torso", "z", keyed(t, (0, 0), (.15, 0), (.27, 11), (.45, 11), (.6, -9), (.78, -9), (.9, 0), (1, 0)))

    def go(self, t, gait, sway=1.0):
        """The body drops onto each foot just after it lands, and rolls over it."""
        drop = keyed(2 * t % 1, (0, .45), (.16, 1), (.68, 0), (1, .45))
        self.shift("Hips", (.04 * self.height * wave(t - .03) * sway, 0, -(.03 + .06 * drop) * self.height * sway))
        self.turn("Hips", "z", -6 * wave(t + .25) * sway)
        self.turn("Hips", "y", -3 * wave(t) * sway)
        for side, late in ((".L", 0), (".R", .5)):
            ahead, up = stride(t + late, gait.length, gait.lift, gait.planted)
            self.step(side, ahead, up, up / gait.lift * (12 - 44 * ahead / gait.length))
        self.turn("Torso", "z", 8 * wave(t + .2) * sway)
        self.turn("Torso", "y", 4.5 * wave(t - .06) * sway)
        self.turn("Torso", "x", (gait.lean + 3 * keyed((2 * t - .1) % 1, (0, 0), (.2, 1), (.7, 0), (1, 0))) * sway)

    def mark_time(self, t, lift):
        """Its steps while it turns on the spot."""
        self.go(t, Gait(.001, lift, .6, 0, 0), .5)

    def hit(self, t):
        blow = keyed(t, (0, 0), (.18, 1), (.6, -.2), (1, 0))
        self.stand(.03 * blow, .03 * blow)
        self.turn("Torso", "x", -7 * blow)
        self.turn("Torso", "y", 4 * blow)

    def collapse(self, t, sink, tilt):
        """It reels, the legs give, and it lands on its front at 0.7. Returns how far it has fallen."""
        fall = min(1, max(0, (t - .25) / .45)) ** 2 - keyed(t, (0, 0), (.7, 0), (.78, .07), (.88, 0), (1, 0))
        reel = keyed(t, (0, 0), (.12, 1), (.45, 0), (1, 0))
        self.shift("Hips", (0, (.06 * reel - .2 * fall) * self.height, -sink * fall * self.height))
        self.turn("Hips", "y", 7 * fall)
        self.step(".L", .12 * self.height * fall)
        self.step(".R")
        self.turn("Torso", "x", tilt * fall - 12 * reel)
        self.turn("Torso", "z", 14 * fall)
        return fall
