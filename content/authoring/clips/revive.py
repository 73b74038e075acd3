"""A fallen friend gets up."""

from film import film

film("revive", begins=5)
