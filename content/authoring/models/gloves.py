"""The hands of players. Their origin is the palm."""

import math

import bmesh
from mathutils import Vector

from hard_export import export
from kit import Model
from shapes import bevel_sharp


def bone(m, a, b, width, thick, paint="graphite", out=(0, 0, 1)):
    """A bevelled block from a to b; `out` is the side its thickness is measured on."""
    a, b, out = Vector(a), Vector(b), Vector(out)
    way = (b - a).normalized()
    side = way.cross(out).normalized()
    up = side.cross(way)
    bm = bmesh.new()
    bmesh.ops.create_cube(bm, size=1)
    for v in bm.verts:
        narrow = .90 if v.co.y > 0 else 1.0
        v.co = (a + b) / 2 + side * v.co.x * width * narrow + way * v.co.y * ((b - a).length + thick
                                                                              * .35) + up * v.co.z * thick * narrow
    bevel_sharp(bm, min(width, thick) * .24)
    bmesh.ops.recalc_face_normals(bm, faces=bm.faces)
    m.put(bm, paint)


def finger(m, joints, width, out, armour=True):
    """Three segments of dark fabric; armour sits on the first two."""
    for i, (a, b) in enumerate(zip(joints, joints[1:])):
        a, b, size = Vector(a), Vector(b), width * (1 - i * .08)
        way = (b - a).normalized()
        outward = Vector(out[i])
        bone(m, a, b, size, size * .92, "graphite", outward)
        if armour and i < 2:
            up = (outward - way * outward.dot(way)).normalized()
            lift = up * size * .40
            bone(m, a + lift + way * .003, b + lift - way * .004, size * .90, size * .34, "shell" if i == 0 else "grey",
                 outward)


def cuff(m, wrist, elbow, out):
    wrist, elbow, out = Vector(wrist), Vector(elbow), Vector(out)
    way = (elbow - wrist).normalized()
    up = (out - way * out.dot(way)).normalized()
    bone(m, wrist, wrist + way * .05, .062, .050, "rubber", out)
    bone(m, elbow, wrist + way * .035, .092, .078, "graphite", out)
    bone(m, elbow + up * .020, wrist + way * .05 + up * .016, .080, .058, "shell", out)
    bone(m, wrist + way * .075 + up * .036, wrist + way * .100 + up * .038, .070, .026, "accent", out)
    bone(m, wrist + way * .125 + up * .0475, wrist + way * .19 + up * .050, .010, .008, "glow", out)


def glove_grip():
    """The right hand closed around any weapon's grip."""
    m = Model("glove_grip", fine=.003)
    bone(m, (.024, -.046, -.034), (.036, .022, -.036), .086, .030, "rubber", (1, -.2, 0))
    bone(m, (.036, -.040, -.030), (.046, .014, -.032), .070, .016, "shell", (1, -.2, 0))
    bone(m, (.004, -.050, -.004), (.010, -.046, -.066), .050, .026, "rubber", (0, -1, 0))
    for i, z in enumerate((-.022, -.044, -.065)):
        finger(m, [(.036, .022, z), (.017, .048, z - .001), (-.018, .044, z - .003), (-.027, .014, z - .004)],
               .0205 - i * .001,
               [(1, 1, 0), (0, 1, 0), (-1, 0, 0)])
    finger(m, [(.037, .024, .000), (.030, .056, -.004), (.010, .064, -.007), (-.006, .056, -.008)], .0195,
           [(1, .3, 0), (1, 1, 0), (0, 1, 0)])
    finger(m, [(.012, -.050, -.006), (-.022, -.034, .004), (-.029, .004, .004), (-.028, .032, .001)], .021,
           [(0, -1, .4), (-1, 0, .3), (-1, 0, .2)])
    cuff(m, (.030, -.062, -.040), (.085, -.285, -.115), (.45, 0, .9))
    return m


def glove_open():
    """The left hand, palm up, with the projector of the command menu in its palm."""
    m = Model("glove_open", fine=.003)
    bone(m, (0, -.050, -.004), (0, .042, .000), .090, .030, "graphite")
    bone(m, (0, -.046, -.018), (0, .038, -.014), .080, .016, "shell")
    m.tube(.024, .012, (.002, -.004, .014), "graphite", "z", 16, .002)
    m.tube(.017, .014, (.002, -.004, .0145), "glow", "z", 16, .001)
    m.tube(.009, .017, (.002, -.004, .0145), "graphite", "z", 12, .001)
    for i, (x, long) in enumerate(((-.034, .95), (-.0115, 1.05), (.0115, 1.0), (.034, .82))):
        spread = x * .22
        a, b = Vector((x, .044, .000)), Vector((x + spread, .044 + .042 * long, .004 + i * .002))
        c = b + Vector((spread * .5, .026 * long, .012 + i * .003))
        d = c + Vector((0, .014 * long, .016))
        finger(m, [a, b, c, d], .0200, [(0, 0, -1)] * 3)
    finger(m, [(-.036, -.034, .004), (-.068, -.004, .012), (-.078, .026, .026), (-.074, .046, .042)], .021,
           [(-.5, 0, -1)] * 3)
    cuff(m, (0, -.062, -.006), (.010, -.290, -.050), (0, 0, 1))
    return m


def glove(side):
    """At ease, as when it holds a controller: thumb up, palm inwards, with a short cuff."""
    m = Model("glove_" + side, fine=.003, texture=512).part("Base", flip=side == "left")
    bone(m, (.008, -.050, -.004), (.014, .026, -.002), .086, .030, "graphite", (1, 0, 0))
    bone(m, (.021, -.044, -.003), (.027, .020, -.001), .074, .016, "accent", (1, 0, 0))
    for i, (z, long) in enumerate(((.031, 1.0), (.009, 1.06), (-.013, 1.0), (-.034, .82))):
        joints = [Vector((.014, .030, z))]
        for length, curl in ((.040, 14 + i * 7), (.027, 42 + i * 10), (.021, 68 + i * 10)):
            joints.append(joints[-1] + Vector((-math.sin(math.radians(curl)), math.cos(math.radians(curl)), 0)) * length
                          * long)
        finger(m, joints, .02, [(1, .5, 0), (1, 1, 0), (.3, 1, 0)])
    finger(m, [(.002, -.038, .026), (-.014, -.010, .054), (-.024, .018, .062), (-.032, .040, .058)], .0215,
           [(.3, 0, 1)] * 3)
    m.tube(.030, .04, (.008, -.066, -.004), "rubber", sides=10)
    m.lathe([(.030, -.074), (.040, -.082), (.046, -.15), (.040, -.158), (.034, -.15)], (.008, 0, -.004), "shell",
            sides=10)
    m.tube(.0455, .02, (.008, -.112, -.004), "accent", sides=10)
    m.tube(.035, .004, (.008, -.153, -.004), "glow", sides=10)
    return m


export(glove("left"))
export(glove("right"))
export(glove_grip())
export(glove_open())
