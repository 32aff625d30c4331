/*
 * Exercises counted references, cloning and the registry of living addresses. Link has an owning
 * pointer, which cloning follows, and a plain one, which it only redirects. Cloning thus takes two
 * steps: CreateClone copies the chain and enters each copy in the map, then PostClone looks up the
 * plain links there.
 */
#include "engine/objects/LivingAddresses.h"
#include "engine/objects/NiCloneMap.h"
#include "engine/objects/NiExtraData.h"
#include "engine/objects/NiObject.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

class Link : public NiObject {
    NI_CLASS(Link, NiObject)

    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const override
    {
        NiPointer<Link> copy = new Link;
        // Without this entry, links to this object could not be turned to its copy.
        copies.Set(*this, *copy);
        if (next)
            copy->next = static_cast<Link*>(next->CreateClone(copies).Get());
        // The target may not have been copied yet, so the old address is kept until PostClone.
        copy->other = other;
        return copy;
    }
    void PostClone(const NiCloneMap& copies) override { other = copies.Replace(other); }

    NiPointer<Link> next;
    Link* other = nullptr;
};

TEST(NiObject, LivesUntilTheLastHolderLetsGo)
{
    // Other objects may be alive already, so only the difference counts.
    const int before = NiObject::GetLivingCount();
    NiPointer<NiObject> first = new Link;
    NiPointer<NiObject> second = first;
    EXPECT_EQ(first->GetRefCount(), 2);
    first = nullptr;
    EXPECT_EQ(NiObject::GetLivingCount(), before + 1);
    second = nullptr;
    EXPECT_EQ(NiObject::GetLivingCount(), before);
}

TEST(NiObject, CloneTurnsLinksInsideTheTreeToTheCopies)
{
    Link outside;
    NiPointer<Link> root = new Link;
    root->next = new Link;
    root->next->other = root;
    root->other = &outside;
    const NiPointer<NiObject> copy = root->Clone();
    const Link* copied = NiDynamicCast<Link>(copy.Get());
    ASSERT_TRUE(copied);
    EXPECT_NE(copied, root.Get());
    EXPECT_EQ(copied->next->other, copied);
    EXPECT_EQ(copied->other, &outside);
    EXPECT_FALSE((new NiExtraData)->Clone());
}

TEST(LivingAddresses, FindsExactlyWhatLives)
{
    std::vector<NiPointer<NiObject>> objects;
    std::vector<const void*> dead;
    for (int i = 0; i < 5000; ++i)
        objects.push_back(i % 2 ? static_cast<NiObject*>(new Link) : new NiExtraData);
    // Frees every third object, 0, 3, 6 and so on. No object is created between this and the
    // lookups, since a new one could take over a dead address.
    for (int i = 0; i < 5000; i += 3) {
        dead.push_back(objects[i]);
        objects[i] = nullptr;
    }
    for (const void* address : dead)
        EXPECT_FALSE(LivingAddresses::Find(address));
    for (const auto& object : objects)
        EXPECT_EQ(LivingAddresses::Find(object), object ? &object->GetRTTI() : nullptr);
}

} // namespace
