"""Speech over a radio."""

import array
import json
import subprocess
import tempfile

from files import through_sox
from synth import *

# Of speech, so that it may be lifted above a battle.
SPEECH_PEAK = 0.8
# A band with soft edges makes it a radio. With hard ones, or when words are driven, they are no longer understood; what
# tells them apart in gunfire lies around 2600 hertz.
RADIO = "highpass -1 250 equalizer 2600 1.6o 4 lowpass -1 5500"


def spoken(text, speaker, pitch, stretch=1.0, smaller=1.0):
    """Said by a voice of flite, without the pauses around it. With a smaller mouth, a man sounds like a woman."""
    return recorded(lambda file: ["flite", "-voice", speaker, "--setf", f"int_f0_target_mean={pitch / smaller}",
                                  "--setf", f"duration_stretch={stretch * smaller}", "-t", text, "-o", file],
                    "0.5%", smaller)


def ship(text, pace=1.0):
    """Said by the ship that watches over the match, without the pauses around it."""
    # It sharpens the vowels a little ("-b"), without which the voice mumbles.
    return recorded(lambda file: ["festival", "-b", f"""(begin
        (voice_cmu_us_slt_arctic_hts)
        (set! hts_engine_params (append hts_engine_params '(("-b" 0.3) ("-r" {pace}))))
        (utt.save.wave (utt.synth (Utterance Text {json.dumps(text)})) "{file}" 'riff))"""], "0.1%")


def recorded(command, silent, speed=1.0):
    """What the command for a file writes to it, but for what is silent at its ends."""
    with tempfile.NamedTemporaryFile(suffix=".wav") as file:
        subprocess.run(command(file.name), check=True)
        trim = f"silence 1 0.01 {silent} reverse silence 1 0.01 {silent} reverse speed {speed}".split()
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
