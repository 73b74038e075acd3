"""What is said to the player: by the ship that watches over the match, and by the units."""

from files import add, write_all
from radio import SPEECH_PEAK, radio, ship, spoken
from synth import gain, silence

SOLDIER = ("rms", 95)
PILOT = ("awb", 125)

BASES = {"a": "Alpha", "b": "Bravo", "c": "Charlie", "d": "Delta", "e": "Echo"}

LINES = {
    "soldier-selected-1": (SOLDIER, "Ready."),
    "soldier-selected-2": (SOLDIER, "Awaiting orders."),
    "soldier-selected-3": (SOLDIER, "Standing by."),
    "soldier-ordered-1": (SOLDIER, "On my way."),
    "soldier-ordered-2": (SOLDIER, "Moving out."),
    "soldier-ordered-3": (SOLDIER, "Understood."),
    "pilot-selected-1": (PILOT, "Engines are hot."),
    "pilot-selected-2": (PILOT, "I hear you, commander."),
    "pilot-ordered-1": (PILOT, "On our way."),
    "pilot-ordered-2": (PILOT, "We are rolling."),
}

# What stands between stars is set apart, to be told from others. That is clearest at the end.
ANNOUNCEMENTS = {
    "defeat": "We have been defeated.",
    "base-under-attack": "Your base is under attack.",
    "miner-under-attack": "A miner is under attack.",
    "forces-under-attack": "Your forces are under attack.",
    "forces-under-attack-secondary": "Under attack.",
    "not-enough-minerals": "Not enough minerals.",
    "not-enough-supply": "Not enough supply.",
    "attack-group-created": "Attack group created.",
    **{f"base-{letter}-captured": f"We have taken *{name}.*" for letter, name in BASES.items()},
    **{f"base-{letter}-under-attack": f"They are attacking *{name}.*" for letter, name in BASES.items()},
    "introduction": "Welcome, commander. Get ready to fight.",
    "introduction-defense": "Commander, the enemy is on the way. Build your defenses. Hold the base.",
    "wave-cleared-1": "First wave destroyed. There will be more.",
    "wave-cleared-2": "Area clear. Watch the sky.",
    "wave-cleared-3": "Well done. A large swarm is coming.",
    "wave-cleared-4": "Stay alert. Something huge is coming.",
    "wave-cleared-5": "Good job. Strengthen your defenses.",
    "wave-cleared-6": "They are changing direction. Watch both sides.",
    "wave-cleared-7": "This is the final attack. Hold your position.",
    "boss-spawned": "Danger. Giant creature detected.",
    "boss-killed": "The giant is down.",
    "good-kill-1": "Nice shot.",
    "good-kill-2": "Target destroyed.",
    "dropship-coming": "Supply ship on the way.",
    "victory": "Mission accomplished. Well done, commander.",
    "all-bases-ours": "Every base is ours.",
    "all-bases-theirs": "The enemy has every base.",
    **{f"base-{letter}-lost": f"The enemy has taken *{name}.*" for letter, name in BASES.items()},
    **{f"left-{seconds}": f"{time} remaining." for seconds, time in
       ((240, "Four minutes"), (180, "Three minutes"), (120, "Two minutes"), (60, "One minute"),
        (30, "Thirty seconds"), (10, "Ten seconds"))},
    **{f"left-{seconds}": f"{word}." for seconds, word in enumerate(("One", "Two", "Three", "Four", "Five"), 1)},
}


def named(name):
    """Said slowly. The ship's own "Echo" would be taken for "ago"."""
    return spoken(name, "awb", 165, 1.2, smaller=1.2) if name == "Echo." else ship(name, pace=0.8)


def announced(text):
    said, _, name = text.strip("*").partition("*")
    return radio(ship(said, pace=0.95) + silence(0.12) + gain(named(name), 1.3) if name else ship(said))


for name, ((speaker, pitch), text) in LINES.items():
    add(name, lambda text=text, speaker=speaker, pitch=pitch: radio(spoken(text, speaker, pitch)), loudness=-13, highest_peak=SPEECH_PEAK)
for name, text in ANNOUNCEMENTS.items():
    # Numbers are short and thin, and fall into the last fights.
    add(name, lambda text=text: announced(text), loudness=-11.5 if name.startswith("left-") else -13, highest_peak=SPEECH_PEAK)
# It is asked for a second after "defeat", and lets that end.
add("fall-back", lambda: silence(0.45) + announced("Return to the ship, commander."), loudness=-13, highest_peak=SPEECH_PEAK)

if __name__ == "__main__":
    write_all()
