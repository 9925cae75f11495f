/*
 * Carries HTTP requests out on a thread of its own and hands the replies over on the frame's
 * thread. Send puts a call into calls and, unless a replacement answers it, into the courier's
 * queue; the courier drives libcurl until Finish sets done. BeginFrame then goes through calls,
 * TakeReply decides whether a reply, a cancellation or a time-out is due, and the callback gets
 * it. A download goes to a partial file, which is renamed on the frame's thread. Both threads
 * share a call, and done tells which of them may touch its reply.
 */
#include "engine/net/http.h"

#include <curl/curl.h>

#include <condition_variable>
#include <cstdio>
#include <mutex>
#include <thread>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/url.h"
#include "engine/data/files.h"
#include "engine/net/answers.h"

namespace engine {

using Outcome = HttpReply::Outcome;

// Counted after unpacking: a small compressed answer can grow to any size.
constexpr int64_t kLargestAnswer = 32 << 20, kLargestDownload = 512 << 20;

HttpRequest HttpRequest::Get(std::string url, const HttpFields& query) {
  if (!query.empty()) url += (url.find('?') == url.npos ? "?" : "&") + EncodeForm(query);
  return {std::move(url)};
}

HttpRequest HttpRequest::Post(std::string url, HttpFields form) { return {std::move(url), std::move(form)}; }

HttpRequest HttpRequest::PostParts(std::string url, std::vector<HttpPart> parts) {
  return {std::move(url), std::move(parts)};
}

HttpRequest HttpRequest::Download(std::string url, std::string file) {
  HttpRequest request{std::move(url)};
  request.file = std::move(file);
  return request;
}

// One request under way. The courier's thread owns what stands below `done` until that is set.
struct Http::Call {
  HttpRequest request;
  Callback callback;
  CancelToken token;
  int64_t number = 0;
  double waited = 0;  // seconds of frames
  // Set by the frame's thread; the courier sees it in DropFinished and ends the transfer there,
  // since the easy handles are used on its thread.
  std::atomic<bool> abandoned{false};

  std::atomic<bool> done{false};
  HttpReply reply;
  CURL* easy = nullptr;
  curl_slist* headers = nullptr;
  curl_mime* parts = nullptr;
  std::FILE* file = nullptr;
  char problem[CURL_ERROR_SIZE] = "";

