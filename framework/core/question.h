#pragma once
#include "engine/core/task.h"
#include "foundation/base/callbacks.h"

namespace Tovaru::GameCore {

// An alert's answer as something to wait for. There is none when no view could show the alert.
//
//   Question<bool> question;
//   alerts.AddAlert<SaveRestoreAlert>(question.Answer(true), question.Answer(false));
//   std::optional<bool> restore = co_await question.Wait();
//
template <class T>
class Question {
 public:
  Block<> Answer(T value) const {
    return [waiting = waiting, value] { waiting->answer.Complete(value); };
  }
  engine::Task<std::optional<T>> Wait() {  // after the alert has its answers
    engine::Task<std::optional<T>> answer = waiting->answer.Wait();
    waiting.reset();
    return answer;
  }

 private:
  struct Waiting {
    ~Waiting() { answer.Complete(std::nullopt); }  // the alert has gone unanswered
    engine::Completion<std::optional<T>> answer;
  };
  std::shared_ptr<Waiting> waiting = std::make_shared<Waiting>();
};

}  // namespace Tovaru::GameCore
