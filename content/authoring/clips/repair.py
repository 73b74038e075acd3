"""A burning turret is mended, and fires again."""

from film import film

film("repair", begins=5)
