"""What several avatars wear, and how one is written to its files."""

from mathutils import Matrix

from anatomy import SIDES
from figure import AMBER_LIGHT, Figure, Form, by_height, export_rigid, placed, skinned, table
from gaits import Avatar
from gauntlet import coarse_hand, fine_hand
from glb import write_glb

MAN = ("-11,4,4,5 -5,14,9,11 3,17,10.5,12.5 11,15.6,10.2,10.5 18,14.6,10,9 28,17,12,10.5 40,20,14,12.5 "
       "49,20.5,12.5,12.5 55,16,8.5,10 60,8,6.2,7.2 66,5.4,5.4,5.4")
# A head stands on its chin.
SKULL = "-1,2.6,3,2,5 2,5.6,8,5,1.5 7,7.4,10,8 13,8.3,10.4,10.4 18,8,9.6,10.2 22,5.8,7,7.6 24,1.5,2,2"
EYES = (0, 9, 13)

RIVETED = "bolts:12,20 88,20 12,80 88,80"
VENTED = "line:2,64 26,64 38,76 62,76 74,64 98,64|bolts:14,12 86,12 14,88 86,88|slot:40,18 60,18|slot:40,25 60,25"
PANELLED = ("line:2,24 30,24 40,14 60,14 70,24 98,24|line:28,98 28,62 36,52 36,19|bolts:14,86 86,86|slot:60,74 80,74"
            "|slot:60,67 80,67|amber:60,58 68,58")
RANKED = "line:2,36 98,36|bolts:20,14 80,14|white:41,25 50,17 59,25"
QUILTED = "|".join(f"seam:0,{v} 100,{v}" for v in range(8, 96, 7))


def undersuit(m, build):
    build.on_trunk(m)
    m.loft(build.torso, sides=14, marks="|".join(f"seam:0,{v} 100,{v}" for v in range(32, 54, 3)))
    for side in SIDES:
        m.on(build.frame("Thigh", side), by_height((-10, "Thigh" + side), (8, "Hips")))
        m.loft(build.thigh, marks="seam:25,0 25,100|seam:75,0 75,100|seam:0,6 100,6|seam:0,12 100,12")
        build.on(m, "Shin", side)
        m.loft(build.shin, sides=8)
        m.ball((0, 0, 0), 6.1 * build.legs, "suit")


def sleeve(m, build, side, paint="suit"):
    build.on(m, "UpperArm", side)
    m.loft(build.upper_arm, paint, None if m.is_close else 8, marks=QUILTED if paint == "suit" else "")
    build.on(m, "LowerArm", side)
    m.loft(build.forearm, "suit", None if m.is_close else 8, marks=QUILTED)
    m.ball((0, 0, 0), 4.55 * build.arms, "suit")
    if m.is_close:
        # An elbow pad, which also ends a forearm that is shown without a body.
        build.on(m, "LowerArm", side, placed(size=build.arms))
        m.lathe(table("4,2 3.7,3.5 2.7,4.5"), paint="plate dark", axis="z", sides=16)
        m.lathe(table("2,4.4 2,4.62"), paint="glow", axis="z", sides=16)
        m.lathe(table("1.6,4.4 1.5,4.9"), paint="graphite", axis="z", sides=16)
        build.on(m, "LowerArm", side)


def cuff(m, build, paint="plate", ring="graphite"):
    """On the forearm, with four lamps for its wearer."""
    m.band(build.forearm, -24.9, -22.2, ring, .55)
    for middle in range(0, 360, 90) if m.is_close else ():
        m.armour(build.forearm, [(-24.6, middle - 32, middle + 32), (-22.5, middle - 39, middle + 39)], paint, .5, .28,
                 marks="bolts:12,50 88,50")
        m.film(build.forearm, [(-23.8, middle - 15, middle + 15), (-23.35, middle - 15, middle + 15)], lift=.84)


