/*
 * Pins down the byte form of values, lists, sets, maps and records, the errors for broken input,
 * and the rules for the reader and writer positions. ExpectWire sizes a buffer from the value,
 * writes, compares the bytes with hex and reads them back. For random tests, Sample fills an
 * Everything, Encode writes it and ReadsOrRefuses reads damaged bytes. A record's write,
 * bit_length and read have to treat the same fields in the same order, since the bytes carry no
 * field names.
 */
#include "base/serialization/byte_buf.h"

#include <functional>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <limits>
#include <random>

#include "engine/core/text.h"

namespace tolvi {
namespace {

using engine::Bytes;
using engine::ErrorKind;
using testing::ElementsAre;

// "00 01 ff" or "0001ff".
Bytes FromHex(std::string_view text) {
    // Spaces only group the digits for the eye. The digits are then taken in pairs, so their
    // number has to be even: a single one left over would become a byte of its own.
    std::string digits;
    std::copy_if(text.begin(), text.end(), std::back_inserter(digits), [](char c) { return c != ' '; });
    Bytes bytes;
    for (size_t at = 0; at < digits.size(); at += 2) {
        bytes.push_back(static_cast<uint8_t>(std::stoi(digits.substr(at, 2), nullptr, 16)));
    }
    return bytes;
}

// The buffer only borrows, so the bytes have to outlive it. That is why callers keep them in a
// named variable.
ByteBuf Over(const Bytes& bytes) {
    return ByteBuf(bytes, ByteBuf::Content::Borrowed);
}

// Turns the kind of a thrown engine::Error into its name, and gives an empty text when nothing was
// thrown. Other exceptions pass through and fail the test.
template <class Action>
std::string ErrorOf(Action&& action) {
    try {
        action();
    } catch (const engine::Error& error) {
        return std::string(NameOf(error.Kind()));
    }
    return "";
}

struct PathPointConfig {
    std::string name;
    std::vector<engine::FixedVec3> points;

    void write(ByteBuf& buffer) const {
        buffer.Write(name);
        buffer.Write(points);
    }
    // Despite the name these sizes are bytes, as they serve as the capacity of a buffer. The name
    // "a" takes 8: four for the count and four for its Base64 text.
    int32_t bit_length() const { return ByteBuf::GET_BIT_SIZE(name) + ByteBuf::GET_BIT_SIZE(points); }
    void read(ByteBuf& buffer) {
        buffer.Read(name);
        buffer.Read(points);
    }
    bool operator==(const PathPointConfig&) const = default;
};

// Has no bytes of its own, so whatever is written for it comes from the framing of records.
struct EmptyVO {
    void write(ByteBuf&) const {}
    int32_t bit_length() const { return 0; }
    void read(ByteBuf&) {}
    bool operator==(const EmptyVO&) const = default;
};

struct BoolHolder {
    bool value = false;

