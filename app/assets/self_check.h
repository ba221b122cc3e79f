#pragma once

namespace game {

// Reads all bundles that the device has. Damaged ones are deleted, so that they are fetched again. Tells of
// it by AUTO_CHECK_PERCENT and, at the end, AUTO_CHECK_ERROR or AUTO_CHECK_FINISH; nobody waits for the disk.
void StartSelfCheck();

}  // namespace game
