#pragma once

#include "ui/windows/RKWindow.h"

class RKFrame;

// A window in a frame of icons. The frame is its own last child, behind everything.
class RKFrameWindow : public RKWindow {
    RK_CLASS(RKFrameWindow, RKWindow, 525, Creatable{}, OwnHandlers{})

    explicit RKFrameWindow(std::int32_t id = 0) : RKWindow(id) {}
    RKFrameWindow(float width, float height, const char* frameName, std::int32_t firstIcon = 0, float frameScale = 1,
                  std::int32_t stretchType = 0, RKPane* interior = nullptr);
    // As the current theme has them; null while there is none.
    static RKFrameWindow* CreateFromTheme(float width, float height, RKPane* interior);

    RKFrame* GetFramePane() const;
    void Resize(float width, float height, bool update = true) override;
};