    void write(ByteBuf& buffer) const { buffer.Write(value); }
    int32_t bit_length() const { return ByteBuf::GET_BIT_SIZE(value); }
    void read(ByteBuf& buffer) { buffer.Read(value); }
    bool operator==(const BoolHolder&) const = default;
};

// A value, its exact wire form, and back.
template <class T>
void ExpectWire(const T& value, std::string_view hex) {
    SCOPED_TRACE(hex);
    const Bytes expected = FromHex(hex);
    // The capacity is exactly the predicted size. A prediction that is too small makes the write
    // throw, and one that is too large leaves room, which the check after the write finds.
    ByteBuf buffer(ByteBuf::GET_BIT_SIZE(value));
    buffer.Write(value);
    EXPECT_EQ(buffer.MaxWritableBytes(), 0);
    EXPECT_EQ(buffer.GetSafeBytes(), expected);

    T read{};
    buffer.Read(read);
    EXPECT_EQ(read, value);
    // Reading has to use up exactly what was written, or a value following this one would start at
    // the wrong byte.
    EXPECT_EQ(buffer.ReadableBytes(), 0);
}

TEST(ByteBufEncoding, Values) {
    ExpectWire(true, "01");
    ExpectWire(false, "00");
    // Integers go out with the highest byte first, negative ones in two's complement.
    ExpectWire(int32_t{-2}, "FFFFFFFE");
    ExpectWire(int64_t{1}, "0000000000000001");
    ExpectWire(1.0f, "3F800000");
    // A Fixed travels as its raw 64 bits, of which the lower 32 are the fraction: -1 is -2^32.
    ExpectWire(engine::Fixed(-1), "FFFFFFFF00000000");

    ExpectWire(std::string(), "00000000");
    // Text is sent as Base64 of its UTF-8 bytes, and the count is that of the Base64 characters.
    // "a" becomes "YQ==", hence 4 and not 1.
    ExpectWire(std::string("a"), "00000004 59513D3D");
    ExpectWire(std::string("abc"), "00000004 59574A6A");
    ExpectWire(std::string("\u00E9"), "00000004 77366B3D");
    ExpectWire(std::string("abcd"), "00000008 59574A6A5A413D3D");

    ExpectWire(Bytes{}, "00000000");
    ExpectWire(Bytes{1, 255}, "00000002 01FF");

    ExpectWire(engine::BigInt(0), "00000001 00");
    ExpectWire(engine::BigInt(127), "00000001 7F");
    // Big integers go the other way, lowest byte first, in the shortest two's complement form. 128
    // needs a second byte, because 80 alone means -128.
    ExpectWire(engine::BigInt(128), "00000002 8000");
    ExpectWire(engine::BigInt(255), "00000002 FF00");
    ExpectWire(engine::BigInt(256), "00000002 0001");
    ExpectWire(engine::BigInt(-1), "00000001 FF");
    ExpectWire(engine::BigInt(-128), "00000001 80");
    ExpectWire(engine::BigInt(-129), "00000002 7FFF");
    // The value is 2^65 - 4: FC, seven times FF and a final 01 make nine bytes, more than an
    // int64_t can hold.
    ExpectWire(engine::BigInt(std::numeric_limits<int64_t>::max()) * engine::BigInt(4),
               "00000009 FCFFFFFFFFFFFFFF01");
}

TEST(ByteBufEncoding, Collections) {
    ExpectWire(std::vector<int32_t>{}, "00000000");
    ExpectWire(std::vector<int32_t>{1, 2}, "00000002 00000001 00000002");
    ExpectWire(std::vector<int64_t>{-1}, "00000001 FFFFFFFFFFFFFFFF");
    ExpectWire(std::vector<float>{1}, "00000001 3F800000");
    ExpectWire(std::vector<engine::Fixed>{1}, "00000001 0000000100000000");
    ExpectWire(std::vector<std::string>{"abc", ""}, "00000002 00000004 59574A6A 00000000");
    ExpectWire(std::vector<engine::BigInt>{128}, "00000001 00000002 8000");

    // Inner lists have counts of their own, so an empty one still takes four bytes.
    ExpectWire(std::vector<std::vector<int32_t>>{{1, 2}, {}}, "00000002 00000002 00000001 00000002 00000000");
    ExpectWire(std::vector<std::vector<std::string>>{{}, {"a"}},
               "00000002 00000000 00000001 00000004 59513D3D");

    // The order of adding is kept on the wire; 2 stays before 1.
    ExpectWire(OrderedSet<int32_t>{2, 1}, "00000002 00000002 00000001");
    ExpectWire(OrderedSet<std::string>{"a"}, "00000001 00000004 59513D3D");

    // A map is a list of keys followed by a list of values, each with its count. An empty map
    // therefore takes eight bytes.
    ExpectWire(OrderedMap<int32_t, int32_t>{}, "00000000 00000000");
    ExpectWire(OrderedMap<int32_t, int32_t>{{7, 9}}, "00000001 00000007 00000001 00000009");
    ExpectWire(OrderedMap<int32_t, int64_t>{{7, 9}}, "00000001 00000007 00000001 0000000000000009");
    ExpectWire(OrderedMap<std::string, int32_t>{{"a", 9}}, "00000001 00000004 59513D3D 00000001 00000009");
    ExpectWire(OrderedMap<int32_t, engine::BigInt>{{7, 9}}, "00000001 00000007 00000001 00000001 09");
}

TEST(ByteBufEncoding, Records) {
    // A record starts with a flag byte, 00 for present. Here nothing follows it.
    ExpectWire(EmptyVO(), "00");
    ExpectWire(BoolHolder{true}, "00 01");
    // The flag is repeated for each item: 00 01 is a present record holding true, 00 00 one
    // holding false.
    ExpectWire(std::vector<BoolHolder>{{true}, {false}, {true}}, "00000003 0001 0000 0001");
    ExpectWire(OrderedMap<int32_t, BoolHolder>{{5, {true}}}, "00000001 00000005 00000001 0001");

    using engine::Fixed;
    const PathPointConfig path{"a", {{Fixed::FromRaw(1), Fixed::FromRaw(0), Fixed::FromRaw(2)}}};
    const std::string wire =
        "00 00000004 59513D3D 00000001 0000000000000001 0000000000000000 0000000000000002";
    ExpectWire(path, wire);
    ExpectWire(OrderedMap<std::string, PathPointConfig>{{"p", path}},
               "00000001 00000004 63413D3D 00000001" + wire);

    Row<BoolHolder> row;
    // A new Row is absent and is written as the flag 01 alone, without any fields.
    ExpectWire(row, "01");
    row.Create().value = true;
    ExpectWire(row, "00 01");
    Rows<BoolHolder> rows;
    ExpectWire(rows, "00000000");
    rows.Add().value = true;
    // An absent row keeps its place in the list as a single 01, distinct from the default row
    // after it, which is 00 00.
    rows.AddAbsent();
    rows.Add();
    ExpectWire(rows, "00000003 0001 01 0000");
    ExpectWire(std::vector<Rows<BoolHolder>>{{}, rows}, "00000002 00000000 00000003 0001 01 0000");
    RowMap<int32_t, BoolHolder> map;
    ExpectWire(map, "00000000 00000000");
    map.Add(5).value = true;
    ExpectWire(map, "00000001 00000005 00000001 0001");
}

// What peers may send although nothing here writes it.
TEST(ByteBufEncoding, ToleratedForms) {
    const auto read = [](std::string_view hex, auto value) {
        const Bytes bytes = FromHex(hex);
        ByteBuf buffer = Over(bytes);
        buffer.Read(value);
        EXPECT_EQ(buffer.ReadableBytes(), 0) << hex;
        return value;
    };
    // For a bool only 01 is true. At the end of the input a single byte reads as 0 and does not
    // throw, unlike the wider integers in the next test.
    EXPECT_FALSE(read("02", true));
    EXPECT_FALSE(read("", true));
    EXPECT_EQ(read("00000000", engine::BigInt(5)), engine::BigInt(0));
    // Surplus sign bytes do not change the number: 80 00 00 is still 128.
    EXPECT_EQ(read("00000003 800000", engine::BigInt()), engine::BigInt(128));
    // White space in Base64, and bytes that are no UTF-8.
    EXPECT_EQ(read("00000007 59570A4A206A0D", std::string()), "abc");
    // The text is "gA==", the lone byte 80, which is replaced by U+FFFD.
    EXPECT_EQ(read("00000004 67413D3D", std::string()), "\uFFFD");
    // Any flag but 1 means present; a value record that is absent is a default one.
    EXPECT_EQ(read("02 01", BoolHolder()), BoolHolder{true});
    EXPECT_EQ(read("01", BoolHolder()), BoolHolder());
    EXPECT_EQ(read("00000002 01 0001", std::vector<BoolHolder>()),
              (std::vector<BoolHolder>{{false}, {true}}));
    // Sets take each item once; maps drop values without a key.
    EXPECT_EQ(read("00000003 00000007 00000007 00000005", OrderedSet<int32_t>()),
              (OrderedSet<int32_t>{7, 5}));
    // A set takes the count -1 as empty, whereas a list throws an overflow for it.
    EXPECT_EQ(read("FFFFFFFF", OrderedSet<int32_t>()), OrderedSet<int32_t>());
    EXPECT_EQ(read("00000001 00000007 00000002 00000009 00000008", OrderedMap<int32_t, int32_t>()),
              (OrderedMap<int32_t, int32_t>{{7, 9}}));
}

TEST(ByteBufEncodingUntrusted, BrokenInputNamesItsFault) {
    // The kind of error depends on what notices the fault first. A count of -1 is an argument
    // error for text but an overflow for byte arrays and lists. A huge count whose items are not
    // there is out of range. The format cases are a length that is no multiple of four, characters
    // outside Base64, and padding in wrong places, such as "Y===" or "YQ==YQ==". In maps, a
    // missing value is out of range and a repeated key an argument error.
    struct {
        std::string_view hex;
        void (*read)(ByteBuf&);
        std::string_view error;
    } cases[] = {
        {"0001", [](ByteBuf& b) { b.ReadInt32(); }, "out of range"},
        {"00000000000000", [](ByteBuf& b) { b.ReadLong64(); }, "out of range"},
        {"FFFFFFFF", [](ByteBuf& b) { b.ReadString(); }, "argument"},
        {"00000005 59574A6A", [](ByteBuf& b) { b.ReadString(); }, "argument"},
        {"00000003 59574A", [](ByteBuf& b) { b.ReadString(); }, "format"},
        {"00000004 5957212E", [](ByteBuf& b) { b.ReadString(); }, "format"},
        {"00000004 593D3D3D", [](ByteBuf& b) { b.ReadString(); }, "format"},
        {"00000004 593D513D", [](ByteBuf& b) { b.ReadString(); }, "format"},
        {"00000008 59513D3D59513D3D", [](ByteBuf& b) { b.ReadString(); }, "format"},
        {"FFFFFFFF", [](ByteBuf& b) { b.ReadByteArray(); }, "overflow"},
        {"7FFFFFFF 00", [](ByteBuf& b) { b.ReadByteArray(); }, "argument"},
        {"FFFFFFFF", [](ByteBuf& b) { b.ReadInt32Array(); }, "overflow"},
        {"7FFFFFFF 00000001", [](ByteBuf& b) { b.ReadInt32Array(); }, "out of range"},
        {"7FFFFFFF 00000001", [](ByteBuf& b) { b.ReadInt32Set(); }, "out of range"},
        {"7FFFFFFF 00", [](ByteBuf& b) { b.ReadClassArray<EmptyVO>(); }, "out of range"},
        {"80000000", [](ByteBuf& b) { b.ReadClassAArray<EmptyVO>(); }, "overflow"},
        {"00000002 00000001 00000002 00000001 00000001", [](ByteBuf& b) { b.ReadMapIIData(); },
         "out of range"},
        {"00000002 00000005 00000005 00000002 00000001 00000002", [](ByteBuf& b) { b.ReadMapIIData(); },
         "argument"},
    };
    for (const auto& [hex, read, error] : cases) {
        const Bytes bytes = FromHex(hex);
        EXPECT_EQ(ErrorOf([&, read = read] {
                      ByteBuf buffer = Over(bytes);
                      read(buffer);
                  }),
                  error)
            << hex;
    }
}

// One of everything, and itself in every shape.
struct Everything {
    bool flag = false;
    int32_t number = 0;
    int64_t large = 0;
    float real = 0;
    engine::Fixed fixed;
    std::string text;
    Bytes bytes;
    engine::BigInt big;
    std::vector<float> reals;
    std::vector<std::vector<engine::Fixed>> grid;
    OrderedSet<std::string> names;
    OrderedMap<std::string, int32_t> counts;
    // A Row starts absent, which ends the nesting: a new Everything does not contain another one.
    Row<Everything> row;
    std::vector<Everything> list;
    std::vector<Rows<Everything>> rows;
    OrderedMap<int32_t, Everything> by_id;
    RowMap<std::string, Everything> by_name;

