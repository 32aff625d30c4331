#pragma once

#include "framework/actions/RKAction.h"
#include "framework/texts/OptionalText.h"

class SetClass;

// Makes another set the rendered one: the set of that name, or else what `GetSet` of a script module returns. Completes
// at once.
class ChangeRenderedSetAction : public RKAction {
    RK_CLASS(ChangeRenderedSetAction, RKAction, CT_CHANGE_RENDERED_SET_ACTION, Creatable{})
    using RKAction::RKAction;
    static ChangeRenderedSetAction* Create(const char* module);
    static ChangeRenderedSetAction* CreateFromSet(const SetClass* set);

    void SetName(const char* name) { setName = name; }
    void Play() override;

    void Fields(Record& record) override;

private:
    OptionalText setName, module;
};
