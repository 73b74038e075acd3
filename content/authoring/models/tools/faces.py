"""Bare faces, for the avatars who show theirs. A head stands on its chin, and has its eyes at a height of 13."""

from figure import Form, table


def bare_head(m, skull, skin, neck):
    m.loft(skull, skin, 20, (skull.heights[0], 2, 3, 4.5, 7, 10, 12, 14, 15.5, 18, 20, 22, 23.4, 24))
    m.tube(neck, 11, (0, -1, 1.5), skin, "z", 10)


def nose(m, skull, skin, width):
    front = skull.surface(0, 11).y
    m.loft(Form([(8.2, width * .5, .6, 1, front), (9, width, 1.5 * width, 1, front - .2),
                 (10.4, width * .75, 1.2 * width, 1, front - .2), (14, width * .45, .3, 1, front - .3)], 1.8), skin, 8)


def ear(m, skull, skin):
    m.plate(table("1.2,9 1.8,12 .8,14.4 -1.4,14.2 -1.8,11.6 -.2,8.6"), 1.4, (skull.surface(90, 12).x + .2, -.6, 0), skin,
            bevel=.3)


def eye(m, skull, brow, bushy=0.0, lashes=0.0):
    """The right one, narrowed under a brow that falls towards the nose."""
    m.film(skull, "12.75,11,39,-.55,.25 12.8,11,39,.75,.25", "hair white", .1, 4)
    m.film(skull, "12.25,21,27 12.8,19,29 13.5,20,28", "hair", .17, 2)
    m.film(skull, "12.6,22.4,25.6 13.25,22.4,25.6", "hole", .22, 2)
    m.film(skull, [(12.8, 10, 41 + 12 * lashes, .65, .3), (13.1 + lashes, 10, 42 + 16 * lashes, .75, .3 + lashes)],
           "hole", .26, 4)
    m.armour(skull, [(14.4, 7, 46, .45, .6), (15 + bushy, 7, 44, .55, .45)], brow, .1, .15 + bushy * .8, across=4)