    bool operator==(const Everything&) const = default;

    // Calls `visit` with each field in order.
    template <class Self, class Visit>
    static void Fields(Self& self, Visit&& visit) {
        // This one list serves writing, sizing and reading, so the three cannot drift apart; a new
        // field has to be added here. The comma operator runs the visits from left to right, which
        // fixes the order on the wire.
        visit(self.flag), visit(self.number), visit(self.large), visit(self.real), visit(self.fixed);
        visit(self.text), visit(self.bytes), visit(self.big), visit(self.reals), visit(self.grid);
        visit(self.names), visit(self.counts), visit(self.row), visit(self.list), visit(self.rows);
        visit(self.by_id), visit(self.by_name);
    }
    void write(ByteBuf& buffer) const {
        Fields(*this, [&](const auto& field) { buffer.Write(field); });
    }
    int32_t bit_length() const {
        int32_t size = 0;
        Fields(*this, [&](const auto& field) { size += ByteBuf::GET_BIT_SIZE(field); });
        return size;
    }
    void read(ByteBuf& buffer) {
        Fields(*this, [&](auto& field) { buffer.Read(field); });
    }
};

Everything Sample(std::mt19937& random, int depth) {
    // Gives 0 to 2 children while depth lasts and none at depth 0, which ends the recursion.
    const auto count = [&] { return depth > 0 ? random() % 3 : 0; };
    const auto text = [&] {
        std::string made;
        // About one piece in nine is a character of three UTF-8 bytes, so the byte length differs
        // from the number of characters.
        for (size_t left = random() % 60; left > 0; --left) made += random() % 9 ? "x" : "\u82F1";
        return made;
    };
    Everything made;
    made.flag = random() % 2;
    made.number = static_cast<int32_t>(random());
    // The generator gives 32 bits; shifted by 31 they reach at most bit 62, so the number fills
    // most of an int64_t and does not turn negative.
    made.large = static_cast<int64_t>(random()) << 31;
    made.real = static_cast<float>(random());
    made.fixed = engine::Fixed::FromRaw(made.large);
    made.text = text();
    made.bytes = Bytes(random() % 10, 7);
    // The negative square needs up to 126 bits, far beyond an int64_t, and tests the sign as well.
    made.big = engine::BigInt(made.large) * engine::BigInt(-made.large);
    made.reals.assign(random() % 20, 0.5f);
    made.grid.resize(random() % 3, {made.fixed});
    for (size_t left = random() % 20; left > 0; --left) {
        made.names.Add(text());
        made.counts[text()] = made.number;
    }
    if (count() > 0) made.row.Create() = Sample(random, depth - 1);
    for (size_t left = count(); left > 0; --left) {
        made.list.push_back(Sample(random, depth - 1));
        // Each list of rows starts with an absent one, so both flags occur next to each other.
        made.rows.emplace_back().AddAbsent();
        made.rows.back().Add() = Sample(random, depth - 1);
        made.by_id[static_cast<int32_t>(random())] = Sample(random, depth - 1);
        made.by_name.Add(text()) = Sample(random, depth - 1);
    }
    return made;
}

// Like ExpectWire, it takes the capacity from the predicted size and checks that nothing is left
// over, here for a record of mixed fields.
ByteBuf Encode(const Everything& record) {
    ByteBuf buffer(ByteBuf::GET_BIT_SIZE(record));
    buffer.Write(record);
    EXPECT_EQ(buffer.MaxWritableBytes(), 0);
    return buffer;
}

TEST(ByteBufEncoding, EveryShapeGoesRound) {
    // The fixed seed makes each run test the same records.
    std::mt19937 random(1);
    for (int i = 0; i < 50; ++i) {
        const Everything record = Sample(random, 3);
        ByteBuf buffer = Encode(record);
        EXPECT_EQ(buffer.ReadClassData<Everything>(), record);
        EXPECT_EQ(buffer.ReadableBytes(), 0);
    }
}

// Answers whether the bytes were a record. Throws anything that is not for broken input.
bool ReadsOrRefuses(const Bytes& bytes) {
    try {
        Over(bytes).ReadClassData<Everything>();
        // Only says that reading came to an end. Changed bytes can still form a proper record,
        // with other values.
        return true;
    } catch (const engine::Error& error) {
        switch (error.Kind()) {
            case ErrorKind::OutOfRange:
            case ErrorKind::Argument:
            case ErrorKind::Overflow:
            case ErrorKind::Format:
                return false;
            default:
                // Passes on the original exception, so an unexpected kind fails the test instead
                // of counting as refused.
                throw;
        }
    }
}

TEST(ByteBufEncodingUntrusted, CutAndChangedBytesAreReadOrRefused) {
    std::mt19937 random(2);
    int refused = 0;
    for (int i = 0; i < 20; ++i) {
        const Bytes whole = Encode(Sample(random, 1)).GetSafeBytes();
        // The step grows with the length and limits the cuts to 200 a record: 1000 bytes are cut
        // in steps of 6, which makes 167 lengths.
        for (size_t size = 0; size < whole.size(); size += 1 + whole.size() / 200) {
            refused += !ReadsOrRefuses(Bytes(whole.begin(), whole.begin() + static_cast<ptrdiff_t>(size)));
        }
        for (int change = 0; change < 200; ++change) {
            Bytes changed = whole;
            // About half of the new bytes are 0 to 3, values that pass as flags or small counts
            // and so get further into the reading.
            for (int byte = 0; byte < 3; ++byte) {
                changed[random() % changed.size()] =
                    static_cast<uint8_t>(random() % 2 ? random() : random() % 4);
            }
            refused += !ReadsOrRefuses(changed);
        }
        Bytes noise(random() % 1000);
        for (uint8_t& byte : noise) byte = static_cast<uint8_t>(random() % 3);
        refused += !ReadsOrRefuses(noise);
    }
    // At most 20 * (200 + 200 + 1) = 8020 inputs are tried. The lower limit shows that the
    // refusing paths really ran.
    EXPECT_GT(refused, 3000);
}

TEST(ByteBufEncodingUntrusted, AFewBytesCannotAskForMuchMemoryOrDepth) {
    // A megabyte of records that are absent would fill more than half a gigabyte.
    Bytes absent(1 << 20, 1);
    ByteBuf count(4);
    // The count takes the first four bytes and each remaining byte is one absent record. The list
    // is complete, so the refusal does not come from missing bytes but from what the records would
    // occupy.
    count.Write((1 << 20) - 4);
    std::copy_n(count.GetRaw().begin(), 4, absent.begin());
    EXPECT_EQ(ErrorOf([&] { Over(absent).ReadClassArray<Everything>(); }), "out of range");

    // Nor do a hundred of them more, as a packed message may hold.
    Bytes many(64 << 20);
    // 64 MiB hold the count and 16777215 texts of length 0, four bytes each. Again the bytes match
    // the count exactly.
    const int32_t empty_texts = (64 << 18) - 1;
    ByteBuf larger(4);
    larger.Write(empty_texts);
    std::copy_n(larger.GetRaw().begin(), 4, many.begin());
    EXPECT_EQ(ErrorOf([&] { Over(many).ReadStringArray(); }), "out of range");

    // Showing a long number takes the square of its length.
    ByteBuf number(1 << 10);
    // The length is written truthfully and the bytes are there, so it is the size of 513 bytes
    // itself that is refused.
    number.Write(Bytes(513, 1));
    EXPECT_EQ(ErrorOf([&] { number.ReadBigInteger(); }), "out of range");

    struct Chain {
        Row<Chain> next;
        void read(ByteBuf& buffer) { buffer.Read(next); }
    };
    // Each 00 says that another Chain is present, so 1000 zeros ask for 1000 levels. The answer is
    // a format error and not the end of the input, so the depth is stopped before the bytes run
    // out.
    const Bytes zeros(1000);
    EXPECT_EQ(ErrorOf([&] { Over(zeros).ReadClassData<Chain>(); }), "format");
}

TEST(ByteBuf, BorrowsOrCopiesItsContent) {
    Bytes bytes = {1, 2, 3, 4, 5};
    ByteBuf borrowed(bytes, ByteBuf::Content::Borrowed);
    ByteBuf copied(bytes, ByteBuf::Content::Copied);
    // Changed after both buffers exist: the borrowing one reads the 9, the copy keeps its 1.
    bytes[0] = 9;
    for (ByteBuf* buffer : {&borrowed, &copied}) {
        EXPECT_EQ(buffer->ReadableBytes(), 5);
        EXPECT_EQ(buffer->MaxWritableBytes(), 0);
        EXPECT_EQ(ErrorOf([&] { buffer->WriteByte(0); }), "out of range");
    }
    EXPECT_EQ(borrowed.ReadByte(), 9);
    EXPECT_EQ(copied.ReadByte(), 1);

    // Nobody writes into bytes that are only lent, wherever the writer stands.
    borrowed.ReaderIndex(0).WriterIndex(0);
    EXPECT_EQ(ErrorOf([&] { borrowed.Write(1); }), "out of range");
    EXPECT_TRUE(borrowed.GetWritable().empty());
    copied.ReaderIndex(0).WriterIndex(0).WriteByte(7);
    EXPECT_THAT(copied.GetRaw(), ElementsAre(7));

    ByteBuf moved = std::move(copied);
    EXPECT_EQ(moved.ReadByte(), 7);
    // A buffer without capacity is allowed; reading a byte from it gives 0, while writing one
    // throws.
    EXPECT_EQ(ByteBuf(0).ReadByte(), 0);
    EXPECT_EQ(ErrorOf([] { ByteBuf(-1); }), "argument");
    EXPECT_EQ(ErrorOf([] { ByteBuf(0).WriteByte(1); }), "out of range");
}

TEST(ByteBuf, IndexesStayInTheirPlace) {
    const Bytes bytes = {1, 2, 3, 4, 5};
    ByteBuf buffer = Over(bytes);
    // A position outside the content is ignored without an error: the reader may not pass the
    // writer, nor the writer the capacity.
    EXPECT_EQ(buffer.ReaderIndex(6).ReaderIndex(), 0);
    EXPECT_EQ(buffer.WriterIndex(6).WriterIndex(), 5);
    EXPECT_EQ(buffer.SkipBytes(6).ReaderIndex(), 0);
    // Skipping may go backwards: 0 + 3 - 2 = 1.
    EXPECT_EQ(buffer.SkipBytes(3).SkipBytes(-2).ReaderIndex(), 1);
    // The reader stands at 1, so a writer at 0 is ignored too.
    EXPECT_EQ(buffer.WriterIndex(0).WriterIndex(), 5);
    EXPECT_EQ(buffer.WriterIndex(3).ReadableBytes(), 2);
    EXPECT_EQ(ErrorOf([&] { buffer.ReadInt32(); }), "out of range");
    // 1 plus the largest int32_t does not fit 32 bits; the skip is ignored like others that lead
    // too far.
    EXPECT_EQ(buffer.SkipBytes(std::numeric_limits<int32_t>::max()).ReaderIndex(), 1);
    // A negative reader position is accepted here and is noticed only by the next read.
    buffer.ReaderIndex(-1);
    EXPECT_EQ(ErrorOf([&] { buffer.ReadByte(); }), "out of range");
    EXPECT_EQ(ErrorOf([&] { buffer.GetSafeBytes(); }), "out of range");
}

TEST(ByteBuf, CopiesBlocks) {
    const Bytes bytes = {1, 2, 3, 4, 5, 6};
    ByteBuf source = Over(bytes);
    ByteBuf target(8);
    // The first call copies 1 and 2 from the reader position. The second copies one byte from
    // index 0, which is 1 again.
    target.WriteBytes(source, 2).WriteBytes(source, 0, 1);
    EXPECT_EQ(source.ReaderIndex(), 3);  // moved by the count, wherever the copy began
    target.WriteBytes(bytes, 4, 2);
    // A negative length writes nothing and raises no error.
    target.WriteBytes(bytes, 4, -2);
    target.WriteBytes(Bytes());
    EXPECT_THAT(target.GetRaw(), ElementsAre(1, 2, 1, 5, 6));

    // Six bytes do not fit into the three that are left. The following calls ask for more than
    // their source holds or for a negative length, and the writer stays at 5 throughout.
    EXPECT_EQ(ErrorOf([&] { target.WriteBytes(bytes); }), "argument");
    EXPECT_EQ(ErrorOf([&] { target.WriteBytes(bytes, 5, 2); }), "argument");
    EXPECT_EQ(ErrorOf([&] { target.WriteBytes(source, 4); }), "out of range");
    EXPECT_EQ(ErrorOf([&] { source.ReadRetainedSlice(4); }), "out of range");
    EXPECT_EQ(ErrorOf([&] { source.ReadRetainedSlice(-1); }), "argument");
    EXPECT_EQ(target.WriterIndex(), 5);

    ByteBuf slice = source.ReadRetainedSlice(2);
    EXPECT_THAT(slice.GetSafeBytes(), ElementsAre(4, 5));
    EXPECT_EQ(source.ReadableBytes(), 1);
    target.WriteBytes(source);
    EXPECT_THAT(target.GetSafeBytes(), ElementsAre(1, 2, 1, 5, 6, 6));

    ByteBuf received(3);
    // Bytes put directly into the writable part become readable only when the writer is moved past
    // them.
    std::copy_n(bytes.begin(), 3, received.GetWritable().begin());
    EXPECT_THAT(received.WriterIndex(3).GetSafeBytes(), ElementsAre(1, 2, 3));
}

TEST(ByteBuf, SegmentHeadersAreLittleEndian) {
    ByteBuf buffer(6);
    // The lowest byte goes first here, opposite to the order that Write uses for an int32_t.
    buffer.WriteIntLE(0x12345678);
    buffer.WriteShortLE(-2);
    EXPECT_THAT(buffer.GetRaw(), ElementsAre(0x78, 0x56, 0x34, 0x12, 0xFE, 0xFF));
    EXPECT_EQ(buffer.ReadIntLE(), 0x12345678);
    // Only two bytes are left, so the answer is 0 and nothing is consumed: the short after it
    // still reads -2.
    EXPECT_EQ(buffer.ReadIntLE(), 0);
    EXPECT_EQ(buffer.ReadShortLE(), -2);
    EXPECT_EQ(buffer.ReadShortLE(), 0);
}

}  // namespace
}  // namespace tolvi
