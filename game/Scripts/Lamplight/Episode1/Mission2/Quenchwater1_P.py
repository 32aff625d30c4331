import App

def LoadPlacements(sSetName):
	# Position "Great Light"
	kThis = App.PlacementObject_Create("Great Light", sSetName, None)
	kThis.SetStatic(0)
	kThis.SetNavPoint(1)
	kThis.SetTranslateXYZ(305.000000, 0.000000, 0.000000)
	kForward = App.RKPoint3()
	kForward.SetXYZ(1.000000, 0.000000, 0.000000)
	kUp = App.RKPoint3()
	kUp.SetXYZ(0.000000, 0.000000, 1.000000)
	kThis.AlignToVectors(kForward, kUp)
	kThis.Update(0)
	kThis = None
	# End position "Great Light"

	# Position "Beacon Site"
	kThis = App.PlacementObject_Create("Beacon Site", sSetName, None)
	kThis.SetStatic(0)
	kThis.SetNavPoint(0)
	kThis.SetTranslateXYZ(330.000000, 0.000000, 3.000000)
	kForward = App.RKPoint3()
	kForward.SetXYZ(0.000000, 1.000000, 0.000000)
	kUp = App.RKPoint3()
	kUp.SetXYZ(0.000000, 0.000000, 1.000000)
	kThis.AlignToVectors(kForward, kUp)
	kThis.Update(0)
	kThis = None
	# End position "Beacon Site"

	# Position "Beacon View"
	kThis = App.PlacementObject_Create("Beacon View", sSetName, None)
	kThis.SetStatic(0)
	kThis.SetNavPoint(0)
	kThis.SetTranslateXYZ(297.500000, -18.600000, -3.500000)
	kForward = App.RKPoint3()
	kForward.SetXYZ(-1.000000, 0.000000, 0.000000)
	kUp = App.RKPoint3()
	kUp.SetXYZ(0.000000, 0.000000, 1.000000)
	kThis.AlignToVectors(kForward, kUp)
	kThis.Update(0)
	kThis = None
	# End position "Beacon View"

	# Position "Farewell"
	kThis = App.PlacementObject_Create("Farewell", sSetName, None)
	kThis.SetStatic(0)
	kThis.SetNavPoint(0)
	kThis.SetTranslateXYZ(308.399994, -9.630000, -2.000000)
	kForward = App.RKPoint3()
	kForward.SetXYZ(0.451220, -0.892413, 0.000000)
	kUp = App.RKPoint3()
	kUp.SetXYZ(0.000000, 0.000000, 1.000000)
	kThis.AlignToVectors(kForward, kUp)
	kThis.Update(0)
	kThis = None
	# End position "Farewell"

	# Position "Cold Wick Start"
	kThis = App.PlacementObject_Create("Cold Wick Start", sSetName, None)
	kThis.SetStatic(0)
	kThis.SetNavPoint(0)
	kThis.SetTranslateXYZ(470.000000, 10.000000, 5.000000)
	kForward = App.RKPoint3()
	kForward.SetXYZ(-1.000000, 0.000000, 0.000000)
	kUp = App.RKPoint3()
	kUp.SetXYZ(0.000000, 0.000000, 1.000000)
	kThis.AlignToVectors(kForward, kUp)
	kThis.Update(0)
	kThis = None
	# End position "Cold Wick Start"

