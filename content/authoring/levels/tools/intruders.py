"""The aliens that trouble both sides where players fight each other, if the players have allowed them."""

from swarm import BOMB, BRUTE, FLYER, FORKTAIL, RUNNER
from waves import Wave

# The first is played once, and the others go round.
WAVES = [Wave("Scouts", [RUNNER], 4), Wave("Wings", [FLYER, RUNNER], 5), Wave("Bombs", [RUNNER, RUNNER, BOMB], 6),
         Wave("Forktails", [FORKTAIL, RUNNER], 5), Wave("Brute", [RUNNER], 3, bosses=[BRUTE])]


def let_in(level, places, every=45, most=20):
    """A wave every so many seconds, each by one of the places, until so many aliens live. The places (x, y, z) are
    as far from one side as from the other."""
    # The first also counts the match's start down.
    level.hub("WaveManager", waves=[wave.data("Normal", 0) for wave in WAVES], waveInterval=every, maxAliveEnemies=most,
              gameStartCoolDown=1, attackGroups=[level.attack_group("Intruders", at) for at in places])
