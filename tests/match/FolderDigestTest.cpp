/*
 * Checks a tree of folder checksums: the sum itself, the comparison of two trees after one has
 * gone through a stream, and the refusal of data nested too deeply.
 */
#include "match/FolderDigest.h"

#include "framework/streams/RKBufferStream.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

TEST(FolderDigest, ChecksumSkipsTheSecondWordAndRepeatsTheFirstByteOfTheRest)
{
    using namespace std::string_view_literals;
    EXPECT_EQ(FolderDigest::Checksum(""), 0u);
    // The suffix keeps the zero bytes, which would otherwise end the text. The word is 0x80000001,
    // and rotating it left by one gives 3.
    EXPECT_EQ(FolderDigest::Checksum("\1\0\0\x80"sv), 3u);
    EXPECT_EQ(FolderDigest::Checksum("\1\0\0\0skip\xFFx"sv), 8u); // 2, then twice: all bits flipped, and rotated
}

TEST(FolderDigest, FindsWhatDiffersAndWhatIsMissingAfterTheTrip)
{
    const FolderDigest ours{1,
                            {{10, 1, "same"}, {11, 1, "other"}, {12, 1, "lost"}},
                            {{2, {{13, 1, "deep/other"}}}, {3, {{14, 1, "gone/lost"}}}}};
    // Order differs and names are absent, so entries have to be matched by number. File 14 is here
    // too, but in folder 9 instead of 3, so it still counts as missing. What only this side has,
    // such as 99, is not reported.
    const FolderDigest sent{1, {{11, 2}, {10, 1}, {99, 1}}, {{9, {{14, 1}}}, {2, {{13, 2}}}}};
    char bytes[256];
    RKBufferStream out(bytes, sizeof bytes);
    sent.Write(out);

    // Each call reads the written bytes again into a fresh digest. Paths come out with a folder's
    // own files first, then its subfolders.
    const auto compare = [&](bool withMissing) {
        RKBufferStream in(bytes, out.GetPos());
        FolderDigest theirs;
        theirs.Read(in);
        std::vector<std::string> paths;
        ours.FindDifferences(theirs, withMissing, paths);
        return paths;
    };
    EXPECT_THAT(compare(false), ElementsAre("other", "deep/other"));
    EXPECT_THAT(compare(true), ElementsAre("other", "lost", "deep/other", "gone/lost"));
}

TEST(FolderDigest, RefusesEndlessNesting)
{
    std::string bytes;
    // Each level has no files and one subfolder. The length is given because the text starts with
    // zero bytes.
    for (int level = 0; level < 15000; ++level)
        bytes.append("\0\0\1name", 7);
    // An empty folder closes the chain, so the data is complete and only its depth of 15,000 is
    // left to object to.
    bytes.append(3, '\0');
    RKBufferStream in(bytes.data(), static_cast<std::int32_t>(bytes.size()));
    FolderDigest().Read(in);
    EXPECT_TRUE(in.GetError());
}

} // namespace
