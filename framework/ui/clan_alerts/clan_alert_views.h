/*
 * Offers the one call that makes the clan alerts known; their controllers stay private to the
 * source file.
 */
#pragma once

namespace Tovaru::GameCore::Features::Alerts {

void DeclareClanAlerts();

}  // namespace Tovaru::GameCore::Features::Alerts
