"""Finds the places of the props of a biome's table."""

import collections
import itertools
import math
import random
import zlib

import numpy as np

import templates
from noise import smooth
from regions import patches, ripple, turned
from solids import Solids
from things import Thing
from triangles import height_between


class Taken:
    """The discs on which something stands."""

    SQUARE = 8

    def __init__(self):
        self.squares = collections.defaultdict(list)

    def _around(self, x, z, radius):
        columns, rows = (range(int((way - radius) // self.SQUARE), int((way + radius) // self.SQUARE) + 1) for way in (x, z))
        return [self.squares[column, row] for column in columns for row in rows]

    def is_free(self, x, z, radius):
        return all(math.hypot(x - a, z - b) >= radius + other for square in self._around(x, z, radius) for a, b, other in square)

    def take(self, x, z, radius):
        for square in self._around(x, z, radius):
            square.append((x, z, radius))


class Dresser:
    """Each rule draws from dice of its own, so that a change of one moves little of the others."""

    # Metres by which a cliff may reach into a lane.
    INTRUSION = .9
    # How far sand lies before a wall.
    BANK = 4.5
    # Degrees from which ground looks like a wall.
    BARE = 50
    # The share of the litter that is left where the ground is kept clear.
    TRODDEN = .3

    def __init__(self, ground, half, seed, standing, aloft=()):
        self.ground, self.half, self.seed = ground, half, seed
        self.taken, self.reserved = Taken(), Taken()
        # How much of the sky each pixel of the ground misses.
        self.hidden = np.zeros_like(ground.near.paint_x)
        # The rocks of all cliffs, each with the heights of the ground before and behind it.
        self.walls = []
        # Things grow in none of them, and below a roof only as high as that lets them.
        self.solids = Solids(ground)
        for thing in (*standing, *aloft):
            self.solids.add(thing)
        for thing in standing:
            for discs in (self.taken, self.reserved):
                discs.take(*thing.place(), thing.radius() * .9)

    def _dice(self, rule):
        seed = zlib.crc32(f"{self.seed} {rule.props} {getattr(rule, 'stands', '')} {getattr(rule, 'on', '')}".encode())
        return random.Random(seed), np.random.default_rng(seed)

    def _places(self, numbers, count):
        return [numbers.uniform(-side + 4, side - 4, count) for side in self.ground.near.half]

    def _area(self):
        return 4 * math.prod(self.ground.near.half)

    def cliffs(self, rule):
        ground, (dice, numbers) = self.ground, self._dice(rule)
        x, z = self._places(numbers, int(self._area() * 4))
        is_wall = ground.slope(x, z) > rule.steeper - 12
        x, z = x[is_wall], z[is_wall]
        east, north = ground.rise(x, z, 1.5)
        steepness = np.maximum(np.hypot(east, north), 1e-6)
        across = np.array([ground.height(x + east / steepness * way, z + north / steepness * way) for way in range(-5, 6)])
        foot, top = across.min(0), across.max(0)
        share = (ground.height(x, z) - foot) / np.maximum(top - foot, 1e-6)
        fits = ((np.abs(share - rule.stands) < .14) & (top - foot > rule.higher) & (rule.where.distance(x, z) < 0)
                & (np.diff(across, axis=0).max(0) > math.tan(math.radians(rule.steeper))))
        facing = np.degrees(np.arctan2(-east, -north))
        row = Taken()
        for x, z, foot, top, facing, room in zip(*(way[fits] for way in (x, z, foot, top, facing, ground.clear.distance(x, z)))):
            prop, width = dice.choice(rule.props), dice.uniform(*rule.width)
            rock = Thing(prop, prop, (x, z), facing + dice.uniform(-1, 1) * rule.turns, width, seated=True)
            radius = rock.radius()
            if room + self.INTRUSION < radius * .8 or not row.is_free(x, z, radius * rule.spacing) \
                    or not self.reserved.is_free(x, z, radius * .6):
                continue
            bottom = min(rock.position(ground)[1], foot + (top - foot) * .1) - .3
            summit, height = foot + (top - foot) * dice.uniform(*rule.reaches), templates.measures(prop)[2]
            rock.scale = (width, (summit - bottom) / height, width)
            rock.at = (x, bottom, z)
            self._reach_down(rock)
            row.take(x, z, radius * rule.spacing)
            self.taken.take(x, z, radius * .8)
            self.solids.add(rock)
            self.walls.append((rock, foot, top))
            yield self.shade_below(rock)

    def _reach_down(self, rock):
        """Stretches a rock, whose top stays, until no side of its foot hangs in the air."""
        (x, bottom, z), (wide, tall, deep) = rock.at, rock.scale
        if (gap := self._gap_below(rock, bottom)) > .1:
            rock.at = x, bottom - gap - .3, z
            rock.scale = wide, tall + (gap + .3) / templates.measures(rock.template)[2], deep

    def _gap_below(self, rock, bottom):
        """How far above the ground a corner of its foot hangs, where that falls away."""
        foot = templates.foot(rock.template)
        if foot is None:
            return 0
        east, up, north = np.multiply(foot, rock.scale).T
        x, z = turned(east, north, rock.yaw())
        return float((bottom + up - self.ground.height(x + rock.at[0], z + rock.at[-1])).max())

    def scatter(self, rule):
        ground, (dice, numbers) = self.ground, self._dice(rule)
        x, z = self._places(numbers, int(self._area() * rule.density / 1000))
        fits = rule.where.distance(x, z) < 0
        if rule.on:
            fits &= np.any([ground.painted(layer).distance(x, z) < 0 for layer in rule.on], axis=0)
        if rule.in_hollows:
            fits &= ground.hollows().distance(x, z) < 0
        if rule.patches:
            fits &= patches(rule.patches, .35, dice.randrange(999)).distance(x, z) < 0
        wishes = [wish for place in zip(x[fits], z[fits]) for wish in self._with_company(rule, dice, place)]
        if not wishes:
            return
        x, z = np.array([thing.at for thing in wishes]).T
        for thing, slope, room, headroom in zip(wishes, ground.slope(x, z), ground.clear.distance(x, z), self.solids.room(x, z)):
            radius, is_solid = thing.radius(), templates.is_solid(thing.template)
            has_room = room > radius if is_solid else room > -1.5 or dice.random() < self.TRODDEN
            if rule.slopes[0] <= slope <= rule.slopes[1] and has_room and headroom > thing.height() and self.taken.is_free(*thing.at, radius * .7):
                self.taken.take(*thing.at, radius * .7)
                if is_solid and not thing.leans and (gap := self._gap_below(thing, thing.position(ground)[1])) > .25:
                    thing.lift -= gap
                if is_solid:
                    self.solids.add(thing)
                yield self.shade_below(thing, rule.drift)

    def seat_walls(self, bank):
        """Rocks stand on the slope that they hide, and would seem to stand on their tips. So that begins only behind
        their faces, and the wind heaps sand against these: so many metres, and gently, since units walk there."""
        near, clear = self.ground.near, self.ground.clear
        most, heaped = np.full_like(near.heights, np.inf), np.zeros_like(near.heights)
        for rock, foot, top in self.walls:
            reach = sum(rock.half_size()) + self.BANK
            part = tuple(slice(max(int((way + half - reach) / near.cell), 0), int((way + half + reach) / near.cell) + 2)
                         for way, half in zip(rock.place()[::-1], near.half[::-1]))
            x, z, heights = near.x[part], near.z[part], near.heights[part]
            outside, (wide, deep) = beyond(rock, x, z), rock.half_size()
            aside, ahead = turned(x - rock.at[0], z - rock.at[-1], -rock.yaw())
            sides = 2 * np.maximum(np.abs(aside) - wide - 2, 0) + 3 * np.maximum(ahead - deep - 1.5, 0)
            lowered = np.minimum(foot + sides + 99 * smooth(.6, .9, (heights - foot) / (top - foot)) - heights, 0)
            most[part] = np.minimum(most[part], heights + lowered * smooth(self.BANK, 2, -ahead - deep))
            heaped[part] = np.maximum(heaped[part], np.clip(1 - (outside + .8) / self.BANK, 0, 1) ** 1.8 * smooth(foot + 3, foot + 1, heights))
        inside = np.minimum(near.half[0] - np.abs(near.x), near.half[1] - np.abs(near.z))
        room = clear.distance(near.x, near.z)
        loose = smooth(0, 18, inside) * smooth(0, 1.5, self.ground.firm.distance(near.x, near.z))
        near.heights += np.minimum(most - near.heights, 0) * smooth(-1, 0, room) * loose
        heaped *= np.clip(.75 + ripple(near.x, near.z, 11, 40) * .6, .2, 1.3) * smooth(-4.5, -2.5, room) * loose
        near.heights += heaped * bank
        for rock, _, _ in self.walls:
            self._reach_down(rock)
        share = height_between(heaped, (near.paint_x + near.half[0]) / near.cell, (near.paint_z + near.half[1]) / near.cell)
        near.coat(0, smooth(.08, .45, share) * .85)

    def fill_gaps(self):
        """Steep ground that still shows between the rocks gets more of them, each like its neighbour."""
        ground, near, dice = self.ground, self.ground.near, random.Random(self.seed)
        x, z = near.paint_x, near.paint_z
        inside = (np.abs(x) < self.half[0] + 4) & (np.abs(z) < self.half[1] + 4)
        gaps = inside & (ground.slope(x, z) > self.BARE)
        for rock, _, _ in self.walls:
            self._hide(gaps, rock)
        places = np.argwhere(gaps).tolist()
        dice.shuffle(places)
        # Wide ones first: fewer are needed then, and each costs time to draw.
        for widths, (row, column) in itertools.product([(7, 9), (4.6, 5.8), (3, 4.2)], places):
            if not gaps[row, column]:
                continue
            at = float(x[row, column]), float(z[row, column])
            like = min(self.walls, key=lambda wall: math.dist(wall[0].place(), at))[0].template
            wide, deep, tall = templates.measures(like)
            width = dice.uniform(*widths) / (wide + deep)
            east, north = ground.rise(*at, 1.5)
            rock = Thing(like, like, at, math.degrees(math.atan2(-east, -north)) + dice.uniform(-14, 14), width, seated=True)
            radius = rock.radius()
            part, _ = near.around(at, radius)
            heights = near.height(x[part], z[part])
            foot, top = float(heights.min()), float(heights.max())
            if (top - foot < 1.5 or ground.clear.distance(*at) + self.INTRUSION < radius * .8 or ground.firm.distance(*at) < radius
                    or not self.reserved.is_free(*at, radius * .6)):
                continue
            summit = top + (top - foot) * dice.uniform(0, .2)
            rock.scale, rock.at = (width, (summit - foot + .3) / tall, width), (at[0], foot - .3, at[1])
            self._reach_down(rock)
            self._hide(gaps, rock)
            self.taken.take(*at, radius * .8)
            self.solids.add(rock)
            self.walls.append((rock, foot, top))
            yield self.shade_below(rock)

    def _hide(self, gaps, rock):
        """Strikes out the places in which a rock stands; its corners are cut."""
        part, _ = self.ground.near.around(rock.place(), sum(rock.half_size()))
        x, z = turned(self.ground.near.paint_x[part] - rock.at[0], self.ground.near.paint_z[part] - rock.at[-1], -rock.yaw())
        (left, back), (wide, deep) = np.multiply(templates.stand(rock.template), rock.scale[::2])
        gaps[part] &= np.hypot((x - left) / wide, (z - back) / deep) > 1

    @staticmethod
    def _with_company(rule, dice, place):
        def prop(at, scale):
            name = dice.choice(rule.props)
            return Thing(name, name, at, dice.uniform(*rule.turns), scale, -rule.sinks * scale, True, rule.leans)
        first = prop(place, dice.uniform(*rule.scale))
        yield first
        for _ in range(dice.randint(0, rule.company)):
            aside = turned(0, first.radius() * dice.uniform(1.3, 2.8), dice.uniform(0, 360))
            yield prop((place[0] + aside[0], place[1] + aside[1]), first.scale * dice.uniform(.35, .75))

    def horizon(self, rule):
        dice, _ = self._dice(rule)
        for number in range(rule.count):
            prop, (east, north) = dice.choice(rule.props), turned(0, 1, (number + dice.uniform(0, .8)) * 360 / rule.count)
            far = min(side / max(abs(way), 1e-6) for side, way in zip(self.half, (east, north))) + dice.uniform(*rule.distance)
            mountain = Thing(prop, prop, None, dice.uniform(0, 360), dice.uniform(*rule.scale), -1, True)
            far += max(mountain.half_size())
            mountain.at = east * far, north * far
            yield mountain

    def shade_below(self, thing, drift=None):
        """Things sit in the ground when it darkens around their feet: softly as far as they hide the sky, and more right
        at the edge."""
        radius, sheet = thing.radius(), self.ground.near
        if radius < .3 or radius > 12:
            return thing
        height = thing.height()
        reach = min(.8 + height * .45, 2.5)
        heap = radius * 1.875 + 1.2
        part, far = sheet.around(thing.place(), max(heap, radius * 1.5 + reach))
        outside = beyond(thing, sheet.paint_x[part], sheet.paint_z[part])
        soft, sharp = (.2, .28) if templates.is_solid(thing.template) else (.1, .1)
        hidden = (soft * smooth(reach, -.2, outside) + sharp * smooth(1.1, -.1, outside)) * min(height / .6, 1)
        self.hidden[part] = np.maximum(self.hidden[part], hidden)
        if drift:
            sheet.coat(self.ground.layers.index(drift), smooth(heap, radius, far) * .8, part)
        return thing

    def finish(self):
        """Puts the shade of all things on the ground."""
        self.ground.near.shade *= 1 - self.hidden[..., None]


def beyond(thing, x, z):
    """How far places are outside of the ground on which it stands; below 0 they are under it."""
    right, ahead = turned(x - thing.place()[0], z - thing.place()[1], -thing.yaw())
    (left, back), (wide, deep) = templates.stand(thing.template)
    scale = np.broadcast_to(thing.scale, 3)
    aside, along = np.abs(right - left * scale[0]) - wide * scale[0], np.abs(ahead - back * scale[2]) - deep * scale[2]
    # Few things have sharp corners.
    corner = min(wide * scale[0], deep * scale[2]) * .6
    aside, along = aside + corner, along + corner
    return np.hypot(np.maximum(aside, 0), np.maximum(along, 0)) + np.minimum(np.maximum(aside, along), 0) - corner
