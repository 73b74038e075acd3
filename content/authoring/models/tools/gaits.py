"""The clips of avatars. All are on the spot, and the left foot lands as they begin."""

import math
from collections import namedtuple

from mathutils import Matrix, Vector

from anatomy import KNUCKLES, THUMB_WAY
from hard_export import TURNED
from puppet import stride, wave
from soldier import BACK, SIGNS, Soldier

# Metres a second, frames for two steps, the share of them that a foot stands, metres, and degrees.
Gait = namedtuple("Gait", "speed frames planted lift sink lean")
WALK, RUN = Gait(1.6, 20, .56, .09, .05, 4), Gait(4.5, 16, .29, .3, .085, 13)
# Leftwards and forwards.
WAYS = {"forward": (0, 1), "back": (0, -1), "left": (1, 0), "right": (-1, 0)}

# The degrees that the three joints of the index and of the other fingers bend, how far they fan out, and where
# the thumb's three bones point in the hand's frame.
Hand = namedtuple("Hand", "index others fan thumb")
AT_EASE = Hand((14, 22, 12), (26, 34, 18), 2, ((-.42, .52, -.74), (-.3, .3, -.9), (-.25, .05, -.96)))
CLENCHED = Hand((66, 84, 50), (72, 88, 50), 0, ((-.6, .42, -.68), (-.45, -.05, -.89), (-.1, -.7, -.7)))


class Avatar(Soldier):
    def __init__(self, armature, build):
        super().__init__(armature)
        self.hands = {side: TURNED @ build.frame("Hand", side).to_3x3() for side in SIGNS}
        self.bulk = build.arms

    def bend(self, bone, side, turn, after):
        """Turns a finger's bone, in the frame of the hand, away from how the bone `after` lies."""
        joint, frame = Matrix.Translation(self.head[bone + side]), self.hands[side]
        spin = (frame @ turn @ frame.inverted()).to_4x4()
        self.moved[bone + side] = self.motion(after + side) @ joint @ spin @ joint.inverted()

    def close(self, hand):
        for side in SIGNS:
            for finger, knuckle in KNUCKLES.items():
                for i, degrees in enumerate(hand.index if finger == "Index" else hand.others):
                    fan = Matrix.Rotation(math.radians(hand.fan * knuckle[1] / 2 * (i == 0)), 3, "X")
                    self.bend(f"{finger}{i + 1}", side, fan @ Matrix.Rotation(math.radians(degrees), 3, "Y"),
                              f"{finger}{i}" if i else "Hand")
            so_far = Matrix.Identity(3)
            for i, way in enumerate(hand.thumb):
                turn = THUMB_WAY.rotation_difference(so_far.inverted() @ Vector(way)).to_matrix()
                self.bend(f"Thumb{i + 1}", side, turn, f"Thumb{i}" if i else "Hand")
                so_far = so_far @ turn

    def swing(self, side, out, ahead, down):
        """Puts a wrist so far from its shoulder."""
        chest, sign = self.motion("Chest"), SIGNS[side]
        wrist = chest @ (self.head["UpperArm" + side] + Vector((sign * out * self.bulk, -ahead, -down)))
        self.reach("UpperArm" + side, "LowerArm" + side, wrist, chest.to_3x3() @ Vector((sign * .45, 1, -.2)), BACK)

    def lean(self, forwards, twist=0.0, aside=0.0):
        """Bends the back, and keeps the head level."""
        for bone, share in (("Spine", .5), ("Chest", .5), ("Neck", -.4), ("Head", -.45)):
            for axis, degrees in (("x", forwards), ("z", twist), ("y", aside)):
                self.turn(bone, axis, degrees * share)

    def idle(self, t):
        breath = wave(2 * t)
        self.shift("Hips", (-.02 + .008 * wave(t), 0, -.028 + .002 * breath))
        self.turn("Hips", "z", -6)
        self.turn("Hips", "y", 2)
        self.step(".L", .08, 0, out=.05, yaw=5)
        self.step(".R", -.06, 0, out=.02, yaw=-13)
        self.lean(1 - .8 * breath, 5, -3.5)
        for side, ahead in ((".L", .05), (".R", .09)):
            self.swing(side, .13 + .004 * breath, ahead, .52)
        self.close(AT_EASE)

    def crouch(self, t):
        self.shift("Hips", (0, .15, -.42 + .004 * wave(t)))
        self.turn("Hips", "x", 20)
        self.step(".L", .12, 0, out=.05, yaw=12)
        self.step(".R", -.2, .095, out=.03, pitch=30, yaw=-16)
        self.lean(14 + wave(t))
        for side in SIGNS:
            self.swing(side, .09, .34, .26)
        self.turn("Head", "x", -20)
        self.close(CLENCHED)

    def fly(self, t):
        self.shift("Hips", (0, 0, .012 * wave(t)))
        self.turn("Hips", "x", 7)
        self.step(".L", -.14 + .03 * wave(t), .24, out=-.02, pitch=52, yaw=6)
        self.step(".R", -.24 - .03 * wave(t + .1), .09, out=-.01, pitch=46, yaw=-8)
        self.lean(-3)
        for side in SIGNS:
            self.swing(side, .2, .13 + .015 * wave(t + .3), .44)
        self.close(CLENCHED)

    def go(self, t, gait, left, forward):
        """Sideways, the legs turn towards where they go, and one passes before the other."""
        length, is_run = gait.speed * gait.planted * gait.frames / 24, gait.planted < .5
        bob = -.032 * wave(2 * t - .05) if is_run else -.02 * wave(2 * t + .2)
        self.shift("Hips", (.014 * wave(t), 0, bob - gait.sink - .02 * (forward < 1)))
        self.turn("Hips", "z", 12 * left - 5 * forward * wave(t + .25))
        for side, late in ((".L", 0), (".R", .5)):
            along, up = stride(t + late, length, gait.lift * (1 if forward > 0 else .6), gait.planted)
            behind, sign = -along / length * 2 * (forward or .6), SIGNS[side]
            heel, toe = (max(0, behind - .25) / .75) ** 2, max(0, -behind)
            up *= 1 + .7 * max(0, behind) * is_run * (forward > 0)
            trail = (.1 + up * .35) * (forward > 0) * is_run
            self.step(side, along * forward - sign * left * .11 - trail, up + .11 * heel + .016 * toe,
                      out=along * left * sign - (.135 if left else .07), pitch=36 * heel - 13 * toe + up * 130,
                      yaw=48 * left - 7 * sign)
        self.lean(gait.lean * (forward if forward > 0 else .2), 11 * forward * wave(t + .25) - 10 * left,
                  gait.lean * .5 * left)
        for side, late in ((".L", .75), (".R", .25)):
            ahead = wave(t + late) * (forward or .35)
            if is_run:
                self.swing(side, .085 - .04 * ahead, .15 + .2 * ahead, .3 - .11 * ahead)
            else:
                self.swing(side, .1, .07 + .17 * ahead, .51 - .04 * max(0, ahead))
        self.close(CLENCHED if is_run else AT_EASE)

    def record_all(self):
        self.record("idle", 72, self.idle)
        self.record("crouch", 36, self.crouch)
        self.record("fly", 36, self.fly)
        for pace, gait in (("walk", WALK), ("run", RUN)):
            for name, way in WAYS.items():
                self.record(f"{pace}_{name}", gait.frames, lambda t: self.go(t, gait, *way))
