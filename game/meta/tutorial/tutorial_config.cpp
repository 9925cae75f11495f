/*
 * Registers the tutorial's config type by name, and checks a loaded config for repeated ids,
 * episodes without steps, and unknown screens or overlays. It gathers a sentence for each fault
 * instead of stopping at the first.
 */
#include "game/meta/tutorial/tutorial_config.h"

#include <set>

namespace Tovaru::Game {

engine::NameTable<TutorialEpisodeType> EnumNames(TutorialEpisodeType) {
  return {{"Hub", TutorialEpisodeType::Hub}, {"Battle", TutorialEpisodeType::Battle}};
}

std::vector<std::string> TutorialConfig::FindFaults(const Exists& isRout, const Exists& isOverlay) const {
  std::vector<std::string> faults;
  std::set<std::string> episodeIds;
  for (const TutorialEpisodeData& episode : episodes) {
    if (!episodeIds.insert(episode.id).second) faults.push_back(episode.id + " stands there twice");
    if (episode.stepDatas.empty()) faults.push_back(episode.id + " has no steps");
    // Made anew for each episode, so two episodes may use the same step id.
    std::set<std::string> stepIds;
    for (const TutorialStepData& step : episode.stepDatas) {
      const std::string where = episode.id + ": " + step.id;
      if (!stepIds.insert(step.id).second) faults.push_back(where + " stands there twice");
      // Such a step may go without a screen. Any other step with an empty routKey has that empty
      // text looked up, too.
      const bool startsAtOnce = step.trigger == TutorialTriggerKey::WaitCloseCurrentCanvas &&
                                step.routKey.IsEmpty() && step.asset.empty();
      if (!startsAtOnce && !isRout(step.routKey.Text()))
        faults.push_back(where + ": there is no screen \"" + step.routKey.Text() + "\"");
      if (!step.asset.empty() && !isOverlay(step.asset))
        faults.push_back(where + ": there is no overlay \"" + step.asset + "\"");
    }
  }
  return faults;
}

void DeclareTutorialConfig() {
  engine::The<engine::TypeTable<Providers::Configs::BaseConfig>>().Add<TutorialConfig>("TutorialConfig");
}

}  // namespace Tovaru::Game
