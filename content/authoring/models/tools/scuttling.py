"""The clips of all that goes on many legs."""

import math

from puppet import Puppet, keyed, stride, wave


def scuttle(armature, legs, length, lift, frames):
    """Neighbouring legs step in turn, each `length` far; a walk takes so many frames."""
    puppet = Puppet(armature)
    size = puppet.head["body"].z
    tails = sorted(n for n in puppet.rest if n.startswith("tail"))
    blade = "blade" if "blade.L" in puppet.rest else "forearm"

    def stand(walk=None, splay=0.0):
        for number, name in enumerate(legs):
            for side, sign in ((".L", 0.0), (".R", 0.5)):
                foot = puppet.tail[f"{name} lower{side}"].copy()
                if walk is not None:
                    ahead, up = stride(walk + sign + number * 0.5 + number * 0.06, length, lift)
                    foot.y, foot.z = foot.y - ahead, foot.z + up
                foot.x *= 1 + splay * (.3 - .12 * (number % 2))
                puppet.reach(f"{name} upper{side}", f"{name} lower{side}", foot)

    def sway(t, tail, claws):
        """tail > 0 throws it forwards: the root bends over the back while the tip straightens."""
        for number, name in enumerate(tails + ["sting"]):
            puppet.shift(name, (0, -size * 0.1 * max(0, tail / 56), 0))       # the beads slide apart
            puppet.turn(name, "x", tail * (1, .16, -.18, -.39, -.34, -.30)[number])
            puppet.turn(name, "z", 3.5 * math.sin(2 * math.pi * t - number * .5))
        for side, sign in ((".L", 1), (".R", -1)):
            puppet.turn("arm" + side, "z", sign * claws + 3 * math.sin(2 * math.pi * t))
            puppet.turn(blade + side, "x", 4 * math.sin(2 * math.pi * t + sign))

    def walk(t):
        puppet.shift("body", (0, 0, size * .035 * math.sin(4 * math.pi * t)))
        puppet.turn("body", "y", 2.0 * math.sin(2 * math.pi * t))
        puppet.turn("body", "z", 2.0 * math.cos(2 * math.pi * t))
        stand(walk=t)
        sway(t, 4 * math.sin(4 * math.pi * t), 0)

    def attack(t):
        """Crouch and open the claws, then throw everything forwards: the sting lands at 0.45."""
        thrust = keyed(t, (0, 0), (.28, .35), (.45, -1), (.58, -.9), (1, 0))
        puppet.shift("body", (0, size * .45 * thrust, -size * .16 * abs(thrust)))
        puppet.turn("body", "x", -10 * thrust)
        stand()
        curl = keyed(t, (0, 0), (.28, -20), (.45, 56), (.58, 53), (1, 0))
        sway(0, curl, keyed(t, (0, 0), (.28, 22), (.45, -12), (.6, -10), (1, 0)))
        for side, sign in ((".L", 1), (".R", -1)):
            bite = keyed(t, (0, 0), (.28, 24), (.45, -6), (1, 0)) * sign
            puppet.turn("jaw" + side, "z", bite)
            if "claw thumb" + side in puppet.rest:
                puppet.turn("claw thumb" + side, "z", -bite * 1.3)

    def idle(t):
        puppet.shift("body", (0, 0, size * .03 * wave(t)))
        stand()
        sway(t, 3 * wave(t - .2), 4 * wave(t))

    def hit(t):
        blow = keyed(t, (0, 0), (.2, 1), (1, 0))
        puppet.shift("body", (0, size * .22 * blow, -size * .12 * blow))
        puppet.turn("body", "x", -9 * blow)
        puppet.turn("body", "y", 6 * blow)
        stand()
        sway(0, -14 * blow, 20 * blow)

    def death(t):
        """Rears up, drops onto its belly as the legs slide away, and the tail topples last."""
        rear = keyed(t, (0, 0), (.22, 1), (.5, 0), (1, 0))
        drop = keyed(t, (0, 0), (.25, 0), (.52, 1), (.62, .92), (.74, 1), (1, 1))
        puppet.shift("body", (0, size * .15 * rear, size * (.16 * rear - .6 * drop)))
        puppet.turn("body", "x", -22 * rear + 3 * drop)
        puppet.turn("body", "y", 9 * drop)
        stand(splay=drop)
        puppet.turn("tail1", "y", keyed(t, (0, 0), (.4, 0), (.82, 84), (.9, 78), (1, 82)))
        sway(0, -18 * rear - 12 * drop, 28 * rear + 22 * drop)

    puppet.record("idle", frames * 3, idle)
    puppet.record("hit", frames // 4 + 5, hit)
    puppet.record("death", frames + 12, death)
    puppet.record("walk", frames, walk)
    puppet.record("attack", frames + 8, attack)
    return armature
