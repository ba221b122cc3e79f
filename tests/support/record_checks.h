#pragma once

#include <gtest/gtest.h>

#include "tests/support/record_samples.h"

// What must hold for records of every type.

inline tolvi::ByteBuf Encode(const tolvi::RecordType& type, const void* record) {
    tolvi::ByteBuf buffer(type.bit_length(record));
    type.write(record, buffer);
    return buffer;
}

inline tolvi::AnyRow Decode(const tolvi::RecordType& type, engine::ByteView bytes) {
    tolvi::ByteBuf buffer(bytes, tolvi::ByteBuf::Content::Borrowed);
    tolvi::AnyRow record;
    type.read(record.Create(*type.row), buffer);
    return record;
}

// It takes exactly the bytes that it says, and comes back as it was.
inline void ExpectGoesRound(const tolvi::RecordType& type, const tolvi::AnyRow& record) {
    const tolvi::ByteBuf bytes = Encode(type, record.Find());
    EXPECT_EQ(bytes.MaxWritableBytes(), 0) << type.name;
    const tolvi::AnyRow read = Decode(type, bytes.GetRaw());
    EXPECT_TRUE(AreEqual(type, record.Find(), read.Find())) << type.name;
}

// Bytes that end too early are an error. Only flags may be missing at the end: they count as not set.
inline void ExpectEveryCutFails(const tolvi::RecordType& type, const tolvi::AnyRow& record) {
    const tolvi::ByteBuf whole = Encode(type, record.Find());
    engine::Bytes zeros;
    for (size_t size = 0; size < whole.GetRaw().size(); ++size) {
        const engine::ByteView cut = whole.GetRaw().first(size);
        try {
            const tolvi::AnyRow read = Decode(type, cut);
            zeros.assign(cut.begin(), cut.end());
            zeros.resize(whole.GetRaw().size());
            EXPECT_TRUE(AreEqual(type, read.Find(), Decode(type, zeros).Find()))
                << type.name << " cut to " << size;
        } catch (const engine::Error&) {
        }
    }
}
