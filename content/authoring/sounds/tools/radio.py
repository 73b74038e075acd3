"""Speech over a radio."""

import array
import subprocess
import tempfile

from files import through_sox
from synth import *

RADIO = "highpass 300 equalizer 1700 1q 6 lowpass 4600 compand 0.004,0.08 6:-70,-70,-30,-21,0,-8 0 -90 overdrive 4 5"


def spoken(text, speaker, pitch, stretch=1.0):
    """Said by a voice of flite, without the pauses around it."""
    with tempfile.NamedTemporaryFile(suffix=".wav") as file:
        subprocess.run(["flite", "-voice", speaker, "--setf", f"int_f0_target_mean={pitch}",
                        "--setf", f"duration_stretch={stretch}", "-t", text, "-o", file.name], check=True)
        trim = "silence 1 0.01 0.5% reverse silence 1 0.01 0.5% reverse".split()
        read = subprocess.run(["sox", "-R", "-D", "-V1", file.name, "-t", "f32", "-c", "1", "-", "rate", str(RATE), *trim],
                              stdout=subprocess.PIPE, check=True)
    return array.array("f", read.stdout).tolist()


def radio(speech):
    """Opens the channel with a click, closes it with a breath of static."""
    seconds = len(speech) / RATE
    voice = through_sox([speech], RADIO.split())[0]
    static = gain(band(noise(seconds + 0.25, 7), 1800, 0.6), 0.035)
    key = fading(band(noise(0.05, 8), 1500, 2), 0.008)
    close = shaped(low(noise(0.13, 9), 3500), (0, 0), (0.01, 1), (0.09, 0.7), (0.13, 0))
    return mix(static, (0, 0.5, key), (0.07, 1, voice), (0.1 + seconds, 0.3, close))
