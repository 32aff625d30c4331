#pragma once

#include "engine/math/NiColor.h"
#include "engine/scene/NiAnimatable.h"

#include <cstdint>

class NiAVObject;
class NiImage;

// Base class of render state. A property is attached to a scene object and applies to its descendants; of each type the
// nearest one up the tree wins, and without one the defaults below apply. A changed field shows at the next draw.
// Attaching, replacing or removing a property shows after the object's next `UpdateProperties`.
//
// Most classes keep their switches in one word of flags, which model files and a few callers see as a whole.
class NiProperty : public NiAnimatable {
    NI_CLASS(NiProperty, NiAnimatable)

    enum Type {
        ALPHA,
        DITHER,
        FOG,
        MATERIAL,
        SPECULAR,
        TEXTURE_MODE,
        TEXTURE,
        WIREFRAME,
        Z_BUFFER,
        VERTEX_COLOR = 11,
        MULTI_TEXTURE = 13,
        HIGHLIGHT = 14,
        TYPES = 15
    };
    virtual Type GetType() const = 0;

    std::uint16_t GetFlags() const { return flags; }
    void SetFlags(std::uint16_t flags_) { flags = flags_; }

    // Several objects of a tree may share a property: it stays one in the copy.
    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const final;
    void Fields(NiStream& stream) override;

    void WakeUp() final; // wakes the objects that hold this property

protected:
    explicit NiProperty(std::uint16_t flags_ = 0) : flags(flags_) {}

    virtual NiProperty* New() const = 0;                   // one of the own class
    virtual void CopyFields(const NiProperty& /*same*/) {} // what the class has besides its flags

    template <int SHIFT, int WIDTH = 1> int Bits() const { return flags >> SHIFT & ((1 << WIDTH) - 1); }
    template <int SHIFT, int WIDTH = 1> void SetBits(int value)
    {
        constexpr int mask = ((1 << WIDTH) - 1) << SHIFT;
        flags = static_cast<std::uint16_t>((flags & ~mask) | (value << SHIFT & mask));
    }

private:
    friend class NiAVObject;

    std::uint16_t flags;
    std::vector<NiAVObject*> holders;
};

// The first line of a property class instead of NI_CLASS.
#define NI_PROPERTY(Self, TYPE_)                                                                                       \
    NI_CLASS(Self, NiProperty)                                                                                         \
    static constexpr Type TYPE = TYPE_;                                                                                \
    Type GetType() const override { return TYPE; }                                                                     \
    NiProperty* New() const override { return new Self; }

// Alpha blending: source colour * source factor + frame buffer * destination factor.
class NiAlphaProperty : public NiProperty {
    NI_PROPERTY(NiAlphaProperty, ALPHA)

    enum Factor {
        ALPHA_ONE,
        ALPHA_ZERO,
        ALPHA_SRCCOLOR,
        ALPHA_INVSRCCOLOR,
        ALPHA_DESTCOLOR,
        ALPHA_INVDESTCOLOR,
        ALPHA_SRCALPHA,
        ALPHA_INVSRCALPHA,
        ALPHA_DESTALPHA,
        ALPHA_INVDESTALPHA,
        ALPHA_SRCALPHASAT
    };

    NiAlphaProperty() : NiProperty(ALPHA_SRCALPHA << 1 | ALPHA_INVSRCALPHA << 5) {} // not blending
    NiAlphaProperty(Factor source, Factor destination) { SetBlend(true), SetFactors(source, destination); }

    bool GetBlend() const { return Bits<0>(); }
    Factor GetSource() const { return static_cast<Factor>(Bits<1, 4>()); }
    Factor GetDestination() const { return static_cast<Factor>(Bits<5, 4>()); }
    bool GetNoSorting() const { return Bits<13>(); } // drawn at once, in graph order, although it blends
    void SetBlend(bool on) { SetBits<0>(on); }
    void SetFactors(Factor source, Factor destination) { SetBits<1, 4>(source), SetBits<5, 4>(destination); }
    void SetNoSorting(bool on) { SetBits<13>(on); }

    // Bits 9 to 12, the alpha test, are kept for model files; nothing is ever tested.
};

class NiDitherProperty : public NiProperty { // kept for model files, without effect
    NI_PROPERTY(NiDitherProperty, DITHER)
};

// Fog grows linearly with the depth along the view direction and is full at the camera's fog end. It begins at the
// fraction `1 - depth` of that way: at depth 1 nearly at the eye.
class NiFogProperty : public NiProperty {
    NI_PROPERTY(NiFogProperty, FOG)

    NiFogProperty() = default; // no fog
    explicit NiFogProperty(const NiColor& color_, float depth_ = 1) : color(color_), depth(depth_) { SetFog(true); }

    bool GetFog() const { return Bits<1>(); }
    void SetFog(bool on) { SetBits<1>(on); }

    NiColor color;
    float depth = 1;
    std::int32_t function = 0; // 0 linear, the only one drawn

    void CopyFields(const NiProperty& same) override;
    void Fields(NiStream& stream) override;
};

class NiMaterialProperty : public NiProperty {
    NI_PROPERTY(NiMaterialProperty, MATERIAL)

    NiColor ambient{0.5f, 0.5f, 0.5f}, diffuse{0.5f, 0.5f, 0.5f}, specular, emissive;
    float shininess = 4;
    float alpha = 1;

    void CopyFields(const NiProperty& same) override;
    void Fields(NiStream& stream) override;
};

class NiSpecularProperty : public NiProperty { // kept for model files; see NiHighlightProperty
    NI_PROPERTY(NiSpecularProperty, SPECULAR)

