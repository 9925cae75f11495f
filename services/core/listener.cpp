#include "services/core/listener.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

#include "engine/core/numbers.h"
#include "engine/core/text.h"
#include "engine/core/url.h"

namespace services {

namespace {

using Clock = std::chrono::steady_clock;

constexpr size_t kLargestHead = 64 << 10;
constexpr size_t kLargestBody = 1 << 20;  // a save of one who has bought everything takes 60 KB
constexpr size_t kMostVisits = 200;       // whoever has talked for longest makes way for the next one
constexpr std::string_view kLineEnd = "\r\n", kHeadEnd = "\r\n\r\n";

// The lines "Name: value" at the start of a request, or of a part of its form. Names are in lower case.
using Headers = std::map<std::string, std::string, std::less<>>;

Headers ReadHeaders(std::string_view lines) {
  Headers headers;
  for (const std::string& line : engine::Split(lines, kLineEnd)) {
    const size_t colon = std::min(line.find(':'), line.size());
    headers.emplace(engine::ToLower(line.substr(0, colon)),
                    engine::Trim(std::string_view(line).substr(std::min(line.size(), colon + 1))));
  }
  return headers;
}

std::string Of(const Headers& headers, std::string_view name) {
  const auto found = headers.find(name);
  return found == headers.end() ? "" : found->second;
}

// By any of its names, with or without a port.
bool NamesThisComputer(std::string_view host) {
  const size_t colon = host.find_last_not_of("0123456789");
  if (colon != host.npos && host[colon] == ':') host = host.substr(0, colon);
  const std::string name = engine::ToLower(host);
  in_addr address{};
  const bool isAddress = inet_pton(AF_INET, name.c_str(), &address) == 1;
  return name == "localhost" || name == "[::1]" || (isAddress && ntohl(address.s_addr) >> 24 == 127);
}

// A web page that the player visits can send anything here, but its browser says so: with its origin, or with
// the site of whatever the player has not opened himself. To read the answers too, a page may have the name
// of its own site lead to this computer. Then it asks for that name.
bool IsFromPage(const Headers& headers) {
  const std::string host = Of(headers, "host"), site = Of(headers, "sec-fetch-site");
  return headers.contains("origin") || (!site.empty() && site != "none") ||
         (!host.empty() && !NamesThisComputer(host));
}

// `name="..."` or `name=...` behind a semicolon of a header's value.
std::optional<std::string> Parameter(std::string_view value, std::string_view wanted) {
  for (size_t at = value.find(';'); at != value.npos; at = value.find(';')) {
    value.remove_prefix(at + 1);
    const size_t sign = std::min(value.find_first_of("=;"), value.size());
    const std::string_view name = engine::Trim(value.substr(0, sign));  // and not all that follows, each time
    value.remove_prefix(sign);
    if (!value.starts_with('=')) continue;
    value.remove_prefix(1);
    const bool isQuoted = value.starts_with('"');
    if (isQuoted) value.remove_prefix(1);
    const size_t end = std::min(value.find(isQuoted ? '"' : ';'), value.size());
    if (name == wanted) return std::string(value.substr(0, end));
    value.remove_prefix(end);
  }
  return std::nullopt;
}

// Whoever sends too many is refused, so the rest of them, which could be millions, is not even read.
void AddFields(std::string_view text, Request& request) {
  while (!text.empty() && !request.HasTooMany()) {
    const std::string_view field = text.substr(0, text.find('&'));
    text.remove_prefix(std::min(text.size(), field.size() + 1));
    const size_t sign = std::min(field.find('='), field.size());
    if (field.empty()) continue;
    request.fields.emplace_back(engine::PercentDecode(field.substr(0, sign), true),
                                engine::PercentDecode(field.substr(std::min(field.size(), sign + 1)), true));
  }
}

// Only quotes and line ends are escaped in the names of parts.
std::string PartName(std::string name) {
  for (auto [escaped, plain] : {std::pair{"%22", "\""}, {"%0D", "\r"}, {"%0A", "\n"}})
    name = engine::Replace(name, escaped, plain);
  return name;
}

void AddPart(const Headers& headers, std::string_view data, Request& request) {
  const std::string& disposition = Of(headers, "content-disposition");
  const std::string name = PartName(Parameter(disposition, "name").value_or(""));
  if (const auto file = Parameter(disposition, "filename")) {
    request.files.emplace_back(name,
                               UploadedFile{PartName(*file), Of(headers, "content-type"), std::string(data)});
  } else {
    request.fields.emplace_back(name, data);
  }
}

// False for a form that is not whole.
bool AddParts(std::string_view body, std::string_view boundary, Request& request) {
  const std::string mark = "\r\n--" + std::string(boundary);
  if (!body.starts_with(std::string_view(mark).substr(kLineEnd.size()))) return false;
  body.remove_prefix(mark.size() - kLineEnd.size());
  while (body.starts_with(kLineEnd)) {
    if (request.HasTooMany()) return true;
    const size_t head = body.find(kHeadEnd), end = body.find(mark, head);
    if (head > kLargestHead || end == body.npos) return false;
    const size_t data = head + kHeadEnd.size();  // behind the end of one that leaves out its line end
    AddPart(ReadHeaders(body.substr(0, head)), body.substr(data, std::max(end, data) - data), request);
    body.remove_prefix(end + mark.size());
  }
  return body.starts_with("--");
}

std::string WriteReply(const Answer& answer) {
  std::string text = "HTTP/1.1 " + std::to_string(answer.status) + " \r\n";
  for (const auto& [name, value] : {std::pair<std::string, std::string>{"Content-Type", answer.type},
                                    {"Content-Length", std::to_string(answer.body.size())},
                                    {"Connection", "close"}})
    text += name + ": " + value + "\r\n";
  return text + "\r\n" + answer.body;
}

}  // namespace

// One request and its answer.
class Listener::Visit {
 public:
  Visit(int socket, Clock::time_point end) : end(end), socket(socket) {}
  Visit(const Visit&) = delete;
  ~Visit() { close(socket); }

