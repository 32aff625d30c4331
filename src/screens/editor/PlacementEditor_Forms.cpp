/*
 * Builds the dialogs for a waypoint's speed, a light and an asteroid field, and carries their
 * numbers back to the placement. For lights and fields, AddForm records the dialog, its placement
 * and four text fields in forms; a button's event then leads FindForm from the source dialog to
 * that record. A waypoint needs no record, since its bar sends the speed to it directly. The
 * records refer to objects that may go away first, so both dialog and placement are checked before
 * use.
 */
#include "screens/editor/PlacementEditor.h"

#include "platform/Format.h"
#include "ui/controls/RKTextButton.h"
#include "ui/text/RKParagraph.h"
#include "ui/windows/RKDialogWindow.h"
#include "widgets/HXNumericBar.h"
#include "world/objects/LightObjectClass.h"
#include "world/placements/AsteroidFieldPlacement.h"
#include "world/placements/LightPlacement.h"
#include "world/placements/Waypoint.h"

#include <cmath>
#include <cstdlib>

// The dialogs that edit the numbers of one placement. Several may be open at a time.

namespace placement_forms {

// Four rows of two buttons take 0 to 7, so a fifth row would need a higher number here.
constexpr std::int32_t DONE = 8; // of a light or a waypoint; below it, the "-" and "+" of each row of a light
// These overlap with a light's numbers, which is harmless because the two dialogs send different
// event types.
constexpr std::int32_t APPLY_FIELD = 0, FIELD_DONE = 1;
constexpr float ROW_HEIGHT = 1.4f; // in lines of text, so that a button fits

// One decimal matches the step of the light's buttons. A stored 0.78 shows as 0.8, and the next
// step counts from the text.
static std::string Tenths(float value) { return Format("%1.1f", double{value}); }
static std::string Decimal(float value) { return Format("%f", double{value}); }

} // namespace placement_forms

// 0 for what is no finite number.
float PlacementEditor::Form::GetNumber(std::size_t row) const
{
    // Reads the number at the start of the text: "12abc" gives 12, while "abc" or an empty field
    // gives 0. A number too large for a float becomes infinite and so ends up as 0 too.
    const float number = fields[row] ? std::strtof(fields[row]->GetString().GetCString().c_str(), nullptr) : 0;
    return std::isfinite(number) ? number : 0;
}

PlacementEditor::Form& PlacementEditor::AddForm(RKDialogWindow* dialog, PlacementObject& placement,
                                                const std::array<FormRow, 4>& rows, float valueX)
{
    // Records of dialogs that are gone are dropped here, each time a new form is made.
    std::erase_if(forms, [](const Form& form) { return !form.dialog; });
    // The reference points into the vector, so it holds only until the next call to AddForm.
    Form& form = forms.emplace_back(Form{dialog, &placement, {}});
    const auto addLabel = [dialog](const char* text, float y) {
        auto* label = new RKParagraph(text);
        label->SetNoFocus();
        dialog->AddChild(label, 0, y);
        return label;
    };
    const RKParagraph* above = addLabel(placement.GetName(), 0.01f);
    for (std::size_t i = 0; i < rows.size(); ++i) {
        // Each row starts 1.4 text heights below the top of the one before. With the name at 0.01
        // and a height of 0.02, the rows start at 0.038, 0.066 and so on.
        above = addLabel(rows[i].label, above->GetTop() + placement_forms::ROW_HEIGHT * above->GetHeight());
        form.fields[i] = CreateField(rows[i].value);
        // The fields line up at valueX unless a label is wider: with valueX at 0.1, a label that
        // ends at 0.12 pushes its own field to 0.12.
        dialog->AddChild(form.fields[i], std::max(valueX, above->GetRight()), above->GetTop());
    }
    return form;
}

const PlacementEditor::Form* PlacementEditor::FindForm(const RKEvent& event) const
{
    const auto found = std::ranges::find_if(forms, [&](const Form& form) { return form.dialog == event.GetSource(); });
    // An event without a source would match a record whose dialog is gone, so the source is tested
    // as well.
    return event.GetSource() && found != forms.end() ? &*found : nullptr;
}

RKTextButton* PlacementEditor::AddFormButton(RKDialogWindow& dialog, const char* text, std::int32_t eventType,
                                             std::int32_t value, NiPoint2 position)
{
    RKTextButton* button = CreateButton(text, eventType, value, &dialog);
    dialog.AddChild(button, position.x, position.y);
    GrowToHold(dialog, *button);
    return button;
}

