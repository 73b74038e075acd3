"""The roof of the frozen caves, seen only from within; the icicles on it, and the daylight that falls through it.
Light comes through ice from everywhere, so every facet is painted as it shines."""

import math

import bmesh
import bpy
import numpy as np
from mathutils import Matrix, Vector, noise

from cave_plan import DEN_HEIGHT, DEN_RADIUS, DOME_HEIGHT, DOME_RADIUS, SKYLIGHT, SKYLIGHT_RADIUS, TUNNELS
from frost import Sculpture, ramp
from glb import clear_scene, write_glb
from noise import smooth
from shapes import smooth_path

WIDEST_AT, CHIMNEY_TOP = 1.5, DOME_HEIGHT + 7
OPENING = Vector((*SKYLIGHT, DOME_HEIGHT + 1))
THICK_TO_THIN = [(0, .018, .11), (0, .065, .3), (0, .19, .56), (.01, .46, .84), (.3, .85, 1), (1, 1, 1)]
# Each tunnel is known by the light in it.
LIGHTS = {"Maw": (.75, .05, .75), "Blue gallery": (.12, 1, 1), "Crawl": (.05, .85, .55), "Old shaft": (1, .5, .16), "Rift": (1, .06, .16)}
PATHS = {name: smooth_path([(*at, wide) for at, wide in zip(tunnel.points, tunnel.widths)], 10) for name, tunnel in TUNNELS.items()}


def bubbles():
    """(x, y, radius, height) of all that is hollow."""
    yield 0, 0, DOME_RADIUS + .4, DOME_HEIGHT
    for name, tunnel in TUNNELS.items():
        yield from ((x, y, wide / 2 + .5, tunnel.height) for x, y, wide in PATHS[name])
        yield *tunnel.points[-1], DEN_RADIUS + .4, max(DEN_HEIGHT, tunnel.height)


def hollow(triangles):
    clear_scene()
    bm = bmesh.new()
    for x, y, radius, high in bubbles():
        bmesh.ops.create_icosphere(bm, subdivisions=4 if radius > 20 else 2, radius=1,
                                   matrix=Matrix.Translation((x, y, WIDEST_AT)) @ Matrix.Diagonal((radius, radius, high - WIDEST_AT, 1)))
    bmesh.ops.create_cone(bm, cap_ends=True, segments=12, radius1=SKYLIGHT_RADIUS * 1.3, radius2=SKYLIGHT_RADIUS * .8, depth=18,
                          matrix=Matrix.Translation((*SKYLIGHT, CHIMNEY_TOP - 7)))
    thing = bpy.data.objects.new("Hollow", bpy.data.meshes.new("Hollow"))
    bpy.context.collection.objects.link(thing)
    bm.to_mesh(thing.data)
    thing.modifiers.new("Joined", "REMESH").voxel_size = .9
    bm = shaped(thing)
    for corner in bm.verts:
        deep = .5 + 1.3 * float(smooth(4, 14, corner.co.z))
        corner.co += corner.normal * (noise.noise(corner.co * .14) + noise.noise(corner.co * .45) * .55) * deep
    bmesh.ops.delete(bm, geom=[corner for corner in bm.verts if not -2.5 < corner.co.z < CHIMNEY_TOP], context="VERTS")
    bmesh.ops.triangulate(bm, faces=bm.faces)
    bmesh.ops.reverse_faces(bm, faces=bm.faces)
    bm.to_mesh(thing.data)
    thing.modifiers.new("Fewer", "DECIMATE").ratio = triangles / len(bm.faces)
    return shaped(thing)


def shaped(thing):
    bm = bmesh.new()
    bm.from_object(thing, bpy.context.evaluated_depsgraph_get())
    bm.normal_update()
    thing.modifiers.clear()
    return bm


