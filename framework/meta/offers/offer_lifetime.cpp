/*
 * Carries each run of an offer from its start to its purchase, expiry or stop. Events and checks
 * are first turned into a command, by this class or by the game's rules, and Execute alone carries
 * commands out. It changes the state before it reports or raises anything, so listeners find the
 * run already ended and may start the offer again.
 */
#include "framework/meta/offers/offer_lifetime.h"

namespace Tovaru::GameCore::Features::Offers {

// The start is in game seconds, while the duration is worked out from Unix time because a season
// ends on a date. Only the difference is stored, so the two clocks do not mix.
void OfferLifetimeManager::ActivateOffer(const Offer& offer, OfferUserType userType) {
  const OfferActivation activation{.Id = offer.Id,
                                   .UserType = userType,
                                   .StartTime = providers.CurrentTime(),
                                   .DurationOn = offer.DurationOn,
                                   .Duration = offer.CalculateOfferDuration(providers.ActualTime())};
  // Throws if the offer is running already, and then no event is raised.
  state.AddActivation(activation);
  events.activated.Raise(activation, &offer);
}

void OfferLifetimeManager::CheckActivation(const Offer* offer, const OfferActivation& activation) {
  if (!offer) return StopOffer(offer, activation);
  Execute(rules.CheckActivation(*offer, activation), offer, activation);
}

void OfferLifetimeManager::ProcessEvent(const OfferLifetimeEvent& event, const Offer* offer,
                                        const OfferActivation& activation) {
  if (!offer) return StopOffer(offer, activation);
  Execute(CommandFor(event, *offer, activation), offer, activation);
}

void OfferLifetimeManager::StopOffer(const Offer* offer, const OfferActivation& activation) {
  Execute({LifetimeCommandType::Stop}, offer, activation);
}

// The order of the tests does not matter for the single-offer events, which are separate final
// types. Ticks are answered here even when nothing is due, so the rules do not see them.
LifetimeCommand OfferLifetimeManager::CommandFor(const OfferLifetimeEvent& event, const Offer& offer,
                                                 const OfferActivation& activation) {
  using enum LifetimeCommandType;
  // Offline time is a tick too and passes through here. A run that starts at 100 and lasts 60
  // expires at 160, not at 159, and one without DurationOn does not expire by time.
  if (const auto* tick = dynamic_cast<const TickLifetimeEvent*>(&event))
    return {activation.DurationOn && tick->TotalTime >= activation.EndTime() ? Expire : None};
  if (dynamic_cast<const ViewOfferLifetimeEvent*>(&event)) return {View, event.EventData};
  if (dynamic_cast<const CloseOfferLifetimeEvent*>(&event)) return {Close, event.EventData};
  if (dynamic_cast<const PurchaseLifetimeEvent*>(&event)) return {Purchase, event.EventData};
  return rules.ProcessEvent(event, offer, activation);
}

void OfferLifetimeManager::Execute(const LifetimeCommand& command, const Offer* offer,
                                   const OfferActivation& activation) {
  using enum LifetimeCommandType;
  if (command.CommandType == None) return;
  const OfferActivation* running = state.GetActivationById(activation.Id);
  // The same id may already belong to a newer run, so the start time is compared as well.
  // Otherwise an old copy could end a run that a listener has just begun.
  if (!running || !running->IsSameRun(activation)) return;  // a listener was quicker

  switch (command.CommandType) {
    case View: {
      // Has to be asked before the next line, which creates a missing history.
      const bool hadHistory = state.GetHistoryById(activation.Id);
      OfferActivationHistory& history = state.EnsureHistoryExistence(activation.Id);
      history.IncrementViewCount();
      return analytics.ReportOfferView(activation, hadHistory ? &history : nullptr, command.Data);
    }
    case Close:
      // The offer is there, since callers without one are sent to StopOffer. The nested call ends
      // the run as stopped, not as expired.
      if (offer->EndOnClose) StopOffer(offer, activation);
      return;
    case Purchase: {
      // The run ends first and the purchase is counted next, so the report includes it. The
      // history is not touched after Raise, because listeners may add histories and so move them
      // in memory.
      OfferActivationHistory& history = state.EndActivation(activation.Id, providers.CurrentTime());
      history.IncrementPurchaseCount();
      analytics.ReportOfferPurchase(activation, &history, command.Data);
      return events.purchased.Raise(activation, offer);
    }
    case Expire:
      state.EndActivation(activation.Id, providers.CurrentTime());
      return events.expired.Raise(activation, offer);
    // The offer may be null here, and listeners receive it as it is.
    case Stop:
      state.EndActivation(activation.Id, providers.CurrentTime());
      return events.stopped.Raise(activation, offer);
    default:
      return;
  }
}

}  // namespace Tovaru::GameCore::Features::Offers
