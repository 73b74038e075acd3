"""Where the fallen come back."""

from regions import heading


def havens(level, places, toward):
    """Further places to come back to, for the starts of a stage: 20 m and more away, for while the swarm is there.
    The fallen look toward `toward`."""
    return [mark for at in places for mark in level.marks("Return", [at], heading(at, toward))]


def returns(level, starts, places, toward):
    """The same for a level that is played in one piece. The match begins at the `starts`."""
    level.hub("GameControllerBase", playerSpawnLocationsA=starts + havens(level, places, toward))
