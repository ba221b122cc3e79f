#pragma once

#include "base/event.h"
#include "base/singleton.h"
#include "engine/io/device.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(GET_GPS_INFO_FINISH)  // the player's position is known
}

using GpsInfo = engine::PlaceOnEarth;
struct C2S_LocationHolder;

// Where the player is, for those who look for others nearby. Main thread only.
class GpsManager : public tolvi::Singleton<GpsManager> {
  public:
    // Asks the player first, who reads it when there's no way to know.
    void GetGpsInfo();
    // For a player who has agreed already.
    void StartGps();
    void StopGps() {}  // nothing goes on: the position was there at once

    C2S_LocationHolder ForServer() const;

    GpsInfo gps_info;
    bool isLocation = false;  // gps_info holds one
};

}  // namespace game
