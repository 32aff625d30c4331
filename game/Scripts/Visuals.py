"""The particle effects of a fight. Each function builds its emitters and plays them at once."""
import App
import Later

DEBRIS, FIRE, FLASH, RING, SMOKE, SPARK = ("data/Textures/Effects/%s.tga" % s for s in
                                           ("Debris", "Fire", "Flash", "Ring", "Smoke", "Spark"))
# What the program itself draws in a fight: shields, beams and torpedoes.
WEAPONS = ("data/sphere.tga", "data/phaser.tga", "data/Textures/Tactical/PhaserLights.tga",
           "data/Textures/Tactical/TorpedoCore.tga", "data/Textures/Tactical/TorpedoGlow.tga")
ADDITIVE = (6, 0)   # the blend factors "source alpha" and "one"
AT_ONCE = 0.001     # the shortest time between two particles
FILM_LIGHT = (1.0, 0.9, 0.8, 5.0)   # red, green, blue and strength
LIGHT_CHECK_TIME = 0.25     # seconds between two looks whether a film's light is still needed
SMOKE_LIFE = 0.7    # seconds that a puff of a torpedo's smoke lasts

g_dSmokeActions = {}    # action IDs by torpedo ID


def DefineAnimations():
    """The fire sheet has four rows of four frames. A frame is given by its lower left and its upper right corner."""
    kTrack = App.g_kTextureAnimManager.AddContainer(FIRE).AddTextureTrack(16)
    for i in range(16):
        fLeft, fTop = i % 4 / 4.0, i // 4 / 4.0
        kTrack.SetFrame(i, fLeft, fTop + 0.25, fLeft + 0.25, fTop)


def PreLoad():
    """Reads all textures of a fight, for each mission anew. Else the first shot and the first blast would hold up the game."""
    for sTexture in (DEBRIS, FIRE, FLASH, RING, SMOKE, SPARK, *WEAPONS):
        App.g_kImageManager.GetImage(sTexture)


# -- Hits ---------------------------------------------------------------------------------------------------------------------
# They burn on the object that was hit, and fly with it. Points and normals are in its space, lengths in the world's units.

def HullHit(kObject, kPoint, kNormal, fSize):
    """Sparks and a little fire, fSize wide."""
    fSize /= kObject.GetScale()
    for kEmitter, sTexture in ((Fire(5, fSize, 0.6), FIRE), (Sparks(24, 4.0 * fSize, 0.5, 140.0), SPARK)):
        kEmitter.SetEmitPositionAndDirection(kPoint, kNormal)
        PlayOn(kObject, kEmitter, sTexture, ADDITIVE)


def ShieldBurst(kShip, kPoint):
    """A short flash. A facing that the hit has emptied does not glow, and the torpedo must not just vanish."""
    kFlash = Puff(0.25, {0.0: (1.0, 0.9, 0.7), 1.0: (1.0, 0.6, 0.3)}, {0.0: 0.8, 1.0: 0.0}, {0.0: 0.5, 1.0: 1.0})
    kFlash.SetEmitPositionAndDirection(kPoint)
    PlayOn(kShip, kFlash, FLASH, ADDITIVE)


# -- Deaths -------------------------------------------------------------------------------------------------------------------

def Blast(kShip, fSize):
    """An explosion inside the hull breaks out somewhere. Returns that point, a node on the hull that goes with the effect. The
    size is a fraction of the ship's radius."""
    fSize *= kShip.GetRadius() / kShip.GetScale()
    kPoint = kShip.GetRandomPointOnModel()
    kFlash = Puff(0.3, {0.0: (1.0, 0.9, 0.7), 1.0: (1.0, 0.5, 0.2)}, {0.0: 1.0, 1.0: 0.0}, {0.0: 1.2 * fSize, 0.4: 2.0 * fSize})
    kFire = Fire(10, fSize, 0.9)
    kFire.SetDetachEmitObject(1)
    for kEmitter, sTexture in ((kFlash, FLASH), (Sparks(30, 5.0 * fSize, 0.8, 160.0), SPARK), (kFire, FIRE)):
        PlayOn(kShip, kEmitter, sTexture, ADDITIVE, kPoint)
    return kPoint


def Burn(kShip, fSize, fSeconds):
    """Somewhere fire comes out of the hull for so long."""
    fInterval = 0.12
    kFire = Fire(int(fSeconds / fInterval), fSize * kShip.GetRadius() / kShip.GetScale(), 0.8, fInterval)
    kFire.SetDetachEmitObject(1)
    PlayOn(kShip, kFire, FIRE, ADDITIVE, kShip.GetRandomPointOnModel())


