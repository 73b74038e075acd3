"""The rooms that the derelict ship is joined from. Each is entered at its origin, going north (z), and left through
another door, but for the last. All are lined with the same bays; what stands in them, and its light, tells them apart.

Walls are `NEAR`, `FAR`, `LEFT` and `RIGHT`; places along them are metres from their west or south end. The middle of
each room, its doors and its lairs stay free, 4 m wide."""

import itertools
import math
import random

from level import file_for
from things import as_text

NEAR, FAR, LEFT, RIGHT = "Near", "Far", "Left", "Right"
# In the order of the pictures in textures/wreck.
SIGNS = ["airlock", "gangway", "hold", "cryo", "garden", "quarters", "reactor", "engines", "bridge", "pod bay"]

DOOR_WIDTH, DOOR_HEIGHT, WALL_HEIGHT, CORNICE = 5, 4.5, 5, 2
THICK = 1.0
# How wide a bay is, by its model; doors and windows have their own place in a wall.
WIDTHS = {"wreck_door": 6, "wreck_window": 4, "wreck_breach": 12, "wreck_viewport": 12}

COOL, MOON, WARM, RED, AMBER = (.5, .72, 1), (.66, .86, 1), (1, .55, .22), (1, .2, .12), (1, .42, .1)
TEAL, GREEN, MAGENTA, CYAN = (.2, 1, .88), (.5, 1, .18), (1, .2, .6), (.25, .75, 1)


def neat(numbers):
    return [int(number) if float(number).is_integer() else round(float(number), 2) for number in numbers]


def glow_of(colour, size):
    return {"DoomGlow": {"quadSize": size, "quadColor": [*colour, .3], "pushDistance": .6}}


