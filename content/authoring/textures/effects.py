"""The pictures of particles, lines and decals. Most are white, and get their colour where they are used."""

import numpy as np

from images import to_screen, write
from output import output

SIDE = 256
X, Y = np.meshgrid(np.linspace(-1, 1, SIDE), np.linspace(1, -1, SIDE))
RADIUS, ANGLE = np.hypot(X, Y), np.arctan2(Y, X)


def ramp(low, high, value):
    share = np.clip((value - low) / (high - low), 0, 1)
    return share * share * (3 - 2 * share)


def clouds(seed, coarsest, falloff=1.5, stretch=1.0):
    """Noise about 0, of spread 1, that repeats on all sides; `coarsest` is in waves across the picture."""
    waves = np.fft.fftfreq(SIDE, 1 / SIDE)
    size = np.hypot(waves[None, :] * stretch, waves[:, None])
    weights = ramp(0, coarsest, size) / np.maximum(size, coarsest) ** falloff
    noise = np.fft.ifft2(np.fft.fft2(np.random.RandomState(seed).randn(SIDE, SIDE)) * weights).real
    return noise / noise.std()


def rays(seed, fewest, most):
    """Noise that changes only around the middle."""
    dice = np.random.RandomState(seed)
    noise = sum(np.sin(ANGLE * count + dice.uniform(0, 7)) / count ** 0.5 for count in range(fewest, most))
    return noise / noise.std()


def billows(seed, count):
    """The height of a heap of balls, from 0 to 1."""
    dice, height = np.random.RandomState(seed), np.zeros_like(X)
    x, y = X + clouds(seed, 5, 2) * 0.022, Y + clouds(seed + 1, 5, 2) * 0.022
    for _ in range(count):
        away, angle = dice.uniform(0, 1) ** 0.6 * 0.62, dice.uniform(0, 7)
        radius = dice.uniform(0.16, 0.3) * (1.35 - away * 0.8)
        inside = 1 - ((x - away * np.cos(angle)) ** 2 + (y - away * np.sin(angle)) ** 2) / radius ** 2
        height += (np.maximum(inside, 0) ** 1.2 * radius * (1.3 - away)) ** 2
    return np.sqrt(height / height.max())


def domes(seed, count, smallest, largest):
    """Of round lumps side by side: 1 on their backs, 0 in the creases between them."""
    dice = np.random.RandomState(seed)
    x, y = X + clouds(seed, 6, 1.8) * 0.025, Y + clouds(seed + 1, 6, 1.8) * 0.025
    highest, next_one = np.zeros_like(X), np.zeros_like(X)
    for _ in range(count):
        away, angle, radius = dice.uniform(0, 1) ** 0.5 * 0.8, dice.uniform(0, 7), dice.uniform(smallest, largest)
        inside = 1 - ((x - away * np.cos(angle)) ** 2 + (y - away * np.sin(angle)) ** 2) / radius ** 2
        height = np.sqrt(np.maximum(inside, 0)) * radius / largest
        next_one = np.maximum(next_one, np.minimum(highest, height))
        highest = np.maximum(highest, height)
    return ramp(-0.08, 0.5, highest - next_one) * ramp(0, 0.5, highest)


def drops(seed, count, nearest, largest):
    dice, cover = np.random.RandomState(seed), np.zeros_like(X)
    for _ in range(count):
        away, angle = dice.uniform(nearest, 0.88), dice.uniform(0, 7)
        along, across = X * np.cos(angle) + Y * np.sin(angle), Y * np.cos(angle) - X * np.sin(angle)
        radius = dice.uniform(0.3, 1) * largest * (1.2 - away)
        cover = np.maximum(cover, ramp(1, 0.75, np.hypot((along - away) / 1.6, across) / radius))
    return cover


