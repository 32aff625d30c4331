#pragma once

class HXMenu;
class RKParagraph;
class RKUIObject;
class ShipSubsystem;

// What the three levels of the target list do alike. A row is a menu or a button.
namespace TargetListRows {

// Makes this the only chosen row of the menu; with null, none is. Ignores the menu's interior pane.
void Choose(HXMenu& menu, RKUIObject* row);
// Whether the list shows the subsystem: it or a part of it can be targeted, and something of it is left.
bool IsListed(const ShipSubsystem& subsystem);

// Whether the player aims at this subsystem, or at a part of it whose row is hidden in a closed one.
bool IsAimedAt(const ShipSubsystem* subsystem, bool isOpened);
// Shows or hides the sign for that, at the right end of the row's body. The reticle puts the same one on the target.
void ShowAim(const RKParagraph* caption, const RKUIObject* body, bool on);

} // namespace TargetListRows
