/*
 * Carries what one run knows into the next through two records: a journal of text lines, appended
 * to as things happen, and a note that travels inside the game's own save. The constructor reads
 * the journal back before it subscribes to the loop and the log. From then on payments and
 * finished saves are noted as they turn up, and ReadSave, Hear, CheckGoods and CheckDeal log an
 * error where the game disagrees with the records.
 */
#include "tests/soak/witness.h"

#include <fstream>

#include "app/testing/possessions.h"
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/data/files.h"
#include "engine/platform/store.h"
#include "framework/core/tqgc.h"
#include "framework/save/save_feature.h"
#include "game/battle/flow/records/battle_state.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/shop/shopping_manager.h"
#include "tests/disk/disk_steps.h"

namespace app {

using namespace engine;
using namespace Tovaru;
using namespace Tovaru::Game;

namespace {

double Has(CurrencyType type) { return The<MetaCurrencyManager>().GetCurrency(type); }

// Gives 0 for a product that is no pack or holds no hard currency; Hear then only expects that the
// balance does not fall.
double CrystalsIn(const std::string& product) {
  double crystals = 0;
  for (const ShopItem& item : The<ShoppingManager>().Shop().ShopItems()) {
    if (item.PlatformInAppName() != product || item.Data().itemType != ShopItemType::Pack) continue;
    for (const RewardPtr& award : item.Data().awards) {
      const auto* money = dynamic_cast<const CurrencyReward*>(award.get());
      if (money && money->currency == CurrencyType::Hard) crystals = money->amount;
    }
  }
  return crystals;
}

}  // namespace

// Later lines override earlier ones, so the last "saved" counts, and a "judged" cancels the deal
// before it.
Witness::Witness(std::string path) : journal(std::move(path)), savesCounted(disk::CountSaves()) {
  std::ifstream lines(journal);
  for (std::string what, value; lines >> what && std::getline(lines >> std::ws, value);) {
    if (what == "deal") deal = Json::Parse(value);
    if (what == "judged") deal = {};
    if (what == "paid") paid.insert(value);
    if (what == "saved") numberOnDisk = std::stoi(value);
  }
  bag += The<Loop>().On(Phase::Input, [this] { Watch(); });
  bag += The<Loop>().On(Phase::Late, [this] { CheckGoods(); });
  bag += The<Log>().OnLine().Subscribe([this](const LogLine& line) { Hear(line.text); });
}

void Witness::Watch() {
  NotePayments();
  if (std::exchange(savesCounted, disk::CountSaves()) != savesCounted) NoteSaveOnDisk();
}

void Witness::ReadSave(const Json& note) {
  hasSeenTheSave = true;
  number = note["number"].AsInt();
  granted = size_t(note["granted"].AsInt());
  // A higher number is fine: the game can be killed after a save reached the disk but before the
  // journal heard of it. With "saved 7" in the journal, 8 passes and 6 does not.
  if (number < numberOnDisk)
    LogError(Format("The game goes on from save {0}, though {1} had reached the disk", number, numberOnDisk));
  for (const CurrencyType type : {CurrencyType::Soft, CurrencyType::Hard}) {
    const double saved = note[NameOf(type)].AsDouble(Has(type));
    if (std::abs(Has(type) - saved) > 0.01)
      LogError(
          Format("The player had {0} of the currency {1}, and now has {2}", saved, NameOf(type), Has(type)));
  }
}

Json Witness::CreateSave() {
  const auto* battle = FindThe<BattleState>();  // the save counts in what that has yet to pay
  const Earnings unpaid = battle ? battle->Unpaid() : Earnings();
  Json note = Json::Object({{"number", ++number}, {"granted", int32_t(granted)}});
  for (const CurrencyType type : {CurrencyType::Soft, CurrencyType::Hard})
    note.Set(NameOf(type), Has(type) + unpaid.Get(type));
  return note;
}

// The shop reports that it is ready before anything that ended since the last run is paid, and each purchase
// just before it hands out the goods.
void Witness::Hear(const std::string& logged) {
  if (logged.find("[ShoppingManager]</b>: Post Initialized") != logged.npos)
    The<ISaveManager>().AddObserver(*this);
  if (logged.find("message: purchase_succeded") == logged.npos) return;
  // The purchase may be newer than the last Watch, and without this the count below would take it
  // for a repeated one.
  NotePayments();
  if (++granted > paid.size()) LogError("A purchase is granted for the second time");
  crystalsDue = Has(CurrencyType::Hard) + CrystalsIn(The<Store>().Open().back().product);
}

void Witness::CheckGoods() {
  if (crystalsDue > 0 && Has(CurrencyType::Hard) < crystalsDue)
    LogError("A purchase has not brought its crystals");
  // Cleared every time, so that crystals spent in later frames are not taken for missing goods.
  crystalsDue = 0;
}

void Witness::NoteDeal() const { Note("deal " + Possessions().Write()); }

void Witness::CheckDeal() const {
  if (deal.IsNothing()) return;
  std::string less, more;  // than before it
  const Json now = Possessions();
  for (const auto& [name, before] : deal.AsObject()) {
    const double change = now[name].AsDouble() - before.AsDouble();
    if (std::abs(change) > 0.01) (change < 0 ? less : more) += Format(" {0} {1}", change, name);
  }
  // Gains alone, or a loss together with a gain, pass: -20 of one thing and +1 of another is a
  // finished purchase.
  if (more.empty() && !less.empty()) LogError("A price was paid for nothing:" + less);
  // The word "now:" keeps the value from being empty. The constructor skips white space, line
  // breaks included, before a value, and would otherwise swallow the next line.
  Note("judged now:" + less + more);
}

void Witness::NotePayments() {
  for (const Purchase& purchase : The<Store>().Open()) {
    // A purchase can stay open for many frames; only the first sight of its transaction is
    // written.
    if (paid.insert(purchase.transaction).second) Note("paid " + purchase.transaction);
  }
}

void Witness::NoteSaveOnDisk() {
  const auto* saving = FindThe<GameCore::Features::Save::SaveFeature>();
  // Read back from the file, not from memory, so that the journal names only what the disk really
  // holds.
  const auto save = saving->Decode(ReadFile(The<DataFolder>().Path("main.state")).value_or(""));
  for (const Json& entry : save->Data()["gm"]["save"].AsList()) {
    if (entry["data"].Has(Key())) Note(Format("saved {0}", entry["data"][Key()]["number"].AsInt()));
  }
}

// The stream is closed at the end of the statement, so the line has left the process before a kill
// can lose it.
void Witness::Note(const std::string& line) const { std::ofstream(journal, std::ios::app) << line << '\n'; }

}  // namespace app
