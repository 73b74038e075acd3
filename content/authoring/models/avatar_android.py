"""The avatar "Android": slim shells on a bare frame, with every joint to be seen."""

from mathutils import Vector

from anatomy import SIDES, Build
from figure import Form, table
from gauntlet import Glove
from outfit import RIVETED, VENTED, boot, cuff, export_avatar, jet_pack, pauldron

FRAME = ("-8,3,3,4 -3,8,6,7 5,12,8,8 11,11,7,7 15,5,4.5,4.5 24,5,4.5,4.5 29,11,8,7.5 40,16,12,10 49,17,11,10.5 55,13,7,8 "
         "58,4,4,4 66,2.6,2.6,2.6")
BUILD = Build(FRAME, shoulders=39, hips=19, arms=.8, legs=.6, pack=.74)
THIGH = Form("-5,5.6,6.4,6 -15,7,8.6,7 -27,5.8,7,5.4 -40,3.6,4.2,3.6", 2, .15)
SHIN = Form("2,3,6,3 -6,4,5.6,5 -14,4.8,4.8,7 -26,3.4,3.8,4 -40,2.2,3,2.4", 2, .2)
BICEPS = Form("-6,3.6,3.6,3.6 -14,4.5,4.4,4.4 -26,3,3,3", 2)


def trunk(m, torso):
    BUILD.on_trunk(m)
    m.loft(torso, "graphite", 14)
    for z in (15, 18.6, 22.2):
        m.band(torso, z, z + 2.4, "steel", 1.1)
    m.mirrored()
    m.piston(torso.at(70, 9, -1), torso.at(70, 31, -1), 1.3)
    m.strut(torso.at(50, 55, -1), (2.6, 1, 65), .6, "steel", 5)
    BUILD.on_trunk(m, "Chest")
    m.armour(torso, "29,12,52,0,2 37,14,92 47,14,90,0,0,.5 54,18,68", "accent", .4, 1.2, .6, VENTED, 4)
    m.armour(torso, "51,64,125 55,34,150 57.3,30,150", "accent", .9, 1.2, across=4)
    m.mirrored(False)
    m.armour(torso, "31,130,230 42,102,258 54,104,256", "accent", .4, 1.1)
    for z in (35, 38.5, 42, 45.5):
        m.film(torso, [(z, -9, 9, -1.2), (z + 1.4, -9, 9, -1.2)], lift=.4)
    BUILD.on_trunk(m, "Hips")
    m.armour(torso, "-7,-20,20 -1,-32,32 6,-80,80 11,-105,105,-3", "plate", .3, 1.1, marks="line:30,98 42,50 58,50 70,98")
    m.armour(torso, "-2,140,220 5,122,238 11,112,248", "plate", .3, 1.1, marks=RIVETED)


def leg(m, side):
    BUILD.on(m, "Thigh", side)
    m.joint(5.6, 9, (1, 0, 0), sides=10)
    m.loft(THIGH, "graphite", 8)
    m.strut((0, 0, -38), (0, 0, -44), 2.8, "graphite", 6)
    m.armour(THIGH, "-39,-80,90 -27,-140,150 -15,-140,160 -7,-120,150,2,2", "accent", .2, .85, across=8,
             marks="line:20,2 30,30 30,70 44,98|line:2,26 30,30|bolts:44,20 44,80")
    m.armour(THIGH, "-27,78,96 -15,58,112 -8,55,115", "plate", 1.2, .5)
    BUILD.on(m, "Shin", side)
    m.joint(4.6, 8, (0, 0, 0), sides=10)
    m.tube(3.5, 8.4, paint="glow", axis="x", sides=10, bevel=0)
    m.loft(SHIN, "graphite", 8, (-40, -26, -14, -6))
    m.armour(SHIN, "-38,-80,80 -26,-140,140 -15,-165,165 -8,-130,130 -4,-50,50,7", "plate", .2, .8, across=8,
             marks="line:30,2 38,50 32,96|line:70,2 62,50 68,96")
    m.film(SHIN, "-28,-5,5 -18,-5,5", lift=1.15)
    m.piston((0, -5, -16), (0, -5, -45), 1.1)
    m.joint(3.2, 7, (0, 0, -41), sides=8)
    boot(m, BUILD, side, width=.74)


def body(m):
    trunk(m, BUILD.torso)
    for side in SIDES:
        leg(m, side)
    jet_pack(m, BUILD)


def arm(m, side):
    sides, forearm = 16 if m.is_close else 8, BUILD.forearm
    BUILD.on(m, "UpperArm", side)
    m.ball((0, 0, 0), 5, "steel")
    m.strut((0, 0, 0), (0, 0, -30), 2.5, "graphite", sides)
    m.armour(BICEPS, "-25,-100,100 -15,-150,150 -9,-150,150", "plate", 0, .7, marks="line:2,30 98,30|bolts:30,80 70,80",
             lining="graphite")
    if not m.is_close:
        pauldron(m, BUILD, side, .76, under=())
    BUILD.on(m, "LowerArm", side)
    m.joint(3.4, 6.6, (0, 0, 0), "y", sides=sides)
    m.tube(2.6, 6.9, paint="glow", sides=sides, bevel=0)
    m.strut((0, 0, 0), (0, 0, -25), 1.9, "graphite", sides)
    m.armour(forearm, "-22,-62,62 -15,-66,66 -8,-66,66 -4,-40,40,3", "plate", -.3, .6, .2, lining="graphite",
             marks="line:2,34 34,34 42,42 58,42 66,34 98,34|bolts:14,8 86,8|slot:42,10 42,24|slot:58,10 58,24")
    m.armour(forearm, "-13,-26,26,-2 -6,-34,34,2", "accent", .45, .3, .2, "shade:50,4 50,96")
    m.armour(forearm, "-22,122,238 -15,116,244 -7,124,236", "plate", -.3, .6, marks=VENTED, lining="graphite")
    m.film(forearm, "-17.6,212,218 -12.4,212,218", lift=.38)
    cuff(m, BUILD, ring="steel")
    m.mirrored()
    m.piston((3, 0, -4), (2.1, 0, -23), .8)
    for z in range(-20, -6, 3) if m.is_close else ():
        m.tube(2.3, .7, (0, 0, z), "steel", "z", 12, 0)
        m.box((.5, 2.6, .5), (1.9, 0, z + 1.5), "glow", 0)
    m.mirrored(False)


