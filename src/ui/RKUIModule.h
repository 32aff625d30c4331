#pragma once

#include "framework/RKModule.h"
#include "ui/RKRect.h"

// The module of the interface toolkit. It empties the widget tree.
class RKUIModule : public RKModule {
public:
    static constexpr NiRTTI ms_RTTI{"RKUIModule", nullptr};
    static RKUIModule& Get();

    // The nearest whole pixel of the screen as it is now; 0 while there is none.
    static float PixelAlignValue(float value, bool horizontal = true);
    static NiPoint2 PixelAlignPoint(NiPoint2 point);
    static RKRect PixelAlignRect(const RKRect& rect);

    const char* GetName() const override { return "interface toolkit"; }
    void Initialize() override {}
    void Purge() override;
    void Terminate() override;
};
