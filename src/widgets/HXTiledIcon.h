#pragma once

#include "ui/controls/RKIcon.h"

// An icon whose texture repeats instead of stretching: in each direction either a fixed number of times, or as often as
// its natural size fits. It suits artwork that fills its whole texture. Changes show at the next layout.
class HXTiledIcon : public RKIcon {
    RK_CLASS(HXTiledIcon, RKIcon, CT_HX_TILED_ICON, Creatable{})

    enum Direction : std::int32_t { DIRECTION_X, DIRECTION_Y }; // any value but 0 counts as y
    enum Flags : std::uint32_t {
        TILE_X = 0x80000000,
        TILE_Y = 0x40000000,
        TILE_SIZE_X = 0x20000000, // the count follows from the icon's size
        TILE_SIZE_Y = 0x10000000,
    };

    explicit HXTiledIcon(std::int32_t id = 0) : RKIcon(id) {}
    HXTiledIcon(const char* iconGroup, std::int32_t iconNumber, const NiColorA* tint = nullptr)
        : RKIcon(iconGroup, iconNumber, tint)
    {}

    bool IsTiling(std::int32_t direction) const { return HasFlag(direction ? TILE_Y : TILE_X); }
    void SetTiling(std::int32_t direction, bool on) { SetFlag(direction ? TILE_Y : TILE_X, on); }
    bool IsTileSize(std::int32_t direction) const { return HasFlag(direction ? TILE_SIZE_Y : TILE_SIZE_X); }
    void SetTileSize(std::int32_t direction, bool on) { SetFlag(direction ? TILE_SIZE_Y : TILE_SIZE_X, on); }
    float GetTileNum(std::int32_t direction) const { return direction ? tileCount.y : tileCount.x; }
    void SetTileNum(std::int32_t direction, float count) { (direction ? tileCount.y : tileCount.x) = count; }

    void Layout() override;
    void Fields(Record& record) override;

private:
    NiPoint2 tileCount{1, 1};
};
