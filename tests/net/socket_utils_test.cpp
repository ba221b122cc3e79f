#include "net/socket_utils.h"

#include <gtest/gtest.h>

#include "base/utils.h"
#include "engine/core/error.h"
#include "net/messages/battle_records.h"

namespace game {
namespace {

TEST(SocketUtilsUntrusted, ACompressedRecordIsWholeOrAnError) {
    S2C_FrameSupplement record{.current_frame = 4};
    for (int32_t i = 0; i < 5000; ++i) record.frames.push_back({.frame_index = i});
    tolvi::ByteBuf buffer(record.bit_length());
    record.write(buffer);
    const int32_t length = buffer.ReadableBytes();
    const engine::Bytes packed = tolvi::Utils::ByteArrayToGZip(buffer.GetRaw());
    const engine::Bytes half(packed.begin(), packed.begin() + static_cast<int64_t>(packed.size() / 2));

    EXPECT_EQ(SocketUtils::ReadClassDataByGzip<S2C_FrameSupplement>({length, packed}), record);
    const struct {
        const char* what;
        S2C_GzipCompressedData data;
    } cases[] = {
        {"more than it says", {length - 1, packed}},
        {"a negative length", {-1, packed}},
        {"two gigabytes", {0x7FFFFFFF, packed}},
        {"cut off", {length, half}},
        {"nothing", {length, {}}},
        {"no gzip", {4, {1, 2, 3, 4}}},
    };
    for (const auto& [what, data] : cases) {
        EXPECT_THROW(SocketUtils::ReadClassDataByGzip<S2C_FrameSupplement>(data), engine::Error) << what;
    }
}

}  // namespace
}  // namespace game
