// The view screen in a bare room, where every pixel can be worked out: a screen of 160 x 80, 200 before the eye, shows
// a red ball of radius 5 that hangs 100 before the player's camera.

#include "app/campaign/Game.h"
#include "bench/Ball.h"
#include "bridge/BridgeSet.h"
#include "bridge/ViewScreenObject.h"
#include "bridge/ZoomCameraObjectClass.h"
#include "platform/Format.h"
#include "screens/targeting/HXTargetMenu.h"
#include "script/PyEmbed.h"
#include "ships/ShipClass.h"
#include "tests/stage/GameProgram.h"
#include "world/sets/SetManager.h"

#include <numbers>

namespace test_room {

constexpr float PI = std::numbers::pi_v<float>;
constexpr Color RED{255, 0, 0}, BLACK{0, 0, 0};

// Replaces the set called "bridge". The old one goes first, so that the name is free for the new
// room, which gets nothing but a camera at the origin and the screen.
static BridgeSet& BuildRoom()
{
    g_kSetManager.DeleteSet("bridge");
    auto* room = new BridgeSet;
    g_kSetManager.AddSet(room, "bridge");
    room->AddCameraToSet(ZoomCameraObjectClass::Create(0, 0, 0, -PI / 2, 0, -1, 0, "maincamera"), "maincamera");
    auto* screen = new ViewScreenObject;
    // Four corners at y = -200, x from -80 to 80 and z from -40 to 40 give the 160 x 80; the two
    // triangles share the diagonal from corner 0 to corner 2.
    screen->SetNiObject(new NiTriShape(
        new NiTriShapeData({.vertices = {{80, -200, -40}, {-80, -200, -40}, {-80, -200, 40}, {80, -200, 40}}},
                           {{{0, 1, 2}}, {{0, 2, 3}}})));
    room->SetViewScreen(screen, "viewscreen");
    screen->LookTowardsSpace();
    g_kSetManager.MakeRenderedSet("bridge");
    return *room;
}

// Hangs the ball in the set that the camera is in, so the camera must already belong to one. The
// place is taken from the camera's pose at this moment; the ball does not follow later turns.
static ShipClass& AddBall(const CameraObjectClass& camera)
{
    auto* shape = new NiTriShape(MakeBall(48));
    auto* paint = new NiMaterialProperty;
    // Emitted colour does not depend on light, so the ball is plain RED all over and can be found
    // by that colour.
    paint->emissive = {1, 0, 0};
    shape->AttachProperty(paint);
    shape->SetScale(5);
    auto* ball = new ShipClass;
    ball->SetNiObject(shape);
    ball->SetTranslate(camera.GetWorldLocation() + camera.GetWorldForward() * 100);
    camera.GetContainingSet()->AddObjectToSet(ball, "Ball");
    return *ball;
}

// Each edge may be off by one pixel: a left edge of 476 passes for 475, one of 477 does not.
static bool IsNear(const Area& a, const Area& b)
{
    return std::max({std::abs(a.left - b.left), std::abs(a.top - b.top), std::abs(a.right - b.right),
                     std::abs(a.bottom - b.bottom)}) <= 1;
}

// Right and bottom are exclusive, so {475, 347, 549, 421} reads "columns 475 to 548, rows 347 to
// 420".
static std::string Describe(const Area& area)
{
    return Format("columns %d to %d, rows %d to %d", area.left, area.right - 1, area.top, area.bottom - 1);
}

// Judged by the marks of the torpedo lock, which lie left and right of the reticle's middle.
static bool IsReticleCentered(const Picture& bare, const Picture& targeted, const Area& ball)
{
    // Both pictures are cut to the same 140 x 40 band around the ball, so whatever they share
    // drops out and the marks remain.
    const int x = (ball.left + ball.right) / 2, y = (ball.top + ball.bottom) / 2, across = 70, up = 20;
    const Area band{x - across, y - up, x + across, y + up};
    const Area marks = targeted.Cut(band).FindDifferences(bare.Cut(band), 100);
    // The marks are measured from the band's corner, where the middle is (70, 20). Comparing sums
    // with 140 and 40 avoids halves; a difference of 2 in the sum is one pixel. Marks from 10 to
    // 131 add up to 141 and pass.
    return std::abs(marks.left + marks.right - 2 * across) <= 2 && std::abs(marks.top + marks.bottom - 2 * up) <= 2;
}

// Whether a cursor in the middle of the ball's picture aims at the middle of the ball.
static bool AimsAtBall(const BridgeSet& room, const ShipClass& ball, float x, float y)
{
    const NiPointer<NiCamera> camera = room.GetAimingCamera(*ball.GetContainingSet());
    NiPoint3 origin, direction;
    // Picture rows count from the top and the ray's y from the bottom, hence 1 - y. The ball hangs
    // 100 away from the player's camera, so 100 along the ray has to end within 0.2 of its middle.
    return camera && camera->ScreenToRay(x, 1 - y, origin, direction) &&
           (origin + direction * 100 - ball.GetWorldLocation()).Length() < 0.2f;
}

static Play Watch(Stage& stage)
{
    const GameProgram program(stage);
    co_yield 1;
    SpaceCamera::SetSpaceDustInGame(false);
    PyEmbed_CallFunction("MainMenu.mainmenu", "NewGame");
    // The new game needs some time to make the player, who is dereferenced below.
    co_yield Wait([] { return Game::GetCurrentPlayer() != nullptr; }, 10.0);
    PyEmbed_CallFunction("MissionLib", "StopScenes");
    ShipClass& player = *Game::GetCurrentPlayer();
    // The player moves to a set of his own, in which the ball will be the only other thing placed.
    g_kSetManager.AddSet(new SetClass, "Range");
    g_kSetManager.GetSet("Range")->AddObjectToSet(&player, "Candlewether");
    BridgeSet& room = BuildRoom();
    co_yield 1.0;
    room.GetShownCamera()->SetFrustumValues(0.37125f, 1, 2000);
    const ShipClass& ball = AddBall(*room.GetShownCamera());

    const struct {
        const char* name;
        int width, height;
        float turn; // of the eye, to the right
        // In pixels. Straight ahead it lies around the middle of the picture: (475 + 549) / 2 =
        // 512 and (347 + 421) / 2 = 384 for 1024 x 768.
        Area ball;
    } views[] = {
        {"ahead", 1024, 768, 0, {475, 347, 549, 421}},
        {"turned", 1024, 768, PI / 12, {150, 341, 230, 427}},
        {"5 by 4", 1280, 1024, 0, {597, 469, 683, 555}},
    };
    for (const auto& view : views) {
        stage.ChangeScreen(view.width, view.height);
        // The eye looks along -y with z up, so its right is -x. A turn of PI / 12 looks along
        // about (-0.26, -0.97, 0), and the ball moves to the left in the picture.
        room.GetActiveCamera()->LookToward({-std::sin(view.turn), -std::cos(view.turn), 0}, NiPoint3::UNIT_Z, 0);
        // Without a target the first picture is free of the reticle, and the second differs from
        // it by what targeting adds.
        HXTargetMenu::GetTargetMenu()->ClearPersistentTarget();
        player.SetTargetByID(0);
        co_yield 2;
        const Picture bare = stage.TakePicture();
        player.SetTargetByID(ball.GetObjID());
        co_yield 2;
        const Picture targeted = stage.TakePicture();
        stage.Keep(targeted, view.name);
        // Measured in the bare picture, where no mark of the reticle can cover the red.
        const Area found = bare.Find(RED);
        const auto middle = [](int from, int to, int size) {
            // The middle as a share of the picture's size, which is what the cursor is given in:
            // (475 + 549) / 2 / 1024 = 0.5.
            return static_cast<float>(from + to) / 2 / static_cast<float>(size);
        };
        const bool aims = AimsAtBall(room, ball, middle(found.left, found.right, view.width),
                                     middle(found.top, found.bottom, view.height));
        stage.Log(Format("%s: the ball is in %s, the reticle is %s, the cursor %s", view.name,
                         IsNear(found, view.ball) ? "its place" : Describe(found).c_str(),
                         IsReticleCentered(bare, targeted, found) ? "centered" : "off", aims ? "hits" : "misses"));
    }

    const std::unique_ptr<SpaceCamera> homeless(SpaceCamera::Create("Homeless"));
    room.GetViewScreen()->SetRemoteCam(homeless.get());
    co_yield 2;
    // The size is that of the last view above; a change to that list has to be followed here.
    stage.Log(Format("a camera in no set leaves %d pixels lit", 1280 * 1024 - stage.TakePicture().Count(BLACK)));
}
static const CompiledPart watch("bridge", "screen", Watch);

} // namespace test_room
