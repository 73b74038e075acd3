"""Where a script writes its files."""

import os
import sys


def output(name):
    return os.path.join(sys.argv[-1], name)
