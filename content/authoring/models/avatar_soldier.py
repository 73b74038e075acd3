"""The avatar "Soldier": white plate over a dark suit, and a closed helmet."""

from anatomy import SIDES, Build
from figure import Form, table
from gauntlet import Glove
from outfit import (MAN, RIVETED, SKULL, belt, boot, bracer, cuisse, export_avatar, greave, jet_pack, pauldron, sleeve,
                    undersuit)

BUILD = Build(MAN, shoulders=45, hips=19, arms=1.08, legs=1.1, chest=(1.04, 1))
HELMET = Form(SKULL, 2.4, .12)


def cuirass(m, torso):
    BUILD.on_trunk(m, "Chest")
    m.armour(torso, "33,-68,68,-4 39,-74,74,-2,0,.8 47,-66,66,0,0,1 54,-50,50,-1", "plate dark", .4, 1.1, across=8)
    m.armour(torso, "36,-42,42,-5,0,1 43,-57,57,-2,0,1.6 48,-52,52,-2,0,1.3 52,-45,45,-2,0,.7", "accent", 1.3, 1.3, 1.2,
             "line:22,98 22,40 34,28 66,28 78,40 78,98|bolts:10,76 90,76|slot:28,72 40,72|slot:28,58 40,58"
             "|amber:44,18 50,13 56,18", 8)
    m.film(torso, "46.4,8,20 47.8,8,20", lift=5.2, across=1)
    m.armour(torso, "30,126,234 42,110,250 54,116,244", "accent", .2, 1.3)
    m.armour(torso, "58,26,334,0,0,1 63.5,40,320,0,0,2.2", "graphite", .4, 1.2, across=8, lining="suit")
    m.mirrored()
    m.armour(torso, "46,44,60 53,38,58 57,46,76", "graphite", 2.2, 1.2, marks="amber:20,30 80,30", across=1)
    m.armour(torso, "54,50,128 59,40,138", "accent", .5, 1.4)
    m.mirrored(False)


def body(m):
    torso = BUILD.torso
    undersuit(m, BUILD)
    cuirass(m, torso)
    BUILD.on_trunk(m)
    for z, wide in ((13.5, 27), (19, 31), (24.5, 35)):
        m.armour(torso, [(z, 4 - wide, wide - 4, -1.5), (z + 5, -wide, wide, -1, 0, .5)], "plate dim", .3, .85, .4)
    for z in (13.5, 18.5):
        m.armour(torso, [(z, 162, 198), (z + 4, 158, 202)], "plate dim", .3, .85)
    m.mirrored().armour(torso, "17,48,122 27,50,124 33,74,124", "plate dark", .2, .85, marks=RIVETED)
    belt(m.mirrored(False), BUILD)
    m.armour(torso, "-8,-16,16 -2,-21,21 6,-27,27", "plate", .5, 1.3, .8)
    m.armour(torso, "-4,155,205 6,145,215", "plate", .5, 1.3, marks=RIVETED)
    for side in SIDES:
        cuisse(m, BUILD, side)
        greave(m, BUILD, side)
        boot(m, BUILD, side, width=1.08)
    jet_pack(m, BUILD)


def arm(m, side):
    sleeve(m, BUILD, side)
    bracer(m, BUILD, side)
    BUILD.on(m, "UpperArm", side)
    m.armour(BUILD.upper_arm, "-24.5,-90,90 -15,-112,112", "plate", 0, .8, marks=RIVETED + "|line:2,50 98,50")
    pauldron(m, BUILD, side, 1.06)


def shell(m):
    """What the three helmets share."""
    m.loft(HELMET, "graphite", 12)
    m.tube(5, 10, (0, -.5, 1), "suit", "z", 10)
    m.armour(HELMET, "4,115,245,0,0,1.2 12,88,272,0,0,.2 19,88,272,0,0,.3 22,90,270", "accent", .3, 1.1, across=6,
             marks="bolts:14,14 86,14|slot:40,10 60,10|slot:40,18 60,18")
    m.armour(HELMET, "15,152,208,-2,0,.8 19,120,240,0,0,.8 22,92,268,0,0,.6 23.9,90,270,0,0,.4", "plate", 1, 1, across=6)
    m.mirrored().plate(table("2,8 3,14 -9,19 -10,14 -3,6"), 2.2, (9.7, 0, 0), "graphite", bevel=.4)
    m.box((.4, 5, .8), (10.9, -3, 13.5), "glow", 0, (-24, 0, 0))
    m.mirrored(False)


