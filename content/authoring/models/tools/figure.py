"""The kit for people: soft forms, and armour that is cut from their surfaces.

All is in centimetres here. A form is a stack of rounded sections along its own z. A place on it is an angle
(0 is its front, 90 its right) and a height. Lists of numbers are written as "1,2 3,4".
"""

import math

import bpy
import numpy as np
from mathutils import Euler, Matrix, Vector
from mathutils.bvhtree import BVHTree

from charts import baked_mesh
from glb import clear_scene, write_glb
from hard_export import TURNED, shade_hard
from kit import Model
from levels import coarser_copies, size_of
from materials import glow_material, materials_of, textured_material
from paints import ACCENT, BODY, PAINTS, Paint
from puppet import armature_for
from shapes import Layer, smooth_path

METRE = 100
MIRROR = Matrix.Diagonal((-1, 1, 1, 1))
TEAL_LIGHT, AMBER_LIGHT, LIME_LIGHT = (0.0, 0.62, 0.52), (0.9, 0.24, 0.01), (0.36, 0.8, 0.02)
# The game tints "Plate" to give an avatar another skin.
PLATE, SECOND_GLOW = 5, 6

PAINTS.update({
    "plate":       Paint((0.66, 0.645, 0.60), 0.40, 0.0, 0.5, PLATE),
    "plate dim":   Paint((0.38, 0.38, 0.37), 0.44, 0.0, 0.5, PLATE),
    "plate dark":  Paint((0.17, 0.18, 0.20), 0.46, 0.0, 0.7, PLATE),
    "suit":        Paint((0.055, 0.066, 0.088), 0.72, 0.0, 0.0, BODY),
    "glove":       Paint((0.095, 0.105, 0.128), 0.70, 0.0, 0.0, BODY),
    "leather":     Paint((0.105, 0.056, 0.034), 0.58, 0.0, 0.4, BODY),
    "cloth":       Paint((0.17, 0.16, 0.125), 0.92, 0.0, 0.0, BODY),
    "dyed":        Paint((0.80, 0.80, 0.80), 0.90, 0.0, 0.0, ACCENT),
    "accent dark": Paint((0.30, 0.30, 0.30), 0.60, 0.0, 0.0, ACCENT),
    "chitin":      Paint((0.044, 0.016, 0.105), 0.30, 0.0, 0.45, BODY),
    "chitin green": Paint((0.012, 0.052, 0.036), 0.30, 0.0, 0.45, BODY),
    "chitin pale": Paint((0.15, 0.085, 0.26), 0.36, 0.0, 0.0, BODY),
    "bone":        Paint((0.60, 0.54, 0.41), 0.50, 0.0, 0.1, BODY),
    "skin":        Paint((0.56, 0.35, 0.26), 0.60, 0.0, 0.0, BODY),
    "skin dark":   Paint((0.26, 0.135, 0.09), 0.56, 0.0, 0.0, BODY),
    "scar":        Paint((0.48, 0.22, 0.17), 0.50, 0.0, 0.0, BODY),
    "hair":        Paint((0.042, 0.015, 0.010), 0.55, 0.0, 0.0, BODY),
    "hair white":  Paint((0.62, 0.62, 0.62), 0.80, 0.0, 0.0, BODY),
    "second glow": Paint((1, 1, 1), 0.5, 0.0, 0.0, SECOND_GLOW),
})

# White has faces of its own: in the texture, the colour of a side would dye it.
INLAY = "shell"
# What may be drawn on a piece: its paint, and its width in the figure's finest details.
PENS = {"line": ("graphite", .8), "slot": ("rubber", 1.8), "seam": ("rubber", .9), "white": (INLAY, 2.4),
        "amber": ("caution", 1.8), "shade": ("accent dark", .9), "bolts": ("graphite", 2), "strand": ("shell dim", .8),
        "vein": ("chitin pale", 1), "crack": ("leather", .7)}
