#pragma once

#include "platform/files/File.h"
#include "tests/engine/Allocations.h"

#include <gtest/gtest.h>

#include <string>

// Writes a file cut off at every length, then with each byte changed in three ways, and has each one read. `read`
// returns the reader's message: one sentence that names the file, or nothing when the file still makes sense. No block
// of memory may be larger than `most` bytes.
template <class Read>
void ReadDamaged(const std::string& fileName, const std::string& sound, std::size_t most, Read read)
{
    const auto tryOne = [&](const std::string& bytes, const char* how, std::size_t where) {
        DeleteFile(fileName); // replacing would wait for the disk each time
        ASSERT_TRUE(ReplaceFile(fileName, bytes));
        const Allocations allocations;
        const std::string sentence = read();
        EXPECT_LE(allocations.Largest(), most) << how << ' ' << where;
        if (!sentence.empty()) {
            EXPECT_NE(sentence.find('"' + fileName + '"'), std::string::npos) << sentence;
            EXPECT_EQ(sentence.find('\n'), std::string::npos) << sentence;
            EXPECT_EQ(sentence.back(), '.') << sentence;
        }
    };
    for (std::size_t length = 0; length < sound.size(); ++length)
        tryOne(sound.substr(0, length), "cut off at", length);
    for (std::size_t i = 0; i < sound.size(); ++i)
        for (int change : {0x01, 0x80, 0xFF}) {
            std::string changed = sound;
            changed[i] = static_cast<char>(changed[i] ^ change);
            tryOne(changed, "changed at", i);
        }
    ASSERT_TRUE(ReplaceFile(fileName, sound));
    EXPECT_EQ(read(), "");
}
