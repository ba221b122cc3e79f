#pragma once

#include "tools/far_end/http_server.h"

namespace test {
using far_end::HttpServer;
}
