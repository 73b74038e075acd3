"""Maps of the nine worlds of the galaxy. Each has three: its colours; clouds, lights and water; and its slopes."""

import math

import numpy as np
from PIL import Image

import images
from noise import clouds, mixed, smooth
from output import output
from panorama import directions


def ridges(x, y, z, seed, octaves=6):
    """Mountain chains: noise that is folded where it crosses its middle."""
    total, loud = 0, 1
    for octave in range(octaves):
        total = total + loud * (1 - np.abs(clouds(x, y, z, seed + octave, 1) * 2 - 1)) ** 2
        x, y, z, loud = x * 2.07 + 3.1, y * 2.07 + 1.7, z * 2.07 + 5.3, loud * .5
    return total / 2


def cells(x, y, z, count, seed):
    """Distance to the border between the nearest two of so many points on the globe; a tone for each, and its place."""
    dice = np.random.default_rng(seed)
    points = dice.normal(size=(count, 3))
    points /= np.linalg.norm(points, axis=1, keepdims=True)
    for _ in range(6):  # they push each other apart, which makes nearly regular cells
        apart = points[:, None] - points[None]
        far = (apart ** 2).sum(-1) + 1e-3
        points += (apart / far[..., None] ** 2).sum(1) * .3 / count ** 2 * 4
        points /= np.linalg.norm(points, axis=1, keepdims=True)
    where = np.stack([x, y + 0 * x, z], -1).reshape(-1, 3).astype(np.float32)
    where /= np.linalg.norm(where, axis=1, keepdims=True)
    first, second, tone = (np.empty(len(where), np.float32) for _ in range(3))
    middles = np.empty_like(where)
    tones = dice.random(count)
    for at in range(0, len(where), 1 << 15):
        near = where[at:at + (1 << 15)] @ points.T.astype(np.float32)
        best = near.argmax(1)
        first[at:at + len(near)], tone[at:at + len(near)] = near.max(1), tones[best]
        middles[at:at + len(near)] = points[best]
        near[np.arange(len(near)), best] = -2
        second[at:at + len(near)] = near.max(1)
    border = np.arccos(np.clip(second, -1, 1)) - np.arccos(np.clip(first, -1, 1))
    return border.reshape(x.shape), tone.reshape(x.shape), middles.T.reshape(3, *x.shape)


def sky(x, y, z, seed, cover, bands=2.2):
    """Streaks that follow the turning of the globe, torn by a few storms."""
    dice = np.random.default_rng(seed)
    for _ in range(9):    # storms wind up what lies around them
        middle = dice.normal(size=3) * (1, .55, 1)
        a, b, c = middle / np.linalg.norm(middle)
        near = a * x + b * y + c * z
        turn = math.copysign(dice.uniform(3, 6), b) * np.exp(-(1 - near) * dice.uniform(22, 60))
        cos, sin = np.cos(turn), np.sin(turn)
        x, y, z = (x * cos + (b * z - c * y) * sin + a * near * (1 - cos), y * cos + (c * x - a * z) * sin + b * near * (1 - cos),
                   z * cos + (a * y - b * x) * sin + c * near * (1 - cos))
    bend = clouds(x * 2.4, y * 2.4, z * 2.4, seed, 3) * 2.4
    veil = clouds(x * 2.6 + bend, y * 2.6 * bands + bend * .7, z * 2.6 - bend, seed + 1, 8, .6)
    wisps = clouds(x * 9 + bend * 2, y * 20 + bend, z * 9, seed + 2, 7, .66)
    return smooth(.68 - cover, .80 - cover, veil + (wisps - .5) * .26) * (.80 + .2 * wisps)


def towns(x, y, z, land, seed):
    """Settlements: bright points that cluster on land, with roads between them."""
    where = smooth(.50, .72, clouds(x * 4, y * 4, z * 4, seed, 4))
    border, tone, _ = cells(x, y, z, 420, seed + 1)
    roads = smooth(.012, .002, border) * .5
    points = smooth(.62, .80, clouds(x * 60, y * 60, z * 60, seed + 2, 2)) * 1.2
    return np.clip((roads + points * (.5 + roads)) * where * land, 0, 1)


def slopes(height, steepness):
    """Directions of the ground as the shader of globes wants them."""
    rows, columns = height.shape
    girth = np.maximum(np.cos((np.arange(rows) + .5) / rows * math.pi - math.pi / 2), .08)[:, None]
    right = (np.roll(height, -1, 1) - np.roll(height, 1, 1)) / girth * columns / math.tau / 2
    up = (np.roll(height, 1, 0) - np.roll(height, -1, 0)) * rows / math.pi / 2
    return np.dstack([-right, -up]) * steepness