def lightning(seed, forks):
    """How far each place is from a jagged line that runs from left to right, and from its forks."""
    dice, nearest = np.random.RandomState(seed), np.full_like(X, 9.0)

    def strike(start, end, jags):
        nonlocal nearest
        points = [np.array(start), np.array(end)]
        for _ in range(jags):
            middles = [(a + b) / 2 + (b - a)[::-1] * (1, -1) * dice.uniform(-0.3, 0.3) for a, b in zip(points, points[1:])]
            points = [point for pair in zip(points, middles) for point in pair] + points[-1:]
        for (ax, ay), (bx, by) in zip(points, points[1:]):
            share = np.clip(((X - ax) * (bx - ax) + (Y - ay) * (by - ay)) / ((bx - ax) ** 2 + (by - ay) ** 2), 0, 1)
            nearest = np.minimum(nearest, np.hypot(X - ax - share * (bx - ax), Y - ay - share * (by - ay)))
        return points

    trunk = strike((-0.85, 0), (0.85, 0), 5)
    for start in (trunk[i] for i in dice.randint(6, 24, forks)):
        strike(start, start + (dice.uniform(0.3, 0.5), dice.choice((-1, 1)) * dice.uniform(0.25, 0.5)), 3)
    return nearest


def save(name, cover, light=1.0):
    """`light` is one value or three for each pixel."""
    light = np.broadcast_to(np.atleast_3d(light), (SIDE, SIDE, 3))
    write(output(name + ".png"), np.dstack([to_screen(light), cover]))


ROUND = ramp(1, 0.8, RADIUS)

save("glow", (np.exp(-RADIUS ** 2 * 30) * 0.7 + np.exp(-RADIUS * 4.5) * 0.3) * ramp(1, 0.4, RADIUS))
save("shade", ramp(1, 0.15, RADIUS) ** 1.5)
# Of a thing with corners, which stands on three fifths of the picture's width.
save("box_shade", ramp(1, 0.45, (np.abs(X) ** 5 + np.abs(Y) ** 5) ** 0.2) ** 1.3)
save("spark", ramp(1, 0, RADIUS) ** 1.5)
save("ring", ramp(0.45, 0.86, RADIUS) ** 3 * ramp(0.97, 0.86, RADIUS) * np.clip(0.75 + rays(1, 8, 40) * 0.15, 0, 1))

# Told apart from the whole one without its colour, and by its dark rim from ground of the same brightness.
dash = np.abs(np.sin(ANGLE * 3))
bright = ramp(0.66, 0.78, RADIUS) * ramp(0.93, 0.87, RADIUS) * ramp(0.34, 0.46, dash)
dark = ramp(0.5, 0.68, RADIUS) * ramp(0.99, 0.94, RADIUS) * ramp(0.18, 0.32, dash) * 0.7
save("broken_ring", np.maximum(bright, dark), bright)
save("flash", np.clip(ramp(1, 0, RADIUS / (0.3 + 0.66 * np.abs(np.cos(ANGLE * 2.5)) ** 7 * (0.85 + rays(2, 1, 4) * 0.08)
                                           + np.abs(rays(3, 12, 30)) * 0.06)) ** 2 * 1.3, 0, 1) * ROUND)
save("grit", ramp(0.05, 0, RADIUS - 0.62 - rays(4, 2, 6) * 0.11), np.clip(0.6 + clouds(4, 2) * 0.2, 0.1, 1))
arms = np.sin(ANGLE * 3 + np.log(RADIUS + 0.06) * 7 + clouds(23, 3, 2) * 0.55) * 0.5 + 0.5
threads = np.sin(ANGLE * 7 + np.log(RADIUS + 0.06) * 19 + clouds(24, 3, 2) * 1.1) * 0.5 + 0.5
save("vortex", np.clip(arms ** 3 * (0.3 + threads * 0.7) * (0.2 + RADIUS ** 2 * 0.6) + np.exp(-RADIUS * 7) * 1.3
                       + ramp(0.7, 1, RADIUS) ** 2 * 0.5, 0, 1) * ramp(1, 0.96, RADIUS))

heap = billows(5, 46)
save("smoke", np.clip(ramp(0, 0.75, heap) * (0.9 + clouds(6, 6) * 0.07), 0, 1) * ROUND,
     np.clip(0.35 + heap * 0.7 + clouds(7, 8) * 0.05, 0, 1))
heap = billows(8, 40)
# Soft folds, and never a deep red: fire that rolls past the eyes must not flicker.
save("fire", ramp(0, 0.5, heap + clouds(9, 7) * 0.04 * ramp(0, 0.1, heap)) * ROUND,
     np.clip(0.3 + heap * 0.75 + clouds(10, 5, 1.7) * 0.05, 0.25, 1)[:, :, None] ** np.array((1, 1.45, 2.1)))
