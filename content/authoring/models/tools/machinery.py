"""What machines share beyond the kit: hulls, guns, grips, dials, and markings on faces that lie indoors."""

import math

from mathutils import Euler, Matrix, Vector

from framing import Building, arc, cut_corners
from hard_export import skinned
from materials import new_material
from paints import CRYSTAL, PAINTS
from shapes import bevel_sharp, rings_to_mesh, smooth_path

SIDES = ((".R", False), (".L", True))
# No glazed machine has crystals, so its canopy takes their slot.
PAINTS["canopy"] = PAINTS["glass"]._replace(slot=CRYSTAL)


class Machine(Building):
    """In the place of a side's name, markings also take a `surface`."""

    def __init__(self, name, fine, texture=1024):
        super().__init__(name, fine, texture)
        self.prints = []

    def mark(self, side, corners, paint="hole"):
        if isinstance(side, str):
            return super().mark(side, corners, paint)
        area = sum(a[0] * b[1] - b[0] * a[1] for a, b in zip(corners, corners[1:] + corners[:1]))
        lift = self.fine * (.06 + len(self.prints) * .0001)
        self.prints.append(([tuple(side @ Vector((u, -lift, v))) for u, v in corners[::1 if area > 0 else -1]], paint))

    def ink_on(self, solid):
        ink = super().ink_on(solid)
        for corners, paint in self.prints:
            ink.add(corners, [list(range(len(corners)))], paint, 0)
        return ink

    def joint(self, radius, width, at, axis="x", paint="graphite", cap="steel", sides=12):
        """With half the triangles of the kit's: a machine has dozens."""
        half = width / 2
        self.lathe([(radius * .85, -half), (radius, -half * .8), (radius, half * .8), (radius * .85, half)], at, paint,
                   axis, 10)
        self.lathe([(radius * .5, -half * 1.12), (radius * .5, half * 1.12)], at, cap, axis, 6)

    def lit(self, face, a, b, width):
        """A line of light on a surface. Unlike a marking, it stays sharp from close by."""
        a, b = Vector(a), Vector(b)
        across = (b - a).orthogonal().normalized() * width / 2
        corners = [tuple(face @ Vector((u, -self.fine * .4, v))) for u,
                   v in (a - across, b - across, b + across, a + across)]
        self.solid.add(corners, [[0, 1, 2, 3]], "glow", self.current)

    def rail(self, points, radius, paint):
        """A bent bar."""
        path = smooth_path(points, 3)
        hinge = (path[3] - path[0]).cross(path[-1] - path[3]).normalized()
        ways = [(path[min(i + 1, len(path) - 1)] - path[max(i - 1, 0)]).normalized() for i in range(len(path))]
        self.put(rings_to_mesh([[p + hinge * u + way.cross(hinge) * v for u, v in circle(radius, 6)] for p,
                                way in zip(path, ways)]), paint)

    def side_spot(self, name, at, parent, turn=(0, 0, 0)):
        """A spot on the side that is being built."""
        self.spot(name, (-at[0] if self.flip else at[0], at[1], at[2]), parent, turn)


def surface(at, turn=(0, 0, 0)):
    """A plane to draw on. Unturned, it faces who looks forward."""
    return Matrix.Translation(at) @ Euler([math.radians(a) for a in turn]).to_matrix().to_4x4()


def moved(at, x=0.0, y=0.0, z=0.0):
    return at[0] + x, at[1] + y, at[2] + z


def hull_mesh(stations):
    """A body through (y, half section) pairs; a half section lists (x, z) from the keel to the roof."""
    return rings_to_mesh([[(x, y, z) for x, z in half] + [(-x, y, z) for x, z in half[::-1]] for y, half in stations])


def hull(m, stations, paint="shell", at=(0, 0, 0), bevel=None):
    bm = hull_mesh(stations)
    bevel_sharp(bm, m.fine if bevel is None else bevel, above=.3)
    m.put(bm, paint, at)


