/*
 * Gives scripts the graphics modes, the device description and the state of the graphics menu.
 * Modes can be created by scripts and are read through small lambdas over their fields, while the
 * menu is the single object that Menu::Get returns, with its fields open for reading and writing.
 */
#include "app/settings/GraphicsMenuInfo.h"
#include "framework/texts/RKLocalizationDatabase.h"
#include "script/binding/Bindings.h"

// Supplies the script type for a class through specialization, so it must stand before the first
// use that would instantiate the primary template.
template <> struct ScriptTypeOf<NiDeviceDescription> {
    static constexpr NiRTTI type{"Ni3DDeviceDesc"};
};

namespace Bindings {

using Mode = GraphicsModeInfo;

// GetDevice and GetDesc return null when the mode has no device or description. The pixel sizes
// are reciprocals of the resolution: a width of 800 gives 1/800, or 0.00125, so they mean
// something only once width and height are not zero.
constexpr ScriptFunction graphicsModeFunctions[] = {
    create<Mode>(),
    function<&Mode::GetCurrentMode>("GetCurrentMode"),
    method<+[](const Mode& mode) { return mode.device ? mode.device->c_str() : nullptr; }>("GetDevice"),
    method<+[](Mode& mode) { return mode.description ? &*mode.description : nullptr; }>("GetDesc"),
    method<+[](const Mode& mode) { return mode.windowed; }>("IsWindowed"),
    method<+[](const Mode& mode) { return mode.width; }>("GetWidth"),
    method<+[](const Mode& mode) { return mode.height; }>("GetHeight"),
    method<+[](const Mode& mode) { return mode.colorDepth; }>("GetColorDepth"),
    method<+[](const Mode& mode) { return mode.highZBuffer; }>("IsHighZBuffer"),
    method<&Mode::GetResolutionIndex>("GetCurrentResolution"),
    method<&Mode::GetArtworkScale>("GetArtworkScale"),
    method<+[](const Mode& mode) { return 1.0f / static_cast<float>(mode.width); }>("GetPixelWidth"),
    method<+[](const Mode& mode) { return 1.0f / static_cast<float>(mode.height); }>("GetPixelHeight"),
    method<&Mode::GetVexilString>("GetVexilString"),
    method<&Mode::GetVexilModule>("GetVexilModule"),
    {"RES_640x480", Mode::RES_640x480},
    {"RES_800x600", Mode::RES_800x600},
    {"RES_1024x768", Mode::RES_1024x768},
    {"RES_1280x1024", Mode::RES_1280x1024},
    {"RES_1600x1200", Mode::RES_1600x1200},
};

using Menu = GraphicsMenuInfo;

// Objects of the interface, which may have gone.
template <auto Member> static RKObject* GetMenuObject(const Menu& menu) { return menu.*Member; }
template <auto Member> static void SetMenuObject(Menu& menu, RKObject* object) { menu.*Member = object; }
// One template argument selects both accessors, so a row can't read one member and write another.
template <auto Member> static constexpr ScriptFunction menuObject(const char* name)
{
    return field<&GetMenuObject<Member>, &SetMenuObject<Member>>(name);
}

// The maker hands out the address of the existing menu, so scripts that construct one all share
// the same flags and saved modes. The ms_pDatabase row has its own lambdas because the member is
// read through Get().
constexpr ScriptFunction graphicsMenuFunctions[] = {
    create<+[] { return &Menu::Get(); }>(),
    field<&Menu::m_bDataWasChanged>("m_bDataWasChanged"),
    field<&Menu::m_bModeWasChanged>("m_bModeWasChanged"),
    field<&Menu::m_bWeAreCanceling>("m_bWeAreCanceling"),
    field<&Menu::m_bWeAreUndoing>("m_bWeAreUndoing"),
    field<&Menu::m_bDetect>("m_bDetect"),
    field<&Menu::m_kUndoMode>("m_kUndoMode"),
    field<&Menu::m_kOldMode>("m_kOldMode"),
    menuObject<&Menu::m_pSizeToggle>("m_pSizeToggle"),
    menuObject<&Menu::m_pColorDepthToggle>("m_pColorDepthToggle"),
    menuObject<&Menu::m_pApplyButton>("m_pApplyButton"),
    field<+[](const Menu& menu) { return menu.ms_pDatabase.Get(); },
          +[](Menu& menu, RKLocalizationDatabase* database) { menu.ms_pDatabase = database; }>("ms_pDatabase"),
    field<&Menu::m_kSavedTitle>("m_kSavedTitle"),
    menuObject<&Menu::ms_pGraphicsMenu>("ms_pGraphicsMenu"),
};

void AddDisplayBindings()
{
    AddClass(scriptClass<Mode>(graphicsModeFunctions, DIES_WITH_SHADOW));
    // Registered with an empty table: a script can receive a description from GetDesc, but this
    // class adds no functions to call on it.
    AddClass(scriptClass<NiDeviceDescription>({}, SINGLETON));
    AddClass(scriptClass<Menu>(graphicsMenuFunctions, SINGLETON));
}

} // namespace Bindings
