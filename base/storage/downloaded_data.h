#pragma once

#include <memory>

#include "engine/core/bytes.h"

namespace tolvi {

// What a download has brought; null when it failed. All who asked for the same address share it.
using DownloadedData = std::shared_ptr<const engine::Bytes>;

}  // namespace tolvi
