/*
 * Saves and loads a character through a Record. The same statements serve both directions, so
 * their order is the layout of the saved data, and a moved, added or dropped field changes the
 * format. Fields handles the base class and the settings, rebuilds the model when loading, and
 * only then goes on to the face and the other parts. AnimationFields and StatusFields are steps of
 * it that must stay at their places.
 */
#include "bridge/crew/CharacterClass.h"

#include "bridge/crew/CharacterSpeakingQueue.h"
#include "framework/actions/RKSequence.h"
#include "framework/objects/Record.h"
#include "models/RKModelManager.h"
#include "platform/Format.h"
#include "ui/text/RKParagraph.h"
#include "widgets/HXTopLevelMenu.h"
#include "world/objects/MissingModel.h"

void CharacterClass::Fields(Record& record)
{
    const auto log = [this](const char* doing) {
        DebugLog(Format("%s character %s w/anim node %d\n", doing, characterName.value_or("").c_str(),
                        static_cast<int>(reinterpret_cast<std::uintptr_t>(GetAnimNode()))));
    };
    ObjectClass::Fields(record);
    if (record.IsSaving())
        log("Saving");
    const NiNode* root = GetModel() ? GetModel()->GetRootNode() : nullptr;
    // When saving, the name comes from the model. When loading, the record supplies it and
    // LoadModel needs it below.
    OptionalText rootName = root ? root->GetName().c_str() : nullptr;
    record.TextOrNull(rootName);
    record.Ref(menu);
    record.Values(size, gender, state, audioMode);
    record.Owned(speakingQueue);
    // The speech methods use the queue without testing it, so a character without one must not
    // load.
    if (!speakingQueue)
        return record.Fail();
    for (OptionalText* text : {&headModelFile, &bodyModelFile, &headTextureFile, &yesSir})
        record.TextOrNull(*text);
    record.Values(isWatched, watchTurnTime);
    AnimationFields(record);

    const auto zoomFields = [&record](PositionZoom& entry) {
        record.TextOrNull(entry.location);
        record.Values(entry.zoom);
        record.TextOrNull(entry.lookAtName);
    };
    record.List(positionZooms, zoomFields, 12);
    record.TextOrNull(characterName);
    record.Values(lookAtPoint);

    // The model is rebuilt. Saved actions find it and the face by the numbers that follow.
    const bool hasFace = record.Flag(face.GetGenerator() != nullptr);
    if (record.IsLoading() && record.IsOk()) {
        g_kModelManager.LoadModel(bodyModelFile.Get(), rootName.Get());
        BuildModel();
        // A character that names no body file is allowed to have no model, so only a named file is
        // reported.
        if (!GetAnimNode() && bodyModelFile)
            ReportMissingModel(*this, bodyModelFile.Get());
        // The face must be built before face.Fields runs, because saved images and expressions can
        // only be added to an existing overlay and generator.
        if (hasFace)
            face.Build(GetAnimNode(), headTextureFile.Get());
    }
    record.Identifies(GetAnimNode());
    face.Fields(record);

    record.Values(menuEnabled);
    database.Fields(record);
    StatusFields(record);
    record.Ref(menuTurn);
    record.Values(isActive, blinkStages, blinkTimer, animatedSpeaking, phonemeGroup);
    if (record.IsLoading())
        log("Loading");
}

void CharacterClass::AnimationFields(Record& record)
{
    for (OptionalText* text : {&location, &turnTarget, &glanceTarget})
        record.TextOrNull(*text);
    if (record.IsSaving() && !animationFunctions.SaveToStream(record.GetStream()))
        record.Fail();
    if (record.IsLoading() && !animationFunctions.LoadFromStream(record.GetStream()))
        record.Fail();
    record.Values(blinkChance);
    record.TextOrNull(blinkAnimation);
    for (const Posture posture : {STANDING_ONLY, SITTING_ONLY, BOTH})
        idleAnimations[static_cast<std::size_t>(posture)].Fields(record);
    record.Values(randomAnimationEnabled, randomAnimationChance, idleTimer, isExtra, walkTimer);

    // The flag says whether an animation follows. Loading creates it first and then fills it.
    if (record.Flag(currentAnimation.has_value()))
        (record.IsLoading() ? currentAnimation.emplace() : *currentAnimation).Fields(record);
    // No count is stored: a true flag precedes each animation and a false one ends the list, so
    // two are saved as true, A, true, B, false. When loading, the saved flag decides and not the
    // size.
    for (std::size_t i = 0; record.Flag(i < waitingAnimations.size()); ++i)
        (record.IsLoading() ? waitingAnimations.emplace_back() : waitingAnimations[i]).Fields(record);

    // Only the fact is saved, not the pointer. A false flag leaves walkingExtra untouched.
    if (record.Flag(walkingExtra == this))
        walkingExtra = this;
    record.Values(allowExtras, walkOnChance);
}

void CharacterClass::StatusFields(Record& record)
{
    // ToolTip does nothing for a character that already is the owner, so an owner left from before
    // loading would keep its box from being shown.
    if (record.IsLoading())
        toolTipOwner = nullptr;
    record.Ref(statusBox);
    // A box that has been shown is saved with the bridge window.
    if (record.Flag(statusBox && !statusBox->GetParent())) {
        if (record.IsSaving() && !statusBox->Serialize(record.GetStream()))
            record.Fail();
        if (record.IsLoading() && !LoadObject<RKPane>(record.GetStream()))
            record.Fail();
    }
    for (ObjRef<RKParagraph>& paragraph : statusTexts)
        record.Ref(paragraph);
}
