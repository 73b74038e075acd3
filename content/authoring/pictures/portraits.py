"""The portraits of avatars in the menu: one for each scene in content/scenes/portraits."""

from snapshots import scenes_in, snapshot

for scene in scenes_in("portraits"):
    snapshot(f"portraits/{scene}", f"avatar-{scene}.jpg", 440, 360, seconds=0.5)
