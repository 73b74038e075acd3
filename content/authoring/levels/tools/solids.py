"""How much room there is above the ground between all that is solid: below a roof, or none in the middle of a wall."""

import functools
import itertools

import numpy as np

import templates

# Whatever ends so little above the ground is no more than a sill.
SILL = .12
# What grows is so thick.
STALK = [(0, 0), (.15, 0), (-.15, 0), (0, .15), (0, -.15)]
BOX = np.array(list(itertools.product((-.5, .5), repeat=3)))
# Two triangles below, and two above. Nobody looks at its sides from there.
LID_AND_BOTTOM = np.array([(0, 4, 5), (0, 5, 1), (2, 3, 7), (2, 7, 6)])


class Solids:
    def __init__(self, ground):
        self.ground, self.meshes = ground, []
        # Until somebody asks, they may still be moved.
        self.new = []

    def add(self, thing):
        self.new.append(thing)

    def _place_new(self):
        for thing in self.new:
            if len(mesh := placed(thing, self.ground)):
                self.meshes.append((mesh, *mesh[..., ::2].min((0, 1)), *mesh[..., ::2].max((0, 1))))
        self.new.clear()

    def room(self, x, z):
        """For each place, the metres up to what is solid above; 0 inside of it."""
        self._place_new()
        return np.min([self._room_at(np.add(x, east), np.add(z, north)) for east, north in STALK], 0)

    def _room_at(self, x, z):
        floor = self.ground.height(x, z) + SILL
        room, is_inside = np.full(x.shape, np.inf), np.zeros(x.shape, bool)
        for mesh, west, south, east, north in self.meshes:
            near = np.flatnonzero((x > west) & (x < east) & (z > south) & (z < north))
            for some in np.array_split(near, len(near) // 200 + 1):
                above, contains = lowest_above(mesh, x[some], z[some], floor[some])
                room[some] = np.minimum(room[some], above + SILL)
                is_inside[some] |= contains
        return np.where(is_inside, 0, room)


def lowest_above(mesh, x, z, floor):
    """For each place, how far above its floor the mesh begins, and whether the floor lies inside: then it leaves the mesh
    upwards there, or more often than it enters, since a rock is made of blocks that reach into each other."""
    a, b, c = mesh[:, 0], mesh[:, 1], mesh[:, 2]
    area = cross(b - a, c - a)
    at = np.stack([x, 0 * x, z], 1)[:, None]
    with np.errstate(divide="ignore", invalid="ignore"):
        to_b, to_c = cross(at - a, c - a) / area, cross(b - a, at - a) / area
        above = a[:, 1] + to_b * (b - a)[:, 1] + to_c * (c - a)[:, 1] - floor[:, None]
    above = np.where((to_b >= 0) & (to_c >= 0) & (to_b + to_c <= 1) & (above > 0), above, np.inf)
    lowest = above.argmin(1)
    leaves = np.where(np.isfinite(above), -np.sign(area), 0)
    first = np.arange(len(x)), lowest
    return above[first], (leaves[first] > 0) | (leaves.sum(1) > 0)


def cross(one, other):
    """Seen from above."""
    return one[..., 0] * other[..., 2] - one[..., 2] * other[..., 0]


def placed(thing, ground):
    """The triangles of all its colliders, where it stands."""
    mesh = colliders(thing.template)
    return mesh * np.broadcast_to(thing.scale, 3) @ turning(thing.rotation(ground)).T + thing.position(ground)


@functools.cache
def colliders(name):
    return np.concatenate([np.empty((0, 3, 3)), *colliders_of(templates.template(name))])


def colliders_of(thing):
    for name, fields in thing["components"].items():
        if name.startswith("MeshCollider") and "mesh" in fields:
            yield triangles(fields["mesh"])
        elif name.startswith("BoxCollider") and not fields.get("trigger"):
            yield (BOX * fields.get("size", 1) + fields.get("centre", 0))[LID_AND_BOTTOM]
    for child in thing["children"]:
        if child.get("active", True):
            for mesh in colliders_of(child):
                yield mesh * child.get("scale", 1) @ turning(child.get("rotation", (0, 0, 0))).T + child.get("position", 0)


@functools.cache
def triangles(model):
    """The finest ones of a model, which faces north as in the game."""
    text, numbers = templates.model(model)

    def table(number, kind, width):
        known = text["accessors"][number]
        view = text["bufferViews"][known["bufferView"]]
        return np.frombuffer(numbers, kind, known["count"] * width, view.get("byteOffset", 0) + known.get("byteOffset", 0))
    parts = []
    finest = [node["mesh"] for node in text["nodes"] if "mesh" in node and "_LOD" not in node["name"]]
    for part in [part for mesh in finest for part in text["meshes"][mesh]["primitives"]]:
        points = table(part["attributes"]["POSITION"], np.float32, 3).reshape(-1, 3) * (-1, 1, 1)
        corners = table(part["indices"], {5121: np.uint8, 5123: np.uint16, 5125: np.uint32}[text["accessors"][part["indices"]]["componentType"]], 1)
        # Mirrored, they would be seen from inside.
        parts.append(points[corners.reshape(-1, 3)[:, ::-1]])
    return np.concatenate(parts)


def turning(angles):
    """The matrix of (pitch, yaw, roll) in degrees."""
    pitch, yaw, roll = np.radians(angles)
    return about(1, yaw) @ about(0, pitch) @ about(2, roll)


def about(axis, angle):
    one, other = (axis + 1) % 3, (axis + 2) % 3
    matrix = np.eye(3)
    matrix[one, one] = matrix[other, other] = np.cos(angle)
    matrix[one, other], matrix[other, one] = -np.sin(angle), np.sin(angle)
    return matrix
