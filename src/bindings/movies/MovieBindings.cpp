/*
 * Binds movie playback and on-screen credits for scripts. The manager is a singleton with a
 * read-only global, while movie and credit actions are objects that scripts create through
 * factories, which return bare new pointers. Default arguments fill the trailing parameters, so
 * their number and order must match the end of each C++ signature.
 */
#include "movies/RKCreditAction.h"
#include "movies/RKMovieAction.h"
#include "movies/RKMovieManager.h"
#include "script/binding/Bindings.h"

namespace Bindings {

constexpr ScriptFunction movieManagerFunctions[] = {
    method<&RKMovieManager::IsAnyPlaying>("IsAnyPlaying"),
    method<&RKMovieManager::PlayNextFrame>("PlayNextFrame"),
    method<+[](RKMovieManager& manager) { manager.SwitchToMovieMode(); }>("SwitchToMovieMode"),
    method<&RKMovieManager::SwitchOutOfMovieMode>("SwitchOutOfMovieMode"),
    method<&RKMovieManager::SetMovieVolume>("SetMovieVolume"),
    method<+[](RKMovieManager& manager, const char* fileName) {
        // A null name is dropped here without a word to the script, so LoadForcedMovie is reached
        // only with real text.
        if (fileName)
            manager.LoadForcedMovie(fileName);
    }>("LoadForcedMovie"),
    {"MAX_MOVIES_AT_ONCE", RKMovieManager::MAX_MOVIES_AT_ONCE},
};

constexpr ScriptFunction movieActionFunctions[] = {
    function<+[](const char* fileName, bool switchToMovieMode, bool stayInMovieMode, bool repeats, bool isPlain) {
        // Only the file name is required. With the defaults, the action switches to movie mode,
        // does not stay in it, does not repeat and is plain.
        return new RKMovieAction(fileName, switchToMovieMode, stayInMovieMode, repeats, isPlain);
    }>("Create", true, false, false, true),
    method<&RKMovieAction::Play>("Play"),
    method<&RKMovieAction::Skip>("Skip"),
    method<&RKMovieAction::Completed>("Completed"),
    method<&RKMovieAction::SetOffset>("SetOffset"),
    method<&RKMovieAction::GetOffsetX>("GetOffsetX"),
    method<&RKMovieAction::GetOffsetY>("GetOffsetY"),
    method<&RKMovieAction::Repeats>("Repeats"),
    method<&RKMovieAction::AddFrameAction>("AddFrameAction", true),
    method<&RKMovieAction::DeleteFrameAction>("DeleteFrameAction"),
};

// Text is const RKString& or const char*; both are turned into a fresh RKString, so one body
// serves the entries that take a string object and the one that takes plain text.
template <class Text>
static RKCreditAction* MakeCredit(Text text, RKPane* pane, float x, float y, float duration, float fadeIn,
                                  float fadeOut, std::int32_t fontSize, std::int32_t horizontal, std::int32_t vertical)
{
    return new RKCreditAction(RKString(text), pane, x, y, duration, fadeIn, fadeOut, fontSize, horizontal, vertical);
}

// The same eight defaults are written out three times and must be kept in step, or the
// constructor, Create and CreateSTR would drift apart. Given only text and pane, they mean x and y
// 0.5, duration 1.0, fade-in 0.25, fade-out 0.5, font size 10, centred horizontally and set to the
// top vertically.
constexpr ScriptFunction creditActionFunctions[] = {
    create<&MakeCredit<const RKString&>>(0.5, 0.5, 1.0, 0.25, 0.5, 10, RKCreditAction::JUSTIFY_CENTER,
                                         RKCreditAction::JUSTIFY_TOP),
    function<&MakeCredit<const RKString&>>("Create", 0.5, 0.5, 1.0, 0.25, 0.5, 10, RKCreditAction::JUSTIFY_CENTER,
                                           RKCreditAction::JUSTIFY_TOP),
    function<&MakeCredit<const char*>>("CreateSTR", 0.5, 0.5, 1.0, 0.25, 0.5, 10, RKCreditAction::JUSTIFY_CENTER,
                                       RKCreditAction::JUSTIFY_TOP),
    function<&RKCreditAction::SetDefaultColor>("SetDefaultColor", 1.0),
    method<&RKCreditAction::SetColor>("SetColor", 1.0),
    method<&RKCreditAction::Play>("Play"),
    {"JUSTIFY_LEFT", RKCreditAction::JUSTIFY_LEFT},
    {"JUSTIFY_RIGHT", RKCreditAction::JUSTIFY_RIGHT},
    {"JUSTIFY_TOP", RKCreditAction::JUSTIFY_TOP},
    {"JUSTIFY_BOTTOM", RKCreditAction::JUSTIFY_BOTTOM},
    {"JUSTIFY_CENTER", RKCreditAction::JUSTIFY_CENTER},
};

void AddMovieBindings()
{
    AddClass(scriptClass<RKMovieManager>(movieManagerFunctions, SINGLETON));
    AddClass(scriptClass<RKMovieAction>(movieActionFunctions));
    AddClass(scriptClass<RKCreditAction>(creditActionFunctions));
    AddLinkedGlobals({
        linkedReadOnly(g_kMovieManager, "g_kMovieManager"),
    });
}

} // namespace Bindings
