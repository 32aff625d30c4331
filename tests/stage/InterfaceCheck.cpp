/*
 * Looks for visible faults in an interface by comparing its tree of objects with a screenshot of
 * it. Checker walks the tree from the top and turns the objects' rectangles into pixels. It tests
 * texts for missing words, clipping, overlap and contrast, and the rows and icons of lists for
 * alignment and scale. The texts seen so far are kept for the overlap test, so a Checker serves
 * one walk. The screenshot must show the same state as the tree.
 */
#include "tests/stage/InterfaceCheck.h"

#include "platform/Format.h"
#include "ui/controls/RKIcon.h"
#include "ui/text/RKParagraph.h"
#include "widgets/HXButton.h"
#include "widgets/HXMenu.h"
#include "widgets/HXStylizedWindow.h"
#include "widgets/HXSubPane.h"

#include <algorithm>
#include <cmath>

namespace interface_check {

constexpr double LEAST_CONTRAST = 4;

// Relative luminance of an sRGB colour with channels from 0 to 1.
static double GetLuminance(double red, double green, double blue)
{
    const auto linear = [](double value) {
        return value <= 0.04045 ? value / 12.92 : std::pow((value + 0.055) / 1.055, 2.4);
    };
    return 0.2126 * linear(red) + 0.7152 * linear(green) + 0.0722 * linear(blue);
}

static double GetContrast(double a, double b) { return (std::max(a, b) + 0.05) / (std::min(a, b) + 0.05); }

// Areas that lie apart give one with its edges swapped: 0 to 10 and 20 to 30 become 20 to 10,
// which IsEmpty recognizes. Areas that only touch are empty as well.
static Area Intersect(Area a, Area b)
{
    return {std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right), std::min(a.bottom, b.bottom)};
}

static bool IsEmpty(Area area) { return area.left >= area.right || area.top >= area.bottom; }

class Checker {
public:
    explicit Checker(const Picture& screenshot_) : screenshot(screenshot_) {}

    void Visit(RKUIObject& object, bool isInList)
    {
        // What is hidden takes its whole branch out of the check.
        if (!object.IsCompletelyVisible())
            return;
        if (const auto* text = Cast<RKParagraph>(&object))
            CheckText(*text);
        else if (const auto* icon = Cast<RKIcon>(&object); icon && isInList)
            CheckIcon(*icon);
        const auto* list = Cast<HXSubPane>(&object);
        if (list)
            CheckRows(*list);
        const auto* pane = Cast<RKPane>(&object);
        // Once below a list, all descendants count as in it, however deep they are.
        for (std::int32_t i = 0; pane && i < pane->GetTrueNumChildren(); ++i)
            Visit(*pane->GetTrueNthChild(i), isInList || list);
    }

    std::vector<std::string> faults;

private:
    // Rectangles are in fractions of the screen. Each edge is rounded by itself, so neighbours
    // that share an edge share it in pixels, too.
    Area ToPixels(const RKRect& rect) const
    {
        const auto x = [this](float value) {
            return static_cast<int>(std::lround(value * static_cast<float>(screenshot.GetWidth())));
        };
        const auto y = [this](float value) {
            return static_cast<int>(std::lround(value * static_cast<float>(screenshot.GetHeight())));
        };
        return {x(rect.left), y(rect.top), x(rect.GetRight()), y(rect.GetBottom())};
    }

    Area GetArea(const RKUIObject& object) const
    {
        // The bounds contain the object's own position; it is exchanged for the offset on the
        // screen.
        return ToPixels(object.GetBounds() - object.GetPosition() + object.GetScreenOffset());
    }

    // The view of a scrolling window may cut its contents at the top and the bottom. A tenth of a line above and below
    // the text is blank.
    bool IsCutOff(const RKParagraph& text) const
    {
        const int blank = text.GetFontGroup() ? static_cast<int>(text.GetFontGroup()->GetPixelMaxHeight() / 10) : 0;
        Area area = GetArea(text);
        // With a line height of 20 pixels, 2 are taken off at each end, so losing only blank space
        // is no fault.
        area.top += blank, area.bottom -= blank;
        const HXStylizedWindow* window = HXStylizedWindow::FindAround(text);
        if (window && window->IsUseScrolling() && window->GetScrollViewHeight() >= 0 &&
            text.HasAncestor(window->GetSubPane())) {
            const Area view = GetArea(*window->GetSubPane());
            // Only top and bottom are limited to the view, so a text cut at the left or right is
            // still a fault. One scrolled out entirely becomes empty and passes.
            area.top = std::max(area.top, view.top), area.bottom = std::min(area.bottom, view.bottom);
        }
        return !IsEmpty(area) && Intersect(area, ToPixels(text.GetScreenClipRect())) != area;
    }