def bracer(m, build, side, paint="plate", thick=1.0):
    """Two shells. The larger covers the back of the arm and the thumb's side, which is what the wearer sees."""
    arm, close = build.forearm, m.is_close
    build.on(m, "LowerArm", side)
    thick *= .6 if close else 1
    m.armour(arm, "-21.8,-132,64 -17,-142,74 -9,-142,74 -5.5,-128,60", paint, .1, thick,
             marks="line:8,2 8,40 12,48 12,70|line:92,2 92,40 88,48 88,70|line:38,2 38,44 44,52 88,52"
                   "|bolts:46,8 86,8 46,42 84,42|slot:58,14 58,34|slot:66,14 66,34|slot:74,14 74,34|amber:48,20 48,28")
    m.armour(arm, "-6,-50,50 -2,-56,56,0,0,.3 1,-30,30,1,0,1", "plate dark", thick * .5, thick, .3, "bolts:30,40 70,40",
             lining="graphite")
    m.armour(arm, "-21.5,90,204 -20.4,82,210 -10,82,210 -7.6,98,192", "plate dim", 0, thick * .7,
             marks="line:2,68 26,68 38,78 62,78 74,68 98,68|bolts:20,88 80,88|slot:30,42 70,42|slot:30,47 70,47")
    m.armour(arm, "-11,-124,56,-1 -8.5,-132,64 -6,-124,56", "accent", thick + .15, .35,
             marks="shade:2,45 30,45 36,62 64,62 70,45 98,45|bolts:10,22 90,22"
             + "|white:17,34 23,16 29,34" * close)
    cuff(m, build, paint)
    if close:
        for z in (-19.5, -13.5):
            m.armour(arm, [(z - .7, 66, 226), (z + .7, 66, 226)], "rubber", thick * .7, .25)
            for angle in (70, -138):
                m.armour(arm, [(z - 1, angle - 9, angle + 9), (z + 1, angle - 9, angle + 9)], "grey", thick, .35,
                         marks="bolts:50,50")
        m.armour(arm, "-20.6,-98,-82 -19.8,-104,-76 -13.6,-104,-76 -12.8,-98,-82", "graphite", thick + .1, .22)
        for z in (-19.2, -17.8, -16.4, -15):
            m.film(arm, [(z, -97, -83), (z + .7, -97, -83)], lift=thick + .38)


def pauldron(m, build, side, size=1.0, paint="accent", under=("plate",), marks=RANKED):
    """Returns its form. Its wearer has a flat cap in its place, which stays out of the view."""
    if m.is_close:
        build.on(m, "UpperArm", side)
        m.armour(build.upper_arm, "-9,-70,70,-2 -3,-100,100 3,-110,110", paint, .1, .7, marks=marks)
        return None
    build.on(m, "UpperArm", side, placed(turn=(-8, 0, 0), size=size))
    dome = Form("10,1,1,1 8.8,5,4.6,4.6 5,8.2,8.2,7 0,9.2,9.8,8 -7,9,10,8 -18,7.6,8.8,7", 2.5, .08)
    m.armour(dome, "-3,-84,84,-3 0,-100,100,-1 5,-118,118 8.6,-150,150 9.9,-170,170", paint, 0, 1.2, .6, marks, 8,
             "graphite")
    for i, lower in enumerate(under):
        m.armour(dome, [(-7.5 - i * 4, -68, 68, -3.5, 0, .3), (-2 - i * 4, -84, 84, -2)], lower, -.9 - i * .6, 1.1,
                 across=4, lining="graphite", marks="bolts:12,40 88,40")
    return dome


def boot(m, build, side, paint="plate", width=1.0):
    stretch = Matrix.Diagonal((width, (1 + width) / 2, 1, 1))
    build.on(m, "Foot", side, stretch @ placed((0, 0, -8), (90, 0, 0)))
    last = Form("-20.5,2.8,2.4,1 -18,4.8,4.2,1 -12,5.7,5.6,1 -5,5.4,10,1 0,5.2,13,1 5,5,11,1 7.8,3.4,6,1", 3)
    m.loft(last, "graphite", 8)
    m.armour(last, "-20.4,-80,80 -17.5,-88,88 -12,-88,88", paint, 0, .8, across=6)
    m.armour(last, "-11,-58,58 -7,-52,52 -3,-44,44", paint, 0, .9, marks="line:2,50 98,50")
    m.mirrored().armour(last, "1,50,90 7.4,36,90", paint, 0, .8, marks="bolts:50,50")
    m.mirrored(False)
    build.on(m, "Foot", side, stretch)
    m.plate(table("-4,-8.6 4,-8.6 5.7,-4 5.4,4 6.5,12 5.6,18.5 2.6,21.6 -2.6,21.6 -5.6,18.5 -6.5,12 -5.2,4 -5.7,-4"),
            2.4, (0, 0, -8.8), "rubber", "z", 0)


def greave(m, build, side, paint="plate", knee="accent", thick=1.2):
    shin, girth = build.shin, build.legs
    build.on(m, "Shin", side)
    m.armour(shin, "-41,-76,76,3,0,.9 -30,-74,74 -17,-80,80,0,0,.3 -8,-66,66,-2,0,.7", paint, .2, thick, .9, VENTED, 4)
    m.armour(shin, "-32,125,235 -23,98,262 -14,94,266 -8,124,236", paint, .1, .85, marks=VENTED, across=4)
    m.band(shin, -37.5, -34.5)
    m.tube(2.8 * girth, 12.4 * girth, paint="grey", axis="x", sides=6, bevel=.5)
    cap = Form("-11,5,6.6,5 -1,6.8,8,5 4,6.4,7.2,5 7.5,5.6,6,5", 2, girth=(girth, girth))
    m.armour(cap, "-7,-26,26,-3 -2,-64,64 2.5,-66,66 5,-40,40,.6", knee, 0, thick * 1.1, .6,
             "bolts:16,50 84,50", 4, "suit")


