#pragma once

#include <memory>
#include <stop_token>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/bytes.h"
#include "engine/core/error.h"

namespace game {

// Whoever wanted the film has something else to do by now.
class Cancelled : public engine::Error {
  public:
    Cancelled() : Error(engine::ErrorKind::InvalidOperation, "cancelled") {}
};

// Where packed films come from, by paths relative to it. All may wait for the disk, so that workers call
// them. They throw: KeyNotFound when there's no such file, Argument for a path that leads elsewhere,
// Cancelled, Io.
class IAvpkSource {
  public:
    virtual ~IAvpkSource() = default;

    virtual engine::Bytes ReadAllAsync(const std::string& relativePath, const std::stop_token& cancelled) = 0;
    virtual bool ExistsAsync(const std::string& relativePath, const std::stop_token& cancelled) = 0;
    virtual std::string Name() const = 0;  // for the log
};

// What plays films and can be told where they come from.
class IAvpkSourceConsumer {
  public:
    virtual ~IAvpkSourceConsumer() = default;

    virtual void SetCustomSource(std::shared_ptr<IAvpkSource> source) = 0;
    virtual void ClearCustomSource() = 0;
};

// A folder of the player's own files: by its whole path or below the persistent one, which "" is.
class PersistentDataSource : public IAvpkSource {
  public:
    explicit PersistentDataSource(std::string root = {}) : root_(std::move(root)) {}

    engine::Bytes ReadAllAsync(const std::string& relativePath, const std::stop_token& cancelled) override;
    bool ExistsAsync(const std::string& relativePath, const std::stop_token& cancelled) override;
    std::string Name() const override { return "PersistentData"; }

    // Throws for a path that leads out of the folder.
    std::string PathOf(const std::string& relativePath) const;

  private:
    const std::string root_;
};

// What has come with the client.
class StreamingAssetsSource : public IAvpkSource {
  public:
    engine::Bytes ReadAllAsync(const std::string& relativePath, const std::stop_token& cancelled) override;
    bool ExistsAsync(const std::string& relativePath, const std::stop_token& cancelled) override;
    std::string Name() const override { return "StreamingAssets"; }

    static std::string PathOf(const std::string& relativePath);
};

// The first of several that has the file. A refused path is tried nowhere else.
class FallbackSource : public IAvpkSource {
  public:
    explicit FallbackSource(std::vector<std::shared_ptr<IAvpkSource>> sources);

    engine::Bytes ReadAllAsync(const std::string& relativePath, const std::stop_token& cancelled) override;
    bool ExistsAsync(const std::string& relativePath, const std::stop_token& cancelled) override;
    std::string Name() const override;

  private:
    const std::vector<std::shared_ptr<IAvpkSource>> sources_;
};

}  // namespace game