def brow(m, height, peak):
    m.armour(HELMET, [(height, -88, 88, -1.4, 0, peak), (19.5, -89, 89, 0, 0, 1), (22, -90, 90, 0, 0, .4),
                      (23.9, -90, 90)], "accent", .3, 1.1, .5, "bolts:8,14 92,14", 6)
    m.armour(HELMET, [(height + 1.8, -12, 12, -1, 0, peak * .9), (20, -40, 40, 0, 0, 1.2), (22, -70, 70, 0, 0, .8),
                      (23.9, -90, 90, 0, 0, .4)], "plate", 1.3, .7, .4, across=4)


def trooper(m):
    shell(m)
    brow(m, 16, 2.2)
    m.armour(HELMET, "6,-40,40,-1,0,1 10.5,-74,74,0,0,1 16,-76,76", "glass", .2, .8, .6, across=6)
    m.armour(HELMET, "11.6,-58,58,-1.2,0,1.05 13.2,-62,62,-1.2,0,.8", "glow", 1.2, 0, .6, across=6)
    m.armour(HELMET, "-1.5,-11,11,0,0,1.6 4.6,-15,15,0,0,1.6", "plate dark", .5, 1.4, .6,
             "slot:25,35 75,35|slot:25,60 75,60")
    m.mirrored().armour(HELMET, "-.5,12,56,0,1,1.2 3.5,14,84,0,0,1.6 7,36,96,0,1,1.2 15,76,98", "plate", .3, 1.3,
                        marks="slot:20,28 45,28|slot:20,18 45,18", across=3)


def pilot(m):
    """One great pane, and a breathing mask with hoses."""
    shell(m)
    brow(m, 18.2, 1.2)
    m.armour(HELMET, "6,-50,50,1.5,0,1 9,-80,80,0,0,1.5 13.5,-86,86,0,0,1.5 18,-84,84,-1,0,.8", "glass", .2, .6,
             across=10)
    m.armour(HELMET, "-1,-60,60,0,0,1.4 3,-92,92,0,0,1.8 6.4,-94,94,1.6,0,1.8", "plate", .3, 1.2, .8, across=8)
    m.muzzle(2.6, 4, (0, 13.4, 3.4), "graphite", 8)
    m.mirrored().film(HELMET, "12,10,44,0,.5 13.6,10,48,0,.7", lift=2.5)
    m.hose(table("2,13,2.5 7,11.5,-.5 10.5,4,1 10,-2,6"), 1.1, steps=3, sides=6)


def breacher(m):
    """A blind face of plate, with a cross of light, a crest and an aerial."""
    shell(m)
    brow(m, 15.4, 2.8)
    m.film(HELMET, "11.8,-66,66,-1 13.4,-66,66,-1", lift=.9, across=6)
    m.film(HELMET, "2,-4,4 11.4,-5,5", lift=1.1, across=2)
    m.plate(table("11,20 8,26.5 -2,29 -11,26 -14,18 -6,20"), 2.6, paint="accent", slope=.8, rim=.8, bevel=0)
    m.strut((10.6, -6, 16), (11.5, -10, 33), .35, "graphite", 5)
    m.mirrored().armour(HELMET, "-2,7,60,0,1.5,2.4 4,7,88,0,0,2 11,8,94,0,.6,1.2", "plate", .3, 1.4, across=4,
                        marks="slot:24,20 24,56|slot:34,22 34,58|slot:44,24 44,60|bolts:84,80")


export_avatar("soldier", BUILD, body, arm, Glove(), (trooper, pilot, breacher))
