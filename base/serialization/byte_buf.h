#pragma once

#include <bit>
#include <concepts>
#include <cstdint>
#include <cstring>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/ordered_map.h"
#include "base/ordered_set.h"
#include "base/serialization/row.h"
#include "engine/core/bytes.h"
#include "engine/core/error.h"
#include "engine/math/big_int.h"
#include "engine/math/fixed.h"
#include "engine/math/fixed_vector.h"

namespace tolvi {

class ByteBuf;

// Numbers travel with their most significant byte first.
inline bool BigEndian(bool value) {
    return value;
}
inline uint32_t BigEndian(uint32_t value) {
    return __builtin_bswap32(value);
}
inline uint64_t BigEndian(uint64_t value) {
    return __builtin_bswap64(value);
}

// A record writes its fields in order, says exactly how many bytes that takes, and reads them back into a
// fresh record. For the fields `id` and `tags`:
//
//     write:       buffer.Write(id); buffer.Write(tags);
//     bit_length:  return ByteBuf::GET_BIT_SIZE(id) + ByteBuf::GET_BIT_SIZE(tags);
//     read:        buffer.Read(id); buffer.Read(tags);
template <class T>
concept IVOToBytes = requires(const T& record, ByteBuf& data) {
    record.write(data);
    record.bit_length();
};
template <class T>
concept IBytesToVO = requires(T& record, ByteBuf& data) {
    record.read(data);
};

// Arrays of these are copied as a whole.
template <class T>
concept WireNumber = std::same_as<T, int32_t> || std::same_as<T, int64_t> || std::same_as<T, float> ||
    std::same_as<T, engine::Fixed> || std::same_as<T, engine::FixedVec3>;

// Bytes with a reader and a writer index, and the one encoding of everything that is sent or stored. It never
// grows: size first with GET_BIT_SIZE (which counts bytes), then write. Broken input throws engine::Error;
// after that a buffer is of no further use. For one thread at a time.
class ByteBuf {
  public:
    enum class Content { Copied, Borrowed };

    // Empty, with room for so many bytes.
    explicit ByteBuf(int32_t capacity);
    // Full. Borrowed bytes are read where they are, must outlive the buffer and are never written to.
    ByteBuf(engine::ByteView content, Content how);
    ~ByteBuf();
    ByteBuf(ByteBuf&& other) noexcept { Swap(other); }
    ByteBuf& operator=(ByteBuf&& other) noexcept {
        ByteBuf taken(std::move(other));
        Swap(taken);
        return *this;
    }

    int32_t ReadableBytes() const { return static_cast<int32_t>(writer_index_ - reader_index_); }
    int32_t MaxWritableBytes() const { return static_cast<int32_t>(size_ - writer_index_); }
    int32_t ReaderIndex() const { return static_cast<int32_t>(reader_index_); }
    int32_t WriterIndex() const { return static_cast<int32_t>(writer_index_); }
    // These change nothing when an index would leave its place: reader <= writer <= capacity.
    ByteBuf& ReaderIndex(int32_t index);
    ByteBuf& WriterIndex(int32_t index);
    ByteBuf& SkipBytes(int32_t count);

    // What has been written, from index 0, whether read or not.
    engine::ByteView GetRaw() const { return {data_, static_cast<size_t>(writer_index_)}; }
    // The room behind the writer index, to receive into. Then set the writer index.
    std::span<uint8_t> GetWritable();
    // A copy of the readable bytes.
    engine::Bytes GetSafeBytes() const;

    // Single bytes, and blocks without a length. Copying out of a buffer moves its reader index by the count.
    void WriteByte(uint8_t value) { *Append(1) = value; }
    uint8_t ReadByte() { return reader_index_ >= writer_index_ ? uint8_t{0} : *Take(1); }  // 0 at the end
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