    void CheckText(const RKParagraph& text)
    {
        const std::string words = text.GetString().GetCString();
        if (words.find_first_not_of(" \n") == words.npos)
            return;
        const std::string name = '"' + words + '"';
        if (words.find("???") != words.npos)
            faults.push_back(name + " is a missing text");
        if (IsCutOff(text))
            faults.push_back(name + " is cut off");
        // Only the part on show can overlap. The text is added after the loop, so it never meets
        // itself and each pair is reported once, by the later text.
        const Area visible = ToPixels(text.GetScreenClipRect());
        for (const auto& [otherName, other] : texts)
            if (!IsEmpty(Intersect(visible, other)))
                faults.push_back(name + " overlaps " + otherName);
        texts.emplace_back(name, visible);
        // A partly clipped text is left out, as the pixels on show may not represent it.
        if (visible == GetArea(text))
            CheckContrast(name, text.GetColor(), visible);
    }

    // Most of a text's rectangle is background, so the median pixel stands for it.
    void CheckContrast(const std::string& name, const NiColorA& color, Area area)
    {
        std::vector<double> pixels;
        for (int y = area.top; y < area.bottom; ++y)
            for (int x = area.left; x < area.right; ++x) {
                const Color pixel = screenshot.GetPixel(x, y);
                pixels.push_back(GetLuminance(pixel.red / 255.0, pixel.green / 255.0, pixel.blue / 255.0));
            }
        if (pixels.empty())
            return;
        std::ranges::sort(pixels);
        // Contrast is measured with the colour the text should have, not with its pixels, whose
        // edges are blended with the background.
        const double background = pixels[pixels.size() / 2];
        const double contrast = GetContrast(GetLuminance(color.r, color.g, color.b), background);
        if (contrast < LEAST_CONTRAST)
            faults.push_back(name + Format(" has a contrast of only %.1f : 1", contrast));
        else if (std::max(GetContrast(pixels.front(), background), GetContrast(pixels.back(), background)) <
                 LEAST_CONTRAST / 2)
            faults.push_back(name + " is not drawn");
    }

    void CheckIcon(const RKIcon& icon)
    {
        const std::int32_t number = icon.GetIconNum();
        if (!WidgetIcons::IsGroupName(icon.GetIconGroupName()) || number < WidgetIcons::LEFT_CAP ||
            number > WidgetIcons::OPEN_ARROW)
            return;
        const NiPoint2 artwork = icon.GetArtworkSize();
        // The artwork's rectangle starts at 0, so its right and bottom are its width and height in
        // pixels.
        const Area drawn = GetArea(icon), natural = ToPixels({0, 0, artwork.x, artwork.y});
        if (drawn.right - drawn.left != natural.right || drawn.bottom - drawn.top != natural.bottom)
            faults.push_back(Format("icon %d has %d x %d pixels but is drawn at %d x %d", number, natural.right,
                                    natural.bottom, drawn.right - drawn.left, drawn.bottom - drawn.top));
    }

    // The first row with a visible caption sets the left edge for the others. Children other than
    // buttons and menus are ignored, and so are rows scrolled out of view.
    void CheckRows(const HXSubPane& list)
    {
        const RKParagraph* first = nullptr;
        for (std::int32_t i = 0; i < list.GetTrueNumChildren(); ++i) {
            const auto* button = list.GetOwnChild<HXButton>(i);
            const auto* menu = list.GetOwnChild<HXMenu>(i);
            const RKParagraph* caption = button ? button->GetText() : menu ? menu->GetText() : nullptr;
            if (!caption || IsEmpty(ToPixels(caption->GetScreenClipRect())))
                continue;
            first = first ? first : caption;
            if (GetArea(*caption).left != GetArea(*first).left)
                faults.push_back('"' + caption->GetString().GetCString() +
                                 "\" does not start where the first row does");
        }
    }

    const Picture& screenshot;
    std::vector<std::pair<std::string, Area>> texts;
};

} // namespace interface_check

std::vector<std::string> FindInterfaceFaults(RKUIObject& top, const Picture& screenshot)
{
    interface_check::Checker checker(screenshot);
    checker.Visit(top, false);
    return checker.faults;
}

// Searches depth first and returns the first paragraph whose whole text equals the words, or null.
// A branch with an empty clip rectangle is not searched, so a text scrolled out of view is not
// found.
RKParagraph* FindText(RKUIObject& top, const std::string& words)
{
    if (top.GetClipRect().IsEmpty())
        return nullptr;
    if (auto* text = Cast<RKParagraph>(&top); text && text->GetString() == RKString(words))
        return text;
    const auto* pane = Cast<RKPane>(&top);
    for (std::int32_t i = 0; pane && i < pane->GetTrueNumChildren(); ++i)
        if (RKParagraph* text = FindText(*pane->GetTrueNthChild(i), words))
            return text;
    return nullptr;
}
