#pragma once

namespace app {

void InstallLocalAds();  // in place of an ad network: windows of our own

}  // namespace app
