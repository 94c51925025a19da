/*
 * Reads bundles, single files that contain several named ones, from a sample written by hand byte
 * by byte. The sample has 42 bytes: a signature of 8, a count of 4, entries of 11 and 12 with
 * offset, size, length of the name and name, 2 zero bytes, and the contents from 37 (0x25) on.
 */
#include "runtime/files/bundle.h"

#include <gtest/gtest.h>

#include "support/temporary_folder.h"

namespace {

using std::string_literals::operator""s;

/// Two files, "ab" = "12345" and "c" = "", in a list that is not sorted.
const std::string kWhole = "BUNDLE1\n\x02\0\0\0"s + "\x2a\0\0\0\0\0\0\0\x01\0c"s +
                           "\x25\0\0\0\x05\0\0\0\x02\0"s + "ab"s + "\0\0\0\0"s.substr(0, 2) +
                           "12345"s;

TEST(Bundle, GivesItsFilesByName) {
    const TemporaryFolder folder;
    rt::write_file(folder / "two", kWhole);
    const auto bundle = rt::Bundle::open(folder / "two");
    ASSERT_TRUE(bundle);
    // The names come back sorted, though "c" is first in the list.
    EXPECT_EQ(bundle->names(), (std::vector<std::string>{"ab", "c"}));
    EXPECT_EQ(rt::as_text(bundle->read("ab").bytes), "12345");
    // An empty file is present and read successfully, unlike "a", which is only the beginning of a
    // name.
    EXPECT_TRUE(bundle->read("c"));
    EXPECT_FALSE(bundle->has("a"));
    EXPECT_EQ(bundle->read("a").outcome, rt::FileContent::Outcome::missing);
}

TEST(Bundle, DamagedBundlesNeverReturnTooMuch) {
    const TemporaryFolder folder;
    EXPECT_FALSE(rt::Bundle::open(folder / "none"));
    // Each shorter length has to be refused, even if only the last byte of "ab" is lacking.
    for (std::size_t length = 0; length < kWhole.size(); ++length) {
        rt::write_file(folder / "cut", kWhole.substr(0, length));
        EXPECT_FALSE(rt::Bundle::open(folder / "cut")) << length;
    }
    for (std::size_t at = 0; at < kWhole.size(); ++at) {
        std::string flipped = kWhole;
        flipped[at] = static_cast<char>(~flipped[at]);
        rt::write_file(folder / "flipped", flipped);
        const auto bundle = rt::Bundle::open(folder / "flipped");
        // A changed name or content may go unnoticed, so opening is allowed. But a size of 5 turns
        // into 250, and reading must not give more than the file holds.
        if (!bundle) continue;
        for (const std::string& name : bundle->names()) {
            EXPECT_LE(bundle->read(name).bytes.size(), kWhole.size());
        }
    }
}

}  // namespace
