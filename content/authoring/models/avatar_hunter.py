"""The avatar "HiveHunter": he wears what he has killed."""

import math

from mathutils import Vector

from anatomy import SIDES, Build
from figure import LIME_LIGHT, Form, placed
from gauntlet import Glove
from outfit import (MAN, RIVETED, SKULL, VENTED, belt, boot, cuff, export_avatar, greave, jet_pack, pauldron,
                    sleeve, undersuit)

BUILD = Build(MAN, shoulders=44, hips=18.6, chest=(.96, .96), pack=.9)
HELMET = Form(SKULL, 2.2, .2)
VEINED = "vein:50,4 50,96|vein:50,20 28,50 20,94|vein:50,20 72,50 80,94|vein:4,14 50,8 96,14"
GROOVED = "|".join(f"seam:{u},30 {u},98" for u in range(8, 96, 7))


def necklace(m, torso):
    def place(angle):
        return torso.at(angle, 55 - 11 * math.cos(math.radians(angle * 1.4)), 2.6)
    m.horn([place(angle) for angle in range(-60, 61, 20)], (.5, .5), "leather", 4, 1, side=(0, 1, 0))
    for angle in range(-36, 37, 18):
        root = place(angle)
        m.horn([root, root + Vector((0, 1.6, -4)), root + Vector((-angle * .03, 1, abs(angle) * .08 - 10))],
               (1.1, 1.3, 0), steps=1)


def leg(m, side):
    thigh = BUILD.thigh
    BUILD.on(m, "Thigh", side)
    for z in (-4, -13.5, -23):
        m.armour(thigh, [(z - 10, 0, 118, -4, 0, 1.6), (z, -10, 132)], "accent", .2, .85, .8, VEINED)
    m.armour(thigh, "-36,-50,-4 -24,-66,-8 -12,-70,-14", "chitin", .1, .8, marks=RIVETED)
    m.band(thigh, -35, -32, "leather")
    greave(m, BUILD, side, knee="chitin", thick=1)
    m.horn("0,8,0 0,12,4 0,12.5,12", (2.4, 1.6, 0))
    boot(m, BUILD, side, "plate dark")
    m.mirrored().horn("2.6,17,-6 3,21.6,-6 3.2,25,-9", (1.7, 1.3, 0), steps=1)
    m.mirrored(False)


def body(m):
    torso = BUILD.torso
    undersuit(m, BUILD)
    BUILD.on_trunk(m)
    for i in range(4):
        z, wide = 12.5 + i * 5.2, 36 + i * 7
        m.armour(torso, [(z, -wide, wide, -3, 0, 1), (z + 6, -wide - 4, wide + 4, -1)], "chitin green",
                 .3, .85, .8, GROOVED, 4)
    BUILD.on_trunk(m, "Chest")
    m.armour(torso, "30,126,234 42,112,248 53,118,242", "accent", .2, 1.2)
    necklace(m, torso)
    m.mirrored().armour(torso, "33,3,58,0,3 40,2,70,0,0,.6 52,8,56", "accent", .4, 1.3, .4, RIVETED, 3)
    m.armour(torso, "52,52,130 56,42,140 60,30,150", "accent", .6, 1.3)
    belt(m.mirrored(False), BUILD, "leather", "leather", (75, 150))
    BUILD.on_skirt(m)
    cloth = Form("8,15.6,11.5,12 -10,19,14,15 -46,22,17,20", folds=(12, .04))
    for rows in ("-32,-14,14,-8 -22,-19,19 -10,-23,23 7,-26,26", "-36,134,226,-9 -22,126,234 -10,122,238 7,122,238"):
        m.armour(cloth, rows, "dyed", 0, .4, across=4, lining="accent dark",
                 marks="shade:4,8 96,8|white:34,34 50,24 66,34")
    for side in SIDES:
        leg(m, side)
    jet_pack(m, BUILD, "chitin")


def trophy(m, dome):
    """The shell of a brute, whose eyes still glow."""
    for angle, z, length in ((0, 3.5, 19), (-62, 4, 13), (62, 4, 13), (0, -2, 10)):
        root, out = dome.at(angle, z), dome.normal(angle, z)
        m.horn([root, root + out * length * .45, root + out * length * .75 + Vector((0, 0, length * .45))], (2.4, 1.6, 0))
    for angle in (-70, -34, 34, 70):
        m.ball(dome.at(angle, -.5, 1.4), 1.1, "second glow", 6)