    // Write, GET_BIT_SIZE and Read take whatever a field may be: these values, records, rows of records,
    // and arrays, arrays of arrays, sets and maps of them.
    void Write(std::same_as<bool> auto value) { Store(value); }
    void Write(int32_t value) { Store(static_cast<uint32_t>(value)); }
    void Write(int64_t value) { Store(static_cast<uint64_t>(value)); }
    void Write(float value) { Store(std::bit_cast<uint32_t>(value)); }
    void Write(engine::Fixed value) { Write(value.Raw()); }
    void Write(std::string_view text);
    void Write(const engine::BigInt& value);
    void Write(const engine::Bytes& bytes);

    static constexpr int32_t GET_BIT_SIZE(std::same_as<bool> auto) { return 1; }
    static constexpr int32_t GET_BIT_SIZE(int32_t) { return 4; }
    static constexpr int32_t GET_BIT_SIZE(int64_t) { return 8; }
    static constexpr int32_t GET_BIT_SIZE(float) { return 4; }
    static constexpr int32_t GET_BIT_SIZE(engine::Fixed) { return 8; }
    static constexpr int32_t GET_BIT_SIZE(std::string_view text) {
        return 4 + static_cast<int32_t>((text.size() + 2) / 3 * 4);
    }
    static int32_t GET_BIT_SIZE(const engine::BigInt& value);
    static int32_t GET_BIT_SIZE(const engine::Bytes& bytes) { return 4 + static_cast<int32_t>(bytes.size()); }

    void Read(bool& value) { value = ReadBool(); }
    void Read(int32_t& value) { value = ReadInt32(); }
    void Read(int64_t& value) { value = ReadLong64(); }
    void Read(float& value) { value = ReadFloat(); }
    void Read(engine::Fixed& value) { value = ReadFP(); }
    void Read(std::string& text);
    void Read(engine::BigInt& value);
    void Read(engine::Bytes& bytes);

    // A record, which is never absent.
    template <IVOToBytes T>
    void Write(const T& record) {
        Write(present);
        record.write(*this);
    }
    template <IVOToBytes T>
    static int32_t GET_BIT_SIZE(const T& record) {
        return 1 + record.bit_length();
    }
    template <IBytesToVO T>
    void Read(T& record) {
        if (ReadBool() == absent) return;
        Enter();
        record.read(*this);
        Leave();
    }

    // Records that may be absent.
    template <class T>
    void Write(const Row<T>& row) {
        WriteRow(row.Any(), RecordOf<T>::Write);
    }
    template <class T>
    static int32_t GET_BIT_SIZE(const Row<T>& row) {
        return RowSize(row.Any(), RecordOf<T>::Size);
    }
    template <class T>
    void Read(Row<T>& row) {
        ReadRow(row.Any(), RowOf<T>::type, RecordOf<T>::Read);
    }
    template <class T>
    void Write(const Rows<T>& rows) {
        WriteRows(rows.Any(), RecordOf<T>::Write);
    }
    template <class T>
    static int32_t GET_BIT_SIZE(const Rows<T>& rows) {
        return RowsSize(rows.Any(), RecordOf<T>::Size);
    }
    template <class T>
    void Read(Rows<T>& rows) {
        ReadRows(rows.Any(), RowOf<T>::type, RecordOf<T>::Read);
    }
    template <class K, class T>
    void Write(const RowMap<K, T>& map) {
        Write(map.Keys());
        WriteRows(map.Any(), RecordOf<T>::Write);
    }
    template <class K, class T>
    static int32_t GET_BIT_SIZE(const RowMap<K, T>& map) {
        return GET_BIT_SIZE(map.Keys()) + RowsSize(map.Any(), RecordOf<T>::Size);
    }
    template <class K, class T>
    void Read(RowMap<K, T>& map) {
        OrderedSet<K> keys;
        ReadKeys(keys);
        AnyRows rows;
        ReadRows(rows, RowOf<T>::type, RecordOf<T>::Read);
        rows.resize(CheckValues(keys.Count(), rows.size()));
        const auto parts = map.Open();
        *parts.keys = std::move(keys);
        *parts.values = std::move(rows);
    }

