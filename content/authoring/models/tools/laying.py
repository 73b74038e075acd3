"""Lays flat outlines onto shapes, and cuts them where these bend."""

from mathutils import Vector
from mathutils.bvhtree import BVHTree
from mathutils.geometry import tessellate_polygon

from markings import SIDES


class Shapes:
    def __init__(self, solid):
        self.faces = [[Vector(solid.points[corner]) for corner in face] for face in solid.faces]
        self.tree = BVHTree.FromPolygons(solid.points, solid.faces)

    def seen_at(self, side, place):
        """The number of the face that one sees there from that side, or none."""
        facing, u, v = SIDES[side]
        start = Vector(facing) * 100
        start[u], start[v] = place
        return self.tree.ray_cast(start, -Vector(facing))[2]

    def lay(self, side, outline):
        """The parts of an outline that are seen from that side, each with the number and the normal of its face."""
        middle = sum(outline, Vector((0, 0))) / len(outline)
        seen = {self.seen_at(side, corner.lerp(middle, .01)) for corner in outline}
        for number in seen - {None} if len(seen) == 1 else range(len(self.faces)):
            normal, flat = normal_of(self.faces[number]), [flattened(side, corner) for corner in self.faces[number]]
            if normal.dot(Vector(SIDES[side][0])) < .25 or are_apart(outline, flat):
                continue
            for part in [outline] if len(seen) == 1 else common_parts(outline, flat):
                centre = sum(part, Vector((0, 0))) / len(part)
                if number in {self.seen_at(side, corner.lerp(centre, .05)) for corner in [*part, centre]}:
                    yield number, normal, part

    def raised(self, side, place, number):
        """Where a place of the picture lies on the plane of a face."""
        facing, u, v = SIDES[side]
        spot, facing, normal = Vector((0, 0, 0)), Vector(facing), normal_of(self.faces[number])
        spot[u], spot[v] = place
        return spot + facing * ((self.faces[number][0] - spot).dot(normal) / facing.dot(normal))


def flattened(side, spot):
    _, u, v = SIDES[side]
    return Vector((spot[u], spot[v]))


def normal_of(corners):
    first = corners[0]
    return sum(((a - first).cross(b - first) for a, b in zip(corners[1:], corners[2:])), Vector((0, 0, 0))).normalized()


def are_apart(one, other):
    return any(min(corner[axis] for corner in a) >= max(corner[axis] for corner in b)
               for a, b in ((one, other), (other, one)) for axis in (0, 1))


def area_of(outline):
    return sum(a.cross(b) for a, b in zip(outline, outline[1:] + outline[:1])) / 2


def tidied(outline):
    """Counterclockwise, and without corners that come twice."""
    corners = [Vector(corner) for corner in outline]
    corners = [corner for corner, before in zip(corners, corners[-1:] + corners) if (corner - before).length > 1e-6]
    return corners if area_of(corners) > 0 else corners[::-1]


def common_parts(outline, face):
    """What an outline without dents shares with a face, which may have some."""
    face = tidied(face)
    has_dents = any((b - a).cross(c - b) < -1e-9 for a, b, c in zip(face, face[1:] + face[:1], face[2:] + face[:2]))
    triangles = tessellate_polygon([[corner.to_3d() for corner in face]]) if has_dents else []
    for shape in [tidied(face[corner] for corner in corners) for corners in triangles] or [face]:
        part = outline
        for a, b in zip(shape, shape[1:] + shape[:1]):
            part = left_of(a, b, part)
        part = tidied(part)
        if area_of(part) > 1e-5:
            yield part


def left_of(a, b, outline):
    kept = []
    for corner, following in zip(outline, outline[1:] + outline[:1]):
        here, there = (b - a).cross(corner - a), (b - a).cross(following - a)
        if here >= 0:
            kept.append(corner)
        if here * there < 0:
            kept.append(corner.lerp(following, here / (here - there)))
    return kept