  // Once PublishFile has renamed the partial file there is nothing left to remove; after a failure
  // or a cancellation the leftovers go here.
  ~Call() {
    if (!request.file.empty()) std::remove(PartialFile().c_str());
  }
  // Its own, or a download given up late would take the file of its successor with it.
  std::string PartialFile() const { return request.file + ".part" + std::to_string(number); }
  // The limit itself still passes: an answer of 33554432 bytes is taken, one byte more is too
  // large.
  bool IsTooLarge() const { return reply.size > (request.file.empty() ? kLargestAnswer : kLargestDownload); }
  void Begin(CURLM* multi);
  void Configure();
  void Finish(CURLM* multi, CURLcode result);
  void FailWith(std::string error);
  void PublishFile();
  void Undergo(const Answers::Tamperer& change);
  static size_t Receive(const char* data, size_t one, size_t count, void* call);
};

size_t Http::Call::Receive(const char* data, size_t, size_t count, void* self) {
  Call& call = *static_cast<Call*>(self);
  // Counted before the check, so that Finish finds the same excess. The 0 returned makes libcurl
  // break off the transfer.
  call.reply.size += int64_t(count);
  if (call.IsTooLarge()) return 0;
  if (call.request.progress) {
    curl_off_t whole = 0;
    curl_easy_getinfo(call.easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &whole);
    // For a packed answer the announced length is the packed one, but the size counts unpacked
    // bytes: 1500 over 1000 would read as 1.5 without the cap.
    if (whole > 0) *call.request.progress = std::min(1.0f, float(call.reply.size) / float(whole));
  }
  if (call.file) return std::fwrite(data, 1, count, call.file);
  call.reply.body.append(data, count);
  return count;
}

void Http::Call::FailWith(std::string error) {
  reply.outcome = Outcome::NoConnection;
  reply.status = 0;
  reply.error = std::move(error);
}

void Http::Call::Begin(CURLM* multi) {
  easy = curl_easy_init();
  if (!request.file.empty()) {
    file = std::fopen(PartialFile().c_str(), "wb");
    if (!file) {
      FailWith("Cannot write " + request.file + ": " + std::strerror(errno));
      // CURLE_OK and the status 0 of a handle that was not used leave the error from FailWith as
      // it is.
      return Finish(multi, CURLE_OK);
    }
  }
  Configure();
  curl_multi_add_handle(multi, easy);
}

void Http::Call::Configure() {
  // curl_easy_setopt takes variable arguments and converts nothing, so a value must come in the
  // exact type, as 1L for a long.
  auto set = [this](CURLoption option, auto value) { curl_easy_setopt(easy, option, value); };
  set(CURLOPT_PRIVATE, this);
  set(CURLOPT_URL, request.url.c_str());
  set(CURLOPT_PROTOCOLS_STR, "http,https");
  set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
  set(CURLOPT_FOLLOWLOCATION, 1L);
  set(CURLOPT_MAXREDIRS, 10L);
  set(CURLOPT_ACCEPT_ENCODING, "gzip, deflate");  // newer kinds keep the local servers busy for long
  set(CURLOPT_TIMEOUT, long(std::max(0, request.timeout)));
  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_QUICK_EXIT, 1L);  // the end of the game does not wait for a name server
  set(CURLOPT_ERRORBUFFER, problem);
  set(CURLOPT_WRITEFUNCTION, &Receive);
  set(CURLOPT_WRITEDATA, this);
  // The local servers are never behind a proxy.
  if (request.url.starts_with("http://127.0.0.1")) set(CURLOPT_PROXY, "");

  headers = curl_slist_append(headers, "Expect:");  // no extra round trip before a large form
  for (auto& [name, value] : request.headers) {
    // libcurl sends a header without a value when the line ends in a semicolon; with a bare colon
    // it would leave the header out.
    std::string line = value.empty() ? name + ';' : name + ": " + value;
    std::erase_if(line, [](char c) { return c == '\r' || c == '\n'; });
    headers = curl_slist_append(headers, line.c_str());
  }
  set(CURLOPT_HTTPHEADER, headers);

  if (auto* form = std::get_if<HttpFields>(&request.body)) {
    // libcurl copies the text, which ends with this block; the size is set first because the copy
    // goes by it.
    const std::string text = EncodeForm(*form);
    set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(text.size()));
    set(CURLOPT_COPYPOSTFIELDS, text.c_str());
  } else if (auto* list = std::get_if<std::vector<HttpPart>>(&request.body)) {
    parts = curl_mime_init(easy);
    for (const HttpPart& each : *list) {
      curl_mimepart* part = curl_mime_addpart(parts);
      curl_mime_name(part, each.name.c_str());
      curl_mime_data(part, each.data.data(), each.data.size());
      if (!each.type.empty()) curl_mime_type(part, each.type.c_str());
      if (!each.fileName.empty()) curl_mime_filename(part, each.fileName.c_str());
    }
    set(CURLOPT_MIMEPOST, parts);
  }
}

