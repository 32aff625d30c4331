#pragma once

#include "effects/scene/RKOverlayController.h"
#include "framework/faces/RKPhonemeGenerator.h"

#include <map>

class AnimatedNode;
class RKAction;

// The face of a character: images that are written into the head's texture (mouth shapes, eyelids), jaw animations, and
// the expressions made of both. Until `Build` there is none, and all operations do nothing.
class CharacterFace {
public:
    // The keys of the expressions that every face has. Lip-sync files name the first five through the phoneme table.
    enum Expression : std::int32_t {
        MOUTH_SILENT = 1,
        MOUTH_HALF_OPEN,
        MOUTH_OPEN,
        MOUTH_SPREAD,
        MOUTH_PRESSED,
        FIRST_BLINK_STAGE,
        EYES_OPEN = FIRST_BLINK_STAGE + 3,
    };
    static constexpr char IMAGE_TARGET[] = "FaceImage", ANIMATION_TARGET[] = "FaceAnim";

    // Puts a private copy of the texture into the model, in place of "head.tga". Images and expressions that were added
    // to an earlier face are gone.
    void Build(AnimatedNode* model, const char* textureFile);
    void SkipActions(); // all that work on this face
    RKPhonemeGenerator* GetGenerator() const { return generator; }

    void AddImage(const char* name, const char* file);
    // Returns its key, or 0 without a face. Code and group are only stored.
    std::int32_t AddExpression(const RKPhoneme& expression, std::int32_t code, std::int32_t group);

    void SetSeen(bool on); // the texture of a face that nobody sees is not rewritten
    void Blink(std::int32_t stages);
    void CloseMouth();
    // Moves the mouth by the ".LIP" file beside the sound, or at random if there is none. Null without a face.
    RKAction* NewLipSync(std::string_view soundFile);

    void Fields(Record& record); // when loading, call `Build` first

private:
    struct AddedExpression {
        RKPhoneme expression;
        std::int32_t code = 0, group = 0;
    };

    void AddStandardExpressions();
    RKAction* NewRandomLipSync();

    NiPointer<RKOverlayController> overlay;
    NiPointer<RKPhonemeGenerator> generator;
    std::map<std::string, std::string> imageFiles; // by image name
    std::vector<AddedExpression> addedExpressions;
};
