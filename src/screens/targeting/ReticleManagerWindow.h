#pragma once

#include "engine/scene/NiCamera.h"
#include "screens/targeting/ReticleProjection.h"
#include "ui/RKPane.h"

#include <optional>
#include <vector>

class ObjectClass;
class ReticleWindow;

// The pane behind the top window that holds all reticles: the one on the player's target, and the named ones that the
// map adds. It is hidden in cutscenes and behind the options menu.
//
// The bridge's view screen borrows the reticles while it is drawn:
//
//   reticles->BeginViewScreen(camera, margins, port);   // before the camera's frustum and viewport are fitted
//   ... fit the camera and draw the set ...
//   reticles->DrawOnViewScreen(renderer);
//   reticles->EndViewScreen();
class ReticleManagerWindow : public RKPane {
    RK_CLASS(ReticleManagerWindow, RKPane, CT_RETICLE_MANAGER_WINDOW, Creatable{})

    explicit ReticleManagerWindow(std::int32_t id); // for loads
    ReticleManagerWindow();

    static ReticleManagerWindow* Get() { return current; } // null before the first

    void Update(float time); // places all reticles; seconds of game time
    // For the texts of the reticles, during the update: the top nearest to the present one, above or below, at which
    // this text covers no other text and no mark. The present one if there is no such place on the screen.
    float PlaceText(RKRect text);
    void KeepClear(const RKRect& area) { texts.push_back(area); } // of texts, in the same update
    // These two do nothing without a manager. Call them when the view, the options menu or the cutscene state changes.
    static void UpdateVisibility();
    static void UpdateArrowAreas();

    // -- The named reticles; these leave the player's alone -----------------------------------------------------------
    ReticleWindow* FindReticle(const ObjectClass* object) const;
    void RemoveReticlesForObject(std::int32_t objectID);
    void RemoveNamedReticles();

    // Visits every reticle. `action` may delete any of them.
    template <class Action> void ForEachReticle(Action action) const
    {
        const Snapshot all(*this);
        for (std::size_t i = 0; i < all.GetSize(); ++i)
            if (ReticleWindow* reticle = AsReticle(all[i]))
                action(*reticle);
    }

    // -- The view screen ----------------------------------------------------------------------------------------------
    // Until `EndViewScreen`, the icon manager has this camera and the size of the port.
    void BeginViewScreen(NiCamera* viewCamera, const ReticleProjection::Margins& margins, const NiViewport& port);
    void DrawOnViewScreen(NiRenderer& renderer); // into the viewport that the camera has by then
    void EndViewScreen();
    bool IsViewScreenMode() const { return wholeScreen.has_value(); }
    const NiCamera* GetCamera() const; // the view screen's, or else the rendered set's; null for none
    const ReticleProjection& GetProjection() const { return projection; }

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    struct Screen {
        NiPointer<NiCamera> camera;
        float width, height; // pixels
    };

    static ReticleWindow* AsReticle(RKUIObject* child);
    void SwitchScreen(const Screen& screen);
    void ShipDestroyedHandler(RKEvent* event);

    static ObjRef<ReticleManagerWindow> current;

    std::optional<Screen> wholeScreen; // what the icon manager gets back after the view screen
    ReticleProjection projection;
    std::vector<RKRect> texts; // that were placed in this update, and marks
};
