/*
 * Holds the progress through the tutorial's episodes and turns it into save data and back. Reading
 * builds the episodes anew from the config and then lays the saved flags over them by id. The
 * current episode and the steps are not written, so they start fresh after each read.
 */
#include "game/meta/tutorial/tutorial_state.h"

namespace Tovaru::Game {

using engine::Json;
using GameCore::Features::Save::SavePriority;

void TutorialStepInfo::Start(int64_t now) {
  isStarted = true;
  startTime = now;
  // Started at 1000 with a delayTime of 30, it is due at 1030; without a delay, at once.
  completeTime = now + data.delayTime;
}

void TutorialState::SetCurrentEpisode(TutorialEpisode& episode) {
  currentEpisode = &episode;
  episode.isStarted = true;
  saves.Save(SavePriority::Important);
}

void TutorialState::SetComplete(bool value) {
  isComplete = value;
  saves.Save(SavePriority::Important);
}

bool TutorialState::TellOnce(const std::string& hint) {
  if (std::ranges::find(toldHints, hint) != toldHints.end()) return false;
  // Unlike the setters above, this asks for no save; the hint is written with the next one.
  toldHints.push_back(hint);
  return true;
}

void TutorialState::MakeEpisodes() {
  // It points into episodes, which are about to be cleared.
  currentEpisode = nullptr;
  episodes.clear();
  // Sized in full beforehand, because each episode keeps a reference to its info, which growth of
  // the vector would break.
  infos.assign(config.episodes.size(), {});
  for (const TutorialEpisodeData& data : config.episodes) {
    const size_t index = episodes.size();
    infos[index].id = data.id;
    episodes.push_back({.data = data, .index = index, .info = infos[index]});
    auto& steps = episodes.back().steps;
    for (const TutorialStepData& step : data.stepDatas)
      steps.push_back({.data = step, .index = steps.size()});
  }
}

void TutorialState::ReadSaveData(const Json& data) {
  isStarted = data["is_started"].AsBool();
  isComplete = data["is_complete"].AsBool();
  toldHints.clear();
  for (const Json& hint : data["told_hints"].AsList()) toldHints.push_back(hint.Text());
  MakeEpisodes();
  for (const Json& saved : data["tutorial_episodes"].AsList()) {
    for (TutorialEpisode& episode : episodes) {
      // Matching by id lets the config change its order. A saved id that is no longer configured
      // is ignored, and a new episode stays not started.
      if (episode.data.id != saved["tutorial_id"].Text()) continue;
      episode.isStarted = saved["tutorial_episode"]["is_started"].AsBool();
      episode.info.isComplete = saved["tutorial_episode"]["is_complete"].AsBool();
    }
  }
}

void TutorialState::CreateSaveData(Json& object) {
  Json list = Json::List();
  for (const TutorialEpisode& episode : episodes) {
    const Json flags =
        Json::Object({{"is_started", episode.isStarted}, {"is_complete", episode.IsComplete()}});
    list.Add(Json::Object({{"tutorial_id", episode.data.id}, {"tutorial_episode", flags}}));
  }
  object.Set("is_started", isStarted);
  object.Set("is_complete", isComplete);
  object.Set("tutorial_episodes", std::move(list));
  object.Set("told_hints", engine::Write(toldHints));
}

}  // namespace Tovaru::Game