def desert(width, seed=31, dark=(.20, .060, .024), sand=(.80, .42, .17), pale=(.93, .74, .50), deep=(.006, .07, .11),
           shallow=(.03, .36, .34), sea=.375, cover=.14):
    x, y, z = directions(width)
    bend = clouds(x * 2.5, y * 2.5, z * 2.5, seed, 3) * 1.5
    level = clouds(x * 2.3, y * 2.3, z * 2.3, seed + 4, 8, .55)
    chains = ridges(x * 2.2 + bend * .3, y * 2.2, z * 2.2, seed + 6, 7)
    grain = clouds(x * 14 + bend, y * 30 + bend * 4, z * 14, seed + 8, 4)
    land = smooth(sea - .004, sea + .006, level)
    high = smooth(.42, .78, chains) * smooth(sea, sea + .10, level)
    # Canyons cut the plains where a slow noise crosses its middle.
    canyon = smooth(.020, .003, np.abs(clouds(x * 5 + bend, y * 5, z * 5, seed + 10, 6, .56) - .5)) * smooth(sea + .02, sea + .1, level)
    dunes = np.sin((x * 60 + y * 90 + bend * 26) + clouds(x * 8, y * 8, z * 8, seed + 12, 3) * 16) * .5 + .5
    erg = smooth(.52, .66, clouds(x * 3, y * 4, z * 3, seed + 14, 4)) * (1 - high)
    ground = mixed(sand, dark, np.clip(high * .85 + (grain - .5) * 1.1 + .16, 0, 1))
    fine = clouds(x * 38, y * 46, z * 38, seed + 13, 5, .62)
    ground = mixed(ground, pale, erg * (.45 + .3 * dunes)) * (.76 + .48 * fine)[..., None]
    ground = mixed(ground, np.array(dark) * .5, canyon * .75)
    ground = mixed(ground, pale, smooth(sea + .035, sea + .004, level) * .9)
    water = mixed(deep, shallow, smooth(sea - .07, sea, level))
    ground = mixed(water, ground, land)
    height = land * (level * .5 + high * chains * .15 + fine * .010 + erg * dunes * .006 + grain * .014 - canyon * .028)
    return ground, sky(x, y, z, seed + 20, cover, 3.2), towns(x, y, z, land * (1 - high), seed + 30), 1 - land, height


def snow(width, seed=52, deep=(.003, .020, .10), shallow=(.015, .26, .46), blue=(.10, .30, .56), white=(.56, .68, .84),
         rock=(.045, .060, .095), sea=.485, cover=.11):
    x, y, z = directions(width)
    level = clouds(x * 2.3, y * 2.3, z * 2.3, seed, 8, .57) + np.abs(y) ** 3 * .2
    chains = ridges(x * 2.6, y * 2.6, z * 2.6, seed + 5, 7)
    border, tone, _ = cells(x + .03 * clouds(x * 6, y * 6, z * 6, seed + 2, 3), y, z, 900, seed + 1)
    floes = smooth(sea - .055, sea - .01, level)  # the sea freezes near the land, and breaks into plates
    plates = smooth(.006, .014, border) * floes * smooth(.15, .5, tone + floes * .6)
    land = smooth(sea - .003, sea + .005, level)
    high = smooth(.50, .80, chains) * smooth(sea + .01, sea + .08, level)
    cracks = smooth(.020, .002, np.abs(clouds(x * 7, y * 7, z * 7, seed + 9, 6, .55) - .5)) * (1 - high)
    drift = clouds(x * 10, y * 26, z * 10, seed + 11, 5)
    ground = mixed(blue, white, smooth(sea - .01, sea + .13, level + (drift - .5) * .16))
    ground = mixed(ground, (.06, .30, .58), cracks * .62)
    fine = clouds(x * 34, y * 34, z * 34, seed + 13, 5, .62)
    ground = mixed(ground, rock, smooth(.60, .67, chains * .62 + fine * .38) * high * .85)
    ground = ground * (.80 + .40 * fine)[..., None]
    water = mixed(deep, shallow, smooth(sea - .16, sea, level))
    water = mixed(water, mixed((.34, .58, .76), (.72, .84, .92), tone), plates * .92)
    height = land * (.3 + level * .35 + high * chains * .15 + drift * .018 + fine * .010 - cracks * .025) + (1 - land) * plates * .012
    return (mixed(water, ground, land), sky(x, y, z, seed + 20, cover, 1.6), towns(x, y, z, land, seed + 30),
            (1 - land) * (1 - plates * .7) + cracks * land * .6, height)


