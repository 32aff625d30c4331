"""Nothing lies in this Oriswell1 but what the scene brings."""


def Initialize(kSet):
    pass
