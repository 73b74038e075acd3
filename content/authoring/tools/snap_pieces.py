"""The names of the pieces that snap together, as their models have them, and what players read."""

SKINS = "station", "outpost", "ancient"
NAMES = {"Floor": "floor half_floor floor_corner grate hatch", "Edge": "edge edge_corner", "Ramp": "ramp", "Stairs": "stairs",
         "Wall": "wall half_wall low_wall slant corner", "Window": "window", "Door": "door", "Door leaf": "door_leaf", "Archway": "gate",
         "Pillar": "pillar leg beam buttress", "Roof": "roof roof_edge roof_corner skylight", "Dome": "dome", "Bridge": "bridge", "Climbing ladder": "ladder", "Railing": "rail rail_end",
         "Lamp": "lamp wall_light", "Sign": "sign", "Radio dish": "beacon", "Container": "crate"}
PIECES = {piece: title for title, pieces in NAMES.items() for piece in pieces.split()}


def template_of(skin, piece):
    return f"{skin} {piece}".replace("_", " ").capitalize()
