#pragma once

#include "engine/math/NiPoint2.h"

#include <algorithm>
#include <cstdint>

class Record;

// A rectangle of the interface, in fractions of the screen: x to the right, y downward. Nothing keeps width and height
// from being negative.
struct RKRect {
    static constexpr NiRTTI ms_RTTI{"RKRect", nullptr};

    enum Containment : std::int32_t { NOT_WITHIN_RECT, COMPLETELY_WITHIN_RECT, PARTIALLY_WITHIN_RECT };

    float left = 0, top = 0, width = 0, height = 0;

    constexpr RKRect() = default;
    constexpr RKRect(float left_, float top_, float width_, float height_)
        : left(left_), top(top_), width(width_), height(height_)
    {}

    void Set(float left_, float top_, float width_, float height_) { *this = {left_, top_, width_, height_}; }
    void Clear() { *this = {}; }

    float GetLeft() const { return left; }
    float GetTop() const { return top; }
    float GetWidth() const { return width; }
    float GetHeight() const { return height; }
    float GetRight() const { return left + width; }
    float GetBottom() const { return top + height; }
    NiPoint2 GetPosition() const { return {left, top}; }

    void SetLeft(float x) { left = x; } // moves it
    void SetTop(float y) { top = y; }
    void SetWidth(float newWidth) { width = newWidth; }
    void SetHeight(float newHeight) { height = newHeight; }
    void SetRight(float x) { width = x - left; } // stretches it
    void SetBottom(float y) { height = y - top; }
    void SetPosition(NiPoint2 point) { left = point.x, top = point.y; }

    bool IsEmpty() const { return !(width < 0 || width > 0) || !(height < 0 || height > 0); }
    bool IsClear() const { return *this == RKRect(); }

    // All edges belong to it, but nothing lies in an empty one.
    bool IsWithin(float x, float y) const;
    // Whether they share more than an edge.
    bool DoesIntersect(const RKRect& other) const
    {
        return GetRight() > other.left && GetBottom() > other.top && other.GetRight() > left && other.GetBottom() > top;
    }
    // How much of the other one's corners lies in this one.
    Containment GetContainment(const RKRect& other) const;
    // What both cover; all zero when that is nothing.
    void ClipTo(const RKRect& other)
    {
        if (!DoesIntersect(other)) {
            Clear();
            return;
        }
        if (left < other.left)
            width -= other.left - left, left = other.left;
        if (top < other.top)
            height -= other.top - top, top = other.top;
        width = std::min(width, other.GetRight() - left);
        height = std::min(height, other.GetBottom() - top);
    }

    void Fields(Record& record);

    friend constexpr bool operator==(const RKRect&, const RKRect&) = default;
    friend constexpr RKRect operator+(const RKRect& r, NiPoint2 p)
    {
        return {r.left + p.x, r.top + p.y, r.width, r.height};
    }
    friend constexpr RKRect operator-(const RKRect& r, NiPoint2 p)
    {
        return {r.left - p.x, r.top - p.y, r.width, r.height};
    }
};
