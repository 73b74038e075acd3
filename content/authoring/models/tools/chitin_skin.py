"""The one material of all aliens, and its textures: colour, surface (rough, metallic), normal and glow.

Each patch has a small painter: it gets u (along the part) and v (across it), both 0..1, and returns height,
brightness, roughness, metallic and heat. Heat is the light from inside, 0..1.
"""

import os
import tempfile

import numpy as np

import images
from curves import unit, wobble
from materials import new_material, packed_image
from nodes import mix, wire

# Where each kind of surface lies in the shared texture: left, bottom, right, top.
SHELL = (0.0, 0.5, 0.5, 1.0)       # one whole armour plate, front to back
LIMB = (0.5, 0.75, 1.0, 1.0)       # one leg segment, joint to joint
HORN = (0.5, 0.5, 1.0, 0.75)       # root to tip
VENT_LIME = (0.0, 0.25, 0.25, 0.5)     # armour with glowing slits
VENT_MAGENTA = (0.25, 0.25, 0.5, 0.5)
SKIN = (0.5, 0.25, 0.75, 0.5)      # soft folds between the plates
EYE_LIME = (0.75, 0.25, 0.875, 0.5)
EYE_MAGENTA = (0.875, 0.25, 1.0, 0.5)
GLOW_LIME = (0.0, 0.0, 0.25, 0.25)     # thin membrane, lit from inside
GLOW_MAGENTA = (0.25, 0.0, 0.5, 0.25)
WING_LIME = (0.5, 0.0, 0.75, 0.25)
WING_MAGENTA = (0.75, 0.0, 1.0, 0.25)

SIZE = 1024
LIME = np.array([(0.0, 0.02, 0.01), (0.02, 0.26, 0.06), (0.34, 0.80, 0.07), (0.86, 1.0, 0.48)])
MAGENTA = np.array([(0.02, 0.0, 0.02), (0.38, 0.01, 0.26), (1.0, 0.10, 0.52), (1.0, 0.80, 0.88)])
AMBER = np.array([(0.03, 0.0, 0.0), (0.42, 0.05, 0.01), (1.0, 0.40, 0.04), (1.0, 0.88, 0.50)])
FUSE = np.array([(0.16, 0.01, 0.0), (0.85, 0.26, 0.02), (1.0, 0.70, 0.10), (1.0, 0.98, 0.66)])
ICE = np.array([(0.0, 0.01, 0.04), (0.02, 0.18, 0.46), (0.16, 0.62, 1.0), (0.78, 0.96, 1.0)])


def step(low, high, x):
    t = np.clip((x - low) / (high - low), 0, 1)
    return t * t * (3 - 2 * t)


def cells(u, v, count, seed):
    """Distance to the nearest border between random cells: veins, cracks, scales."""
    seeds = np.random.default_rng(seed).random((count, 2))
    distance = np.sort(np.stack([np.hypot(u - a, v - b) for a, b in seeds]), axis=0)
    return (distance[1] - distance[0]) * np.sqrt(count)


def soft(u, v, scale, seed=0):
    return wobble(np.stack([u, v, u * 0], -1), scale, seed)


def shell(u, v):
    side = np.abs(v - 0.5) * 2
    edge = np.minimum(np.minimum(u, 1 - u) * 1.0, (1 - side) * 0.5)
    rim = step(0.075, 0.045, edge)
    groove = step(0.02, 0.0, np.abs(edge - 0.085))
    # Growth lines follow the back edge like the rings of a mussel; few and wide, so they read.
    growth = (u + 0.22 * side ** 2) * 5.0 + 0.06 * soft(u, v, 0.13)
    ring = growth - np.floor(growth)
    terrace = step(0.0, 0.12, ring) * (1 - ring) * step(0.25, 0.6, u)
    rib = step(0.05, 0.0, np.abs(side - 0.45 - 0.12 * u)) * step(0.1, 0.3, u)
    pits = step(0.10, 0.05, cells_distance(u, v, 60, 3)) * (1 - rim) * step(0.55, 0.2, u)
    height = 1.2 * rim - 1.5 * groove + 0.9 * terrace + 0.7 * rib - 0.6 * pits
    bright = 0.62 + 0.30 * rim - 0.34 * groove + 0.13 * terrace - 0.2 * pits + 0.10 * rib
    bright += 0.05 * soft(u, v, 0.08, 4)
    rough = 0.45 + 0.2 * groove + 0.12 * rim + 0.07 * soft(u, v, 0.05, 5)
    return height, bright, rough, 0.55 - 0.3 * rim, u * 0


