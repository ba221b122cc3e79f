// Precompiled for the managers of the tables: what most batches of their sources include anyway.
#pragma once

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
