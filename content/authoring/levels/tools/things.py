"""The objects of a scene, and how they are written."""

import json
import math

import numpy as np

import templates
from regions import turned


class Thing:
    """An object of the scene. Wherever a field wants an object or one of its components, give the thing.

    It is at (x, z) on the ground, as that is in the end, `lift` metres higher; or at (x, y, z), wherever the ground
    is. `turn` is in degrees to the right, or (pitch, yaw, roll). What is `seated` sinks until no side of it hangs
    in the air; what `leans` follows the slope by that share, and what `lies` is tilted to the ground right below its
    feet. All else goes into the file as it is given: components, change, children, layer, tag, active."""

    def __init__(self, name, template=None, at=None, turn=0, scale=1, lift=0, seated=False, leans=0, lies=False, **written):
        self.name, self.template, self.at, self.turn, self.scale = name, template, at, turn, scale
        self.lift, self.seated, self.leans, self.lies, self.written = lift, seated, leans, lies, written
        self.parent, self.children = None, []
        if template:
            templates.template(template)

    def add(self, child):
        child.parent = self
        self.children.append(child)
        return child

    def set(self, component, below=None, **fields):
        """Gives it a component, or fields to one that it has; `below` is the path of a child of its template."""
        holder = self.written.setdefault("change", {}).setdefault(below, {}) if below else self.written
        holder.setdefault("components", {}).setdefault(component, {}).update(fields)
        return self

    def __truediv__(self, below):
        """A reference to a child of its template: `gate / "Destination"`."""
        return f"{self.path()}/{below}"

    def path(self):
        return f"{self.parent.path() if self.parent else ''}/{self.name}"

    def place(self):
        return self.at[0], self.at[-1]

    def half_size(self):
        wide, deep, _ = templates.measures(self.template) if self.template else (0, 0, 0)
        scale = np.broadcast_to(self.scale, 3)
        return wide * scale[0], deep * scale[2]

    def height(self):
        return templates.measures(self.template)[2] * np.broadcast_to(self.scale, 3)[1]

    def radius(self):
        return sum(self.half_size()) / 2

    def yaw(self):
        return self.turn if np.isscalar(self.turn) else self.turn[1]

    def position(self, ground):
        if len(self.at) == 3:
            return self.at[0], self.at[1] + self.lift, self.at[2]
        height = float(ground.height(*self.at))
        if self.seated:
            angles, (wide, deep) = np.linspace(0, math.tau, 10, endpoint=False), self.half_size()
            x, z = turned(np.sin(angles) * wide * .8, np.cos(angles) * deep * .8, self.yaw())
            east, north = turned(*self._tilt(ground), self.yaw())
            height = min(height, float((ground.height(x + self.at[0], z + self.at[1]) - x * east - z * north).min()))
        return self.at[0], height + self.lift, self.at[1]

    def rotation(self, ground):
        if not np.isscalar(self.turn):
            return self.turn
        right, ahead = self._tilt(ground)
        return -math.degrees(math.atan(ahead)), self.turn % 360, math.degrees(math.atan(right))

    def _tilt(self, ground):
        """Metres that it rises for each metre to its right, and ahead."""
        if self.lies:
            ends = np.array([(1, 0), (-1, 0), (0, 1), (0, -1)]) * self.half_size()
            right, left, ahead, behind = (float(ground.height(*np.add(self.place(), turned(*end, self.yaw())))) for end in ends)
            return np.subtract((right, ahead), (left, behind)) / np.multiply(2, self.half_size())
        return turned(*np.multiply(ground.rise(*self.place()), self.leans), -self.yaw()) if self.leans else (0, 0)

    def data(self, ground):
        data = {"name": self.name, **({"template": self.template} if self.template else {})}
        if self.at is not None:
            data["position"] = [rounded(way, 2) for way in self.position(ground)]
        if any(rotation := [rounded(angle, 1) for angle in self.rotation(ground)]):
            data["rotation"] = rotation
        if np.any(np.not_equal(self.scale, 1)):
            data["scale"] = rounded(self.scale, 2) if np.isscalar(self.scale) else [rounded(way, 2) for way in self.scale]
        data.update(self.written)
        if self.children:
            data["children"] = data.get("children", []) + [child.data(ground) for child in self.children]
        return data

    def all(self):
        yield self
        for child in self.children:
            yield from child.all()


def rounded(number, digits):
    number = round(float(number), digits)
    return int(number) if number.is_integer() else number


def plain(value):
    if isinstance(value, Thing):
        return value.path()
    if isinstance(value, (np.ndarray, np.generic)):
        return value.tolist()
    raise TypeError(f"{value!r} can't be written into a scene.")


def as_text(value, indent=""):
    """One line for whatever fits into one, so that changes can be read."""
    line = json.dumps(value, default=plain)
    if len(line) < 200 or not isinstance(value, (dict, list)) or all(isinstance(item, (int, float)) for item in value):
        return line
    deeper = indent + "  "
    if isinstance(value, list):
        return "[\n" + ",\n".join(deeper + as_text(item, deeper) for item in value) + f"\n{indent}]"
    return "{\n" + ",\n".join(f"{deeper}{json.dumps(key)}: {as_text(item, deeper)}" for key, item in value.items()) + f"\n{indent}}}"
