/*
 * Turns a kind, a request or a custom key into a plan, creates the plan's template, injects its
 * data and hands the fragment to the stack. An empty address means nothing to show at every stage,
 * so a missing row, a failed test and an unknown template all end with Show returning false. The
 * factory equips each new system with the shared catalogue and its own providers.
 */
#include "framework/ui/panels/fragments_system.h"

#include "foundation/base/logger.h"
#include "framework/ui/panels/fragments_controller.h"

namespace Tovaru::GameCore::Features::Screens {

bool IsScreenTemplate(const std::string& address) {
  if (address.empty()) return false;
  if (engine::The<engine::Assets<engine::Template>>().Exists(address)) return true;
  Logger::Error("Screens Feature", "There is no template \"" + address + "\"");
  return false;
}

FragmentPlan FragmentCatalogue::FindRow(Key key, const void* asked) const {
  const auto row = rows.find(key);
  // A key without a row gives an empty plan, which is turned down silently, while a row whose
  // template is missing is logged.
  FragmentPlan plan = row == rows.end() ? FragmentPlan() : row->second(asked);
  return IsScreenTemplate(plan.address) ? plan : FragmentPlan();
}

std::string ExternalFragments::GetCustomFragment(const std::string& key) const {
  // Built on the first lookup and then kept, so entries added to customFragments later are not
  // seen.
  if (!byKey) {
    byKey.emplace();
    for (size_t i = 0; i < customFragments.size(); ++i) {
      const FragmentWithKey& entry = customFragments[i];
      if (entry.key.empty() || entry.fragment.empty()) {
        Logger::Error("Screens Feature",
                      engine::Format("No key or custom fragment with index = {0}", int32_t(i)));
      } else {
        (*byKey)[entry.key] = entry.fragment;
      }
    }
  }
  const auto known = byKey->find(key);
  return known == byKey->end() ? "" : known->second;
}

// ---- The system of one panel ----

FragmentsSystem::FragmentsSystem(FragmentsController* stack,
                                 std::shared_ptr<const FragmentCatalogue> catalogue)
    : stack(stack), catalogue(std::move(catalogue)) {}

bool FragmentsSystem::Show(const FragmentPlan& plan, const FragmentOptions& options) {
  if (!plan || !stack) return false;
  // An empty stack is switched off, and the fragment has to be created before it is given anything.
  engine::Object& view = engine::Instantiate(plan.address, stack->GetObject().Parent());
  Fragment* fragment = nullptr;
  // The stack is not touched until both steps succeed. If either throws, the new object is
  // destroyed and whatever was open stays as it was.
  try {
    fragment = &view.Get<Fragment>();
    plan.inject(view, *this);
  } catch (...) {
    engine::LogCaught("The fragment \"" + plan.address + "\" cannot be shown");
    view.Destroy();
    return false;
  }
  stack->AddFragment(*fragment, options);
  return true;
}

bool FragmentsSystem::CloseCurrentFragment() { return stack && stack->CloseCurrent(); }

void FragmentsSystem::AddCustomFragmentProvider(Provider provider) {
  if (provider) providers.push_back(std::move(provider));
}

void FragmentsSystem::RemoveCustomFragmentProvider(const Provider& provider) {
  if (const auto at = std::ranges::find(providers, provider); at != providers.end()) providers.erase(at);
}

FragmentPlan FragmentsSystem::FindCustomFragment(const std::string& key,
                                                 const CustomFragmentOptions& options) const {
  for (const Provider& provider : providers) {
    const std::string address = provider->GetCustomFragment(key);
    // An empty answer or a missing template does not end the search; the next provider is asked.
    if (!IsScreenTemplate(address)) continue;
    // The plan refers to the caller's options, so it must be used while they exist. A view that
    // takes no data is shown without it.
    return {address, [&options](engine::Object& view, FragmentsSystem&) {
              if (auto* taker = view.Find<IDataInjectingFragment>()) taker->Inject(options.Data);
            }};
  }
  return {};
}

void FragmentsSystemFactory::AddCustomFragmentProvider(FragmentsSystem::Provider provider) {
  providers.push_back(std::move(provider));
}

std::unique_ptr<FragmentsSystem> FragmentsSystemFactory::Create(FragmentsController* stack) const {
  auto system = std::make_unique<FragmentsSystem>(stack, catalogue);
  for (const auto& provider : providers) system->AddCustomFragmentProvider(provider);
  // The factory's providers are in place before the event, so those that a listener adds are asked
  // after them.
  building.Raise(*system);
  return system;
}

}  // namespace Tovaru::GameCore::Features::Screens
