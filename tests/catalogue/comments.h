#pragma once

namespace app {

// The comments of our own sources, where the catalogue finds its sentences: above or behind a class or a
// value of an enumeration, or behind the line that gives a class its name for content.
class Comments {
 public:
  Comments();

  // All of it, short of examples. Values of enumerations have names like "RewardType::Chest".
  std::string OfClass(const std::string& name) const;
  // The first sentence about a type that content names so. `word` is in the class's name, which tells types
  // of several kinds apart that have one name.
  std::string OfType(const std::string& name, std::string_view word) const;

 private:
  struct Registration {
    std::string arguments, comment;  // of AddTask<DelayTask>("Delay");  // Waits.
  };
  void ReadClasses(const std::string& source);
  void ReadRegistrations(const std::string& source);

  std::unordered_map<std::string, std::string> classes;
  std::unordered_map<std::string, std::vector<Registration>> registrations;
};

}  // namespace app