class Room:
    def __init__(self, name, wide, deep, high=7, exit=None, walls=("wreck_wall1", "wreck_wall2", "wreck_wall1", "wreck_wall3"), openings=(), ribs=None, way=()):
        self.name, self.wide, self.deep, self.high = name, wide, deep, high
        self.dice = random.Random(name)
        self.groups, self.lairs, self.marks, self.parts, self.numbers, self.supplies = {}, [], [], {}, {}, None
        self.openings = [(side, at, model) for side, at, model in openings]
        if name != SIGNS[0]:
            self.openings.append((NEAR, wide / 2, "wreck_door"))
            self._sign()
        # The corners of the free way from the entrance to the exit, where that is no simple one.
        self.exit, self.way = exit, way
        if exit:
            self.openings.append((*exit, "wreck_door"))
        self._floor()
        kinds = itertools.cycle(walls)
        for side in (NEAR, FAR, LEFT, RIGHT):
            self._wall(side, kinds)
        self._ribs(ribs or max(2, round(deep / 7)))

    def length(self, side):
        return self.wide if side in (NEAR, FAR) else self.deep

    def along(self, side, at, out=0.0):
        """The place at that wall, so many metres before it, and the way that the wall faces."""
        return {NEAR: (at - self.wide / 2, out, 0), FAR: (at - self.wide / 2, self.deep - out, 180),
                LEFT: (out - self.wide / 2, at, 90), RIGHT: (self.wide / 2 - out, at, -90)}[side]

    def add(self, group, name, at, turn=0, scale=1, **more):
        """`at` is (x, z) on the floor, or (x, y, z)."""
        self.numbers[name] = self.numbers.get(name, 0) + 1
        thing = {"name": f"{name} {self.numbers[name]}", "position": neat(at if len(at) == 3 else (at[0], 0, at[1]))}
        turn = (0, turn, 0) if isinstance(turn, (int, float)) else turn
        if any(turn):
            thing["rotation"] = neat(turn)
        if scale != 1:
            thing["scale"] = neat(scale) if isinstance(scale, (list, tuple)) else neat([scale])[0]
        self.groups.setdefault(group, []).append({**thing, **more})

    def model(self, group, model, at, turn=0, scale=1, solid=None, **look):
        """`solid` is the size of the box that one bumps into."""
        if group in ("Walls", "Ribs", "Hull"):
            look["coarserBelow"] = [.13, .05, .018]
        components = {"Model": {"name": model, **look}}
        if solid:
            components["BoxCollider"] = {"size": neat(solid), "centre": neat((0, solid[1] / 2, 0))}
        self.add(group, model.removeprefix("wreck_").replace("_", " ").capitalize(), at, turn, scale, components=components)

    def on_wall(self, side, at, model, out=0.0, up=0.0, group="Growth", **more):
        x, z, turn = self.along(side, at, out)
        self.model(group, model, (x, up, z), turn, **more)

    def lamp(self, at, colour, strength, far, **more):
        self.add("Lamps", "Lamp", at, more.pop("turn", 0), components={"Lamp": {"colour": list(colour), "strength": strength, "range": far, **more}})

    # ---- the shell

    def _floor(self):
        size, middle = [self.wide, .5, self.deep], self.deep / 2
        self.shell = [
            {"name": "Floor", "layer": "Ground", "position": neat((0, -.25, middle)),
             "components": {"Shape": {"size": size, "material": "wreck-deck"}, "BoxCollider": {"size": size}}},
            {"name": "Ceiling", "position": neat((0, self.high - .02, middle)), "rotation": [180, 0, 0],
             "components": {"Shape": {"solid": "Plane", "size": [self.wide, 1, self.deep], "material": "wreck-plate", "values": {"colour": [.2, .23, .27]}}}},
            {"name": "Lid", "layer": "Ignore Raycast", "position": neat((0, self.high + 1, middle)),
             "components": {"BoxCollider": {"size": [self.wide, 1, self.deep]}}}]

    def _wall(self, side, kinds):
        length, openings = self.length(side), sorted((at, model) for where, at, model in self.openings if where == side)
        solid, walked = [], 0
        self._outside("wreck_keel", side, 0, length)
        for at, model in [*openings, (length, None)]:
            half = WIDTHS.get(model, 0) / 2
            self._bays(side, walked, at - half, kinds, 0)
            self._hull(side, walked, at - half, 0, WALL_HEIGHT)
            if model:
                self.on_wall(side, at, model, group="Walls")
                walked = at + half
                if model != "wreck_door":
                    self._outside(model.replace("wreck", "wreck_hull"), side, at - half, at + half, long=half * 2)
            if model == "wreck_door":
                solid += [at - DOOR_WIDTH / 2, at + DOOR_WIDTH / 2]
                self._solid(side, solid[-2], solid[-1], DOOR_HEIGHT)
        bounds = [0, *solid, length]
        for start, end in zip(bounds[::2], bounds[1::2]):
            self._solid(side, start, end, 0)
        open_above = [(at - 6, at + 6) for at, model in openings if model in ("wreck_breach", "wreck_viewport")]
        for start, end in open_above if self.high > 7 else ():
            self._bays(side, start, end, itertools.repeat("wreck_tier"), 7, .5)
            self._bays(side, start, end, itertools.repeat("wreck_cornice"), self.high - CORNICE)
            self._hull(side, start, end, 7, self.high)
        bounds = [0, *itertools.chain(*open_above), length]
        for start, end in zip(bounds[::2], bounds[1::2]):
            for up in range(WALL_HEIGHT, self.high - CORNICE, 4):
                self._bays(side, start, end, itertools.repeat("wreck_tier"), up)
            self._bays(side, start, end, itertools.repeat("wreck_cornice"), self.high - CORNICE)
            self._hull(side, start, end, WALL_HEIGHT, self.high)

    def _bays(self, side, start, end, kinds, up, tall=1):
        count = round((end - start) / 4) or int(end - start > .3)
        for number in range(count):
            wide = (end - start) / count
            self.on_wall(side, start + wide * (number + .5), next(kinds), 0, up, "Walls", scale=(wide / 4, tall, 1))

    def _hull(self, side, start, end, low, high):
        model, tall = ("wreck_hull", 5) if high - low == 5 else ("wreck_hull_band", 2)
        for up in range(low, high, tall):
            self._outside(model, side, start, end, up)

    def _outside(self, model, side, start, end, up=0, long=6):
        """What is seen of the room from others: as many of that model, which is so long, as fit there."""
        if end - start < .1:
            return
        count = max(1, round((end - start) / long))
        wide = (end - start) / count
        for number in range(count):
            x, z, turn = self.along(side, start + wide * (number + .5), .09)
            self.model("Hull", model, (x, up, z), turn + 180, (wide / long, 1, 1))

    def _solid(self, side, start, end, low):
        x, z, turn = self.along(side, (start + end) / 2, THICK / 2)
        self.add("Solid", side, (x, (low + self.high) / 2, z), turn, components={"BoxCollider": {"size": neat((end - start, self.high - low, THICK))}})

    def _ribs(self, count):
        """Each frame is two ribs, and girders between them. They make room for doors and windows."""
        rib, span, frames = ("wreck_rib", "wreck_rib_tall")[self.high > 8], self.wide - 6.8, []
        for number in range(count):
            z = self.deep * (number + .5) / count
            for side, at, model in self.openings:
                clear = WIDTHS[model] / 2 + .55
                if side in (LEFT, RIGHT) and model != "wreck_window" and abs(z - at) < clear:
                    z = at + math.copysign(clear, z - at)
            # One that made room may have come to stand in the next.
            if not 1.5 < z < self.deep - 1.5 or any(abs(z - other) < 1 for other in frames):
                continue
            frames.append(z)
            for side in (LEFT, RIGHT):
                self.on_wall(side, z, rib, group="Ribs")
                x, _, turn = self.along(side, z, 1.1)
                self.add("Lamps", "Halo", (x, self.high - 2.5, z), turn, components=glow_of(AMBER, .22))
            pieces = max(1, round(span / 7))
            for piece in range(pieces):
                self.model("Ribs", "wreck_girder", (span * ((piece + .5) / pieces - .5), self.high, z), scale=(span / pieces / 4, 1, 1))

    def _sign(self):
        """It hangs in the room before this one."""
        self.model("Sign", "wreck_sign", (0, 5.25, -1.1), 180)
        self.picture(SIGNS.index(self.name), (0, 5.25, -1.24))

    def picture(self, row, at, scale=1):
        self.add("Sign", "Picture", at, scale=scale, components={"Shape": {"solid": "Card", "size": [2.4, .6, 1], "material": "wreck-signs",
                                                                           "values": {"offset": [0, 1 - (row + 1) / 16]}, "castsShadows": False}})

    def strip(self, at, size):
        """A lit box that shows the way out."""
        self.add("Sign", "Strip", at, components={"Shape": {"size": list(size), "material": "glow", "values": {"colour": [.03, .5, .42, 1]}, "castsShadows": False}})

    def _guide(self):
        """Lit arrows lead over the floor from the entrance to the way out."""
        if not self.way:
            x, z, _ = self.along(*self.exit)
            self.way = [(0, self.deep * .55), (x, self.deep - 3.5), (x, z)] if self.exit[0] == FAR else [(0, z - 2), (math.copysign(2, x), z), (x, z)]
        points, left = [(0, .6), *self.way], 1.6
        for start, end in zip(points, points[1:]):
            long = math.dist(start, end)
            while left < long - .4:
                at = [a + (b - a) * left / long for a, b in zip(start, end)]
                self.model("Guide", "wreck_guide", (at[0], .03, at[1]), math.degrees(math.atan2(end[0] - start[0], end[1] - start[1])),
                           material="glow", values={"colour": [.1, .72, .6, 1]}, castsShadows=False)
                left += 3
            left -= long

    # ---- what it asks of the generator

    def write(self):
        self._guide()
        parts, marks = {"floor": [self.wide, self.deep], **self.parts}, self.marks
        if self.exit:
            x, z, turn = self.along(*self.exit)
            marks.append({"name": "Exit", "position": neat((x, 0, z)), **({"rotation": [0, (turn + 180) % 360, 0]} if (turn + 180) % 360 else {})})
            parts["exit"] = "Exit"
        parts["trigger"] = "Trigger"
        marks.append({"name": "Trigger", "position": neat((0, 3, self.deep / 2 + 1)), "scale": neat((self.wide - 2, 8, self.deep - 3))})
        if self.lairs:
            parts["spawnPoints"] = [f"Lair {number + 1}" for number in range(len(self.lairs))]
            marks += [{"name": f"Lair {number + 1}", "position": neat((x, 0, z))} for number, (x, z) in enumerate(self.lairs)]
        else:
            marks.append({"name": "Menu", "position": [0, 0, 10], "rotation": [0, 180, 0]})
        if self.supplies:
            x, z = self.supplies
            parts["supplies"] = "Supplies"
            marks.append({"name": "Supplies", "position": neat((x, 0, z))})
        room = {"components": {"DungeonRoom": parts, **({} if self.lairs else {"InitialTileController": {"initialTransform": "Menu"}})},
                "children": self.shell + [{"name": group, "children": things} for group, things in self.groups.items()] + marks}
        with open(file_for(f"templates/world/builder/rooms/Wreck {self.name}.json"), "w") as file:
            file.write(as_text(room) + "\n")


