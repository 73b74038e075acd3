"""What fills the health bars of each player's units: ten cells in the player's colour, lit from above."""

import json
import pathlib

import numpy as np

from images import write
from output import output

# In the order of the settings' "playerColors".
NAMES = ["teal", "orange", "blue", "yellow", "violet", "green", "rose", "white"]
SETTINGS = pathlib.Path(__file__).parents[2] / "templates/foundation/Settings.json"

ALONG, DOWN = np.meshgrid((np.arange(160) + 0.5) / 160, np.linspace(0, 1, 16))
LIGHT = np.where(abs(ALONG * 10 % 1 - 0.5) > 0.44, 0.45, 1.0) * (1 - 0.3 * DOWN)

colours = json.loads(SETTINGS.read_text())["components"]["AppSettings"]["playerColors"]
for name, colour in zip(NAMES, colours, strict=True):
    write(output(f"{name}.png"), LIGHT[..., None] * np.array(colour))
