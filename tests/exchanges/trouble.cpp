/*
 * Makes things go wrong around a trade. A Misfortune sets up its trouble when it is made, follows
 * the held answer from frame to frame, and puts everything right when it goes. A LateRequest takes
 * one request away from the server, keeps it in a file, and sends it after a number of answers or
 * when Arrive is called.
 */
#include "tests/exchanges/trouble.h"

#include "clans/core/clan_core.h"
#include "engine/net/answers.h"
#include "framework/core/start_services.h"
#include "framework/core/tqgc.h"
#include "game/meta/player/player_manager.h"
#include "services/core/server.h"
#include "tests/disk/disk_steps.h"

namespace app {

using engine::The;

namespace {
constexpr int64_t kFramesOfSlowSave = 12;
constexpr int32_t kFramesOfWait = 3;
}  // namespace

Misfortune::Misfortune(Trader& trader, Trouble trouble)
    : trader(trader), trouble(trouble), command(trader.exchange.command) {
  trader.waitsForDisk = trouble != Trouble::SlowDisk;
  if (!trader.waitsForDisk) disk::SlowDown(kFramesOfSlowSave);
  if (trouble == Trouble::FullDisk) disk::FillUp(trader.device);
  if (trouble == Trouble::Saving)
    bag += trader.OnFrame().Subscribe([] { The<Tovaru::GameCore::ISaving>().SaveNow(); });
  if (trouble < Trouble::Spending) return;
  The<engine::Answers>().Hold(command);
  bag += trader.OnFrame().Subscribe([this] { FollowAnswer(); });
}

// Undoes every kind of trouble, whichever it was, and releases an answer that is still held.
Misfortune::~Misfortune() {
  disk::SlowDown(0);
  disk::FillUp("");
  trader.waitsForDisk = true;
  The<engine::Answers>().Restore(command);
}

// One is enough: afterwards the servers are well.
void Misfortune::FollowAnswer() {
  // Only frames with a held answer count. The first one sets off what the trouble does. Then the
  // answer is let go at the third frame or, from LostAnswer on, the command is restored once
  // nothing is held any more.
  auto& answers = The<engine::Answers>();
  const bool isHeld = answers.Held(command) > 0;
  if (isHeld && ++framesHeld == 1) {
    if (trouble == Trouble::Spending) trader.HideMoney();
    if (trouble == Trouble::OtherNews) The<Tovaru::Game::PlayerManager>().UpdatePlayer().Forget();
  }
  const bool isOver =
      trouble >= Trouble::LostAnswer ? framesHeld > 0 && !isHeld : framesHeld == kFramesOfWait;
  if (isOver) answers.Restore(command);
}

// ---- Late requests ----

struct LateRequest::Shared {
  std::mutex turn;
  std::optional<Sent> caught;
  bool isOver = false;
};

// Counting starts when the request has been noted: with answersBefore at 2, the third answer after
// that sends it.
LateRequest::LateRequest(Trader& trader, int32_t answersBefore)
    : trader(trader), sent("late_request.json"), answersLeft(answersBefore) {
  bag += trader.OnAnswer().Subscribe([this](const std::string&) {
    if (!sent->path.empty() && answersLeft-- == 0) Arrive();
  });
}

// The first request is noted and refused before the real route runs, so the servers have done
// nothing for it; later ones pass through. The route stays with the server and may outlive this
// object, which is why both own what they share.
void LateRequest::CatchNext() {
  auto& server = The<services::Server>();
  const auto shared = std::make_shared<Shared>();
  services::Server::Route route = server.Routes().at(trader.exchange.command);
  route.run = [shared, run = route.run](const services::Request& request) {
    const std::lock_guard lock(shared->turn);
    if (shared->isOver) return run(request);
    shared->isOver = true;
    shared->caught = Sent{request.path};
    for (const auto& [name, value] : request.fields) shared->caught->form.Set(name, value);
    throw services::Refusal(500, "It is still on its way");
  };
  server.AddRoute(trader.exchange.command, route);
  bag += trader.OnFrame().Subscribe([this, shared] {
    const std::lock_guard lock(shared->turn);
    if (!shared->caught) return;
    *sent = *std::exchange(shared->caught, {});
    sent.Save();
  });
}

// Requests go out one after another, so this one comes before whatever the game asks next.
void LateRequest::Arrive() {
  // An empty path means that nothing is on its way, so a second call sends nothing. The file is
  // emptied as well, or a picture taken later would send the request again.
  if (sent->path.empty()) return;
  engine::HttpFields form;
  for (const auto& [name, value] : sent->form.AsObject()) form.emplace_back(name, value.Text());
  The<engine::Http>().Send(
      engine::HttpRequest::Post(The<services::Server>().Address() + sent->path, std::move(form)), {});
  *sent = {};
  sent.Save();
}

}  // namespace app
