#pragma once
#include "engine/data/files.h"
#include "tests/spoilt/damage.h"

namespace engine {
class Content;
}

namespace app {

std::map<std::string, std::string> ServedFiles(const engine::Content& content);  // by name
std::map<std::string, std::string> FilesOnDevice(const std::string& folder);     // what the game keeps
std::string SaveOnDevice(const std::string& folder);                             // its JSON
std::string CommandOf(const std::string& url);

// Does the damage of one round after the other, and knows what of it has reached the game.
class Spoiler {
 public:
  void Begin(const Round& next) { round = &next; }  // it must outlive this
  void End() { round = nullptr; }
  const std::set<std::string>& Arrived() const { return arrived; }  // the names

  void SpoilDevice(const std::string& folder);  // while no game is running
  void Serve();                                 // before each start
  void LookAtFiles();                           // after it: one has arrived when it is what the game goes by

 private:
  struct SpoiltFile {
    std::string text;
    std::vector<std::string> damage;
  };
  std::vector<std::string> Spoil(std::string& text, const std::string& source, const char* family) const;
  void ServeFiles();

  engine::TemporaryFolder root;  // of the back end
  const Round* round = nullptr;
  std::map<std::string, SpoiltFile> served;
  std::set<std::string> arrived;
};

}  // namespace app
