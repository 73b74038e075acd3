"""The avatar "MercenaryWoman": light armour over leather, a mantle, a hood and the tails of a coat."""

import math

from anatomy import SIDES, Build
from faces import bare_head, ear, eye, nose
from figure import Form, placed
from gauntlet import Glove
from outfit import RIVETED, belt, boot, bracer, export_avatar, greave, jet_pack, pauldron, sleeve, undersuit

WOMAN = ("-10,4,4,5 -5,15,8,11.5 3,17,9,12.5 11,14.4,8.4,9.2 20,11.2,7.8,7 29,12.8,9,8 40,15.2,13,9.5 48,16.4,10,9.8 "
         "54,13.5,6.6,8 58,6.4,5,5.8 66,4.2,4.2,4.2")
BUILD = Build(WOMAN, shoulders=36, hips=18.4, arms=.8, legs=.9, pack=.74)
FACE = Form("1,1.6,2,1,5.6 3,4.6,6.6,4,1.8 7,6.7,8.9,7.2 13,7.6,9.4,9.4 18,7.3,8.8,9.4 22,5.3,6.4,7 24,1.5,2,2", 2.1)


def mantle(m):
    BUILD.on_trunk(m, "Chest")
    cloth = Form("62,6.6,6.6,7.6 58,11,9,10.5 54.5,16.4,10.6,11.5 50,18,13,12.5 42,18,16,13", 2.2, folds=(10, .035))
    m.armour(cloth, "52.5,-180,180 55,-180,180 58,-180,180 62,-180,180", "dyed", 0, 0, across=20, lining="accent dark")
    m.armour(cloth, "46.5,-40,40,-4.5 50,-58,58,-1 53,-66,66", "dyed", .5, .3, across=8, lining="accent dark",
             marks="shade:3,96 3,12 97,12 97,96")
    m.horn([cloth.at(angle, 60 - 2.4 * math.cos(math.radians(angle)), .3) for angle in range(-180, 181, 45)], (2.3, 2.3),
           "dyed", 6, side=(0, 0, 1))
    m.tube(1.9, 1.2, cloth.at(30, 53.5, 1), "steel", sides=8, turn=(35, 0, -15))


def coat(m):
    BUILD.on_skirt(m)
    tails = Form("10,15.4,10,10.6 0,20,12,14.8 -20,23.5,13,17.5 -58,28,15,22,-4", 2.2, folds=(14, .08))
    m.mirrored()
    m.armour(tails, "-49,100,174,-2,-6 -34,88,177 -18,78,180 0,68,180 9,64,180", "dyed", 0, 0, across=8, lining="accent dark",
             marks="seam:2,5 98,5|seam:50,5 50,98|seam:4,5 4,98")
    apron = Form("10,15,10,10 0,19,12,13 -30,22,15,14", 2.5)
    m.armour(apron, "-11,30,62,-2 -3,23,66 6,23,64", "leather", 0, .6, marks=RIVETED, lining="leather")
    m.mirrored(False)
    m.armour(apron, "-26,-9,9,-4 -17,-11,11 -4,-14,14 7,-17,17", "dyed", 0, .4, lining="accent dark",
             marks="white:16,20 50,12 84,20")


def body(m):
    torso = BUILD.torso
    undersuit(m, BUILD)
    BUILD.on_trunk(m)
    m.armour(torso, "13,-180,180 20,-180,180 30,-180,180", "leather", .1, .5, across=14,
             marks="|".join(f"slot:{u},2 {u},98" for u in (4, 14, 25, 36, 64, 75, 86, 96)) + "|seam:0,50 100,50")
    m.mirrored().armour(torso, "14.5,70,116 20,68,118 29,62,124", "plate dark", .6, .5, marks=RIVETED)
    m.mirrored(False)
    for z in (16, 20.6, 25.2):
        m.armour(torso, [(z, -26, 26, -1), (z + 3.2, -28, 28, -1)], "plate dim", .6, .6)
    BUILD.on_trunk(m, "Chest")
    m.armour(torso, "31,-50,50,-3 36,-74,74 41,-74,74 48,-56,56,-1", "accent", .3, 1.1, .6, across=6,
             marks="line:50,2 50,70|line:2,40 30,26 70,26 98,40|bolts:12,66 88,66")
    m.armour(torso, "32,125,235 44,112,248", "plate", .2, .85)
    belt(m, BUILD, "leather", "cloth", (62, 150))
    mantle(m)
    coat(m)
    for side in SIDES:
        BUILD.on(m, "Thigh", side)
        for z in (-19, -29):
            m.band(BUILD.thigh, z, z + 2.4, "leather", .5, slant=1)
        m.armour(BUILD.thigh, "-33,46,92 -22,26,108 -13,30,102", "accent", .6, .85, .4, RIVETED)
        greave(m, BUILD, side, knee="plate", thick=.85)
        boot(m, BUILD, side, "plate dark", .8)
    jet_pack(m, BUILD)