# How much room in the textures a paint needs, beside armour.
PLAIN = {INLAY: .4, "glow": .2, "second glow": .2, "suit": .55, "graphite": .6, "rubber": .6, "cloth": .6, "dyed": .6}


def table(rows, columns=0):
    """Rows of numbers, filled up with zeros."""
    if isinstance(rows, str):
        rows = [map(float, row.split(",")) for row in rows.split()]
    return [row + (0.0,) * (columns - len(row)) for row in map(tuple, rows)]


def placed(at=(0, 0, 0), turn=(0, 0, 0), size=1.0):
    return Matrix.LocRotScale(at, Euler([math.radians(a) for a in turn]), size if np.ndim(size) else (size,) * 3)


def along(start, end, front):
    """The frame of a limb: it hangs down its z from start to end, with its y towards `front`."""
    z = (Vector(start) - Vector(end)).normalized()
    y = (Vector(front) - z * z.dot(front)).normalized()
    return Matrix.Translation(start) @ Matrix((y.cross(z), y, z)).transposed().to_4x4()


def by_height(*stops):
    """Weights that pass from bone to bone at (height, bone), upwards."""
    heights, bones = zip(*stops)
    return lambda point: {bone: float(np.interp(point.z, heights, [other == bone for other in bones]))
                          for bone in dict.fromkeys(bones)}


class Form:
    """Sections are "height, half width, reach forwards, reach backwards, shift forwards". `square` is 2 for an
    oval and more for a rounded box; `keel` draws the front out to a ridge; `folds` is (how many, how deep)."""

    def __init__(self, sections, square=2.3, keel=0.0, girth=(1, 1), folds=(0, 0)):
        rows = sorted((z, x * girth[0], front * girth[1], back * girth[1], shift)
                      for z, x, front, back, shift in table(sections, 5))
        self.heights, self.square, self.keel, self.folds = [row[0] for row in rows], square, keel, folds
        self.curve = np.array([tuple(point) for point in smooth_path(rows, 5)]).T
        self.curve[0] = np.maximum.accumulate(self.curve[0])

    def surface(self, angle, z):
        wide, front, back, shift = (np.interp(z, self.curve[0], column) for column in self.curve[1:])
        turn = math.radians(angle)
        across, ahead = math.sin(turn), math.cos(turn)
        reach = (abs(across) ** self.square + abs(ahead) ** self.square) ** (-1 / self.square)
        deep = front * (1 + self.keel * (1 - abs(across)) ** 1.5) if ahead > 0 else back
        down = (self.heights[-1] - z) / (self.heights[-1] - self.heights[0])
        reach *= 1 + self.folds[1] * down * math.cos(turn * self.folds[0])
        return Vector((wide * across * reach, shift + deep * ahead * reach, z))

    def normal(self, angle, z):
        step = (self.heights[-1] - self.heights[0]) * .02
        upwards = self.surface(angle, z + step) - self.surface(angle, z - step)
        return upwards.cross(self.surface(angle + 4, z) - self.surface(angle - 4, z)).normalized()

    def at(self, angle, z, lift=0.0):
        return self.surface(angle, z) + self.normal(angle, z) * lift


def quads(rows, columns, is_ring=False):
    """Of a grid whose rows go up and whose columns go to the right of a form."""
    return [[j * columns + i, (j + 1) * columns + i, (j + 1) * columns + (i + 1) % columns,
             j * columns + (i + 1) % columns] for j in range(rows - 1) for i in range(columns - (not is_ring))]


def turned_over(faces):
    """Quads keep their diagonal, so that markings still lie on them."""
    return [face[:1] + face[:0:-1] for face in faces]