# What burst boils: domes that are hot on their backs, large ones with small ones on them, and soot in between.
heap, large, small = billows(34, 30), domes(37, 11, 0.36, 0.5), domes(35, 60, 0.16, 0.26)
heat = np.clip(0.1 + large * (0.67 + small * 0.25) * (0.5 + heap * 0.7) + clouds(36, 9, 1.7) * 0.03, 0.04, 1)
save("blaze", ramp(0, 0.3, heap + clouds(35, 7) * 0.035 * ramp(0, 0.1, heap)) * ROUND,
     heat[:, :, None] ** np.array((1.4, 1.75, 2.2)))
save("dust", ramp(1, 0.05, RADIUS) * np.clip(0.62 + clouds(11, 2.5, 1.9) * 0.2, 0, 1))
save("wisp", ramp(1, 0, RADIUS) * np.clip(0.45 + clouds(12, 6, 1.4, stretch=5) * 0.3, 0, 1))

# Lines run from left to right.
CORE = np.exp(-Y ** 2 * 22) * 0.8 + np.exp(-Y ** 2 * 4) * 0.2
save("beam", np.clip(CORE * (0.9 + clouds(13, 2, 2) * 0.12), 0, 1) * ramp(1, 0.7, np.abs(Y)))
save("bolt", CORE * ramp(1, 0.7, np.abs(Y)) * ramp(-1, -0.88, X) * ramp(1, -0.7, X))
away = lightning(40, 3)
save("arc", np.clip(ramp(0.024, 0.006, away) + np.exp(-away * 16) * 0.3, 0, 1) * ramp(0.95, 0.6, RADIUS))
save("tread", ramp(0.95, 0.7, np.abs(Y)) * (0.35 + 0.65 * ramp(-0.2, 0.3, np.sin((X + np.abs(Y) * 0.25) * np.pi * 3))))
# Their arms run out in points: with blunt ends they would look cut off by the edge of the band.
half = 0.28 * np.clip((0.95 - np.abs(Y)) / 0.6, 0, 1) ** 0.6
save("chevrons", ramp(0.05, -0.05, np.abs(X + np.abs(Y) * 0.55 - 0.3) - half) * ramp(0.95, 0.85, np.abs(Y)))

embers = ramp(0.25, 0, np.abs(clouds(14, 7, 2.2))) * ramp(0.5, 0.1, RADIUS + clouds(15, 4) * 0.08)
save("scorch", np.clip(ramp(0.95, 0.25, RADIUS * (1 + rays(16, 4, 40) * 0.07 + clouds(22, 6) * 0.08)) * (0.92 + clouds(17, 9, 1) * 0.08), 0, 1) * ROUND,
     embers[:, :, None] * np.array((0.16, 0.035, 0.004)))
pool = RADIUS - 0.36 - rays(18, 3, 14) * 0.055 - np.maximum(rays(19, 9, 22) - 0.7, 0) * 0.2
save("splat", np.maximum(ramp(0.015, -0.015, pool), drops(20, 34, 0.42, 0.085)) * ROUND,
     np.clip(0.3 + ramp(0, -0.3, pool) * 0.5 + clouds(21, 5, 2) * 0.14, 0.08, 1))

# What bullets leave: a hole with a chipped rim in steel, stone and ice, and a dimple in sand and snow. Both take
# the colour of what they are in from their surroundings, since little of them hides it.
chip = RADIUS * (1 + rays(25, 3, 9) * 0.1 + rays(26, 9, 24) * 0.05)
hole, rim = ramp(0.3, 0.2, chip), ramp(0.72, 0.5, chip + clouds(27, 12) * 0.03)
save("dent", np.maximum(hole * 0.95, rim * np.clip(0.42 + clouds(28, 10) * 0.1, 0, 1)),
     np.clip((1 - hole) * (0.35 + ramp(0.3, 0.6, chip) * 0.6 + clouds(29, 14) * 0.08), 0.012, 1))
dip = RADIUS * (1 + rays(30, 2, 7) * 0.07)
wall = ramp(0.3, 0.52, dip) * ramp(0.85, 0.6, dip)
save("dimple", np.clip(ramp(0.5, 0.05, dip) * 0.6 + wall * (0.13 + clouds(31, 9) * 0.07) + drops(32, 26, 0.6, 0.06) * 0.15, 0, 1),
     ramp(0.25, 0.6, dip) * 0.85 + 0.03)
