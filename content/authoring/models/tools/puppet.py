"""Bones, and clips written as functions of time."""

import math

import bpy
from mathutils import Matrix, Vector

from levels import coarser_copies, size_of


def other_side(bone):
    if isinstance(bone, str):
        return bone[:-2] + ".R" if bone.endswith(".L") else bone
    return [{other_side(name): weight for name, weight in row.items()} for row in bone]


def rig(thing, bones):
    """An armature for a built body. bones: {name: (head, tail, parent)}; names ending in .L are
    mirrored. Weights are already on the skin, so nothing has to be guessed."""
    everything = dict(bones)
    for name, (head, tail, parent) in bones.items():
        if name.endswith(".L"):
            flip = lambda p: (-p[0], p[1], p[2])
            everything[other_side(name)] = (flip(head), flip(tail), parent and other_side(parent))
    return armature_for(thing, everything)


def armature_for(thing, bones, fronts=None):
    """It also moves the coarser copies of the skin, which are made here. `fronts` says where bones look in the game."""
    data = bpy.data.armatures.new(thing.name + " bones")
    armature = bpy.data.objects.new(thing.name + " rig", data)
    bpy.context.scene.collection.objects.link(armature)
    bpy.context.view_layer.objects.active = armature
    bpy.ops.object.mode_set(mode="EDIT")
    for name, (head, tail, _) in bones.items():
        bone = data.edit_bones.new(name)
        bone.head, bone.tail = head, tail
        if fronts:
            bone.align_roll(fronts[name])
    for name, (_, _, parent) in bones.items():
        if parent:
            data.edit_bones[name].parent = data.edit_bones[parent]
    bpy.ops.object.mode_set(mode="OBJECT")
    for skin in (thing, *coarser_copies(thing, size_of(thing.data.vertices))):
        skin.parent = armature
        skin.modifiers.new("bones", "ARMATURE").object = armature
    return armature


class Puppet:
    """Poses an armature with plain matrices and stores the poses as animations.

    For every bone `moved` holds one matrix: its motion away from rest, in model space. A bone that
    is not mentioned follows its parent. So always pose from the root towards the tips."""

    def __init__(self, armature):
        self.armature = armature
        bones = armature.data.bones
        self.rest = {b.name: b.matrix_local.copy() for b in bones}
        self.head = {b.name: b.head_local.copy() for b in bones}
        self.tail = {b.name: b.tail_local.copy() for b in bones}
        self.parent = {b.name: b.parent.name if b.parent else None for b in bones}
        self.moved = {}

    def motion(self, bone):
        while bone and bone not in self.moved:
            bone = self.parent[bone]
        return self.moved[bone] if bone else Matrix()

    def shift(self, bone, offset):
        self.moved[bone] = Matrix.Translation(offset) @ self.motion(bone)

    def turn(self, bone, axis, degrees):
        """Turn a bone about its own joint; the axis is one of the model's: x, y or z."""
        joint = Matrix.Translation(self.head[bone])
        spin = Matrix.Rotation(math.radians(degrees), 4, axis.upper())
        self.moved[bone] = self.motion(bone) @ joint @ spin @ joint.inverted()

    def reach(self, upper, lower, target, pole=(0, 0, 1), rest_pole=None):
        """Two bones that put the end of the lower one on the target, the knee towards the pole. `rest_pole` is
        where the knee points at rest, if that is elsewhere."""
        target, pole = Vector(target), Vector(pole)
        hip = self.motion(self.parent[upper]) @ self.head[upper]
        a = (self.tail[upper] - self.head[upper]).length
        b = (self.tail[lower] - self.head[lower]).length
        line = target - hip
        distance = min(max(line.length, abs(a - b) * 1.01), (a + b) * 0.999)
        line.normalize()
        along = (a * a - b * b + distance * distance) / (2 * distance)
        out = (pole - line * pole.dot(line)).normalized()
        knee = hip + line * along + out * math.sqrt(max(a * a - along * along, 0))
        rest_hinge = (self.tail[lower] - self.head[upper]).cross(rest_pole or pole)
        self._aim(upper, hip, knee, rest_hinge, line.cross(pole))
        self._aim(lower, knee, hip + line * distance, rest_hinge, line.cross(pole))

    def _aim(self, bone, head, tail, rest_hinge, hinge):
        def frame(direction, across):
            x = direction.normalized()
            z = (across - x * across.dot(x)).normalized()
            return Matrix((x, z.cross(x), z)).transposed()
        turn = frame(tail - head, hinge) @ frame(self.tail[bone] - self.head[bone], rest_hinge).inverted()
        self.moved[bone] = (Matrix.Translation(head) @ turn.to_4x4()
                            @ Matrix.Translation(-self.head[bone]))

    def record(self, name, frames, pose):
        """Calls pose(t) with t from 0 to 1 and keeps the result as one animation of the .glb.
        There are 24 frames to a second, Blender's own measure."""
        armature = self.armature
        armature.animation_data_create()
        action = bpy.data.actions.new(f"{armature.name} {name}")
        armature.animation_data.action = action
        previous = {}
        for frame in range(frames + 1):
            self.moved = {}
            pose(frame / frames)
            for bone in armature.pose.bones:
                rest, parent = self.rest[bone.name], self.parent[bone.name]
                local = rest.inverted() @ self.motion(parent).inverted() @ self.motion(bone.name) @ rest
                place, turn, _ = local.decompose()
                if bone.name in previous:
                    turn.make_compatible(previous[bone.name])    # never the long way round
                previous[bone.name] = turn
                bone.location, bone.rotation_quaternion = place, turn
                bone.keyframe_insert("location", frame=frame)
                bone.keyframe_insert("rotation_quaternion", frame=frame)
        track = armature.animation_data.nla_tracks.new()
        track.name = name
        track.strips.new(name, 0, action)
        track.mute = True
        armature.animation_data.action = None
        for bone in armature.pose.bones:
            bone.matrix_basis = Matrix()
        return action


def stride(phase, length, lift, planted=0.6):
    """Where a foot is in its cycle: (forwards, up). It stands for `planted` of the time."""
    phase %= 1.0
    if phase < planted:
        return length * (0.5 - phase / planted), 0.0
    swing = (phase - planted) / (1 - planted)
    return length * (swing * swing * (3 - 2 * swing) - 0.5), lift * math.sin(math.pi * swing)


def wave(t):
    """Once up and down as t goes from 0 to 1."""
    return math.sin(math.tau * t)


def keyed(t, *keys):
    """A value that eases through (time, value) keys: enough to write an attack in a few lines."""
    for (t0, a), (t1, b) in zip(keys, keys[1:]):
        if t <= t1:
            s = min(max((t - t0) / (t1 - t0), 0), 1)
            return a + (b - a) * s * s * (3 - 2 * s)
    return keys[-1][1]
