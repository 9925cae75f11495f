#pragma once

// What a kill leaves behind depends only on how far the files were written. So this program stands in for the
// system's calls that write them, and can be killed at any one of these, on whichever thread.
namespace app::disk {

void KillAfter(int32_t steps);  // a long write is cut in half
int32_t CountSaves();           // that have taken the place of the one before

}  // namespace app::disk
