/*
 * Checks how a camera projects, aims, culls and draws, using positions whose results can be worked
 * out on paper. MakeCamera supplies the common frustum: slopes of 1 to the sides and 0.5 up and
 * down, near 2 and far 100, so at depth 10 the view reaches 10 sideways and 5 up. Draws are
 * followed through Station nodes that write their names into one shared string. The atmosphere
 * test looks at the vertices PreDisplay makes for a given eye.
 */
#include "engine/meshes/NiAtmosphere.h"
#include "engine/renderer/NiRenderer.h"
#include "engine/scene/NiCamera.h"
#include "engine/scene/NiSwitchNode.h"
#include "platform/Window.h"

#include <gtest/gtest.h>

#include <functional>

namespace {

NiPointer<NiCamera> MakeCamera(const NiPoint3& place = {})
{
    NiPointer<NiCamera> camera = new NiCamera;
    camera->SetFrustum({-1, 1, 0.5f, -0.5f, 2, 100});
    camera->SetTranslation(place);
    camera->Update(0);
    return camera;
}

// An unturned camera looks along +x with +y up and +z to the right.
TEST(Camera, ProjectsWorldPointsToTheScreen)
{
    const NiPointer<NiCamera> camera = MakeCamera({5, 0, 0});
    camera->SetViewport({0.5f, 1, 1, 0.5f});
    camera->Update(0);
    // The viewport has its centre at 0.75 and a half size of 0.25 both ways. From the eye at x = 5
    // the point (6, 0.25, 0) has depth 1 and lies half way to the top edge, so y = 0.75 + 0.5 *
    // 0.25 = 0.875. At z = 10.1 a point is 1% past the edge but still gets its coordinates, 0.75 +
    // 1.01 * 0.25 = 1.0025. At or behind the eye the centre is given.
    struct {
        NiPoint3 point;
        bool seen;
        float x, y;
    } const cases[] = {
        {{15, 0, 0}, true, 0.75f, 0.75f},        {{15, 0, 10}, true, 1, 0.75f},     {{15, 5, -10}, true, 0.5f, 1},
        {{6, 0.25f, 0}, true, 0.75f, 0.875f}, // nearer than the near plane: still in front
        {{15, 0, 10.1f}, false, 1.0025f, 0.75f}, {{-5, 0, 0}, false, 0.75f, 0.75f}, {{5, 0, 0}, false, 0.75f, 0.75f},
    };
    for (const auto& c : cases) {
        float x, y;
        EXPECT_EQ(camera->WorldToScreen(c.point, x, y), c.seen);
        EXPECT_NEAR(x, c.x, 1e-5f);
        EXPECT_NEAR(y, c.y, 1e-5f);
        NiPoint3 origin, direction;
        // A point behind the eye was given the centre, whose ray leads the other way, so only seen
        // points can make the round trip.
        if (!c.seen)
            continue;
        ASSERT_TRUE(camera->ScreenToRay(x, y, origin, direction));
        EXPECT_EQ(origin, NiPoint3(5, 0, 0));
        EXPECT_LT((direction - (c.point - origin).Unitized()).Length(), 1e-5f);
    }
    NiPoint3 origin, direction;
    // 0.4 is left of the viewport, which begins at 0.5.
    EXPECT_FALSE(camera->ScreenToRay(0.4f, 0.75f, origin, direction));
}

TEST(Camera, LooksAtAPoint)
{
    const NiPointer<NiNode> ship = new NiNode;
    const NiPointer<NiCamera> camera = MakeCamera({0, 1, 0});
    ship->AttachChild(camera);
    // LookAt takes its point and up vector in world space, so it has to undo the turn, shift and
    // scale of this parent.
    ship->SetLocal({NiMatrix3::Rotation(1, {0.6f, 0, 0.8f}), {3, 4, 5}, 2});
    ship->Update(0);
    // The up vector may have any length and may even lie along the view, as (1, 0, 0) does with
    // the first way. The checks below still hold then: the axes stay at right angles and the
    // camera is not upside down.
    for (const NiPoint3& up : {NiPoint3(0, 0, 1), NiPoint3(0, 0, -3), NiPoint3(1, 0, 0)})
        for (const NiPoint3& way : {NiPoint3(1, 0, 0), NiPoint3(-1, 2, 0.5f), NiPoint3(0, 0, 1)}) {
            const NiPoint3 place = camera->GetWorld().translation;
            camera->LookAt(place + way * 10, up);
            ship->Update(0);
            EXPECT_LT((camera->GetWorldDirection() - way.Unitized()).Length(), 1e-5f);
            EXPECT_LT((camera->GetWorldRight() - camera->GetWorldDirection().Cross(camera->GetWorldUp())).Length(),
                      1e-5f);
            EXPECT_GE(camera->GetWorldUp().Dot(up), -1e-5f);
            EXPECT_NEAR(camera->GetWorldRight().Dot(up), 0, 1e-5f);
        }
}

TEST(Camera, CullsSpheresOutsideTheFrustum)
{
    const NiPointer<NiCamera> camera = MakeCamera();
    // The second value is the one plane the sphere lies beyond, or -1 if it is seen. Near: 0.9 + 1
    // falls short of 2, 1.1 + 1 does not. Sides at depth 10: z = 12 is 2 past the edge and 2 /
    // 1.414 = 1.41 from the slanted plane, more than the radius, while 11 is only 0.71 away. Top:
    // 6.5 is 1.34 away, 6 only 0.89.
    struct {
        NiPoint3 center;
        int outside;
    } const cases[] = {
        // spheres of radius 1
        {{50, 0, 0}, -1},
        {{0.9f, 0, 0}, NiCamera::PLANE_NEAR},
        {{1.1f, 0, 0}, -1},
        {{101.1f, 0, 0}, NiCamera::PLANE_FAR},
        {{10, 0, -12}, NiCamera::PLANE_LEFT},
        {{10, 0, -11}, -1},
        {{10, 0, 12}, NiCamera::PLANE_RIGHT},
        {{10, 6.5f, 0}, NiCamera::PLANE_TOP},
        {{10, 6, 0}, -1},
        {{10, -6.5f, 0}, NiCamera::PLANE_BOTTOM},
    };
    for (const auto& c : cases) {
        const NiPointer<NiNode> node = new NiNode;
        node->SetFixedBound({{}, 1});
        node->SetTranslation(c.center);
        node->Update(0);
        EXPECT_EQ(camera->CanSee(*node), c.outside < 0) << c.center.x << ' ' << c.center.y << ' ' << c.center.z;
        for (int plane = 0; plane < NiCamera::PLANES; ++plane)
            EXPECT_EQ(camera->IsOutside(node->GetWorldBound(), plane), plane == c.outside);
    }
}

// A node that notes when a draw comes by.
class Station : public NiSwitchNode {
public:
    // The string is held by reference and must outlive the node.
    Station(const char* name, std::string& visits_) : visits(visits_) { SetName(name), SetFixedBound({{}, 1}); }
    // Returning false keeps the draw from the children, but by then the node has noted its own
    // name.
    bool PreDisplay(NiCamera&) override
    {
        visits += GetName();
        return open;
    }

