"""An opponent whose looks nobody knows: the android's portrait in the rivals' colour."""

import numpy as np

import images
from snapshots import ROOT, output

red, green, blue = np.moveaxis(images.read(str(ROOT / "content/panels/pictures/avatar-android.jpg"))[:, :, :3], 2, 0)
# White and black stay what they are, and the teal turns orange.
images.write(output("avatar-rival.jpg"), np.dstack([green, (red + green) / 2, red]), 82)