def strange(width, seed=71, low=(.012, .17, .20), shoal=(.05, .50, .46), plant=(.62, .085, .050), bloom=(.95, .33, .12),
            stone=(.055, .075, .105), gold=(.95, .60, .16), sea=.485, cover=.10):
    """Coral plains between plates of basalt; from the joints of the plates shines gold."""
    x, y, z = directions(width)
    bend = clouds(x * 5, y * 5, z * 5, seed + 4, 5, .6) * .05
    border, tone, (a, b, c) = cells(x + bend, y - bend, z + bend, 1100, seed + 1)
    near = clouds(x * 1.7, y * 1.7, z * 1.7, seed, 8, .55)
    # Half of the height belongs to whole cells: coasts and plateaus run along them.
    level = near * .45 + .55 * clouds(a * 1.7, b * 1.7, c * 1.7, seed, 4, .5)
    land = smooth(sea - .003, sea + .003, level)
    basalt = smooth(sea + .085, sea + .09, level + (tone - .5) * .05)
    growth = clouds(x * 8, y * 8, z * 8, seed + 5, 7, .62)
    ground = mixed(plant, bloom, smooth(.40, .68, growth - (level - sea) * .9 + .04))
    ground = mixed(ground, np.array(plant) * .35, smooth(.56, .70, clouds(x * 4, y * 4, z * 4, seed + 7, 6)) * .75)
    ground = mixed(ground, mixed(stone, np.array(stone) * 2.4, tone * .7 + growth * .5), basalt)
    joints = smooth(.010, .002, border) * basalt
    # On a few plates, crystals have grown into squares within squares.
    rare = basalt * smooth(.86, .87, tone)
    steps = rare * smooth(.25, .5, np.abs((border * 52) % 1 - .5) * 2)
    ground = mixed(ground, gold, np.clip(joints * .55 + steps * .85, 0, 1))
    ground = mixed(ground, np.array(shoal) * 1.4 + .12, smooth(sea + .008, sea + .001, level) * land * .7)
    water = mixed(low, shoal, smooth(sea - .085, sea, level + (growth - .5) * .03))
    height = land * (.2 + level * .2 + basalt * .03 + tone * .022 * basalt + growth * .05 * (1 - basalt) - joints * .02) + steps * .008
    lights = np.clip(joints * smooth(.38, .62, growth) * 1.1 + steps, 0, 1)
    return mixed(water, ground, land), sky(x, y, z, seed + 20, cover, 2.6), lights, 1 - land, height


WORLDS = {
    "titan": lambda: desert(2048),
    "boreal": lambda: snow(2048),
    "zephyr": lambda: strange(2048),
    "marrow": lambda: desert(2048, 131, (.16, .10, .035), (.62, .46, .17), (.90, .84, .62), (.05, .02, .05), (.30, .12, .20), .30, .05),
    "wake": lambda: snow(2048, 152, (.02, .02, .03), (.10, .12, .15), (.40, .40, .43), (.82, .80, .77), (.09, .08, .08), .36, .02),
    "tarn": lambda: snow(2048, 252, (.002, .05, .05), (.02, .34, .28), (.20, .52, .50), (.84, .93, .92), (.03, .07, .07), .53, .09),
    "haven": lambda: strange(2048, 171, (.008, .07, .22), (.04, .38, .52), (.045, .20, .055), (.34, .44, .10), (.10, .11, .10),
                             (.85, .70, .42), .50, .15),
    "ember": lambda: strange(2048, 271, (.05, .008, .004), (.75, .16, .02), (.085, .050, .045), (.22, .09, .05), (.035, .030, .034),
                             (1.0, .42, .06), .46, .05),
    "umbra": lambda: strange(2048, 371, (.010, .006, .035), (.10, .05, .26), (.075, .030, .130), (.20, .07, .26), (.020, .018, .035),
                             (.80, .16, .72), .47, .08),
}


def write_numbers(name, values, quality):
    """At half the size, since it shows less than colours, but with each of the three values as fine as the others."""
    halved = (values[::2, ::2] + values[1::2, ::2] + values[::2, 1::2] + values[1::2, 1::2]) / 4
    Image.fromarray((np.clip(halved, 0, 1) * 255 + .5).astype(np.uint8)).save(output(name), quality=quality, subsampling=0)


for name, world in WORLDS.items():
    colours, clouded, lights, water, height = world()
    images.write(output(name + ".jpg"), images.to_screen(colours), 84)
    write_numbers(name + "_detail.jpg", np.dstack([clouded, lights, water]), 84)
    write_numbers(name + "_slopes.jpg", np.dstack([slopes(height, .42) * .5 + .5, np.full(height.shape, .5)]), 78)
