#pragma once

class HXMenu;
class RKUIObject;
class ShipSubsystem;

// What the three levels of the target list do alike. A row is a menu or a button.
namespace TargetListRows {

// Makes this the only chosen row of the menu; with null, none is. Ignores the menu's interior pane.
void Choose(HXMenu& menu, RKUIObject* row);
// Whether the list shows the subsystem: it or a part of it can be targeted, and something of it is left.
bool IsListed(const ShipSubsystem& subsystem);

} // namespace TargetListRows
