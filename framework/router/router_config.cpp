#include "framework/router/router_config.h"

#include "engine/core/log.h"

namespace Tovaru::Managers::Router {

namespace {

template <class T>
const T* Find(const std::vector<T>& items, const BaseKey& key) {
  auto at = std::find_if(items.begin(), items.end(), [&](const T& item) { return key.Equals(BaseKey(item.identifier)); });
  return at == items.end() ? nullptr : &*at;
}

}  // namespace

const SceneData* RouterConfig::GetScene(const SceneKey& key) const {
  const SceneData* found = Find(scenes, key);
  if (!found) engine::LogInfo("Сцены с указанным ключом не существует: " + key.Text());
  return found;
}

const RoutData* RouterConfig::GetRout(const RoutKey& key) const {
  for (const RoutGroupData& group : routGroups) {
    if (const RoutData* found = Find(group.routs, key)) return found;
  }
  engine::LogInfo("Роута с указанным ключом не существует: " + key.Text());
  return nullptr;
}

const LoadingScreenData* RouterConfig::GetLoadingScreen(const LoadingScreenKey& key) const {
  if (key.IsEmpty()) return nullptr;
  const LoadingScreenData* found = Find(loadingScreens, key);
  if (!found) engine::LogInfo("Экрана загрузки с указанным ключом не существует: " + key.Text());
  return found;
}

int32_t RouterConfig::GetRoutSortOrder(const RoutData& data) const {
  for (const RoutSortOrderData& order : routSortOrders) {
    if (order.routDataTypeName == data.type) return order.defaultSortOrder;
  }
  return 0;
}

}  // namespace Tovaru::Managers::Router