class Figure(Model):
    """Shapes go where `on` says, and follow the bones that it names. `facet` is the angle that one face may span."""

    def __init__(self, name, fine=.6, facet=26, texture=1024, second_light=AMBER_LIGHT):
        super().__init__(name, fine, texture, TEAL_LIGHT)
        self.facet, self.second_light = facet, second_light
        self.ink, self.weights, self.charts, self.sharpness = Layer(), [], [], []
        self.on(Matrix())

    @property
    def is_close(self):
        """Whether it is made to be seen from 30 cm, as one's own arms are."""
        return self.facet < 20

    def on(self, frame, bones=None, attention=1.0):
        """`bones` is a name, or a function that gives the weights of a point in this frame. What gets more
        `attention` gets more room in the textures."""
        self.frame, self.bones, self.attention = frame, bones, attention
        return self

    def add(self, points, faces, paint, charts=None):
        """`charts` tell which faces lie together in the textures. Without them it is ink, which only the bake sees."""
        for mirror in (Matrix(), MIRROR) if self.twins else (Matrix(),):
            frame = self.frame @ mirror
            (self.solid if charts else self.ink).add([tuple(frame @ point) for point in points],
                                      turned_over(faces) if frame.is_negative else faces, paint, 0)
            if charts:
                self.charts += charts
                self.sharpness += [PLAIN.get(name, 1) * (.3 if chart == "lining" else self.attention)
                                   for name, chart in zip(self.solid.paints[-len(faces):], charts)]
                self.weights += [self.bones(mirror @ point) if callable(self.bones) else {self.bones: 1}
                                 for point in points]

    def put(self, bm, paint, at=(0, 0, 0), turn=(0, 0, 0)):
        bm.verts.index_update()
        bm.normal_update()
        self.add([placed(at, turn) @ corner.co for corner in bm.verts],
                 [[corner.index for corner in face.verts] for face in bm.faces], paint,
                 [int(np.argmax([*face.normal, *-face.normal])) for face in bm.faces])
        bm.free()

    def skin(self, rings, paint, is_closed=True):
        """Through rings of points. It is cut into a right and a left half for the textures."""
        points, sides = sum(rings, []), len(rings[0])
        faces = quads(len(rings), sides, True)
        ends = [list(range(sides)), list(range(len(points)))[:-sides - 1:-1]] if is_closed else []
        self.add(points, faces + ends, paint, [i % sides < sides / 2 for i in range(len(faces))] + ["end"] * len(ends))

    # ---- solids

    def loft(self, form, paint="suit", sides=None, heights=None, marks=""):
        """The form itself, closed at both ends."""
        sides, heights = sides or 2 * round(150 / self.facet), heights or form.heights
        grid = [[form.surface(i * 360 / sides, z) for i in range(sides)] for z in heights]
        self.skin(grid, paint)
        self.draw([row + row[:1] for row in grid], marks)

    def armour(self, form, rows, paint="plate", lift=.2, thick=1.1, ridge=0.0, marks="", across=None, lining=None):
        """A plate with a chamfered rim. Rows are "height, from angle, to angle, how far its middle points up, slant,
        more lift". A plate that stands off needs a `lining`, the paint of its inside. Without thickness it is a film."""
        rows = self.refined(sorted(table(rows, 6)))
        across = across or 2 * max(1, round(max(row[2] - row[1] for row in rows) / self.facet / 2))
        places = [[(a + (b - a) * (u + 1) / 2, z + point * (1 - abs(u)) + slant * u, more + ridge * (1 - abs(u)))
                   for u in np.linspace(-1, 1, across + 1)] for z, a, b, point, slant, more in rows]
        top = [[form.at(angle, z, lift + thick + more) for angle, z, more in row] for row in places]
        points, faces = [point.copy() for row in top for point in row], quads(len(rows), across + 1)
        paints = [paint] * len(faces)
        if thick:
            last = len(rows) - 1
            rim = ([(0, i) for i in range(across)] + [(j, across) for j in range(last)]
                   + [(last, i) for i in range(across, 0, -1)] + [(j, 0) for j in range(last, 0, -1)])
            edge = [j * (across + 1) + i for j, i in rim]
            for (j, i), corner in zip(rim, edge):
                for inner in (top[j + (j == 0) - (j == last)][i], top[j][i + (i == 0) - (i == across)]):
                    way = inner - top[j][i]
                    points[corner] += way.normalized() * min(thick * .55, way.length * .35)
            heights = [lambda more: lift + thick * .45 + more] if thick > self.fine * 1.5 and not lining else []
            for height in heights + [lambda more: lift + more if lining else min(lift, 0) - self.fine * .6]:
                ring = list(range(len(points), len(points) + len(rim)))
                points += [form.at(*places[j][i][:2], height(places[j][i][2])) for j, i in rim]
                faces += [[edge[k - 1], edge[k], ring[k], ring[k - 1]] for k in range(len(rim))]
                edge = ring
            paints = [paint] * len(faces)
        charts = ["plate"] * len(faces)
        if lining:
            inside = [[len(points) + corner for corner in face] for face in quads(len(rows), across + 1)]
            # The two sides of cloth lie apart, or the bake would mistake one for the other.
            points += [form.at(angle, z, lift + more - (not thick) * self.fine * .7)
                       for row in places for angle, z, more in row]
            faces, paints = faces + turned_over(inside), paints + [lining] * len(inside)
            charts += ["lining"] * len(inside)
        self.add(points, faces, paints, charts)
        self.draw([points[j * (across + 1):(j + 1) * (across + 1)] for j in range(len(rows))], marks)

    def refined(self, rows):
        """What is seen from close by follows its form between the rows too."""
        finer = rows[:1]
        for low, high in zip(rows, rows[1:]):
            steps = max(1, round((high[0] - low[0]) / (self.facet * .32)))
            finer += [tuple(a + (b - a) * (i + 1) / steps for a, b in zip(low, high)) for i in range(steps)]
        return finer

    def film(self, form, rows, paint="glow", lift=.15, across=None):
        self.armour(form, rows, paint, lift, 0, across=across)

    def band(self, form, low, high, paint="graphite", thick=.6, slant=0.0, marks=""):
        """A strap all the way round."""
        sides, edge = 2 * round(150 / self.facet), min(thick * .4, (high - low) * .25)
        grid = [[form.at(i * 360 / sides, z + slant * math.sin(i * math.tau / sides), lift) for i in range(sides)]
                for z, lift in ((low, -.3), (low + edge, thick), (high - edge, thick), (high, -.3))]
        self.skin(grid, paint, is_closed=False)
        self.draw([row + row[:1] for row in grid[1:3]], marks)

    def ball(self, at, radius, paint="graphite", sides=None):
        sides = sides or 2 * round(120 / self.facet)
        turns = np.linspace(.45, math.pi - .45, sides // 2)
        self.lathe([(radius * math.sin(turn), radius * math.cos(turn)) for turn in turns], at, paint, "z", sides)

    def horn(self, path, radii, paint="bone", sides=5, steps=2, flat=1.0, side=(1, 0, 0)):
        """A tapering tube along a curve; `flat` squeezes it towards `side`."""
        path, side, rings = smooth_path(table(path), steps), Vector(side), []
        for i, point in enumerate(path):
            way = (path[min(i + 1, len(path) - 1)] - path[max(i - 1, 0)]).normalized()
            side = (side - way * side.dot(way)).normalized()
            radius = max(.05, np.interp(i / (len(path) - 1), np.linspace(0, 1, len(radii)), radii))
            rings.append([point + (side * math.sin(turn) * flat + way.cross(side) * math.cos(turn)) * radius
                          for turn in np.arange(sides) * math.tau / sides])
        self.skin(rings, paint)

    # ---- markings

    def draw(self, grid, marks):
        """Marks are "pen:u,v u,v|pen:...", in hundredths of a piece's width and height."""
        if not marks:
            return
        rows, columns = len(grid), len(grid[0])
        tree = BVHTree.FromPolygons(sum(grid, []), [half for a, b, c, d in quads(rows, columns)
                                                    for half in ((a, b, c), (a, c, d))])

        def place(u, v):
            x, y = u / 100 * (columns - 1), v / 100 * (rows - 1)
            i, j = min(int(x), columns - 2), min(int(y), rows - 2)
            return tree.find_nearest(grid[j][i].lerp(grid[j][i + 1], x - i)
                                     .lerp(grid[j + 1][i].lerp(grid[j + 1][i + 1], x - i), y - j))[:2]

        def spot(corners, paint):
            landed = [tree.find_nearest(corner)[:2] for corner in corners]
            self.add([point + normal * self.fine * (.3 if paint == INLAY else .15) for point, normal in landed],
                     [list(range(len(corners)))], paint, ["inlay"] if paint == INLAY else None)
        for pen, path in (mark.split(":") for mark in marks.split("|")):
            paint, half, path = PENS[pen][0], PENS[pen][1] * self.fine / 2, table(path)
            if pen == "bolts":
                for middle, normal in (place(*point) for point in path):
                    spot([middle + Matrix.Rotation(k * math.tau / 8, 3, normal) @ normal.orthogonal().normalized() * half
                          for k in range(8)], paint)
                continue
            for a, b in zip(path, path[1:]):
                length = (place(*a)[0] - place(*np.add(a, np.subtract(b, a) / 4))[0]).length * 4
                steps = 4 if paint == INLAY else 2 + int(length / self.fine)
                line = [place(*between) for between in np.linspace(a, b, steps)]
                for (p, normal), (q, _) in zip(line, line[1:]):
                    aside = (q - p).cross(normal).normalized() * half
                    spot([p - aside, p + aside, q + aside, q - aside], paint)

    def finish(self, origin=(0, 0, 0)):
        """Turns it into metres, around its origin."""
        for layer in (self.solid, self.ink):
            layer.points = [tuple((Vector(point) - Vector(origin)) / METRE) for point in layer.points]
        self.fine /= METRE


def thing_of(figure, origin=(0, 0, 0)):
    """The baked figure, alone in the scene and facing the way that files do."""
    clear_scene()
    figure.finish(origin)
    mesh, textures = baked_mesh(figure)
    for material in (*materials_of(figure, textures), textured_material("Plate", textures),
                     glow_material("Second glow", figure.second_light)):
        mesh.materials.append(material)
    mesh.polygons.foreach_set("material_index", [PAINTS[paint].slot for paint in figure.solid.paints])
    mesh.transform(TURNED.to_4x4())
    thing = bpy.data.objects.new(figure.name, mesh)
    bpy.context.collection.objects.link(thing)
    shade_hard(thing)
    thing.data.auto_smooth_angle = math.radians(44)
    return thing


def export_rigid(figure, origin=(0, 0, 0), has_levels=True):
    thing = thing_of(figure, origin)
    for coarse in coarser_copies(thing, size_of(thing.data.vertices)) if has_levels else ():
        coarse.parent = thing
    write_glb(figure.name)


def skinned(figure, joints, spots, is_half=False):
    """Returns the armature, to be posed. `joints` are {bone: (place, parent)}, and `spots` say how some of them are
    turned. Half a figure is its right side: the left is mirrored after the bake, and shares its textures."""
    thing = thing_of(figure)
    groups = {bone: thing.vertex_groups.new(name=bone) for bone in joints}
    for corner, weights in enumerate(figure.weights):
        for bone, weight in weights.items():
            if weight > .004:
                groups[bone].add([corner], weight, "REPLACE")
    if is_half:
        thing.modifiers.new("Left", "MIRROR").use_mirror_merge = False
    bones, fronts = {}, {}
    for bone, (place, parent) in joints.items():
        turn = TURNED @ spots.get(bone, Matrix.Identity(3))
        head = TURNED @ place / METRE
        bones[bone], fronts[bone] = (head, head + turn @ Vector((0, 0, .05)), parent), turn @ Vector((0, 1, 0))
    armature = armature_for(thing, bones, fronts)
    for coarse in [child for child in armature.children if child != thing] if is_half else ():
        bpy.context.view_layer.objects.active = coarse
        coarse.modifiers.new("Left", "MIRROR").use_mirror_merge = False
        bpy.ops.object.modifier_move_to_index(modifier="Left", index=0)
    return armature
