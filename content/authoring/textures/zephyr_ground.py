"""The reliefs of Zephyr's layers, each 7 m wide in the game; its stones, its crystal, and the ramp of its glow."""

import numpy as np

import images
from noise import mixed, smooth, tiling
from output import output

SIZE = 1024
ROW, COLUMN = (np.mgrid[0:SIZE, 0:SIZE] / SIZE).astype(np.float32)


def noise(across, along=None, seed=0):
    return tiling(SIZE, across, along, seed).astype(np.float32)


def honeycomb(across, rows, astray, bent, seed):
    """How far each pixel is from a joint, in cells, and a number from 0 to 1 for its cell."""
    dice = np.random.default_rng(seed)
    x, y = COLUMN + noise(14, seed=seed + 1) * bent, ROW + noise(14, seed=seed + 2) * bent
    first, second, number = np.full_like(x, 9), np.full_like(x, 9), np.zeros_like(x)
    for row, column in np.ndindex(rows, across):
        a, b = (column + row / 2 + dice.uniform(-astray, astray)) / across, (row + dice.uniform(-astray, astray)) / rows
        square = ((x - a - np.rint(x - a)) ** 2 + (y - b - np.rint(y - b)) ** 2) * across ** 2
        number[square < first] = dice.random()
        first, second = np.minimum(first, square), np.minimum(second, np.maximum(first, square))
    return (second - first) / 2, number


def silt():
    joint, number = honeycomb(7, 8, .33, .0022, 1)
    cracks = smooth(.022, .004, joint) * smooth(-1.3, .6, noise(4, seed=4))
    grit = smooth(2.6, 3.2, noise(90, seed=5))
    return .58 + number * .07 + noise(5, seed=6) * .04 + noise(40, seed=7) * .012 + noise(260, seed=8) * .014 - cracks * .42 + grit * .2


def moss():
    """Cushions that have grown into each other, and their tufts."""
    joint, number = honeycomb(17, 20, .48, .008, 9)
    tufts = np.abs(noise(60, seed=10))
    return .2 + smooth(-.2, .5, joint) * (.3 + .12 * number) + tufts * .09 + noise(5, seed=11) * .08 + noise(180, seed=12) * .05


def basalt():
    joint, number = honeycomb(5, 6, .05, .0007, 13)
    return (.5 + number * .4 + noise(16, seed=16) * .025 + noise(200, seed=17) * .012) * smooth(.004, .04, joint) ** .7


def embers():
    """The same floor, with joints that have opened."""
    joint, number = honeycomb(5, 6, .05, .0007, 13)
    return (.8 + number * .2) * smooth(.02, .09 + noise(4, seed=34) * .02, joint)


# In metres: where the courses of slabs end, where each is cut, and how its slabs are inlaid.
COURSES = [(2.5, (.6, 2.9, 5.1), ("frame", "", "")), (4.2, (0, 1.6, 3.5, 5.2), ("", "sign", "", "")), (7, (1.4, 4.3, 6.2), ("", "frame", ""))]


def paving():
    """What many have walked on: worn slabs, some of them cracked, with joints that have opened. The inlays are the
    brightest."""
    x, z = COLUMN * 7, ROW * 7
    wear, dice = noise(9, seed=53) + noise(50, seed=54) * .4, np.random.default_rng(18)
    crack, shard = honeycomb(5, 5, .45, .008, 55)
    height, left = np.zeros_like(x), 0
    for right, cuts, inlays in COURSES:
        for low, high, inlay in zip(cuts, (*cuts[1:], cuts[0] + 7), inlays):
            along = (z - low) % 7
            aside, ahead = np.minimum(x - left, right - x), np.minimum(along, high - low - along)
            edge, corner = np.minimum(aside, ahead), np.hypot(aside, ahead)
            tone, is_cracked = dice.uniform(.4, .54), dice.random() < .4
            face = tone + (shard - .5) * .07 * is_cracked + smooth(.5, 0, edge) * .03
            worn = np.minimum(edge - .012 - np.maximum(wear, 0) * .013, corner - .03 - np.maximum(wear, 0) * .04)
            if is_cracked:
                worn = np.minimum(worn, crack * 1.1 - .006)
            if inlay == "frame":
                line = np.minimum(np.abs(edge - .24), np.abs(edge - .36) + .015)
            elif inlay:
                far = np.hypot(x - (left + right) / 2, along - (high - low) / 2)
                line = np.minimum(np.abs(far - .42), np.maximum(far - .09, 0))
                line = np.minimum(line, np.where((far > .55) & (far < .8), np.minimum(np.abs(x - (left + right) / 2), np.abs(along - (high - low) / 2)), 9))
            if inlay:
                kept = smooth(1.1, .7, wear)
                face = face + (.97 - face) * smooth(.042, .03, line) * kept
            is_here = (edge >= 0) & (along < high - low)
            height = np.where(is_here, face * smooth(-.004, .022, worn) ** .7, height)
        left = right
    pits = smooth(2, 2.6, noise(120, seed=56)) * smooth(-.5, 1, noise(7, seed=57))
    return np.clip(height * (1 + noise(6, seed=20) * .04 + noise(40, seed=58) * .02 + noise(200, seed=21) * .02 - pits * .25), 0, 1)


