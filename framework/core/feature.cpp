/*
 * Guards InitProcess with the state: Initialize keeps the task of Run for later callers, and Run
 * turns the outcome, thrown or returned, into the next state.
 */
#include "framework/core/feature.h"

#include "foundation/base/logger.h"

using engine::Task;

namespace Tovaru::GameCore {

Task<AsyncResult> Feature::Initialize(FeaturesInitOptions options, IFeatureStorage& storage) {
  if (state == InitializeState::Initialized) return Task<AsyncResult>::Done();
  if (state == InitializeState::NotInitialized) {
    // Set before Run, which may finish at once and must have the last word on the state.
    state = InitializeState::Initializing;
    running = Run(std::move(options), storage);
  }
  return running;
}

Task<AsyncResult> Feature::Run(FeaturesInitOptions options, IFeatureStorage& storage) {
  AsyncResult result;
  try {
    result = co_await InitProcess(std::move(options), storage);
  } catch (const std::exception& error) {
    result = AsyncResult(kLocalFailure, error.what());
  }
  state = result.Success() ? InitializeState::Initialized : InitializeState::NotInitialized;
  Logger::Log(name, result.Success() ? "Initialized" : "Not initialized");
  // Raised after the state has changed, so listeners already find the feature initialized.
  if (result.Success()) initialized.Raise();
  co_return result;
}

}  // namespace Tovaru::GameCore
