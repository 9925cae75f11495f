/*
 * Checks purchases across several runs of a small game that share one data folder. A ShopRun
 * starts save, store and shop, and ends without saving; a later one on the same folder shows what
 * lasted. For real kills, a forked child counts its renames and dies at a chosen one. The tests
 * then compare the list of goods with what the store has been paid and what it still holds open.
 */
#include <fcntl.h>
#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>

#include "engine/data/preferences.h"
#include "framework/meta/shop/pelx_shopping_manager.h"
#include "framework/save/save_feature.h"
#include "framework/testing/feature_testing.h"

namespace {
// Below zero nothing is killed, which is how the test's own process stays alive; only the child
// sets it.
std::atomic<int32_t> stepsToLive = -1;
}

// Whatever lasts is written beside its place and renamed, so these are all the steps that a kill can tell
// apart.
extern "C" int rename(const char* from, const char* to) noexcept {
  // The count is tested before it is lowered: with 2, two renames pass and the third is fatal.
  if (stepsToLive >= 0 && stepsToLive-- == 0) raise(SIGKILL);
  // Calling rename here would only enter this function again, so the work goes through renameat.
  return renameat(AT_FDCWD, from, AT_FDCWD, to);
}

namespace Tovaru::PELX {
namespace {

using engine::Json;
using engine::Store;
using engine::The;
using testing::ElementsAre;
using testing::IsEmpty;
using namespace GameCore::Features::Save;

// A game that owns nothing but a list of what it was granted.
struct Goods final : engine::Referable, ISaveable {
  SaveData ToSaveData() override { return {"goods", engine::Write(list)}; }
  std::vector<std::string> list;
};

struct SmallShop final : PELXShoppingManager {
  void ShopItemPurchased(PELXShopItem& item, const std::string& additionalInfo) override {
    // The name and the information are joined, so one string shows that both the right item and
    // its information have come through.
    goods.list.push_back(item.Name() + additionalInfo);
    provider->Save(SavePriority::Important);  // as some rewards do
  }
  void ShopItemOwned(PELXShopItem& item) override { owned.push_back(item.Name()); }
  void ShopItemCanceled(const PELXShopItem*) override {}
  void ShopItemFailed(const PELXShopItem*) override {}
  Goods goods;
  std::vector<std::string> owned;
  ISaveProvider* provider = nullptr;
};

PELXShopItem Item(int32_t id, const char* name, const char* iap, ProductType type = ProductType::Consumable) {
  return {Json::Object({{"id", id}, {"name", name}, {"iap", iap}, {"product_type", type}}), "7"};
}

// One run of it, which ends as by a kill: without a save.
class ShopRun final : public GameCore::FeatureTest {
 public:
  explicit ShopRun(const std::string& data, bool sellsGems = true) {
    The<engine::DataFolder>().Set(data);
    auto& save = Add<SaveFeature>(SaveFeatureConfig(), events);
    Start();
    save.PostInit();
    shop.provider = save.Provider();
    shop.provider->AddSaveable(shop.goods);
    // The goods must be loaded before Init, as a pending purchase granted afterwards is added to
    // this list.
    shop.goods.list = engine::Read<std::vector<std::string>>(shop.provider->GetSaveDataByKey("goods"));
    The<Purchases>().Open();
    shop.Init(sellsGems ? std::vector{&crown, &twin, &gems} : std::vector{&crown, &twin});
    // OpenStore waits for a frame before it deals with pending purchases, so the run needs some
    // frames to finish its start.
    Step(5);
  }
  void TestBody() override {}
  using FeatureTest::Step;

  std::string Buy(const PELXShopItem* item, const std::string& additionalInfo = {}) {
    const auto buying = shop.PurchaseShopItem(item, {}, additionalInfo);
    // An empty text means that the purchase is still waiting, which no test expects.
    if (!buying.IsDone()) return "";
    const auto bought = buying.Result();
    if (bought.Success()) return "bought";
    return bought.ErrorMessage == "cancel" ? "cancelled" : std::to_string(*bought.ErrorCode);
  }