def crates(room, x, z, turn=0):
    for aside, ahead, up, twist in ((0, 0, 0, 4), (1.35, .1, 0, -9), (.6, .05, .74, 22)):
        way = math.radians(turn)
        room.add("Things", "Crate", (x + aside * math.cos(way) + ahead * math.sin(way), up, z + ahead * math.cos(way) - aside * math.sin(way)), turn + twist, template="Crate")


def eggs(room, *places):
    for x, z, size in places:
        room.model("Growth", "egg", (x, z), room.dice.randrange(360), size)
    x, z = (sum(place[way] for place in places) / len(places) for way in (0, 1))
    room.lamp((x, 1.3, z), GREEN, 10, 6)


def moonlight(room, side, at, strength=9000):
    """Falls in from the sky outside, through what is open there."""
    x, z, _ = room.along(side, at, -14)
    inside_x, inside_z, _ = room.along(side, at, 5)
    far, down = math.hypot(inside_x - x, inside_z - z), 13
    turn = (math.degrees(math.atan2(down, far)), math.degrees(math.atan2(inside_x - x, inside_z - z)), 0)
    room.lamp((x, down, z), MOON, strength, 46, angle=44, shadows=True, turn=turn)
    room.on_wall(side, at, "wreck_shafts", group="Lamps", material="glow", values={"colour": [*MOON, .1]}, castsShadows=False)


