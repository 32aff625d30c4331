#pragma once

#include "framework/objects/ObjRef.h"
#include "framework/properties/RKModelProperty.h"

#include <string>
#include <vector>

// Finds the templates of properties by name, in any case: global ones for all models, local ones for the models at
// hand. Both go at the end of a game. Registering takes over the reference of the caller.
class RKModelPropertyManager {
public:
    static constexpr NiRTTI ms_RTTI{"RKModelPropertyManager"};

    // In place of the template of the same name and type, if there is one.
    bool RegisterGlobalTemplate(RKModelProperty& property) { return Register(globals, property); }
    bool RegisterLocalTemplate(RKModelProperty& property) { return Register(locals, property); }
    bool RemoveTemplate(bool local, RKModelProperty& property, bool destroy); // false when it is not there
    void ClearGlobalTemplates() { Clear(globals); }
    void ClearLocalTemplates() { Clear(locals); }
    void Forget(const RKModelProperty& property); // the reference too

    // The oldest that fits; null when there is none.
    RKModelProperty* FindByName(const char* name, bool local = false) const;
    RKModelProperty* FindByNameAndType(const char* name, std::int32_t type, bool local = false) const;
    bool IsGlobalTemplate(const RKModelProperty* property) const { return Has(globals, property); }
    bool IsLocalTemplate(const RKModelProperty* property) const { return Has(locals, property); }
    bool IsTemplate(const RKModelProperty* property) const
    {
        return IsGlobalTemplate(property) || IsLocalTemplate(property);
    }

    // Filters say which properties an editor offers: those that all current ones let pass. The registered ones are a
    // catalogue with names.
    using FilterFunc = bool (*)(const RKModelProperty* property);
    void RegisterFilter(FilterFunc filter, const char* name) { registered.push_back({filter, name ? name : ""}); }
    void ClearRegisteredFilters() { registered.clear(); }
    void AddFilter(FilterFunc filter);
    bool RemoveFilter(FilterFunc filter); // false only for null
    void ClearCurrentFilters() { filters.clear(); }
    bool ApplyFilters(const RKModelProperty* property) const;

    bool SaveToStream(RKFileStream& stream) const;
    bool LoadFromStream(RKFileStream& stream);

private:
    using Templates = std::vector<ObjRef<RKModelProperty>>;
    static RKModelProperty* Find(const Templates& templates, const RKString& name, std::int32_t type);
    static bool Has(const Templates& templates, const RKModelProperty* property);
    static bool Register(Templates& templates, RKModelProperty& property);
    static void Clear(Templates& templates);

    struct NamedFilter {
        FilterFunc filter;
        std::string name;
    };
    std::vector<NamedFilter> registered;
    std::vector<FilterFunc> filters;
    Templates globals, locals;
};

extern RKModelPropertyManager& g_kModelPropertyManager;