def column_face():
    """Flakes have split off and left cracks and bubbles. Pale and rusty lichen grows in the hollows."""
    blotches, joint, number = noise(7, 3, 23), *honeycomb(6, 7, .35, .006, 40)
    cracks = smooth(.05, 0, np.abs(noise(2.5, 6, 24) + noise(30, seed=25) * .05)) * smooth(0, 1, noise(5, seed=26))
    flakes = number * smooth(0, .03, joint)
    bubbles = smooth(1.7, 2.3, noise(80, seed=41)) * smooth(-.5, 1, noise(6, seed=42))
    tone = .74 + (flakes - .5) * .22 + blotches * .04 + noise(40, seed=22) * .02 + noise(150, seed=27) * .03 - cracks * .3 - bubbles * .28
    heights = flakes * .7 + noise(14, seed=28) * .12 + noise(60, seed=22) * .02 - cracks * .35 - bubbles * .2
    colours = np.dstack([tone] * 3)
    for colour, across, seed in (((.92, .97, .86), 11, 43), ((.9, .7, .55), 19, 59)):
        # Each patch is lobed, has a pale rim, and dies off in its middle.
        reach = noise(across, seed=seed) + noise(70, seed=seed + 1) * .22
        lichen = smooth(1.35, 1.45, reach) * (1 - .6 * smooth(1.6, 2.2, reach)) * (.75 + .25 * smooth(-1, 1, noise(180, seed=45)))
        colours, heights = mixed(colours, colour, lichen * .7), heights + lichen * .05
    return np.clip(colours, 0, 1), heights


def wall():
    """What has broken off the columns: blocks at all heights, with worn edges, for where the ground shows between those
    that are models."""
    joint, number = honeycomb(7, 9, .42, .007, 35)
    small, other = honeycomb(17, 21, .45, .004, 36)
    face, worn = .7 * number + .3 * other, smooth(0, .13, joint) * (.85 + .15 * smooth(0, .1, small))
    grain, blotches = noise(150, seed=37), noise(6, seed=38)
    tone = .7 + (face - .5) * .2 + blotches * .05 + grain * .025 - (1 - worn) * .1
    return np.clip(tone, 0, 1), face * worn * 1.1 + noise(12, seed=39) * .12 + grain * .008


def dressed_stone():
    """It also lies as floors, where streaks would look smeared. So it is pitted and stained, alike to all sides."""
    pits = smooth(1.9, 2.5, noise(120, seed=33)) * smooth(-.6, .8, noise(7, seed=50))
    scratches = smooth(.02, 0, np.abs(noise(5, seed=51))) * smooth(.3, 1.2, noise(8, seed=52))
    stains, grain = noise(5, seed=29) * .03 + noise(24, seed=30) * .022, noise(200, seed=31)
    return .88 + stains + grain * .016 - pits * .2 - scratches * .12, noise(18, seed=32) * .03 + grain * .006 - pits * .12 - scratches * .08


