#pragma once

#include "engine/math/NiColor.h"

#include <cstdint>

class RKPane;
class RKUIObject;

// What buttons and menu titles do alike with the pieces of their EndCapRow.
namespace RowPieces {

// The body is an icon, or a fill gauge that has replaced it.
void SetBodyColor(RKUIObject& body, const NiColorA& color);
// Deletes the row's own child at this position and puts `body` there, with the same bounds.
void ReplaceBody(RKPane& row, std::int32_t position, RKUIObject* body);

// The colour of the row's focus marker: `focused` on the true focus path, grey where the focus would return to if the
// containing window got it back, and null when the marker is hidden.
const NiColorA* GetMarkerColor(const RKUIObject& row, const NiColorA& focused);

} // namespace RowPieces
