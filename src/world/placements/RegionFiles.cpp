/*
 * Generates the source of a region module and a placements module from a set, and saves both to
 * disk. Placements are divided by `IsStatic`, and links by `GetLinkKind`, so that a link is
 * written where both of its ends already exist. Within a module the placements come before the
 * links, because links look their ends up by name. A part that cannot be written makes the whole
 * module fail, and `SaveRegion` touches the disk only when it has both texts.
 */
#include "world/placements/RegionFiles.h"

#include "framework/texts/ScriptWriter.h"
#include "platform/files/File.h"
#include "script/PyEmbed_Import.h"
#include "world/placements/Waypoint.h"
#include "world/scenery/Backdrop.h"

#include <algorithm>
#include <strings.h>

namespace RegionFiles {
static bool IsSeparator(char c) { return c == '/' || c == '\\'; }

// Accepts ASCII letters, digits and underscores, with no digit in front: "Abc2" passes, while
// "2Abc" and an empty name fail.
static bool IsIdentifier(std::string_view name)
{
    const auto isLetter = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_'; };
    const auto isLetterOrDigit = [&isLetter](char c) { return isLetter(c) || (c >= '0' && c <= '9'); };
    return !name.empty() && isLetter(name.front()) && std::ranges::all_of(name, isLetterOrDigit);
}

// Returns how many were written.
static int WritePlacements(ScriptWriter& script, const SetClass& set, bool staticOnes)
{
    int count = 0;
    // The list is in ID order, so running the script creates the placements in their old order,
    // and the newest of several namesakes stays the newest.
    for (const PlacementObject* placement : PlacementObject::GetPlacementsInSet(&set))
        if (placement->IsStatic() == staticOnes) {
            placement->SaveObject(script);
            ++count;
        }
    return count;
}

namespace {

// A link can be made only when both of its ends exist, so one that joins region and mission is the mission's.
enum class Link { WITHIN_REGION, REGION_TO_MISSION, FROM_MISSION };

} // namespace

// The first end decides unless it is static: a mission placement gives `FROM_MISSION` wherever its
// link leads. A static placement with no link, or one that is no waypoint, counts as
// `WITHIN_REGION`, where its second pass has no link to write.
static Link GetLinkKind(PlacementObject& placement)
{
    if (!placement.IsStatic())
        return Link::FROM_MISSION;
    const auto* waypoint = Cast<Waypoint>(&placement);
    const Waypoint* next = waypoint ? waypoint->GetNext() : nullptr;
    return next && !next->IsStatic() ? Link::REGION_TO_MISSION : Link::WITHIN_REGION;
}

// The test does the writing as well. Placements of another kind pass without a line, and the first
// failure ends the loop, after which the callers discard the text.
static bool WriteLinks(ScriptWriter& script, const SetClass& set, Link kind)
{
    return std::ranges::all_of(PlacementObject::GetPlacementsInSet(&set), [&](PlacementObject* placement) {
        return GetLinkKind(*placement) != kind || placement->SaveObjectSecondPass(script);
    });
}

// `Initialize` calls `LoadPlacements` and `LoadBackdrops`, which come later in the module. That
// works because Python looks up a function's name when the call runs. The set is added to the
// manager before anything is loaded into it.
static void WriteSetFunctions(ScriptWriter& script, const std::string& moduleName, const std::string& setName)
{
    // The set name becomes part of a module name here, "Abc2_S" for "Abc2", and is used in an
    // import statement without quotes.
    const std::string quoted = ScriptWriter::Quote(setName.c_str()), statics = setName + "_S";
    script.Line("def Initialize():");
    script.Line("\t# Create the set (" + quoted + ")");
    script.Line("\tpSet = App.SetClass_Create()");
    script.Line("\tApp.g_kSetManager.AddSet(pSet, " + quoted + ")");
    script.Line("\n\t# Save the name of the region file that's creating the set.");
    script.Line("\tpSet.SetRegionModule(" + ScriptWriter::Quote(moduleName.c_str()) + ")");
    script.Line("\n\t# Activate the proximity manager for our set.");
    script.Line("\tpSet.SetProximityManagerActive(1)");
    script.Line("\n\t# Load the placements and backdrops for this set.");
    script.Line("\tLoadPlacements(" + quoted + ")");
    script.Line("\tLoadBackdrops(pSet)");
    script.Line("\n\t#Load and place the grid.");
    script.Line("\tpGrid = App.GridClass_Create()");
    script.Line("\tpSet.AddObjectToSet(pGrid, \"grid\")");
    script.Line("\tpGrid.SetHidden(1)");
    script.Line("\n\t# Create static objects for this set:");
    script.Line("\t# If you want to create static objects for this region, make a");
    script.Line("\t# \"" + statics + ".py\" file with an Initialize function that creates them.");
    script.Line("\ttry:");
    script.Line("\t\timport " + statics);
    script.Line("\t\t" + statics + ".Initialize(pSet)");
    script.Line("\texcept ImportError:");
    script.Line("\t\t# Couldn't find the file.  That's ok.  Do nothing...");
    script.Line("\t\tpass");
    script.Line("\n\t# Done.\n");
    script.Line("def GetSetName():");
    script.Line("\treturn " + quoted + "\n");
    script.Line("def GetSet():");
    script.Line("\treturn App.g_kSetManager.GetSet(" + quoted + ")\n");
    script.Line("def Terminate():");
    script.Line("\tApp.g_kSetManager.DeleteSet(" + quoted + ")\n");
}

std::string GetSetName(std::string_view regionPath)
{
    // Without a separator `find_last_of` returns `npos`, and adding 1 wraps it to 0, so the whole
    // path is taken as the file name.
    const std::string_view file = regionPath.substr(regionPath.find_last_of("/\\") + 1);
    return std::string(file.substr(0, file.find('.')));
}

std::string GetModuleName(std::string_view regionPath)
{
    constexpr std::string_view ROOT = "scripts";
    // The root folder is matched in any case, but only as a whole name: "ScriptsOld/Abc.py" keeps
    // its first part and becomes "ScriptsOld.Abc". The size test comes first, so the index behind
    // the root is within the text.
    if (regionPath.size() > ROOT.size() && strncasecmp(regionPath.data(), ROOT.data(), ROOT.size()) == 0 &&
        IsSeparator(regionPath[ROOT.size()]))
        regionPath.remove_prefix(ROOT.size() + 1);
    // The extension is cut before the separators become dots. The other way round,
    // "Systems/Abc/Abc2.py" would be cut down to "Systems".
    std::string name(regionPath.substr(0, regionPath.find('.')));
    std::ranges::replace_if(name, IsSeparator, '.');
    return name;
}

std::optional<std::string> WriteRegionModule(const SetClass& set, std::string_view regionPath,
                                             const std::string& setName)
{
    // A name that is no identifier would make the import of the statics module a syntax error.
    if (!IsIdentifier(setName))
        return std::nullopt;
    ScriptWriter script;
    script.Line("import App\n");
    WriteSetFunctions(script, GetModuleName(regionPath), setName);
    script.Line("def LoadPlacements(sSetName):");
    // Python does not accept a function body that holds only a comment, hence the `pass`.
    if (WritePlacements(script, set, true) == 0) {
        script.Line("\t# No static placements.");
        script.Line("\tpass");
    }
    // The links still belong to the body of `LoadPlacements`, so they have to be written before
    // the backdrops.
    if (!WriteLinks(script, set, Link::WITHIN_REGION) || !Backdrop::WriteBackdropsForSet(set, script))
        return std::nullopt;
    return script.GetText();
}

std::optional<std::string> WritePlacementsModule(const SetClass& set)
{
    ScriptWriter script;
    script.Line("import App\n");
    script.Line("def LoadPlacements(sSetName):");
    if (WritePlacements(script, set, false) == 0)
        script.Line("\tpass");
    // Both kinds need a placement that this module creates, so they follow the placements. Their
    // static ends are looked up too, so the region has to be built before this function runs.
    if (!WriteLinks(script, set, Link::REGION_TO_MISSION) || !WriteLinks(script, set, Link::FROM_MISSION))
        return std::nullopt;
    return script.GetText();
}

bool SaveRegion(const SetClass& set, const std::string& regionPath, const std::string& placementsPath,
                const std::string& setName)
{
    const std::optional<std::string> region = WriteRegionModule(set, regionPath, setName);
    const std::optional<std::string> placements = WritePlacementsModule(set);
    if (!region || !placements)
        return false;

    // The two modules refer to each other, so neither file is replaced before both are safely on the disk.
    const std::string newRegion = regionPath + ".new", newPlacements = placementsPath + ".new";
    // Each new file lies in the folder of the file it replaces, so the renames need not cross from
    // one file system to another.
    const bool saved = ReplaceFile(newRegion, *region) && ReplaceFile(newPlacements, *placements) &&
                       RenameFile(newRegion, regionPath) && RenameFile(newPlacements, placementsPath);
    if (!saved) {
        DeleteFile(newRegion);
        DeleteFile(newPlacements);
    }
    PyEmbed_ForgetFolders(); // so that a new module can be imported at once
    return saved;
}

} // namespace RegionFiles