    template <class T>
    void Write(const std::vector<T>& list) {
        Write(static_cast<int32_t>(list.size()));
        if constexpr (WireNumber<T>) {
            WriteNumbers(list.data(), list.size() * sizeof(T), number_size<T>);
        } else {
            const T* item = list.data();
            for (size_t left = list.size(); left > 0; --left) Write(*item++);
        }
    }
    template <class T>
    static int32_t GET_BIT_SIZE(const std::vector<T>& list) {
        if constexpr (WireNumber<T>) {
            return 4 + static_cast<int32_t>(list.size() * sizeof(T));
        } else {
            int32_t size = 4;
            const T* item = list.data();
            for (size_t left = list.size(); left > 0; --left) size += GET_BIT_SIZE(*item++);
            return size;
        }
    }
    template <class T>
    void Read(std::vector<T>& list) {
        // Costs less to compile than resize(). A record may be its flag alone.
        std::vector<T>(ReadCount(WireNumber<T> ? sizeof(T) : 1, sizeof(T))).swap(list);
        if constexpr (WireNumber<T>) {
            ReadNumbers(list.data(), list.size() * sizeof(T), number_size<T>);
        } else {
            T* item = list.data();
            for (size_t left = list.size(); left > 0; --left) Read(*item++);
        }
    }

    template <class T>
    void Write(const OrderedSet<T>& set) {
        Write(set.Items());
    }
    template <class T>
    static int32_t GET_BIT_SIZE(const OrderedSet<T>& set) {
        return GET_BIT_SIZE(set.Items());
    }
    template <class T>
    void Read(OrderedSet<T>& set) {
        set.Clear();
        const int32_t count = ReadInt32();
        for (int32_t i = 0; i < count; ++i) set.Add(ReadNew<T>());
    }

    // All keys, then all values.
    template <class K, class V>
    void Write(const OrderedMap<K, V>& map) {
        Write(map.Keys());
        Write(map.Values());
    }
    template <class K, class V>
    static int32_t GET_BIT_SIZE(const OrderedMap<K, V>& map) {
        return GET_BIT_SIZE(map.Keys()) + GET_BIT_SIZE(map.Values());
    }
    template <class K, class V>
    void Read(OrderedMap<K, V>& map) {
        OrderedSet<K> keys;
        ReadKeys(keys);
        std::vector<V> values;
        Read(values);
        const size_t count = CheckValues(keys.Count(), values.size());
        while (values.size() > count) values.pop_back();
        map.Assign(std::move(keys), std::move(values));
    }

    // The same by name, for those who read without a field to fill.
    bool ReadBool() { return ReadByte() == 1; }
    int32_t ReadInt32() { return static_cast<int32_t>(Load<uint32_t>()); }
    int64_t ReadLong64() { return static_cast<int64_t>(Load<uint64_t>()); }
    float ReadFloat() { return std::bit_cast<float>(Load<uint32_t>()); }
    engine::Fixed ReadFP() { return engine::Fixed::FromRaw(ReadLong64()); }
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

    // T is a record or Row<record>.
    template <class T>
    T ReadClassData() {
        return ReadNew<T>();
    }
    template <class T>
    std::vector<T> ReadClassArray() {
        return ReadNew<std::vector<T>>();
    }
    template <class T>
    std::vector<std::vector<T>> ReadClassAArray() {
        return ReadNew<std::vector<std::vector<T>>>();
    }
    template <class T>
    OrderedMap<int32_t, T> ReadMapICLASSData() {
        return ReadNew<OrderedMap<int32_t, T>>();
    }
    template <class T>
    OrderedMap<std::string, T> ReadMapSCLASSData() {
        return ReadNew<OrderedMap<std::string, T>>();
    }

  private:
    // The byte in front of a record. Any number but 1 means present, too.
    static constexpr bool present = false;
    static constexpr bool absent = true;

    // What a vector is made of, as far as the numbers in it go: points are three each.
    template <WireNumber T>
    static constexpr size_t number_size = sizeof(T) == 4 ? 4 : 8;