void Http::Call::Finish(CURLM* multi, CURLcode result) {
  long status = 0;
  curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
  reply.status = int32_t(status);
  // Asked first: stopping in Receive also gives a libcurl error, and its text would hide the real
  // cause.
  if (IsTooLarge()) {
    reply.body = std::string();
    FailWith("The answer is too large");
  } else if (result != CURLE_OK) {
    FailWith(*problem ? problem : curl_easy_strerror(result));
  } else if (status >= 400) {
    reply.outcome = Outcome::BadStatus;
    reply.error = "The server answered with status " + std::to_string(status);
  }
  // fclose writes out what is still buffered, so a full disk may not show up before this.
  if (file && std::fclose(std::exchange(file, nullptr)) != 0) FailWith("Cannot write " + request.file);
  curl_multi_remove_handle(multi, easy);
  curl_easy_cleanup(easy);
  curl_mime_free(parts);
  curl_slist_free_all(headers);
  // Comes last, because from here on the frame's thread may read and move the reply.
  done = true;
}

void Http::Call::PublishFile() {
  if (request.file.empty() || !reply.IsDone()) return;
  // Reached after success alone, so a failed download leaves an older file under this name as it
  // was.
  if (std::rename(PartialFile().c_str(), request.file.c_str()) != 0) {
    FailWith("Cannot write " + request.file + ": " + std::strerror(errno));
  }
}

void Http::Call::Undergo(const Answers::Tamperer& change) {
  if (!change || !reply.IsDone()) return;
  if (request.file.empty()) return change(request.url, reply.body);
  std::string bytes = ReadFile(PartialFile()).value_or("");
  change(request.url, bytes);
  WriteFileSafely(PartialFile(), bytes, {.flush = false});
}

// The thread that carries requests out, so that neither a slow frame nor a pause holds them up.
class Http::Courier {
 public:
  Courier() : multi(curl_multi_init()), thread([this] { Run(); }) {}
  ~Courier() {
    stopping = true;
    // Ends a poll that might otherwise sleep for up to a second. The multi handle goes after the
    // thread that uses it.
    Wake();
    thread.join();
    curl_multi_cleanup(multi);
  }

  void Take(std::shared_ptr<Call> call) {
    {
      std::lock_guard lock(mutex);
      waiting.push_back(std::move(call));
    }
    Wake();
  }
  // libcurl allows this call from other threads, and a wake-up that comes before the poll still
  // ends it at once.
  void Wake() { curl_multi_wakeup(multi); }
  void GoOneByOne(bool on) { oneByOne = on; }
  void WaitFor(const std::vector<std::shared_ptr<Call>>& calls) {
    std::unique_lock lock(mutex);
    finished.wait(lock, [&] {
      return std::all_of(calls.begin(), calls.end(), [](auto& call) { return call->done.load(); });
    });
  }

 private:
  void Run() {
    while (!stopping) {
      BeginWaiting();
      int running = 0;
      curl_multi_perform(multi, &running);
      int left = 0;
      while (CURLMsg* message = curl_multi_info_read(multi, &left)) {
        if (message->msg != CURLMSG_DONE) continue;
        Call* call = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &call);
        // The result is passed by value, since Finish removes the handle and the message does not
        // outlive that.
        call->Finish(multi, message->data.result);
      }
      DropFinished();
      if (!CanBegin()) curl_multi_poll(multi, nullptr, 0, 1000, nullptr);
    }
    // What is left in active still has its handle in multi, and must be taken out before the
    // destructor cleans that up.
    for (auto& call : active) call->Finish(multi, CURLE_ABORTED_BY_CALLBACK);
  }

  bool CanBegin() {
    std::lock_guard lock(mutex);
    return !waiting.empty() && (active.empty() || !oneByOne);
  }

  void BeginWaiting() {
    while (CanBegin()) {
      {
        std::lock_guard lock(mutex);
        active.push_back(std::move(waiting.front()));
        waiting.erase(waiting.begin());
      }
      active.back()->Begin(multi);
    }
  }

  void DropFinished() {
    for (auto& call : active) {
      if (call->abandoned && !call->done) call->Finish(multi, CURLE_ABORTED_BY_CALLBACK);
    }
    std::lock_guard lock(mutex);  // or the one who waits might miss it
    if (std::erase_if(active, [](auto& call) { return call->done.load(); }) > 0) finished.notify_all();
  }

  CURLM* multi;
  std::mutex mutex;
  std::condition_variable finished;
  // waiting is shared under the mutex; active is used by the courier's thread alone.
  std::vector<std::shared_ptr<Call>> waiting, active;
  std::atomic<bool> stopping{false}, oneByOne{false};
  // Declared last, so that it starts when all that Run uses is ready.
  std::thread thread;
};

