"""The clips of all that goes on many legs."""

import math

from mathutils import Matrix, Vector

from beast import SIDES, STEP, STRIKE, Beast, Mood, about, fall, pulse, rotation, wind_up
from puppet import keyed, stride, wave

WALK_PLANTED, RUN_PLANTED = .6, .4      # the share of a step for which a foot stands
ROLLED = .42                            # the share of its death after which one that rolls over lies


class Scuttler(Beast):
    """Moves the body and places the feet. `carry(beast, mood)` poses the rest, as each kind likes.

    `sway` is the size in metres by which the body bobs and lunges; `lag` how much of a step each pair of legs
    follows the one before it."""

    def __init__(self, armature, legs, carry, sway=None, lag=.56):
        super().__init__(armature)
        self.carry, self.height = carry, self.head["body"].z
        self.sway = sway or self.height
        self.legs = [(f"{name} upper{side}", f"{name} lower{side}", number * lag + (sign < 0) * .5)
                     for number, name in enumerate(legs) for side, sign in SIDES]
        self.sprawl = {leg[2]: self._farthest(*leg[:2]) for leg in self.legs}
        self.overreach = 0

    def _farthest(self, upper, lower):
        """How many times as far out the foot can lie when the body is on the ground."""
        hip, knee, foot = self.head[upper], self.tail[upper], self.tail[lower]
        return (hip.xy.length + .95 * ((knee - hip).length + (foot - knee).length)) / foot.xy.length

    def pose(self, mood, back=0, up=0, pitch=0, roll=0, yaw=0, step=None, tuck=None):
        """`step(foot, phase)` moves a foot on the ground. With `tuck` the feet leave the ground and go with the
        body, drawn in so far. A positive pitch lowers the nose."""
        self.shift("body", (0, back * self.sway, up * self.sway))
        for axis, degrees in zip("xyz", (pitch, roll, yaw)):
            self.turn("body", axis, degrees)
        self.carry(self, mood)
        for upper, lower, phase in self.legs:
            foot = self.tail[lower].copy()
            if tuck is not None:
                foot = self.motion(self.parent[upper]) @ foot.lerp(self.head[upper], tuck)
            self.place(upper, lower, step(foot, phase) if step else foot)

    def place(self, upper, lower, foot):
        knee = self.tail[upper] - (self.head[upper] + self.tail[lower]) / 2
        self.reach(upper, lower, foot, self.motion(self.parent[upper]).to_3x3() @ knee, knee)
        self.overreach = max(self.overreach, (self.motion(lower) @ self.tail[lower] - foot).length)

    def gait(self, name, frames, length, lift, planted, effort):
        """Steps of this length, or as much shorter as the legs need to keep their feet on the ground."""
        def go(t):
            def step(foot, phase):
                ahead, up = stride(t + phase, length, lift, planted)
                return foot + Vector((0, -ahead, up))
            self.pose(Mood(t, effort), up=effort * (.07 * wave(2 * t) - .1), pitch=effort * (3 + 2 * wave(2 * t + .2)),
                      roll=2.5 * wave(t), yaw=2.5 * wave(t + .25), step=step)

        while self._overreach_in(go, frames) > length * .005:
            length *= .96
            assert length > lift / 4, f"The legs cannot reach the ground in '{name}': bend the knees more."
        self.clip(name, frames, go, [(.02, STEP), (.52, STEP)], covers=length / planted)

    def _overreach_in(self, pose, frames):
        self.overreach = 0
        for frame in range(frames):
            self.moved = {}
            pose(frame / frames)
        return self.overreach

    def live(self, length, lift, frames, rolls=None):
        """What all of them do. A walk takes so many frames, and the other clips are as slow or as quick. Those
        that die rolling over say how in `rolls`; others drop onto their bellies."""
        self.gait("walk", frames, length, lift, WALK_PLANTED, .4)
        self.gait("run", frames, length * 1.3, lift * 1.3, RUN_PLANTED, 1)
        self.turning(frames, lift)
        self.clip("idle", frames * 3, lambda t: self.pose(Mood(t), up=.03 * wave(t), pitch=wave(t + .2)))
        self.clip("hit", frames // 4 + 5, self.hit)
        self.clip("warn", frames + 12, self.warn)
        self.clip("birth", 14, self.birth, [(.8, STEP)])
        dies = (lambda t: self.roll_over(t, *rolls)) if rolls else self.collapse
        self.clip("death", frames + 12, dies, [(ROLLED if rolls else .36, STEP)])

    def turning(self, frames, lift, degrees=26):
        """To the right; played backwards, to the left."""
        def turn(t):
            def step(foot, phase):
                angle, up = stride(t + phase, degrees, lift * .7, WALK_PLANTED)
                return rotation("Z", -angle) @ foot + Vector((0, 0, up))
            self.pose(Mood(t, .3), up=-.06, roll=2 * wave(t), step=step)
        self.clip("turn", frames, turn, covers=degrees / WALK_PLANTED)

    def biting(self, frames, lands=.45, lunge=.45):
        def bite(t):
            rear, strike = wind_up(t, lands)
            self.pose(Mood(rear=rear, strike=strike), back=lunge * (.4 * rear - strike), up=-.06 * rear - .16 * strike,
                      pitch=9 * strike - 7 * rear)
        self.clip("attack", frames, bite, [(lands, STRIKE)])

    def shooting(self, frames, leaves=.5):
        """It braces, lets fly, and is pushed back by that."""
        def shoot(t):
            rear, shot = wind_up(t, leaves)
            kick = keyed(t, (0, 0), (leaves, 0), (leaves + .1, 1), (1, 0))
            self.pose(Mood(rear=rear, shot=shot), back=.1 * rear + .2 * kick - .12 * shot, up=-.14 * (rear + shot),
                      pitch=6 * shot - 4 * rear)
        self.clip("shoot", frames, shoot, [(leaves, STRIKE)])

    def hit(self, t):
        blow = pulse(t)
        self.pose(Mood(rear=.6 * blow), back=.22 * blow, up=-.14 * blow, pitch=-7 * blow, roll=6 * blow)

    def warn(self, t):
        rear = keyed(t, (0, 0), (.25, 1), (.75, 1), (1, 0))
        self.pose(Mood(t, rear=rear * (1 + .12 * wave(t * 5))), back=.12 * rear, up=-.04 * rear, pitch=-10 * rear,
                  roll=2 * rear * wave(t * 4))

    def birth(self, t):
        """Bursts from the ground, small and curled up, and unfolds in the air: it may be under way already."""
        if t >= .8:
            return self.pose(Mood(), up=-.2 * math.sin(math.pi * (t - .8) / .2))
        t /= .8
        self.pose(Mood(rear=pulse(t, .6)), pitch=-40 * (1 - t), tuck=.5 * (1 - t * t))
        hop = self.sway * (2.6 * t * (1 - t)) - self.height * (1 - t) ** 2
        self.carry_off(Matrix.Translation((0, 0, hop)) @ Matrix.Scale(keyed(t, (0, .3), (.8, 1), (1, 1)), 4))

    def collapse(self, t):
        """Rears up and drops onto its belly as the legs slide away; what it held high topples last."""
        rear, drop = keyed(t, (0, 0), (.1, 1), (.34, 0), (1, 0)), fall(t, .06, .36)

        def slide(foot, phase):
            return foot * (1 + drop * (self.sprawl[phase] - 1) * (.88 + .12 * wave(phase * 1.7)))
        self.pose(Mood(rear=rear, limp=fall(t, .14, .55)), back=.15 * rear,
                  up=.1 * rear - drop * (self.height - .4 * self.sway) / self.sway,
                  pitch=3 * drop - 18 * rear, roll=9 * drop, step=slide)

    def roll_over(self, t, degrees, side, rest, closes=0):
        """The legs of one side give way, and it rolls over them, kicks, and draws its legs in. It never leaves the
        ground: on its side and at rest the middle of its body is so many heights above it.
        Long legs close below the belly, by that share."""
        over = fall(t, 0, ROLLED)
        kick = self.sway * .3 * pulse(t, .4)
        self.pose(Mood(rear=pulse(t, .2), limp=min(1, t / ROLLED)), tuck=keyed(over, (0, 0), (.5, .25), (1, .42)),
                  step=lambda foot, phase: foot + Vector((-foot.x * closes * over, kick * wave(3 * t + phase), 0)))
        high = keyed(over, (0, 1), (.5, side), (1, rest)) * self.height
        aside = .35 * high * math.radians(degrees) * over
        self.carry_off(Matrix.Translation((aside, 0, high - self.height))
                       @ about(self.head["body"], rotation("Y", degrees * over)))


def work_jaws(beast, mood):
    beast.turn_both("jaw", "z", 26 * mood.rear + 30 * mood.shot - 8 * mood.strike + 16 * mood.limp
                    + 3 * wave(2 * mood.t))


def carry_tail(beast, mood, bones, topples=82):
    """The root bends over the back while the tip straightens."""
    throw = 56 * max(mood.strike, mood.shot) - 20 * mood.rear - 12 * mood.limp
    throw += 3 * wave(mood.t - .2) + mood.effort * (5 * wave(2 * mood.t) - 12)
    beast.turn(bones[0], "y", topples * mood.limp)
    for bone, share in zip(bones, (1, .16, -.18, -.39, -.34, -.30)):
        beast.turn(bone, "x", throw * share)
    beast.ripple(bones, "z", 3.5, mood.t, .08)


def carry_claws(beast, mood):
    beast.turn_both("arm", "z", 24 * mood.rear - 12 * mood.strike + 22 * mood.limp + 3 * wave(mood.t))
    beast.turn_both("arm", "x", -14 * mood.rear)
    if "claw thumb.L" in beast.rest:
        beast.turn_both("claw thumb", "z", 8 * mood.strike - 30 * mood.rear - 6 - 6 * wave(mood.t))