def arm(m, side):
    forearm, close = BUILD.forearm, m.is_close
    sleeve(m, BUILD, side)
    m.armour(forearm, "-21.5,84,208 -20,76,216 -10,76,216 -7,96,196", "plate dim", 0, .5, marks=VENTED)
    for z in (-19.6, -15.2, -10.8) if close else ():
        m.armour(forearm, [(z - .6, 56, 236), (z + .6, 56, 236)], "leather", .45, .22, marks="bolts:10,50 50,50 90,50",
                 lining="leather")
    for z, paint in ((-22, "chitin green"), (-17.6, "chitin green"), (-13.2, "chitin green"), (-8.8, "accent")):
        m.armour(forearm, [(z, -128, 64), (z + 3, -138, 72, .6, 0, .35), (z + 5.2, -130, 64, 1.4, 0, .7)], paint,
                 .1, .4, .3, GROOVED.replace("seam", "shade") if paint == "accent" else GROOVED,
                 lining="suit" if close else None)
        if close:
            m.ball(forearm.at(-92, z + 2.6, .85), .45, "second glow", 8)
            m.horn([forearm.at(-40, z + 1.4 * i, lift) for i, lift in enumerate((.2, 1.5, 2.1, 2.4), 1)], (.75, .5, 0),
                   sides=6, steps=1)
    cuff(m, BUILD, "bone", "leather")
    m.horn("2,4,-17 4,8,-8 5,9,5 4,7,15", (1.4, 2.8, 2, 0), "chitin", 6 if close else 4, flat=.4, side=(1, -.4, 0))
    BUILD.on(m, "UpperArm", side)
    for z, paint in ((-17, "leather"), (-20.4, "bone"), (-23.8, "leather")):
        m.band(BUILD.upper_arm, z, z + 2.6, paint, .7)
    if side == ".L":
        trophy(m, pauldron(m, BUILD, side, 1.26, "chitin", ("chitin green", "chitin"), VEINED))
    else:
        pauldron(m, BUILD, side, 1.02)


def masked(m):
    m.loft(HELMET, "graphite", 12)
    m.tube(5, 10, (0, -.5, 1), "suit", "z", 10)


def carapace(m):
    """The head of a runner, worn over a helmet."""
    masked(m)
    m.armour(HELMET, "1,-20,20,-2,0,1 6,-66,66 10,-78,78,-2", "plate dim", .3, 1, 1, across=4)
    m.armour(HELMET, "3,110,250,0,0,1.6 14,96,264", "accent", .3, 1, across=6)
    m.film(HELMET, "11.2,-50,50,-1.6 12.5,-50,50,-1.6", lift=.7, across=4)
    for y, z, length in ((12, 20, 6), (5, 24, 8), (-3, 26, 8)):
        m.horn([(0, y, z), (0, y - 2, z + length * .6), (0, y - 7, z + length)], (2.6, 1.7, 0), sides=4, flat=.5)
    m.mirrored().horn("8,0,9 10,8,4 7,14,1 2.5,17,2", (2, 1.8, 1.2, 0), "chitin")
    m.horn("7,8,17 12.5,3,17.5 15,-6,19 14,-17,22", (2, 3.4, 3, 0), "chitin", flat=.35, side=(0, 0, 1))
    m.horn("7,12,17.5 9.5,16,14 8,19,8 4.5,18.5,4", (1.7, 1.5, 1, 0))
    m.ball((4.4, 12.6, 19.4), 1.3, "second glow", 6)
    m.ball((7.6, 8.8, 20.8), 1, "second glow", 6)
    m.mirrored(False).on(placed(turn=(90, 0, 0)))
    shell = Form("-17,1,1.5,1,13 -10,8,7,3,15.5 -3,10.4,9,4,16 6,10,8,4,16.5 14,6,4,3,19 20,1,1,1,20", 2, .25)
    for rows, paint in (("-16.8,-90,90 -10,-96,96 -3,-96,96,0,0,.5", "accent"),
                        ("-4,-100,100 7,-104,104,2,0,1.2", "chitin"),
                        ("6,-100,100 14,-100,100,0,0,.5 19.5,-90,90", "accent")):
        m.armour(shell, rows, paint, 0, 1, marks=VEINED if paint == "chitin" else "", across=6, lining="suit")


def horned(m):
    """A mask of bone with four eyes, two great horns and a mane of quills."""
    masked(m)
    m.armour(HELMET, "-2,-26,26,-2,0,1.6 5,-62,62,0,0,.6 11,-80,80 17,-82,82,0,0,.8 21,-60,60,1", "bone", .3, 1, .8,
             "|".join(f"slot:{u},2 {u},24" for u in (26, 42, 58, 74)) + "|crack:34,98 38,86 32,80 36,72", 6)
    m.armour(HELMET, "4,112,248,0,0,1.4 13,88,272 20,70,290 23.9,20,340", "accent", .3, 1, across=10)
    for z in (23, 19, 14, 9):
        for angle in (148, 180, 212):
            root, out = HELMET.at(angle, z), HELMET.normal(angle, z)
            m.horn([root, root + out * 5 + Vector((0, -2, 1)), root + out * 8 + Vector((0, -7, 0))], (1.6, 1.2, 0),
                   "chitin green", 4, 1)
    m.mirrored().film(HELMET, "10.6,10,56,0,1.2 14.4,8,60,0,1.4", "hole", 2.1, 3)
    for angle, z, radius in ((22, 12, 1.1), (44, 13.2, .8)):
        m.ball(HELMET.at(angle, z, 1.9), radius, "second glow", 6)
    m.horn("6,3,19 13,1,21 17,3,27 14.5,8,34", (3, 2.6, 1.7, 0), "chitin", 6, 3, side=(0, 1, 0))
    m.horn("7,3,5 9,10,1 5,16,2", (1.8, 1.4, 0), "chitin")


export_avatar("hunter", BUILD, body, arm, Glove("glove", "chitin", "bone", claws="bone"), (carapace, horned), LIME_LIGHT)
