"""The particle effects of a fight. Each function builds its emitters and plays them at once.

The particles hang under the set's effect root, so they stay behind when the object that emits them moves on."""
import App

FIRE, FLASH, RING, SMOKE, SPARK = ("data/Textures/Effects/%s.tga" % s for s in ("Fire", "Flash", "Ring", "Smoke", "Spark"))
ADDITIVE = (6, 0)   # the blend factors "source alpha" and "one"
AT_ONCE = 0.001     # the shortest time between two particles

g_dSmokeActions = {}    # action IDs by torpedo ID


def DefineAnimations():
    """The fire sheet has four rows of four frames. A frame is given by its lower left and its upper right corner."""
    kTrack = App.g_kTextureAnimManager.AddContainer(FIRE).AddTextureTrack(16)
    for i in range(16):
        fLeft, fTop = i % 4 / 4.0, i // 4 / 4.0
        kTrack.SetFrame(i, fLeft, fTop + 0.25, fLeft + 0.25, fTop)


# -- Effects ------------------------------------------------------------------------------------------------------------------

def HullHit(kObject, kPoint, kNormal, fSize):
    """Sparks and a little fire. Point and normal are in the world; fSize is the width of the fire."""
    for kEmitter, sTexture in ((Fire(5, fSize, 0.6), FIRE), (Sparks(24, 4.0 * fSize, 0.5, 140.0), SPARK)):
        kEmitter.SetEmitPositionAndDirection(kPoint, kNormal)
        Play(kEmitter, sTexture, kObject.GetContainingSet(), None, ADDITIVE)


def ShieldBurst(kShip, kPoint):
    """A short flash. A facing that the hit has emptied does not glow, and the torpedo must not just vanish."""
    kFlash = App.PointParticleController_Create(0.25, 0.25, AT_ONCE)
    kFlash.SetEmitVelocity(0.0)
    kFlash.SetEmitPositionAndDirection(kPoint)
    AddKeys(kFlash, {0.0: (1.0, 0.9, 0.7), 1.0: (1.0, 0.6, 0.3)}, {0.0: 0.8, 1.0: 0.0}, {0.0: 0.5, 1.0: 1.0})
    Play(kFlash, FLASH, kShip.GetContainingSet(), None, ADDITIVE)


def Explosion(kObject):
    """Flash, ring, sparks and fire, to the scale of the object."""
    fScale = kObject.GetRadius() / 1.2
    kSet, kNode = kObject.GetContainingSet(), kObject.GetNode()

    kFlash = App.ExplodeParticleController_Create(0.5, 0.5, AT_ONCE, 0.0)
    AddKeys(kFlash, {0.0: (1.0, 0.95, 0.85), 1.0: (1.0, 0.6, 0.3)}, {0.0: 1.0, 0.2: 0.9, 1.0: 0.0}, {0.0: 2.0 * fScale, 0.2: 4.5 * fScale})
    kFlash.AddIntensityKey(0.0, 2.0 * fScale)
    kFlash.AddIntensityKey(1.0, 0.0)
    kFlash.SetSceneRoot(kSet.GetName())

    kRing = App.PointParticleController_Create(0.8, 0.8, AT_ONCE)
    kRing.SetEmitVelocity(0.0)
    AddKeys(kRing, {0.0: (1.0, 0.85, 0.65), 1.0: (0.8, 0.4, 0.25)}, {0.0: 0.8, 1.0: 0.0}, {0.0: fScale, 0.4: 6.0 * fScale, 1.0: 9.0 * fScale})

    Play(Fire(34, 1.9 * fScale, 1.3), FIRE, kSet, kNode)
    for kEmitter, sTexture in ((Sparks(160, 5.0 * fScale, 1.4, 360.0), SPARK), (kRing, RING), (kFlash, FLASH)):
        Play(kEmitter, sTexture, kSet, kNode, ADDITIVE)


def GiveSmokeTrail(kTorpedo):
    """The torpedo smokes while it is in the rendered set. Calling this again changes nothing."""
    for eType, sHandler in ((App.ET_TORPEDO_ENTERED_SET, "StartSmoke"), (App.ET_TORPEDO_EXITED_SET, "StopSmoke")):
        kTorpedo.RemoveHandlerForInstance(eType, __name__ + "." + sHandler)
        kTorpedo.AddPythonFuncHandlerForInstance(eType, __name__ + "." + sHandler)


def StartSmoke(kTorpedo, kEvent):
    kSet = kTorpedo.GetContainingSet()
    if kSet and kSet.IsRendered():
        kSmoke = App.PointParticleController_Create(kTorpedo.GetLifetime(), 0.7, 0.002)     # the puffs must overlap
        kSmoke.SetEmitVelocity(0.15)
        kSmoke.SetAngleVariance(360.0)
        AddKeys(kSmoke, {0.0: (1.0, 0.8, 0.6), 0.4: (0.6, 0.58, 0.56)}, {0.0: 0.3, 1.0: 0.0}, {0.0: 0.07, 1.0: 0.33})
        g_dSmokeActions[kTorpedo.GetObjID()] = Play(kSmoke, SMOKE, kSet, kTorpedo.GetNode()).GetObjID()
    kTorpedo.CallNextHandler(kEvent)


def StopSmoke(kTorpedo, kEvent):
    """Without this, puffs would go on where the torpedo died."""
    if kAction := App.RKAction_Cast(App.RKObject_GetRKObjectPtr(g_dSmokeActions.pop(kTorpedo.GetObjID(), 0))):
        kAction.Skip()
    kTorpedo.CallNextHandler(kEvent)


# -- Building blocks ----------------------------------------------------------------------------------------------------------

def Fire(iPuffs, fWidth, fLife):
    kFire = App.AnimTSParticleController_Create()
    kFire.SetEmitLife(fLife)
    kFire.SetEmitFrequency(0.01)
    kFire.SetEffectLifeTime(fLife + 0.01 * iPuffs)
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


def AddKeys(kEmitter, dColors, dAlphas, dSizes):
    """Each dictionary is keyed by a particle's age, as a fraction of its life."""
    for fAge, tColor in dColors.items():
        kEmitter.AddColorKey(fAge, *tColor)
    for fAge, fAlpha in dAlphas.items():
        kEmitter.AddAlphaKey(fAge, fAlpha)
    for fAge, fSize in dSizes.items():
        kEmitter.AddSizeKey(fAge, fSize)


def Play(kEmitter, sTexture, kSet, kEmitFrom, tBlend=None):
    kEmitter.SetEmitFromObject(kEmitFrom)
    kEmitter.CreateTarget(sTexture)
    if tBlend:
        kEmitter.SetTargetAlphaBlendModes(*tBlend)
    kEmitter.AttachEffect(kSet.GetEffectRoot())
    kAction = App.EffectAction_Create(kEmitter)
    kAction.Play()
    return kAction
