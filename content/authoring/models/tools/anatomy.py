"""The one skeleton of all avatars, and the flesh on it. They differ in width and girth, never in height or hands."""

import math

from mathutils import Matrix, Vector

from figure import MIRROR, Form, along, by_height, placed

SIDES = (".R", ".L")
PELVIS, ANKLE, HEAD = 98, 10, 160
UPPER_ARM, FOREARM, ARM_SPREAD = 30, 27, math.radians(45)
AHEAD = Vector((0, 1, 0))
SEEN_BY_WEARER = {"UpperArm": .55, "Hand": 1.5}

# A hand hangs down its z from the wrist, with its back towards x and its thumb towards y.
KNUCKLES = {"Index": (.5, 3.3, -9.3), "Middle": (.6, 1.1, -9.5), "Ring": (.5, -1.1, -9.2), "Little": (.2, -3.2, -8.5)}
FINGER_BONES, FINGER_SIZES = (4.4, 3.1, 2.6), {"Index": .97, "Middle": 1, "Ring": .96, "Little": .82}
THUMB_ROOT, THUMB_WAY, THUMB_BONES = Vector((-1, 1.9, -2.2)), Vector((0, .643, -.766)), (4.3, 3.3, 2.9)


def digits():
    """Three joints and the tip of each, in the hand's frame."""
    def chain(root, way, lengths):
        return [Vector(root) + way * sum(lengths[:i]) for i in range(4)]
    fingers = {name: chain(root, Vector((0, 0, -FINGER_SIZES[name])), FINGER_BONES) for name, root in KNUCKLES.items()}
    return {"Thumb": chain(THUMB_ROOT, THUMB_WAY, THUMB_BONES), **fingers}


def mirror_of(side):
    return MIRROR if side == ".L" else Matrix()


class Build:
    """`shoulders` and `hips` are the distances between their joints; `arms` and `legs` the girth beside a man's."""

    def __init__(self, torso, shoulders, hips, arms=1.0, legs=1.0, chest=(1, 1), pack=1.0):
        self.arms, self.legs, self.pack = arms, legs, pack
        self.torso = Form(torso, 2.5, girth=chest)
        self.thigh = Form("8,5,5,5 0,8.8,9.6,10.6 -12,9.4,10.6,9.8 -25,8.2,9.4,7.8 -38,6.2,6.6,5.8 -45,5.4,5.4,5", 2.2,
                          girth=(legs, legs))
        self.shin = Form("0,5.4,5.2,5.2 -13,6.5,5.8,8.2 -23,5.6,5.3,6.6 -35,4.2,4.5,4.5 -45,4.2,4.8,4.8", 2.2, .15,
                         (legs, legs))
        self.upper_arm = Form("6,2.5,2.5,2.5 3,5.6,5.8,5.8 -5,6.6,6.8,6.8 -12,5.8,6,6.2 -19,6,5.6,5.6 -30,4.2,4.2,4.2",
                              2.1, girth=(arms, arms))
        wrist = 2.9 * max(1, arms ** .5) / arms
        self.forearm = Form([(2, 3.6, 3.6, 3.6), (-2, 4.6, 4.6, 4.6), (-8, 5, 5, 5), (-17, 4.1, 3.9, 3.9),
                             (-25, wrist, wrist, wrist)], 2.2, girth=(arms, arms))
        self.trunk = placed((0, 0, PELVIS), size=(1, 1, .94))
        self.pack_frame = placed((0, -self.torso.curve[3].max() + .5, PELVIS + 36), size=pack)

        arm = Vector((math.sin(ARM_SPREAD), 0, -math.cos(ARM_SPREAD)))
        self.shoulder = Vector((shoulders / 2, 0, PELVIS + 46.5))
        self.elbow = self.shoulder + arm * UPPER_ARM - AHEAD * 1.5
        self.wrist = self.elbow + arm * FOREARM
        self.hip, self.ankle = Vector((hips / 2, 0, PELVIS)), Vector((hips / 2 + 7.5, -1, ANKLE))
        self.knee = self.hip.lerp(self.ankle, .5) + AHEAD * 2
        # The front of an arm's frame is where the back of the hand looks; the thumb is at -90 degrees.
        outward = Vector((1, 0, 1))
        self.frames = {"Thigh": along(self.hip, self.knee, AHEAD), "Shin": along(self.knee, self.ankle, AHEAD),
                       "Foot": placed(self.ankle, (0, 0, -10)), "UpperArm": along(self.shoulder, self.elbow, outward),
                       "LowerArm": along(self.elbow, self.wrist, outward),
                       "Hand": along(self.wrist, self.wrist + arm, AHEAD)}

    def frame(self, limb, side):
        return mirror_of(side) @ self.frames[limb]

    def on(self, m, limb, side, inner=Matrix()):
        m.on(self.frame(limb, side) @ inner, limb + side, SEEN_BY_WEARER.get(limb, 1) if m.is_close else 1)

    def on_trunk(self, m, bone=None):
        """Without a bone, shapes bend with the back. The chest is what its wearer sees on looking down."""
        m.on(self.trunk, bone or by_height((10, "Hips"), (20, "Spine"), (32, "Chest"), (58, "Chest"), (64, "Neck")),
             1.6 if bone == "Chest" else 1)

    def on_skirt(self, m):
        """What hangs from the belt is carried along by the thighs, the more the lower it hangs."""
        def weights(point):
            carried, right = min(.85, max(0, (4 - point.z) / 26)), min(1, max(0, .5 + point.x / 22))
            return {"Hips": 1 - carried, "Thigh.R": carried * right, "Thigh.L": carried * (1 - right)}
        m.on(self.trunk, weights)

    def nozzle(self, side):
        """The frame of one engine of the jet pack."""
        return self.pack_frame @ mirror_of(side) @ placed((15.5, -9, 0), (-11, -10, 0))

    def skeleton(self):
        """The joints {bone: (place, parent)}, and how those are turned that only mark a spot."""
        joints, turns, below = {}, {}, None
        for bone, height in (("Hips", PELVIS), ("Spine", 111), ("Chest", 125), ("Neck", 152), ("Head", HEAD)):
            joints[bone], below = (Vector((0, 0, height)), below), bone
        hand = self.frames["Hand"]
        chains = [("Chest", {"Shoulder": Vector((4, 0, 147)), "UpperArm": self.shoulder, "LowerArm": self.elbow,
                             "Hand": self.wrist}),
                  ("Hips", {"Thigh": self.hip, "Shin": self.knee, "Foot": self.ankle})]
        chains += [("Hand", {f"{name}{i + 1}": hand @ places[i] for i in range(3)}) for name, places in digits().items()]
        exhaust = self.nozzle(".R") @ placed((0, 0, -22), (-90, 0, 0))
        for side in SIDES:
            mirror = mirror_of(side)
            for parent, chain in chains:
                for bone, place in chain.items():
                    joints[bone + side], parent = (mirror @ place, parent if parent in joints else parent + side), bone
            joints["Exhaust" + side] = (mirror @ exhaust.translation, "Chest")
            turns["Exhaust" + side] = (mirror @ exhaust @ mirror).to_3x3().normalized()
        return joints, turns
