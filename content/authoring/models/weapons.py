"""Hand weapons. Their origin is the palm that holds them."""

import math

from mathutils import Euler, Vector

from hard_export import export
from kit import Model


def grip(m, length=0.098):
    """Shared by all hand weapons, so every hand pose fits every weapon."""
    m.plate([(-.024, .012), (.020, .012), (.014, -.03), (.002, -length), (-.046, -length), (-.034, -.03)],
            .033, paint="rubber", bevel=.005)
    m.plate([(.004, -length + .008), (.006, -length - .006), (-.050, -length - .006), (-.047, -length + .008)], .037,
            paint="graphite")
    for i in range(9):
        z = -.018 - i * .0075
        for side in ("left", "right"):
            m.line(side, [(-.030 + z * .22, z), (.006 + z * .16, z)], .0022)
    # trigger and its guard
    m.plate([(.026, .006), (.034, .006), (.031, -.012), (.036, -.026), (.030, -.026), (.024, -.010)], .008,
            paint="steel", bevel=.001)
    m.plate([(.012, -.036), (.066, -.036), (.076, -.024), (.076, .004), (.070, .004), (.070, -.021), (.063, -.030),
             (.012, -.030)],
            .014, paint="graphite", bevel=.0012)


def ammo_screen(m, at, tilt):
    """A small display the shooter reads without aiming: digits and a bar, all real light."""
    x, y, z = at
    spin = Euler((math.radians(tilt), 0, 0)).to_matrix()

    def lit(u, v, w, h):
        m.box((w, .0008, h), Vector(at) + spin @ Vector((u, -.0042, v)), "glow", 0, (tilt, 0, 0))
    m.box((.036, .007, .024), at, "graphite", .002, (tilt, 0, 0))
    m.box((.031, .0076, .019), at, "glass", 0, (tilt, 0, 0))
    for digit, bars in ((-.0075, ((0, .0062, 1), (0, .001, 1), (0, -.0042, 1), (.0032, .0036, 0), (-.0032, -.0016, 0))),
                        (.0010, ((0, .0062, 1), (0, -.0042, 1), (.0032, .0036, 0), (.0032, -.0016, 0),
                                 (-.0032, .0036, 0), (-.0032, -.0016, 0)))):
        for u, v, flat in bars:
            lit(digit + u, v, *((.0058, .0011) if flat else (.0011, .0046)))
    for i in range(5):
        lit(.0105, -.0046 + i * .0027, .0042, .0017)


