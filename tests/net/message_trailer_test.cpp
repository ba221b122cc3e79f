/*
 * Checks the trailer appended to a message: an eight-byte stamp taken from the clock, then an MD5
 * digest of the message and that stamp.
 */
#include "net/message_trailer.h"

#include <gtest/gtest.h>

#include "base/serialization/byte_buf.h"

namespace tolvi {
namespace {

TEST(MessageTrailer, StampsRiseWhateverTheClockDoes) {
    MessageTrailer trailer;
    // The stamps fit the highest clock so far plus a count of the messages at it: 1000 gives 1001,
    // 1002 and 1003, then 1002 gives 1003, and 900 still counts as 1002 and gives 1004.
    const std::pair<int64_t, int64_t> clock_and_stamp[] = {
        {0, 1}, {1000, 1001}, {1000, 1002}, {1000, 1003}, {1002, 1003}, {900, 1004}, {2000, 2001},
    };
    for (const auto& [clock, stamp] : clock_and_stamp) {
        ByteBuf message(MessageTrailer::size);
        trailer.Append(message, clock);
        EXPECT_EQ(message.ReadLong64(), stamp);
    }
}

TEST(MessageTrailer, DigestsTheMessageAndItsStamp) {
    ByteBuf message(3 + MessageTrailer::size);
    message.WriteBytes(engine::AsBytes("abc"));
    // The first stamp is the clock plus one, hence the subtraction.
    MessageTrailer().Append(message, 0x0102030405060708 - 1);
    // printf 'abc\x01\x02\x03\x04\x05\x06\x07\x08' | md5sum
    const engine::Bytes expected = {'a',  'b',  'c',  1,    2,    3,    4,    5,    6,
                                    7,    8,    0x95, 0x08, 0x87, 0xfe, 0xbf, 0xc4, 0x33,
                                    0x83, 0xce, 0x6c, 0x6c, 0xb3, 0x53, 0xb6, 0xf6, 0xf9};
    EXPECT_EQ(message.GetSafeBytes(), expected);
    EXPECT_THROW(MessageTrailer().Append(message, 0), engine::Error);
}

}  // namespace
}  // namespace tolvi