def Fireball(kShip):
    """Swallows the whole ship, and hides her after a quarter of a second. It flies on without her: in a match nothing is left
    of her, and else a wreck tumbles out of it."""
    fRadius = kShip.GetRadius()
    kFlash = App.ExplodeParticleController_Create(0.9, 0.9, AT_ONCE, 0.0)
    AddKeys(kFlash, {0.0: (1.0, 0.95, 0.85), 1.0: (1.0, 0.55, 0.25)}, {0.0: 0.6, 0.2: 1.0, 0.5: 0.9, 1.0: 0.0},
            {0.0: 2.0 * fRadius, 0.25: 7.0 * fRadius, 1.0: 5.0 * fRadius})
    kFlash.AddIntensityKey(0.0, 2.0 * fRadius)
    kFlash.AddIntensityKey(1.0, 0.0)
    kFlash.SetSceneRoot(kShip.GetContainingSet().GetName())
    kRing = Puff(1.0, {0.0: (1.0, 0.85, 0.65), 1.0: (0.8, 0.4, 0.25)}, {0.0: 0.8, 1.0: 0.0},
                 {0.0: fRadius, 0.4: 6.0 * fRadius, 1.0: 10.0 * fRadius})

    PlayOn(kShip, Fire(16, 1.6 * fRadius / kShip.GetScale(), 1.5), FIRE, ADDITIVE)
    PlayBehind(kShip, Debris(40, 3.0 * fRadius, 4.0), DEBRIS)
    for kEmitter, sTexture in ((Fire(24, 2.2 * fRadius, 1.2, 0.005), FIRE), (Sparks(160, 5.0 * fRadius, 1.4, 360.0), SPARK),
                               (kRing, RING), (kFlash, FLASH)):
        PlayBehind(kShip, kEmitter, sTexture, ADDITIVE)


# -- Smoke --------------------------------------------------------------------------------------------------------------------

def GiveSmokeTrail(kTorpedo):
    """The torpedo smokes while it is in the rendered set. Calling this again changes nothing."""
    for eType, sHandler in ((App.ET_TORPEDO_ENTERED_SET, "StartSmoke"), (App.ET_TORPEDO_EXITED_SET, "StopSmoke")):
        kTorpedo.RemoveHandlerForInstance(eType, __name__ + "." + sHandler)
        kTorpedo.AddPythonFuncHandlerForInstance(eType, __name__ + "." + sHandler)


def StartSmoke(kTorpedo, kEvent):
    kSet = kTorpedo.GetContainingSet()
    if kSet and kSet.IsRendered():
        kSmoke = App.PointParticleController_Create(kTorpedo.GetLifetime(), SMOKE_LIFE, 0.002)  # the puffs must overlap
        kSmoke.SetEmitVelocity(0.15)
        kSmoke.SetAngleVariance(360.0)
        AddKeys(kSmoke, {0.0: (1.0, 0.8, 0.6), 0.4: (0.6, 0.58, 0.56)}, {0.0: 0.3, 1.0: 0.0}, {0.0: 0.07, 1.0: 0.33})
        kSmoke.SetEmitFromObject(kTorpedo.GetNode())
        g_dSmokeActions[kTorpedo.GetObjID()] = Play(kSmoke, SMOKE, kSet.GetEffectRoot()).GetObjID()
    kTorpedo.CallNextHandler(kEvent)


def StopSmoke(kTorpedo, kEvent):
    """What it has left behind lives out its time."""
    if iAction := g_dSmokeActions.pop(kTorpedo.GetObjID(), 0):
        Later.Call(SMOKE_LIFE, RemoveSmoke, iAction)
    kTorpedo.CallNextHandler(kEvent)


def RemoveSmoke(kAction, iSmoke):
    if kSmoke := App.RKAction_Cast(App.RKObject_GetRKObjectPtr(iSmoke)):
        kSmoke.Skip()


# -- Light --------------------------------------------------------------------------------------------------------------------

def LightUp(kShip, fSeconds, tLight=FILM_LIGHT):
    """Shines on that ship alone for so long, so that a film also shows one who is dark and far from the sun. Calling this again meanwhile
    changes nothing."""
    kSet, sLight = kShip.GetContainingSet(), "Light on " + kShip.GetName()
    if not kSet.GetLight(sLight):
        kSet.CreateAmbientLight(*tLight, sLight)
        kSet.GetLight(sLight).AddIlluminatedObject(kShip)
        PutOutInTime(None, kSet.GetName(), sLight, kShip.GetObjID(), App.g_kVeldanModule.GetGameTime() + fSeconds)


def PutOutInTime(kAction, sSet, sLight, iShip, fEnd):
    """The light goes with its ship: after a load it would shine on all others."""
    kSet = App.g_kSetManager.GetSet(sSet)
    if kSet and App.ShipClass_GetObjectByID(kSet, iShip) and App.g_kVeldanModule.GetGameTime() < fEnd:
        Later.Call(LIGHT_CHECK_TIME, PutOutInTime, sSet, sLight, iShip, fEnd)
    else:
        PutOut(kAction, sSet, sLight)


