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


# Walls stand along the edges of floors: which of their places comes to the middle of an edge. Half a wall takes half of it.
FLOORS = {"floor", "half_floor", "floor_corner", "grate", "hatch"}
# These lie on the tops of walls by their edges, as floors do too, and not by their middles.
ROOFS = {"roof", "skylight", "dome"}
FEET = dict.fromkeys(["wall", "low_wall", "window", "door", "gate", "slant", "rail"], [0]) | {"half_wall": [-1, 1]}


def snap_point(at, facing, **traits):
    x, y, up = at
    return {"name": "Snap", "position": [x, up, y], "rotation": turn(*facing), "components": {"SnapPointController": traits}}


def snap_points(piece):
    if piece == "door_leaf":
        return [snap_point((0, 0, 0), (0, 1, 0), isDoor=True)]
    places = [(at, facing) for at, facing in PLACES[piece] if piece not in ROOFS or not facing[2]]
    traits = {"isEdge": True} if piece in FLOORS else {"isEave": True} if piece in ROOFS else {}
    tops = [at[2] for at, facing in places if facing[2] > 0]
    doorway = {"isDoorway": True} if piece == "door" else {}
    feet = [snap_point((x, 0, 0), (0, 1, 0), isFoot=True, **doorway) for x in FEET.get(piece, [])]
    feet += [snap_point((x, 0, top), (0, 1, 0), isTop=True) for x in FEET.get(piece, []) for top in tops]
    # Of two in the same place, the first one joins.
    return feet + [snap_point(at, facing, **traits) for at, facing in places]


for skin in SKINS:
    for piece in PIECES:
        paints = [{"paint": "Body", "material": f"snap-{skin}"}, {"paint": "Glow", "material": f"snap-{skin}-light"}]
        model = f"snap_{skin}_{piece}"
        thing = {"components": {"Model": {"name": model, "paints": paints}, "MeshCollider": {"mesh": model}}, "children": snap_points(piece)}
        with open(file_for(f"templates/world/kit/{template_of(skin, piece)}.json"), "w") as file:
            file.write(json.dumps(thing) + "\n")
