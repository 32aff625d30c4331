#include "framework/FrameworkClasses.h"

#include "framework/math/RKColorA.h"
#include "framework/math/RKMatrix3.h"
#include "framework/objects/RKAttrObject.h"
#include "framework/streams/RKBufferStream.h"
#include "framework/texts/RKConfigMapping.h"
#include "framework/texts/RKLocalizationDatabase.h"

std::span<const ClassRecord* const> FrameworkClasses()
{
    static constexpr const ClassRecord* classes[] = {
        &RKObject::ms_RTTI,
        &RKAttrObject::ms_RTTI,
        &RKTemplatedAttrObject::ms_RTTI,
        // values and services that scripts hold
        &RKBufferStream::ms_RTTI,
        &RKColorA::ms_RTTI,
        &RKConfigMapping::ms_RTTI,
        &RKLocalizationDatabase::ms_RTTI,
        &RKLocalizationManager::ms_RTTI,
        &RKMatrix3::ms_RTTI,
        &RKPoint3::ms_RTTI,
        &RKString::ms_RTTI,
    };
    return classes;
}
