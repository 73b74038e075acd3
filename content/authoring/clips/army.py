"""An army goes where it is sent, seen from above."""

from film import film

film("army", begins=1.5)
