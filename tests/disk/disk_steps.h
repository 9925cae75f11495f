#pragma once

// What a kill leaves behind depends only on how far the files were written. So whoever uses this stands in
// for the system's calls that write them, on whichever thread.
namespace app::disk {

void KillAfter(int32_t steps);  // at any one of these calls; a long write is cut in half
int32_t CountSaves();           // that have taken the place of the one before

void AtEachFile(std::function<void()> look);  // that has taken the place of the one before; until it is unset
void WhileItRests(const std::function<void()>& look);  // no file takes another's place meanwhile

// From now on a save needs so many frames, which somebody has to count. 0 ends that, also for one under way.
void SlowDown(int64_t frames);
void CountFrame();

// From now on no more than so many bytes at once can be written in this data folder, as on a full disk; ""
// ends that. The servers and the store, which are there only in tests, go on.
void FillUp(std::string folder, size_t room = 0);

}  // namespace app::disk
