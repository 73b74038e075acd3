"""The pieces that snap together, as props that players build with: all of them in three skins. Their models are those of
`models/snap_station.py` and its sisters."""

import json
import math
import sys
import types
from pathlib import Path

from level import file_for
from snap_pieces import PIECES, SKINS, template_of

# Where they join stands beside their models. Only drawing those takes Blender.
sys.path.append(str(Path(__file__).parents[1] / "models/tools"))
sys.modules["snapkit"] = types.SimpleNamespace(Piece=None)
from snap_places import PLACES  # noqa: E402


def turn(x, y, up):
    """That of a point which faces that way. Those that face up and down keep a piece as it is turned."""
    return [-90 * up, 180 * (up < 0), 0] if up else [0, round(math.degrees(math.atan2(x, y))), 0]


def snap_points(piece):
    return [{"name": "Snap", "position": [x, up, y], "rotation": turn(*facing), "components": {"SnapPointController": {}}}
            for (x, y, up), facing in PLACES[piece]]


for skin in SKINS:
    for piece in PIECES:
        paints = [{"paint": "Body", "material": f"snap-{skin}"}, {"paint": "Glow", "material": f"snap-{skin}-light"}]
        model = f"snap_{skin}_{piece}"
        thing = {"components": {"Model": {"name": model, "paints": paints}, "MeshCollider": {"mesh": model}}, "children": snap_points(piece)}
        with open(file_for(f"templates/world/kit/{template_of(skin, piece)}.json"), "w") as file:
            file.write(json.dumps(thing) + "\n")
