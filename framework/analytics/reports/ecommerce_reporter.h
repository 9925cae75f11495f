#pragma once
#include "foundation/adapters/commerce.h"

namespace Tovaru::Analytics {

// What the shop shows and sells, in the form of the analytics library. Prices are in millionths.
namespace Ecommerce {

using namespace GameCore::Adapters;

int64_t Micros(double price);  // cut from its decimal text, as 2.01 times a million is 2009999.99...

engine::Json CreatePriceAmount(const CommercePrice& price);
engine::Json CreateScreenView(const CommerceScreenView& screen);
engine::Json CreateReferrer(const CommerceReferrer& referrer);
engine::Json CreateProduct(const CommerceProduct& product);
engine::Json CreateOrder(const CommerceOrder& order);  // of one item

}  // namespace Ecommerce

}  // namespace Tovaru::Analytics
