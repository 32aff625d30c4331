/*
 * Stacks the lines in one pane and lays a dark box of the same width and position with it.
 * SetPositionForMode chooses a row of the placement table, and Layout turns that row and the
 * heights of the lines into positions. Adding or removing a line, a new mode and a change of
 * screen all end in Layout. The list of lines holds references to children of the text pane, so
 * both must be changed together.
 */
#include "screens/SubtitleWindow.h"

#include "app/settings/GraphicsModeInfo.h"
#include "framework/objects/Record.h"
#include "screens/OptionsWindow.h"
#include "screens/TopWindow.h"
#include "screens/dialogs/HXMissionLog.h"
#include "screens/targeting/ReticleManagerWindow.h"
#include "ui/controls/RKIcon.h"
#include "ui/drawing/RKFontManager.h"
#include "ui/text/RKParagraph.h"
#include "widgets/LayoutConstant.h"

#include <algorithm>

namespace subtitle_window {

// The box hangs around the middle; all are fractions of the screen.
struct Placement {
    LayoutConstant x, middle, mostHeight, width;
};

#define PLACEMENT(NAME, MIDDLE, HEIGHT)                                                                                \
    {LayoutConstant("SUBTITLE_" NAME "_X_POS", LayoutConstant::WITH_ICONS),                                            \
     LayoutConstant("SUBTITLE_" MIDDLE "_CENTER_Y_POS", LayoutConstant::WITH_ICONS),                                   \
     LayoutConstant("SUBTITLE_" HEIGHT, LayoutConstant::WITH_ICONS),                                                   \
     LayoutConstant("SUBTITLE_" NAME "_SUBTITLE_WIDTH", LayoutConstant::WITH_ICONS)}
// Indexed by Mode, so the rows must stay in the order of the enum. SM_NONKAVEN shares the values
// of the bridge, and SM_END_CINEMATIC those of the cinematic.
static Placement placements[SubtitleWindow::MODES] = {
    PLACEMENT("BRIDGE", "BRIDGE", "MAX_HEIGHT"),
    PLACEMENT("TACTICAL", "TACTICAL", "MAX_HEIGHT"),
    PLACEMENT("KAVEN", "KAVEN", "KAVEN_MAX_HEIGHT"),
    PLACEMENT("BRIDGE", "BRIDGE", "MAX_HEIGHT"),
    PLACEMENT("MAP", "MAP", "MAX_HEIGHT"),
    PLACEMENT("CINEMATIC", "CINEMATIC", "MAX_HEIGHT"),
    PLACEMENT("CINEMATIC", "CINEMATIC", "MAX_HEIGHT"),
    PLACEMENT("KAVEN", "SPECIAL_KAVEN", "KAVEN_MAX_HEIGHT"),
};
#undef PLACEMENT
static LayoutConstant margins("SUBTITLE_WIDTH_MINUS_TEXT_WIDTH",
                              LayoutConstant::WITH_ICONS); // left and right of the text

// The default font may have changed since the line was written.
static void TakeDefaultFont(RKUIObject* line, bool update)
{
    auto* text = Cast<RKParagraph>(line);
    if (!text)
        return;
    // Children go first and without an update, so that the bounds of the outer paragraph are
    // calculated after theirs have changed.
    for (std::int32_t i = 0; i < text->GetTrueNumChildren(); ++i)
        TakeDefaultFont(text->GetTrueNthChild(i), false);
    if (RKFontGroup* font = g_kFontManager.GetDefaultFont(); text->GetFontGroup() != font)
        text->SetFontGroup(font, false);
    text->RecalcBounds(update);
}

} // namespace subtitle_window

using namespace subtitle_window;

SubtitleWindow::SubtitleWindow() : MainWindow(MWT_SUBTITLE, 1, 1)
{
    constexpr int darkGlass = 120;
    SetBatchChildPolys();
    texts = new RKPane(0, 0);
    AddChild(texts, 0, 0, false);
    const GraphicsModeInfo* screen = GraphicsModeInfo::GetCurrentMode();
    box = new RKIcon(screen ? screen->GetVexilString() : nullptr, darkGlass);
    AddChild(box, 0, 0, false);
    // This runs Layout, which does nothing until both children exist, so it must come after they
    // are made.
    SetPositionForMode(SM_NONKAVEN);
    SetNoFocus();
}

// -- Position ---------------------------------------------------------------------------------------------------------

SubtitleWindow* SubtitleWindow::Find()
{
    const TopWindow* top = TopWindow::GetTopWindow();
    return top ? Cast<SubtitleWindow>(top->FindMainWindow(MWT_SUBTITLE)) : nullptr;
}

bool SubtitleWindow::Place(Mode mode)
{
    SubtitleWindow* window = Find();
    if (window)
        window->SetPositionForMode(mode);
    return window;
}

