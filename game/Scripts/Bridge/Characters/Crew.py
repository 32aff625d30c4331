"""The people of the Candlewether's wheelhouse."""
import App
import Bridge.Characters.CommonAnimations

NonSerializedObjects = ("PEOPLE", "FACIAL_IMAGES")

MALE, FEMALE = App.CharacterClass.MALE, App.CharacterClass.FEMALE
OFF_STAGE, ON_STAGE = "L", "G"  # the program walks extras between these two

PEOPLE = (
    # Object     Name                Gender  Location   Scale
    ("XO",       "Maren Tolliveck",  FEMALE, "Second",  0.99),
    ("Helm",     "Jory Pellanwise",  MALE,   "Wheel",   1.0),
    ("Tactical", "Ondra Kessimar",   FEMALE, "Guns",    1.0),
    ("Science",  "Ilsabet Varrowby", FEMALE, "Glass",   0.97),
    ("Engineer", "Bastian Quorlen",  MALE,   "Works",   1.03),
    ("Deckhand", "Pim Austerby",     MALE,   OFF_STAGE, 1.0),
)
MODELS = "data/Models/Characters/"
FACIAL_IMAGES = {"Blink0": "blink0", "Blink1": "blink1", "Blink2": "blink2",
                 "SpeakA": "speak_a", "SpeakE": "speak_e", "SpeakU": "speak_u"}


def CreateAll(kSet):
    Bridge.Characters.CommonAnimations.g_lTalking.clear()   # those of the last game
    for tPerson in PEOPLE:
        Create(kSet, *tPerson)


def Create(kSet, sObject, sName, eGender, sLocation, fScale):
    kCharacter = CreateFigure(sName.split()[-1])
    kCharacter.SetScale(fScale)
    kCharacter.SetCharacterName(sName)
    kCharacter.SetGender(eGender)
    kCharacter.SetDatabase("data/RKL/Crew.rkl")
    kCharacter.SetStanding(1)
    kSet.AddObjectToSet(kCharacter, sObject)

    if sLocation == OFF_STAGE:
        kCharacter.SetAsExtra()
        kCharacter.SetFlags(App.CharacterClass.CS_HIDDEN)
        Bridge.Characters.CommonAnimations.AddAll(kCharacter, (OFF_STAGE, ON_STAGE))
    else:
        kCharacter.SetYesSir(sLocation + "Yes")
        Bridge.Characters.CommonAnimations.AddAll(kCharacter, (sLocation,))
    kCharacter.SetLocation(sLocation)
    return kCharacter


def CreateFigure(sSurname):
    sBody = MODELS + "Bodies/%s/%sBody.NIF" % (sSurname, sSurname)
    sFolder = MODELS + "Heads/%s/" % sSurname
    App.g_kModelManager.LoadModel(sBody, "Bip01")
    kCharacter = App.CharacterClass_Create(sBody, sFolder + sSurname + ".NIF")
    kCharacter.ReplaceBodyAndHead(None, sFolder + "head.tga")
    for sImage, sFile in FACIAL_IMAGES.items():
        kCharacter.AddFacialImage(sImage, sFolder + sFile + ".tga")
    kCharacter.SetBlinkStages(3)
    return kCharacter
