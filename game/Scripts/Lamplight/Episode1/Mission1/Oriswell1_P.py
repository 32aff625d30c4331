import App

def LoadPlacements(sSetName):
	# Position "First Light"
	kThis = App.PlacementObject_Create("First Light", sSetName, None)
	kThis.SetStatic(0)
	kThis.SetNavPoint(1)
	kThis.SetTranslateXYZ(-90.000000, 160.000000, 10.000000)
	kForward = App.RKPoint3()
	kForward.SetXYZ(0.000000, 1.000000, 0.000000)
	kUp = App.RKPoint3()
	kUp.SetXYZ(0.000000, 0.000000, 1.000000)
	kThis.AlignToVectors(kForward, kUp)
	kThis.Update(0)
	kThis = None
	# End position "First Light"

	# Position "Second Light"
	kThis = App.PlacementObject_Create("Second Light", sSetName, None)
	kThis.SetStatic(0)
	kThis.SetNavPoint(1)
	kThis.SetTranslateXYZ(110.000000, 190.000000, -6.000000)
	kForward = App.RKPoint3()
	kForward.SetXYZ(0.000000, 1.000000, 0.000000)
	kUp = App.RKPoint3()
	kUp.SetXYZ(0.000000, 0.000000, 1.000000)
	kThis.AlignToVectors(kForward, kUp)
	kThis.Update(0)
	kThis = None
	# End position "Second Light"

	# Position "Oatsheaf Start"
	kThis = App.Waypoint_Create("Oatsheaf Start", sSetName, None)
	kThis.SetStatic(0)
	kThis.SetNavPoint(0)
	kThis.SetTranslateXYZ(70.000000, 110.000000, 8.000000)
	kForward = App.RKPoint3()
	kForward.SetXYZ(-0.857493, -0.514496, 0.000000)
	kUp = App.RKPoint3()
	kUp.SetXYZ(0.000000, 0.000000, 1.000000)
	kThis.AlignToVectors(kForward, kUp)
	kThis.SetSpeed(2.000000)
	kThis.Update(0)
	kThis = None
	# End position "Oatsheaf Start"

	# Position "Oatsheaf Turn"
	kThis = App.Waypoint_Create("Oatsheaf Turn", sSetName, None)
	kThis.SetStatic(0)
	kThis.SetNavPoint(0)
	kThis.SetTranslateXYZ(25.000000, 60.000000, 4.000000)
	kForward = App.RKPoint3()
	kForward.SetXYZ(-0.447214, -0.894427, 0.000000)
	kUp = App.RKPoint3()
	kUp.SetXYZ(0.000000, 0.000000, 1.000000)
	kThis.AlignToVectors(kForward, kUp)
	kThis.SetSpeed(2.000000)
	kThis.Update(0)
	kThis = None
	# End position "Oatsheaf Turn"

	# Position "Oatsheaf Berth"
	kThis = App.Waypoint_Create("Oatsheaf Berth", sSetName, None)
	kThis.SetStatic(0)
	kThis.SetNavPoint(0)
	kThis.SetTranslateXYZ(4.000000, 20.000000, 1.000000)
	kForward = App.RKPoint3()
	kForward.SetXYZ(-0.857493, -0.514496, 0.000000)
	kUp = App.RKPoint3()
	kUp.SetXYZ(0.000000, 0.000000, 1.000000)
	kThis.AlignToVectors(kForward, kUp)
	kThis.SetSpeed(2.000000)
	kThis.Update(0)
	kThis = None
	# End position "Oatsheaf Berth"

	# Attaching object "Oatsheaf Turn" after "Oatsheaf Start"...
	kThis = App.Waypoint_Cast( App.PlacementObject_GetObjectBySetName(sSetName, "Oatsheaf Start") )
	kPrevious = App.Waypoint_Cast( App.PlacementObject_GetObjectBySetName(sSetName, "Oatsheaf Turn") )
	kThis.InsertAfterObj( kPrevious )
	kThis = kPrevious = None
	# Attaching object "Oatsheaf Berth" after "Oatsheaf Turn"...
	kThis = App.Waypoint_Cast( App.PlacementObject_GetObjectBySetName(sSetName, "Oatsheaf Turn") )
	kPrevious = App.Waypoint_Cast( App.PlacementObject_GetObjectBySetName(sSetName, "Oatsheaf Berth") )
	kThis.InsertAfterObj( kPrevious )
	kThis = kPrevious = None