def cells_distance(u, v, count, seed):
    seeds = np.random.default_rng(seed).random((count, 2))
    return np.min([np.hypot(u - a, v - b) for a, b in seeds], axis=0) * np.sqrt(count) * 0.6


def limb(u, v):
    ridge = np.abs(np.sin(v * np.pi * 3))
    cuff = step(0.05, 0.0, np.abs(u - 0.82)) + step(0.04, 0.0, np.abs(u - 0.14))
    line = step(0.22, 0.0, ridge) * step(0.14, 0.2, u) * step(0.8, 0.72, u)
    bright = 0.62 - 0.34 * cuff - 0.16 * line + 0.26 * step(0.84, 0.95, u) + 0.05 * soft(u, v, 0.09)
    return -1.6 * cuff - 0.8 * line, bright, 0.47 + 0.2 * cuff, u * 0 + 0.45, u * 0


def horn(u, v):
    """Growth rings near the root, polished towards the tip."""
    ring = (u * 9 + 0.15 * soft(u, v, 0.2)) % 1.0
    swell = np.minimum(ring, (1 - ring) * 5)                    # slow rise, quick but soft fall
    streak = soft(u * 0.15, v, 0.035, 2)
    fade = step(0.85, 0.4, u)
    bright = 0.64 + 0.26 * u + (0.07 * streak - 0.16 * step(0.25, 0.0, swell)) * fade
    return (swell * 0.8 + 0.3 * streak) * fade, bright, u * 0 + 0.60, u * 0, u * 0


def vent(u, v):
    height, bright, rough, metal, heat = shell(u, v)
    side = np.abs(v - 0.5) * 2
    slant = u + 0.28 * side
    for middle in (0.40, 0.58, 0.76):
        width = 0.036 * step(0.10, 0.24, side) * step(0.86, 0.55, side)
        gap = np.abs(slant - middle) - width
        lip = step(0.035, 0.0, np.abs(gap - 0.02))
        inside = step(0.008, -0.012, gap) * (width > 0.006)
        heat = np.maximum(heat, inside * (0.62 + 0.38 * step(0.0, -0.03, gap)))
        height = height * (1 - inside) + 1.1 * lip - 2.2 * inside
        bright = bright * (1 - 0.8 * inside) + 0.12 * lip
    return height, bright, rough, metal, heat


def skin(u, v):
    fold = np.abs(np.sin((u * 6 + 0.25 * soft(u, v, 0.2)) * np.pi))
    return fold * 1.6, 0.30 + 0.32 * fold, 0.62 - 0.1 * fold, u * 0, u * 0


def membrane(u, v):
    """Light behind a skin: thick veins, fine ones between them, hot where the skin is thinnest."""
    bend_u, bend_v = u + 0.07 * soft(u, v, 0.16, 2), v + 0.07 * soft(u, v, 0.16, 6)
    trunk, twig = cells(bend_u, bend_v, 22, 11), cells(bend_u, bend_v, 110, 4)
    thick = np.maximum(step(0.15, 0.03, trunk), 0.30 * step(0.20, 0.04, twig))
    bulge = step(0.05, 1.1, trunk)
    heat = (0.42 + 0.26 * soft(u, v, 0.34, 8) + 0.55 * bulge) * (1 - 0.86 * thick)
    return thick * 2.4 + bulge * 2, 0.30 - 0.2 * thick, 0.42 + 0.2 * thick, u * 0, heat


def wing(u, v):
    """Stained glass: dim panes, dark leading, brightest at the root and along the rim."""
    vein = np.minimum(cells(u * 0.8, v, 44, 5), np.abs(np.sin(v * np.pi * 3)) * 2.2 + 0.02)
    lead = step(0.14, 0.05, vein)
    pane = 0.22 + 0.34 * (1 - u) + 0.12 * soft(u, v, 0.12, 3) + 0.3 * step(0.9, 1.0, u)
    return lead * 1.5, 0.22 + 0.10 * lead, u * 0 + 0.62, u * 0, pane * (1 - 0.92 * lead)


