"""The ways between desert walls on which the swarm comes."""

from biomes import Scatter


def strewn(ways):
    """What broke off the walls lies at their feet, with some grass between, and a few stones where all run."""
    feet = ways.grown(-1.5).rim(3.4)
    return [Scatter(["Stone 1", "Stone 2"], 110, (.5, 1.5), (0, 40), company=1, leans=1, where=feet),
            Scatter(["Needle grass", "Thorn bush"], 36, (.8, 1.4), company=1, where=feet),
            Scatter(["Stone 1", "Stone 2"], 22, (.3, .8), company=2, leans=1, where=ways.grown(-2))]