def airlock():
    room = Room("airlock", 16, 20, exit=(FAR, 8), openings=[(RIGHT, 11, "wreck_breach")], ribs=3)
    moonlight(room, RIGHT, 11)
    room.lamp((-5.6, 4.2, 8), WARM, 70, 11)
    room.lamp((0, 4.6, 17.4), TEAL, 25, 8)
    room.lamp((-3, 5.6, 14), WARM, 90, 15)
    room.on_wall(FAR, 13, "wreck_vines2")
    room.on_wall(RIGHT, 17.6, "wreck_vines1")
    room.model("Growth", "wreck_lanterns", (3.2, 7, 15))
    room.on_wall(LEFT, 13, "wreck_arm", up=4.6, scale=.8)
    room.model("Things", "wreck_debris", (5.2, 8), 30)
    room.model("Things", "wreck_debris", (4.6, 14.6), 190, .7)
    crates(room, -5.6, 4.6, 80)
    crates(room, -5.9, 14.6, 95)
    eggs(room, (6, 17.4, .9), (5, 18, .6))
    room.model("Things", "wreck_ducts", (-3.4, 7, 10), 90, 1)
    return room


def gangway():
    room = Room("gangway", 12, 36, exit=(FAR, 6), openings=[(RIGHT, at, "wreck_window") for at in (4, 8.5, 13, 22, 26.5, 31)] + [(LEFT, 18, "wreck_breach")], ribs=8)
    moonlight(room, LEFT, 18, 7000)
    for z, colour in ((6, WARM), (30, WARM)):
        room.lamp((-3.8, 4.2, z), colour, 30, 10)
    room.lamp((2, 4, 11), AMBER, 90, 13)
    room.lamp((2, 4, 26), AMBER, 90, 13)
    room.on_wall(RIGHT, 17.5, "wreck_vines1")
    room.on_wall(LEFT, 10, "wreck_vines2")
    room.on_wall(LEFT, 28, "wreck_crawler", .5)
    room.model("Growth", "wreck_lanterns", (0, 7, 22))
    room.model("Things", "wreck_debris", (-3.4, 16), 40)
    room.model("Things", "wreck_ducts", (-1.6, 7, 8), 90)
    room.model("Things", "wreck_ducts", (-1.6, 7, 29), 90)
    room.add("Things", "Barrier", (2.8, 14), 12, template="Barrier")
    crates(room, -3.8, 24, 85)
    room.lairs = [(2, 32), (-1.5, 31)]
    return room


