#pragma once

#include "effects/particles/TextureAnimManager.h"
#include "engine/meshes/NiTriShape.h"

#include <array>

// A batch of particles, drawn as textured squares that face the camera. Its owner edits the particles and then calls
// `MarkChanged`; the quads are rebuilt for each camera that sees the shape.
class TriShapeParticles : public NiTriShape {
    NI_CLASS(TriShapeParticles, NiTriShape)

    struct Particle {
        NiPoint3 center;
        float size = 1; // the length of a side
        NiColorA color = NiColorA::WHITE;
        TextureFrame frame = {};
        NiPoint3 extent = {}; // for streaks: from the start to the end
    };

    explicit TriShapeParticles(int capacity); // at most `Quads::MOST`

    int GetMaxParticles() const { return GetData()->GetVertexCount() / 4; }
    std::vector<Particle>& GetParticles() { return particles; } // those beyond the capacity are not drawn
    void SetDrawInReverse(bool on) { inReverse = on; }
    void MarkChanged(); // recomputes the bound

    void UpdateQuads(const NiCamera& camera);
    bool PreDisplay(NiCamera& camera) override;

protected:
    struct ViewAxes { // in model space
        NiPoint3 direction, up, right;
    };
    // Counter-clockwise from the lower left.
    virtual std::array<NiPoint3, 4> GetCorners(const Particle& particle, const ViewAxes& view) const;

private:
    std::vector<Particle> particles;
    bool inReverse = false;
};

// Draws each particle as a streak that starts at its centre and turns its flat side to the camera. Its size is the
// streak's width.
class TriShapeOrientedParticles : public TriShapeParticles {
    NI_CLASS(TriShapeOrientedParticles, TriShapeParticles)

    using TriShapeParticles::TriShapeParticles;

protected:
    std::array<NiPoint3, 4> GetCorners(const Particle& particle, const ViewAxes& view) const override;
};
