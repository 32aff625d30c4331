import App

def Initialize():
	# Create the set ("Oriswell2")
	pSet = App.SetClass_Create()
	App.g_kSetManager.AddSet(pSet, "Oriswell2")

	# Save the name of the region file that's creating the set.
	pSet.SetRegionModule("Systems.Oriswell.Oriswell2")

	# Activate the proximity manager for our set.
	pSet.SetProximityManagerActive(1)

	# Load the placements and backdrops for this set.
	LoadPlacements("Oriswell2")
	LoadBackdrops(pSet)

	#Load and place the grid.
	pGrid = App.GridClass_Create()
	pSet.AddObjectToSet(pGrid, "grid")
	pGrid.SetHidden(1)

	# Create static objects for this set:
	# If you want to create static objects for this region, make a
	# "Oriswell2_S.py" file with an Initialize function that creates them.
	try:
		import Oriswell2_S
		Oriswell2_S.Initialize(pSet)
	except ImportError:
		# Couldn't find the file.  That's ok.  Do nothing...
		pass

	# Done.

def GetSetName():
	return "Oriswell2"

def GetSet():
	return App.g_kSetManager.GetSet("Oriswell2")

def Terminate():
	App.g_kSetManager.DeleteSet("Oriswell2")

def LoadPlacements(sSetName):
	# Position "Player Start"
	kThis = App.PlacementObject_Create("Player Start", sSetName, None)
	kThis.SetStatic(1)
	kThis.SetNavPoint(0)
	kThis.SetTranslateXYZ(0.000000, -230.000000, 0.000000)
	kForward = App.RKPoint3()
	kForward.SetXYZ(0.000000, 1.000000, 0.000000)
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
	kThis.ConfigAmbientLight(0.420000, 0.470000, 0.580000, 0.380000)
	kThis.Update(0)
	kThis = None
	# End position "Ambient"

	# Light position "Key"
	kThis = App.LightPlacement_Create("Key", sSetName, None)
	kThis.SetStatic(1)
	kThis.SetNavPoint(0)
	kThis.SetTranslateXYZ(0.000000, 0.000000, 40.000000)
	kForward = App.RKPoint3()
	kForward.SetXYZ(0.812598, 0.395318, -0.428262)
	kUp = App.RKPoint3()
	kUp.SetXYZ(0.385108, 0.187350, 0.903655)
	kThis.AlignToVectors(kForward, kUp)
	kThis.ConfigDirectionalLight(1.000000, 0.940000, 0.820000, 1.250000)
	kThis.Update(0)
	kThis = None
	# End position "Key"

	# Asteroid Field Position "The Gravel"
	kThis = App.AsteroidFieldPlacement_Create("The Gravel", sSetName, None)
	kThis.SetStatic(1)
	kThis.SetNavPoint(0)
	kThis.SetTranslateXYZ(0.000000, 0.000000, 0.000000)
	kForward = App.RKPoint3()
	kForward.SetXYZ(0.000000, 1.000000, 0.000000)
	kUp = App.RKPoint3()
	kUp.SetXYZ(0.000000, 0.000000, 1.000000)
	kThis.AlignToVectors(kForward, kUp)
	kThis.SetFieldRadius(165.000000)
	kThis.SetNumTilesPerAxis(3)
	kThis.SetNumAsteroidsPerTile(4)
	kThis.SetAsteroidSizeFactor(1.600000)
	kThis.UpdateNodeOnly()
	kThis.ConfigField()
	kThis.Update(0)
	kThis = None
	# End position "The Gravel"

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

