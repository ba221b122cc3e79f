#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "base/singleton_component.h"
#include "video/avpk_loader.h"

namespace game {

// Serves films that lie in memory to the players of this process, which only open what has an address: over
// HTTP, on the loopback address, at the first free port from 18800 to 18900. It starts when it's first asked
// for, and ends with the game.
class LocalVideoServer : public tolvi::SingletonComponent<LocalVideoServer> {
  public:
    LocalVideoServer();
    ~LocalVideoServer() override;

    // Without starting one.
    static bool Exists() { return exists_; }

    // A film is a part of these bytes. Names don't tell capitals from small letters; the latest film counts.
    void RegisterVideo(const std::string& name, SharedBytes data, int64_t offset, int64_t size);
    void UnregisterVideo(const std::string& name);
    // The same, unless the name has come to mean other bytes.
    void UnregisterVideo(const std::string& name, const SharedBytes& data);
    std::string GetVideoUrl(const std::string& name) const;
    void StopServer();

    int Port() const;  // 0: it doesn't run
    bool IsRunning() const { return Port() != 0; }

    void OnCreate() override;
    void OnDestroy() override;

  private:
    struct Server;
    std::unique_ptr<Server> server_;
    static inline bool exists_ = false;
};

}  // namespace game
