"""What a biome's table is made of. Props are names of templates; one that is listed twice comes twice as often."""

from dataclasses import dataclass, field
from typing import Callable

from regions import EVERYWHERE, Region


@dataclass
class Cliffs:
    """A row of rocks along all walls of the ground, each stretched to the wall's height."""
    props: list
    # Where on the wall they stand, from 0 at its foot to 1 at its top; and up to where they reach.
    stands: float = .5
    reaches: tuple = (.95, 1.15)
    width: tuple = (.9, 1.3)
    # 1 lets them touch; less lets them overlap, more leaves gaps.
    spacing: float = .7
    # Gentler and lower walls stay bare.
    steeper: float = 48
    higher: float = 2
    # They turn their +z away from the wall, give or take so many degrees.
    turns: float = 180
    where: Region = EVERYWHERE


@dataclass
class Scatter:
    """Props strewn over the ground. Solid ones keep out of lanes, and all out of each other."""
    props: list
    # On 1,000 square metres of where they may stand.
    density: float
    scale: tuple = (.8, 1.3)
    slopes: tuple = (0, 30)
    # Names of the layers on which they stand; none is all.
    on: tuple = ()
    # Only at the feet of walls and banks.
    in_hollows: bool = False
    # They grow in patches so many metres wide, and each stands with up to so many smaller ones.
    patches: float = 0
    company: int = 0
    leans: float = .5
    # Metres, at a scale of 1.
    sinks: float = .05
    # The layer that gathers around their feet.
    drift: str = None
    where: Region = EVERYWHERE
    # The turns between which they are drawn.
    turns: tuple = (0, 360)


@dataclass
class Horizon:
    """Mountains in a ring around the level, whose feet lie between two distances from its edge."""
    props: list
    count: int
    distance: tuple = (50, 220)
    scale: tuple = (1, 1.6)


@dataclass
class Biome:
    # A file in content/materials whose look is "Ground", and names for its layers. The first lies everywhere.
    material: str
    layers: tuple
    # What `Level.light` does unless a level says otherwise.
    light: dict
    # The calm piece, and that for combat.
    music: tuple
    cliffs: list = field(default_factory=list)
    scatter: list = field(default_factory=list)
    horizon: list = field(default_factory=list)
    # Metres to which the wind heaps sand against the feet of its cliffs.
    banks: float = 0
    # Paints a `Ground` as all levels of the biome are painted, when a level calls `level.weather_ground()`.
    weathering: Callable = lambda ground: None
