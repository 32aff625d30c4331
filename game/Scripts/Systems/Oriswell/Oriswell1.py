import App

def Initialize():
	# Create the set ("Oriswell1")
	pSet = App.SetClass_Create()
	App.g_kSetManager.AddSet(pSet, "Oriswell1")

	# Save the name of the region file that's creating the set.
	pSet.SetRegionModule("Systems.Oriswell.Oriswell1")

	# Activate the proximity manager for our set.
	pSet.SetProximityManagerActive(1)

	# Load the placements and backdrops for this set.
	LoadPlacements("Oriswell1")
	LoadBackdrops(pSet)

	#Load and place the grid.
	pGrid = App.GridClass_Create()
	pSet.AddObjectToSet(pGrid, "grid")
	pGrid.SetHidden(1)

	# Create static objects for this set:
	# If you want to create static objects for this region, make a
	# "Oriswell1_S.py" file with an Initialize function that creates them.
	try:
		import Oriswell1_S
		Oriswell1_S.Initialize(pSet)
	except ImportError:
		# Couldn't find the file.  That's ok.  Do nothing...
		pass

	# Done.

def GetSetName():
	return "Oriswell1"

def GetSet():
	return App.g_kSetManager.GetSet("Oriswell1")

def Terminate():
	App.g_kSetManager.DeleteSet("Oriswell1")

def LoadPlacements(sSetName):
	# Position "Player Start"
	kThis = App.PlacementObject_Create("Player Start", sSetName, None)
	kThis.SetStatic(1)
	kThis.SetNavPoint(0)
	kThis.SetTranslateXYZ(1.900000, -14.500000, 0.800000)
	kForward = App.RKPoint3()
	kForward.SetXYZ(-0.034979, 0.999388, 0.000000)
	kUp = App.RKPoint3()
	kUp.SetXYZ(0.000000, 0.000000, 1.000000)
	kThis.AlignToVectors(kForward, kUp)
	kThis.Update(0)
	kThis = None
	# End position "Player Start"

	# Light position "Ambient"
	kThis = App.LightPlacement_Create("Ambient", sSetName, None)
	kThis.SetStatic(1)
	kThis.SetNavPoint(0)
	kThis.SetTranslateXYZ(0.000000, 0.000000, 20.000000)
	kForward = App.RKPoint3()
	kForward.SetXYZ(0.000000, 1.000000, 0.000000)
	kUp = App.RKPoint3()
	kUp.SetXYZ(0.000000, 0.000000, 1.000000)
	kThis.AlignToVectors(kForward, kUp)
	kThis.ConfigAmbientLight(0.420000, 0.470000, 0.580000, 0.850000)
	kThis.Update(0)
	kThis = None
	# End position "Ambient"

	# Light position "Key"
	kThis = App.LightPlacement_Create("Key", sSetName, None)
	kThis.SetStatic(1)
	kThis.SetNavPoint(0)
	kThis.SetTranslateXYZ(0.000000, 0.000000, 40.000000)
	kForward = App.RKPoint3()
	kForward.SetXYZ(0.276768, -0.958043, -0.074514)
	kUp = App.RKPoint3()
	kUp.SetXYZ(0.020681, -0.071587, 0.997220)
	kThis.AlignToVectors(kForward, kUp)
	kThis.ConfigDirectionalLight(1.000000, 0.940000, 0.820000, 1.250000)
	kThis.Update(0)
	kThis = None
	# End position "Key"

import App

def LoadBackdrops(pSet):

	#Draw order is implicit. First object gets drawn first

	# Star Sphere "Stars"
	kThis = App.StarSphere_Create()
	kThis.SetName("Stars")
	kThis.SetTranslateXYZ(0.000000, 0.000000, 0.000000)
	kForward = App.RKPoint3()
	kForward.SetXYZ(0.000000, 1.000000, 0.000000)
	kUp = App.RKPoint3()
	kUp.SetXYZ(0.000000, 0.000000, 1.000000)
	kThis.AlignToVectors(kForward, kUp)
	kThis.SetTextureFileName("data/stars.tga")
	kThis.SetTargetPolyCount(1024)
	kThis.SetHorizontalSpan(1.000000)
	kThis.SetVerticalSpan(1.000000)
	kThis.SetSphereRadius(300.000000)
	kThis.SetTextureHTile(1.000000)
	kThis.SetTextureVTile(1.000000)
	kThis.Rebuild()
	pSet.AddBackdropToSet(kThis,"Stars")
	kThis.Update(0)
	kThis = None
	# End Backdrop Sphere "Stars"

	# Backdrop Sphere "Dimfold"
	kThis = App.BackdropSphere_Create()
	kThis.SetName("Dimfold")
	kThis.SetTranslateXYZ(0.000000, 0.000000, 0.000000)
	kForward = App.RKPoint3()
	kForward.SetXYZ(0.000000, 0.927184, 0.374607)
	kUp = App.RKPoint3()
	kUp.SetXYZ(0.000000, -0.374607, 0.927184)
	kThis.AlignToVectors(kForward, kUp)
	kThis.SetTextureFileName("data/Textures/Backdrops/Dimfold.tga")
	kThis.SetTargetPolyCount(1024)
	kThis.SetHorizontalSpan(1.000000)
	kThis.SetVerticalSpan(1.000000)
	kThis.SetSphereRadius(300.000000)
	kThis.SetTextureHTile(1.000000)
	kThis.SetTextureVTile(1.000000)
	kThis.Rebuild()
	pSet.AddBackdropToSet(kThis,"Dimfold")
	kThis.Update(0)
	kThis = None
	# End Backdrop Sphere "Dimfold"