void SubtitleWindow::SetPositionForMode(std::int32_t requested, bool force)
{
    const bool isKnown = requested >= SM_BRIDGE && requested < MODES;
    const bool isAboutCinematic = requested == SM_CINEMATIC || requested == SM_END_CINEMATIC;
    // During a cinematic other requests are dropped, unless forced. A forced one moves the box but
    // leaves isCinematic set, so the next ordinary request is dropped again.
    if (isKnown && (force || !isCinematic || isAboutCinematic)) {
        mode = requested;
        if (isAboutCinematic)
            isCinematic = requested == SM_CINEMATIC;
        if (requested == SM_KAVEN || requested == SM_SPECIAL_KAVEN)
            isAtKaven = true;
        if (requested == SM_NONKAVEN)
            isAtKaven = false;
        // After SM_KAVEN a request for SM_BRIDGE keeps the box at SM_KAVEN, until SM_NONKAVEN
        // clears isAtKaven. SM_END_CINEMATIC sets no place of its own: the box keeps its row until
        // the next request.
        if (requested != SM_END_CINEMATIC)
            place = requested == SM_BRIDGE && isAtKaven ? SM_KAVEN : requested;
    }
    Layout();
}

void SubtitleWindow::Layout()
{
    if (!texts || !box)
        return;
    Placement& at = placements[place];
    const float width = at.width.Get(), margin = margins.Get();
    float height = 0;
    for (const ObjRef<RKUIObject>& line : lines) {
        if (!line)
            continue;
        // The wrap width must be set before the height is read, because wrapping decides how many
        // rows the text takes.
        if (auto* text = Cast<RKParagraph>(line.Get()))
            text->SetWrapWidth(width - margin, false);
        line->SetPosition(margin * 0.5f, height, false);
        height += line->GetHeight();
    }
    // The box is cut off at the greatest height of its row, while the text pane keeps the full
    // height of the lines.
    const float shown = std::min(height, at.mostHeight.Get());
    const float top = at.middle.Get() - shown * 0.5f - (mode == SM_CINEMATIC ? 0 : height);
    texts->Resize(width, height, false);
    texts->SetPosition(at.x.Get(), top, false);
    // Without lines the box gets no size, and GetTopOfLines takes a height of 0 as the sign that
    // there are none.
    box->Resize(height > 0 ? width : 0, shown, false);
    box->SetPosition(at.x.Get(), top, false);
    MainWindow::Layout();
    ReticleManagerWindow::UpdateArrowAreas();
}

float SubtitleWindow::GetTopOfLines() const { return box && box->GetHeight() > 0 ? box->GetTop() : 1; }

// The mission log hides the subtitles, and shows them again when it closes.
void SubtitleWindow::SetVisible(bool update)
{
    // A line that is added while the log is open is still stored and laid out, but the window is
    // not made visible for it.
    if (const HXMissionLog* log = HXMissionLog::GetMissionLog(); log && log->IsVisible())
        return;
    for (const ObjRef<RKUIObject>& line : lines)
        TakeDefaultFont(line, true);
    MainWindow::SetVisible(update);
}

// -- Lines ------------------------------------------------------------------------------------------------------------

std::int32_t SubtitleWindow::AddLine(const RKString& text)
{
    // Tested here as well as in AddLineObject, because a paragraph made for nothing would have no
    // owner.
    if (!isOn || !texts)
        return 0;
    const float width = placements[place].width.Get() - margins.Get();
    return AddLineObject(
        new RKParagraph(text, width, nullptr, nullptr, 0, RKParagraph::RKPF_READ_ONLY | RKParagraph::RKPF_WORD_WRAP));
}

std::int32_t SubtitleWindow::AddLineObject(RKUIObject* line)
{
    // On 0 the line has not been taken over and stays with the caller; SubtitleAction relies on
    // this to delete it.
    if (!isOn || !line || !texts) // a script may have deleted the window's children
        return 0;
    // The key is the object's own ID, so no separate numbering has to be kept or saved.
    const std::int32_t key = line->GetObjID();
    texts->AddChild(line, 0, 0, false);
    lines.emplace_back(line);
    const TopWindow* top = TopWindow::GetTopWindow();
    auto* options = top ? Cast<OptionsWindow>(top->FindMainWindow(MWT_OPTIONS)) : nullptr;
    // While the options menu is up the window is handed to the menu instead of being shown over
    // it.
    if (options && options->IsVisible())
        options->AddToPreviouslyVisible(this);
    else
        SetVisible();
    Layout();
    return key;
}

void SubtitleWindow::RemoveLine(std::int32_t key)
{
    // Key 0 stands for no line, so it must not match an entry, whatever ID that entry reports.
    const auto found = std::ranges::find_if(lines, [key](const auto& line) { return key && line.GetID() == key; });
    if (found != lines.end()) {
        // Copied before the erase, which makes the iterator invalid.
        const ObjRef<RKUIObject> line = *found;
        lines.erase(found);
        if (texts)
            texts->DeleteChild(line, false);
    }
    Layout();
}

void SubtitleWindow::SetOff()
{
    // The list is emptied before the children are deleted, so the Layout that follows finds no
    // lines and shrinks the box to nothing.
    for (const ObjRef<RKUIObject>& line : std::exchange(lines, {}))
        if (texts)
            texts->DeleteChild(line, false);
    Layout();
    isOn = false;
}

void SubtitleWindow::Fields(Record& record)
{
    MainWindow::Fields(record);
    record.Values(isOn, isAtKaven, isCinematic, mode, place);
    record.List(lines, [&record](ObjRef<RKUIObject>& line) { record.Ref(line); }, sizeof(std::int32_t));
    record.VitalRef(texts);
    record.VitalRef(box);
    // The place indexes the placement table, so a value out of range makes the load fail. The mode
    // is only compared and needs no such check.
    if (record.IsLoading() && !(place >= SM_BRIDGE && place < MODES))
        record.Fail();
}
