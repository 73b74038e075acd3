"""Waves of which none is the last: a hive draws its own by lot, and a last stand is hard from its beginning."""

from waves import Wave


class Peak(Wave):
    """On each difficulty it is as hard as elsewhere the last one is, whenever it comes."""

    def data(self, difficulty, progress):
        return super().data(difficulty, 1)
