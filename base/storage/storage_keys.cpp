#include "base/storage/storage_keys.h"

#include "engine/core/error.h"

namespace tolvi {

namespace {

StorageKeys& Slot() {
    static StorageKeys& keys = *new StorageKeys;
    return keys;
}

}  // namespace

const StorageKeys& StorageKeys::Current() {
    return Slot();
}

void StorageKeys::Set(StorageKeys keys) {
    if (keys.store_key.size() != 16 || keys.store_vector.size() != 16 || keys.picture_key.size() != 8) {
        engine::Throw(engine::ErrorKind::Argument, "a storage key has the wrong length");
    }
    Slot() = std::move(keys);
}

}  // namespace tolvi
