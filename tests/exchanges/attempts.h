#pragma once
#include <cstdio>
#include <filesystem>

#include "app/testing/apart.h"
#include "engine/data/files.h"
#include "tests/exchanges/album.h"

namespace app {

struct Verdict {
  int32_t tried = 0, failed = 0;

  Verdict& operator+=(const Verdict& other) {
    tried += other.tried;
    failed += other.failed;
    return *this;
  }
};

// What is tried with one player, each time in a process of its own.
class Attempts {
 public:
  Attempts(std::string name, bool isWhole, std::deque<Work>& waiting)
      : name(std::move(name)), isWhole(isWhole), waiting(waiting) {}
  Attempts(const Attempts&) = delete;
  const Verdict& Result() const { return verdict; }

 protected:
  using Next = std::function<void(bool isRight, const engine::Json& result)>;
  void Try(const std::string& what, std::function<engine::Json()> run, Next next = {}) {
    waiting.push_back({std::move(run), [=, this](const std::string& failure, const engine::Json& result) {
                         ++verdict.tried;
                         if (!failure.empty()) {
                           ++verdict.failed;
                           std::printf("FAILED %s, %s\n  %s\n", name.c_str(), what.c_str(), failure.c_str());
                         }
                         if (next) next(failure.empty(), result);
                       }});
  }

  // These take turns, unless all is tried.
  template <class T>
  std::vector<T> Choose(const std::vector<T>& all) {
    return isWhole ? all : std::vector{all[turn++ % all.size()]};
  }

  size_t turn = 0;

 private:
  const std::string name;
  const bool isWhole;
  std::deque<Work>& waiting;
  Verdict verdict;
};

// A device that is gone when this ends.
struct Copy : engine::TemporaryFolder {
  explicit Copy(const std::string& device) { CopyDevice(device, Path()); }
};

// A picture stays when something went wrong with it.
struct Picture {
  explicit Picture(std::string path, bool isWanted) : path(std::move(path)), isWanted(isWanted) {}
  Picture(const Picture&) = delete;
  ~Picture() {
    if (!isWanted) std::filesystem::remove_all(path);
  }
  const std::string path;
  bool isWanted;
};

}  // namespace app
