#include "app/stand_ins/local_store.h"

#include "app/stand_ins/local_window.h"
#include "engine/core/wait.h"
#include "engine/data/translations.h"
#include "engine/platform/store.h"
#include "engine/scene/templates.h"

namespace app {

namespace {

using namespace engine;

// Stands in for the store's window: a product, its price, and a button that buys it.
class LocalStoreWindow final : public LocalWindow {
 public:
  static Task<bool> Ask(StoreProduct product) {
    const Ref<LocalStoreWindow> window = &Instantiate("stand_ins/store").Get<LocalStoreWindow>();
    window->product->SetText(TitleOf(product));
    window->status->SetText(product.price);
    bool isBought = false;
    const Subscription clicks = window->buy->OnClick().Subscribe([&] {
      isBought = true;
      window->GetObject().Destroy();
    });
    co_await Until([window] { return !window; });
    co_return isBought;
  }

  static void Fields(auto& self, auto& field) {
    LocalWindow::Fields(self, field);
    field("product", self.product);
    field("buy", self.buy);
  }

 private:
  // A real store has the titles of its products itself; this one looks among the game's texts.
  static std::string TitleOf(const StoreProduct& product) {
    for (const std::string& term : {"STORE_PRODUCT_" + product.id, product.title}) {
      if (The<Translations>().Has(term)) return Translate(term);
    }
    return product.title.empty() ? product.id : product.title;
  }

  Ref<ui::Label> product;
  Ref<ui::Button> buy;
};

class LocalStore final : public Store {
  Task<bool> Confirm(StoreProduct product) override { return LocalStoreWindow::Ask(std::move(product)); }
};

}  // namespace

void InstallLocalStore() {
  The<ComponentTypes>().Add<LocalStoreWindow>("LocalStoreWindow");
  Context::Current().Put<Store>(std::make_unique<LocalStore>());
}

}  // namespace app
