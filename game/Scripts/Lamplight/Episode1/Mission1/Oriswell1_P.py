import App

def LoadPlacements(sSetName):
	# Position "Harbour View"
	kThis = App.PlacementObject_Create("Harbour View", sSetName, None)
	kThis.SetStatic(0)
	kThis.SetNavPoint(0)
	kThis.SetTranslateXYZ(-2.000000, -20.000000, 1.000000)
	kForward = App.RKPoint3()
	kForward.SetXYZ(0.000000, 1.000000, 0.000000)
	kUp = App.RKPoint3()
	kUp.SetXYZ(0.000000, 0.000000, 1.000000)
	kThis.AlignToVectors(kForward, kUp)
	kThis.Update(0)
	kThis = None
	# End position "Harbour View"

	# Position "Light View"
	kThis = App.PlacementObject_Create("Light View", sSetName, None)
	kThis.SetStatic(0)
	kThis.SetNavPoint(0)
	kThis.SetTranslateXYZ(104.500000, 182.500000, -3.600000)
	kForward = App.RKPoint3()
	kForward.SetXYZ(0.000000, 1.000000, 0.000000)
	kUp = App.RKPoint3()
	kUp.SetXYZ(0.000000, 0.000000, 1.000000)
	kThis.AlignToVectors(kForward, kUp)
	kThis.Update(0)
	kThis = None
	# End position "Light View"

	# Position "Snuffer Start"
	kThis = App.PlacementObject_Create("Snuffer Start", sSetName, None)
	kThis.SetStatic(0)
	kThis.SetNavPoint(0)
	kThis.SetTranslateXYZ(2.750000, 75.000000, 1.250000)
	kForward = App.RKPoint3()
	kForward.SetXYZ(-1.000000, 0.000000, 0.000000)
	kUp = App.RKPoint3()
	kUp.SetXYZ(0.000000, 0.000000, 1.000000)
	kThis.AlignToVectors(kForward, kUp)
	kThis.Update(0)
	kThis = None
	# End position "Snuffer Start"

	# Position "Oatsheaf Start"
	kThis = App.Waypoint_Create("Oatsheaf Start", sSetName, None)
	kThis.SetStatic(0)
	kThis.SetNavPoint(0)
	kThis.SetTranslateXYZ(2.800000, 11.000000, 1.280000)
	kForward = App.RKPoint3()
	kForward.SetXYZ(-1.000000, 0.000000, 0.000000)
	kUp = App.RKPoint3()
	kUp.SetXYZ(0.000000, 0.000000, 1.000000)
	kThis.AlignToVectors(kForward, kUp)
	kThis.SetSpeed(0.600000)
	kThis.Update(0)
	kThis = None
	# End position "Oatsheaf Start"

	# Position "Oatsheaf Harbour"
	kThis = App.Waypoint_Create("Oatsheaf Harbour", sSetName, None)
	kThis.SetStatic(0)
	kThis.SetNavPoint(0)
	kThis.SetTranslateXYZ(-14.000000, 11.000000, 1.280000)
	kForward = App.RKPoint3()
	kForward.SetXYZ(-1.000000, 0.000000, 0.000000)
	kUp = App.RKPoint3()
	kUp.SetXYZ(0.000000, 0.000000, 1.000000)
	kThis.AlignToVectors(kForward, kUp)
	kThis.SetSpeed(0.600000)
	kThis.Update(0)
	kThis = None
	# End position "Oatsheaf Harbour"

	# Position "Oatsheaf Turn"
	kThis = App.Waypoint_Create("Oatsheaf Turn", sSetName, None)
	kThis.SetStatic(0)
	kThis.SetNavPoint(0)
	kThis.SetTranslateXYZ(-45.000000, 50.000000, 4.000000)
	kForward = App.RKPoint3()
	kForward.SetXYZ(0.000000, 1.000000, 0.000000)
	kUp = App.RKPoint3()
	kUp.SetXYZ(0.000000, 0.000000, 1.000000)
	kThis.AlignToVectors(kForward, kUp)
	kThis.SetSpeed(4.000000)
	kThis.Update(0)
	kThis = None
	# End position "Oatsheaf Turn"

	# Position "Oatsheaf Lane"
	kThis = App.Waypoint_Create("Oatsheaf Lane", sSetName, None)
	kThis.SetStatic(0)
	kThis.SetNavPoint(0)
	kThis.SetTranslateXYZ(60.000000, 170.000000, -4.000000)
	kForward = App.RKPoint3()
	kForward.SetXYZ(0.857493, 0.514496, 0.000000)
	kUp = App.RKPoint3()
	kUp.SetXYZ(0.000000, 0.000000, 1.000000)
	kThis.AlignToVectors(kForward, kUp)
	kThis.SetSpeed(4.000000)
	kThis.Update(0)
	kThis = None
	# End position "Oatsheaf Lane"

	# Position "Viewpoint"
	kThis = App.Waypoint_Create("Viewpoint", sSetName, None)
	kThis.SetStatic(0)
	kThis.SetNavPoint(0)
	kThis.SetTranslateXYZ(9.000000, -4.000000, 2.000000)
	kForward = App.RKPoint3()
	kForward.SetXYZ(0.000000, 1.000000, 0.000000)
	kUp = App.RKPoint3()
	kUp.SetXYZ(0.000000, 0.000000, 1.000000)
	kThis.AlignToVectors(kForward, kUp)
	kThis.SetSpeed(1.500000)
	kThis.Update(0)
	kThis = None
	# End position "Viewpoint"

	# Position "Viewpoint 2"
	kThis = App.Waypoint_Create("Viewpoint 2", sSetName, None)
	kThis.SetStatic(0)
	kThis.SetNavPoint(0)
	kThis.SetTranslateXYZ(10.000000, 16.000000, 3.000000)
	kForward = App.RKPoint3()
	kForward.SetXYZ(-0.371391, 0.928477, 0.000000)
	kUp = App.RKPoint3()
	kUp.SetXYZ(0.000000, 0.000000, 1.000000)
	kThis.AlignToVectors(kForward, kUp)
	kThis.SetSpeed(1.500000)
	kThis.Update(0)
	kThis = None
	# End position "Viewpoint 2"

	# Position "Viewpoint 3"
	kThis = App.Waypoint_Create("Viewpoint 3", sSetName, None)
	kThis.SetStatic(0)
	kThis.SetNavPoint(0)
	kThis.SetTranslateXYZ(-6.000000, 26.000000, 5.000000)
	kForward = App.RKPoint3()
	kForward.SetXYZ(-1.000000, 0.000000, 0.000000)
	kUp = App.RKPoint3()
	kUp.SetXYZ(0.000000, 0.000000, 1.000000)
	kThis.AlignToVectors(kForward, kUp)
	kThis.SetSpeed(1.500000)
	kThis.Update(0)
	kThis = None
	# End position "Viewpoint 3"

	# Attaching object "Oatsheaf Harbour" after "Oatsheaf Start"...
	kThis = App.Waypoint_Cast( App.PlacementObject_GetObjectBySetName(sSetName, "Oatsheaf Start") )
	kPrevious = App.Waypoint_Cast( App.PlacementObject_GetObjectBySetName(sSetName, "Oatsheaf Harbour") )
	kThis.InsertAfterObj( kPrevious )
	kThis = kPrevious = None
	# Attaching object "Oatsheaf Turn" after "Oatsheaf Harbour"...
	kThis = App.Waypoint_Cast( App.PlacementObject_GetObjectBySetName(sSetName, "Oatsheaf Harbour") )
	kPrevious = App.Waypoint_Cast( App.PlacementObject_GetObjectBySetName(sSetName, "Oatsheaf Turn") )
	kThis.InsertAfterObj( kPrevious )
	kThis = kPrevious = None
	# Attaching object "Oatsheaf Lane" after "Oatsheaf Turn"...
	kThis = App.Waypoint_Cast( App.PlacementObject_GetObjectBySetName(sSetName, "Oatsheaf Turn") )
	kPrevious = App.Waypoint_Cast( App.PlacementObject_GetObjectBySetName(sSetName, "Oatsheaf Lane") )
	kThis.InsertAfterObj( kPrevious )
	kThis = kPrevious = None
	# Attaching object "Viewpoint 2" after "Viewpoint"...
	kThis = App.Waypoint_Cast( App.PlacementObject_GetObjectBySetName(sSetName, "Viewpoint") )
	kPrevious = App.Waypoint_Cast( App.PlacementObject_GetObjectBySetName(sSetName, "Viewpoint 2") )
	kThis.InsertAfterObj( kPrevious )
	kThis = kPrevious = None
	# Attaching object "Viewpoint 3" after "Viewpoint 2"...
	kThis = App.Waypoint_Cast( App.PlacementObject_GetObjectBySetName(sSetName, "Viewpoint 2") )
	kPrevious = App.Waypoint_Cast( App.PlacementObject_GetObjectBySetName(sSetName, "Viewpoint 3") )
	kThis.InsertAfterObj( kPrevious )
	kThis = kPrevious = None
