#pragma once

#include <any>
#include <string>

#include "base/concurrent_ref_dictionary.h"
#include "base/singleton.h"

namespace tolvi {

// Objects that are kept in memory until the next scene, by key. Any thread.
class MemCacheManager : public Singleton<MemCacheManager> {
  public:
    ConcurrentRefDictionary<std::string, std::any> mem_cache;

    void ClearCache() { mem_cache.Clear(); }
};

}  // namespace tolvi
