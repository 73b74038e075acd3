"""What the game's templates and models say of themselves."""

import difflib
import functools
import json
import pathlib
import struct

import numpy as np

CONTENT = pathlib.Path(__file__).resolve().parents[3]


@functools.cache
def files():
    return {file.stem: file for file in (CONTENT / "templates").rglob("*.json")}


@functools.cache
def template(name):
    if name not in files():
        alike = ", ".join(difflib.get_close_matches(name, files())) or "none"
        raise ValueError(f'There is no template "{name}". Like it: {alike}.')
    return resolved(json.loads(files()[name].read_text()))


def resolved(thing):
    """With all that it takes over from its template."""
    whole = json.loads(json.dumps(template(thing["template"]))) if "template" in thing else {}
    return changed({"components": {}, "children": [], **whole}, thing)


def changed(whole, change):
    whole.update({key: change[key] for key in ("name", "position", "scale", "active") if key in change})
    for name, fields in change.get("components", {}).items():
        whole["components"][name] = {**whole["components"].get(name, {}), **fields}
    for path, below in change.get("change", {}).items():
        *parents, last = path.split("/")
        holder = functools.reduce(child_of, parents, whole)
        if below.get("remove"):
            holder["children"].remove(child_of(holder, last))
        else:
            changed(child_of(holder, last), below)
    whole["children"] += map(resolved, change.get("children", []))
    return whole


def child_of(thing, name):
    return next(child for child in thing["children"] if child.get("name") == name)


def paths_with(component, thing, path=""):
    """Of the objects in a resolved thing that have it; its own path is empty."""
    if not thing["components"].get(component, {"remove": True}).get("remove"):
        yield path
    for child in thing["children"]:
        yield from paths_with(component, child, f"{path}/{child.get('name')}".lstrip("/"))


@functools.cache
def model(name):
    """What its file says of it, and the numbers that follow."""
    whole = (CONTENT / "models" / f"{name}.glb").read_bytes()
    end = 20 + struct.unpack_from("<I", whole, 12)[0]
    return json.loads(whole[20:end]), whole[end + 8:]


def tables_of_points(text):
    return [text["accessors"][part["attributes"]["POSITION"]] for mesh in text["meshes"] for part in mesh["primitives"]]


@functools.cache
def corners_of_model(name):
    return [np.multiply(table[end], (-1, 1, 1)) for table in tables_of_points(model(name)[0]) for end in ("min", "max")]


@functools.cache
def foot(name):
    """The lowest points of a template's own model, as (x, height, z). None when it has none."""
    thing = template(name)
    if "Model" not in thing["components"]:
        return None
    text, numbers = model(thing["components"]["Model"]["name"])
    points = []
    for table in tables_of_points(text):
        view = text["bufferViews"][table["bufferView"]]
        start = view.get("byteOffset", 0) + table.get("byteOffset", 0)
        points.append(np.frombuffer(numbers, np.float32, table["count"] * 3, start).reshape(-1, 3) * (-1, 1, 1))
    points = np.concatenate(points)
    return points[points[:, 1] < points[:, 1].min() + .4]


@functools.cache
def stand(name):
    """The box around its foot: the middle, and half its width and depth."""
    points = foot(name)
    if points is None:
        return (0, 0), measures(name)[:2]
    low, high = points[:, ::2].min(0), points[:, ::2].max(0)
    return (low + high) / 2, (high - low) / 2


def corners_of(thing):
    """Of the boxes around its models. The turns of its children are left aside. Of light in the air, only what wears
    the material "glow" takes no room."""
    model = thing["components"].get("Model", {})
    corners = list(corners_of_model(model["name"])) if "name" in model and model.get("material") != "glow" else []
    for child in thing["children"]:
        if child.get("active", True):
            corners += [corner * child.get("scale", 1) + child.get("position", 0) for corner in corners_of(child)]
    return corners


@functools.cache
def measures(name):
    """Half its width, half its depth, and how far it reaches above its origin."""
    corners = np.array(corners_of(template(name)) or [(0, 0, 0)])
    half = np.ptp(corners, axis=0) / 2
    return float(half[0]), float(half[2]), float(corners[:, 1].max())


@functools.cache
def is_solid(name):
    """Whether units go around it. A trunk on a body of its own stops only players and shots."""
    thing = template(name)
    if "world" in files()[name].parts and thing["components"].get("RigidBody") == {"kinematic": True}:
        return False
    return any(True for kind in ("Mesh", "Box", "Capsule", "Sphere") for _ in paths_with(f"{kind}Collider", thing))