Http::Http() {
  curl_global_init(CURL_GLOBAL_DEFAULT);
  courier = std::make_unique<Courier>();
  frames = The<Loop>().On(Phase::Answers, [this] { BeginFrame(); });
}

Http::~Http() {
  // Joins the thread, which must be done with libcurl before the global cleanup.
  courier.reset();
  curl_global_cleanup();
}

void Http::Send(HttpRequest request, Callback callback, CancelToken token) {
  auto call = std::make_shared<Call>();
  call->request = std::move(request);
  call->callback = std::move(callback);
  call->token = std::move(token);
  call->number = ++sent;
  calls.push_back(call);
  // A replaced answer also stays in calls until BeginFrame, so the callback does not run inside
  // Send.
  if (auto answer = The<Answers>().TakeReplacement(call->request.url)) {
    call->reply = std::move(*answer);
    if (!call->request.file.empty()) {
      WriteFileSafely(call->PartialFile(), std::exchange(call->reply.body, {}));
    }
    call->done = true;
  } else {
    courier->Take(std::move(call));
  }
}

Task<HttpReply> Http::Fetch(HttpRequest request, CancelToken token) {
  Completion<HttpReply> completion;
  auto deliver = [completion](const HttpReply& reply) mutable {
    // Errors and bad statuses complete the task with the reply; a cancelled request cancels it.
    reply.outcome == Outcome::Cancelled ? completion.Cancel() : completion.Complete(reply);
  };
  Send(std::move(request), deliver, std::move(token));
  return completion.Wait();
}

void Http::FinishBeforeFrame(bool on) {
  finishBeforeFrame = on;
  courier->GoOneByOne(on);
}

void Http::BeginFrame() {
  // Waits for the transfers alone; an answer on hold is still kept back below.
  if (finishBeforeFrame) courier->WaitFor(calls);
  const auto asked = calls;  // what a callback asks for is for the next frame
  for (const auto& call : asked) {
    std::optional<HttpReply> reply = TakeReply(*call);
    if (!reply) continue;
    std::erase(calls, call);
    // Ends here, with all that it holds: the courier may be the last to let the call go.
    const Callback callback = std::exchange(call->callback, nullptr);
    try {
      if (callback) callback(*reply);
    } catch (...) {
      LogCaught("Whoever asked for " + call->request.url.substr(0, call->request.url.find('?')) +
                " failed over the answer");
    }
  }
}

std::optional<HttpReply> Http::TakeReply(Call& call) {
  Answers& answers = The<Answers>();
  call.waited += The<Clock>().UnscaledDelta();
  const bool cancelled = call.token.IsCancelled();
  // A finished reply beats the time-out: with a limit of 10 and 12 seconds waited, it is still
  // delivered. Cancelling beats both. While an answer is on hold, waited goes on growing, and at
  // 10 the call is late.
  if (!cancelled && call.done && !answers.MustWait(&call, call.request.url)) {
    call.Undergo(answers.tamperer);
    call.PublishFile();
    return std::move(call.reply);
  }
  const bool late = call.request.timeout > 0 && call.waited >= call.request.timeout;
  if (!cancelled && !late) return std::nullopt;

  answers.Forget(&call);
  call.abandoned = true;
  courier->Wake();
  if (cancelled) return HttpReply{Outcome::Cancelled, 0, "The request was cancelled"};
  return HttpReply{Outcome::NoConnection, 0, "The request timed out"};
}

}  // namespace engine