    std::string& visits;
    bool open = true;
};

TEST(Camera, DrawVisitsWhatIsToBeSeen)
{
    std::string error, visits;
    // Declared before the renderer, so it is destroyed after it.
    const std::unique_ptr<Window> window = Window::Open("visits", 64, 64, false, error);
    ASSERT_TRUE(window) << error;
    const NiPointer<NiRenderer> renderer = NiRenderer::Create(false, 64, 64);
    const NiPointer<NiNode> root = new NiNode;
    const NiPointer<Station> a = new Station("a", visits), b = new Station("b", visits), c = new Station("c", visits),
                             d = new Station("d", visits);
    root->AttachChild(a), root->AttachChild(b), root->AttachChild(c), b->AttachChild(d);
    root->SetTranslation({50, 0, 0});
    const NiPointer<NiCamera> camera = MakeCamera();
    camera->SetRenderer(renderer);
    camera->SetScene(root);
    const std::uint32_t mark = renderer->GetCullMark();
    // The steps build on one another. Nodes are visited depth first, so d follows its parent b.
    // Index -1 leaves out the children of b but not b. With z = 60 at depth 50, c is 10 past the
    // edge and about 7 from the plane, beyond its radius of 1; twice the frustum moves the edge to
    // 100 and brings c back.
    struct {
        std::function<void()> act;
        const char* visits;
    } const cases[] = {
        {[&] {}, "abdc"},
        {[&] { root->SwapWithNext(a); }, "bdac"},
        {[&] { a->SetHidden(true); }, "bdc"},
        {[&] { b->open = false; }, "bc"},
        {[&] { b->open = true, d->SetCullMark(mark), c->SetCullMark(mark); }, "b"},
        {[&] { root->SetCullMark(mark); }, "b"}, // the top is never left out for its mark
        {[&] { renderer->ClearCullMarks(); }, "bdc"},
        {[&] { b->SetIndex(-1); }, "bc"},
        {[&] { c->SetTranslation({0, 0, 60}), root->Update(0); }, "b"},
        {[&] { camera->SetFrustum({-2, 2, 1, -1, 2, 100}); }, "bc"}, // a draw takes the frustum as it is
        {[&] { root->SetHidden(true); }, ""},
    };
    root->Update(0);
    for (const auto& step : cases) {
        step.act();
        visits.clear();
        camera->Draw();
        EXPECT_EQ(visits, step.visits);
    }
}

// The air is densest along the edge of the ground, wherever that is seen from.
TEST(Camera, SeesAtmosphereAlongThePlanetsEdge)
{
    const NiPointer<NiAtmosphere> air = new NiAtmosphere(100, 4);
    for (const float distance : {5000.0f, 130.0f, 103.0f, 100.1f, 40.0f, 0.0f}) { // the last two are below the ground
        const NiPoint3 eye{distance, 0, 0};
        air->PreDisplay(*MakeCamera(eye));
        for (int i = 0; i < air->GetData()->GetVertexCount(); ++i) {
            const auto index = static_cast<std::size_t>(i);
            const NiPoint3 way = air->GetData()->GetVertices()[index] - eye;
            ASSERT_TRUE(std::isfinite(way.Length())) << distance;
            // A line from the eye that touches a sphere of radius 100 makes an angle of asin(100 /
            // distance) with the line to its centre, about 0.02 at 5000 and 0.88 at 130. Below the
            // ground no such line exists, so there only finite positions are asked for.
            if (distance > 100 && air->GetData()->GetColors()[index].a == 1) {
                ASSERT_NEAR(std::acos(-way.Unitized().x), std::asin(100 / distance), 0.002f) << distance;
            }
        }
    }
    // Two planets of one model are seen from different sides in one frame.
    const NiPoint3 before = air->GetData()->GetVertices()[0];
    // PreDisplay rewrites vertices, so the clone needs its own; shared ones would take on the view
    // from y = 300.
    const NiPointer<NiObject> other = air->Clone();
    static_cast<NiAtmosphere&>(*other).PreDisplay(*MakeCamera({0, 300, 0}));
    EXPECT_EQ(air->GetData()->GetVertices()[0], before);
}

} // namespace
