#include "screens/targeting/ReticleProjection.h"

#include "engine/scene/NiCamera.h"

#include <algorithm>
#include <cmath>

// The view screen keeps the height of the camera's view and widens it to its own shape, so its height scales both axes.
ReticleProjection::ReticleProjection(const Margins& margins, const NiViewport& port)
{
    const float portWidth = port.right - port.left, portHeight = port.top - port.bottom;
    const float width = margins.left + portWidth + margins.right, height = margins.top + portHeight + margins.bottom;
    center = {(width / 2 - margins.left) / portWidth, (height / 2 - margins.top) / portHeight};
    scale = {height / portWidth, height / portHeight};
    fullWidth = width / portWidth;
}

ReticleProjection::Point ReticleProjection::Project(const NiCamera& camera, const NiPoint3& point) const
{
    constexpr float leastDepth = 0.00001f, justOutside = 1.01f;
    const NiPoint3 way = point - camera.GetWorldLocation(); // The matrix alone loses digits far from the origin.
    const NiCamera::Matrix& matrix = camera.GetWorldToCamera();
    const auto row = [&](int i) { return way.x * matrix[i][0] + way.y * matrix[i][1] + way.z * matrix[i][2]; };

    const float depth = row(3);
    const bool isInFront = depth > leastDepth;
    NiPoint2 view{row(0), row(1)}; // -1 to 1 across the view, y upward
    if (isInFront)
        view = view * (1 / depth);
    else if (const float extent = std::max(std::abs(view.x), std::abs(view.y)); extent > leastDepth)
        view = view * (justOutside / extent);
    else
        view = {0, -justOutside};

    const NiViewport& port = camera.GetViewport();
    const float x = ((port.right - port.left) * view.x + port.right + port.left) / 2;
    const float y = ((port.top - port.bottom) * view.y + port.top + port.bottom) / 2;
    return {{center.x + scale.x * (x - 0.5f), center.y - scale.y * (y - 0.5f)}, isInFront};
}
