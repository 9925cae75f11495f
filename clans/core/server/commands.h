#pragma once

namespace Tovaru::Clans {

// One command of the clan server.
struct Command {
  // The digest is that of the signed fields as they are sent, a random key, the player's private key where it
  // is wanted, and the secret.
  enum class Signature : int32_t {
    None,
    Plain,
    Player,
    PlayerAboutHimself,  // plain when he asks about another
  };
  // Where the signature stands in the form, whose base fields follow the command's own.
  enum class Place : int32_t { BeforeBase, First, Last };

  std::string_view path;
  std::vector<std::string_view> needs;  // fields without which it is not sent
  Signature signature = Signature::None;
  std::vector<std::string_view> signs;
  std::string_view successKey;  // of one that says yes or no
  const char* refusal = "No required data";
  Place place = Place::BeforeBase;
  int32_t timeout = 10;  // seconds
};

const std::vector<Command>& AllCommands();
const Command& CommandAt(std::string_view path);  // throws when there is none

}  // namespace Tovaru::Clans
