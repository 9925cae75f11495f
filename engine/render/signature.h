#pragma once

namespace engine {

// Stands for many numbers in their order, to see whether any of them has changed. That a change leaves it as
// it was has a chance of one in 2^128: no player will ever see it.
struct Signature {
  uint64_t a = 1, b = 2;

  void Add(uint64_t first, uint64_t second) {
    a = Stir(a ^ first, 0x9FB21C651E98DF25);
    b = Stir(b ^ second, 0xD6E8FEB86659FD93);
  }
  void Add(uint64_t number) { Add(number, number); }
  void Add(const Signature& other) { Add(other.a, other.b); }
  friend bool operator==(const Signature&, const Signature&) = default;

 private:
  static uint64_t Stir(uint64_t number, uint64_t factor) {
    __extension__ using Wide = unsigned __int128;
    const Wide product = Wide(number) * factor;
    return uint64_t(product) ^ uint64_t(product >> 64);
  }
};

}  // namespace engine