def hold():
    room = Room("hold", 30, 30, 11, (LEFT, 22), ("wreck_wall2", "wreck_wall1", "wreck_wall3"), ribs=4, way=[(1.6, 8), (1.6, 19), (-2, 22), (-15, 22)])
    paints = [[.1, .5, .6], [.8, .28, .1], [.85, .56, .1], [.6, .64, .67]]
    for number, (x, y, z, turn) in enumerate([(-9.5, 0, 7, 4), (-9.2, 2.6, 7.4, -6), (-12, 0, 12.5, 90), (9.4, 0, 8.5, -3), (9.7, 2.6, 8.2, 3), (12.3, 0, 8.6, 0), (10.2, 0, 16.8, 84),
                                              (10.6, 0, 25.8, 92), (11.4, 2.6, 26, 80), (-2.6, 0, 15.5, 62)]):
        room.add("Things", "Cargo", (x, y, z), turn, components={"Model": {"accent": paints[number % 4]}}, template="Cargo")
    for at in range(8):
        room.on_wall(RIGHT, 1 + at * 4, "wreck_catwalk", up=5, group="Things")
    room.lamp((-8, 9.4, 10), WARM, 255, 20)
    room.lamp((8, 9.4, 20), WARM, 220, 20)
    room.lamp((12.4, 3.6, 13), AMBER, 45, 9)
    room.lamp((-13, 3.4, 22), TEAL, 30, 9)
    room.lamp((0, 7, 24), WARM, 200, 20)
    room.on_wall(FAR, 8, "wreck_vines1")
    room.on_wall(FAR, 20, "wreck_crawler", .4)
    room.on_wall(FAR, 24, "wreck_vines2")
    room.model("Growth", "wreck_lanterns", (5, 11, 22), 0, 1.5)
    room.on_wall(FAR, 13, "wreck_arm", up=6.6, scale=1.2)
    eggs(room, (5.4, 28, 1), (4.2, 28.2, .7), (6.6, 27.4, .6))
    room.model("Things", "wreck_debris", (3, 10), 70)
    crates(room, 4.6, 4, 10)
    room.lairs = [(-10, 27), (0, 27), (6, 22)]
    return room


def cryo():
    room = Room("cryo", 22, 26, exit=(RIGHT, 19), walls=("wreck_wall2",), ribs=4)
    for at in (2.6, 4.8, 7, 9.2, 11.4, 13.6, 15.8):
        room.on_wall(LEFT, at + 1, "cryo_pod", .7, group="Things", solid=(1.6, 3, 1.2))
    for at in (4.4, 6.6, 8.8, 13.2, 15.4, 17.6):
        room.on_wall(FAR, at, "cryo_pod", .7, group="Things", solid=(1.6, 3, 1.2))
    for x, z in ((4.6, 6.2), (4.6, 8.4), (4.6, 10.6)):
        room.model("Things", "cryo_pod", (x, z), -90, solid=(1.6, 3, 1.2))
        room.model("Things", "cryo_pod", (x + .1, z), 90, solid=(1.6, 3, 1.2))
    room.lamp((-7.6, 2.4, 6), CYAN, 80, 10)
    room.lamp((-7.6, 2.4, 14), CYAN, 80, 10)
    room.lamp((1.6, 2.4, 8.4), CYAN, 60, 8)
    room.lamp((0, 3, 22), CYAN, 80, 11)
    room.lamp((8.4, 4.2, 19), TEAL, 30, 8)
    room.lamp((8.6, 4.4, 9), WARM, 50, 10)
    room.on_wall(LEFT, 21, "wreck_vines1")
    room.on_wall(LEFT, 22, "wreck_flesh", .6)
    room.on_wall(RIGHT, 12, "wreck_vines2")
    eggs(room, (-8.4, 23.4, 1.1), (-7.2, 24, .7), (-9, 21.6, .6))
    room.model("Growth", "wreck_lanterns", (-4, 7, 19))
    room.model("Things", "wreck_ducts", (0, 7, 10), 90)
    room.model("Things", "wreck_debris", (7.8, 15), 0, .6)
    room.lairs = [(-4, 22), (4, 22), (0, 21)]
    room.supplies = (8.6, 4)
    return room