  // The store remembers one that is bought for good: so a test knows afterwards whether it was paid.
  PELXShopItem crown = Item(1, "crown", "royal", ProductType::NonConsumable),
               twin = Item(2, "twin", "royal", ProductType::NonConsumable), gems = Item(3, "gems", "gems");
  SmallShop shop;
};

// Plays a run in a process of its own, which is killed before that step. False when the run has fewer.
bool IsKilledAt(int32_t step, const std::string& data, bool buys) {
  const pid_t child = fork();
  if (child == 0) {
    setenv("TMPDIR", data.c_str(), 1);
    // Set before the run is built, so the steps of starting up count as well.
    stepsToLive = step;
    ShopRun run(data);
    if (buys) run.Buy(&run.twin, " of the offer");
    run.Step(5);
    // Leaves at once, without the destructors of the run or the test framework's exit work, so a
    // child that survives also ends like a killed one.
    _exit(0);
  }
  int status = 0;
  waitpid(child, &status, 0);
  // Either our own kill or a clean end is accepted; a crash in the child fails the test.
  EXPECT_TRUE(WIFSIGNALED(status) ? WTERMSIG(status) == SIGKILL : WEXITSTATUS(status) == 0);
  return WIFSIGNALED(status);
}

TEST(PurchasesTest, WhatWasPaidIsGrantedOnceWheneverTheGameIsKilled) {
  int32_t paid = 0, unpaid = 0;
  // The loop ends with the first step that the run never reaches. That complete run is checked
  // too, before the loop stops.
  for (int32_t step = 0, wasKilled = true; wasKilled; ++step) {
    const engine::TemporaryFolder left;
    wasKilled = IsKilledAt(step, left.Path(), true);
    // The run that picks up the pieces is killed at each of its steps too.
    for (int32_t next = 0, wasKilledAgain = true; wasKilledAgain; ++next) {
      SCOPED_TRACE(engine::Format("killed at {0}, then at {1}", step, next));
      const engine::TemporaryFolder data;
      // Each second kill starts from the same remains, so it works on a copy.
      std::filesystem::copy(left.Path(), data.Path(), std::filesystem::copy_options::recursive);
      wasKilledAgain = IsKilledAt(next, data.Path(), false);
      const ShopRun last(data.Path());
      const bool isPaid = The<Store>().Owns("royal");
      ++(isPaid ? paid : unpaid);
      // A count of one or zero copies: paid means exactly one twin, unpaid means an empty list.
      EXPECT_EQ(last.shop.goods.list, std::vector<std::string>(isPaid, "twin of the offer"));
      EXPECT_THAT(The<Store>().Open(), IsEmpty());
    }
  }
  // Makes sure that kills fell on both sides of the payment; otherwise the checks above would
  // prove little.
  EXPECT_GT(paid, 4);
  EXPECT_GT(unpaid, 0);
}

TEST(PurchasesTest, APurchaseStaysOpenUntilASaveHoldsIt) {
  for (const bool savesLater : {false, true}) {
    const engine::TemporaryFolder data;
    {
      ShopRun run(data.Path());
      engine::Subscription blocker = run.shop.provider->RegisterSaveBlocker();
      EXPECT_EQ(run.Buy(&run.gems, "!"), "bought");
      run.Step(5);
      // The player has the goods, but with saving blocked the store must not close the purchase
      // yet.
      EXPECT_EQ(The<Store>().Open().size(), 1u);
      blocker.End();
      if (savesLater) run.shop.provider->Save(SavePriority::Default);
      run.Step(5);
    }
    const ShopRun next(data.Path());
    // Whether or not a save was asked for before the run ended, the next one must show the goods
    // once.
    EXPECT_THAT(next.shop.goods.list, ElementsAre("gems!"));
    EXPECT_THAT(The<Store>().Open(), IsEmpty());
    EXPECT_EQ(The<engine::Preferences>().GetInt("item_in_queue_id"), -1);
  }
}

TEST(PurchasesTest, EachStartHearsWhatHeHasBoughtForGood) {
  const engine::TemporaryFolder data;
  {
    ShopRun run(data.Path());
    run.Buy(&run.crown);
    run.Buy(&run.gems);
    run.Step(5);
    // Owned items are announced only while the shop starts, so a purchase made during the run is
    // not among them.
    EXPECT_THAT(run.shop.owned, IsEmpty());
  }
  std::filesystem::remove(data.Path("main.state"));  // another save has taken its place
  // Crown and twin share "royal", so both are announced. The gems are consumable and are not.
  EXPECT_THAT(ShopRun(data.Path()).shop.owned, ElementsAre("crown", "twin"));
}

TEST(PurchasesTest, TheSaveThatHoldsTheGoodsKnowsWhatWasPaidForThem) {
  const engine::TemporaryFolder data;
  {
    ShopRun run(data.Path());
    const auto counting =
        The<Purchases>().OnBought().Subscribe([&run](double) { run.shop.goods.list.push_back("counted"); });
    EXPECT_EQ(run.Buy(&run.gems), "bought");
    run.Step(5);
  }
  // The subscriber's entry stands before the goods, and both come back from the save.
  EXPECT_THAT(ShopRun(data.Path()).shop.goods.list, ElementsAre("counted", "gems"));
}

TEST(PurchasesTest, AProductThatTheCatalogueLacksWaitsAndLeavesTheQueueAlone) {
  const engine::TemporaryFolder data;
  {
    ShopRun run(data.Path());
    // Bought past the shop, so no queue entry is written for it.
    The<Store>().Buy("gems").Forget();
    The<Store>().EndNextWith(engine::Purchase::Outcome::Cancelled);
    EXPECT_EQ(run.Buy(&run.twin), "cancelled");
    EXPECT_EQ(run.Buy(nullptr), "-1");
  }
  EXPECT_THAT(ShopRun(data.Path(), false).shop.goods.list, IsEmpty());
  const ShopRun run(data.Path());
  EXPECT_THAT(run.shop.goods.list, ElementsAre("gems"));
  // Granting the gems must not clear an entry for another product: Keep compares the two before it
  // writes.
  EXPECT_EQ(The<engine::Preferences>().GetText("item_in_queue_iap"), "royal");
}

TEST(PurchasesTest, WhatTheStoreCannotRecordIsNotPaid) {
  const engine::TemporaryFolder data;
  ShopRun run(data.Path());
  // A folder now stands where the store's file belongs, and a file cannot be renamed onto a
  // folder.
  std::filesystem::create_directories(data.Path("device/store.json/in the way"));
  EXPECT_EQ(run.Buy(&run.gems), "-1");
  EXPECT_THAT(run.shop.goods.list, IsEmpty());
  EXPECT_THAT(The<Store>().Open(), IsEmpty());
}

TEST(ShopCurrencyTest, RefusesNegativeAmountsAndASecondHolder) {
  engine::Context context;
  The<engine::Log>().SilenceConsole();
  // Currencies need no Init, so the shop is used without a save or a store.
  SmallShop shop;
  ShopCurrency& gold = *shop.CreateCurrency(0, 1500, "Soft", false, false);
  EXPECT_EQ(shop.CreateCurrency(0, 1, "Soft", false, false), nullptr);
  EXPECT_EQ(gold.AddValue(-5), 0);
  EXPECT_EQ(gold.SpendValue(-5), 0);
  EXPECT_EQ(gold.ToValueString("N0"), "1,500");
}

}  // namespace
}  // namespace Tovaru::PELX
