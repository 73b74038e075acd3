"""The leviathan's skull. It lies on its lower jaw, its mouth half open, and leans on its fangs. Its snout points along
x, its jaws are hinged at x = -7, and both sides are alike but for what broke."""

import math

import numpy as np
from mathutils import Matrix, Vector

from drifts import heaped
from fields import Field, melted, thinned
from frost import ramp
from shapes import smooth_path

HINGE, GAPE = Vector((-7, 0, 2.9)), 8.5
BONE = [(.09, .06, .045), (.36, .27, .19), (.7, .6, .47), (.88, .81, .68), (.98, .93, .82)]
IVORY = [(.4, .27, .16), (.78, .66, .47), (.95, .88, .72), (1, .97, .88)]
RAISED = Matrix.Translation(HINGE) @ Matrix.Rotation(math.radians(-GAPE), 4, "Y")
# The line of the upper teeth, ahead of the hinge; and that of the lower ones.
GUMS = [(2.4, 3.05, .75), (5.5, 2.95, .5), (9.5, 2.3, .5), (13.5, 1.55, .35), (16.4, .85, .1)]
JAW = [(-7.5, 3.35, 2.4), (-5.5, 3.7, 1.5), (-1.5, 3.55, .8), (3, 2.85, .45), (7, 1.75, .45), (9.6, .6, .6), (9.9, 0, .65)]


def mirrored(path):
    return [(x, -y, z) for x, y, z in path]


class Head:
    """Its bone, sculpted on a grid: first the lower jaw, then what is hinged to it."""

    def __init__(self, step):
        self.field = Field((-13.5, -6.6, -1.2), (11.6, 6.6, 12.6), step)
        self._lower_jaw()
        self._brain_case()
        self._snout()
        self._face()

    def _lay(self, work, path, radii, soft, stretch=(1, 1, 1), raised=True):
        for side in (path, mirrored(path)) if any(y for _, y, _ in path) else (path,):
            way = smooth_path(side, 4) if len(side) > 2 else side
            work([RAISED @ Vector(point) if raised else point for point in way], radii, soft, stretch)

    def grow(self, path, radii, soft=.5, stretch=(1, 1, 1)):
        self._lay(self.field.add, path, radii, soft, stretch)

    def hollow(self, path, radii, soft=.45, stretch=(1, 1, 1)):
        self._lay(self.field.cut, path, radii, soft, stretch)

    def _lower_jaw(self):
        self._lay(self.field.add, JAW, [.85, 1.05, .9, .75, .72, .75, .7], .4, (.72, .72, 1.1), False)
        self._lay(self.field.add, [(-5.9, 3.6, 1.6), (-4.9, 3.5, 2.9), (-5.4, 3.3, 4)], [.9, .6, .3], .7, (1, .55, 1), False)
        self._lay(self.field.add, [(-7.4, 3.35, 2.2), (-8.6, 3.3, 1.5)], [.7, .35], .5, (1, .8, 1), False)
        self._lay(self.field.cut, [(-4.2, 4.4, 1.4), (-2.6, 4.3, 1.1)], [.42, .25], .3, (1, 1.6, 1), False)

    def add_sockets(self):
        """The bone of the lower jaw stands up around each tooth."""
        for root, tip, thick in lower_teeth():
            self.field.add([root, root.lerp(tip, .2)], [thick * 1.5, thick * 1.3], .3)

    def _brain_case(self):
        self.grow([(.4, 0, 3), (3.4, 0, 3.3)], [2.1, 2.2], .6, (1, 1.15, .95))
        self.grow([(4.6, 0, 5.1), (1.6, 0, 5.9), (-1.4, 0, 6.9), (-4.2, 0, 7)], [.5, .75, .5, .1], .9, (1, .5, 1))
        self.grow([(.2, 2.4, 3.6), (-.3, 3.2, 2), (0, 3.35, .25)], [.9, .6, .7], .6)
        self.grow([(-.6, 0, 1.6), (-1.4, 0, 1.5)], [.8, .7], .4)

    def _snout(self):
        self.grow([(3, 0, 3.1), (7, 0, 2.9), (11, 0, 2.15), (14.6, 0, 1.5), (16.7, 0, 1)], [2, 1.55, 1.2, 1, .85], .6, (1, 1.3, .95))
        self.grow([(16.2, 0, 1.4), (17.3, 0, .9), (17.7, 0, -.1), (17.4, 0, -.9)], [.85, .75, .5, .12], .5, (1, .8, 1))
        self.grow(GUMS, [.6, .62, .6, .6, .6], .6, (1, .8, 1))
        self.grow([(5, .7, 4.5), (8.5, .75, 4), (12, .5, 3.1)], [.5, .45, .25], .6)

    def _face(self):
        self.grow([(9.5, 1.5, 3.5), (7, 2.3, 4.5), (4.6, 3.2, 5), (2, 3.7, 5.1), (-.8, 4.2, 5.7), (-3.6, 4.9, 7.1), (-5.6, 5.1, 8.9)],
                  [.35, .75, .85, .8, .75, .5, .05], .55)
        self.grow([(6.8, 2.7, 1.3), (4.6, 3.5, 1.5), (2, 3.9, 1.5), (.1, 3.6, .9)], [.6, .5, .5, .55], .5, (1, .8, 1))
        self.grow([(3.3, 3.5, 4.8), (2.9, 3.7, 3), (3, 3.75, 1.6)], [.6, .42, .5], .5)
        self.grow([(1, 3.6, 4.6), (-1.6, 4.4, 4), (-3.4, 4.8, 4.3)], [.6, .4, .05], .6)
        self.hollow([(5.1, 3.1, 3.25), (5.3, 1.7, 3.2)], [1.12, .8], .4, (1.12, 1, 1))
        self.hollow([(1.4, 3.6, 3), (1.2, 1.9, 3.1)], [.95, .6], .5, (1.05, 1, 1.25))
        self.hollow([(8.6, 2.6, 2.2), (9.9, 2, 1.9)], [.6, .28], .35)
        self.hollow([(13.2, .85, 2.8), (14.8, .7, 2.1)], [.42, .3], .35)
        self.hollow([(1.5, 0, .4), (7, 0, .2), (14.5, 0, -.3)], [1.5, 1.5, .6], .5, (1, 1.2, 1))


