import App

def LoadPlacements(sSetName):
	# Position "Lane Start"
	kThis = App.PlacementObject_Create("Lane Start", sSetName, None)
	kThis.SetStatic(0)
	kThis.SetNavPoint(0)
	kThis.SetTranslateXYZ(1.200000, -2999.000000, -0.600000)
	kForward = App.RKPoint3()
	kForward.SetXYZ(0.000000, -1.000000, 0.000000)
	kUp = App.RKPoint3()
	kUp.SetXYZ(0.000000, 0.000000, 1.000000)
	kThis.AlignToVectors(kForward, kUp)
	kThis.Update(0)
	kThis = None
	# End position "Lane Start"

	# Position "Beacon Site"
	kThis = App.PlacementObject_Create("Beacon Site", sSetName, None)
	kThis.SetStatic(0)
	kThis.SetNavPoint(0)
	kThis.SetTranslateXYZ(-0.350000, -3001.800049, -0.030000)
	kForward = App.RKPoint3()
	kForward.SetXYZ(0.190476, 0.952381, 0.238096)
	kUp = App.RKPoint3()
	kUp.SetXYZ(-0.046694, -0.233472, 0.971242)
	kThis.AlignToVectors(kForward, kUp)
	kThis.Update(0)
	kThis = None
	# End position "Beacon Site"

