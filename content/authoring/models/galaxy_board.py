"""The board of the galaxy: the ground of planets in five states, the rings around them, and the projector's light.

One unit is the radius of a cell, or of a planet; the board lies in the plane of x and y. Three paints: "Line" is a clear
colour, "Light" adds to what is behind, and "Face" darkens it, so that lines stay clear before the stars.
"""

import math

import numpy as np

from forms import Form, clear_scene, write_glb

TEAL, ALIEN, AMBER, WHITE, GREY = (.028, .75, .53), (.91, .20, .82), (1.0, .62, .05), (.9, .91, .87), (.16, .22, .27)
HEX = [math.radians(30 + 60 * corner) for corner in range(6)]


def hexagon(radius, height=0.0):
    return [(math.cos(a) * radius, math.sin(a) * radius, height) for a in HEX]


def tone(colour, share):
    return tuple(np.multiply(colour, share))


class Board(Form):
    def __init__(self, name):
        super().__init__(name, "fine")
        self.name = name

    def plate(self, paint, outline, height, colour):
        """Flat, seen from above; the outline runs to the left."""
        self.face(paint, [(x, y, height) for x, y, *_ in outline], colour)

    def band(self, paint, outer, inner, colours):
        """Between two rings of places."""
        count = len(outer)
        self.add(paint, [*outer, *inner], [(i, (i + 1) % count, count + (i + 1) % count, count + i) for i in range(count)],
                 [colours[0]] * count + [colours[1]] * count)

    def bar(self, a, b, width, height, colour, paint="Line"):
        (ax, ay), (bx, by) = a, b
        far = math.hypot(bx - ax, by - ay)
        u, v = (by - ay) / far * width / 2, (ax - bx) / far * width / 2
        self.plate(paint, [(ax + u, ay + v), (bx + u, by + v), (bx - u, by - v), (ax - u, ay - v)], height, colour)

    def write(self):
        clear_scene()
        self.stand(self.name)
        write_glb(self.name)


def inside(point, radius):
    """Of a hexagon that stands on a corner."""
    x, y = abs(point[0]), abs(point[1])
    return x <= radius * math.sqrt(3) / 2 and x / math.sqrt(3) + y <= radius


def hatch(cell, radius, step, width, height, colour, keep=lambda x: True):
    """Slanted lines, cut off at the edge."""
    for number in range(-12, 13):
        line = [(t * .6 + number * step, t) for t in np.linspace(-1, 1, 101)]
        within = [p for p in line if inside(p, radius) and keep(p[0])]
        if len(within) > 6:
            cell.bar(within[0], within[-1], width, height, colour)


def ground(state):
    """Four cells in the shape of a diamond. Each state has its own pattern, so that nobody needs to tell colours apart."""
    s = Board(f"galaxy_ground_{state}")
    for place in ((-math.sqrt(3) / 2, 0, 0), (math.sqrt(3) / 2, 0, 0), (0, 1.5, 0), (0, -1.5, 0)):
        with s.placed(place):
            cell(s, state)
    s.write()


def cell(s, state):
    colour = {"held": TEAL, "open": WHITE, "locked": GREY, "enemy": ALIEN, "contested": AMBER}[state]
    face = {"held": tone(TEAL, .16), "open": (.02, .035, .05), "locked": (.006, .009, .014), "enemy": (.035, .004, .045),
            "contested": (.05, .022, .004)}[state]
    size, top = .95, .10
    s.plate("Face", hexagon(size), 0, face)
    wide = {"held": .13, "open": .075, "locked": .035, "enemy": .09, "contested": .10}[state]
    if state == "open":    # open corners: it can be entered
        for one, other in zip(hexagon(size), hexagon(size)[1:] + hexagon(size)[:1]):
            one, other = np.array(one[:2]), np.array(other[:2])
            for a, b in ((one, one + (other - one) * .30), (other, other + (one - other) * .30)):
                s.bar(a * .955, b * .955, wide, top, colour)
        s.band("Line", hexagon(.30, top), hexagon(.20, top), [tone(colour, .8)] * 2)
    else:
        s.band("Line", hexagon(size, top), hexagon(size - wide, top), [colour, tone(colour, .9)])
        s.band("Line", hexagon(size, 0), hexagon(size, top), [tone(colour, .35)] * 2)
    if state == "held":
        s.band("Line", hexagon(.70, top * .6), hexagon(.0, top * .6), [tone(TEAL, .34), tone(TEAL, .20)])
    if state == "locked":
        for x in (-.2, 0, .2):
            s.bar((x, -.16), (x, .16), .07, top * .6, tone(GREY, 1.2))
    if state == "enemy":
        hatch(s, size - wide, .30, .07, top * .6, tone(ALIEN, .30))
        for one, other in zip(hexagon(size - wide), hexagon(size - wide)[1:] + hexagon(size - wide)[:1]):
            one, other = np.array(one[:2]), np.array(other[:2])
            for share in (.2, .5, .8):    # teeth that point inwards
                foot, along = one + (other - one) * share, (other - one) * .10
                s.plate("Line", [foot - along, foot + along, foot * (.80 if share == .5 else .86)][::-1], top, ALIEN)
    if state == "contested":
        half = [p for p in hexagon(.74) if p[0] <= .01]
        half = sorted(half, key=lambda p: math.atan2(p[1], p[0] - .05) % math.tau)
        s.plate("Line", half, top * .6, tone(AMBER, .75))
        hatch(s, size - wide - .03, .27, .055, top * .6, tone(AMBER, .6), lambda x: x > .06)


