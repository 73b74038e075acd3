"""The steel of wrecks: plates with seams and rivets, the deck of a ship, and the signs above its doors. What repeats
is nearly white: the material gives the tint."""

import numpy as np

import images
from noise import smooth, tiling
from output import output


def plates(size=512, rows=4, columns=2):
    row, column = np.mgrid[0:size, 0:size] / size
    row = row * rows
    column = column * columns + np.floor(row) % 2 / 2
    down, across = (np.minimum(way % 1, 1 - way % 1) / count for way, count in ((row, rows), (column, columns)))
    plate = smooth(.001, .006, np.minimum(down, across))
    rivets = smooth(.006, .003, np.hypot(down - .02, across - .02))
    tones = np.random.default_rng(1).uniform(.72, .95, (rows, columns))[row.astype(int), column.astype(int) % columns]
    shade = tones * (.35 + .65 * plate) * (1 + tiling(size, 6, seed=2) * .05 + tiling(size, 90, 4, 3) * .02) * (1 - .3 * rivets)
    images.write(output("plates.jpg"), images.to_screen(np.dstack([shade] * 3)), 84)
    images.write(output("plates-normal.jpg"), images.normals_of(plate + rivets * .6, 1.2), 86)


def deck(size=1024):
    """8 m of floor: slabs of 4 by 2 m between drains, worn pale where people walked, and a few gratings."""
    down, across = np.mgrid[0:size, 0:size] / size * 8
    row, column = np.floor(down / 2).astype(int), np.floor(across / 4 + np.floor(down / 2) % 2 / 2).astype(int) % 2
    y, x = down % 2, (across + np.floor(down / 2) % 2 * 2) % 4
    edge = np.minimum(np.minimum(y, 2 - y), np.minimum(x, 4 - x))
    gap, bevel = smooth(.045, .03, edge), smooth(.04, .075, edge)
    bolts = smooth(.035, .022, np.hypot(np.minimum(y, 2 - y) - .16, np.minimum(x, 4 - x) - .16))
    is_grating = (row == 2) & (column == 0) & (edge > .22)
    bars = smooth(.25, .45, np.abs((x * 9) % 1 - .5) * 2) * is_grating
    tones = np.random.default_rng(6).uniform(.55, .82, (4, 2))[row, column]
    wear, grime = tiling(size, 5, seed=8), tiling(size, 26, seed=9)
    scratches = smooth(2.1, 2.9, tiling(size, 4, 150, 10)) + smooth(2.2, 3, tiling(size, 150, 5, 11))
    shade = tones * (1 + .07 * wear + .06 * grime + .02 * tiling(size, 200, seed=12)) + .1 * scratches + .16 * (bevel * (1 - bevel)) * 4 * .5
    shade = shade * (1 - .9 * gap) * (1 - .45 * bolts) * np.where(is_grating, .12 + .75 * bars, 1)
    images.write(output("deck.jpg"), images.to_screen(np.dstack([shade * tint for tint in (.97, 1, 1.03)])), 84)
    height = bevel + bolts * .3 + np.where(is_grating, bars * .8 - .8, 0) + scratches * .04
    images.write(output("deck-normal.jpg"), images.normals_of(height, 1.5), 86)
    rough = np.clip(.62 + .13 * wear + .1 * grime - .2 * smooth(.6, 1.6, tiling(size, 7, seed=13)), .2, 1)
    images.write(output("deck-surface.jpg"), np.dstack([1 - .7 * gap, np.maximum(rough, gap), np.zeros_like(rough)]), 80)


