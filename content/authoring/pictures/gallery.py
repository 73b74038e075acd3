"""The cards of the gallery's start screen: each of its scenes, a while after it began."""

from snapshots import scenes_in, snapshot

# Seconds; these two have moments that are better than most.
BEST = {"look": 20, "nest": 0.4}

for scene in scenes_in("gallery"):
    if scene != "start":
        snapshot(f"gallery/{scene}", f"gallery-{scene}.jpg", 960, 540, seconds=BEST.get(scene, 6))