def garden():
    room = Room("garden", 22, 30, exit=(FAR, 11), openings=[(LEFT, 15, "wreck_breach")], walls=("wreck_wall2", "wreck_wall3"), ribs=4)
    moonlight(room, LEFT, 15, 5000)
    for x, z in ((5, 6.4), (5, 11.4), (5, 21.4), (8.2, 8.8), (8.2, 13.8), (8.2, 23.4), (-5, 6.4), (-5, 23)):
        room.model("Things", "planter", (x, z), 90, solid=(4, 3.1, 1.2))
        for shelf in (.6, 1.55, 2.5):
            room.model("Growth", "wreck_crop", (x, shelf, z), room.dice.choice((90, -90)), room.dice.uniform(.9, 1.1))
    for x, z, size in ((2.6, 17.4, 1), (-7, 9.6, 1.2), (-7.8, 22.6, 1.4), (-4.6, 27.6, .8), (8.4, 27.2, 1.5), (8.6, 18, 1.2)):
        room.model("Growth", "wreck_bloom", (x, z), room.dice.randrange(360), size)
        room.lamp((x, 1.9 * size, z), GREEN, 14, 5)
    room.lamp((6.4, 3, 8), MAGENTA, 70, 10)
    room.lamp((6.4, 3, 22), MAGENTA, 70, 10)
    room.lamp((-6, 3, 7), MAGENTA, 40, 8)
    room.lamp((0, 4.4, 26), GREEN, 60, 12)
    room.lamp((0, 5, 14), GREEN, 60, 14)
    room.on_wall(RIGHT, 18, "wreck_vines1")
    room.on_wall(NEAR, 3.4, "wreck_vines1")
    room.on_wall(FAR, 19, "wreck_vines2")
    for x, z in ((3, 17), (-3, 9), (2, 26)):
        room.model("Growth", "wreck_lanterns", (x, 7, z), x * 40)
    room.lairs = [(-7, 27), (4, 27), (0, 25)]
    return room


def quarters():
    room = Room("quarters", 22, 22, exit=(LEFT, 16), walls=("wreck_wall1",), ribs=3)
    for at in (2.6, 5.3, 8, 10.7, 13.4, 16.1):
        room.on_wall(RIGHT, at + .4, "bunks", .7, group="Things", solid=(2.5, 3.1, 1.4))
    for at in (2.8, 5.5):
        room.on_wall(LEFT, at, "bunks", .7, group="Things", solid=(2.5, 3.1, 1.4))
    room.model("Things", "mess_table", (-4.6, 8.6), 8, solid=(3, .95, 2.3))
    room.model("Things", "mess_table", (4.2, 9), -4, solid=(3, .95, 2.3))
    room.model("Things", "mess_table", (4.4, 14.2), (0, 24, 0), solid=(3, .95, 2.3))
    room.lamp((-4.6, 4.6, 8.6), WARM, 100, 12)
    room.lamp((4.2, 4.6, 11), WARM, 100, 12)
    room.lamp((-8.6, 4.2, 16), TEAL, 30, 8)
    room.lamp((2, 4.6, 19), RED, 50, 11)
    room.on_wall(FAR, 6, "wreck_vines2")
    room.on_wall(FAR, 15, "wreck_vines1")
    room.on_wall(FAR, 15, "wreck_flesh", .5)
    eggs(room, (5.4, 20, 1), (3.6, 20.2, .8))
    room.model("Growth", "wreck_lanterns", (1, 7, 16))
    room.on_wall(FAR, 10, "wreck_arm", up=4.8)
    room.model("Things", "wreck_ducts", (0, 7, 8), 90)
    room.model("Things", "wreck_debris", (-2.6, 3.8), 0, .6)
    crates(room, -8.2, 10.4, 90)
    room.lairs = [(-4, 19), (7, 18.6), (1, 18)]
    room.supplies = (-7.6, 13)
    return room


