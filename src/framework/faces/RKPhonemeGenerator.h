#pragma once

#include "engine/objects/NiObject.h"
#include "framework/faces/PhonemeTable.h"
#include "framework/faces/RKPhoneme.h"

#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class RKFileStream;
class RKSequence;

// Facial animation and lip sync for one face. It knows its targets (the head's texture, the animated model) and the
// phonemes that it can show, by number. It turns ".LIP" files into actions that play in step with the sound.
//
// Images on a texture stay until another one of their group takes their place: "SpeakA" replaces "SpeakU" where "Speak"
// is a group, and "Speak" itself clears both.
class RKPhonemeGenerator : public NiObject {
    NI_CLASS(RKPhonemeGenerator, NiObject)

    // -- The face -----------------------------------------------------------------------------------------------------
    // A FaceTexture or an AnimatedNode; nothing for a name that is taken.
    void AddTarget(NiObject* node, const char* name);
    NiObject* GetTargetNode(std::string_view name); // null when nobody else holds it any more
    void AddImageGroup(std::string_view target, const char* group);
    void RemoveImageGroup(std::string_view target, std::string_view group);

    void ShowImage(std::string_view target, const char* image);
    void HideImage(std::string_view target, std::string_view image);
    std::vector<std::string> GetShownImages(std::string_view target); // none while overlays are off
    void SetOverlaysEnabled(bool on); // else the textures wait, as those of a face that nobody sees
    // Shows an image or plays an animation, whatever the target is. Without a duration an image stays.
    void Apply(std::string_view target, const char* value, float duration); // seconds

    // -- The phonemes that it can show, by keys from 1 on -------------------------------------------------------------
    std::int32_t AddEntry(RKPhoneme phoneme);
    std::int32_t CreateEntry(const char* target, const char* value, float duration); // with one part
    const RKPhoneme* GetEntry(std::int32_t key) const;                               // null when there is none
    void RemoveEntry(std::int32_t key) { entries.erase(key); }
    void PlayPhoneme(const RKPhoneme& phoneme);
    void PlayPhonemeByKey(std::int32_t key);

    // -- Speech -------------------------------------------------------------------------------------------------------
    // Makes a lip-sync file of the marker file that a lip-sync tool wrote for a line. False, with nothing written, when
    // that cannot be read or has no marks. With `append` the marks follow those that the lip-sync file has already.
    static bool ConvertMarkerFile(const char* from, const char* to, std::span<const PhonemeSign> table,
                                  bool append = false);
    // The mouth for a lip-sync file, up to a length in bytes (0: all). Without a table its numbers are keys.
    RKSequence* GenerateSequence(RKFileStream& stream, std::span<const PhonemeSign> table, std::int32_t length = 0);
    // Mouths at random for so many seconds, from the phonemes between two keys (0: the first, the last). They are also
    // written to the file, if one is named. Null for no time.
    RKSequence* GenerateRandomSequence(float length, const char* file, std::int32_t lowest, std::int32_t highest);
    static inline bool showDebugging = false; // tells the debugger output what it makes of a lip-sync file

private:
    struct Target {
        std::string name;
        NiPointer<NiObject> node;
        std::vector<std::string> groups;
        std::vector<std::string> images; // shown, the last one on top
    };

    Target* FindTarget(std::string_view name);
    void Refresh();
    std::vector<std::int32_t> FindUsableKeys(std::int32_t lowest, std::int32_t highest) const;

    std::vector<Target> targets;
    std::map<std::int32_t, RKPhoneme> entries;
    std::int32_t nextKey = 1;
    bool areOverlaysEnabled = true;
};
