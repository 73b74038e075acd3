"""Two tusks of ice that lean against each other over a way, among the towers from which they came. One looks into them: they
are pale where they are thin, and deep blue where they are not, and white seams run through all of it."""

import bmesh
import numpy as np
from mathutils import Matrix, Vector

from drifts import fallen_off, heaped
from frost import Sculpture, hull_of, placed, ramp
from noise import clouds

WHITE = (1, 1, 1)
DEEP = [(.012, .07, .19), (.03, .2, .42), (.12, .46, .7), (.42, .8, .95), (.85, 1, 1)]
# Where each piece of the tusks begins and ends, and how wide and deep it is.
TUSKS = [((-17.4, 0, -8), (-14.8, 0, 14.6), (11.8, 9.6)), ((-15.6, -.3, 4.4), (-8.6, -.8, 23), (7.6, 6.6)), ((-11.7, .1, 14), (-1.6, .2, 27.4), (5.8, 5.4)),
         ((-6.8, -.2, 20), (6.4, -.7, 32.5), (4.2, 4)), ((16.8, 0, -8), (14.8, .1, 12.4), (10.4, 8.8)), ((15, .2, 4), (9.4, .6, 20.2), (6.8, 6)),
         ((12, .1, 12), (3.6, .3, 23.8), (5, 4.8)), ((7.8, .4, 18.4), (-2.6, .6, 24.6), (3.6, 3.6))]
# What stands around them: the place, the size, and how it leans.
TOWERS = [((-22.4, -1), (6.4, 5.6, 22), (3, 7, 20)), ((-22.8, 4.6), (5, 4.6, 15), (-6, -4, 50)), ((-19.6, -6.4), (4.6, 4, 12.4), (8, 4, 10)), ((-24.6, -4.6), (3.6, 3.4, 10), (4, -9, 70)),
          ((21.4, .8), (5.8, 5.4, 18), (-4, -6, 35)), ((18.8, -6), (4.4, 3.8, 11.4), (9, -3, 0)), ((23, 4.2), (4.2, 4, 11), (-5, 6, 15)), ((17.8, 6.2), (3.6, 3.4, 9), (-8, -5, 60)),
          ((-13.6, -7.4), (2.4, 2.2, 6), (14, 8, 30)), ((13.4, -6.4), (2, 1.8, 5.4), (12, -10, 5))]
# Where the seams lie: which way they look, how far from the origin, and how thick they are.
SEAMS = [(Vector(way).normalized(), far, thick) for way, far, thick in (
    ((.35, .2, 1), 4.2, .07), ((.3, .25, 1), 10.6, .13), ((.25, -.2, 1), 17.4, .09), ((-1, .4, .7), 2.4, .05))]


def aged(place, light):
    """The colour of ice that lets so much light through. Far below it has been pressed longest, and is the darkest."""
    return ramp(DEEP, light * (.62 + .5 * min(max(place.z / 24, 0), 1)))


def seamed(bm):
    """Cuts its faces along the seams."""
    for way, far, thick in SEAMS:
        for side in (far, far + thick):
            bmesh.ops.bisect_plane(bm, geom=bm.verts[:] + bm.edges[:] + bm.faces[:], plane_co=way * side, plane_no=way)


def is_seam(place):
    return any(0 < way.dot(place) - far < thick for way, far, thick in SEAMS)