def neck(m):
    m.tube(2.6, 10, (0, -1, 2), "graphite", "z", 8)
    m.tube(3.4, 1.4, (0, -1, 1.5), "steel", "z", 8, 0)


def eye(m, at, radius):
    m.muzzle(radius * 1.45, 2.4, at, "graphite", 10, hole=.8)
    m.tube(radius, 1.6, Vector(at) + Vector((0, .3, 0)), "glow", sides=10, bevel=0)


def egg(m, paint="glass"):
    """The long skull of most of them."""
    skull = Form("-1,1.2,1.5,1,6 3,4,6,3,2.5 9,6.2,9,7 15,7,9.4,11.5 20,6,7.4,12,-1 23.4,1.5,2,4,-3", 2, .16)
    neck(m)
    m.loft(skull, paint, 14)
    m.mirrored().tube(2.6, 1.8, (7.4, -.5, 11), "steel", "x", 8, .3)
    m.mirrored(False)
    return skull


def cyclops(m):
    skull = egg(m)
    m.armour(skull, "18,-28,28,-1.5 21,-180,180 23.3,-180,180", "accent", .3, .8, across=12)
    eye(m, (0, 10.2, 13), 1.7)
    m.film(skull, "4,-3,3 8.6,-2.4,2.4", lift=.3)
    m.mirrored().armour(skull, "0,50,130 4,46,140 9,52,178 15,48,178 19,30,178", "accent", .1, .8, marks=RIVETED)
    m.plate(table("2,10 -2,9 -13,27 -3,16"), 1, (7.9, 0, 0), "accent", bevel=0)


def hammerhead(m):
    neck(m)
    jaw = Form("0,1.6,2,1,5 4,4.4,7,4,1 10,6,8,7", 2.4, .2)
    hammer = Form("9,7,7,7 11,12,9,9 15.5,12.5,9.4,11 19,9,7,11 20.4,4,3,7", 3)
    m.loft(jaw, "graphite")
    m.loft(hammer, "glass", 16)
    m.armour(jaw, "0.4,-70,70 4,-80,80 8.6,-84,84,-1.5", "plate", .1, .6, marks="slot:40,30 40,70|slot:60,30 60,70")
    m.armour(hammer, "15.4,-180,180 18.6,-180,180 20.3,-180,180", "accent", .1, .7, across=16)
    m.armour(hammer, "10,110,250 15.4,104,256", "accent", .1, .7, marks=RIVETED)
    m.plate(table("10.6,16 7,20.6 0,22.4 -10,21.6 -13,16"), 8, paint="accent", slope=1.4, rim=.8, bevel=0)
    m.mirrored().film(hammer, "12.4,3,34 13.8,3,34", lift=.3)
    m.tube(3.6, 2, (12.8, 0, 13.4), "accent", "x", 10)
    eye(m, (9.4, 7.6, 13), 1.2)


def mask(m):
    """Nearly a face, under a ring."""
    skull = egg(m, "graphite")
    m.armour(skull, "-.6,-70,70 3,-76,76 9,-80,80 15,-78,78 20,-60,60,1", "plate", .1, .8, .4, across=8,
             marks="line:50,2 50,40|line:22,30 30,46 30,60|line:78,30 70,46 70,60")
    m.armour(skull, "12,110,250 17,84,276 20.6,40,320 23.3,10,350", "accent", .3, .8, across=12)
    m.mirrored().film(skull, "11.4,10,54,0,.9 14.6,7,60,0,.9", "glass", 1.45)
    m.film(skull, "12.5,16,48,0,.7 13.6,14,52,0,.7", lift=1.65)
    m.horn("7.6,-1,11 12,-4,17 10,-7,25 4.5,-8.6,28.6 -.6,-9,29.3", (1.4, 1.3, 1.1, 1), "plate", 4, 3, .4, (0, 1, 0))


def wedge(m):
    """A tall prow with three lenses."""
    neck(m)
    prow = Form("-2,1,2,1,7 4,4.6,8,4,1 12,6.6,9,8 20,6,7,10,-1 28,2.4,3,6,-6 31,.6,1,2,-10", 1.7, .2)
    m.loft(prow, "graphite", 12)
    m.armour(prow, "19,-60,60,2 24,-180,180 28,-180,180 30.8,-180,180", "accent", .2, .7, across=12)
    for z, ahead, radius in ((16.5, 9.2, 1), (12.6, 10.2, 1.4), (8.6, 10.4, 1)):
        eye(m, (0, ahead, z), radius)
    m.mirrored().armour(prow, "-1,24,120 4,22,150 12,22,176 21,40,176", "accent", .2, .8, marks=VENTED)
    m.joint(2.6, 2, (7.4, -1, 11), cap="glow", sides=8)


export_avatar("android", BUILD, body, arm, Glove("graphite", "plate", "steel"), (cyclops, hammerhead, mask, wedge))
