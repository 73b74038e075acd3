"""The pictures of a level: those from which the game makes its ground, and the minimap."""

import json
import math
import struct
import zlib

import numpy as np

import images
import templates
from blur import blurred
from noise import mixed, smooth
from things import Thing

MINIMAP = 512


def write_png(file, pixels):
    """Whole numbers as they are, with the first row at the bottom."""
    def chunk(kind, data):
        return struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))
    height, width, channels = pixels.shape
    rows = pixels[::-1].astype(np.uint8).reshape(height, -1)
    head = struct.pack(">IIBBBBB", width, height, 8, {3: 2, 4: 6}[channels], 0, 0, 0)
    body = zlib.compress(np.pad(rows, ((0, 0), (1, 0))).tobytes(), 9)
    with open(file, "wb") as opened:
        opened.write(b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", head) + chunk(b"IDAT", body) + chunk(b"IEND", b""))


def write_sheet(sheet, name, stem, material, file_for):
    """Returns the object that shows it."""
    low = math.floor(sheet.heights.min())
    amplitude = math.ceil((sheet.heights.max() - low) / sheet.cell + .01)
    steps = np.round((sheet.heights - low) / (amplitude * sheet.cell) * 255 * 256).astype(int)
    write_png(file_for(f"textures/{stem}-heights.png"), np.dstack([steps >> 8, steps & 255, 0 * steps]))
    # Sixteen steps are enough, since the reliefs fray every border, and they keep the file small.
    write_png(file_for(f"textures/{stem}-weights.png"), np.round(sheet.weights * 15) * 17)
    images.write(file_for(f"textures/{stem}-shade.jpg"), images.to_screen(sheet.shade[::-1]), 80)

    rows, columns = sheet.heights.shape
    thing = Thing(name, at=(-sheet.half[0], low, -sheet.half[1]), layer="Ground")
    thing.set("BuiltMesh", material=material)
    return thing.set("TerrainGenerator", initTerrainOnStart=True, xSize=columns - 1, zSize=rows - 1, size=sheet.cell,
                     amplitude=amplitude, hasFineHeights=True, noiseTex=f"{stem}-heights.png",
                     splatTex=f"{stem}-weights.png", shadowTex=f"{stem}-shade.jpg")


def cells_under(far, near):
    """The keys of the coarse cells that the fine sheet covers."""
    middle = far.cell / 2
    return np.flatnonzero(near.holds(far.x + middle, far.z + middle)).tolist()


def write_minimap(file, ground, half, material, solids):
    """North is up. It is dull, so that blips stand out, and darker still where nobody can go."""
    paints = json.loads((templates.CONTENT / "materials" / f"{material}.json").read_text())
    layers = [np.add(layer["colour"], layer["deepColour"]) / 2 for layer in paints["layers"]]
    metres = 2 * max(half) / MINIMAP
    x, z = np.meshgrid(*[(np.arange(MINIMAP) + .5) * metres - max(half)] * 2)
    near, far = (sheet.weights[sheet.pixel_of(x, z)][..., :len(layers)] @ layers for sheet in ground.sheets)
    picture = np.where(ground.near.holds(x, z)[..., None], near, blurred(far, 4 / metres))

    blocked = smooth(35, 50, ground.slope(x, z))
    for thing in solids:
        radius, (east, north) = thing.radius() * .85, thing.place()
        part = tuple(slice(max(int((way + max(half) - radius) / metres) - 1, 0),
                           max(int((way + max(half) + radius) / metres) + 2, 0)) for way in (north, east))
        blocked[part] = np.maximum(blocked[part], smooth(radius + metres, radius - metres, np.hypot(x[part] - east, z[part] - north)))
    picture = mixed(picture, np.multiply(paints["colour"], .5), blocked)

    heights = ground.height(x, z) + blocked
    north, east = np.gradient(blurred(heights, .6 / metres), metres)
    light = 1 + np.clip((east - north) * .22, -.35, .35) - .18 * smooth(0, 2, blurred(heights, 3 / metres) - heights)
    light *= np.where((np.abs(x) < half[0]) & (np.abs(z) < half[1]), 1, .6)
    images.write(file, mixed(picture, picture.mean(2, keepdims=True), .25)[::-1] * light[::-1, :, None], 84)
