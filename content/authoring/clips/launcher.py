"""Rockets against the largest aliens, as one sees them over the launcher."""

from film import film

film("launcher", begins=5)
