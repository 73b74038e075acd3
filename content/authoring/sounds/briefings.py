"""What the assistant at the map table says: its welcomes, and the briefing of each level of the campaign as it stands on its card."""

from files import add, write_all
from radio import SPEECH_PEAK, spoken
from synth import *

WELCOMES = ("Welcome back, commander.", "Good to see you, commander. The fleet is waiting.", "All systems are ready. Choose your mission.")

# For who has won the campaign.
HOMECOMING = "Welcome home, commander. The Core is silent, and the fleet sings of you."

BRIEFINGS = {
    "desert-intro": "The refinery feeds our fleet, and the swarm has found it. Keep it running.",
    "desert-protect": "Titan's richest veins lie beyond the dunes. The collector can't get there alone.",
    "desert": "Our last outpost guards the pass. If it falls, the desert is theirs.",
    "desert-protect-vuxo": "The only road off Titan leads through the mountains, and the swarm holds it.",
    "snow-caves": "Our drills have woken something under Boreal's ice. Hold the caves.",
    "snow-hill": "The bases on the hill have fallen silent. Take them back.",
    "snow-protect": "The colony is running out of fuel. Take the collector across the glacier.",
    "snow-rescue": "Survivors are waiting in the storm. Guard the ships until they have left.",
    "zephyr-shield": "A shield keeps our fleet from Zephyr. Capture the bases that feed it.",
    "perovskite-mountains": "The hive grows on these crystals. Take them before it does.",
    "zephyr-temple": "The temple shows the way to the core. Get in, and get out alive.",
    "zephyr-core": "Every swarm began here. Leave no nest standing.",
    "galaxy": "Nine planets, commander, and one war. Each of your wins moves it, for all of us.",
    "galaxy-again": "The swarm is back, commander, and there is more of it than ever. This time, all of us fight together.",
}


def assistant(text):
    """It stands beside the player, so there is no radio; a short echo makes it a machine."""
    voice = high(spoken(text, "rms", 118, stretch=1.05), 140)
    return mix(voice, (0.006, 0.35, voice))


for name, text in {**{f"welcome-{number}": text for number, text in enumerate(WELCOMES, 1)}, "homecoming": HOMECOMING, **BRIEFINGS}.items():
    add(name, lambda text=text: assistant(text), loudness=-15, quality=0, highest_peak=SPEECH_PEAK)

if __name__ == "__main__":
    write_all()
