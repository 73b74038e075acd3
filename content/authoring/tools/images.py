"""Pictures as arrays: rows from the top down, three or four values from 0 to 1 for each pixel."""

import bpy
import numpy as np


def to_screen(light):
    """Amounts of light as the numbers that a picture file holds."""
    light = np.clip(light, 0, 1)
    return np.where(light < 0.0031308, light * 12.92, 1.055 * light ** (1 / 2.4) - 0.055)


def normals_of(heights, steepness):
    """A picture of directions for heights that repeat on all sides; green points up the picture."""
    right = (np.roll(heights, -1, 1) - np.roll(heights, 1, 1)) * steepness
    up = (np.roll(heights, 1, 0) - np.roll(heights, -1, 0)) * steepness
    normals = np.dstack([-right, -up, np.ones_like(right)])
    return normals / np.linalg.norm(normals, axis=2, keepdims=True) * 0.5 + 0.5


def read(path):
    image = bpy.data.images.load(path)
    pixels = pixels_of(image)
    bpy.data.images.remove(image)
    return pixels


def pixels_of(image):
    width, height = image.size
    pixels = np.empty(width * height * 4, np.float32)
    image.pixels.foreach_get(pixels)
    return pixels.reshape(height, width, 4)[::-1]


def write(path, pixels, quality=88):
    """As JPEG or PNG, by the ending."""
    height, width, channels = pixels.shape
    image = bpy.data.images.new("written", width, height, alpha=channels == 4)
    whole = pixels if channels == 4 else np.dstack([pixels, np.ones((height, width))])
    image.pixels.foreach_set(np.clip(whole[::-1], 0, 1).astype(np.float32).ravel())
    scene = bpy.data.scenes.new("writing")
    scene.view_settings.view_transform, scene.render.dither_intensity = "Standard", 0
    settings = scene.render.image_settings
    settings.file_format = "PNG" if path.endswith(".png") else "JPEG"
    settings.color_mode, settings.quality, settings.compression = "RGBA" if channels == 4 else "RGB", quality, 100
    image.save_render(path, scene=scene)
    bpy.data.scenes.remove(scene)
    bpy.data.images.remove(image)