def signs(high=128):
    """One row for each kind of room, with a pictogram, its number and a bar of stripes; from the top down as in SIGNS
    of maps/wreck.py."""
    y, x = np.mgrid[0:high, 0:high * 4] / high
    y = .5 - y

    def disc(u, v, radius):
        return radius - np.hypot(x - u, y - v)

    def box(u, v, wide, tall, turn=0):
        a, b = x - u, y - v
        a, b = a * np.cos(turn) + b * np.sin(turn), b * np.cos(turn) - a * np.sin(turn)
        return np.minimum(wide / 2 - np.abs(a), tall / 2 - np.abs(b))

    def both(*forms):
        return np.minimum.reduce(forms)

    def any_of(*forms):
        return np.maximum.reduce(forms)
    ray = [(np.cos(turn), np.sin(turn), turn) for turn in np.arange(8) * np.pi / 4]
    pictures = [
        any_of(both(disc(.5, 0, .38), -disc(.5, 0, .3)), both(box(.5, 0, .07, .5), disc(.5, 0, .3)), box(.5, 0, .2, .2)),                     # airlock
        any_of(*[box(.5 + way, 0, .06, .36 - way * .0, 0) for way in (-.3, .3)], *[box(.38 + .17 * step, 0, .24, .07, side) for step in (0, 1) for side in (.8, -.8)]),  # gangway
        any_of(both(box(.5, 0, .7, .6), -box(.5, 0, .58, .48)), box(.5, .1, .6, .07), box(.5, .02, .12, .22)),                                   # hold
        any_of(*[box(.5 + a * .19, b * .19, .38, .065, turn) for a, b, turn in ray[::1] if round(turn / np.pi * 4) % 4 in (0, 1, 2, 3)],
               *[box(.5 - a * .19, -b * .19, .38, .065, turn) for a, b, turn in ray[:4]], *[disc(.5 + a * .33, b * .33, .06) for a, b, _ in ray]),  # cryo
        any_of(both(disc(.34, .06, .3), disc(.62, .2, .34)), both(disc(.72, -.05, .26), disc(.5, .1, .3)), box(.5, -.2, .06, .36)),               # garden
        any_of(box(.5, -.1, .74, .12), box(.16, .0, .07, .5), box(.84, -.14, .07, .26), box(.58, .02, .46, .1), disc(.29, .05, .09)),             # quarters
        any_of(disc(.5, 0, .1), *[both(disc(.5, 0, .38), -disc(.5, 0, .17), np.cos(np.arctan2(y, x - .5) * 3 + np.pi / 2) * .2) for _ in (0,)]),   # reactor
        any_of(both(disc(.5, 0, .27), -disc(.5, 0, .13)), *[box(.5 + a * .3, b * .3, .13, .12, turn) for a, b, turn in ray]),                      # engines
        any_of(both(disc(.5, 0, .3), -disc(.5, 0, .23)), disc(.5, 0, .08), *[box(.5 + a * .2, b * .2, .42, .055, turn) for a, b, turn in ray]),    # bridge
        any_of(both(any_of(disc(.5, .12, .2), box(.5, -.08, .4, .4)), -disc(.5, .12, .09)), box(.34, -.33, .1, .14, -.4), box(.66, -.33, .1, .14, .4))]  # pods
    bars = {"0": "abcdef", "1": "bc", "2": "abged", "3": "abgcd", "4": "fgbc", "5": "afgcd", "6": "afgedc", "7": "abc", "8": "abcdefg", "9": "abcdfg"}
    places = {"a": (0, 1), "d": (0, -1), "g": (0, 0), "b": (1, .5), "c": (1, -.5), "e": (-1, -.5), "f": (-1, .5)}

    def digit(sign, u):
        return any_of(*[box(u + a * .13, b * .24, *((.22, .075) if a == 0 else (.075, .22))) for a, b in (places[bar] for bar in bars[sign])])
    rows = []
    for number, picture in enumerate(pictures, 1):
        stripes = any_of(*[both(box(2.75 + step * .22, 0, .12, 2, -.5), box(3.2, 0, 1.1, .34)) for step in range(5)])
        rows.append(smooth(-.008, .008, any_of(picture, *[digit(sign, 1.45 + .46 * place) for place, sign in enumerate(f"{number:02}")], stripes)))
    lit = np.vstack(rows + [np.zeros_like(rows[0])] * 6)
    images.write(output("signs.png"), images.to_screen(np.dstack([.004 + lit * tint for tint in (.16, 1, .88)])))


plates()
deck()
signs()
