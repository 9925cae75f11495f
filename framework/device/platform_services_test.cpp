/*
 * Tests the shared check of the platform and, beside it, the helpers for locale and links. Each
 * test builds its own context, so services made in one do not reach the next. The platform is
 * replaced by one whose answers the test gives by hand, which shows who waits for which check.
 */
#include "framework/device/platform_services.h"

#include <gtest/gtest.h>

#include "engine/core/loop.h"
#include "engine/platform/app_platform.h"
#include "engine/platform/device.h"
#include "engine/platform/processes.h"
#include "foundation/base/native_utils.h"

using engine::The;

namespace Tovaru::GameCore {
namespace {

struct SlowPlatform : engine::AppPlatform {
  // Each call adds a completion that stays open until the test answers it by its index.
  engine::Task<std::string> Check() override { return checks.emplace_back().Wait(); }
  std::vector<engine::Completion<std::string>> checks;
};

TEST(PlatformServicesTest, OneCheckServesAllAndAFailedOneIsRepeated) {
  engine::Context context;
  auto& platform =
      static_cast<SlowPlatform&>(context.Put<engine::AppPlatform>(std::make_unique<SlowPlatform>()));
  auto& service = The<AppPlatformService>();
  auto first = service.Initialize(), second = service.Initialize();
  // One answer settles both callers, since they share the first check.
  platform.checks[0].Complete("ServiceMissing");
  EXPECT_FALSE(first.Result().Success());
  EXPECT_FALSE(second.Result().Success());
  auto third = service.Initialize();
  platform.checks[1].Complete("");
  EXPECT_TRUE(third.Result().Success());
  EXPECT_TRUE(service.Initialize().Result().Success());
  // Four calls made two checks: the first two shared one, the third repeated it after the failure,
  // and the fourth found the platform ready.
  EXPECT_EQ(platform.checks.size(), 2u);
}

TEST(NativeUtilsTest, TheRegionComesFromTheLocale) {
  engine::Context context;
  const std::pair<const char*, const char*> cases[] = {
      {"ru", "RU"}, {"en_GB", "GB"}, {"en", "EN"}, {"", "RU"}, {"en_US.UTF-8", "US"}};
  for (auto& [locale, region] : cases) {
    The<engine::Locale>() = engine::Locale(std::string_view(locale));
    EXPECT_EQ(NativeUtils::GetLocaleRegion(), region) << locale;
  }
}

TEST(NativeUtilsTest, WhatServersSendOpensOnlyPagesAndMails) {
  engine::Context context;
  auto& started = The<engine::Processes>().Started();
  NativeUtils::OpenUrl("game://clan/5", "https://example.org/clan?id=5");
  EXPECT_EQ(started.back().back(), "https://example.org/clan?id=5");
  NativeUtils::OpenUrl("file:///etc/passwd", "javascript:alert(1)");
  // Neither address was a page, so the count is still the one from the call before.
  EXPECT_EQ(started.size(), 1u);
  NativeUtils::OpenApplication("org.other&x=1");
  // The reserved characters are escaped, so the whole text stays one id and adds no parameter.
  EXPECT_EQ(started.back().back(), "https://store.example/store/apps/details?id=org.other%26x%3D1");
}

}  // namespace
}  // namespace Tovaru::GameCore
