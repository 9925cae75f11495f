/*
 * Turns flags, focus and text into colours and pictures. A flag that really changes leads through
 * UpdateView to ShowState, which sets the colours and asks a SpriteRequest for the picture, or
 * puts back the one the widget was made with. The input field works out a single state by priority
 * instead, and the error view passes its own flag on to such a field.
 */
#include "framework/ui/widgets/state_widgets.h"

namespace Tovaru::GameCore {

namespace {

// Undefined is -1, and ByState would throw on it, so callers test with this before they index.
bool IsALook(WidgetState state) { return state >= WidgetState::Normal && state <= WidgetState::Disabled; }

// Shows the picture of a look, or the widget's own one when the look names none.
void ShowSpriteOfLook(engine::Component& widget, SpriteRequest& request, const CoreSpriteName& name,
                      const SpriteRequest::Sprite& own, Block<SpriteRequest::Sprite> show) {
  // Cancelled even when no load follows: a slow picture of the former look would otherwise land on
  // top of the widget's own.
  request.Cancel();
  if (name.IsEmpty()) return show(own);
  request.Load(widget, name, std::move(show));
}

Block<SpriteRequest::Sprite> ShowOn(engine::Ref<engine::ui::Image> image) {
  return [image](SpriteRequest::Sprite sprite) {
    // The request watches the widget, but the image may lie on another object and be gone sooner.
    if (image) image->SetSprite(std::move(sprite));
  };
}

}  // namespace

void StateFlags::SetFlag(WidgetState which, bool on) {
  // With Loading set, switching Error off changes nothing, as Error wasn't set, while switching it
  // on replaces Loading.
  if ((flag == which) == on) return;
  flag = on ? which : WidgetState::Normal;
  UpdateView();
}

// ---- Any graphics ----

void SimpleGraphicsStateExtender::OnCreated() {
  // Entry i of sprites, defaultSprites and requests belongs together, so the three must keep the
  // same order and length.
  for (const GraphicsState& entry : sprites) defaultSprites.push_back(entry.image->GetSprite());
  requests.resize(sprites.size());
  // A ShowState before this point found no requests and set colours only. The reset keeps
  // UpdateView from skipping the same state, so the pictures follow.
  currentState = WidgetState::Undefined;
  UpdateView();
}

void SimpleGraphicsStateExtender::ShowState(WidgetState state) {
  if (!IsALook(state) || std::exchange(currentState, state) == state) return;
  for (const GraphicsColorState& entry : colors) {
    if (entry.graphic) entry.graphic->SetColor(entry.colors[state]);
  }
  for (size_t i = 0; i < requests.size(); ++i) {
    ShowSpriteOfLook(*this, requests[i], sprites[i].names[state], defaultSprites[i],
                     ShowOn(sprites[i].image));
  }
}

// ---- The button ----

void StateExtendedButton::OnCreated() {
  Button::OnCreated();
  if (targetImage) defaultSprite = targetImage->GetSprite();
  ShowIcon(defaultSprite);
}

void StateExtendedButton::ShowLook(engine::ui::Look look, bool atOnce) {
  Button::ShowLook(look, atOnce);
  UpdateView();
}

void StateExtendedButton::UpdateView() {
  if (!IsActive()) return;  // it is asked again when it comes into effect
  // A flag outranks the button's own look: one that is loading and disabled still shows Loading.
  const bool isOff = flag == WidgetState::Normal && GetLook() == engine::ui::Look::Disabled;
  ShowState(isOff ? WidgetState::Disabled : flag);
}

void StateExtendedButton::ShowState(WidgetState state) {
  if (!IsALook(state)) return;
  if (targetText) targetText->SetColor(graphicsColors[state]);
  if (backgroundImage) backgroundImage->SetColor(backgroundColors[state]);
  if (!targetImage || !HasCoreAtlas()) return;
  targetImage->SetColor(graphicsColors[state]);
  ShowSpriteOfLook(*this, request, spriteNames[state], defaultSprite,
                   [this](SpriteRequest::Sprite sprite) { ShowIcon(std::move(sprite)); });
}

void StateExtendedButton::ShowIcon(SpriteRequest::Sprite sprite) {
  const bool hasIcon = targetImage && sprite;
  // Without a targetImage there is no icon, so the text stays on.
  if (targetText) targetText->GetObject().SetActive(!hasIcon || textAlwaysShow);
  if (!targetImage) return;
  // hasIcon was worked out above because the move may leave sprite empty.
  targetImage->SetSprite(std::move(sprite));
  targetImage->GetObject().SetActive(hasIcon || imageAlwaysShow);
}

// ---- The field ----

void StateExtendedInputField::OnStarted() {
  // Until this is set UpdateVisualState returns early, so a ShowLook before the start can't
  // replace the picture that is recorded below. It is asked once, and an atlas that arrives later
  // goes unnoticed.
  hasAtlas = HasCoreAtlas();
  background = GetObject().Find<engine::ui::Image>();
  if (background) defaultSprite = background->GetSprite();
  bag += OnChanged().Subscribe([this](const std::string&) { UpdateVisualState(); });
  UpdateVisualState();
}

void StateExtendedInputField::SetOnError(bool on) {
  if (std::exchange(isOnError, on) != on) UpdateVisualState();
}

void StateExtendedInputField::ShowLook(engine::ui::Look look, bool atOnce) {
  InputField::ShowLook(look, atOnce);
  UpdateVisualState();
}

void StateExtendedInputField::UpdateVisualState() {
  if (!hasAtlas) return;
  // An error outranks focus, and focus outranks the text: a focused field with text and an error
  // is Error, then Active once the error is cleared, then Filled when focus is lost.
  const State state = isOnError        ? State::Error
                      : IsFocused()    ? State::Active
                      : Text().empty() ? State::Empty
                                       : State::Filled;
  // The state is stored before the background is tested, so CurrentState is right for a field
  // without a picture too.
  if (std::exchange(currentState, state) == state || !background) return;
  const FieldLook& look = looks[size_t(state)];
  background->SetColor(look.color);
  if (Hint()) Hint()->SetColor(look.hintColor);
  ShowSpriteOfLook(*this, request, look.sprite, defaultSprite, ShowOn(background));
}

void ErrorInputView::SetError(bool on) {
  if (std::exchange(isError, on) == on) return;
  title->SetColor(on ? titleErrorColor : titleNormalColor);
  inputField->SetOnError(on);
  errorTextContainer->SetActive(on);
}

// Sets the text alone; SetError decides whether it is seen, so the two may be called in either
// order.
void ErrorInputView::SetErrorMessage(std::string message) {
  if (message == errorMessage) return;
  errorMessage = std::move(message);
  errorText->SetText(errorMessage);
}

}  // namespace Tovaru::GameCore
