"""Speech over a radio."""

import array
import subprocess
import tempfile

from files import through_sox
from synth import *

# Of speech, so that it may be lifted above a battle.
SPEECH_PEAK = 0.8
# The narrow band alone makes it a radio. Words that are driven any harder are no longer understood; what tells them
# apart in gunfire lies around 2600 hertz.
RADIO = "highpass 250 equalizer 2600 1.6o 5 lowpass 5500"


def spoken(text, speaker, pitch, stretch=1.0, smaller=1.0):
    """Said by a voice of flite, without the pauses around it. With a smaller mouth, a man sounds like a woman."""
    with tempfile.NamedTemporaryFile(suffix=".wav") as file:
        subprocess.run(["flite", "-voice", speaker, "--setf", f"int_f0_target_mean={pitch / smaller}",
                        "--setf", f"duration_stretch={stretch * smaller}", "-t", text, "-o", file.name], check=True)
        trim = f"silence 1 0.01 0.5% reverse silence 1 0.01 0.5% reverse speed {smaller}".split()
        read = subprocess.run(["sox", "-R", "-D", "-V1", file.name, "-t", "f32", "-c", "1", "-", "rate", str(RATE), *trim],
                              stdout=subprocess.PIPE, check=True)
    return array.array("f", read.stdout).tolist()


def radio(speech):
    """Opens the channel with a click and closes it with a breath of static, both well apart from the words."""
    seconds = len(speech) / RATE
    voice = through_sox([speech], RADIO.split())[0]
    key = fading(band(noise(0.05, 8), 1500, 2), 0.008)
    close = shaped(low(noise(0.13, 9), 3500), (0, 0), (0.01, 1), (0.09, 0.7), (0.13, 0))
    return mix((0, 0.3, key), (0.14, 1, voice), (0.24 + seconds, 0.15, close))
