"""Rocks that stand in others almost flush: from near, what still shows of them looks like a patch on these."""

import math

import numpy as np

import templates
from dressing import beyond
from level import Level
from regions import turned

# Metres by which a rock has to stand out somewhere, and those by which it may tower above the others.
LEAST, ABOVE = 1, .5
# Degrees from which bare ground would show in its place.
BARE = 42
TURNS, SHARES = (way.ravel() for way in np.meshgrid(np.linspace(0, 2 * np.pi, 32, endpoint=False), (.5, .75, 1)))


def top(rock):
    return rock.at[1] + rock.height()


def is_swallowed(rock, others, ground):
    (left, back), (wide, deep) = templates.stand(rock.template)
    across, _, along = np.broadcast_to(rock.scale, 3)
    east, north = turned((left + wide * SHARES * np.cos(TURNS)) * across, (back + deep * SHARES * np.sin(TURNS)) * along, rock.yaw())
    x, z = east + rock.place()[0], north + rock.place()[1]
    near = [other for other in others
            if math.dist(other.place(), rock.place()) < rock.radius() + other.radius() and top(other) > top(rock) - ABOVE]
    if not near:
        return False
    out = np.min([beyond(other, x, z) for other in near], axis=0)
    return out.max() < LEAST and not (ground.slope(x, z)[out > -.3] > BARE).any()


class LevelOfBluffs(Level):
    """A level whose cliffs are of that stone, and whose pillars make no such patches."""

    def _dress(self):
        super()._dress()
        props = self.group("Props")
        # Those of the walls, which have been stretched to their height.
        rocks = [prop for prop in props.children if prop.template in ("Bluff 1", "Bluff 2", "Bluff 3") and len(prop.at) == 3]
        for rock in sorted(rocks, key=top):
            if rock.template != "Bluff 1" and rock.scale[0] < .95:
                rocks.remove(rock)
                if is_swallowed(rock, rocks, self.ground):
                    props.children.remove(rock)
                else:
                    rocks.append(rock)