def arm(m, side):
    sleeve(m, BUILD, side)
    bracer(m, BUILD, side, thick=.8)
    BUILD.on(m, "UpperArm", side)
    m.armour(BUILD.upper_arm, "-23,-64,64 -18,-100,100 -12,-110,110", "plate", .1, .6, marks=RIVETED)
    m.band(BUILD.upper_arm, -19.5, -17, "leather", .3)
    pauldron(m, BUILD, side, .72, under=("leather",))


def face(m):
    """A little smaller than a man's, with the eyes in the same place."""
    m.on(placed((0, 0, .9), size=.93))
    bare_head(m, FACE, "skin", 4.3)
    m.mirrored()
    eye(m, FACE, "hair", lashes=.25)
    m.mirrored(False)


def hooded(m):
    face(m)
    m.armour(FACE, "1,-110,110 3,-110,110 7,-110,110,0,0,.2 9.2,-110,110,2,0,.2", "graphite", .1, .6, 1, across=10)
    m.armour(FACE, "2,-16,16 7,-12,12", "plate dim", 1.4, .7, .3, "slot:25,30 75,30|slot:25,60 75,60")
    m.armour(FACE, "17.6,-84,70,.6,2 21,-84,84 23.5,-84,84", "hair", 0, .9)
    hood = Form("-4,7.4,8,8.6 3,10,10.5,11 11,10.8,12.4,13.5 19,9.6,13,14.5 24,6.6,11.6,11 26.8,2,8,4.6", 2,
                folds=(9, .05))
    opening = ((-4, 6), (3, 34), (11, 50), (17, 44), (21, 22), (22.5, 0))
    m.armour(hood, [(z, angle, 360 - angle) for z, angle in (*opening, (25, 0), (26.8, 0))], "dyed", 0, 0, across=18,
             lining="suit", marks="shade:50,2 50,98|shade:14,2 14,70|shade:86,2 86,70")
    m.loft(Form("26.4,2.9,8.7,5.8 27.6,.3,4,1,2", 2), "dyed", 10)
    m.mirrored().horn([hood.at(angle, z) for z, angle in opening], (.75, .75), "plate", 4)


def bareheaded(m):
    """Her hair tied up, a band around it, and goggles pushed onto the brow."""
    face(m)
    nose(m, FACE, "skin", 1.15)
    m.film(FACE, "5.9,-18,18,-.9 6,-18,18,.6", "scar", .22, 4)
    m.film(FACE, "5.9,-19,19,-.15 6.06,-19,19,-.15", "hair", .3, 4)
    m.armour(FACE, "5,120,240 10,100,260 15,66,294 18.6,36,324 20,0,360 22,0,360 23.9,0,360", "hair", .1, .9, across=16,
             marks="|".join(f"crack:{u},2 {u},90" for u in range(2, 100, 4)))
    m.loft(Form("23,4,4.6,5 25.2,1.4,1.6,1.8", 2), "hair", 10)
    m.horn("0,-7,21 0,-12.5,23.5 0,-17,17 0,-16,7 0,-17,1", (1.8, 2.2, 3.3, 2.4, 0), "hair", 7, 3)
    m.tube(2.6, 2.4, (0, -10.4, 22.8), "dyed", sides=8, turn=(-25, 0, 0))
    m.band(FACE, 17.4, 21, "dyed", 1.6)
    m.mirrored()
    ear(m, FACE, "skin")
    m.horn("6,5.6,18 7.6,5,13 7,5.6,6", (1.3, 1.1, 0), "hair", 4, flat=.5)
    m.muzzle(2.3, 2.4, (2.9, 9.4, 19.6), "plate", 8, hole=.75)
    m.tube(1.6, 1.6, (2.9, 9.4, 19.6), "second glow", sides=8, bevel=0)


export_avatar("mercenary", BUILD, body, arm, Glove("leather", "plate dark", "steel", tips="glove"), (hooded, bareheaded))