    template <class T>
    T ReadNew() {
        T value{};
        Read(value);
        return value;
    }

    uint8_t* Append(int64_t count) {
        if (count > writable_end_ - writer_index_) ThrowFull(count);
        return storage_.get() + std::exchange(writer_index_, writer_index_ + count);
    }
    const uint8_t* Take(int64_t count) {
        if (reader_index_ < 0 || count > writer_index_ - reader_index_) ThrowEnd(count);
        return data_ + std::exchange(reader_index_, reader_index_ + count);
    }
    // Stored as a whole number. Behind a mere byte, which may be part of anything, the compiler would have to
    // fetch this buffer's own fields again, and that costs more than all the rest.
    template <class Word>
    void Store(Word value) {
        struct [[gnu::packed]] Unaligned {
            Word value;
        };
        reinterpret_cast<Unaligned*>(Append(sizeof value))->value = BigEndian(value);
    }
    template <class Word>
    Word Load() {
        Word value;
        std::memcpy(&value, Take(sizeof value), sizeof value);
        return BigEndian(value);
    }
    // The count of an array. Refuses more items than the bytes left can hold, and than honest bytes would ask
    // memory for, so that they can be allocated at once.
    size_t ReadCount(size_t smallest_size, size_t size_in_memory);
    // A length, and the bytes behind it, which are not passed yet.
    engine::ByteView PeekRun(engine::ErrorKind when_negative);
    void CopyIn(const uint8_t* bytes, size_t count);
    void WriteNumbers(const void* numbers, size_t size, size_t number_size);
    void ReadNumbers(void* numbers, size_t size, size_t number_size);

    // Keys of a map: none may repeat.
    void ReadKeys(OrderedSet<int32_t>& keys);
    void ReadKeys(OrderedSet<std::string>& keys);
    // Values without a key are dropped: answers how many stay.
    static size_t CheckValues(size_t keys, size_t values);

    // A record's own functions, for code that does not know its type.
    template <class T>
    struct RecordOf {
        static void Write(const void* record, ByteBuf& buffer) {
            static_cast<const T*>(record)->write(buffer);
        }
        static int32_t Size(const void* record) { return static_cast<const T*>(record)->bit_length(); }
        static void Read(void* record, ByteBuf& buffer) { static_cast<T*>(record)->read(buffer); }
    };
    using WriteRecord = void(const void* record, ByteBuf& buffer);
    using RecordSize = int32_t(const void* record);
    using ReadRecord = void(void* record, ByteBuf& buffer);
    void WriteRow(const AnyRow& row, WriteRecord* write);
    void WriteRows(const AnyRows& rows, WriteRecord* write);
    static int32_t RowSize(const AnyRow& row, RecordSize* size);
    static int32_t RowsSize(const AnyRows& rows, RecordSize* size);
    void ReadRow(AnyRow& row, const AnyRow::Type& type, ReadRecord* read);
    void ReadRows(AnyRows& rows, const AnyRow::Type& type, ReadRecord* read);

    // Around the fields of each nested record.
    void Enter() {
        if (++depth_ > 64) ThrowTooDeep();
    }
    void Leave() { --depth_; }

    void Swap(ByteBuf& other) noexcept;

    [[noreturn]] void ThrowFull(int64_t count) const;
    [[noreturn]] void ThrowEnd(int64_t count) const;
    [[noreturn]] void ThrowLength(int32_t length, engine::ErrorKind when_negative) const;
    [[noreturn]] static void ThrowTooDeep();

    std::unique_ptr<uint8_t[]> storage_;  // none when the bytes are borrowed
    const uint8_t* data_ = nullptr;
    // In 64 bits, so that no sum of them overflows.
    int64_t size_ = 0;
    int64_t writable_end_ = 0;  // the size, or 0 when the bytes are borrowed
    int64_t reader_index_ = 0;
    int64_t writer_index_ = 0;
    int32_t depth_ = 0;     // of the records that are being read
    size_t in_memory_ = 0;  // bytes that all arrays read so far take
};

}  // namespace tolvi