def arc(s, start, end, radii, colour, high=.035):
    """A piece of a ring, as a share of its round from the top to the right; bright above, darker at its sides."""
    steps = max(2, int((end - start) * 64))
    angles = [math.pi / 2 - math.tau * (start + (end - start) * i / steps) for i in range(steps + 1)]

    def row(radius, height):
        return [(math.cos(a) * radius, math.sin(a) * radius, height) for a in angles]
    inner, outer = radii
    rows = [row(inner, -high), row(inner + .012, high), row(outer - .012, high), row(outer, -high)]
    faces = []
    for r in range(3):
        faces += [(r * (steps + 1) + i, r * (steps + 1) + i + 1, (r + 1) * (steps + 1) + i + 1, (r + 1) * (steps + 1) + i) for i in range(steps)]
    count = steps + 1
    s.add("Line", np.concatenate(rows), [face[::-1] for face in faces] + faces, [tone(colour, .45)] * count + [colour] * count * 2 + [tone(colour, .45)] * count,
          places=[(i / steps, .5) for i in range(count)] * 4)


def barbs(s):
    """Thorns that lean forward: no smooth line anywhere."""
    count = 30
    for number in range(count):
        share = (number + .5) / count
        a = math.pi / 2 + math.tau * share

        def at(turn, radius, height=0.0):
            return math.cos(a + turn) * radius, math.sin(a + turn) * radius, height
        points = [at(.075, 1.33), at(-.062, 1.34), at(-.10, 1.56), at(.0, 1.39, .035), at(.0, 1.39, -.035)]
        s.add("Line", points, [(0, 1, 3), (1, 2, 3), (2, 0, 3), (1, 0, 4), (2, 1, 4), (0, 2, 4)],
              [tone(ALIEN, .55), tone(ALIEN, .8), ALIEN, tone(ALIEN, 1.0), tone(ALIEN, .5)], places=[(share, .5)] * 5)


def rings():
    """Two whole ones around a planet of radius one, which show only their shares: `u` runs along what is drawn of each, from
    the top, ours to the right and theirs to the left. The third model marks where they meet."""
    s = Board("galaxy_ring_own")
    arc(s, 0, 1, (1.33, 1.43), TEAL, .028)
    s.write()
    s = Board("galaxy_ring_alien")
    barbs(s)
    s.write()
    s = Board("galaxy_ring_end")
    arc(s, -.0045, .0045, (1.24, 1.62), WHITE, .05)
    s.write()


def projector():
    """Light that rises from the lens, one unit high and wide: a low mist, and threads that thin out on their way."""
    s = Board("galaxy_mist")
    dice, sides = np.random.default_rng(4), 28
    for level in range(5):    # stacked discs that fade to their rims: from no side has it an edge
        high = level / 5
        radius, bright = .30 + .45 * high, .34 * (1 - high) ** 2.2
        rings = [(share * radius, (1 - share ** 1.5) ** 2 * bright) for share in (.02, .2, .4, .6, .8, 1)]
        points = [(math.cos(t) * r, math.sin(t) * r, high * .6) for r, _ in rings for t in np.linspace(0, math.tau, sides, endpoint=False)]
        faces = [(r * sides + i, (r + 1) * sides + i, (r + 1) * sides + (i + 1) % sides, r * sides + (i + 1) % sides) for r in range(5) for i in range(sides)]
        s.add("Light", points, faces, [tone((.06, .46, .60), light * .7) for _, light in rings for _ in range(sides)])
    s.write()
    s = Board("galaxy_threads")
    for _ in range(44):
        turn, out, high = dice.random() * math.tau, dice.random() ** .5, .45 + .55 * dice.random()
        way = np.array((math.cos(turn), math.sin(turn), 0))
        foot, top = way * .19 * out, way * (.19 + .62 * high) * out + (0, 0, high)
        bright = .02 + dice.random() ** 4 * .30
        ring = [(math.cos(a) * .0028, math.sin(a) * .0028, 0) for a in (0, 2.1, 4.2)]
        levels = [(0, 1), (.35, .55), (.7, .18), (1, 0)]
        s.add("Light", [foot + (top - foot) * share + p for share, _ in levels for p in ring],
              [(3 * r + i, 3 * r + (i + 1) % 3, 3 * r + 3 + (i + 1) % 3, 3 * r + 3 + i) for r in range(3) for i in range(3)],
              [tone((.08, .62, .74), bright * light) for _, light in levels for _ in ring])
    s.write()


for state in ("held", "open", "locked", "enemy", "contested"):
    ground(state)
rings()
projector()