def eye(u, v):
    """u runs from the middle of the lens to its rim."""
    pupil = step(0.10, 0.16, u)
    spokes = 0.5 + 0.5 * np.sin(v * np.pi * 2 * 14)
    heat = pupil * (1.0 - 0.55 * step(0.16, 0.5, u)) * (0.85 + 0.15 * spokes)
    heat = np.maximum(heat * step(0.74, 0.6, u), 0.03)
    return u * 0, 0.12 + 0.25 * step(0.6, 0.8, u), u * 0 + 0.08, u * 0, heat


PATCHES = [(SHELL, shell, LIME), (LIMB, limb, LIME), (HORN, horn, LIME),
           (VENT_LIME, vent, LIME), (VENT_MAGENTA, vent, MAGENTA), (SKIN, skin, LIME),
           (EYE_LIME, eye, LIME), (EYE_MAGENTA, eye, MAGENTA),
           (GLOW_LIME, membrane, LIME), (GLOW_MAGENTA, membrane, MAGENTA),
           (WING_LIME, wing, LIME), (WING_MAGENTA, wing, MAGENTA)]


def ember(heat, ramp):
    """Heat to light: dark, then the pure colour, then nearly white."""
    where = np.clip(heat, 0, 1) * (len(ramp) - 1)
    return np.stack([np.interp(where, range(len(ramp)), ramp[:, i]) for i in range(3)], -1)


def paint(light):
    colour, surface, normal, glow = (np.ones((SIZE, SIZE, 4), np.float32) for _ in range(4))
    for (left, bottom, right, top), painter, ramp in PATCHES:
        x0, y0, x1, y1 = (round(e * SIZE) for e in (left, bottom, right, top))
        v, u = np.mgrid[0:1:(y1 - y0) * 1j, 0:1:(x1 - x0) * 1j]
        height, bright, rough, metal, heat = painter(u, v)
        area = np.s_[y0:y1, x0:x1]
        colour[area][..., :3] = np.clip(bright, 0, 1)[..., None] * (1.0, 0.98, 1.0)
        surface[area][..., 0] = 1
        surface[area][..., 1] = np.clip(rough, 0.05, 1)
        surface[area][..., 2] = np.clip(metal, 0, 1)
        slope_y, slope_x = np.gradient(height * 2.6)
        n = unit(np.stack([-slope_x, -slope_y, np.ones_like(height)], -1))
        normal[area][..., :3] = n * 0.5 + 0.5
        glow[area][..., :3] = ember(heat, light if ramp is LIME else ramp) * (heat > 0.001)[..., None]
    return {"colour": colour, "surface": surface, "normal": normal, "glow": glow}


def skin_material(light):
    """`light` burns in the patches that are named after lime."""
    material = new_material("Chitin")
    material.use_backface_culling = False       # plates and wings are open at the back
    tree, textures = material.node_tree, {}
    with tempfile.TemporaryDirectory() as folder:
        for name, pixels in paint(light).items():
            path = os.path.join(folder, name + ".jpg")
            fine = pixels[::-1, :, :3]
            coarse = (fine[::2, ::2] + fine[1::2, ::2] + fine[::2, 1::2] + fine[1::2, 1::2]) / 4
            images.write(path, coarse if name in ("surface", "colour") else fine, 80)
            textures[name] = wire(tree, "ShaderNodeTexImage",
                                  image=packed_image(path, name in ("colour", "glow"))).outputs[0]
    tint = wire(tree, "ShaderNodeVertexColor", layer_name="tint").outputs["Color"]
    surface = wire(tree, "ShaderNodeSeparateColor", {0: textures["surface"]}).outputs
    inputs = {"Base Color": mix(tree, 1.0, textures["colour"], tint, "MULTIPLY"), "Roughness": surface[1],
              "Metallic": surface[2], "Emission": textures["glow"],
              "Normal": wire(tree, "ShaderNodeNormalMap", {"Color": textures["normal"]}).outputs[0]}
    for name, source in inputs.items():
        tree.links.new(source, tree.nodes["Principled BSDF"].inputs[name])
    return material
