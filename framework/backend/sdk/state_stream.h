#pragma once

// The bytes of the state file: one object graph in the published format MS-NRBF. Its root has a list of
// entries, and nothing else may stand in it.
namespace Tovaru::PELX::Saving {

struct Save {
  std::string key;
  std::string data;  // JSON

  bool operator==(const Save&) const = default;
};

std::string WriteStateStream(const std::vector<Save>& saves);
std::vector<Save> ReadStateStream(std::string_view bytes);  // throws for anything but that graph

}  // namespace Tovaru::PELX::Saving