def rifle():
    m = Model("rifle", fine=.0026)
    # receiver: one long calm shell over a dark frame
    m.plate([(-.125, .024), (-.125, .062), (-.098, .090), (.070, .090), (.098, .078), (.215, .078), (.228, .064),
             (.228, .024)],
            .052, slope=.012, rim=.007)
    m.plate([(-.118, .000), (-.118, .030), (.222, .030), (.222, .006), (.150, -.008), (.074, -.008), (.060, .002)],
            .042, paint="graphite")
    m.plate([(-.030, .034), (-.016, .052), (.088, .052), (.102, .034)], .0565, paint="accent", bevel=.0015)
    grip(m)
    # energy cell
    m.plate([(.086, .000), (.146, .000), (.158, -.108), (.104, -.112)], .029, paint="grey", slope=.006, rim=.004)
    m.plate([(.102, -.100), (.160, -.096), (.161, -.116), (.104, -.121)], .034, paint="graphite")
    m.plate([(.108, -.022), (.118, -.022), (.128, -.086), (.117, -.087)], .0305, paint="glow", bevel=0)
    # fore-end: two shells with the coil burning between them
    m.plate([(.222, .056), (.222, .080), (.400, .080), (.424, .068), (.424, .060)], .046, slope=.011, rim=.005)
    m.plate([(.222, .008), (.222, .034), (.424, .034), (.424, .026), (.392, .010), (.260, .002)], .046, slope=.011,
            rim=.005)
    m.tube(.0115, .22, (0, .33, .046), "glow", sides=12, bevel=.001)
    for i in range(8):
        m.tube(.0168, .012, (0, .240 + i * .0245, .046), "graphite", sides=12, bevel=.0015)
    for side in (-1, 1):
        m.box((.004, .196, .004), (side * .0195, .325, .046), "steel", 0)
    # barrel and brake
    m.tube(.0115, .10, (0, .465, .046), "steel", sides=14)
    m.muzzle(.0195, .070, (0, .530, .046), "graphite", 14)
    m.tube(.0215, .010, (0, .500, .046), "shell", sides=14)
    m.tube(.0208, .006, (0, .553, .046), "accent", sides=14, bevel=.001)
    m.spot("Muzzle", (0, .565, .046))
    # stock: two struts and a pad, open between
    m.plate([(-.122, .034), (-.122, .066), (-.250, .062), (-.262, .052), (-.262, .038)], .032, slope=.007, rim=.005)
    m.plate([(-.112, .004), (-.112, .022), (-.180, .004), (-.262, -.036), (-.262, -.058), (-.172, -.014)], .026,
            paint="graphite")
    m.plate([(-.252, -.066), (-.246, .070), (-.262, .078), (-.280, .074), (-.284, -.062), (-.268, -.074)], .038,
            paint="rubber", bevel=.005)
    m.plate([(-.238, -.052), (-.236, .040), (-.254, .040), (-.254, -.056)], .030, paint="shell")
    # rail, sight
    m.box((.020, .236, .008), (0, .048, .092), "graphite")
    for i in range(13):
        m.box((.025, .0085, .005), (0, -.060 + i * .0175, .0975), "graphite", .0008)
    m.box((.034, .062, .014), (0, .040, .106), "graphite")
    m.mirrored()
    m.plate([(.016, .110), (.062, .110), (.058, .146), (.030, .152)], .0042, (.0178, 0, 0), "shell", bevel=.0014)
    m.mirrored(False)
    m.plate([(.028, .148), (.060, .143), (.060, .147), (.029, .1525)], .039, paint="shell", bevel=.0012)
    m.box((.0016, .0016, .012), (0, .050, .119), "glow", 0)
    m.box((.010, .0016, .0016), (0, .050, .1125), "glow", 0)
    ammo_screen(m, (0, -.078, .101), -38)
    # charging handle, release, sling eye
    m.box((.016, .022, .009), (.030, -.062, .064), "graphite", .002)
    m.tube(.0055, .010, (-.024, -.062, .052), "steel", "x", 10, .001)
    m.box((.008, .050, .005), (.0235, .150, .044), "hole", 0)
    for side in ("left", "right"):
        m.line(side, [(-.110, .070), (-.060, .070), (-.044, .058), (-.044, .026)])
        m.line(side, [(.112, .076), (.112, .044), (.128, .030)])
        m.line(side, [(.290, .064), (.290, .078)])
        m.line(side, [(.350, .012), (.350, .032)])
        m.bolts(side, [(-.112, .034), (.205, .034), (.205, .068), (-.09, .012), (.07, .016), (.20, .016), (.245, .020),
                       (.40, .028)], .0026)
        m.number(side, (.168, .062), .012, "07")
        m.hazard(side, (-.146, .050), (.030, .007), stripes=5)
    m.line("top", [(-.02, -.118), (.02, -.118)])
    return m


def pistol():
    m = Model("pistol", fine=.0024)
    grip(m, .092)
    m.plate([(-.050, .012), (-.050, .020), (.150, .020), (.150, -.002), (.078, -.002), (.066, .006)], .030,
            paint="graphite")
    # slide with a sloped nose
    m.plate([(-.062, .018), (-.062, .040), (-.046, .056), (.118, .056), (.166, .040), (.166, .018)], .036, slope=.008,
            rim=.005)
    m.plate([(.030, .028), (.040, .040), (.104, .040), (.116, .028)], .0395, paint="accent", bevel=.0012)
    m.muzzle(.0105, .040, (0, .168, .030), "graphite", 14)
    m.tube(.0128, .006, (0, .172, .030), "steel", sides=14, bevel=.001)
    m.plate([(.080, -.002), (.148, -.002), (.148, -.016), (.140, -.022), (.090, -.022)], .024, paint="grey", slope=.005,
            rim=.003)
    m.box((.012, .004, .008), (0, .149, -.012), "glow", .0006)
    m.spot("Muzzle", (0, .188, .030))
    # power cell glowing through slots in the slide
    m.mirrored()
    for i in range(4):
        m.box((.003, .0048, .014), (.0172, -.044 + i * .0092, .036), "glow", 0, (20, 0, 0))
    m.box((.005, .010, .009), (.0085, -.040, .060), "graphite", .001)
    m.box((.0012, .0012, .0034), (.0085, -.0454, .060), "glow", 0)
    m.mirrored(False)
    m.box((.004, .012, .009), (0, .126, .058), "graphite", .001)
    m.box((.0016, .0012, .0030), (0, .1196, .060), "glow", 0)
    m.box((.013, .060, .003), (0, .040, .0565), "graphite", .0008)
    for side in ("left", "right"):
        m.line(side, [(-.005, .054), (-.005, .030), (.010, .020)])
        m.line(side, [(.128, .050), (.128, .020)])
        m.bolts(side, [(.140, .012), (-.040, .016), (.074, .010)], .0022)
        m.number(side, (.018, .047), .007, "07")
    return m


export(rifle())
export(pistol())
