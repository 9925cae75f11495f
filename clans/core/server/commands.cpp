/*
 * Describes in one table how each command of the clan server has to be called, so that the code
 * that sends them needs no special cases. A row names the fields that must be filled, the
 * signature and what it covers, the key of a yes, the text of a local refusal, the place of the
 * signature and the timeout. Callers give a path to CommandAt, which walks the table and returns
 * the row itself. The table is built on the first call and does not change afterwards, so
 * references into it hold until the program ends.
 */
#include "clans/core/server/commands.h"

namespace Tovaru::Clans {

// Order within needs means nothing, but order within signs is the order in which the texts enter
// the digest: clan/delete signs the admin and then the clan, clan/incoming-players the clan and
// then the admin. Swapping two names there changes the digest. What a row leaves out keeps the
// default of Command, so clan/search goes unsigned, with no needed fields and a timeout of 10
// seconds.
const std::vector<Command>& AllCommands() {
  using enum Command::Signature;
  using enum Command::Place;
  // These must be spelled exactly as the fields of the form, since both needs and signs are looked
  // up in it by name. The clan edits use other names, such as clan[id], and write them out.
  constexpr const char *player = "player_id", *clan = "clan_id", *admin = "admin_id", *battle = "battle_id";
  // The first is a key in the answer, the second a text for the caller when a needed field is
  // empty. A row that is sent through Confirm has to have a key, because the yes is read from
  // there.
  constexpr const char *successful = "successful", *incorrect = "Incorrect input data";
  constexpr const char* noPlayer = "Player's ID is 'null'";

  // clang-format off
  static const std::vector<Command> commands{
    // path                          needs                    signature, and what it signs      success key
    {"clan/create",                  {},                      Player, {"clan[player_id]"}},
    {"clan/update",                  {"clan[id]"},            Player, {"clan[id]", admin},      {}, incorrect},
    {"clan/delete",                  {clan, admin},           Player, {admin, clan},            successful, incorrect},
    {"clan/view",                    {"id"},                  Plain,  {"id"}},
    {"clan/get-clans"},
    {"clan/search"},
    {"clan/search-recommend"},
    {"clan/get-players-clans"},
    {"clan/incoming-players",        {admin, clan},           Plain,  {clan, admin}},
    {"clan/get-perks",               {player},                Player, {player}},
    {"clan/spend-perk",              {player, "perk_id"},     Player, {player, "perk_id"}},
    {"clan/reset-perks",             {player},                Player, {player},                 successful},
    {"clan/get-timeline",            {player, clan},          Plain,  {player, clan}},
    {"clan/stick-timeline",          {player},                Player, {player},                 successful},
    {"clan/unstick-timeline",        {player},                Player, {player},                 successful},

    {"clan-user/view",               {player, "cur_player_id"}, PlayerAboutHimself, {player}},
    {"clan-user/main-info",          {player},                Plain,  {player}},
    {"clan-user/perk-list"},
    {"clan-user/update-score",       {player, clan},          Player, {player, clan, "score"}},
    {"clan-user/join-clan",          {player, clan},          Player, {player, clan},           successful},
    {"clan-user/leave-clan",         {player, clan},          Player, {player, clan},           successful},
    {"clan-user/kick-user",          {player, admin, clan},   Player, {clan, admin},            successful},
    {"clan-user/promote-user",       {player, admin, clan},   Player, {clan, admin},            successful},
    {"clan-user/demote-user",        {player, admin, clan},   Player, {clan, admin},            successful},
    {"clan-user/accept-pushes",      {player},                Player, {player},                 "sent_successful", incorrect},
    {"clan-user/send-badge",         {player, "badge_id"},    Player, {player},                 successful},
    {"clan-user/send-sticker",       {player},                Player, {player},                 successful},
    {"clan-user/send-message",       {player},                Player, {player},                 "sent_successful"},
    {"clan-user/request-resource",   {player},                Player, {player}},
    {"clan-user/give-resource",      {player, "request_id"},  Player, {player, "request_id"}},
    {"clan-user/check-resource",     {player},                Player, {player}},
    {"clan-user/grab-resources",     {player},                Player, {player},                 "grabbed"},
    {"clan-user/close-deal",         {player, "deal_id"},     Player, {player}},
    {"clan-user/ping",               {"receiver_id", player, clan}, Plain, {player, "receiver_id"}, "ping_sent"},
    {"clan-user/battle-info",        {},                      Plain,  {battle}},
    {"clan-user/battle-top-users",   {},                      Plain,  {battle}},
    {"clan-user/grab-battle-reward", {},                      Player, {player, battle},         "success"},

    {"chat/send",                    {player, "country", "message"}, Player, {player, "country"}, successful},
    {"chat/read-all",                {player},                Player, {player}},
    {"chat/read-region",             {player, "country"},     Player, {player, "country"}},
    {"chat/send-clan",               {player, "country"},     Player, {player},                 successful},
    {"top/get-top",                  {"type"}},

    {"battle/start",                 {player},                Player, {player},                 {},           noPlayer, First},
    {"battle/finish",                {player},                Player, {player},                 {},           noPlayer, First},
    {"battle/grab-reward",           {player},                Player, {player},                 successful,   noPlayer, First, 40},
    {"battle/get-info",              {player},                Player, {player},                 {},           noPlayer, First, 5},
    {"battle/buy-energy",            {player},                Player, {player},                 {},           noPlayer, First},

    {"events/get",                   {player},                Player, {player},                 {},           noPlayer, Last, 30},
    {"events/check-reward",          {player},                Player, {player},                 {},           noPlayer, Last},
    {"events/event-reward",          {player},                Player, {player},                 successful,   noPlayer, Last},
  };
  // clang-format on
  return commands;
}

// Compares whole paths, so clan/view is found and /clan/view is not. Were a path listed twice, the
// first row would win.
const Command& CommandAt(std::string_view path) {
  for (const Command& command : AllCommands()) {
    if (command.path == path) return command;
  }
  // Paths are written into the code, so a miss is a programming mistake and not an answer to
  // handle. It is thrown before a request is built.
  throw std::logic_error("The clan server has no command " + std::string(path));
}

}  // namespace Tovaru::Clans
