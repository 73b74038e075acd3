"""The clips of heavy machines on two legs, with the bones Hips, Torso, and Thigh, Shin and Foot on each side."""

import math
from collections import namedtuple

from mathutils import Matrix, Vector

from puppet import Puppet, keyed, stride, wave
from soldier import SIGNS, turned

# In metres, frames, and the share of the cycle in which a foot stands. It goes length / planted * 24 / frames a second.
Gait = namedtuple("Gait", "length lift planted frames lean")
LANDS = .62     # the share of its death after which one lies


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

    def give_way(self, t):
        """It reels, and a knee gives. Returns how far it has fallen over: `topple` it by that when the rest is posed."""
        bounce = keyed(t, (0, 0), (LANDS, 0), (LANDS + .07, .05), (LANDS + .16, 0), (1, 0))
        fallen = min(1, max(0, (t - .04) / (LANDS - .04))) ** 2.2 - bounce
        reel, sag = keyed(t, (0, 0), (.1, 1), (.35, 0), (1, 0)), keyed(t, (0, 0), (.4, 1), (1, 1))
        self.shift("Hips", (0, .05 * reel * self.height, -.2 * sag * self.height))
        self.turn("Hips", "y", -7 * sag)
        self.step(".L", .1 * self.height * fallen, .12 * self.height * fallen, 25 * fallen)
        self.step(".R")
        self.turn("Torso", "x", 9 * fallen - 12 * reel)
        self.turn("Torso", "z", -12 * sag)
        return fallen

    def topple(self, t, fallen, degrees):
        """All of it goes over its right heel, backward and to that side, and lies on the ground with what is lowest.
        The legs come down last."""
        heel = Matrix.Translation((self.head["Foot.R"].x, self.head["Foot.R"].y, 0))
        over = heel @ Matrix.Rotation(math.radians(degrees * fallen), 4, Vector((-1, -.6, 0))) @ heel.inverted()
        self.moved |= {bone: over @ self.motion(bone) for bone in self.rest}
        # An antenna may sink in.
        heights = sorted((self.moved[bone] @ point).z for bone, point in self.hull)
        lift = Matrix.Translation((0, 0, -heights[len(heights) // 50] * min(1, 4 * fallen)))
        self.moved = {bone: lift @ motion for bone, motion in self.moved.items()}
        limp = keyed(t, (0, 0), (.75 * LANDS, 0), (LANDS + .12, 1), (1, 1))
        for side, stretched, yaw in ((".L", .74, 14), (".R", .93, -34)):
            self.drop_leg(side, limp, stretched, yaw)

    def drop_leg(self, side, share, stretched, yaw):
        """Lets the foot of one who lies on its back sink to the ground, with the leg so far stretched."""
        hip, foot = self.motion("Hips") @ self.head["Thigh" + side], "Foot" + side
        ankle, was = self.motion("Shin" + side) @ self.head[foot], self.motion(foot).to_quaternion()
        length = sum((self.tail[bone + side] - self.head[bone + side]).length for bone in ("Thigh", "Shin"))
        down = hip.z - self.head[foot].z
        away = turned(yaw, 0) @ Vector((0, -math.sqrt(max(0, (stretched * length) ** 2 - down ** 2)), 0))
        goal = Vector((hip.x, hip.y, self.head[foot].z)) + away
        knee = (self.motion("Hips").to_3x3() @ self.knee).normalized()
        self.reach("Thigh" + side, "Shin" + side, ankle.lerp(goal, share), knee.lerp(Vector((0, 0, 1)), share), self.knee)
        flat = was.slerp(turned(yaw, 0).to_quaternion(), share).to_matrix().to_4x4()
        self.moved[foot] = (Matrix.Translation(self.motion("Shin" + side) @ self.head[foot]) @ flat
                            @ Matrix.Translation(-self.head[foot]))
