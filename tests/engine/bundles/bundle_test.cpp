/*
 * Checks the bundle cipher and the reading of enciphered zip bundles. The first tests hold
 * Transform against the openssl program and read an enciphered file from many positions. The
 * fixture's tests build on Transform undoing itself: Zip packs files and takes the cipher off, a
 * test may then damage the plain zip, and ReadAs puts the cipher back on, writes the file and asks
 * ReadFromBundle for one name. The next ReadAs overwrites that file.
 */
#include "engine/bundles/bundle.h"

#include <cstdio>
#include <fstream>
#include <gmock/gmock.h>
#include <numeric>

#include "engine/bundles/ab_encypt_stream.h"
#include "engine/io/files.h"
#include "tests/support/temporary_folder.h"

namespace engine {
namespace {

Bytes ToBytes(std::string_view text) {
    return {text.begin(), text.end()};
}

// Without waiting for the disk.
void Put(const std::string& path, ByteView content) {
    std::ofstream file(path, std::ios::binary);
    file.write(reinterpret_cast<const char*>(content.data()), std::ssize(content));
}

TEST(ABEncyptStream, GivesWhatAnyToolMakesOfTheKey) {
    constexpr uint32_t blocks = 700;  // the second byte of the number counts too
    std::string counters;
    for (uint32_t block = 0; block < blocks; ++block) {
        // A counter block is the first 12 bytes of the IV and then the block's number, lowest byte
        // first: block 699 is 0x2bb and ends in bb 02 00 00.
        counters += ABEncyptStream::IV.substr(0, 12);
        for (const uint32_t byte : {block, block >> 8, block >> 16, block >> 24}) {
            counters += static_cast<char>(byte & 255);
        }
    }
    const test::TemporaryFolder folder;
    Put(folder / "counters", AsBytes(counters));
    std::string key;
    // The key goes to openssl as hex. Without the cast a byte from 0x80 up could be a negative
    // char, which %02x prints as ffffff80 and the buffer cuts to ff.
    for (const char character : ABEncyptStream::Key) {
        char digits[3];
        std::snprintf(digits, sizeof digits, "%02x", static_cast<unsigned char>(character));
        key += digits;
    }
    // Padding would add a block of 16 bytes to the 11,200 of the masks, and the comparison would
    // fail on length.
    const std::string command = "openssl enc -aes-128-ecb -nopad -K " + key + " -in " +
                                (folder / "counters") + " -out " + (folder / "masks");
    ASSERT_EQ(std::system(command.c_str()), 0);

    // Transform combines data and masks by exclusive or, so zeros come out as the masks
    // themselves.
    Bytes zeros(blocks * 16);
    ABEncyptStream::Transform(zeros);
    EXPECT_EQ(zeros, ReadFile(folder / "masks"));
}

TEST(ABEncyptStream, ReadsFromAnyPlace) {
    const test::TemporaryFolder folder;
    Bytes plain(20'000);
    std::iota(plain.begin(), plain.end(), uint8_t{0});
    Bytes enciphered = plain;
    ABEncyptStream::Transform(enciphered);
    Put(folder / "file", enciphered);
    const auto stream = ABEncyptStream::CreateReadStream(folder / "file");
    ASSERT_TRUE(stream);
    EXPECT_EQ(stream->Length(), std::ssize(plain));
    // The reads start inside a block, take the whole file, start at the last byte of a block (8191
    // is 511 * 16 + 15), take one block exactly, cross the end, start at it and start beyond it.
    for (const auto& [position, count] :
         {std::pair{17, 1}, {0, 20'000}, {8191, 9000}, {16, 16}, {19'990, 100}, {20'000, 5}, {30'000, 5}}) {
        Bytes buffer(static_cast<size_t>(count));
        stream->Seek(position);
        // A read is cut at the end: from 19,990 only 10 of 100 bytes are there, and from 30,000
        // the difference of -10,000 becomes 0. The position then stays at 30,000, as a seek is not
        // cut.
        const int64_t there = std::clamp(20'000 - position, 0, count);
        ASSERT_EQ(stream->Read(buffer), there);
        EXPECT_EQ(stream->Position(), position + there);
        EXPECT_TRUE(
            std::equal(buffer.begin(), buffer.begin() + there, plain.begin() + std::min(position, 20'000)))
            << position;
    }
    EXPECT_FALSE(ABEncyptStream::CreateReadStream(folder / "nothing"));
}

struct BundleUntrusted : testing::Test {
    std::optional<Bytes> ReadAs(ByteView zip, const std::string& name) {
        Bytes bundle(zip.begin(), zip.end());
        ABEncyptStream::Transform(bundle);
        Put(folder / "bundle", bundle);
        return ReadFromBundle(folder / "bundle", name);
    }
    static Bytes Zip(const std::map<std::string, Bytes>& files) {
        Bytes bundle = PackBundle(files);
        ABEncyptStream::Transform(bundle);
        return bundle;
    }

    const test::TemporaryFolder folder;
};

TEST_F(BundleUntrusted, GivesItsFilesByName) {
    const std::map<std::string, Bytes> files = {{"hall/sky.png", Bytes(100'000, 7)},
                                                {"名.ogg", ToBytes("sound")},
                                                {"../escape", ToBytes("away")},
                                                {"empty", {}}};
    // Nothing that changes between two calls may go into a bundle.
    EXPECT_EQ(PackBundle(files), PackBundle(files));
    const Bytes zip = Zip(files);
    for (const auto& [name, content] : files) EXPECT_EQ(ReadAs(zip, name), content) << name;
    // A name has to match as a whole, with its folder.
    EXPECT_FALSE(ReadAs(zip, "sky.png"));
    EXPECT_FALSE(ReadFromBundle(folder / "none", "empty"));
    EXPECT_THAT(ListFiles(folder.Path()), testing::ElementsAre("bundle")) << "nothing is written by its name";
}

TEST_F(BundleUntrusted, DamageIsNeverTakenForContent) {
    const Bytes content = ToBytes("a text that goes on, and on, and on, and on");
    const Bytes zip = Zip({{"text", content}, {"other", ToBytes("x")}});
    // Even where the bytes of the text are still complete, a zip that lacks its last byte must
    // give nothing.
    for (size_t length = 0; length < zip.size(); ++length) {
        EXPECT_FALSE(ReadAs(ByteView(zip).first(length), "text")) << length;
    }
    for (size_t place = 0; place < zip.size(); ++place) {
        for (const int change : {1, 0x80, 0xff}) {
            Bytes damaged = zip;
            damaged[place] ^= static_cast<uint8_t>(change);
            const std::optional<Bytes> found = ReadAs(damaged, "text");
            // Damage may hit what does not matter to this entry, such as the content of the other
            // one, so the right content passes as well as none.
            EXPECT_TRUE(!found || *found == content) << place;
        }
    }
}

TEST_F(BundleUntrusted, ClaimsOfGreatLengthCostNothing) {
    Bytes zip = Zip({{"text", ToBytes("short")}});
    const auto entry = std::search(zip.begin(), zip.end(), std::begin("PK\1\2"), std::end("PK\1\2") - 1);
    ASSERT_NE(entry, zip.end());
    for (const uint8_t top : {0x0f, 0xf0}) {  // 250 MB, 4 GB
        // Four bytes at offset 24 of a central directory entry are the unpacked size. Equal bytes
        // read the same in either byte order: 0x0f0f0f0f is 252,645,135.
        std::fill_n(entry + 24, 4, top);
        EXPECT_FALSE(ReadAs(zip, "text"));
    }
}

}  // namespace
}  // namespace engine