def ring(m, radius, width, depth, at, paint, steps=16, turn=(0, 0, 0)):
    """It lies around the y axis, before it is turned."""
    inner, half = radius - width, depth / 2
    arc(m, [(inner, -half), (radius, -half), (radius, half), (inner, half)], 0, 360, steps, at, paint, turn=turn)


def circle(radius, count, start=0.0):
    return [(radius * math.sin(start + i * math.tau / count), radius * math.cos(start + i * math.tau / count))
            for i in range(count)]


def rotary_barrels(m, at, radius, length):
    """Six barrels that point forward from `at`."""
    for u, v in circle(radius * .62, 6):
        m.strut(moved(at, u, 0, v), moved(at, u, length, v), radius * .24, "steel", 5)
    m.lathe([(radius, length * .47), (radius, length * .53)], at, sides=10)
    m.lathe([(radius * .9, length * .78), (radius * 1.08, length * .84), (radius * 1.08, length * .98)], at, sides=10)
    m.lathe([(radius * .3, 0), (radius * .3, length * .8)], at, "glow", sides=5)


def missile_pod(m, at, size, columns, rows):
    width, length, height = size
    cut, front = width * .14, length / 2
    m.plate(cut_corners(width, height, cut), length, at, axis="y", slope=length * .12, rim=cut * .35)
    m.plate(cut_corners(width * 1.05, height * 1.06, cut), length * .34, moved(at, y=length * .14), "accent", "y", 0)
    m.plate(cut_corners(width * .86, height * .82, cut * .8), length * 1.06, at, "graphite", "y", 0)
    radius = min(width / columns, height / rows) * .31
    for column in range(columns):
        for row in range(rows):
            place = moved(at, ((column + .5) / columns - .5) * width * .78, front * 1.06,
                          ((row + .5) / rows - .5) * height * .74)
            m.lathe([(radius, 0), (radius * .6, radius * 1.1)], place, "shell", sides=7)
            m.lathe([(radius * .5, radius * 1.1), (radius * .05, radius * 1.7)], place, "glow", sides=4)


def gun_pod(m, side, at, parent, size=1.0):
    """The heavy gun of a machine's right or left side, which turns about `at`."""
    def place(x, y, z):
        return moved(at, x * size, y * size, z * size)

    def outline(*points):
        return [(y * size, z * size) for y, z in points]
    m.part("Gun" + side, at, parent, side == ".L")
    m.joint(.27 * size, .66 * size, at)
    m.plate(outline((-.75, -.18), (-.82, .14), (-.5, .34), (.45, .34), (.95, .14), (.95, -.16), (.5, -.3), (-.45, -.3)),
            .56 * size, at, slope=.12 * size, rim=.07 * size)
    m.plate(outline((-.4, .3), (-.36, .38), (.44, .38), (.8, .24), (.76, .16)), .3 * size, at, "accent",
            bevel=m.fine / 2)
    m.tube(.26 * size, .44 * size, place(0, -.42, -.36), "grey", "x", 10)
    m.lathe([(.22 * size, -.15 * size), (.19 * size, .15 * size)], place(0, 1.0, 0), sides=10)
    m.part("Barrel" + side, place(0, 1.1, 0), "Gun" + side, side == ".L")
    rotary_barrels(m, place(0, 1.1, 0), .17 * size, 1.15 * size)
    m.side_spot("Muzzle" + side, place(0, 2.3, 0), "Gun" + side)


