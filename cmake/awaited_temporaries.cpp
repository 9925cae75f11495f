// Ends with 0 when a temporary inside a co_await ends exactly once. Some compilers end it twice.
#include <coroutine>

int alive = 0;

struct Counted {
  Counted() { ++alive; }
  Counted(const Counted&) { ++alive; }
  ~Counted() { --alive; }
};
struct Arguments {
  Counted member;
};
struct Work {
  struct promise_type {
    Work get_return_object() { return {}; }
    std::suspend_never initial_suspend() { return {}; }
    std::suspend_never final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() {}
  };
};

template <class T>
std::suspend_never Take(T) {
  return {};
}

Work Wait(Counted counted) {
  co_await Take<Arguments>({.member = counted});
  co_await Take([counted] {});
  co_await (alive ? Take<Arguments>({.member = counted}) : Take(counted));
}

int main() {
  Wait({});
  return alive == 0 ? 0 : 1;
}
