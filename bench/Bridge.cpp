/*
 * Times what the bridge costs per frame: dimming a light map, changing a face's picture, bending
 * skins and updating a crewman. The last two use Crew, which moves into the game folder, loads
 * five figures and acts as the current game until it is destroyed. Benchmarks that depend on the
 * game's built data fail with a message when it is absent, and the others check at the end that
 * pixels, vertices or times have changed.
 */
#include "bench/Require.h"
#include "bench/RunningEvents.h"
#include "bridge/DimmableTextures.h"
#include "bridge/crew/CharacterClass.h"
#include "engine/animation/NiSkinController.h"
#include "engine/images/NiRawImageData.h"
#include "engine/meshes/NiTriShapeData.h"
#include "models/ModelTree.h"
#include "models/RKModelManager.h"
#include "world/sets/CurrentGame.h"
#include "world/sets/SetClass.h"

#include <filesystem>

namespace {

void RewriteLightMap(benchmark::State& state)
{
    constexpr int size = 256;
    NiRawImageData pixels(NiRawImageData::FORMAT_RGB, size, size);
    // The loop relies on four bytes per pixel and on rows without gaps, so that all 256 * 256 * 4
    // bytes can be reached from row 0. Values wrap at 256: byte 0 is 200, and byte 392 is 200 +
    // 56, which becomes 0.
    for (int i = 0; i < size * size * 4; ++i)
        pixels.GetRow(0)[i] = static_cast<std::uint8_t>(200 + i / 7);
    const NiPointer<NiNode> wall = new NiNode;
    NiPointer<NiImage>& image = GetOrAddMultiTexture(*wall).maps[NiMultiTextureProperty::DARK].image;
    image = NiImage::Create(std::move(pixels));
    // Made after the image is in place, as it works on the textures it finds under the wall.
    DimmableTextures textures(wall);
    const ColorRamp half = BuildBrightnessRamp(0.5f);
    for (auto _ : state)
        textures.RemapColor(half);
    // Half of 200 is 100 after any number of passes. This holds only if each remapping starts from
    // the original pixels; halving the last result would give 50 on the second pass.
    Require(state, image->GetPixels()[0] == 100, "the light map is as bright as before");
}
BENCHMARK(RewriteLightMap)->Unit(benchmark::kMicrosecond);

// Five of the game's own figures in a set, and a player for whom they live.
class Crew : CurrentGame {
public:
    static constexpr char HEAD_FOLDER[] = "data/Models/Characters/Heads/Kessimar/";

    Crew()
    {
        // The model paths are relative to the game folder. The former folder was already stored by
        // its member initializer, which runs before this body.
        std::filesystem::current_path(GAME_FOLDER);
        CurrentGame::Set(this);
        const char* body = "data/Models/Characters/Bodies/Austerby/AusterbyBody.NIF";
        g_kModelManager.LoadModel(body, "Bip01");
        for (const char* name : {"XO", "Helm", "Tactical", "Science", "Engineer"}) {
            CharacterClass* figure = CharacterClass::Create(body, (std::string(HEAD_FOLDER) + "Kessimar.NIF").c_str());
            figure->ReplaceBodyAndHead(nullptr, (std::string(HEAD_FOLDER) + "head.tga").c_str());
            set->AddObjectToSet(figure, name);
            // These are plain pointers to members of the set, valid until the destructor empties
            // it.
            figures.push_back(figure);
        }
    }
    ~Crew() override
    {
        // The figures are deleted while the game, the player and the models still exist. The
        // working folder is restored last.
        set->DeleteMembersAtOnce();
        CurrentGame::Set(nullptr);
        g_kModelManager.FreeAllModels();
        std::filesystem::current_path(formerFolder);
    }

    std::vector<CharacterClass*> figures;

private:
    ObjectClass* GetPlayer() const override { return player.get(); }

    const std::filesystem::path formerFolder = std::filesystem::current_path();
    // The order of these members matters: events run before the set and the player are made, and
    // stop after both are destroyed.
    const RunningEvents events;
    const std::unique_ptr<SetClass> set = std::make_unique<SetClass>();
    const std::unique_ptr<ObjectClass> player = std::make_unique<ObjectClass>();
};

void ShowFacialImage(benchmark::State& state)
{
    const std::string folder = std::string(GAME_FOLDER) + Crew::HEAD_FOLDER + "High/";
    const NiPointer<RKOverlayController> face = new RKOverlayController;
    const NiImage* texture = face->GetPixelData(nullptr, (folder + "head.tga").c_str());
    if (!texture || !face->AddImage("SpeakA", (folder + "speak_a.tga").c_str()))
        return Require(state, false, "the head's textures have not been built");
    // The overlay changes this texture's pixels in place, so the comparison at the end needs a
    // copy from before the loop.
    const std::vector<std::uint8_t> plain(texture->GetPixels().begin(), texture->GetPixels().end());
    for (auto _ : state) {
        face->Apply();
        face->SetImage("SpeakA");
        face->UpdateTarget();
    }
    Require(state, !std::ranges::equal(plain, texture->GetPixels()), "the mouth has not opened");
}
BENCHMARK(ShowFacialImage)->Unit(benchmark::kMicrosecond);

void SkinFiveFigures(benchmark::State& state)
{
    const Crew crew;
    std::vector<NiAVObject*> spines;
    std::vector<NiSkinController*> skins;
    for (const CharacterClass* figure : crew.figures)
        ForEachObject(figure->GetNiObject(), [&](NiAVObject& part) {
            if (auto* skin = part.FindController<NiSkinController>())
                skins.push_back(skin);
            if (part.GetName() == "Bip01 Spine1")
                spines.push_back(&part);
        });
    // Without skins the calls of back() below would be undefined, so the benchmark ends here with
    // a message.
    if (skins.empty())
        return Require(state, false, "the figures have not been built");

    // Turns the spines, passes the new transforms down to their children, and then asks for the
    // bent vertices, which must come last to reflect the new pose.
    const auto bend = [&](float angle) {
        for (NiAVObject* spine : spines) {
            spine->SetRotation(NiMatrix3::XRotation(angle));
            spine->Update(0);
        }
        for (NiSkinController* skin : skins)
            benchmark::DoNotOptimize(skin->GetBentData());
    };
    bend(0);
    const std::vector<NiPoint3> upright = skins.back()->GetBentData()->GetArrays().vertices;
    int step = 0;
    // Angles alternate between 0.3 and 0.2, so no pass repeats the pose before it and an unchanged
    // result cannot be reused. Both differ from the upright pose, so the check holds for odd and
    // even numbers of passes.
    for (auto _ : state)
        bend(step++ % 2 ? 0.2f : 0.3f);
    Require(state, skins.back()->GetBentData()->GetArrays().vertices != upright, "the skin has not moved");
}
BENCHMARK(SkinFiveFigures)->Unit(benchmark::kMicrosecond);

// With the small motions of the bones, and the world transforms of the whole skeleton.
void UpdateQuietCrewman(benchmark::State& state)
{
    const Crew crew;
    CharacterClass& figure = *crew.figures.front();
    float time = 1;
    // The assignments run from right to left: `time` advances by 1/64, the game clock takes that
    // value, and the figure is updated with it.
    for (auto _ : state)
        figure.Update(gameClock.gameTime = time += 1.0f / 64);
    Require(state, figure.GetNiObject() && figure.GetLastUpdateTime() == time, "the figure was not updated");
}
BENCHMARK(UpdateQuietCrewman)->Unit(benchmark::kMicrosecond);

} // namespace
