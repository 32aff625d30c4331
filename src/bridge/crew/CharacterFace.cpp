/*
 * Animates a face by playing phonemes, each of which can pair a jaw animation with an image laid
 * over the head texture. Build must come first: it creates the overlay and the generator and adds
 * the standard expressions, whose keys blinking and closing the mouth rely on. Until then,
 * requests to blink, speak or add images have no effect. Added images and expressions are also
 * listed by the face itself, so that Fields can save them and add them again to a newly built
 * face.
 */
#include "bridge/crew/CharacterFace.h"

#include "framework/actions/AnimatedNode.h"
#include "framework/actions/RKActionManager.h"
#include "framework/actions/RKSequence.h"
#include "framework/faces/RKPhonemeAction.h"
#include "framework/objects/Record.h"
#include "models/ImageManagerClass.h"
#include "models/ModelTree.h"
#include "models/animation/RKAnimationManagerClass.h"
#include "platform/Format.h"
#include "platform/Random.h"
#include "platform/debug/DebugOutput.h"
#include "platform/files/File.h"

#include <algorithm>

// -- Building ---------------------------------------------------------------------------------------------------------

// Texture and images must have one size, so both come from the folder of the present texture detail.
static std::string FindFaceImage(const char* file)
{
    std::string inDetail = g_kImageManager.FindDetailPath(file);
    // A file without a version for the present detail is used under its plain name.
    return FileExists(inDetail) ? inDetail : file;
}

void CharacterFace::Build(AnimatedNode* model, const char* textureFile)
{
    // Running actions are found through the generator, so they must be skipped before the reset
    // below forgets it.
    SkipActions();
    *this = {};
    overlay = new RKOverlayController;
    // A texture that cannot be read is only logged. The face is built all the same and can still
    // move its jaw.
    if (NiImage* texture = textureFile ? overlay->GetPixelData(nullptr, FindFaceImage(textureFile).c_str()) : nullptr)
        ReplaceTextureInTree(model, texture, "head.tga");
    else if (textureFile)
        DebugOutput(Format("The head texture \"%s\" cannot be read.\n", textureFile));

    generator = new RKPhonemeGenerator;
    generator->AddTarget(model, ANIMATION_TARGET);
    generator->AddTarget(overlay, IMAGE_TARGET);
    generator->AddImageGroup(IMAGE_TARGET, "Blink");
    generator->AddImageGroup(IMAGE_TARGET, "Speak");
    AddStandardExpressions();
}

void CharacterFace::AddStandardExpressions()
{
    g_kAnimationManager.LoadAnimation("data/animations/mouthopen.NIF", "MouthOpen");
    g_kAnimationManager.LoadAnimation("data/animations/mouthopenpartly.NIF", "MouthOpenPartly");
    g_kAnimationManager.LoadAnimation("data/animations/mouth_close.NIF", "MouthClosed");

    struct Standard {
        const char *jaw, *image;
        float duration; // seconds
    };
    // In the order of their keys. An image named like its group shows the plain texture.
    static constexpr Standard expressions[] = {
        {"MouthClosed", "Speak", 0.1f}, {"MouthOpenPartly", "SpeakU", 0.1f},
        {"MouthOpen", "SpeakA", 0.1f},  {"MouthClosed", "SpeakE", 0.1f},
        {"MouthClosed", "Speak", 0.1f}, {nullptr, "Blink0", -1},
        {nullptr, "Blink1", -1},        {nullptr, "Blink2", -1},
        {nullptr, "Blink", -1},
    };
    // Keys follow from the order of adding, so a row put in the middle would shift those behind it
    // away from constants such as FIRST_BLINK_STAGE and EYES_OPEN. The blink rows move no jaw and
    // have no duration of their own; Blink supplies the times.
    for (const Standard& standard : expressions) {
        RKPhoneme expression;
        expression.AddPart(ANIMATION_TARGET, standard.jaw);
        expression.AddPart(IMAGE_TARGET, standard.image);
        expression.duration = standard.duration;
        generator->AddEntry(std::move(expression));
    }
}

void CharacterFace::SkipActions()
{
    if (generator)
        g_kRKActionManager.SkipActionsTargeting(generator);
}

void CharacterFace::AddImage(const char* name, const char* file)
{
    if (!overlay || !name || !file)
        return;
    overlay->AddImage(name, FindFaceImage(file).c_str());
    // The plain name is kept, not the path that was found, so a game loaded under another texture
    // detail looks in the right folder. A second image of the same name replaces the first in this
    // list.
    imageFiles[name] = file;
}