def reactor():
    room = Room("reactor", 30, 30, 11, (RIGHT, 22), openings=[(LEFT, 20, "wreck_breach")], ribs=4, way=[(0, 4.6), (11.4, 10.4), (12, 19), (15, 22)])
    moonlight(room, LEFT, 20)
    room.add("Things", "Core", (0, 15), components={"CapsuleCollider": {"radius": 4, "height": 14, "centre": [0, 4, 0]}})
    room.model("Things", "reactor_cage", (0, 15))
    room.model("Growth", "wreck_heart", (0, .2, 15), 20)
    for x, z in ((0, 10), (-4.6, 17.4), (4.6, 17.4)):
        room.lamp((x, 5, z), MAGENTA, 170, 14)
    room.lamp((12.6, 4.2, 22), TEAL, 35, 9)
    room.lamp((-12.4, 4.4, 6), WARM, 85, 12)
    room.lamp((12.4, 4.4, 8), WARM, 85, 12)
    for side, at, model in ((FAR, 7, "wreck_vines1"), (FAR, 15, "wreck_vines2"), (FAR, 23, "wreck_vines1"), (RIGHT, 13, "wreck_vines1"), (LEFT, 11.6, "wreck_vines2")):
        room.on_wall(side, at, model, scale=1.2)
    room.on_wall(FAR, 10, "wreck_flesh", .5, scale=1.3)
    room.on_wall(RIGHT, 9, "wreck_arm", up=6, scale=1.2)
    room.on_wall(FAR, 16, "wreck_arm", up=6.4, scale=1.3)
    room.on_wall(FAR, 22, "wreck_crawler", .5)
    for x, z in ((-5, 8), (6, 12), (5, 22), (-5, 22)):
        room.model("Growth", "wreck_lanterns", (x, 11, z), x * 30, 1.6)
    eggs(room, (-6.4, 27.4, 1.2), (-5, 28, .8), (-7.6, 28, .7))
    eggs(room, (8.4, 27.6, 1.1), (9.6, 28, .7))
    for at in (5, 9, 13):
        room.on_wall(RIGHT, at, "wreck_catwalk", up=5, group="Things")
    room.model("Things", "wreck_debris", (-10.4, 18), 60, 1.1)
    room.model("Things", "wreck_debris", (-9, 23), 150, .8)
    room.add("Things", "Barrier", (-4.6, 5.4), -12, template="Barrier")
    room.add("Things", "Barrier", (5, 5.8), 9, template="Barrier")
    room.lairs = [(0, 25), (9, 24), (-9.6, 14)]
    room.supplies = (-11.6, 8)
    return room


def engines():
    room = Room("engines", 30, 28, 11, (LEFT, 23), ("wreck_wall2", "wreck_wall3"), ribs=4)
    for x, turn in ((-8.4, 90), (8.4, 90)):
        room.model("Things", "wreck_engine", (x, 11.5), turn, solid=(9, 5.4, 4.4), scale=1.15)
    room.lamp((-4.6, 3.2, 9), AMBER, 100, 11)
    room.lamp((4.6, 3.2, 13), AMBER, 100, 11)
    room.lamp((-8.4, 4, 4.6), AMBER, 120, 10)
    room.lamp((8.4, 4, 4.6), AMBER, 120, 10)
    room.lamp((0, 8.6, 21), RED, 240, 20)
    room.lamp((-12.6, 4.2, 23), TEAL, 35, 9)
    room.on_wall(FAR, 22, "wreck_vines1", scale=1.2)
    room.on_wall(FAR, 14, "wreck_crawler", .5)
    room.on_wall(FAR, 15, "wreck_arm", up=6.2, scale=1.3)
    room.on_wall(RIGHT, 21, "wreck_vines1", scale=1.2)
    room.model("Growth", "wreck_lanterns", (5, 11, 22), 0, 1.6)
    eggs(room, (11.6, 25.4, 1.2), (10.2, 26, .8), (12.4, 23.6, .7))
    for x in (-4, 4):
        room.model("Things", "wreck_ducts", (x, 11, 8), 90, 1.3)
        room.model("Things", "wreck_ducts", (x, 11, 18), 90, 1.3)
    room.model("Things", "wreck_debris", (3, 19), 0)
    crates(room, -3.4, 25.6, 0)
    room.lairs = [(8, 23), (0, 24), (-8, 19.6)]
    return room


