"""Poses for what walks on two legs and carries a rifle in its right hand."""

import math

from mathutils import Euler, Matrix, Vector

from puppet import Puppet

FORWARD, BACK = (0, -1, 0), (0, 1, 0)
SIGNS = {".L": 1, ".R": -1}


def turned(yaw, pitch):
    """Yaw is to the left, pitch downwards."""
    return Matrix.Rotation(math.radians(yaw), 4, "Z") @ Matrix.Rotation(math.radians(pitch), 4, "X")


class Soldier(Puppet):
    def __init__(self, armature):
        super().__init__(armature)
        for side in SIGNS:
            for limb in (("UpperArm", "LowerArm", "Hand"), ("Thigh", "Shin", "Foot")):
                for bone, below in zip(limb, limb[1:]):
                    self.tail[bone + side] = self.head[below + side]

    def step(self, side, ahead, up, out=0.0, pitch=0.0, yaw=0.0):
        """Puts a foot so far from where it stands at rest."""
        ankle = self.head["Foot" + side]
        pole = turned(yaw, 0) @ Vector((0, -1, .4))
        self.reach("Thigh" + side, "Shin" + side, ankle + Vector((out * SIGNS[side], -ahead, up)), pole, FORWARD)
        self.moved["Foot" + side] = (Matrix.Translation(self.motion("Shin" + side) @ ankle) @ turned(yaw, pitch)
                                     @ Matrix.Translation(-ankle))

    def hold(self, grip, yaw, pitch):
        """Both hands on the rifle, whose grip and direction are given as if the torso were at rest."""
        torso = self.motion("Torso")
        rifle = torso @ Matrix.Translation(grip) @ turned(yaw, pitch)
        hand = rifle @ turned(0, -90) @ Matrix.Translation(-self.head["Rifle"])
        for side, wrist in ((".R", hand @ self.head["Hand.R"]), (".L", rifle @ Vector((.05, -.19, -.05)))):
            self.reach("UpperArm" + side, "LowerArm" + side, wrist, torso.to_3x3() @ Vector((SIGNS[side] * .7, .3, -1)),
                       BACK)
        self.moved["Hand.R"] = hand

    def let_go(self, share, spread):
        """Blends the arms from their pose to lying straight, so many degrees away from the body."""
        for side, degrees in spread.items():
            bones = ["UpperArm" + side, "LowerArm" + side, "Hand" + side]
            held = [(self.motion(self.parent[bone]).inverted() @ self.motion(bone)).to_quaternion() for bone in bones]
            goals = [Euler((.14, math.radians(degrees), 0)), Euler((-.2, 0, 0)), Euler((-.1, 0, -SIGNS[side] * 1.4))]
            for bone, start, goal in zip(bones, held, goals):
                joint = Matrix.Translation(self.head[bone])
                turn = start.slerp(goal.to_quaternion(), share).to_matrix().to_4x4()
                self.moved[bone] = self.motion(self.parent[bone]) @ joint @ turn @ joint.inverted()