    bool GetSpecular() const { return Bits<0>(); }
    void SetSpecular(bool on) { SetBits<0>(on); }
};

// Sampler state of the base texture, and how it is combined with the shape's colour.
class NiTextureModeProperty : public NiProperty {
    NI_PROPERTY(NiTextureModeProperty, TEXTURE_MODE)

    enum Apply { APPLY_MODULATE = 2, APPLY_HIGHLIGHT = 3 }; // 3 leaves the image's alpha out; 0, 1, 4 and 5 draw as 2
    enum Filter { FILTER_NEAREST, FILTER_BILERP, FILTER_TRILERP };
    enum Clamp { CLAMP_S_CLAMP_T, CLAMP_S_WRAP_T, WRAP_S_CLAMP_T, WRAP_S_WRAP_T };

    NiTextureModeProperty(Clamp clamp = WRAP_S_WRAP_T, Filter filter = FILTER_BILERP, Apply apply = APPLY_MODULATE)
    {
        SetClamp(clamp), SetFilter(filter), SetApply(apply);
    }

    Apply GetApply() const { return static_cast<Apply>(Bits<0, 3>()); }
    Filter GetFilter() const { return static_cast<Filter>(Bits<3, 3>()); }
    Clamp GetClamp() const { return static_cast<Clamp>(Bits<6, 2>()); }
    void SetApply(Apply apply) { SetBits<0, 3>(apply); }
    void SetFilter(Filter filter) { SetBits<3, 3>(filter); }
    void SetClamp(Clamp clamp) { SetBits<6, 2>(clamp); }

    std::int16_t m_sL = 0, m_sK = -75; // mip-map biases, kept for model files

    void CopyFields(const NiProperty& same) override;
    void Fields(NiStream& stream) override;
};

// The base image; none draws as white.
class NiTextureProperty : public NiProperty {
    NI_PROPERTY(NiTextureProperty, TEXTURE)

    explicit NiTextureProperty(NiImage* image = nullptr);
    ~NiTextureProperty() override;

    NiImage* GetImage() const { return image.Get(); }
    void SetImage(NiImage* image);

    void CopyFields(const NiProperty& same) override;
    void Fields(NiStream& stream) override;

private:
    NiPointer<NiImage> image;
};

class NiWireframeProperty : public NiProperty { // triangles as lines
    NI_PROPERTY(NiWireframeProperty, WIREFRAME)

    explicit NiWireframeProperty(bool on = false) { SetWireframe(on); }

    bool GetWireframe() const { return Bits<0>(); }
    void SetWireframe(bool on) { SetBits<0>(on); }
};

class NiZBufferProperty : public NiProperty {
    NI_PROPERTY(NiZBufferProperty, Z_BUFFER)

    explicit NiZBufferProperty(bool test = true, bool write = true) { SetTest(test), SetWrite(write); }

    bool GetTest() const { return Bits<0>(); }
    bool GetWrite() const { return Bits<1>(); }
    void SetTest(bool on) { SetBits<0>(on); }
    void SetWrite(bool on) { SetBits<1>(on); }
};

// What the colours of the vertices stand for, and whether lights shine on the shape.
class NiVertexColorProperty : public NiProperty {
    NI_PROPERTY(NiVertexColorProperty, VERTEX_COLOR)

    enum Source : std::int32_t { SOURCE_IGNORE, SOURCE_EMISSIVE, SOURCE_AMB_DIFF }; // 1, 2: alpha is the vertex's alone
    enum Lighting : std::int32_t { LIGHTING_E, LIGHTING_E_A_D };

    explicit NiVertexColorProperty(Source source_ = SOURCE_IGNORE, Lighting lighting_ = LIGHTING_E_A_D)
        : source(source_), lighting(lighting_)
    {}

    Source source;
    Lighting lighting;

    void CopyFields(const NiProperty& same) override;
    void Fields(NiStream& stream) override;
};

// Multitexturing: further texture maps of a shape, one per slot.
class NiMultiTextureProperty : public NiProperty {
    NI_PROPERTY(NiMultiTextureProperty, MULTI_TEXTURE)

    // Dark multiplies, glow adds its colour, glow alpha its colour times its alpha. Gloss multiplies the highlights.
    // Detail and decals are kept for model files.
    enum Slot { DARK, DETAIL, GLOSS, GLOW, GLOW_ALPHA, FIRST_DECAL, SLOTS = 9 };
    struct Map {
        NiPointer<NiImage> image; // an empty slot has none
        NiTextureModeProperty::Clamp clamp = NiTextureModeProperty::WRAP_S_WRAP_T;
        NiTextureModeProperty::Filter filter = NiTextureModeProperty::FILTER_BILERP;
        std::int32_t textureSet = 0; // texture coordinates to use; a set that the shape lacks counts as 0
        std::int16_t m_sL = 0, m_sK = -75;
    };

    NiMultiTextureProperty();
    ~NiMultiTextureProperty() override;

    Map maps[SLOTS];

    void CopyFields(const NiProperty& same) override;
    void Fields(NiStream& stream) override;
};

// Directional lights make highlights on shapes that have a gloss map. Model files know no such property.
class NiHighlightProperty : public NiProperty {
    NI_PROPERTY(NiHighlightProperty, HIGHLIGHT)

    explicit NiHighlightProperty(float strength_ = 0) : strength(strength_) {}

    float strength;
    static inline bool areShown = true; // a switch for all highlights

    void CopyFields(const NiProperty& same) override;
};
