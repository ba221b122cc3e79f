#include "base/utils.h"

#include <gtest/gtest.h>

#include "base/md5_utils.h"

namespace tolvi {
namespace {

TEST(UtilsUntrusted, GzipGoesRoundAndRefusesBrokenStreams) {
    for (const size_t size : {0, 1, 5'000, 1'000'000}) {
        engine::Bytes data(size);
        for (size_t i = 0; i < size; ++i) data[i] = static_cast<uint8_t>(i * i / 1000);
        const engine::Bytes packed = Utils::ByteArrayToGZip(data);
        EXPECT_EQ(Utils::GZipToByteArray(packed), data) << size;
        EXPECT_EQ(Utils::GZipToByteArray(packed, size), data) << size;
        if (size > 0) {
            EXPECT_FALSE(Utils::GZipToByteArray(packed, size - 1)) << size;
        }
        for (const size_t cut : {size_t{0}, packed.size() / 2, packed.size() - 1}) {
            EXPECT_FALSE(Utils::GZipToByteArray(engine::ByteView(packed).first(cut))) << size << ' ' << cut;
        }
    }
    EXPECT_FALSE(Utils::GZipToByteArray(engine::AsBytes("plain text")));
}

TEST(Utils, Md5AsText) {
    EXPECT_EQ(MD5Utils::hex_md5(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(MD5Utils::hex_md5("名"), "4f8ca95e7b8ed340400a6e2be1265287");
}

}  // namespace
}  // namespace tolvi
