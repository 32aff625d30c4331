"""What is seen and heard when objects collide."""

# The streaks of the warp set, in world units. The width is measured from the middle.
g_pcWarpTrailTextureName = "data/Textures/Warp/WarpTrail.tga"
g_fWarpTrailWidth = 0.07
g_fWarpTrailHeight = 12.0


def CollisionEffect(kObject, kEvent):
    """The program calls this first for each object of a collision. The handlers after it damage the hull."""
    kObject.CallNextHandler(kEvent)
