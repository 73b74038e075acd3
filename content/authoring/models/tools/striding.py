"""The clips of heavy machines on two legs, with the bones Hips, Torso, and Thigh, Shin and Foot on each side."""

import math
from collections import namedtuple

from mathutils import Matrix, Vector

from puppet import Puppet, keyed, stride, wave
from soldier import SIGNS, turned

# In metres, frames, and the share of the cycle in which a foot stands. It goes length / planted * 24 / frames a second.
Gait = namedtuple("Gait", "length lift planted frames lean")
LANDS = .62     # the share of its death after which one lies
LEG = ("Thigh", "Shin", "Foot")


class Strider(Puppet):
    """`knees` is 1 where they bend forward, and -1 where backward."""

    def __init__(self, armature, knees):
        super().__init__(armature)
        self.knee, self.height = Vector((0, -knees, 0)), self.head["Hips"].z
        for side in SIGNS:
            self.tail["Thigh" + side], self.tail["Shin" + side] = self.head["Shin" + side], self.head["Foot" + side]
        skin = armature.children[0]
        bones = [group.name for group in skin.vertex_groups]
        self.hull = [(bones[max(vertex.groups, key=lambda part: part.weight).group], vertex.co.copy())
                     for vertex in list(skin.data.vertices)[::4] if vertex.groups]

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

    def brace(self, t, apart):
        """How it stands while it shoots: with a foot ahead and one behind, and its weight low between them."""
        self.shift("Hips", (0, 0, -(.09 + .004 * wave(2 * t)) * self.height))
        self.step(".L", apart * self.height)
        self.step(".R", -apart * self.height)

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

    def give_way(self, t, ahead=0.0, pitch=0.0, roll=0.0):
        """It reels, and its knees give. Returns how far it has come down, from 0 to 1: its hips go so far ahead and turn
        by so much meanwhile. `lie_down` when the rest of its trunk is posed."""
        reel = keyed(t, (0, 0), (.1, 1), (.3, 0), (1, 0))
        bounce = keyed(t, (0, 0), (LANDS, 0), (LANDS + .06, .06), (LANDS + .14, 0), (1, 0))
        fallen = min(1, max(0, (t - .08) / (LANDS - .08))) ** 2 - bounce
        self.shift("Hips", (0, .06 * reel * self.height - ahead * fallen, 0))
        self.turn("Hips", "x", pitch * fallen)
        self.turn("Hips", "y", roll * fallen)
        self.turn("Torso", "x", -12 * reel)
        return fallen

    def lie_down(self, fallen, **legs):
        """Lets the trunk down until it lies on the ground, and the legs with it. Each is told where its ankle slides to
        from where it stood, how its foot is turned then, (yaw, pitch), and where its knee points."""
        # An antenna may sink in.
        heights = sorted((self.motion(bone) @ point).z for bone, point in self.hull if not bone.startswith(LEG))
        drop = Matrix.Translation((0, 0, -heights[len(heights) // 50] * fallen))
        self.moved = {bone: drop @ motion for bone, motion in self.moved.items()}
        for side, (slides, turns, knee) in legs.items():
            foot, ankle = "Foot." + side, self.head["Foot." + side]
            self.reach("Thigh." + side, "Shin." + side, ankle + fallen * Vector(slides),
                       self.knee.lerp(Vector(knee), fallen), self.knee)
            self.moved[foot] = (Matrix.Translation(self.motion("Shin." + side) @ ankle)
                                @ turned(*(degrees * fallen for degrees in turns)) @ Matrix.Translation(-ankle))
