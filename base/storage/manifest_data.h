#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <string>
#include <utility>
#include <vector>

#include "base/serialization/byte_buf.h"
#include "base/singleton.h"
#include "base/storage/download_manager.h"
#include "engine/core/callback.h"

namespace tolvi {

// What the managers of all config tables have in common, whatever is in the table.
class ManifestFile {
  public:
    using InitFinishCallBack = engine::Callback<void(bool success, const std::string& url)>;

    virtual ~ManifestFile() = default;

    // Fetches the table, or takes it from the cache, and reads it. Everything happens on another thread, the
    // callback too. A file that cannot be read leaves the cache, so that the next try fetches it again; the
    // manager stays as it was.
    virtual void LoadBytesDataFromURL(const std::string& url, InitFinishCallBack init_finish_callback = {});
    virtual bool IsInitialized() const { return initialized; }

  protected:
    // Reads the table and runs InitData. Throws when something is wrong with it.
    virtual void Load(ByteBuf& file) = 0;
    // Builds what the manager looks things up in.
    virtual void InitData() {}

    std::atomic<bool> initialized{false};

  private:
    bool TryLoad(const engine::Bytes& file);

    std::mutex loading_;
};

// The manager of a config table, whose file holds one record:
//
//     class ItemConfigManager : public ManifestData<ItemConfigManager, ItemsConfigVO> { ... };
template <class T, IBytesToVO T1>
class ManifestData : public Singleton<T>, public ManifestFile {
  protected:
    // Null until a table is loaded. It never changes, and lives for ever.
    const T1* data = nullptr;

  private:
    void Load(ByteBuf& file) override {
        auto table = std::make_unique<T1>();
        table->read(file);
        const T1* const earlier = std::exchange(data, table.get());
        tables_.push_back(std::move(table));
        try {
            InitData();
        } catch (...) {
            data = earlier;
            throw;
        }
    }

    std::vector<std::unique_ptr<const T1>> tables_;  // the earlier ones too: somebody may hold their rows
};

}  // namespace tolvi
