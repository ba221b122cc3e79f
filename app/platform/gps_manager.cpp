#include "app/platform/gps_manager.h"

#include "app/platform/permitted.h"
#include "engine/core/text.h"
#include "net/messages/friends_records.h"

namespace game {

void GpsManager::GetGpsInfo() {
    IfPermitted(EnumPermissions::FineLocation, "SYSTEM_TIPS_842", [] { Instance().StartGps(); });
}

void GpsManager::StartGps() {
    if (!engine::Device().position) return;
    gps_info = *engine::Device().position;
    isLocation = true;
    EVENT_DEFINE::GET_GPS_INFO_FINISH.Raise();
}

C2S_LocationHolder GpsManager::ForServer() const {
    return {.lng = engine::Concat(gps_info.longitude), .lat = engine::Concat(gps_info.latitude)};
}

}  // namespace game

INSTANCE(game::GpsManager)
