"""The hardpoints of a probe: a boat's, but for a drive that burns fast."""
import App
from ships.Hardpoints import Taper

Drive = App.ImpulseEngineProperty_Create("Drive")
Drive.SetMaxCondition(50.0)
Drive.SetPrimary(1)
Drive.SetNormalPowerPerSecond(20.0)
Drive.SetMaxSpeed(25.0)
Drive.SetMaxAccel(12.0)
Drive.SetMaxAngularVelocity(1.5)
Drive.SetMaxAngularAccel(2.0)
Drive.SetEngineSound("Taper Engine")

Properties = [Taper.Taper, Taper.Hull, Taper.PowerPlant, Taper.Sensors, Drive, Taper.PortImpulseEngine]
