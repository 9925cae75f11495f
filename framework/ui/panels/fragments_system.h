#pragma once
#include <typeindex>

#include "engine/scene/object.h"
#include "framework/ui/panels/fragment_kinds.h"

namespace Tovaru::GameCore::Features::Screens {

class FragmentsController;
class FragmentsSystem;

// How one fragment comes about. Without a template there is nothing to show.
struct FragmentPlan {
  std::string address;
  Block<engine::Object&, FragmentsSystem&> inject;  // after it was created, before it starts

  explicit operator bool() const { return !address.empty(); }
};

// What can be shown. Each module adds the rows of its own fragments, by a kind or by the type of a request:
//
//   catalogue.Add(ClanFragmentKind::Games, "clans/games");
//   catalogue.Add<ClanInfoFragment, ShowClanInfo>("clans/info",
//       [&core](ClanInfoFragment& view, FragmentsSystem& system, const ShowClanInfo& request) {
//         view.Inject(core, system, request.clan, request.tab);
//       });
//
//   system.ShowFragment(ClanFragmentKind::Games);
//   system.ShowFragment(ShowClanInfo{clan, InfoType::Info});
//
// A later row takes the place of an earlier one. A row with a test shows nothing for what fails it.
class FragmentCatalogue {
 public:
  template <class View, class Asked>
  using Injection = std::function<void(View&, FragmentsSystem&, const Asked&)>;
  template <class Asked>
  using Test = std::function<bool(const Asked&)>;

  template <FragmentKind Kind>
  void Add(Kind kind, std::string address) {
    Add<engine::Component>(kind, std::move(address), {});
  }
  template <class View, FragmentKind Kind>
  void Add(Kind kind, std::string address, Injection<View, FragmentOptions> inject,
           Test<FragmentOptions> serves = {}) {
    AddRow<View, FragmentOptions>({typeid(Kind), int32_t(kind)}, std::move(address), std::move(inject),
                                  std::move(serves));
  }
  template <class View, class Request>
  void Add(std::string address, Injection<View, Request> inject, Test<Request> serves = {}) {
    AddRow<View, Request>({typeid(Request), 0}, std::move(address), std::move(inject), std::move(serves));
  }

  // The plan borrows what it was asked with.
  template <class What>
  FragmentPlan Find(const What& what, const FragmentOptions& options) const {
    if constexpr (FragmentKind<What>) {
      return FindRow({typeid(What), int32_t(what)}, &options);
    } else {
      return FindRow({typeid(What), 0}, &what);
    }
  }

 private:
  using Key = std::pair<std::type_index, int32_t>;
  using Row = std::function<FragmentPlan(const void* asked)>;

  template <class View, class Asked>
  void AddRow(Key key, std::string address, Injection<View, Asked> inject, Test<Asked> serves) {
    rows[key] = [address, inject, serves](const void* given) -> FragmentPlan {
      const Asked* asked = static_cast<const Asked*>(given);
      if (serves && !serves(*asked)) return {};
      return {address, [inject, asked](engine::Object& view, FragmentsSystem& system) {
                if (inject) inject(view.Get<View>(), system, *asked);
              }};
    };
  }
  FragmentPlan FindRow(Key key, const void* asked) const;

  std::map<Key, Row> rows;
};

// Knows fragments by a key, as the game's own pages are.
class ICustomFragmentProvider {
 public:
  virtual ~ICustomFragmentProvider() = default;
  virtual std::string GetCustomFragment(const std::string& key) const = 0;  // its template, or ""
};

// A custom fragment that takes the data of its options.
class IDataInjectingFragment {
 public:
  virtual ~IDataInjectingFragment() = default;
  virtual void Inject(const FragmentData& data) = 0;
};

// Custom fragments out of a configuration. Of two with one key the later one counts.
class ExternalFragments : public ICustomFragmentProvider {
 public:
  struct FragmentWithKey {
    std::string key, fragment;

    static void Fields(auto& self, auto& field) {
      field("key", self.key);
      field("fragment", self.fragment);
    }
  };
  std::vector<FragmentWithKey> customFragments;

  std::string GetCustomFragment(const std::string& key) const override;

  static void Fields(auto& self, auto& field) { field("customFragments", self.customFragments); }

 private:
  mutable std::optional<std::map<std::string, std::string>> byKey;
};

// Opens fragments on the stack of one panel. Its operations say whether anything was shown.
class FragmentsSystem final : public engine::Referable {
 public:
  using Provider = std::shared_ptr<const ICustomFragmentProvider>;

  FragmentsSystem(FragmentsController* stack, std::shared_ptr<const FragmentCatalogue> catalogue);

  template <class KindOrRequest>
  bool ShowFragment(const KindOrRequest& what, const FragmentOptions& options = {}) {
    return Show(catalogue->Find(what, options), options);
  }
  bool ShowCustomFragment(const std::string& key, const CustomFragmentOptions& options = {}) {
    return Show(FindCustomFragment(key, options), options);
  }
  bool Show(const FragmentPlan& plan, const FragmentOptions& options);
  bool CloseCurrentFragment();

  // The first provider that knows a key wins.
  void AddCustomFragmentProvider(Provider provider);
  void RemoveCustomFragmentProvider(const Provider& provider);
  FragmentPlan FindCustomFragment(const std::string& key, const CustomFragmentOptions& options) const;

  // What opens the context menus of this panel's pages, where it has such.
  engine::Ref<engine::Component> ContextController;

 private:
  engine::Ref<FragmentsController> stack;
  std::shared_ptr<const FragmentCatalogue> catalogue;
  std::vector<Provider> providers;
};

// Gives every panel with a stack a system of its own. All share one catalogue.
class FragmentsSystemFactory {
 public:
  FragmentCatalogue& Catalogue() { return *catalogue; }
  // For all systems that are made from now on.
  void AddCustomFragmentProvider(FragmentsSystem::Provider provider);
  const engine::Event<FragmentsSystem&>& FragmentsSystemBuilding() const { return building; }
  std::unique_ptr<FragmentsSystem> Create(FragmentsController* stack) const;  // without one it can only find

 private:
  std::shared_ptr<FragmentCatalogue> catalogue = std::make_shared<FragmentCatalogue>();
  std::vector<FragmentsSystem::Provider> providers;
  engine::EventSource<FragmentsSystem&> building;
};

// False for no address, and with an error for one that leads nowhere.
bool IsScreenTemplate(const std::string& address);

}  // namespace Tovaru::GameCore::Features::Screens
