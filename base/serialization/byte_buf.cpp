/*
 * Encodes values into one block of bytes of fixed size and reads them back, most significant byte
 * first except for the LE methods. Writes claim their room through Append and most reads pass
 * through Take, which check the bounds and move the writer or reader index. Arrays are a count and
 * then their items, while texts, big integers and byte arrays are a length and then a run of
 * bytes. Counts and lengths read from the input are checked before memory is taken for them. Rows
 * of any record type share one code path, which reaches the record through function pointers. The
 * size functions must agree byte for byte with the writers, because a buffer cannot grow.
 */
#include "base/serialization/byte_buf.h"

#include <bit>

#include "base/serialization/base64_utils.h"
#include "engine/core/error.h"
#include "engine/core/text.h"

namespace tolvi {

using engine::Concat;
using engine::ErrorKind;
using engine::Throw;

// BigEndian swaps unconditionally and the LE methods copy memory as it stands, so both are right
// only on a little-endian machine.
static_assert(std::endian::native == std::endian::little, "the numbers are turned round for such machines");

namespace {

// Storage goes round: each thread keeps the last one that it gave up for its next buffer of about that size.
// Most messages are just too large for what malloc keeps at hand.
struct Spare {
    std::unique_ptr<uint8_t[]> storage;
    // What the last owner used as its capacity, which may be less than was allocated: a block of
    // 1000 bytes reused for 300 counts as 300 from then on.
    int64_t size = 0;
};
thread_local Spare spare;

// A spare of 4000 bytes serves requests from 1000 to 4000; others allocate anew and leave it in
// place. Moving the pointer out empties the spare, so its old size no longer counts. The bytes are
// not cleared in either case.
std::unique_ptr<uint8_t[]> TakeStorage(int64_t size) {
    if (spare.storage && spare.size / 4 <= size && size <= spare.size) return std::move(spare.storage);
    return std::make_unique_for_overwrite<uint8_t[]>(static_cast<size_t>(size));
}

}  // namespace

ByteBuf::ByteBuf(int32_t capacity) {
    if (capacity < 0) Throw(ErrorKind::Argument, Concat("a buffer cannot hold ", capacity, " bytes"));
    storage_ = TakeStorage(capacity);
    data_ = storage_.get();
    size_ = writable_end_ = capacity;
}

ByteBuf::~ByteBuf() {
    // Borrowed buffers have no storage to give up. The limit bounds what an idle thread holds on
    // to, and a spare already there is freed by the assignment.
    if (storage_ && size_ <= 65536) spare = {std::move(storage_), size_};
}

ByteBuf::ByteBuf(engine::ByteView content, Content how) {
    if (content.size() > INT32_MAX) Throw(ErrorKind::Argument, "too many bytes for one buffer");
    const int32_t size = static_cast<int32_t>(content.size());
    if (how == Content::Copied) {
        *this = ByteBuf(size);
        WriteBytes(content);
    } else {
        // writable_end_ stays 0 here, which is what makes GetWritable answer nothing and Append
        // throw, so the const bytes are never written.
        data_ = content.data();
        size_ = writer_index_ = size;
    }
}

// Both moves are built on this, so a new field must be added here too. A buffer moved from by
// construction gets the defaults: no storage and size 0. On assignment the old storage ends up in
// a temporary, whose destructor may make it the spare.
void ByteBuf::Swap(ByteBuf& other) noexcept {
    std::swap(storage_, other.storage_);
    std::swap(data_, other.data_);
    std::swap(size_, other.size_);
    std::swap(writable_end_, other.writable_end_);
    std::swap(reader_index_, other.reader_index_);
    std::swap(writer_index_, other.writer_index_);
    std::swap(depth_, other.depth_);
    std::swap(in_memory_, other.in_memory_);
}

ByteBuf& ByteBuf::ReaderIndex(int32_t index) {
    if (index <= writer_index_) reader_index_ = index;
    return *this;
}

ByteBuf& ByteBuf::WriterIndex(int32_t index) {
    if (reader_index_ <= index && index <= size_) writer_index_ = index;
    return *this;
}

// All or nothing: with the reader at 4 and the writer at 10, skipping 7 leaves the reader at 4
// instead of stopping at the end.
ByteBuf& ByteBuf::SkipBytes(int32_t count) {
    const int64_t index = reader_index_ + count;
    if (index <= writer_index_) reader_index_ = index;
    return *this;
}

std::span<uint8_t> ByteBuf::GetWritable() {
    // Without this a borrowed buffer would give a negative difference, which becomes a huge
    // size_t.
    if (writer_index_ >= writable_end_) return {};
    return {storage_.get() + writer_index_, static_cast<size_t>(writable_end_ - writer_index_)};
}

engine::Bytes ByteBuf::GetSafeBytes() const {
    if (reader_index_ > writer_index_) Throw(ErrorKind::Overflow, "the reader is past the written bytes");
    // ReaderIndex and SkipBytes compare with the writer index only, so the lower bound is checked
    // here and in Take.
    if (reader_index_ < 0) ThrowEnd(0);
    return {data_ + reader_index_, data_ + writer_index_};
}

void ByteBuf::CopyIn(const uint8_t* bytes, size_t count) {
    // Append would refuse this as well, but with OutOfRange; callers of the block copies get
    // Argument.
    if (count > GetWritable().size()) {
        Throw(ErrorKind::Argument, Concat(count, " bytes do not fit into the buffer"));
    }
    // An empty view may have a null pointer, which memcpy must not be given.
    if (count > 0) std::memcpy(Append(static_cast<int64_t>(count)), bytes, count);
}

void ByteBuf::WriteBytes(engine::ByteView source) {
    CopyIn(source.data(), source.size());
}

void ByteBuf::WriteBytes(engine::ByteView source, int32_t offset, int32_t count) {
    if (count < 1) return;
    // Added in 64 bits, since an offset near INT32_MAX plus the count would overflow an int32_t. A
    // count below 1 has returned already, whatever the offset.
    if (offset < 0 || int64_t{offset} + count > static_cast<int64_t>(source.size())) {
        Throw(ErrorKind::Argument, "the bytes to copy lie outside their array");
    }
    CopyIn(source.data() + offset, static_cast<size_t>(count));
}

ByteBuf& ByteBuf::WriteBytes(ByteBuf& source, int32_t source_index, int32_t count) {
    if (count < 1) return *this;
    if (source_index < 0) Throw(ErrorKind::Argument, "the bytes to copy lie outside their buffer");
    // With 10 bytes written and a count of 4, the last index that passes is 6.
    if (source_index > source.writer_index_ - count) source.ThrowEnd(count);
    CopyIn(source.data_ + source_index, static_cast<size_t>(count));
    // Moves by the count from where the reader stood, not to the end of the copied range.
    source.reader_index_ += count;
    return *this;
}

ByteBuf& ByteBuf::WriteBytes(ByteBuf& source, int32_t count) {
    return WriteBytes(source, source.ReaderIndex(), count);
}

void ByteBuf::WriteBytes(ByteBuf& source) {
    WriteBytes(source, source.ReadableBytes());
}

ByteBuf ByteBuf::ReadRetainedSlice(int32_t count) {
    // Before anything is allocated.
    if (count > ReadableBytes()) ThrowEnd(count);
    // The slice owns a copy, so it may outlive this buffer. It comes back full, with its reader at
    // 0. A negative count gets past the check above and is refused by this constructor.
    ByteBuf slice(count);
    slice.WriteBytes(*this, count);
    return slice;
}

void ByteBuf::WriteIntLE(int32_t value) {
    std::memcpy(Append(sizeof value), &value, sizeof value);
}

void ByteBuf::WriteShortLE(int16_t value) {
    std::memcpy(Append(sizeof value), &value, sizeof value);
}

// Unlike ReadInt32, this doesn't throw on short input, and the reader stays where it is. A caller
// that must tell a stored 0 from the end has to look at ReadableBytes first.
int32_t ByteBuf::ReadIntLE() {
    int32_t value = 0;
    if (ReadableBytes() >= 4) std::memcpy(&value, Take(sizeof value), sizeof value);
    return value;
}

int16_t ByteBuf::ReadShortLE() {
    int16_t value = 0;
    if (ReadableBytes() >= 2) std::memcpy(&value, Take(sizeof value), sizeof value);
    return value;
}

// The length in front is that of the Base64 form, not of the text. A text of 5 bytes takes 4 + (5
// + 2) / 3 * 4 = 12 bytes by GET_BIT_SIZE, and EncodedSize has to agree with that. Length and text
// are claimed in one Append, so a text that doesn't fit leaves nothing half written.
void ByteBuf::Write(std::string_view text) {
    const size_t size = Base64Utils::EncodedSize(text.size());
    uint8_t* at = Append(static_cast<int64_t>(4 + size));
    const uint32_t length = BigEndian(static_cast<uint32_t>(size));
    std::memcpy(at, &length, sizeof length);
    Base64Utils::Encode(text, at + sizeof length);
}

void ByteBuf::Write(const engine::BigInt& value) {
    Write(value.ToBytes());
}

void ByteBuf::Write(const engine::Bytes& bytes) {
    Write(static_cast<int32_t>(bytes.size()));
    if (!bytes.empty()) std::memcpy(Append(static_cast<int64_t>(bytes.size())), bytes.data(), bytes.size());
}

// Holds only while ByteCount equals the number of bytes that ToBytes gives to Write.
int32_t ByteBuf::GET_BIT_SIZE(const engine::BigInt& value) {
    return 4 + static_cast<int32_t>(value.ByteCount());
}

// The reader ends up behind the length but in front of the run. The view points into the buffer
// without a copy, and each caller moves the reader past the run once it has used it.
[[gnu::always_inline]] inline engine::ByteView ByteBuf::PeekRun(ErrorKind when_negative) {
    const int32_t length = ReadInt32();
    if (length < 0 || length > ReadableBytes()) ThrowLength(length, when_negative);
    return {data_ + reader_index_, static_cast<size_t>(length)};
}

void ByteBuf::Read(std::string& text) {
    const engine::ByteView encoded = PeekRun(ErrorKind::Argument);
    Base64Utils::Decode(encoded, text);
    // By the encoded size, since that is what lies in the buffer; the decoded text is shorter.
    reader_index_ += static_cast<int64_t>(encoded.size());
}

void ByteBuf::Read(engine::Bytes& bytes) {
    const engine::ByteView run = PeekRun(ErrorKind::Overflow);
    bytes.assign(run.begin(), run.end());
    reader_index_ += static_cast<int64_t>(run.size());
}

void ByteBuf::Read(engine::BigInt& value) {
    // To show a number takes the square of its length. No damage comes near this one, of 1233 digits.
    constexpr size_t most_bytes = 512;
    const engine::ByteView run = PeekRun(ErrorKind::Overflow);
    // Checked before the number is built: 512 bytes pass, 513 throw.
    if (run.size() > most_bytes) {
        Throw(ErrorKind::OutOfRange, Concat("a whole number of ", run.size(), " bytes"));
    }
    value = engine::BigInt::FromBytes(run.data(), run.size());
    reader_index_ += static_cast<int64_t>(run.size());
}

size_t ByteBuf::ReadCount(size_t smallest_size, size_t size_in_memory) {
    const int32_t count = ReadInt32();
    if (count < 0) Throw(ErrorKind::Overflow, Concat("an array of ", count, " items"));
    const size_t items = static_cast<size_t>(count);
    // Adds up over the whole life of the buffer, so many small or nested arrays meet the same
    // limit as one large one.
    in_memory_ += items * size_in_memory;
    // An empty text takes 32 bytes for its 4, and no other honest value swells by much more. Some kilobytes
    // can have been packed to a thousandth, so there is a limit for all, far above the largest table.
    constexpr size_t most_allowed = size_t{128} << 20;
    // Grows with all the bytes written, not with those left. For 1000 bytes it is 1048576 + 64000
    // = 1112576, and from 2080768 bytes on the upper limit holds.
    const size_t allowed =
        std::min((size_t{1} << 20) + 64 * static_cast<size_t>(writer_index_), most_allowed);
    // The first test compares with the bytes behind the count: 100 items of at least 4 bytes need
    // 400 left, and 399 throw.
    if (items * smallest_size > static_cast<size_t>(ReadableBytes()) || in_memory_ > allowed) {
        Throw(ErrorKind::OutOfRange,
              Concat("an array of ", count, " items where ", ReadableBytes(), " bytes are left"));
    }
    return items;
}

namespace {

// Goes through memcpy because the numbers in a buffer may lie at any address. The size must be a
// multiple of the word, or the last step would run past the end. A size of 0 touches neither
// pointer.
template <class Word>
void CopyTurned(uint8_t* to, const uint8_t* from, size_t size) {
    for (size_t at = 0; at < size; at += sizeof(Word)) {
        Word word;
        std::memcpy(&word, from + at, sizeof word);
        word = BigEndian(word);
        std::memcpy(to + at, &word, sizeof word);
    }
}

// The number size is 4 or 8, never that of a whole item: a point of 24 bytes is turned as three
// words of 8, which keeps its coordinates in order.
void CopyNumbers(uint8_t* to, const uint8_t* from, size_t size, size_t number_size) {
    if (number_size == 4) {
        CopyTurned<uint32_t>(to, from, size);
    } else {
        CopyTurned<uint64_t>(to, from, size);
    }
}

}  // namespace

void ByteBuf::WriteNumbers(const void* numbers, size_t size, size_t number_size) {
    CopyNumbers(Append(static_cast<int64_t>(size)), static_cast<const uint8_t*>(numbers), size, number_size);
}

void ByteBuf::ReadNumbers(void* numbers, size_t size, size_t number_size) {
    // ReadCount has already compared the same size with the bytes left, before the list was
    // allocated.
    CopyNumbers(static_cast<uint8_t*>(numbers), Take(static_cast<int64_t>(size)), size, number_size);
}

void ByteBuf::ReadKeys(OrderedSet<int32_t>& keys) {
    // Reads the keys as a plain array, which has the same layout as the set that was written and
    // brings the limits of ReadCount with it.
    if (!keys.Assign(ReadInt32Array())) Throw(ErrorKind::Argument, "a key of the map repeats");
}

void ByteBuf::ReadKeys(OrderedSet<std::string>& keys) {
    if (!keys.Assign(ReadStringArray())) Throw(ErrorKind::Argument, "a key of the map repeats");
}

// With 3 keys and 5 values it answers 3, and the caller drops the last two values. With 2 values
// it throws, as a key would be left without one.
size_t ByteBuf::CheckValues(size_t keys, size_t values) {
    if (values < keys)
        Throw(ErrorKind::OutOfRange, Concat("a map of ", keys, " keys and ", values, " values"));
    return keys;
}

void ByteBuf::WriteRow(const AnyRow& row, WriteRecord* write) {
    const void* record = row.Find();
    // The flag is 0 in front of a record and 1 for an absent one, which is then the whole row.
    Write(record ? present : absent);
    if (record) write(record, *this);
}

void ByteBuf::WriteRows(const AnyRows& rows, WriteRecord* write) {
    Write(static_cast<int32_t>(rows.size()));
    for (const AnyRow& row : rows) WriteRow(row, write);
}

int32_t ByteBuf::RowSize(const AnyRow& row, RecordSize* size) {
    return row.Find() ? 1 + size(row.Find()) : 1;
}

// Mirrors WriteRows: an absent row and one of 10 bytes make 4 + 1 + 11 = 16.
int32_t ByteBuf::RowsSize(const AnyRows& rows, RecordSize* size) {
    int32_t sum = 4;
    for (const AnyRow& row : rows) sum += RowSize(row, size);
    return sum;
}

void ByteBuf::ReadRow(AnyRow& row, const AnyRow::Type& type, ReadRecord* read) {
    // Cleared first, so that an absent record doesn't leave the former one in place.
    row = AnyRow();
    if (ReadBool() == absent) return;
    // Counted before the record is created, so nesting past 64 levels throws instead of using up
    // the stack. If the read throws, Leave is skipped and the depth stays raised.
    Enter();
    read(row.Create(type), *this);
    Leave();
}

void ByteBuf::ReadRows(AnyRows& rows, const AnyRow::Type& type, ReadRecord* read) {
    // The smallest row is its flag alone, hence 1 byte each.
    rows = AnyRows(ReadCount(1, sizeof(AnyRow)));
    for (AnyRow& row : rows) ReadRow(row, type, read);
}

// This and the named readers below go through ReadNew, which fills a fresh value with the Read
// overload for its type. Layout, limits and errors are therefore those of that overload.
std::string ByteBuf::ReadString() {
    return ReadNew<std::string>();
}
engine::Bytes ByteBuf::ReadByteArray() {
    return ReadNew<engine::Bytes>();
}
engine::BigInt ByteBuf::ReadBigInteger() {
    return ReadNew<engine::BigInt>();
}
std::vector<int32_t> ByteBuf::ReadInt32Array() {
    return ReadNew<std::vector<int32_t>>();
}
std::vector<int64_t> ByteBuf::ReadLong64Array() {
    return ReadNew<std::vector<int64_t>>();
}
std::vector<float> ByteBuf::ReadFloatArray() {
    return ReadNew<std::vector<float>>();
}
std::vector<engine::Fixed> ByteBuf::ReadFPArray() {
    return ReadNew<std::vector<engine::Fixed>>();
}
std::vector<std::string> ByteBuf::ReadStringArray() {
    return ReadNew<std::vector<std::string>>();
}
std::vector<engine::BigInt> ByteBuf::ReadBigIntegerArray() {
    return ReadNew<std::vector<engine::BigInt>>();
}
OrderedSet<int32_t> ByteBuf::ReadInt32Set() {
    return ReadNew<OrderedSet<int32_t>>();
}
OrderedSet<std::string> ByteBuf::ReadStringSet() {
    return ReadNew<OrderedSet<std::string>>();
}
// Each inner list has its own count: lists of 3 and 1 numbers take 4 + (4 + 12) + (4 + 4) = 28
// bytes.
std::vector<std::vector<int32_t>> ByteBuf::ReadInt32AArray() {
    return ReadNew<std::vector<std::vector<int32_t>>>();
}
std::vector<std::vector<engine::Fixed>> ByteBuf::ReadFPAArray() {
    return ReadNew<std::vector<std::vector<engine::Fixed>>>();
}
std::vector<std::vector<float>> ByteBuf::ReadFloatAArray() {
    return ReadNew<std::vector<std::vector<float>>>();
}
std::vector<std::vector<std::string>> ByteBuf::ReadStringAArray() {
    return ReadNew<std::vector<std::vector<std::string>>>();
}
// Keys and values are two arrays, each with its count, so two entries take 4 + 8 + 4 + 8 = 24
// bytes.
OrderedMap<int32_t, int32_t> ByteBuf::ReadMapIIData() {
    return ReadNew<OrderedMap<int32_t, int32_t>>();
}
OrderedMap<int32_t, int64_t> ByteBuf::ReadMapILData() {
    return ReadNew<OrderedMap<int32_t, int64_t>>();
}
OrderedMap<std::string, int32_t> ByteBuf::ReadMapSIData() {
    return ReadNew<OrderedMap<std::string, int32_t>>();
}
OrderedMap<int32_t, engine::BigInt> ByteBuf::ReadMapIBIData() {
    return ReadNew<OrderedMap<int32_t, engine::BigInt>>();
}

void ByteBuf::ThrowFull(int64_t count) const {
    // For a borrowed buffer the end shown is 0, whatever its size.
    Throw(ErrorKind::OutOfRange, Concat(count, " more bytes at ", writer_index_, " of ", writable_end_));
}

void ByteBuf::ThrowEnd(int64_t count) const {
    Throw(ErrorKind::OutOfRange,
          Concat("reading ", count, " bytes at ", reader_index_, " of ", writer_index_));
}

void ByteBuf::ThrowLength(int32_t length, ErrorKind when_negative) const {
    // Only a negative length takes the caller's kind; one that is too long is an Argument error
    // for all.
    Throw(length < 0 ? when_negative : ErrorKind::Argument,
          Concat("a length of ", length, " where ", ReadableBytes(), " bytes are left"));
}

void ByteBuf::ThrowTooDeep() {
    Throw(ErrorKind::Format, "the records are nested too deeply");
}

}  // namespace tolvi