def lower_teeth():
    """Root, tip and thickness of each."""
    for side in (-1, 1):
        for number, place in enumerate(smooth_path(JAW, 5)[13:28:2]):
            long = .95 + .45 * math.sin(number * 1.7 + 1) + number * .06
            yield Vector((place.x, place.y * side, place.z + .45)), Vector((place.x - .3, place.y * side * 1.05, place.z + .95 + long)), .27 + long * .06


def teeth(s):
    def tooth(root, tip, thick):
        root, tip = Vector(root), Vector(tip)
        bent = root.lerp(tip, .55) + Vector((thick * .55, 0, 0))
        s.tube("Bone", [root, root.lerp(bent, .5) + Vector((thick * .2, 0, 0)), bent, tip], [thick, thick * .92, thick * .6, thick * .05],
               IVORY, 7, .8)

    for side in (-1, 1):
        for number, place in enumerate(smooth_path(GUMS, 5)[2::2]):
            root = RAISED @ Vector((place.x, place.y * side, place.z - .25))
            is_fang, is_broken = number == 7, (number * 3 + side) % 11 == 0
            long = 1.1 + .55 * math.sin(number * 2.1) + number * .06
            if is_fang:
                tooth(root, (root.x - .9, root.y * 1.22, .05), .62)
            else:
                tooth(root, root + Vector((-.35, side * .1, -(.5 if is_broken else long))), .3 + long * .06)
    for place in lower_teeth():
        tooth(*place)


