"""Makes dunes.glb: a desert that is flat in the middle and rises into dunes around it.

Run it as `python3 dunes.py ../../models/dunes.glb`; it needs nothing but Python.
"""

import json
import math
import struct
import sys
import zlib

AROUND, OUT = 180, 120  # corners of a ring, and rings: fine where players stand, coarse far away
NEAREST, FARTHEST = 0.5, 700
TEXTURE = 512
METRES_A_TEXTURE = 9


def height_at(x, z):
    far = min(max((math.hypot(x, z) - 25) / 60, 0), 1)
    dunes = math.sin(x * 0.045 + math.sin(z * 0.03) * 1.5) + math.sin(z * 0.07 + x * 0.02)
    ridge = math.exp(-(((z + 95 + 7 * math.sin(x * 0.03)) / 17) ** 2)) * 9
    return far * far * (dunes * 1.6 + 1.5) + ridge


def normalized(*parts):
    length = math.sqrt(sum(part * part for part in parts))
    return [part / length for part in parts]


def corners():
    places, normals, texture_places = [], [], []
    for ring in range(OUT):
        radius = NEAREST * (FARTHEST / NEAREST) ** (ring / (OUT - 1)) if ring else 0
        for i in range(AROUND + 1):
            turn = i / AROUND * 2 * math.pi
            x, z, step = radius * math.sin(turn), radius * math.cos(turn), 0.05 + radius * 0.01
            places += [x, height_at(x, z), z]
            normals += normalized(height_at(x - step, z) - height_at(x + step, z), 2 * step,
                                  height_at(x, z - step) - height_at(x, z + step))
            texture_places += [x / METRES_A_TEXTURE, z / METRES_A_TEXTURE]
    return places, normals, texture_places


def triangles():
    result = []
    for ring in range(OUT - 1):
        for i in range(AROUND):
            a = ring * (AROUND + 1) + i
            b, c, d = a + 1, a + AROUND + 1, a + AROUND + 2
            result += [a, c, d, a, d, b]
    return result


def ripples():
    """What the wind drew, as a picture of directions that repeats on all sides."""
    def height(x, y):
        u, v = x / TEXTURE * 2 * math.pi, y / TEXTURE * 2 * math.pi
        bend = math.sin(u) * 0.9 + math.sin(2 * u + v) * 0.5 + math.sin(3 * u - v) * 0.25
        wave = math.sin(v * 14 + bend * 2.2)
        return (wave + 0.35 * math.sin(v * 28 + bend * 5 + 1)) * (0.65 + 0.35 * math.sin(u + 2 * v + bend))

    heights = [[height(x, y) for x in range(TEXTURE)] for y in range(TEXTURE)]
    rows = bytearray()
    for y in range(TEXTURE):
        rows.append(0)
        for x in range(TEXTURE):
            across = heights[y][(x + 1) % TEXTURE] - heights[y][x - 1]
            along = heights[(y + 1) % TEXTURE][x] - heights[y - 1][x]
            rows += bytes(int(part * 127 + 128) for part in normalized(-across, -along, 1))
    return png(TEXTURE, TEXTURE, bytes(rows))


def png(width, height, rows):
    def chunk(kind, data):
        return struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))

    return (b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", struct.pack(">IIBBBBB", width, height, 8, 2, 0, 0, 0)) +
            chunk(b"IDAT", zlib.compress(rows, 9)) + chunk(b"IEND", b""))


def write_glb(file):
    places, normals, texture_places = corners()
    corner_numbers = triangles()
    parts = [struct.pack(f"<{len(places)}f", *places), struct.pack(f"<{len(normals)}f", *normals),
             struct.pack(f"<{len(texture_places)}f", *texture_places),
             struct.pack(f"<{len(corner_numbers)}I", *corner_numbers), ripples()]
    views, binary = [], b""
    for part in parts:
        views.append({"buffer": 0, "byteOffset": len(binary), "byteLength": len(part)})
        binary += part + b"\0" * (-len(part) % 4)
    count = len(places) // 3
    bounds = [[edge(places[axis::3]) for axis in range(3)] for edge in (min, max)]
    text = {
        "asset": {"version": "2.0"}, "scene": 0, "scenes": [{"nodes": [0]}], "nodes": [{"name": "Dunes", "mesh": 0}],
        "meshes": [{"primitives": [{"attributes": {"POSITION": 0, "NORMAL": 1, "TEXCOORD_0": 2}, "indices": 3,
                                    "material": 0}]}],
        "materials": [{"name": "Sand", "normalTexture": {"index": 0},
                       "pbrMetallicRoughness": {"baseColorFactor": [0.56, 0.29, 0.12, 1], "metallicFactor": 0,
                                                "roughnessFactor": 0.95}}],
        "textures": [{"source": 0}], "images": [{"bufferView": 4, "mimeType": "image/png"}],
        "accessors": [
            {"bufferView": 0, "componentType": 5126, "count": count, "type": "VEC3", "min": bounds[0], "max": bounds[1]},
            {"bufferView": 1, "componentType": 5126, "count": count, "type": "VEC3"},
            {"bufferView": 2, "componentType": 5126, "count": count, "type": "VEC2"},
            {"bufferView": 3, "componentType": 5125, "count": len(corner_numbers), "type": "SCALAR"}],
        "bufferViews": views, "buffers": [{"byteLength": len(binary)}],
    }
    description = json.dumps(text).encode()
    description += b" " * (-len(description) % 4)
    with open(file, "wb") as out:
        out.write(struct.pack("<4sII", b"glTF", 2, 28 + len(description) + len(binary)))
        out.write(struct.pack("<I4s", len(description), b"JSON") + description)
        out.write(struct.pack("<I4s", len(binary), b"BIN\0") + binary)


write_glb(sys.argv[1])
