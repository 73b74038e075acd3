"""Mechs and tanks hold a swarm."""

from film import film

film("vehicles", begins=4)
