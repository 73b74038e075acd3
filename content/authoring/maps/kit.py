"""The pieces that snap together, as props that players build with: all of them in three skins. Their models are those of
`models/snap_station.py` and its sisters."""

import json

from level import file_for
from snap_pieces import PIECES, SKINS, template_of

for skin in SKINS:
    for piece in PIECES:
        paints = [{"paint": "Body", "material": f"snap-{skin}"}, {"paint": "Glow", "material": f"snap-{skin}-light"}]
        model = f"snap_{skin}_{piece}"
        thing = {"components": {"Model": {"name": model, "paints": paints}, "MeshCollider": {"mesh": model}}}
        with open(file_for(f"templates/world/kit/{template_of(skin, piece)}.json"), "w") as file:
            file.write(json.dumps(thing) + "\n")
