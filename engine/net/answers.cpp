/*
 * Decides whether a set answer takes the place of the server's, and whether a finished answer is
 * kept back. A replacement is used up when a request is sent. MustWait is asked about a finished
 * call, again in later frames, and lists it if a held command names its address; Release marks the
 * entry, and the next MustWait removes it and lets the call through.
 */
#include "engine/net/answers.h"

namespace engine {

namespace {

// The match must start at a path segment: "state/save" names "/api/state/save?id=7", but "save"
// does not name "/autosave". An empty command names all addresses.
bool Names(std::string_view command, std::string_view url) {
  const std::string_view path = url.substr(0, url.find('?'));
  return path.ends_with(command) && (command.size() == path.size() || command.empty() || command[0] == '/' ||
                                     path[path.size() - command.size() - 1] == '/');
}

}  // namespace

HttpReply Answers::Status(int32_t status) {
  const bool bad = status >= 400;
  return {bad ? HttpReply::Outcome::BadStatus : HttpReply::Outcome::Done, status,
          bad ? "The server answered with status " + std::to_string(status) : ""};
}

HttpReply Answers::Text(std::string body) {
  HttpReply reply = Status(200);
  reply.size = int64_t(body.size());
  reply.body = std::move(body);
  return reply;
}

void Answers::Replace(std::string command, HttpReply answer, int32_t times) {
  replacements.push_back({std::move(command), std::move(answer), times});
}

size_t Answers::Held(std::string_view command) const {
  return size_t(std::count_if(waiting.begin(), waiting.end(),
                              [&](auto& each) { return !each.released && Names(command, each.url); }));
}

void Answers::Release(std::string_view command) {
  for (Waiting& each : waiting) each.released |= Names(command, each.url);
}

void Answers::Release(std::string_view command, size_t index) {
  for (Waiting& each : waiting) {
    // index counts down at held matches alone: with 1, the first match makes it 0 and the second
    // is let go.
    if (each.released || !Names(command, each.url) || index-- > 0) continue;
    each.released = true;
    return;
  }
  throw std::out_of_range("Fewer answers of " + std::string(command) + " are held back than that");
}

void Answers::Restore(std::string_view command) {
  std::erase_if(replacements, [&](auto& each) { return each.command == command; });
  std::erase(held, command);
  Release(command);
}

std::optional<HttpReply> Answers::TakeReplacement(std::string_view url) {
  for (size_t i = replacements.size(); i-- > 0;) {  // the latest one holds
    if (!Names(replacements[i].command, url)) continue;
    // Copied before the erase below, which may destroy the entry.
    HttpReply answer = replacements[i].answer;
    if (--replacements[i].times <= 0) replacements.erase(replacements.begin() + ptrdiff_t(i));
    return answer;
  }
  return std::nullopt;
}

bool Answers::MustWait(const void* call, std::string_view url) {
  // A known call is looked up before the held commands, or a released one would be caught again by
  // a command still on hold.
  auto known = std::find_if(waiting.begin(), waiting.end(), [&](auto& each) { return each.call == call; });
  if (known != waiting.end()) {
    if (!known->released) return true;
    waiting.erase(known);
    return false;
  }
  const bool wait = std::any_of(held.begin(), held.end(), [&](auto& command) { return Names(command, url); });
  if (wait) waiting.push_back({call, std::string(url)});
  return wait;
}

// Entries go by address, and a later call could get the same one.
void Answers::Forget(const void* call) {
  std::erase_if(waiting, [&](auto& each) { return each.call == call; });
}

}  // namespace engine
