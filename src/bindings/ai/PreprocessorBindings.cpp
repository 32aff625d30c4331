#include "ai/preprocessors/OptimizedSelectTarget.h"
#include "bindings/ai/AINodeClass.h"

namespace Bindings {

static constexpr ScriptFunction selectTargetFunctions[] = {
    method<&OptimizedSelectTarget::AddSetTargetTree>("AddSetTargetTree"),
};

void AddPreprocessorBindings() { AddClass(aiNodeClass<OptimizedSelectTarget>(selectTargetFunctions)); }

} // namespace Bindings