  pollfd Wait() const { return {socket, short(unsent.empty() ? POLLIN : POLLOUT), 0}; }
  // As far as it goes without waiting. False: it is over.
  bool GoOn(const Reply& reply) { return unsent.empty() ? Receive(reply) : Send(); }

  const Clock::time_point end;

 private:
  bool Receive(const Reply& reply);
  bool Send();
  std::optional<Answer> AnswerOnceWhole(const Reply& reply);
  std::optional<Answer> ReadHead();

  const int socket;
  std::string received, unsent;
  bool isAnswered = false;
  // Known when the head has come.
  size_t headSize = 0, bodySize = 0;
  Headers headers;
  Request request;
};

bool Listener::Visit::Receive(const Reply& reply) {
  char bytes[64 << 10];
  const ssize_t count = recv(socket, bytes, sizeof bytes, MSG_DONTWAIT);
  if (count <= 0) return count < 0 && (errno == EAGAIN || errno == EINTR);
  if (isAnswered) return true;  // who is not heard out would not hear his answer either
  received.append(bytes, size_t(count));
  const std::optional<Answer> answer = AnswerOnceWhole(reply);
  if (!answer) return true;
  isAnswered = true;
  unsent = WriteReply(*answer);
  return Send();
}

bool Listener::Visit::Send() {
  const ssize_t count = send(socket, unsent.data(), unsent.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
  if (count < 0) return errno == EAGAIN || errno == EINTR;
  unsent.erase(0, size_t(count));
  if (unsent.empty()) shutdown(socket, SHUT_WR);
  return true;
}

// Whoever breaks off halfway has changed nothing.
std::optional<Answer> Listener::Visit::AnswerOnceWhole(const Reply& reply) {
  if (headSize == 0) {
    if (std::optional<Answer> refusal = ReadHead()) return refusal;
  }
  if (headSize == 0 || received.size() < headSize + bodySize) return std::nullopt;
  const std::string_view body = std::string_view(received).substr(headSize, bodySize);
  const std::string type = Of(headers, "content-type");
  if (!engine::ToLower(type).starts_with("multipart/form-data")) {
    AddFields(body, request);
  } else if (!AddParts(body, Parameter(type, "boundary").value_or(""), request)) {
    return Answer::Status(400);
  }
  return reply(request);
}

// Refuses what could not be read, or only at a size that nobody has announced.
std::optional<Answer> Listener::Visit::ReadHead() {
  const size_t end = received.find(kHeadEnd);
  if (std::min(end, received.size()) > kLargestHead) return Answer::Status(431);
  if (end == received.npos) return std::nullopt;
  const std::string_view head = std::string_view(received).substr(0, end);
  const size_t firstEnd = std::min(head.find(kLineEnd), head.size());
  const std::vector<std::string> words = engine::Split(head.substr(0, firstEnd), " ");
  if (words.size() != 3 || !words[2].starts_with("HTTP/1.")) return Answer::Status(400);
  if (words[0] != "GET" && words[0] != "POST") return Answer::Status(405);
  headers = ReadHeaders(head.substr(std::min(head.size(), firstEnd + kLineEnd.size())));
  if (IsFromPage(headers)) return Answer::Status(403);
  if (headers.contains("transfer-encoding")) return Answer::Status(411);
  if (headers.contains("content-encoding")) return Answer::Status(415);
  const std::string length = Of(headers, "content-length");
  const std::optional<uint64_t> size = length.empty() ? 0 : engine::ParseNumber<uint64_t>(length);
  if (!size) return Answer::Status(400);
  if (*size > kLargestBody) return Answer::Status(413);

  headSize = end + kHeadEnd.size();
  bodySize = size_t(*size);
  const std::string& target = words[1];
  const size_t query = std::min(target.find('?'), target.size());
  request.path = engine::PercentDecode(target.substr(0, query));
  AddFields(std::string_view(target).substr(std::min(target.size(), query + 1)), request);
  if (headers.contains("expect")) {
    constexpr std::string_view kGoOn = "HTTP/1.1 100 Continue\r\n\r\n";
    send(socket, kGoOn.data(), kGoOn.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
  }
  return std::nullopt;
}

// ---- The listener ----

namespace {

bool IsAnswered(const sockaddr_in& place) {
  const int caller = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  const bool isAnswered = connect(caller, reinterpret_cast<const sockaddr*>(&place), sizeof place) == 0;
  close(caller);
  return isAnswered;
}

}  // namespace

Listener::Listener(int port, Reply reply, std::chrono::milliseconds patience)
    : socket(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0)),
      reply(std::move(reply)),
      patience(patience) {
  const int on = 1;  // a port whose last owner has just ended is free
  setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
  sockaddr_in place{
      .sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}};
  const auto take = [&] {
    const bool isOurs = bind(socket, reinterpret_cast<const sockaddr*>(&place), sizeof place) == 0 &&
                        listen(socket, SOMAXCONN) == 0;
    return isOurs ? 0 : errno;
  };
  int failure = take();
  if (failure == EADDRINUSE && !IsAnswered(place)) {
    setsockopt(socket, SOL_SOCKET, SO_REUSEPORT, &on, sizeof on);  // as the first versions had it
    failure = take();
  }
  if (failure != 0) {
    close(socket);
    throw std::runtime_error("Port " + std::to_string(port) +
                             (failure == EADDRINUSE ? " is taken" : " cannot be had") +
                             ": give the servers another one");
  }
  thread = std::thread([this] { Run(); });
}

Listener::~Listener() {
  shutdown(socket, SHUT_RDWR);  // which wakes the thread
  thread.join();
  close(socket);
}

int Listener::Port() const {
  sockaddr_in place{};
  socklen_t size = sizeof place;
  getsockname(socket, reinterpret_cast<sockaddr*>(&place), &size);
  return ntohs(place.sin_port);
}

void Listener::Run() {
  while (true) {
    std::vector<pollfd> waits{{socket, POLLIN, 0}};
    for (const Visit& visit : visits) waits.push_back(visit.Wait());
    const auto left = visits.empty() ? std::chrono::milliseconds(-1)
                                     : std::chrono::ceil<std::chrono::milliseconds>(
                                           std::max(Clock::duration(0), visits.front().end - Clock::now()));
    poll(waits.data(), waits.size(), int(left.count()));
    if (waits[0].revents & (POLLHUP | POLLERR | POLLNVAL)) return;
    auto wait = waits.begin();
    std::erase_if(visits, [&](Visit& visit) {
      const bool isReady = (++wait)->revents != 0;
      return visit.end <= Clock::now() || (isReady && !visit.GoOn(reply));
    });
    if (waits[0].revents & POLLIN) Welcome();
  }
}

void Listener::Welcome() {
  const int guest = accept4(socket, nullptr, nullptr, SOCK_CLOEXEC);
  if (guest < 0) return;
  if (visits.size() == kMostVisits) visits.pop_front();
  if (!visits.emplace_back(guest, Clock::now() + patience).GoOn(reply)) visits.pop_back();
}

}  // namespace services