def cuisse(m, build, side, paint="accent", flank="plate dim", thick=1.2):
    build.on(m, "Thigh", side)
    m.armour(build.thigh, "-36,-34,44,2 -27,-54,58 -16,-58,62 -8,-42,60,0,3", paint, .2, thick, .9, PANELLED, 4)
    m.armour(build.thigh, "-29,66,122,0,-2 -13,67,142 -2,68,135", flank, .2, thick, marks=RIVETED)
    m.armour(build.thigh, "-33,150,220 -22,146,235 -13,152,230", paint, .3, .85, marks=RIVETED)
    m.band(build.thigh, -31, -28, thick=.5)


def belt(m, build, paint="graphite", pouch="grey", pouches=(48, 80, 148)):
    build.on_trunk(m, "Hips")
    m.armour(build.torso, "7,-180,180 12,-180,180", paint, .3, .85, across=14)
    m.armour(build.torso, "6,-13,13,-1 13,-15,15", "steel", 1.2, .85, marks="slot:30,50 70,50")
    m.mirrored()
    for angle in pouches:
        m.armour(build.torso, [(3, angle - 10, angle + 10), (12.5, angle - 10, angle + 10)], pouch, 1.2, 3.2,
                 marks="line:0,62 100,62|bolts:50,44", across=1)
    m.mirrored(False)


def jet_pack(m, build, paint="plate"):
    m.on(build.pack_frame, "Chest")
    hull = Form("-17,4,3,5 -12,7,3,8 4,11,3,11 14,11,4,10 19,7,4,5", 3.2)
    m.loft(hull, "graphite", 10)
    m.armour(hull, "-10,150,210,-3 0,128,232 9,124,236", "accent", 0, 1.2, marks=RIVETED)
    m.armour(hull, "10,105,255 15,100,260 18.9,90,270", "accent", 0, 1.2, across=4)
    m.box((14, 8, 1.4), (0, -.8, 19.4), "accent", 0)
    for z in (-6, -1.5, 3):
        m.film(hull, [(z, 176, 184), (z + 3.2, 176.5, 183.5)], lift=1.4, across=1)
    for side in SIDES:
        m.on(build.nozzle(side), "Chest")
        m.loft(Form("-13,5.4,5.4,5.4 -8,6.6,6.6,6.6 5,6.6,6.6,6.6", 2), paint, 10,
               marks="slot:0,52 100,52|line:25,52 25,100|line:75,52 75,100|bolts:35,90 65,90")
        for profile, colour in (("7,4.5 7,8", "graphite"), ("6.8,8 6.2,13 3.8,17.5 1.8,18.5", "accent"),
                                ("3.6,-12 3.8,-16 5.8,-22 4.6,-22 3.8,-20", "graphite")):
            m.lathe(table(profile), paint=colour, axis="z", sides=10)
        m.lathe(table("4.2,-20 3.4,-21.6"), paint="glow", axis="z", sides=6)
        m.box((3, 1.4, 8), (0, -6.4, -1.5), "graphite", 0)
        m.box((1, 1.6, 6), (0, -6.5, -1.5), "glow", 0)
        m.plate(table("5,8 12,0 13,-12 5,-7"), 1.4, paint="graphite", axis="y", bevel=0)


def export_avatar(name, build, body, arm, glove, heads, second_light=AMBER_LIGHT):
    """`body(m)` dresses all but arms and head, `arm(m, side)` one arm down to the wrist, and each of `heads` a head."""
    m = Figure("avatar_" + name, second_light=second_light)
    body(m)
    for side in SIDES:
        arm(m, side)
        coarse_hand(m, build, side, glove)
    Avatar(skinned(m, *build.skeleton()), build).record_all()
    write_glb(m.name)

    m = Figure("arms_" + name, fine=.2, facet=16, second_light=second_light)
    arm(m, ".R")
    fine_hand(m, build, glove)
    skinned(m, *build.skeleton(), is_half=True)
    write_glb(m.name)

    for number, head in enumerate(heads, 1):
        m = Figure(f"head_{name}_{number}", fine=.35, facet=22, texture=512, second_light=second_light)
        head(m)
        export_rigid(m, EYES)
