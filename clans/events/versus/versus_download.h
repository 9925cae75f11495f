#pragma once
#include "clans/core/results.h"
#include "clans/events/versus/versus_data.h"

namespace Tovaru::Clans {

class VersusEvent;

// The map as the server sees it now, whole, with its players and clans.
Reply<VersusDataPtr> DownloadVersusData(const VersusEvent& event);

}  // namespace Tovaru::Clans
