"""The kit for hard things: machines, buildings, stone.

A model is written as a list of shapes, each with a paint by name. Metres, x right, y forward, z up: a place
(x, y, z) here is (x, z, y) in the game.
"""

import math
import random

import bmesh
from mathutils import Euler, Matrix, Vector

from markings import Markings
from paints import TEAL_LIGHT
from shapes import Layer, bevel_sharp, inset, rings_to_mesh, smooth_path


class Model(Markings):
    """A model under construction. `fine` is the size of its smallest visible detail, in metres."""

    def __init__(self, name, fine=0.02, texture=1024, light=TEAL_LIGHT):
        super().__init__(fine)
        self.name, self.texture, self.light = name, texture, light
        self.solid = Layer()
        self.nodes, self.current, self.flip, self.twins = {}, None, False, False
        self.turns = {}
        self.part("Base")

    # ---- limbs

    def part(self, name, pivot=(0, 0, 0), parent=None, flip=False):
        """Following shapes belong to this limb. `flip` mirrors them: build right, get left."""
        pivot = Vector(pivot)
        if flip:
            pivot.x = -pivot.x
        self.nodes.setdefault(name, (pivot, parent))
        self.current, self.flip = list(self.nodes).index(name), flip
        return self

    def spot(self, name, at, parent=None, turn=(0, 0, 0)):
        """A bone without shapes, which tells the game where something is and where it points: a muzzle."""
        self.nodes[name], self.turns[name] = (Vector(at), parent), Euler([math.radians(a) for a in turn])

    def mirrored(self, on=True):
        """While on, every shape also appears on the other side."""
        self.twins = on
        return self

    def put(self, bm, paint, at=(0, 0, 0), turn=(0, 0, 0)):
        """Adds a finished shape; paint is a name, or a function that picks one per face."""
        if callable(paint):
            paint = [paint(f) for f in bm.faces]
        place = Matrix.Translation(at) @ Euler([math.radians(a) for a in turn]).to_matrix().to_4x4()
        bm.verts.index_update()
        points = [place @ v.co for v in bm.verts]
        faces = [[v.index for v in f.verts] for f in bm.faces]
        bm.free()
        for mirror in ([self.flip, not self.flip] if self.twins else [self.flip]):
            if mirror:
                self.solid.add([(-p.x, p.y, p.z) for p in points], [f[::-1] for f in faces], paint, self.current)
            else:
                self.solid.add([tuple(p) for p in points], faces, paint, self.current)

    # ---- solids

    def box(self, size, at=(0, 0, 0), paint="shell", bevel=None, turn=(0, 0, 0), top=(1, 1), lean=(0, 0)):
        """A bevelled box; `top` narrows and `lean` shifts its upper face."""
        bm = bmesh.new()
        bmesh.ops.create_cube(bm, size=1)
        for v in bm.verts:
            up = v.co.z > 0
            v.co = Vector((v.co.x * size[0] * (top[0] if up else 1) + (lean[0] if up else 0),
                           v.co.y * size[1] * (top[1] if up else 1) + (lean[1] if up else 0),
                           v.co.z * size[2]))
        bevel_sharp(bm, self.fine if bevel is None else bevel)
        self.put(bm, paint, at, turn)

    def plate(self, outline, width, at=(0, 0, 0), paint="shell", axis="x", bevel=None, turn=(0, 0, 0),
              slope=0.0, rim=0.0, shape=None):
        """An outline drawn from the side and given a width. Towards each end it falls in by `rim`
        over `slope` metres: the sloped flanks that make armour look like armour. `shape` may move
        each point before the edges are bevelled: to narrow a nose, to bend a wing."""
        along = "xyz".index(axis)
        others = [i for i in range(3) if i != along]

        def ring(place, points):
            out = []
            for p in points:
                q = [place] * 3
                q[others[0]], q[others[1]] = p[0], p[1]
                out.append(q)
            return out
        half, ends = width / 2, inset(outline, rim) if rim else outline
        rings = [ring(-half, ends), ring(half, ends)]
        if slope:
            rings[1:1] = [ring(-half + slope, outline), ring(half - slope, outline)]
        bm = rings_to_mesh(rings)
        for v in bm.verts if shape else ():
            v.co = shape(v.co)
        bevel_sharp(bm, self.fine if bevel is None else bevel)
        self.put(bm, paint, at, turn)

    def lathe(self, profile, at=(0, 0, 0), paint="graphite", axis="y", sides=16, turn=(0, 0, 0)):
        """Turned parts: profile = (radius, place along the axis) pairs."""
        rings = []
        for radius, along in profile:
            ring = []
            for i in range(sides):
                a = (i + 0.5) * math.tau / sides
                u, v = math.cos(a) * radius, math.sin(a) * radius
                ring.append({"x": (along, u, v), "y": (u, along, v), "z": (u, v, along)}[axis])
            rings.append(ring)
        self.put(rings_to_mesh(rings), paint, at, turn)

    def tube(self, radius, length, at=(0, 0, 0), paint="graphite", axis="y", sides=16, bevel=None, turn=(0, 0, 0)):
        b, h = min(self.fine if bevel is None else bevel, radius * 0.4, length * 0.4), length / 2
        self.lathe([(radius - b, -h), (radius, -h + b), (radius, h - b), (radius - b, h)],
                   at, paint, axis, sides, turn)

    def muzzle(self, radius, length, at, paint="graphite", sides=16, axis="y", hole=0.62):
        """A tube with a real bore at its far end."""
        h, r, b = length / 2, radius, radius * 0.12
        self.lathe([(r - b, -h), (r, -h + b), (r, h - b), (r - b, h), (r * hole, h),
                    (r * hole * 0.9, h - radius * 1.6)],
                   at, paint, axis, sides)

    def strut(self, a, b, radius, paint="steel", sides=8):
        """A rod between two points: pistons, braces, antennas."""
        a, b = Vector(a), Vector(b)
        aim = (b - a).to_track_quat("Z", "Y")
        rings = [[p + aim @ Vector((math.cos(i * math.tau / sides) * radius, math.sin(i * math.tau / sides) * radius,
                                    0))
                  for i in range(sides)] for p in (a, b)]
        self.put(rings_to_mesh(rings), paint)

    def piston(self, a, b, radius):
        a, b = Vector(a), Vector(b)
        self.strut(a, a.lerp(b, 0.58), radius, "graphite")
        self.strut(a.lerp(b, 0.5), b, radius * 0.6, "steel")

    def hose(self, points, radius, paint="rubber", steps=5, sides=7, rib=0.14):
        """A ribbed hose along a curve."""
        path, rings = smooth_path(points, steps), []
        for i, p in enumerate(path):
            along = path[min(i + 1, len(path) - 1)] - path[max(i - 1, 0)]
            aim, r = along.to_track_quat("Z", "Y"), radius * (1 + rib * (1 if i % 2 else -1))
            rings.append([p + aim @ Vector((math.cos(k * math.tau / sides) * r, math.sin(k * math.tau / sides) * r, 0))
                          for k in range(sides)])
        self.put(rings_to_mesh(rings), paint)

    def joint(self, radius, width, at, axis="x", paint="graphite", cap="steel", sides=12):
        """A visible hinge: a drum with a smaller cap on each end."""
        self.tube(radius, width, at, paint, axis, sides, bevel=radius * 0.15)
        self.tube(radius * 0.55, width * 1.12, at, cap, axis, 8, bevel=radius * 0.08)

    def vent(self, size, at, turn=(0, 0, 0), slats=4, frame="graphite", slat="grey"):
        """A framed opening with slanted slats; size = width, depth, height, facing forward (y)."""
        w, d, h = size
        self.box((w, d * 0.5, h), at, "hole", 0, turn)
        spin = Euler([math.radians(a) for a in turn]).to_matrix()
        edge = min(w, h) * 0.09
        for dx, dz, sw, sh in ((0, h / 2, w + edge, edge), (0, -h / 2, w + edge, edge), (w / 2, 0, edge, h),
                               (-w / 2, 0, edge, h)):
            self.box((sw, d, sh), Vector(at) + spin @ Vector((dx, 0, dz)), frame, 0, turn)
        for i in range(slats):
            up = (i + 0.5) / slats * h - h / 2
            self.box((w - edge, d * 0.8, h / slats * 0.34), Vector(at) + spin @ Vector((0, 0, up)), slat, 0,
                     (turn[0] - 28, turn[1], turn[2]))

    def lamp(self, size, at, turn=(0, 0, 0), frame="graphite"):
        """A lit strip in a frame; size = width, depth, height, facing forward (y)."""
        w, d, h = size
        edge = min(w, h) * 0.45
        self.box((w + edge, d, h + edge), at, frame, min(self.fine, edge) * 0.5, turn)
        self.box((w, d * 1.12, h), at, "glow", 0, turn)

    def rock(self, size, at=(0, 0, 0), seed=1, paint="rock", points=26, bevel=0.06, turn=(0, 0, 0)):
        """Chipped stone: the hull of scattered points, flat below, edges worn off."""
        dice, bm = random.Random(seed), bmesh.new()
        for _ in range(points):
            p = Vector([dice.gauss(0, 1) for _ in range(3)]).normalized()
            p = Vector([math.copysign(abs(c) ** 0.62, c) for c in p]) * dice.uniform(0.85, 1)
            bm.verts.new((p.x * size[0] / 2, p.y * size[1] / 2, max(p.z, -0.55) * size[2] / 2))
        hull = bmesh.ops.convex_hull(bm, input=bm.verts)
        bmesh.ops.delete(bm, geom=[v for v in bm.verts if not v.link_faces], context="VERTS")
        bmesh.ops.dissolve_limit(bm, angle_limit=0.30, verts=bm.verts, edges=bm.edges)
        bevel_sharp(bm, min(size) * bevel, above=0.2)
        self.put(bm, paint, at, turn)

    def mesa(self, size, at=(0, 0, 0), seed=1, columns=9):
        """Sandstone: broken pillars leaning on one another, the tallest in the middle.
        The bands of colour come from the bake and run level through all of them."""
        dice = random.Random(seed)
        for i in range(columns):
            far = 0 if i == 0 else dice.uniform(.50, .72)
            angle = i * math.tau / max(1, columns - 1) + dice.uniform(-.25, .25)
            wide = (.62 if i == 0 else dice.uniform(.34, .50)) * min(size[0], size[1])
            tall = size[2] * (1 if i == 0 else dice.choice((.35, .55, .72, .86)) * dice.uniform(.9, 1.1))
            self.pillar(wide, tall, (at[0] + math.cos(angle) * far * size[0] / 2,
                                     at[1] + math.sin(angle) * far * size[1] / 2, at[2]), dice,
                        stretch=(size[0] / size[1]) ** .5 if i == 0 else 1)

    def pillar(self, wide, tall, at, dice, corners=7, stretch=1.0):
        shape = [(k * math.tau / corners + dice.uniform(-.28, .28), dice.uniform(.80, 1.08)) for k in range(corners)]

        def ring(z, scale, rough=.03):
            half = scale * wide / 2
            return [(math.cos(a) * r * half * stretch * dice.uniform(1 - rough, 1 + rough),
                     math.sin(a) * r * half * dice.uniform(1 - rough, 1 + rough),
                     z + dice.uniform(-.05, .05) * min(wide, tall)) for a, r in shape]
        ledge = dice.uniform(.42, .70)
        bm = rings_to_mesh([ring(-.1 * tall, 1.12), ring(tall * .16, 1.04), ring(tall * ledge, .98),
                            ring(tall * (ledge + .05), .88),
                            ring(tall * .93, .84), ring(tall, .70, .08)])
        bevel_sharp(bm, wide * .022, above=0.38)
        self.put(bm, dice.choice(["rock", "rock", "rock pale"]), at)

    def crystal(self, radius, height, at, turn=(0, 0, 0), sides=6, seed=0):
        """A prism with a slanted point; every facet has its own tone, as if light moved inside."""
        dice = random.Random(seed)
        tip = Vector((dice.uniform(-.35, .35) * radius, dice.uniform(-.35, .35) * radius, height))
        wobble = [dice.uniform(0.80, 1.14) for _ in range(sides)]

        def ring(r, z, drift=0.0):
            return [Vector((math.cos(i * math.tau / sides) * r * wobble[i],
                            math.sin(i * math.tau / sides) * r * wobble[i],
                            z + math.cos(i * math.tau / sides + seed) * r * drift)) for i in range(sides)]
        bm = rings_to_mesh([ring(radius * 0.70, 0), ring(radius * .9, height * .30, .5),
                            ring(radius, height * 0.66, 0.6),
                            [tip + p * 0.10 for p in ring(radius, 0)]])
        bevel_sharp(bm, radius * 0.045, above=0.2)
        tones = ["crystal", "crystal dark", "crystal", "crystal pale", "crystal dark", "crystal"]
        self.put(bm, lambda face: "crystal pale" if face.calc_area() < radius * height * .06 else dice.choice(tones),
                 at, turn)
