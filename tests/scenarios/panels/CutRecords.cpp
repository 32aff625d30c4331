// The record of each panel, cut short at 100 places: none may load, and the panels that live must not suffer.

#include "app/campaign/Game.h"
#include "framework/streams/RKBufferStream.h"
#include "platform/Format.h"
#include "screens/tactical/RadarDisplay.h"
#include "screens/tactical/ShipDisplay.h"
#include "screens/tactical/TacWeaponsCtrl.h"
#include "screens/tactical/TacticalControlWindow.h"
#include "screens/tactical/WeaponsDisplay.h"
#include "script/PyEmbed_State.h"
#include "tests/stage/GameProgram.h"
#include "tests/stage/Part.h"

namespace cut_records {

// Deletes the panel, since a record would be read into it. The last of the cuts leaves the record whole.
static std::string ListCutsThatLoad(RKUIObject* panel)
{
    constexpr int cuts = 101;
    std::vector<char> bytes(1 << 20);
    RKBufferStream out(bytes.data(), static_cast<std::int32_t>(bytes.size()));
    PyEmbed_StartSave(out); // the window's style is pickled behind the record
    const std::int32_t start = out.GetPos();
    panel->Serialize(out);
    const std::int32_t length = out.GetPos() - start;
    PyEmbed_FinishSave(out);
    delete panel;

    std::string loaded;
    for (int cut = 1; cut <= cuts; ++cut) {
        RKBufferStream whole(bytes.data(), out.GetPos()), record(bytes.data() + start, length * cut / cuts);
        PyEmbed_StartLoad(whole);
        if (const RKObject* object = RKObject::LoadObject(record)) {
            loaded += Format(" %d", cut);
            delete object;
        }
        PyEmbed_DropPass();
    }
    return loaded;
}

static Play CutRecords(Stage& stage)
{
    const GameProgram program(stage);
    co_yield 1;
    Game::Create("Range.Game");
    while (!Game::GetCurrentPlayer())
        co_yield 1;
    const auto& parts = TacticalControlWindow::GetTacticalControlWindow()->parts;
    const std::initializer_list<RKUIObject*> panels = {parts.shipDisplay, parts.radarDisplay, parts.weaponsDisplay,
                                                       parts.weaponsControl};
    for (RKUIObject* panel : panels) {
        const std::string name = panel->GetClassName();
        stage.Log(name + " loads at the cuts" + ListCutsThatLoad(panel));
        co_yield 2;
    }
}
static const CompiledPart cut("panels", "cut", CutRecords);

} // namespace cut_records
