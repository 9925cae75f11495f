#pragma once
#include <set>

#include "engine/core/event.h"
#include "game/core/game_save.h"

namespace app {

// Watches one run of a game that may be killed. Beside the game it keeps a journal of what was paid and which
// saves have reached the disk, and in each save a note of what the player had then. The next run has to agree
// with both; where it does not, an error is logged.
class Witness final : public Tovaru::Game::ISaveObserver {
 public:
  explicit Witness(std::string journal);  // before the game starts

  bool HasSeenTheSave() const { return hasSeenTheSave; }
  size_t Paid() const { return paid.size(); }  // in all runs
  size_t Granted() const { return granted; }   // likewise, by the save and this run

  // Before a purchase for the game's own money, all of it saved. The next run has the price or the goods.
  void NoteDeal() const;
  void CheckDeal() const;

  std::string Key() const override { return "witness"; }
  void ReadSave(const engine::Json& note) override;
  engine::Json CreateSave() override;

 private:
  void Watch();
  void Hear(const std::string& logged);
  void NotePayments();
  void NoteSaveOnDisk();
  void CheckGoods();
  void Note(const std::string& line) const;

  const std::string journal;
  std::set<std::string> paid;  // transactions
  size_t granted = 0;
  engine::Json deal;  // what he had before the latest
  int32_t number = 0, numberOnDisk = 0, savesCounted = 0;
  double crystalsDue = 0;  // what he has at least, once the latest purchase is granted
  bool hasSeenTheSave = false;
  engine::Bag bag;
};

}  // namespace app
