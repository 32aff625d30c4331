import sys


def Fail():
    raise ValueError('no water')


def Leave():
    sys.exit()


def Work():
    pass
