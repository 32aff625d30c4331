/*
 * Keeps a face's named targets, the images shown on each and a table of phonemes by key. Playing a
 * phoneme creates an action, which comes back through `Apply`: a texture target gets an image, an
 * animated node an animation. Image changes only edit a target's list; `Refresh` then redraws the
 * textures from those lists.
 */
#include "framework/faces/RKPhonemeGenerator.h"

#include "framework/actions/RKAnimAction.h"
#include "framework/faces/FaceTexture.h"
#include "framework/faces/RKOverlayAction.h"
#include "framework/faces/RKPhonemeAction.h"

#include <algorithm>

// -- The face ---------------------------------------------------------------------------------------------------------

RKPhonemeGenerator::Target* RKPhonemeGenerator::FindTarget(std::string_view name)
{
    const auto found = std::find_if(targets.begin(), targets.end(), [name](const Target& t) { return t.name == name; });
    return found == targets.end() ? nullptr : &*found;
}

void RKPhonemeGenerator::AddTarget(NiObject* node, const char* name)
{
    // The first node under a name keeps it; later ones are ignored.
    if (node && name && !FindTarget(name))
        targets.push_back({name, node, {}, {}});
}

NiObject* RKPhonemeGenerator::GetTargetNode(std::string_view name)
{
    const Target* target = FindTarget(name);
    // The target's own reference counts as one, so at a count of 1 nobody else holds the node and
    // it is treated as gone.
    return target && target->node->GetRefCount() > 1 ? target->node.Get() : nullptr;
}

void RKPhonemeGenerator::AddImageGroup(std::string_view name, const char* group)
{
    Target* target = FindTarget(name);
    if (target && group && std::find(target->groups.begin(), target->groups.end(), group) == target->groups.end())
        target->groups.push_back(group);
}

void RKPhonemeGenerator::RemoveImageGroup(std::string_view name, std::string_view group)
{
    if (Target* target = FindTarget(name))
        std::erase(target->groups, group);
}

// An image belongs to the first group whose text occurs in its name, and it replaces the image of
// that group that is already shown. With a group "mouth", showing "mouth_b" removes "mouth_a".
void RKPhonemeGenerator::ShowImage(std::string_view name, const char* image)
{
    Target* target = FindTarget(name);
    if (!target || !image)
        return;
    const auto has = [](std::string_view text, std::string_view part) {
        return text.find(part) != std::string_view::npos;
    };
    const std::vector<std::string>& groups = target->groups;
    std::vector<std::string>& images = target->images;
    const auto group = std::find_if(groups.begin(), groups.end(), [&](const std::string& g) { return has(image, g); });
    if (group != groups.end()) {
        const auto other =
            std::find_if(images.begin(), images.end(), [&](const std::string& i) { return has(i, *group); });
        // Erases by a copy, since a reference into the list would change while the elements move
        // up.
        if (other != images.end())
            std::erase(images, std::string(*other));
    }
    // The bare group name only clears the group: "mouth" removes "mouth_a" and adds nothing.
    if (group == groups.end() || *group != image)
        images.push_back(image);
    Refresh();
}

void RKPhonemeGenerator::HideImage(std::string_view name, std::string_view image)
{
    Target* target = FindTarget(name);
    if (target && std::erase(target->images, image) > 0)
        Refresh();
}

std::vector<std::string> RKPhonemeGenerator::GetShownImages(std::string_view name)
{
    const Target* target = FindTarget(name);
    return target && areOverlaysEnabled ? target->images : std::vector<std::string>();
}

void RKPhonemeGenerator::SetOverlaysEnabled(bool on)
{
    const bool wasOff = !std::exchange(areOverlaysEnabled, on);
    // Changes made while overlays were off are in the lists but were not drawn, so they are drawn
    // now.
    if (on && wasOff)
        Refresh();
}

void RKPhonemeGenerator::Refresh()
{
    if (!areOverlaysEnabled)
        return;
    for (const Target& target : targets)
        if (auto* texture = NiDynamicCast<FaceTexture>(target.node)) {
            // Starts from the plain texture, because hidden images are merely absent from the
            // list. The others are written in the order they were shown.
            texture->Apply();
            for (const std::string& image : target.images)
                texture->SetImage(image.c_str());
            texture->UpdateTarget();
        }
}

void RKPhonemeGenerator::Apply(std::string_view target, const char* value, float duration)
{
    constexpr float shortest = 0.05f; // seconds, of an animation
    NiObject* node = GetTargetNode(target);
    if (NiDynamicCast<FaceTexture>(node)) {
        // With a duration the image goes when its action is destroyed; without one it stays until
        // it is hidden or another of its group replaces it.
        if (duration > 0)
            (new RKOverlayAction(this, target, value, duration))->Play();
        else
            ShowImage(target, value);
    } else if (auto* model = NiDynamicCast<AnimatedNode>(node)) {
        auto* move = new RKAnimAction(model, value, false, false, false, false);
        // Only zero or less is replaced: 0 becomes 0.05, while 0.02 stays.
        move->SetDuration(duration > 0 ? duration : shortest);
        move->Play();
    }
}

// -- What it can show -------------------------------------------------------------------------------------------------

std::int32_t RKPhonemeGenerator::AddEntry(RKPhoneme phoneme)
{
    entries.insert_or_assign(nextKey, std::move(phoneme));
    return nextKey++;
}

std::int32_t RKPhonemeGenerator::CreateEntry(const char* target, const char* value, float duration)
{
    RKPhoneme phoneme;
    phoneme.AddPart(target, value);
    // Set after the part is added, as `AddPart` may only raise it and would not take over a given
    // value.
    phoneme.duration = duration;
    return AddEntry(std::move(phoneme));
}

const RKPhoneme* RKPhonemeGenerator::GetEntry(std::int32_t key) const
{
    const auto found = entries.find(key);
    return found == entries.end() ? nullptr : &found->second;
}

// The action clones the phoneme, so the reference is needed only during this call.
void RKPhonemeGenerator::PlayPhoneme(const RKPhoneme& phoneme) { (new RKPhonemeAction(this, phoneme))->Play(); }

void RKPhonemeGenerator::PlayPhonemeByKey(std::int32_t key)
{
    if (const RKPhoneme* phoneme = GetEntry(key))
        PlayPhoneme(*phoneme);
}