def shine(point, glint):
    thin = .24 + 1 * math.exp(-((point - OPENING).length / 18) ** 1.25) + .24 * noise.noise(point * .06) + glint
    thin += .26 * smooth(.14, 0, abs(noise.noise(point * .045 + Vector((4, 0, 0))))) + .2 * smooth(7, 0, point.z)
    colour, inside = ramp(THICK_TO_THIN, thin), smooth(DOME_RADIUS, DOME_RADIUS + 6, math.hypot(point.x, point.y, point.z * 1.1))
    name = min(TUNNELS, key=lambda name: min(math.dist(point.xy, at) for at in TUNNELS[name].points))
    pulse = .62 + .3 * math.cos((point.xy.length - DOME_RADIUS - 12) * .3)
    return colour + (np.array(LIGHTS[name]) * max(pulse + glint * 2.6, .08) ** 1.5 - colour) * inside * (pulse + .08)


def roof(bm):
    s = Sculpture("ice_cave")
    for face in bm.faces:
        glint = s.any(-.025, .025) + .13 * (face.normal.dot((OPENING - face.calc_center_median()).normalized()) - .5) + .16 * (s.any(0, 1) < .015)
        s.add("Ice", [corner.co for corner in face.verts], [range(len(face.verts))], [shine(corner.co, glint) for corner in face.verts])
    s.write()
    mesh = bpy.data.meshes["Ice"]
    places = mesh.uv_layers.new().data
    for face in mesh.polygons:
        axes = (0, 1) if abs(face.normal.z) > .8 else (1, 2) if abs(face.normal.x) > abs(face.normal.y) else (0, 2)
        for loop, corner in zip(face.loop_indices, face.vertices):
            places[loop].uv = [mesh.vertices[corner].co[axis] / 200 + .5 for axis in axes]
    write_glb("ice_cave")


def icicles(bm):
    s = Sculpture("ice_cave_icicles")
    for face in bm.faces:
        root = face.calc_center_median()
        is_rim = SKYLIGHT_RADIUS < math.dist(root.xy, SKYLIGHT) < SKYLIGHT_RADIUS + 5
        if face.normal.z < -.55 and root.z > 5.5 and s.any(0, 1) < (.3 if is_rim else .14 * smooth(.15, .4, noise.noise(root * .11))):
            for _ in range(3):
                top, long = root + Vector((s.any(-.8, .8), s.any(-.8, .8), .5)), root.z * s.any(.25, 1) ** 2 * .36
                rings = [[top + Vector((math.cos(turn) * wide, math.sin(turn) * wide, -down)) * long for turn in (4.2, 2.1, 0)]
                         for wide, down in ((.09, 0), (.04, .3), (.002, 1))]
                for side, glint in enumerate((-.1, 0, .1)):
                    corners = [ring[side - 1] for ring in rings] + [ring[side] for ring in rings[::-1]]
                    s.add("Ice", corners, [(0, 5, 4, 1), (1, 4, 3, 2)], [shine(root, glint + (top.z - corner.z) / long * .08) for corner in corners])
    s.write()


def daylight():
    s = Sculpture("ice_cave_daylight")
    for _ in range(22):
        turn, far = s.any(0, math.tau), s.any(.2, 1)
        way, side = Vector((math.cos(turn), math.sin(turn), 0)), Vector((math.cos(turn * 5), math.sin(turn * 5), 0)) * s.any(.5, 1.8)
        top, foot = OPENING + way * far * SKYLIGHT_RADIUS * .75, Vector((*SKYLIGHT, 1)) + way * far * 14
        rows = [(0, 0), (.15, 1), (.55, .45), (1, 0)]
        s.add("Light", [top.lerp(foot, share) + side * across * (1 + share) for share, _ in rows for across in (-1, 0, 1)],
              [(row * 3 + column, row * 3 + column + 1, row * 3 + column + 4, row * 3 + column + 3) for row in range(3) for column in range(2)],
              [np.array((.6, .82, 1)) * bright * (across == 0) for _, bright in rows for across in (-1, 0, 1)])
    s.write()


facets = hollow(8000)
roof(facets)
icicles(facets)
daylight()
coarse = hollow(1800)
# Units' ways and shots end at the walls. The roof lets a pointer through from above.
for name, is_part in (("ice_cave_walls", lambda face: face.calc_center_median().z < 4), ("ice_cave_solid", lambda face: face.calc_center_median().z >= 4)):
    solid = Sculpture(name, 180)
    solid.add("Ice", [corner.co for corner in coarse.verts], [[corner.index for corner in face.verts] for face in coarse.faces if is_part(face)], (1, 1, 1))
    solid.write()
