"""The paints of everything that people have built, and of stone and crystal."""

from collections import namedtuple

Paint = namedtuple("Paint", "colour rough metal wear slot")
BODY, ACCENT, GLOW, CRYSTAL, COOL_GLOW = range(5)

TEAL = (0.0, 0.36, 0.33)
TEAL_LIGHT, WARM_LIGHT, BLUE_LIGHT = (0.10, 1.0, 0.86), (1.0, 0.62, 0.28), (0.16, 0.42, 1.0)
COOL_LIGHT = (0.45, 0.76, 1.0)

PAINTS = {
    "shell":    Paint((0.60, 0.585, 0.54), 0.42, 0.0, 0.5, BODY),    # off-white armour
    "shell dim": Paint((0.40, 0.395, 0.375), 0.46, 0.0, 0.5, BODY),  # the same, for panels within panels
    "grey":     Paint((0.20, 0.21, 0.225), 0.50, 0.0, 0.6, BODY),     # second tone, large calm areas
    "deck":     Paint((0.085, 0.09, 0.10), 0.33, 0.0, 0.35, BODY),   # floors: dark and a little polished
    "graphite": Paint((0.050, 0.055, 0.063), 0.52, 0.1, 0.8, BODY),  # frames, joints
    "rubber":   Paint((0.018, 0.019, 0.021), 0.80, 0.0, 0.2, BODY),  # hoses, grips, treads
    "steel":    Paint((0.40, 0.41, 0.43), 0.30, 1.0, 0.5, BODY),     # pistons, barrels
    "glass":    Paint((0.010, 0.016, 0.020), 0.08, 0.0, 0.0, BODY),
    "hole":     Paint((0.006, 0.007, 0.008), 0.90, 0.0, 0.0, BODY),
    "caution":  Paint((0.62, 0.30, 0.03), 0.50, 0.0, 0.5, BODY),     # hangar markings only
    "rock":     Paint((0.46, 0.20, 0.080), 0.92, 0.0, 0.6, BODY),
    "rock pale": Paint((0.58, 0.30, 0.135), 0.92, 0.0, 0.6, BODY),
    "rock dark": Paint((0.30, 0.115, 0.052), 0.92, 0.0, 0.6, BODY),
    "crystal":  Paint((0.012, 0.055, 0.42), 0.08, 0.0, 1.0, CRYSTAL),
    "crystal dark": Paint((0.006, 0.020, 0.20), 0.08, 0.0, 1.0, CRYSTAL),
    "crystal pale": Paint((0.07, 0.30, 0.95), 0.08, 0.0, 1.0, CRYSTAL),
    "accent":   Paint((0.92, 0.92, 0.92), 0.40, 0.0, 0.2, ACCENT),
    "glow":     Paint((1, 1, 1), 0.5, 0.0, 0.0, GLOW),
    "cool glow": Paint((1, 1, 1), 0.5, 0.0, 0.0, COOL_GLOW),         # the second light of rooms
}
