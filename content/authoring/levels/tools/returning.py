"""Where the fallen come back."""

from regions import heading


def returns(level, starts, places, toward):
    """The match begins at the `starts`. While the swarm is there, the fallen come back at those places, which lie
    20 m and more away, and look toward `toward`."""
    marks = [level.mark(f"Return {number}", at, heading(at, toward)) for number, at in enumerate(places, 1)]
    level.hub("GameControllerBase", playerSpawnLocationsA=starts + marks)
