"""Droids break a nest."""

from film import film

film("nests", begins=4)
