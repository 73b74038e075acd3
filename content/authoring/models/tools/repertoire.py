"""Writes when an alien's clips play. Strides and events come from the clips themselves, so they cannot disagree."""

import json

from output import output

KINDS = {"Speed": "Float", "Turn": "Float", "Attack": "Trigger", "Attack Index": "Int", "Weapon Type State": "Int",
         "Hit": "Trigger", "Warning": "Trigger", "Birth": "Trigger", "Dead": "Bool", "Jumping": "Bool",
         "Roll": "Bool", "Burrow": "Trigger", "Blocking": "Bool", "Walk Backwards": "Bool", "Run Attack": "Trigger"}
TURNS_FROM = 25     # degrees a second
MOVES_FROM = .1     # metres a second


def way(start, goal, *when, seconds=.15):
    """A transition; from any state without a start, and at the end of the clip without conditions."""
    return {**({"from": start} if start else {}), "to": goal, **({"when": list(when)} if when else {}),
            "seconds": seconds}


def states_of(beast):
    """One for each clip, named after it; the first is where it starts."""
    states = []
    for clip in sorted(beast.seconds, key=lambda name: name != "idle"):
        state = {"name": clip.capitalize(), "clip": clip}
        if clip in ("idle", "fly", "block", *beast.cycles):
            state["loops"] = True
        if clip in beast.cycles:
            state |= {"speed": round(beast.seconds[clip] / beast.cycles[clip], 4),
                      "speedBy": "Turn" if clip == "turn" else "Speed"}
        states.append(state)
        if clip == "walk":
            states.append(state | {"name": "Back", "speed": -state["speed"]})
    return states


def ways_to_fight(clips):
    able = ["not Dead"] + ["not Jumping"] * ("leap" in clips) + ["not Roll"] * ("roll" in clips)
    far = ["Weapon Type State > 0"] * ("attack" in clips)
    return [way(None, "Heal", "Attack", "Attack Index > 1", *able, seconds=.1),
            way(None, "Shoot", "Attack", *far, *able, seconds=.1),
            way(None, "Swipe", "Attack", "Attack Index > 1", *able, seconds=.1),
            way(None, "Attack", "Attack", *able, seconds=.1),
            way("Idle", "Hit", "Hit", seconds=.05), way("Idle", "Warn", "Warning")]


def ways_to_go(runs_from):
    moves, stands = f"Speed > {MOVES_FROM}", f"Speed < {MOVES_FROM}"
    return [way("Idle", "Walk", moves), way("Walk", "Idle", stands),
            *(way(state, "Back", "Walk Backwards") for state in ("Walk", "Run")),
            way("Back", "Walk", "not Walk Backwards"), way("Back", "Idle", stands),
            way("Walk", "Run", f"Speed > {runs_from}"), way("Run", "Walk", f"Speed < {runs_from * .85:.2f}"),
            way("Idle", "Fly", "Speed > 1", seconds=.4), way("Fly", "Idle", "Speed < 0.6", seconds=.4),
            way("Idle", "Turn", f"Turn > {TURNS_FROM}"), way("Idle", "Turn", f"Turn < -{TURNS_FROM}"),
            way("Turn", "Walk", moves), way("Turn", "Idle", "Turn < 10", "Turn > -10"),
            *(way(state, "Walk", "Speed > 0.4", seconds=.1) for state in ("Hit", "Warn", "Land"))]


def special_ways():
    return [way(None, "Leap", "Jumping", "not Dead", seconds=.05), way("Leap", "Land", "not Jumping", seconds=.05),
            *(way(state, "Curl", "Roll", seconds=.05)
              for state in ("Idle", "Walk", "Run", "Turn", "Hit", "Warn", "Attack", "Shoot", "Birth", "Uncurl")),
            way("Curl", "Roll", seconds=0), way("Roll", "Uncurl", "not Roll"),
            way(None, "Burrow", "Burrow", "not Dead"),
            *(way(state, "Block", "Blocking", "Speed < 0.4") for state in ("Idle", "Turn", "Hit")),
            way("Block", "Idle", "not Blocking"), way("Block", "Walk", "Speed > 0.4")]


def upper_layer(bones, clips):
    """Lets these bones flinch, or bite, while the legs go on."""
    states = [{"name": "Free"}, {"name": "Flinch", "clip": "hit"}]
    ways = [way(None, "Free", "Dead", seconds=.05), way("Free", "Flinch", "Hit", "not Dead", seconds=.05),
            way("Flinch", "Free")]
    if "attack" in clips and "run" in clips:
        states.append({"name": "Snap", "clip": "attack"})
        ways += [way(None, "Snap", "Run Attack", "not Dead", seconds=.05), way("Snap", "Free")]
    return {"bones": list(bones), "states": states, "transitions": ways}


def write_unit_moves(name, beast, runs_from=2.0, flinches=("head",), starts_ranged=False):
    """Of all that an alien may do, it keeps what this one has clips for."""
    states = states_of(beast)
    known = {None} | {state["name"] for state in states}
    ways = [way(None, "Death", "Dead", seconds=.1), way(None, "Birth", "Birth", "not Dead", seconds=0),
            *special_ways(), *ways_to_fight(beast.seconds), *ways_to_go(runs_from),
            *(way(state, "Idle") for state in ("Attack", "Swipe", "Shoot", "Heal", "Hit", "Warn", "Birth", "Land",
                                               "Uncurl"))]
    ways = [each for each in ways if {each.get("from"), each["to"]} <= known]
    layers = [{"states": states, "transitions": ways}, upper_layer(flinches, beast.seconds)]
    asked = " ".join(when for layer in layers for each in layer["transitions"] for when in each.get("when", []))
    parameters = [{"name": parameter, "kind": kind} for parameter, kind in KINDS.items() if parameter in asked]
    for parameter in parameters:
        if starts_ranged and parameter["name"] == "Weapon Type State":
            parameter["value"] = 1
    write_moves(name + "_unit", parameters, layers, beast.events)


def write_moves(name, parameters, layers, events=()):
    with open(output(name + ".moves.json"), "w") as file:
        file.write(laid_out({"parameters": parameters, "layers": layers, "events": list(events)}) + "\n")


def laid_out(value, indent=""):
    """JSON with one line for whatever fits on one."""
    line, inner = json.dumps(value).replace("{", "{ ").replace("}", " }"), indent + "    "
    if len(indent + line) < 110 or "to" in value:
        return line
    if isinstance(value, list):
        return "[\n" + ",\n".join(inner + laid_out(each, inner) for each in value) + f"\n{indent}]"
    fields = (f'{inner}"{key}": {laid_out(each, inner)}' for key, each in value.items())
    return "{\n" + ",\n".join(fields) + f"\n{indent}}}"
