"""The program as scripts see it: a class for everything in the world, and the managers."""
import Appc

Appc.FillApp(globals())