def PutOut(kAction, sSet, sLight):
    if kSet := App.g_kSetManager.GetSet(sSet):
        kSet.DeleteLightFromSet(sLight)


# -- Building blocks ----------------------------------------------------------------------------------------------------------

def Puff(fLife, dColors, dAlphas, dSizes):
    """A single particle that stays where it is emitted."""
    kPuff = App.PointParticleController_Create(fLife, fLife, AT_ONCE)
    kPuff.SetEmitVelocity(0.0)
    AddKeys(kPuff, dColors, dAlphas, dSizes)
    return kPuff


def Fire(iPuffs, fWidth, fLife, fInterval=0.01):
    kFire = App.AnimTSParticleController_Create()
    kFire.SetEmitLife(fLife)
    kFire.SetEmitFrequency(fInterval)
    kFire.SetEffectLifeTime(fLife + fInterval * iPuffs)
    kFire.SetAngleVariance(360.0)
    kFire.SetEmitRadius(0.3 * fWidth)
    kFire.SetEmitVelocity(0.5 * fWidth)
    kFire.SetEmitVelocityVariance(0.6 * fWidth)
    kFire.SetDamping(1.2)
    AddKeys(kFire, {0.0: (1.0, 0.95, 0.85), 0.3: (1.0, 0.55, 0.2), 1.0: (0.35, 0.08, 0.04)},
            {0.0: 0.9, 0.6: 0.7, 1.0: 0.0}, {0.0: 0.26 * fWidth, 0.3: 0.7 * fWidth, 1.0: fWidth})
    return kFire


def Sparks(iCount, fTopSpeed, fLife, fCone):
    kSparks = App.SparkParticleController_Create(1.25 * fLife + AT_ONCE * iCount, fLife, AT_ONCE, 0.6 * fTopSpeed, fCone)
    kSparks.SetEmitLifeVariance(0.5 * fLife)
    kSparks.SetEmitVelocityVariance(0.8 * fTopSpeed)
    kSparks.SetDamping(0.8)
    kSparks.SetTailLength(0.05 * fTopSpeed)
    kSparks.SetTailFade(0.0)
    AddKeys(kSparks, {0.0: (1.0, 0.9, 0.7), 1.0: (1.0, 0.35, 0.1)}, {0.0: 1.0, 0.5: 0.7, 1.0: 0.0}, {0.0: 0.015 * fTopSpeed})
    return kSparks


def Debris(iCount, fTopSpeed, fLife):
    """Splinters of a hull, of many sizes."""
    kDebris = App.DebrisParticleController_Create(1.25 * fLife + AT_ONCE * iCount, fLife, AT_ONCE, 0.5 * fTopSpeed, 360.0)
    kDebris.SetEmitLifeVariance(0.5 * fLife)
    kDebris.SetEmitVelocityVariance(fTopSpeed)
    AddKeys(kDebris, {0.0: (1.0, 0.8, 0.6), 0.2: (0.7, 0.4, 0.25), 0.6: (0.35, 0.33, 0.32)}, {0.0: 1.0, 0.9: 1.0, 1.0: 0.0},
            {0.0: 0.01 * fTopSpeed, 0.7: 0.025 * fTopSpeed, 1.0: 0.05 * fTopSpeed})
    return kDebris


def AddKeys(kEmitter, dColors, dAlphas, dSizes):
    """Each dictionary is keyed by a particle's age, as a fraction of its life."""
    for fAge, tColor in dColors.items():
        kEmitter.AddColorKey(fAge, *tColor)
    for fAge, fAlpha in dAlphas.items():
        kEmitter.AddAlphaKey(fAge, fAlpha)
    for fAge, fSize in dSizes.items():
        kEmitter.AddSizeKey(fAge, fSize)


def PlayOn(kObject, kEmitter, sTexture, tBlend=None, kPoint=None):
    """The particles fly with the object, and with its wreck. The point is a node on it, if it is not the object's own."""
    kEmitter.SetEmitFromObject(kPoint or kObject.GetNode())
    return Play(kEmitter, sTexture, kObject.GetNode(), tBlend)


def PlayBehind(kObject, kEmitter, sTexture, tBlend=None):
    """The particles go on at the speed at which the object flies, whatever becomes of it."""
    kEmitter.SetEmitFromObject(kObject.GetNode())
    kEmitter.SetInheritsVelocity(1)
    kEmitter.SetDamping(0.0)
    return Play(kEmitter, sTexture, kObject.GetContainingSet().GetEffectRoot(), tBlend)


def Play(kEmitter, sTexture, kParent, tBlend=None):
    """The particles live in the space of the parent, a node."""
    kEmitter.CreateTarget(sTexture)
    if tBlend:
        kEmitter.SetTargetAlphaBlendModes(*tBlend)
    kEmitter.AttachEffect(kParent)
    kAction = App.EffectAction_Create(kEmitter)
    kAction.Play()
    return kAction
