#pragma once
#include <any>

namespace Tovaru {

template <class T>
class RoutArgKey;

// One of the values that a screen is opened with. Only its key can make it, so it has the key's type.
class RoutArg {
 public:
  std::string name;
  std::any value;

 private:
  template <class T>
  friend class RoutArgKey;
  RoutArg(std::string name, std::any value) : name(std::move(name)), value(std::move(value)) {}
};
using RoutArgs = std::vector<RoutArg>;

//   inline constexpr RoutArgKey<std::string> offerId{"offer_id"};
//   router->GoTo(offer, {}, false, {offerId("starter")});
//   std::string id = router->GetRoutArgData(offerId);
//
// Where the key is declared, T need only be declared too.
template <class T>
class RoutArgKey {
 public:
  constexpr explicit RoutArgKey(const char* name) : name(name) {}
  const char* Name() const { return name; }
  RoutArg operator()(T value) const { return {name, std::move(value)}; }

 private:
  const char* name;
};

}  // namespace Tovaru
