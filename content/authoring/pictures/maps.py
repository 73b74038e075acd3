"""The pictures of maps in the menus: one for each scene in content/scenes/pictures."""

from snapshots import scenes_in, snapshot

for scene in scenes_in("pictures"):
    snapshot(f"pictures/{scene}", f"map-{scene}.jpg", 960, 720, seconds=0.2)
