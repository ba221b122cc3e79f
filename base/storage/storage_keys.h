#pragma once

#include <string>

namespace tolvi {

// What the client's private files and the content server's scrambled pictures are enciphered with. A file can
// be read only with the keys that it was written with. Each is a setting of the program; never log one.
struct StorageKeys {
    std::string store_key = "client-store-key";     // 16 characters
    std::string store_vector = "client-store-vec";  // 16 characters
    std::string picture_key = "pictures";           // 8 characters

    static const StorageKeys& Current();
    // At start, before anything is read or written. Throws when one has another length.
    static void Set(StorageKeys keys);
};

}  // namespace tolvi