void PlacementEditor::ShowForm(RKDialogWindow* dialog)
{
    // No handler name is given, as the buttons of a form send their own event types.
    AddDialog(dialog, 1, 0);
    ShowDialog(dialog);
}

// -- Waypoints --------------------------------------------------------------------------------------------------------

void PlacementEditor::EditSpeed()
{
    auto* waypoint = Cast<Waypoint>(GetSelected());
    if (!waypoint)
        return;
    // A waypoint may have no name, and a null pointer must not reach %s.
    const std::string title = Format("Edit \"%s\" Speed", waypoint->GetName() ? waypoint->GetName() : "");
    RKDialogWindow* dialog = CreateDialog(0.35f, 0.15f, title.c_str());
    auto* bar = new HXNumericBar(0.3f, 0.05f);
    bar->SetRange(0, 30);
    bar->SetKeyInterval(1);
    bar->SetNormalColor({0.8f, 0.4f, 0.5f, 1}); // brass, on the plate's own tone
    bar->GetPercentageText()->SetColor(NiColorA::WHITE);
    bar->SetUseMarker(false);
    // Set after the range, and before the update event is attached, so that showing the present
    // speed sends the waypoint nothing.
    bar->SetValue(waypoint->GetSpeed());
    // The bar sends this to the waypoint as its value changes, which leaves "Done" with nothing to
    // do but close the dialog.
    bar->SetUpdateEvent(EventRef(NewEvent<RKFloatEvent>(ET_SET_WAYPOINT_SPEED, nullptr, waypoint)));
    dialog->AddChild(bar, 0, 0.003f);
    bar->Resize(0.3f, 0.05f);
    AddFormButton(*dialog, "Done", ET_WAYPOINT_CONFIG, placement_forms::DONE, {0, bar->GetBottom()});
    ShowForm(dialog);
}

// -- Lights -----------------------------------------------------------------------------------------------------------

void PlacementEditor::EditLight(LightPlacement* light)
{
    using namespace placement_forms;
    // A null light is treated as one without a type, so the single test below turns both away.
    const auto lightType = light ? light->GetLightType() : LightPlacement::NO_LIGHT;
    const bool isAmbient = lightType == LightPlacement::AMBIENT_LIGHT;
    if (!isAmbient && lightType != LightPlacement::DIRECTIONAL_LIGHT)
        return;
    const NiLight& source = *light->GetLight()->GetLight();
    // An ambient light keeps its colour in the ambient part, a directional one in the diffuse
    // part.
    const NiColor color = isAmbient ? source.GetAmbient() : source.GetDiffuse();
    RKDialogWindow* dialog =
        CreateDialog(0.25f, 0.15f, isAmbient ? "Configure Ambient Light" : "Configure Directional Light");
    const Form& form = AddForm(dialog, *light,
                               {{{"Red:", Tenths(color.r)},
                                 {"Green:", Tenths(color.g)},
                                 {"Blue:", Tenths(color.b)},
                                 {"Intensity:", Tenths(light->GetIntensity())}}},
                               0.1f);
    // Row r gets 2r for "-" and 2r + 1 for "+", which HandleLightConfig takes apart again. Blue,
    // in row 2, has 4 and 5.
    std::int32_t value = 0;
    const RKTextButton* last = nullptr;
    for (const RKParagraph* field : form.fields) {
        const NiPoint2 position{std::max(0.15f, field->GetRight()), field->GetTop() - 0.005f};
        last = AddFormButton(*dialog, "-", ET_PLACEMENT_LIGHT_CONFIG, value++, position);
        AddFormButton(*dialog, "+", ET_PLACEMENT_LIGHT_CONFIG, value++, {last->GetRight(), position.y});
    }
    // After the loop, last is the "-" of the bottom row, so "Done" goes beneath all the rows.
    AddFormButton(*dialog, "Done", ET_PLACEMENT_LIGHT_CONFIG, DONE, {0, last->GetBottom()});
    ShowForm(dialog);
}

