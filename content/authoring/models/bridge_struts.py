"""They carry the end of a catwalk, 4.8 m wide, that hangs out over water: from below its girders back into the cliff. The
origin is that of the catwalk, whose deck ends 2.8 m ahead."""

from hard_export import export
from works import Works

UNDER, END, SIDE = -1.56, 2.05, 2.25

m = Works("bridge_struts", .025, 256)
m.mirrored()
m.bar((SIDE, END, UNDER), (SIDE - .15, -2.5, -4.8), .2)
m.bar((SIDE, END, UNDER), (0, -.6, UNDER), .1)
m.mirrored(False)
for y in (END, -.6):
    m.bar((-SIDE, y, UNDER), (SIDE, y, UNDER), .14)
export(m)