def shaded(field, bm, reaches=(.3, .7, 1.5)):
    """Pale where it stands out, brown in its hollows, and where it lay in the ground. The reaches are those of its shade."""
    places = np.array([corner.co for corner in bm.verts])
    normals = np.array([corner.normal for corner in bm.verts])
    open_sky = np.mean([np.clip(field.at(places + normals * far) / far, 0, 1) for far in reaches], axis=0)
    earth = np.clip(1 - (places[:, 2] - .2) / 1.1, 0, 1) * .3
    tones = np.clip(open_sky * 1.15 - .1 + normals[:, 2] * .08 - earth, 0, 1)
    return np.array([ramp(BONE, tone) for tone in tones])


def add_surface(s, paint, bm, colours):
    s.add(paint, [corner.co for corner in bm.verts], [[corner.index for corner in face.verts] for face in bm.faces], colours)
    bm.free()


def snow_on(field, bare):
    """What lies on a shape follows it a little higher, and breaks off with a round lip where it slopes. Around the teeth, which
    the `bare` one lacks, it has gathered."""
    rise = np.gradient(bare, field.step, axis=2)
    for axis in (0, 1, 2):
        for _ in range(2):
            rise = (np.roll(rise, 1, axis) + 2 * rise + np.roll(rise, -1, axis)) / 4
    x, y, _ = field.points()
    ragged = np.sin(x * 1.9 + np.sin(y * 2.3)) * np.sin(y * 1.7 + x * .6 + 1) + .5 * np.sin(x * 4.3 + y * 2)
    snow = field.copy(-melted(.2 + .04 * ragged - field.far, (rise - .52 - .15 * ragged) * .7, .22))
    for side in (-1, 1):
        snow.cut([(-6.6, side * 3.5, 2.7), (-5.2, side * 3.5, 2.9)], [1.5, 1.35], .3)   # the cheeks are a roof
        snow.cut([(-4.4, side * 4.4, 1.4), (-2.4, side * 4.3, 1.1)], [.6, .45], 0)
    return snow


def drift_at(x, y):
    """How high the wind has heaped it up along both jaws. It runs out so level that the light shows no edge."""
    way = np.array(smooth_path(JAW, 7))[:, :2]
    away = np.min([np.hypot(x - at, np.abs(y) - aside) for at, aside in way], axis=0)
    wide = 2.5 + .7 * np.sin(x * .55 + np.sign(y)) + .35 * np.sin(x * 1.7 + y * .8)
    high = .62 + .16 * np.sin(x * .8 + np.sign(y) * 2)
    share = away / wide
    return high * np.maximum(1 - share, 0) ** 2 - .04 - .5 * np.maximum(share - .9, 0)


def add_skull(s, triangles, is_snowed=True):
    head = Head(.14)
    bare = head.field.far.copy()
    head.add_sockets()
    head = head.field
    bm = thinned(*head.surface(), triangles)
    bm.verts.index_update()
    add_surface(s, "Bone", bm, shaded(head, bm))
    teeth(s)
    if not is_snowed:
        return
    points, faces = snow_on(head, bare).surface()
    bm = thinned(points, faces, triangles * .46, (head.at(points) > -.04) & (points[:, 2] > .3))
    bm.verts.index_update()
    add_surface(s, "Snow", bm, (1, 1, 1))
    bm = thinned(*heaped(drift_at, (-11, -7), (13.5, 7), .4, -.25), triangles * .16)
    bm.verts.index_update()
    # Beside the bone it is in the shade.
    away = np.clip(head.at([corner.co for corner in bm.verts]) / .5, 0, 1)[:, None]
    add_surface(s, "Drift", bm, away + (1 - away) * (.58, .66, .78))


def add_solid_skull(s):
    bm = thinned(*Head(.3).field.surface(), 500)
    bm.verts.index_update()
    add_surface(s, "Bone", bm, BONE[2])
