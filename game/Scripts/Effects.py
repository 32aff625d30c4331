"""What is seen and heard when objects collide."""


def CollisionEffect(kObject, kEvent):
    """The program calls this first for each object of a collision. The handlers after it damage the hull."""
    kObject.CallNextHandler(kEvent)