def ancient_stone():
    """What the ancients cut has weathered: hairline cracks, faces that have flaked off, and a patina in their hollows."""
    tone, heights = dressed_stone()
    joint, number = honeycomb(4, 4, .5, .012, 61)
    cracks = smooth(.009, .002, joint) * smooth(-.1, .8, noise(5, seed=62))
    flaked = smooth(.9, 1, noise(7, seed=63) + noise(45, seed=64) * .3)
    rim = smooth(.78, .9, noise(7, seed=63) + noise(45, seed=64) * .3) - flaked
    patina = smooth(.3, 1.6, noise(4, seed=65) + noise(26, seed=66) * .45)
    tone = tone * (1 - .13 * flaked) + rim * .09 - cracks * .3 + (number - .5) * .05 - .03
    colours = mixed(np.dstack([tone] * 3), (.74, .98, .9), patina * .3)
    return np.clip(colours, 0, 1), heights + number * .05 - flaked * .22 - cracks * .3


def terraces(row, column, seed):
    """A plane of a crystal has grown from several squares at once: which step each pixel is on, and how near its edge."""
    dice, up = np.random.default_rng(seed), np.full_like(row, 9)
    for _ in range(9):
        y, x, start, slope = dice.uniform((.1, .1, 0, .7), (.9, .9, .16, 1.5))
        up = np.minimum(up, start + slope * np.maximum(np.abs(row - y), np.abs(column - x)))
    steps = up * 17
    return np.floor(steps).astype(int), steps % 1


def crystal():
    """Two faces of a cube side by side, a hopper and a plain one: their colours, and their glow."""
    row, column = (np.mgrid[0:512, 0:512] + .5) / 512
    inward = 1 - 2 * np.maximum(np.abs(row - .5), np.abs(column - .5))
    gold, navy = (.96, .78, .46), (.09, .19, .3)
    steps = [(0, gold), (.1, navy), (.3, gold), (.38, (.72, .34, .2)), (.48, (.24, .16, .36)), (.57, (.1, .5, .54)),
             (.67, (.06, .2, .3)), (.77, (.86, .6, .28)), (.84, (1, .93, .72))]
    step = np.searchsorted([start for start, _ in steps], inward) - 1
    # From near, all planes are stepped finely; some edges shine, and others have worn off.
    terrace, past = terraces(row, column, 46)
    tones, tints = np.random.default_rng(47).uniform((.72, 0), (1.3, 1), (64, 2))[terrace].transpose(2, 0, 1)
    edge = smooth(.2, .06, past) * (np.random.default_rng(48).random(64)[terrace] > .4)
    hopper = np.array([colour for _, colour in steps])[step] * (.8 + .2 * tones)[..., None]
    sheen = mixed(navy, (.13, .36, .43), smooth(.2, 1.8, row + column)) * tones[..., None]
    sheen = mixed(mixed(sheen, (.25, .17, .38), .45 * tints), (.62, .6, .5), .45 * edge)
    plain = mixed(gold, sheen, smooth(.045, .055, inward))
    shine = np.array([.34, .1, .34, .28, .15, .24, .1, .5, 1])[step]
    return np.hstack([hopper, plain]), np.hstack([hopper * shine[..., None], plain * np.where(inward < .05, .3, .14)[..., None]])


def glow_ramp():
    """From dark over ember to gold. Plants and lamps choose their place on it."""
    stops = [(0, 0, 0), (.045, .004, .003), (.2, .035, .005), (.5, .21, .035), (1, .66, .28)]
    light = np.dstack([np.interp(np.linspace(-.1, 4.1, 256), range(5), channel) for channel in zip(*stops)])
    return images.to_screen(np.repeat(light, 4, 0))


for relief in (silt, moss, basalt, embers, paving):
    images.write(output(f"{relief.__name__}.jpg"), np.dstack([relief()] * 3), 80)
for name, (tone, heights) in (("column", column_face()), ("wall", wall()), ("ancient", ancient_stone())):
    images.write(output(f"{name}.jpg"), tone if tone.ndim == 3 else np.dstack([tone] * 3), 80)
    images.write(output(f"{name}-normal.jpg"), images.normals_of(heights, 4), 80)
for name, picture in zip(("crystal", "crystal-glow", "glow"), (*crystal(), glow_ramp())):
    images.write(output(f"{name}.png"), picture)
