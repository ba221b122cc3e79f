#pragma once

#include "base/serialization/byte_buf.h"
#include "engine/core/bytes.h"

namespace game {

// The bytes of a table file, for a manager to read.
template <class Record>
engine::Bytes FileOf(const Record& table) {
    tolvi::ByteBuf file(table.bit_length());
    table.write(file);
    const engine::ByteView raw = file.GetRaw();
    return {raw.begin(), raw.end()};
}

// The other way round.
template <class Record>
Record TableOf(engine::ByteView file) {
    tolvi::ByteBuf bytes(file, tolvi::ByteBuf::Content::Borrowed);
    Record table;
    table.read(bytes);
    return table;
}

}  // namespace game
