"""The avatar "Veteran": a barrel of a man in thick plate, which claws have marked."""

from anatomy import SIDES, Build
from faces import bare_head, ear, eye, nose
from figure import Form, placed
from gauntlet import Glove
from outfit import (MAN, RANKED, RIVETED, VENTED, belt, boot, bracer, cuisse, export_avatar, greave, jet_pack, pauldron,
                    sleeve, undersuit)

BUILD = Build(MAN, shoulders=56, hips=24, arms=1.3, legs=1.28, chest=(1.24, 1.25), pack=1.18)
FACE = Form("-1,4.6,4,3,4 2,7,8.6,6,1 7,7.8,9.6,8.4 13,8,9.4,10 15.5,8,10,10.2 19,7.5,9,9.8 22,5.6,6.6,7.4 24,1.5,2,2",
            2.4)


def clawed(pen):
    return "|".join(f"{pen}:{u},{14 + i * 6} {u + 12},50 {u + 30},{86 - i * 4}" for i, u in enumerate((14, 32, 50)))


def cuirass(m, torso):
    BUILD.on_trunk(m, "Chest")
    m.armour(torso, "27,-46,46,-4 34,-70,70,0,0,1.6 45,-68,68,0,0,2.4 54,-48,48,-1,0,1", "graphite", .4, 2, 1.4, across=6)
    for sign, marks in ((1, RIVETED + "|amber:24,70 44,70|slot:24,56 44,56"), (-1, clawed("slot"))):
        m.armour(torso, [(z, *sorted((sign * near, sign * far)), 0, sign * slant, lift)
                         for z, near, far, slant, lift in ((33, 4, 54, 2, .5), (44, 4, 62, 0, 1.4), (52, 6, 48, 0, .2))],
                 "accent", 3.2, 2.2, marks=marks, across=3, lining="graphite")
    m.armour(torso, "54,-40,40,-1,0,1 57.5,-44,44,0,0,3", "plate dim", 1.6, 1.4, marks=RIVETED, across=4)
    m.armour(torso, "54,-180,180,0,0,.5 59,-180,180,0,0,2.6 63,-180,180,0,0,3.6", "graphite", .4, 1.6, lining="suit")
    m.armour(torso, "55,58,302,0,0,2 60,62,298,0,0,5 66,88,272,0,0,5.6", "accent", .6, 1.6, lining="graphite")
    m.armour(torso, "28,124,236 42,108,252 53,114,246", "accent", .3, 1.6)


def body(m):
    torso = BUILD.torso
    undersuit(m, BUILD)
    cuirass(m, torso)
    BUILD.on_trunk(m)
    for z in (13.5, 19):
        m.armour(torso, [(z, -44, 44, -2), (z + 6, -50, 50, -2, 0, 1)], "plate dark", .4, 1.6, marks="bolts:8,50 92,50")
    m.armour(torso, "14,146,214 25,140,220", "plate dark", .3, 1.4, marks=VENTED)
    m.mirrored().armour(torso, "16,56,130 34,72,130", "graphite", .4, 1.6, marks=RIVETED)
    belt(m.mirrored(False), BUILD, "leather", "cloth", (40, 68, 150))
    m.armour(torso, "-10,-22,22 6,-24,24", "plate dim", 1, 1.8, 1)
    for side in SIDES:
        cuisse(m, BUILD, side, "accent", "graphite", 1.6)
        m.armour(BUILD.thigh, "-15,20,124,-2,0,2.6 -7,6,136,0,0,1.6 2,12,132", "accent", 1.6, 1.5, marks=VENTED,
                 lining="graphite")
        greave(m, BUILD, side, "plate dark", "plate", 1.7)
        boot(m, BUILD, side, "plate dark", 1.3)
    jet_pack(m, BUILD, "plate dim")


def arm(m, side):
    sleeve(m, BUILD, side)
    bracer(m, BUILD, side, "plate dim", 1.8)
    BUILD.on(m, "UpperArm", side)
    m.band(BUILD.upper_arm, -24, -18, "leather", .8, marks="seam:0,14 100,14|seam:0,86 100,86")
    pauldron(m, BUILD, side, 1.36 if side == ".L" else 1.24, under=("plate dim",) * 2,
             marks=clawed("white") if side == ".L" else RANKED)


def face(m):
    """One eye is a lens, with a scar through it."""
    m.on(placed((0, 1, 0)))
    bare_head(m, FACE, "skin dark", 6.2)
    nose(m, FACE, "skin dark", 1.8)
    eye(m, FACE, "hair white", .7)
    m.armour(FACE, "10.4,-52,-10 13,-100,-7 15.8,-100,-7", "graphite", .1, .8, marks="bolts:10,70 36,70", across=6)
    m.muzzle(1.8, 2, (-3.9, 9.8, 13.2), "steel", 8, hole=.7)
    m.tube(1.1, 1.6, (-3.9, 9.9, 13.2), "second glow", sides=8, bevel=0)
    m.film(FACE, "15.8,-27,-20 18,-24,-18 20,-18,-16", "scar", .2, 1)
    m.film(FACE, "7.4,30,32 9.4,32,38 11.4,42,44", "scar", .2, 1)
    m.tube(2.8, 2.4, (-8.4, -.6, 12), "plate dark", "x", 8, .5)
    ear(m, FACE, "skin dark")


def grizzled(m):
    face(m)
    strands = "|".join(f"strand:{u},6 {u},80" for u in range(8, 96, 7))
    m.armour(FACE, "-1,-70,70,0,0,1.8 2,-88,88,0,0,1.1 5.6,-90,90,-.8,0,.3 10,-92,92,-4.8", "hair white", .1, .8, .7,
             strands, 8)
    m.mirrored().horn("0,11.2,7.6 2.2,10.8,7.1 4,9.8,4.6", (1, 1.15, .5), "hair white")
    m.mirrored(False).armour(FACE, "20,-66,66,-.7,0,.3 22,-80,80,0,0,.5 23.9,-90,90", "hair white", .1, .7, marks=strands)
    m.armour(FACE, "7,104,256 14,98,262 16,72,288 19,64,296 22,78,282 23.9,88,272", "hair white", .1, .7, marks=strands)
    m.loft(Form("23.4,3.4,4,4.4 25,1.4,1.8,1.8", 2), "hair white", 10)


def sergeant(m):
    """Shaved but for a moustache, under a beret."""
    face(m)
    m.film(FACE, "4.6,-17,17,.3 4.9,-17,17,.3", "hair", .2, 4)
    m.armour(FACE, "7,104,256 14,98,262 18,70,290", "hair white", .3, .3)
    m.band(FACE, 17.2, 19.2, "leather", .7)
    m.mirrored().horn("0,10.6,7.2 2.6,10.2,6.6 4,9.4,3.4 3.8,9,.4", (1, 1.2, 1, .6), "hair white")
    m.mirrored(False).on(placed((1.4, .6, 0), (0, 13, 0)) @ placed((-4.4, 0, 0)))
    beret = Form("18.6,7.8,9.6,10 21,10.8,11,11.4 23.4,10,10,10.6 25.4,5.6,6,6 26,1,1,1", 2, folds=(7, .03))
    m.loft(beret, "dyed", 16)
    m.armour(beret, "19.6,-34,-18,-.6 21,-35,-17 23,-36,-16", "caution", .1, .4, across=2)


export_avatar("veteran", BUILD, body, arm, Glove("glove", "plate dim", "steel"), (grizzled, sergeant))