def bridge():
    room = Room("bridge", 26, 22, exit=(RIGHT, 14), openings=[(FAR, 7, "wreck_viewport"), (FAR, 19, "wreck_viewport")], walls=("wreck_wall2", "wreck_wall1"), ribs=3, way=[(.6, 10), (4, 14), (13, 14)])
    moonlight(room, FAR, 13, 6000)
    room.model("Things", "bridge_desk", (0, 15.4), solid=(4, 1.3, 1.6))
    room.model("Things", "bridge_desk", (-7.4, 12.6), -24, solid=(4, 1.3, 1.6))
    room.model("Things", "map_table", (-2.6, 8.4), solid=(2.2, 1, 2.2))
    room.lamp((0, 2.4, 14), CYAN, 45, 7)
    room.lamp((-6.8, 2.4, 11.4), CYAN, 35, 7)
    room.lamp((-2.6, 2.4, 8.4), CYAN, 30, 6)
    room.lamp((10.6, 4.2, 14), TEAL, 30, 8)
    room.lamp((8, 4.6, 5), WARM, 85, 12)
    room.lamp((-9.6, 4.4, 5), CYAN, 100, 13)
    room.on_wall(LEFT, 17, "wreck_vines1")
    room.on_wall(LEFT, 13, "wreck_arm", up=4.8)
    room.on_wall(FAR, 23.4, "wreck_vines2")
    room.on_wall(LEFT, 8, "wreck_crawler", .5)
    room.model("Growth", "wreck_lanterns", (6, 7, 12))
    room.model("Things", "wreck_debris", (5.6, 9.4), 0, .7)
    eggs(room, (10.4, 19.6, 1), (9.2, 20, .7))
    room.lairs = [(-9.6, 18), (7, 18.6), (4, 18)]
    room.supplies = (9, 5)
    return room


def pod_bay():
    """One pod is left; whoever comes up to its lit gate is out, and still sees it whole."""
    room = Room("pod bay", 26, 32, openings=[(LEFT, 12, "wreck_breach")], ribs=4, way=[(0, 24)])
    moonlight(room, LEFT, 12, 6000)
    room.model("Things", "escape_pod", (0, 28), 180, 1.15, solid=(3.4, 4, 3.4))
    # The one that still flies stands in a lit gate, under its sign; the others have fallen off their cradles.
    for x, y, wide, high in ((-2.7, 2.5, .16, 5), (2.7, 2.5, .16, 5), (0, 5, 5.56, .16)):
        room.strip((x, y, 25.6), (wide, high, .16))
    for x in (-1.9, 1.9):
        room.strip((x, .02, 20.6), (.14, .03, 10))
    room.model("Sign", "wreck_sign", (0, 6, 25.5), 180, 1.4)
    room.picture(SIGNS.index(room.name), (0, 6, 25.3), 1.4)
    room.lamp((0, 3, 23.4), TEAL, 90, 13)
    for x in (-7.8, 7.8):
        room.model("Things", "escape_pod", (x, -.5, 28), (14, 180 - x * 5, x * 3), solid=(3.4, 4, 3.4), paints=[{"paint": "Glow", "material": "wreck-plate"}])
        room.model("Growth", "wreck_flesh", (x, 30.4), 180)
        room.model("Growth", "wreck_vines2", (x, 29.8), 180)
    room.lamp((10.4, 4.2, 9), WARM, 70, 12)
    room.lamp((-9, 4.4, 22), RED, 60, 11)
    room.lamp((0, 5.4, 10), COOL, 75, 15)
    room.on_wall(FAR, 5, "wreck_vines1")
    room.on_wall(FAR, 21, "wreck_vines2")
    room.on_wall(RIGHT, 18, "wreck_vines1")
    room.on_wall(RIGHT, 18, "wreck_flesh", .5)
    room.on_wall(RIGHT, 12, "wreck_arm", up=4.8)
    room.on_wall(LEFT, 20.4, "wreck_vines2")
    for x, z in ((6, 12), (-5, 22)):
        room.model("Growth", "wreck_lanterns", (x, 7, z), x * 30)
    room.model("Things", "wreck_debris", (-9, 10), 10)
    eggs(room, (10.4, 15, 1), (9.6, 13.6, .7))
    crates(room, 8.6, 4.4, 0)
    room.add("Things", "Barrier", (-4.4, 12), 14, template="Barrier")
    room.add("Things", "Barrier", (4, 15), -8, template="Barrier")
    room.lairs = [(-8.4, 24), (8.4, 23.4), (0, 19)]
    # For who comes wounded to the last fight.
    room.supplies = (-6, 4)
    # It is barred until the keeper is dead.
    room.marks.append({"name": "Exit", "position": [0, 0, 25.6], "scale": [1.05, 1.09, 1]})
    room.parts["exit"] = "Exit"
    room.marks.append({"name": "End", "template": "End volume", "position": [0, 2, 22.4], "scale": [4, 4, 3]})
    return room


for make in (airlock, gangway, hold, cryo, garden, quarters, reactor, engines, bridge, pod_bay):
    make().write()
