"""A puppet for aliens: its bones also swell, and it remembers what its clips call and how far they stride."""

import math
from dataclasses import dataclass

import bpy
from mathutils import Matrix, Vector

from puppet import Puppet, keyed

FRAMES_A_SECOND = 24
SIDES = ((".L", 1), (".R", -1))
STRIKE, STEP = "TalvecAttackEvent", "WalkFootstepSound"


@dataclass
class Mood:
    """What a clip asks of heads, tails and claws. All run from 0 to 1."""
    t: float = 0        # once around whatever sways
    effort: float = 0   # standing to running
    rear: float = 0     # drawn back, or threatening
    strike: float = 0   # a bite or a blow
    shot: float = 0     # a spit or a sting that flies
    limp: float = 0


def pulse(t, peak=.2):
    """Up to 1 at the peak and down again."""
    return keyed(t, (0, 0), (peak, 1), (1, 0))


def wind_up(t, lands):
    """(rear, release) of an attack: slow back, fast through, a moment's hold."""
    return (keyed(t, (0, 0), (lands * .72, 1), (lands, 0), (1, 0)),
            keyed(t, (0, 0), (lands * .72, 0), (lands, 1), (lands + .12, .9), (1, 0)))


def fall(t, begins, lands):
    """From 0 to 1 as a weight drops, with one bounce."""
    bounce = keyed(t, (0, 0), (lands, 0), (lands + .07, .08), (lands + .16, 0), (1, 0))
    return min(1, max(0, (t - begins) / (lands - begins))) ** 2 - bounce


def about(point, matrix):
    return Matrix.Translation(point) @ matrix @ Matrix.Translation(-Vector(point))


def rotation(axis, degrees):
    return Matrix.Rotation(math.radians(degrees), 4, axis)


class Beast(Puppet):
    def __init__(self, armature):
        super().__init__(armature)
        self.seconds, self.events = {}, []
        self.cycles = {}    # how many metres, or degrees, one round of a clip covers

    def twist(self, bone, axis, degrees):
        """As `turn`, about any direction."""
        self.moved[bone] = self.motion(bone) @ about(self.head[bone], rotation(Vector(axis), degrees))

    def turn_both(self, bone, axis, degrees):
        """The left one so far, and the right one as its mirror image."""
        for side, sign in SIDES:
            self.turn(bone + side, axis, degrees * (1 if axis == "x" else sign))

    def swell(self, bone, factor):
        self.moved[bone] = self.motion(bone) @ about(self.head[bone], Matrix.Scale(factor, 4))

    def ripple(self, bones, axis, degrees, t, lag=.12, bend=0):
        """A wave that runs along a chain of bones, each of which is also bent."""
        for number, bone in enumerate(bones):
            self.turn(bone, axis, bend + degrees * math.sin(math.tau * (t - number * lag)))

    def carry_off(self, matrix, bones=None):
        """Moves bones as they are posed by now: all of them, unless some are named."""
        self.moved |= {bone: matrix @ self.motion(bone) for bone in bones or self.rest}

    def clip(self, name, frames, pose, calls=(), covers=None):
        """As `record`, with sizes. `calls` are pairs of a share of the clip and a method of the game."""
        self.seconds[name] = frames / FRAMES_A_SECOND
        self.events += [{"clip": name, "at": round(share * self.seconds[name], 3), "call": call}
                        for share, call in calls]
        if covers:
            self.cycles[name] = covers
        poses = [self._places(pose, frame / frames) for frame in range(frames + 1)]
        action = bpy.data.actions.new(f"{self.armature.name} {name}")
        for bone in self.rest:
            places, turns, sizes = zip(*(each[bone] for each in poses))
            for before, turn in zip(turns, turns[1:]):
                turn.make_compatible(before)
            for path, values in (("location", places), ("rotation_quaternion", turns), ("scale", sizes)):
                for index, column in enumerate(zip(*values)):
                    keys = action.fcurves.new(f'pose.bones["{bone}"].{path}', index=index, action_group=bone)
                    keys.keyframe_points.add(len(column))
                    keys.keyframe_points.foreach_set("co", [x for key in enumerate(column) for x in key])
                    keys.update()
        track = self.armature.animation_data_create().nla_tracks.new()
        track.name, track.mute = name, True
        track.strips.new(name, 0, action)

    def _places(self, pose, t):
        self.moved = {}
        pose(t)
        return {bone: (rest.inverted() @ self.motion(self.parent[bone]).inverted() @ self.motion(bone)
                       @ rest).decompose() for bone, rest in self.rest.items()}
