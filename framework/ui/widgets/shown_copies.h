#pragma once
#include "engine/scene/templates.h"

namespace Tovaru {

// A short list of copies of a hidden pattern, which lie beside it. They are used again, in their order.
template <class T>
class ShownCopies {
 public:
  T& Add() {
    engine::Object& source = pattern->GetObject();
    if (shown == copies.size()) copies.emplace_back(&engine::Copy(source, source.Parent()).template Get<T>());
    T& copy = *copies[shown++];
    copy.GetObject().SetActive(true);
    return copy;
  }

  void Clear() {
    for (; shown > 0; --shown) copies[shown - 1]->GetObject().SetActive(false);
  }

  engine::Ref<T> pattern;

 private:
  std::vector<engine::Ref<T>> copies;
  size_t shown = 0;
};

}  // namespace Tovaru
