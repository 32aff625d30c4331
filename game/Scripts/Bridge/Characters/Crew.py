"""The people of the Candlewether's wheelhouse."""
import App
import Bridge.Characters.CommonAnimations

NonSerializedObjects = ("PEOPLE", "FACIAL_IMAGES")

MALE, FEMALE = App.CharacterClass.MALE, App.CharacterClass.FEMALE
OFF_STAGE, ON_STAGE = "L", "G"  # the program walks extras between these two

PEOPLE = (
    # Object     Name                Gender  Location   Coat           Scale
    ("XO",       "Maren Tolliveck",  FEMALE, "Second",  "body_second", 0.99),
    ("Helm",     "Jory Pellanwise",  MALE,   "Wheel",   "body_wheel",  1.0),
    ("Tactical", "Ondra Kessimar",   FEMALE, "Guns",    "body_guns",   1.0),
    ("Science",  "Ilsabet Varrowby", FEMALE, "Glass",   "body_glass",  0.98),
    ("Engineer", "Bastian Quorlen",  MALE,   "Works",   "body_works",  1.03),
    ("Deckhand", "Pim Austerby",     MALE,   OFF_STAGE, "body",        1.0),
)
MODELS = "data/Models/Characters/"
BODY = MODELS + "Bodies/Crewman.NIF"
FACIAL_IMAGES = {"Blink0": "blink0", "Blink1": "blink1", "Blink2": "blink2",
                 "SpeakA": "speak_a", "SpeakE": "speak_e", "SpeakU": "speak_u"}


def CreateAll(kSet):
    for tPerson in PEOPLE:
        Create(kSet, *tPerson)


def Create(kSet, sObject, sName, eGender, sLocation, sCoat, fScale):
    kCharacter = CreateFigure(sName.split()[-1], sCoat)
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


def CreateFigure(sSurname, sCoat):
    sFolder = MODELS + "Heads/%s/" % sSurname
    App.g_kModelManager.LoadModel(BODY, "Bip01")
    kCharacter = App.CharacterClass_Create(BODY, sFolder + sSurname + ".NIF")
    kCharacter.ReplaceBodyAndHead(MODELS + "Bodies/%s.tga" % sCoat, sFolder + "head.tga")
    for sImage, sFile in FACIAL_IMAGES.items():
        kCharacter.AddFacialImage(sImage, sFolder + sFile + ".tga")
    kCharacter.SetBlinkStages(3)
    return kCharacter
