#pragma once
#include "clans/core/clan_core.h"
#include "framework/time/moment.h"

namespace Tovaru::Clans {

// The player's side of the chat that is open to all. Only the wait between two messages holds him back, and
// it is for the screens to keep it: his stock of messages is counted, but never used up.
class GlobalChat final : public ClanModule {
 public:
  explicit GlobalChat(ClanCore& core) : core(core) {}
  const GlobalChatConfig& Config() const { return core.Params().globalChat; }

  bool Introduced() const { return saved.introduced; }  // he has agreed to its rules
  void SetIntroduced();                                 // brings the free messages, once

  bool HasMessages() const { return true; }
  int32_t MessagesCount() const { return saved.messagesCount; }
  Outcome TryBuyMessages();
  const engine::Event<int32_t>& OnMessagesCountChanged() const { return countChanged; }

  int64_t NextMessageTime() const { return saved.nextMessageTime; }  // total time
  int64_t TimeTillNextMessage() const;                               // 0 or less: he may write
  const engine::Event<>& OnNextMessageTimeChanged() const { return timeChanged; }

  // For the core: the server has taken a text, or an advert. The wait begins.
  void OnTextSent();
  void OnClanSent();

  std::string SaveKey() const override { return "glbcht"; }
  engine::Json ToJson() const override { return engine::Write(saved); }
  void FromJson(const engine::Json& section) override { saved = engine::Read<Saved>(section); }

 private:
  struct Saved {
    int32_t messagesCount = 0;
    Chronometer::Moment nextMessageTime;
    bool introduced = false;
    int32_t textMessagesSentCount = 0, clanMessagesSentCount = 0;

    static void Fields(auto& self, auto& field) {
      field("msg_cnt", self.messagesCount);
      field("nxt_msg_time", self.nextMessageTime);
      field("intrdc", self.introduced);
      field("txt_mssgs_snt_cnt", self.textMessagesSentCount);
      field("cln_mssgs_snt_cnt", self.clanMessagesSentCount);
    }
  };

  void AddMessages(int32_t count);
  void BeginWait();

  ClanCore& core;
  Saved saved;
  engine::EventSource<int32_t> countChanged;
  engine::EventSource<> timeChanged;
};

}  // namespace Tovaru::Clans
