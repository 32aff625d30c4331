#pragma once

#include "engine/objects/NiRTTI.h"

#include <cstddef>
#include <functional>

// Knows at which addresses an object lives and of what class it is. Scripts hold objects by address in a text, so
// every address that comes back from one is looked up here before it is used. The roots of the counted and of the
// framework's objects enter themselves; whatever else scripts may hold does the same.
namespace LivingAddresses {

// Answers the class of what lives at the address: the object knows it, and the table need not be told when it changes
// while the object is being built.
using ClassOf = const NiRTTI* (*)(const void* address);

void Add(const void* address, ClassOf classOf);
void Remove(const void* address);
const NiRTTI* Find(const void* address); // null when nothing lives there
std::size_t Count();
void ForEach(const std::function<void(const void* address, const NiRTTI& type)>& visit); // in no order

} // namespace LivingAddresses
