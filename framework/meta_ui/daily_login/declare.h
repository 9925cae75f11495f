/*
 * Offers the one call that registers the daily login.
 */
#pragma once

namespace Tovaru::GameCore::Features::DailyLogin {

void DeclareDailyLogin();

}  // namespace Tovaru::GameCore::Features::DailyLogin