class Gate:
    def __init__(self):
        self.near, self.far, self.solid = Sculpture("ice_gate"), Sculpture("ice_gate"), Sculpture("ice_gate_solid")
        self.dice, self.blocks = self.near.any, []

    def is_hidden(self, corners, block):
        return any(all(all((corner - at).dot(way) < 0 for at, way in sides) for corner in corners) for other, _, sides in self.blocks if other is not block)

    def stand(self):
        for block, rim, _ in self.blocks:
            self.ice(block, rim)

    def add(self, bm, rim):
        bm.normal_update()
        self.blocks.append((bm, rim, [(face.calc_center_median(), face.normal.copy()) for face in bm.faces]))

    def ice(self, bm, rim):
        """A convex block. Each of its faces is pale along its edges, where light comes through, and dark in its middle."""
        for face in bm.faces:
            corners, middle, normal = [corner.co.copy() for corner in face.verts], face.calc_center_median(), face.normal
            if normal.z < -.97 or self.is_hidden(corners, bm):
                continue
            reach = min((a - middle).cross(b - a).length / max((b - a).length, 1e-6) for a, b in zip(corners, corners[1:] + corners[:1]))
            tone, lit = self.dice(.85, 1.15), .16 * normal.z
            rings = [(0, .95 + lit)]
            if reach > rim * .5:
                rings += [(min(rim * .14, reach * .3) / reach, .72 + lit), (min(rim, reach * .62) / reach, .3 + lit)]
            self._face([[corner.lerp(middle, share) for corner in corners] for share, _ in rings], [light for _, light in rings], tone)
            self._far_face(corners, [corner.lerp(middle, max(rings[-1][0], .2)) for corner in corners], (1 + lit, rings[-1][1]), tone)
            if normal.z > .35 and reach > .5:
                self.snow(corners, normal)
        bmesh.ops.remove_doubles(bm, verts=bm.verts, dist=rim * 1.6)
        plain = hull_of([corner.co for corner in bm.verts])
        self.solid.add("Ice", [corner.co for corner in plain.verts], [[corner.index for corner in face.verts] for face in plain.faces], (1, 1, 1))
        plain.free()

    def _face(self, rings, lights, tone):
        mesh = bmesh.new()
        light = mesh.verts.layers.float.new("light")
        rows = [[mesh.verts.new(corner) for corner in ring] for ring in rings]
        for row, value in zip(rows, lights):
            for corner in row:
                corner[light] = value
        edge = [mesh.faces.new((outer[number - 1], outer[number], inner[number], inner[number - 1]))
                for outer, inner in zip(rows, rows[1:]) for number in range(len(outer))][:len(rows[0])]
        for face in edge:
            face.material_index = 1
        mesh.faces.new(rows[-1])
        seamed(mesh)
        for face in mesh.faces:
            white = is_seam(face.calc_center_median())
            colours = [np.array((.8, .95, 1)) if white else aged(corner.co, corner[light]) * tone for corner in face.verts]
            self.near.add("Rim" if face.material_index else "Ice", [corner.co.copy() for corner in face.verts], [range(len(face.verts))], colours)
        mesh.free()

    def _far_face(self, outer, inner, lights, tone):
        """From afar, a wide edge is all that one sees of its depth."""
        count = len(outer)
        edges = [((number - 1) % count, number, count + number, count + (number - 1) % count) for number in range(count)]
        self.far.add("Ice", outer + inner, edges + [range(count, 2 * count)], [aged(corner, light) * tone for row, light in zip((outer, inner), lights) for corner in row])

    def snow(self, corners, normal):
        """It lies on the upper part of a face, the less of it the steeper that is."""
        mesh = bmesh.new()
        face = mesh.faces.new([mesh.verts.new(corner) for corner in corners])
        low, high = (pick(corner.z for corner in corners) for pick in (min, max))
        brink = high - (high - low) * min(1, normal.z ** 2 * 1.3)
        bmesh.ops.bisect_plane(mesh, geom=mesh.verts[:] + mesh.edges[:] + [face], plane_co=(0, 0, brink), plane_no=(0, 0, -1), clear_outer=True)
        for left in mesh.faces[:1]:
            bmesh.ops.subdivide_edges(mesh, edges=left.edges[:], cuts=1)
        if mesh.faces:
            outline = [corner.co.copy() for corner in max(mesh.faces, key=lambda face: face.calc_area()).verts]
            middle = sum(outline, Vector()) / len(outline)
            thick = min(.9, .16 * max((corner - middle).length for corner in outline) + .12)
            ends = [self.dice(-.1, .12) for _ in outline]
            rings = [[middle + (corner - middle) * (wide + end * (wide > .5)) + normal * thick * up * .5 + Vector((0, 0, thick * up * .6)) for corner, end in zip(outline, ends)]
                     for wide, up in ((1.02, -.25), (.98, .35), (.8, .85), (.35, 1))]
            self.near.skin("Snow", rings, [WHITE] * 4)
            self.far.skin("Snow", [ring[::2] for ring in rings[::2]], [WHITE] * 2)
        mesh.free()

    def tusk(self, start, end, size):
        start, end = Vector(start), Vector(end)
        place = Matrix.Translation(start) @ (end - start).to_track_quat("Z", "Y").to_matrix().to_4x4()
        self.add(self.near.block((*size, (end - start).length), place, self.dice(.66, .8), 8, .2), size[0] * .13)

    def tower(self, at, size, lean):
        self.add(self.near.block((*size[:2], size[2] + 4), placed((*at, -7), lean), self.dice(.55, .8), 8, .5), size[0] * .14)

    def bank(self):
        """Snow around their feet, also where those stand on a slope."""
        feet = [(start[:2], size[0] / 2) for start, _, size in TUSKS if start[2] < 0] + [(at, size[0] / 2) for at, size, _ in TOWERS]

        def height(x, y):
            away = np.min([np.hypot(x - right, y - ahead) - wide for (right, ahead), wide in feet], 0)
            return 1.7 - fallen_off(np.maximum(away, 0)) + 1.2 * (clouds(x / 5, y / 5, 0, 51, 2) - .5)
        for sculpture, cell in ((self.near, 1.6), (self.far, 3.2), (self.solid, 4)):
            points, faces = heaped(height, (-40, -20), (40, 20), cell)
            sculpture.add("Snow", points, faces.tolist(), WHITE)


gate = Gate()
for piece in TUSKS:
    gate.tusk(*piece)
for tower in TOWERS:
    gate.tower(*tower)
gate.stand()
gate.near.icicles((5.8, .5, 18.6), (-1.4, .6, 23), 16, 3.4)
gate.near.icicles((-5.4, .1, 18.6), (-1.4, .2, 23.6), 8, 2.4)
gate.bank()
gate.near.write(gate.far)
gate.solid.write()