void PlacementEditor::HandleLightConfig(RKEvent* event)
{
    using namespace placement_forms;
    const auto* button = Cast<RKIntEvent>(event);
    const Form* form = FindForm(*event);
    // The range check also guards the row index below: once DONE has returned, 0 to 7 give rows 0
    // to 3.
    if (!button || !form || button->GetValue() < 0 || button->GetValue() > DONE)
        return;
    // Each press of "-" or "+" has already configured the light, so this only closes the dialog.
    if (button->GetValue() == DONE)
        return DeleteDialog(*event);

    // A value of 5 gives row 2 and, being odd, a step of +0.1, so a blue of 0.4 becomes 0.5.
    const auto row = static_cast<std::size_t>(button->GetValue() / 2);
    const float step = button->GetValue() % 2 ? 0.1f : -0.1f;
    // The result stays within 0 and 1: "+" at 1.0 changes nothing, and "-" on a typed 7 gives 1.0.
    // Only the row of the button is clamped.
    if (RKParagraph* field = form->fields[row])
        field->SetString(Tenths(std::clamp(form->GetNumber(row) + step, 0.0f, 1.0f)));
    auto* light = Cast<LightPlacement>(form->placement.Get());
    // The light may be gone while its dialog is still open; then only the text changes.
    if (!light)
        return;
    // All four fields are read for the call, so a number typed into another row takes effect with
    // this press too.
    const auto configure = light->GetLightType() == LightPlacement::AMBIENT_LIGHT
                               ? &LightPlacement::ConfigAmbientLight
                               : &LightPlacement::ConfigDirectionalLight;
    (light->*configure)(form->GetNumber(0), form->GetNumber(1), form->GetNumber(2), form->GetNumber(3));
}

// -- Asteroid fields --------------------------------------------------------------------------------------------------

void PlacementEditor::EditAsteroidField(AsteroidFieldPlacement* field)
{
    using namespace placement_forms;
    if (!field)
        return;
    RKDialogWindow* dialog = CreateDialog(0.4f, 0.33f, "Edit Asteroid Field");
    // The order of the rows is fixed by HandleAsteroidFieldConfig, which reads them by index from
    // 0 to 3.
    const Form& form = AddForm(dialog, *field,
                               {{{"Radius: ", Decimal(field->GetFieldRadius())},
                                 {"Tiles/axis: ", std::to_string(field->GetNumTilesPerAxis())},
                                 {"Asteroids/tile: ", std::to_string(field->GetNumAsteroidsPerTile())},
                                 {"Asteroid size factor: ", Decimal(field->GetAsteroidSizeFactor())}}},
                               0.25f);
    const float top = form.fields.back()->GetBottom() + 0.01f;
    // "Done" is made first because "Apply" starts at its right edge.
    const RKTextButton* done = AddFormButton(*dialog, "Done", ET_ASTEROID_FIELD_CONFIG, FIELD_DONE, {0, top});
    AddFormButton(*dialog, "Apply", ET_ASTEROID_FIELD_CONFIG, APPLY_FIELD, {done->GetRight(), top});
    ShowForm(dialog);
}

void PlacementEditor::HandleAsteroidFieldConfig(RKEvent* event)
{
    using namespace placement_forms;
    const auto* button = Cast<RKIntEvent>(event);
    const Form* form = FindForm(*event);
    if (!button || !form || (button->GetValue() != APPLY_FIELD && button->GetValue() != FIELD_DONE))
        return;
    const auto count = [form](std::size_t row) {
        // Clamped before the cast, since converting a float beyond the integer's range is
        // undefined; 1e9 still fits. A typed -5 gives 0, and 2.9 is cut to 2.
        return static_cast<std::int32_t>(std::clamp(form->GetNumber(row), 0.0f, 1e9f));
    };
    // Both buttons apply the numbers. If the placement is gone this is skipped, and "Done" can
    // still close the dialog.
    if (auto* field = Cast<AsteroidFieldPlacement>(form->placement.Get())) {
        field->SetFieldRadius(form->GetNumber(0));
        field->SetNumTilesPerAxis(count(1));
        field->SetNumAsteroidsPerTile(count(2));
        field->SetAsteroidSizeFactor(form->GetNumber(3));
        // Called once all four values are set, so that the field is configured from the complete
        // new set of numbers.
        field->ConfigField();
    }
    // Comes last, because the numbers above are read from the dialog's fields.
    if (button->GetValue() == FIELD_DONE)
        DeleteDialog(*event);
}