def grips(m, at, root, parent):
    """Two upright handles with triggers. The right one's middle is `at`, and its arms go forward to `root`."""
    for side, flip in SIDES:
        m.part("Handle" + side, at, parent, flip)
        m.lathe([(.014, -.068), (.021, -.06), (.017, -.045), (.021, -.025), (.018, -.012), (.022, .004), (.018, .02),
                 (.02, .04), (.016, .055)], at, "rubber", "z", 10)
        m.box((.05, .07, .04), moved(at, 0, .008, .072), "shell", .008, (14, 0, 0), top=(.8, .8))
        m.tube(.009, .012, moved(at, 0, -.006, .091), "glow", "z", 8, .002, (14, 0, 0))
        m.box((.012, .012, .04), moved(at, 0, .034, .03), "caution", .003, (14, 0, 0))
        m.box((.05, .065, .02), moved(at, 0, .008, -.076), "graphite", .005)
        m.part(parent, flip=flip)
        for z in (-.076, .076):
            m.rail([moved(at, 0, .03, z), moved(at, -.005, .09, z), moved(root, z=z * .6)], .012, "graphite")
    m.part(parent)


def sight(m, at, foot, parent):
    """A ring with four ticks, on a post."""
    m.part("Sight", at, parent)
    ring(m, .075, .008, .016, at, "graphite", 20)
    ring(m, .067, .002, .006, at, "glow", 20)
    for degrees in (0, 90, 180, 270):
        way = math.radians(degrees)
        m.box((.002, .002, .026), moved(at, .053 * math.sin(way), 0, .053 * math.cos(way)), "glow", 0, (0, degrees, 0))
    m.part(parent)
    m.strut(foot, moved(at, z=-.073), .007, "graphite", 6)


def screen(m, name, size, at, turn, parent=None):
    """A dark pane in a bezel; the spot of this name lies just before it."""
    face = surface(at, turn)
    m.box((size[0] + .03, .04, size[1] + .03), face @ Vector((0, .026, 0)), "graphite", .008, turn)
    m.box((size[0], .008, size[1]), face @ Vector((0, .004, 0)), "glass", 0, turn)
    for u in (-size[0] / 2, size[0] / 2):
        m.lit(face, (u, -size[1] / 2), (u, size[1] / 2), .003)
    m.spot(name, face @ Vector((0, -.005, 0)), parent, turn)


def dial(m, face, at, radius, degrees):
    """A round instrument on a surface, whose needle stands so far from the top."""
    turn = [math.degrees(a) for a in face.to_euler()]
    ring(m, radius, radius * .14, .014, face @ Vector((at[0], -.004, at[1])), "steel", 16, turn)
    m.bolts(face, [at], radius, "hole")
    for u, v in circle(radius, 12):
        m.lit(face, (at[0] + u * .64, at[1] + v * .64), (at[0] + u * .8, at[1] + v * .8), radius * .035)
    way = Vector((math.sin(math.radians(degrees)), 0, math.cos(math.radians(degrees)))) * radius * .7
    middle = Vector((at[0], -.003, at[1]))
    m.strut(face @ middle, face @ (middle + way), radius * .05, "glow", 4)


def switches(m, face, at, count, step=.034):
    """A row of keys on a surface, some of them lit."""
    turn = [math.degrees(a) for a in face.to_euler()]
    m.box((count * step + .01, .006, step * 1.2), face @ Vector((at[0], 0, at[1])), "hole", 0, turn)
    for i in range(count):
        u = at[0] + (i - (count - 1) / 2) * step
        m.box((step * .66, .012, step * .66), face @ Vector((u, -.005, at[1])),
              ("grey", "glow", "shell", "grey", "caution")[i % 5], 0, turn)


def glazed(model):
    """As `skinned`, with the paint "canopy" as a material of its own, so that a template can make it clear. It takes a
    model or its stencils."""
    armature = model.skinned() if hasattr(model, "skinned") else skinned(model)
    canopy = new_material("Canopy")
    shader = canopy.node_tree.nodes["Principled BSDF"].inputs
    shader["Base Color"].default_value, shader["Roughness"].default_value = (.008, .028, .036, 1), .12
    for skin in armature.children:
        skin.data.materials[CRYSTAL] = canopy
    return armature
