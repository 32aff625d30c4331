/*
 * Exposes icon groups, font groups, their managers, and the icon and frame controls to scripts.
 * Much of the code settles who may destroy what. Groups are released through their own Delete, the
 * global font manager is spared while script-made ones are deleted, and the icon manager and icon
 * polygons are not for scripts to delete. AddIconBindings builds the class descriptions with these
 * rules, registers them, and links the two global managers.
 */
#include "script/binding/Bindings.h"
#include "ui/controls/RKFrame.h"
#include "ui/controls/RKIcon.h"
#include "ui/drawing/RKFontManager.h"
#include "ui/drawing/RKIconManager.h"

// What scripts hold of a camera that the program keeps.
struct NiCameraPtr {
    // The nullptr says that the type has no base class. The NiPointer beside it counts references,
    // so the camera stays alive while a script holds this.
    static constexpr NiRTTI ms_RTTI{"NiCameraPtr", nullptr};
    NiPointer<NiCamera> camera;
};

namespace Bindings {

// A holder constructed by a script is empty. The icon manager's GetCamera returns one that holds
// the current camera.
constexpr ScriptFunction cameraPtrFunctions[] = {create<NiCameraPtr>()};

// -- Groups -----------------------------------------------------------------------------------------------------------

constexpr ScriptFunction iconGroupFunctions[] = {
    create<RKIconGroup, const char*>(),
    method<&RKIconGroup::Reset>("Reset"),
    method<&RKIconGroup::SetName>("SetName"),
    method<&RKIconGroup::GetName>("GetName"),
    method<&RKIconGroup::LoadIconTexture>("LoadIconTexture", false),
    method<&RKIconGroup::SetIconLocation>("SetIconLocation", RKIconGroup::ROTATE_0, RKIconGroup::MIRROR_NONE),
    method<&RKIconGroup::GetIconPixelWidth>("GetIconPixelWidth"),
    method<&RKIconGroup::GetIconPixelHeight>("GetIconPixelHeight"),
    method<&RKIconGroup::GetIconScreenWidth>("GetIconScreenWidth"),
    method<&RKIconGroup::GetIconScreenHeight>("GetIconScreenHeight"),
    method<&RKIconGroup::IsNumValid>("IsNumValid"),
    method<&RKIconGroup::GetCount>("GetCount"),
    method<&RKIconGroup::GoToFirstPos>("GoToFirstPos"),
    method<&RKIconGroup::GetNext>("GetNext"),
    method<+[](RKIconGroup& group) { return &group; }>("GetPyWrapper"),
    saved<&RKIconGroup::GetName, +[](const char* name) { return g_kIconManager.GetIconGroup(name); }>(),
    {"ROTATE_0", RKIconGroup::ROTATE_0},
    {"ROTATE_90", RKIconGroup::ROTATE_90},
    {"ROTATE_180", RKIconGroup::ROTATE_180},
    {"ROTATE_270", RKIconGroup::ROTATE_270},
    {"MIRROR_NONE", RKIconGroup::MIRROR_NONE},
    {"MIRROR_HORIZONTAL", RKIconGroup::MIRROR_HORIZONTAL},
    {"MIRROR_VERTICAL", RKIconGroup::MIRROR_VERTICAL},
};

// Unlike the icon group table, this one has neither a constructor entry nor a saved entry. Scripts
// get font groups from the font manager, and only icon groups are saved by name and looked up
// again in g_kIconManager.
constexpr ScriptFunction fontGroupFunctions[] = {
    method<&RKFontGroup::GetFontName>("GetFontName"),
    method<&RKFontGroup::GetFontSize>("GetFontSize"),
    method<&RKFontGroup::MapChar>("MapChar"),
    method<&RKFontGroup::SetSpaceWidth>("SetSpaceWidth"),
    method<&RKFontGroup::SetTabWidth>("SetTabWidth"),
    method<&RKFontGroup::SetHorizontalSpacing>("SetHorizontalSpacing"),
    method<&RKFontGroup::SetVerticalSpacing>("SetVerticalSpacing"),
    method<&RKFontGroup::GetPixelSpaceWidth>("GetPixelSpaceWidth"),
    method<&RKFontGroup::GetPixelTabWidth>("GetPixelTabWidth"),
    method<&RKFontGroup::GetPixelHorizontalSpacing>("GetPixelHorizontalSpacing"),
    method<&RKFontGroup::GetPixelVerticalSpacing>("GetPixelVerticalSpacing"),
    method<&RKFontGroup::GetPixelMaxHeight>("GetPixelMaxHeight"),
    method<&RKFontGroup::GetScreenSpaceWidth>("GetScreenSpaceWidth"),
    method<&RKFontGroup::GetScreenTabWidth>("GetScreenTabWidth"),
    method<&RKFontGroup::GetScreenHorizontalSpacing>("GetScreenHorizontalSpacing"),
    method<&RKFontGroup::GetScreenVerticalSpacing>("GetScreenVerticalSpacing"),
    method<&RKFontGroup::GetScreenMaxHeight>("GetScreenMaxHeight"),
};

// Groups are counted: what a script deletes lives on while a text is set in it.
template <class Group> static constexpr ScriptClass groupScript(std::span<const ScriptFunction> functions)
{
    // Start from the ordinary description and replace only its destroy function, so that
    // everything else stays as for other classes.
    ScriptClass table = scriptClass<Group>(functions);
    // A plain delete would free the group under any text that still uses it, while Delete gives up
    // one claim. The pointer arrives as void*, so the cast is right only if Group is the class
    // that the table was registered for. The unary plus turns the lambda into a plain function
    // pointer.
    table.destroy = +[](void* group) { static_cast<Group*>(group)->Delete(); };
    return table;
}

// -- Managers ---------------------------------------------------------------------------------------------------------

constexpr ScriptFunction iconManagerFunctions[] = {
    method<&RKIconManager::RegisterIconGroup>("RegisterIconGroup"),
    method<&RKIconManager::CreateIconGroup>("CreateIconGroup"),
    method<&RKIconManager::AddIconGroup>("AddIconGroup"),
    method<&RKIconManager::DeleteIconGroup>("DeleteIconGroup"),
    method<&RKIconManager::GetIconGroup>("GetIconGroup"),
    method<&RKIconManager::GetScreenWidth>("GetScreenWidth"),
    method<&RKIconManager::GetScreenHeight>("GetScreenHeight"),
    method<&RKIconManager::GetScale>("GetScale"),
    method<&RKIconManager::GetPixelCenterAdj>("GetPixelCenterAdj"),
    method<&RKIconManager::SetScreenWidth>("SetScreenWidth"),
    method<&RKIconManager::SetScreenHeight>("SetScreenHeight"),
    method<&RKIconManager::SetScale>("SetScale"),
    method<&RKIconManager::SetPixelCenterAdj>("SetPixelCenterAdj"),
    method<&RKIconManager::SetDisplayInfo>("SetDisplayInfo", 1),
    method<+[](const RKIconManager& manager) { return NiCameraPtr{manager.GetCamera()}; }>("GetCamera"),
    method<&RKIconManager::SetCamera>("SetCamera"),
    method<&RKIconManager::Purge>("Purge"),
    method<&RKIconManager::Draw>("Draw"),
    {"CLAMP_NONE", IconClamp::NONE},
    {"CLAMP_T", IconClamp::T},
    {"CLAMP_S", IconClamp::S},
    {"CLAMP_S_AND_T", IconClamp::S_AND_T},
};

// The constructor entry means that a script can own a font manager besides the global one, which
// is why this class needs its own destroy function below.
constexpr ScriptFunction fontManagerFunctions[] = {
    create<RKFontManager>(),
    method<&RKFontManager::RegisterFont>("RegisterFont"),
    method<&RKFontManager::CreateFontGroup>("CreateFontGroup"),
    method<&RKFontManager::AddFontGroup>("AddFontGroup"),
    method<&RKFontManager::RemoveGroup>("RemoveGroup"),
    method<&RKFontManager::SetDefaultFont>("SetDefaultFont"),
    method<&RKFontManager::GetDefaultFont>("GetDefaultFont"),
    method<&RKFontManager::GetFontGroup>("GetFontGroup"),
    method<&RKFontManager::Purge>("Purge"),
};
// Neither standard choice fits this class. SINGLETON would leave managers made by scripts
// undeleted, and the ordinary description makes no exception for the global one.
static constexpr ScriptClass MakeFontManagerScript()
{
    ScriptClass table = scriptClass<RKFontManager>(fontManagerFunctions);
    // Replaces the destroy function that scriptClass filled in. It has no captures, so it can be
    // stored as a function pointer and the table can still be constexpr.
    table.destroy = +[](void* manager) {
        // g_kFontManager is a global object that was not allocated with new, so deleting it would
        // be undefined behaviour. When a script lets go of it, the addresses match and nothing
        // happens; a manager that the script made has another address and is deleted.
        if (manager != &g_kFontManager)
            delete static_cast<RKFontManager*>(manager);
    };
    return table;
}

// -- Elements ---------------------------------------------------------------------------------------------------------

constexpr ScriptFunction iconFunctions[] = {
    create<RKIcon, const char*, std::int32_t, const NiColorA*>(nullptr),
    function<&ScriptLines::Make<RKIcon, const char*, std::int32_t, const NiColorA*>>("Create", nullptr),
    method<&RKIcon::SetIconNum>("SetIconNum", true),
    method<&RKIcon::GetIconNum>("GetIconNum"),
    method<&RKIcon::SetColor>("SetColor"),
    method<+[](const RKIcon& icon, NiColorA& color) { color = icon.GetColor(); }>("GetColor"),
    method<&RKIcon::SizeToArtwork>("SizeToArtwork", true),
    method<&RKIcon::SetClamp>("SetClamp"),
    method<&RKIcon::GetClamp>("GetClamp"),
    method<&RKIcon::GetIconPoly>("GetIconPoly"),
    method<&RKIcon::GetIconGroupName>("GetIconGroupName"),
    method<&RKIcon::SetIconGroupName>("SetIconGroupName", true),
};

// The constructor entry takes a rectangle and fills in 1 and STRETCH_TO_FIT for the last two
// arguments. "Create" takes only the group and the first icon number, passes a default-built
// rectangle, and leaves the remaining arguments to the C++ constructor. A frame made that way
// still needs its size set. GetNiColor returns a copy, so changing the result leaves the frame as
// it was until SetNiColor is called.
constexpr ScriptFunction frameFunctions[] = {
    create<RKFrame, const char*, std::int32_t, const RKRect&, float, std::int32_t>(1, NineSlice::STRETCH_TO_FIT),
    function<+[](const char* group, std::int32_t first) { return new RKFrame(group, first, {}); }>("Create"),
    method<&RKFrame::SetIconGroupName>("SetIconGroupName", true),
    method<&RKFrame::SetScale>("SetScale", true),
    method<&RKFrame::SetStretchType>("SetStretchType", true),
    method<&RKFrame::SetFirstIconNum>("SetFirstIconNum", true),
    method<&RKFrame::SetEdgeStretch>("SetEdgeStretch", true),
    method<&RKFrame::GetEdgeStretch>("GetEdgeStretch"),
    method<&RKFrame::GetInnerRect>("GetInnerRect"),
    method<+[](const RKFrame& frame) { return NiColorA(frame.GetNiColor()); }>("GetNiColor"),
    method<&RKFrame::SetNiColor>("SetNiColor"),
    {"FRAME_STRETCH_TO_FIT", NineSlice::STRETCH_TO_FIT},
    {"FRAME_WRAP_TEXTURES_TO_FIT", NineSlice::WRAP_TEXTURES_TO_FIT},
    {"FRAME_TILE_POLYS_TO_FIT", NineSlice::TILE_POLYS_TO_FIT},
    {"STRETCH_NONE", NineSlice::STRETCH_NONE},
    {"NO_STRETCH_TB", NineSlice::NO_STRETCH_TB},
    {"NO_STRETCH_LR", NineSlice::NO_STRETCH_LR},
};

void AddIconBindings()
{
    // The flag applies to the holder, not to the camera, which the icon manager goes on using.
    AddClass(scriptClass<NiCameraPtr>(cameraPtrFunctions, DIES_WITH_SHADOW));
    // Both kinds of group must go through groupScript. With plain scriptClass they would lose the
    // Delete call, and a script could destroy a group that is still in use.
    AddClass(groupScript<RKIconGroup>(iconGroupFunctions));
    AddClass(groupScript<RKFontGroup>(fontGroupFunctions));
    // Scripts cannot construct an icon manager, so the global one is the only case to cover and
    // the flag is enough. The font manager on the next line needs the address check instead.
    AddClass(scriptClass<RKIconManager>(iconManagerFunctions, SINGLETON));
    AddClass(MakeFontManagerScript());
    AddClass(scriptClass<RKIcon>(iconFunctions));
    // The function table is empty: scripts can hold a polygon and pass it on, but the class offers
    // them no methods of its own.
    AddClass(scriptClass<RKIconPoly>({}, SINGLETON)); // never a script's to delete
    AddClass(scriptClass<RKFrame>(frameFunctions));
    // Both managers are linked read-only. Scripts can change their contents through the methods
    // above but cannot put another object under these names.
    AddLinkedGlobals({
        linkedReadOnly(g_kFontManager, "g_kFontManager"),
        linkedReadOnly(g_kIconManager, "g_kIconManager"),
    });
}

} // namespace Bindings
