#pragma once

class HXFillGauge;
class RKUIObject;
class ShipSubsystem;

// Gauges of a subsystem's condition, its children included. They serve as the body of a menu title or a button: see
// `ReplaceBody` there. The caller owns the result. Without a subsystem the gauge stays empty.
namespace ConditionGauge {

HXFillGauge* Create(ShipSubsystem* subsystem);   // changes colour while the subsystem is disabled
HXFillGauge* CreateForHull(ShipSubsystem* hull); // keeps its colour
// A menu or button tints its body when its state changes. If the body is a gauge, this gives it its own colour back.
void RestoreColor(RKUIObject* body);

} // namespace ConditionGauge