std::int32_t CharacterFace::AddExpression(const RKPhoneme& expression, std::int32_t code, std::int32_t group)
{
    if (!generator)
        return 0;
    // The list keeps the order of adding, so adding the entries again after loading gives them the
    // same keys. Standard expressions are left out because Build adds them itself.
    addedExpressions.push_back({expression, code, group});
    return generator->AddEntry(expression);
}

// -- Eyes and mouth ---------------------------------------------------------------------------------------------------

void CharacterFace::SetSeen(bool on)
{
    if (generator)
        generator->SetOverlaysEnabled(on);
}

void CharacterFace::Blink(std::int32_t stages)
{
    if (!generator)
        return;
    constexpr float stageTime = 0.03f; // seconds
    auto* blink = new RKSequence;
    const auto show = [&](std::int32_t key, float time) {
        blink->AppendAction(new RKPhonemeAction(generator, *generator->GetEntry(key), time));
    };
    // The stages are limited to the images before EYES_OPEN. With 0 stages, last falls before the
    // first stage, both loops are skipped and only the open eyes are shown.
    const std::int32_t last = FIRST_BLINK_STAGE + std::clamp(stages, 0, EYES_OPEN - FIRST_BLINK_STAGE) - 1;
    for (std::int32_t key = FIRST_BLINK_STAGE; key <= last; ++key)
        show(key, stageTime);
    // The last stage is shown twice and the first is not repeated. Three stages run 0, 1, 2, 2, 1
    // and take 5 * 0.03 = 0.15 seconds before the eyes open.
    for (std::int32_t key = last; key > FIRST_BLINK_STAGE; --key)
        show(key, stageTime);
    // Without this final step the last blink image would stay on the face.
    show(EYES_OPEN, RKPhonemeAction::AS_LONG_AS_ITS_PARTS);
    blink->Play();
}

void CharacterFace::CloseMouth()
{
    if (generator)
        generator->PlayPhonemeByKey(MOUTH_SILENT);
}

RKAction* CharacterFace::NewLipSync(std::string_view soundFile)
{
    if (!generator)
        return nullptr;
    g_kAnimationManager.LoadAnimation("data/animations/mouth_flapping.NIF", "__movelips");
    g_kAnimationManager.LoadAnimation("data/animations/mouth_close.NIF", "__closelips");

    // Only the ending is exchanged, so "a/b.wav" becomes "a/b.LIP". A name without a dot is kept
    // whole and gets the ending added.
    const std::string file = std::string(soundFile.substr(0, soundFile.rfind('.'))) + ".LIP";
    RKFileStream lips;
    if (!lips.Open(file.c_str(), "rb")) {
        DebugOutput(Format("There is no lip-sync file \"%s\": the mouth moves at random.\n", file.c_str()));
        return NewRandomLipSync();
    }
    // A file that is cut short still gives an action from what could be read; the error is only
    // logged.
    RKAction* lipSync = generator->GenerateSequence(lips, phonemeTable);
    if (lips.GetError())
        DebugOutput(Format("The lip-sync file \"%s\" is cut short.\n", file.c_str()));
    return lipSync;
}

// Five random files are shared by all characters. Each is made when it is first drawn.
RKAction* CharacterFace::NewRandomLipSync()
{
    constexpr float length = 120; // seconds
    // The draw is 0 to 4, so the files are numbered 1 to 5.
    const std::string file = Format("data/LipsRandom%d.LIP", Random::Below(5) + 1);
    if (RKFileStream lips; lips.Open(file.c_str(), "rb"))
        return generator->GenerateSequence(lips, {});
    return generator->GenerateRandomSequence(length, file.c_str(), MOUTH_HALF_OPEN, MOUTH_SPREAD);
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void CharacterFace::Fields(Record& record)
{
    // The map's keys cannot be filled in place, so loading goes through a list of pairs.
    std::vector<std::pair<std::string, std::string>> images(imageFiles.begin(), imageFiles.end());
    record.List(images, [&record](auto& image) { record.Text(image.first), record.Text(image.second); }, 8);
    record.Identifies(generator);

    // Loading works on a copy, because AddExpression below appends to addedExpressions and would
    // lengthen the list being walked.
    std::vector<AddedExpression> expressions = addedExpressions;
    const auto expressionFields = [&record](AddedExpression& added) {
        added.expression.Fields(record);
        record.Values(added.expression.duration, added.code, added.group);
    };
    record.List(expressions, expressionFields, 13);

    // Saving is finished here. After a failed load nothing is added, so half-read entries do not
    // reach the face.
    if (!record.IsLoading() || !record.IsOk())
        return;
    // Images come first, as expressions refer to them by name.
    for (const auto& [name, file] : images)
        AddImage(name.c_str(), file.c_str());
    for (const AddedExpression& added : expressions)
        AddExpression(added.expression, added.code, added.group);
}
