// Precompiled for the game: what most batches of its sources include anyway, since a change here rebuilds all
// of them.
#pragma once

#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "base/storage/manifest_data.h"
#include "config/constants/game_mode.h"
#include "config/managers/lookup.h"
#include "config/records/campaign.h"
#include "config/records/shared.h"
#include "engine/templates/fields.h"
#include "net/messages/account_records.h"
#include "net/messages/rooms_records.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/quality_frame.h"
#include "ui/base/row_pool.h"
#include "ui/lists/list_adapter.h"
