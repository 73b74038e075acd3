"""What a player wears on the wrist."""

from gunsmith import Gun, export


def intercom():
    """The projector that straddles a cuff, whose middle is the origin."""
    m = Gun("intercom", 256)
    m.hull("-36,40,30,42 -28,50,24,46 26,50,20,46 35,40,24,43", "graphite", 5, 8)
    m.hull("-22,53,29,44 20,53,27,44", "shell", 4, 2)
    m.block((34, 46, 2), (0, -1, 45.6), "glass", .6)
    m.mirrored()
    m.block((1.6, 40, 1), (14, -1, 46.5), "glow")
    m.slots(-12, 35, 4, 7, (2.4, 6))
    return m


export(intercom())
