#pragma once

#include "ui/controls/RKIconPoly.h"

#include <memory>
#include <vector>

// The quads that one interface object shows, in the order in which they were made. Where nothing is to be seen an entry
// may be null.
class QuadList {
public:
    void Add(std::unique_ptr<RKIconPoly> quad) { quads.push_back(std::move(quad)); }
    void Release()
    {
        while (!quads.empty()) // from the last: then no other quad of the batch has to move
            quads.pop_back();
    }

    void Offset(NiPoint2 delta)
    {
        for (const auto& quad : quads)
            if (quad)
                quad->Offset(delta.x, delta.y);
    }
    void ClipTo(const RKRect& screenRect)
    {
        for (const auto& quad : quads)
            if (quad)
                quad->ClipTo(screenRect);
    }
    void SetColor(const NiColorA& color)
    {
        for (const auto& quad : quads)
            if (quad)
                quad->SetColor(color);
    }

    std::size_t GetCount() const { return quads.size(); }
    RKIconPoly* operator[](std::size_t i) const { return quads[i].get(); }

private:
    std::vector<std::unique_ptr<RKIconPoly>> quads;
};
