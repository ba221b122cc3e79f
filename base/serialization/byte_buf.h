#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/ordered_map.h"
#include "base/ordered_set.h"
#include "base/serialization/row.h"
#include "engine/core/bytes.h"
#include "engine/math/big_int.h"
#include "engine/math/fixed.h"
#include "engine/math/fixed_vector.h"

namespace tolvi {

class ByteBuf;

// A record writes its fields in order, says exactly how many bytes that takes, and reads them back:
//
//     void S2C_Item::write(ByteBuf& data) const { data.Write(id); data.Write(tags); }
//     int32_t S2C_Item::bit_length() const { return ByteBuf::GET_BIT_SIZE(id) + ByteBuf::GET_BIT_SIZE(tags);
//     } void S2C_Item::read(ByteBuf& data) { data.Read(id); data.Read(tags); }
template <class T>
concept IVOToBytes = requires(const T& record, ByteBuf& data) {
    record.write(data);
    record.bit_length();
};
template <class T>
concept IBytesToVO = requires(T& record, ByteBuf& data) {
    record.read(data);
};

// Bytes with a reader and a writer index, and the one encoding of everything that is sent or stored. It never
// grows: size first with GET_BIT_SIZE (which counts bytes), then write. Broken input throws engine::Error;
// a buffer is of no further use after that. For one thread at a time.
class ByteBuf {
  public:
    enum class Content { Copied, Borrowed };

    // Empty, with room for so many bytes.
    explicit ByteBuf(int32_t capacity);
    // Full. Borrowed bytes are read where they are, must outlive the buffer and cannot be written to.
    ByteBuf(engine::ByteView content, Content how);
    ByteBuf(ByteBuf&& other) noexcept;
    ByteBuf& operator=(ByteBuf&& other) noexcept;
    ~ByteBuf();

    int32_t ReadableBytes() const;
    int32_t MaxWritableBytes() const;
    int32_t ReaderIndex() const;
    int32_t WriterIndex() const;
    // These change nothing when the index would leave its place: reader <= writer <= capacity.
    ByteBuf& ReaderIndex(int32_t index);
    ByteBuf& WriterIndex(int32_t index);
    ByteBuf& SkipBytes(int32_t count);

    // All bytes from index 0 up to the capacity.
    engine::ByteView GetRaw() const;
    // The room behind the writer index, to receive into; then set the writer index.
    std::span<uint8_t> GetWritable();
    // A copy of the readable bytes.
    engine::Bytes GetSafeBytes() const;

    // Single bytes and blocks, without a length. Copying from a buffer moves its reader index.
    void WriteByte(uint8_t value);
    uint8_t ReadByte();  // 0 when nothing is left
    ByteBuf& WriteBytes(ByteBuf& source, int32_t count);
    ByteBuf& WriteBytes(ByteBuf& source, int32_t source_index, int32_t count);
    void WriteBytes(ByteBuf& source);
    void WriteBytes(engine::ByteView source);
    void WriteBytes(engine::ByteView source, int32_t offset, int32_t count);
    ByteBuf ReadRetainedSlice(int32_t count);

    // Least significant byte first, for segment headers. Reading answers 0 when too few bytes are left.
    void WriteIntLE(int32_t value);
    void WriteShortLE(int16_t value);
    int32_t ReadIntLE();
    int16_t ReadShortLE();

    // Write(value), Read(value) and GET_BIT_SIZE(value) take every type that a field may have:
    //   bool, int32_t, int64_t, float, Fixed, BigInt, std::string, Bytes,
    //   a record (never absent), Row<record> (may be absent),
    //   std::vector and std::vector<std::vector> of those and of FixedVec3, OrderedSet, OrderedMap.
    template <class T>
    void Write(const T& value);
    template <class T>
    void Read(T& value);
    template <class T>
    static int32_t GET_BIT_SIZE(const T& value);

    // The same by name, for code that reads values one by one.
    bool ReadBool();
    int32_t ReadInt32();
    int64_t ReadLong64();
    float ReadFloat();
    engine::Fixed ReadFP();
    std::string ReadString();
    engine::Bytes ReadByteArray();
    engine::BigInt ReadBigInteger();

    std::vector<int32_t> ReadInt32Array();
    std::vector<int64_t> ReadLong64Array();
    std::vector<float> ReadFloatArray();
    std::vector<engine::Fixed> ReadFPArray();
    std::vector<std::string> ReadStringArray();
    std::vector<engine::BigInt> ReadBigIntegerArray();
    OrderedSet<int32_t> ReadInt32Set();
    OrderedSet<std::string> ReadStringSet();
    std::vector<std::vector<int32_t>> ReadInt32AArray();
    std::vector<std::vector<engine::Fixed>> ReadFPAArray();
    std::vector<std::vector<float>> ReadFloatAArray();
    std::vector<std::vector<std::string>> ReadStringAArray();
    OrderedMap<int32_t, int32_t> ReadMapIIData();
    OrderedMap<int32_t, int64_t> ReadMapILData();
    OrderedMap<std::string, int32_t> ReadMapSIData();
    OrderedMap<int32_t, engine::BigInt> ReadMapIBIData();

    // T is a record, or Row<record>.
    template <class T>
    T ReadClassData();
    template <class T>
    std::vector<T> ReadClassArray();
    template <class T>
    std::vector<std::vector<T>> ReadClassAArray();
    template <class T>
    OrderedMap<int32_t, T> ReadMapICLASSData();
    template <class T>
    OrderedMap<std::string, T> ReadMapSCLASSData();
};

}  // namespace tolvi
