/*
 * Carries out loads and tells whoever waits how they ended. A request makes a LoadState, hands it
 * to a detached task of the running ContentSystem and returns at once. The task reads textures
 * ahead, lets at least one frame pass, loads from a store and passes the outcome to
 * LoadState::Finish, which fills the state, wakes waiters and runs callbacks. Cancelling marks the
 * state, so a task that is still under way ends without a result. The two stores, for content and
 * for packed resources, open on first use and share one list of faults already logged.
 */
#include "platform/engine/content/content.h"

#include <fmt/format.h>

#include "platform/base/main_queue.h"
#include "platform/engine/content/content_system.h"
#include "platform/engine/content/listing.h"

namespace engine {
namespace detail {

// Who waits for a load that nobody wants any more ends without a log entry.
void LoadState::Cancel() {
  // The mark comes first, so that whatever wakes up from end already sees a cancelled load. The
  // status stays None, and Finish returns early for such a state, so a callback added later is
  // kept but not called.
  cancelled = true;
  m_calls.clear();
  end.Fail(std::make_exception_ptr(base::OwnerGone{}));
}

static void Tell(const std::shared_ptr<LoadState>& state, const std::weak_ptr<const void>& owner,
                 const LoadState::Callback& call) {
  if (!owner.expired()) Guarded(nullptr, [&] { call(state); });
}

void LoadState::WhenDone(const std::shared_ptr<LoadState>& state, const Lifetime& owner, Callback call) {
  if (state->status == LoadStatus::None) {
    state->m_calls.emplace_back(owner.Token(), std::move(call));
  } else {  // never inside this call
    base::MainQueue::Post([state, owner = owner.Token(), call = std::move(call)] { Tell(state, owner, call); });
  }
}

void LoadState::Finish(const std::shared_ptr<LoadState>& state, std::shared_ptr<void> result, std::string error) {
  if (state->cancelled) return;
  // The result alone decides: null means Failed, whatever the error says. Status, result and error
  // are complete before end.Set(), since waiters may read them as soon as they go on.
  state->status = result ? LoadStatus::Succeeded : LoadStatus::Failed;
  state->result = std::move(result);
  state->error = std::move(error);
  state->end.Set();
  // Taken out first, so the state lets go of the callbacks and what they hold once they have run,
  // even while a handle lives on.
  auto calls = std::exchange(state->m_calls, {});
  for (const auto& [owner, call] : calls) Tell(state, owner, call);
}

std::shared_ptr<LoadState> StartLoad(const AssetType& type, std::string address, bool packed) {
  auto state = std::make_shared<LoadState>();
  Detach(ContentSystem::Get().Run(state, type, std::move(address), packed));
  return state;
}

std::shared_ptr<LoadState> StartLabel(const AssetType& type, std::string label,
                                      std::function<void(std::shared_ptr<void>)> each,
                                      std::function<std::shared_ptr<void>()> all) {
  auto state = std::make_shared<LoadState>();
  Detach(ContentSystem::Get().RunLabel(state, type, std::move(label), std::move(each), std::move(all)));
  return state;
}

std::shared_ptr<void> LoadPacked(const AssetType& type, std::string_view path) {
  return ContentSystem::Get().Resources().Load(type, path);
}

}  // namespace detail

// --- the system

static ContentSystem* g_system = nullptr;
static const bool s_known = AddModule(
    10, [](const Options& options) -> std::unique_ptr<Module> { return std::make_unique<ContentSystem>(options); });

ContentSystem::ContentSystem(const Options& options) : m_data(options.data) { g_system = this; }

ContentSystem::~ContentSystem() {
  EndLifetime();
  g_system = nullptr;
}

ContentSystem* ContentSystem::Find() { return g_system; }

ContentSystem& ContentSystem::Get() {
  if (!g_system) throw std::logic_error("There is no content without an engine");
  return *g_system;
}

// A fault is logged once, however often its file is read.
std::unique_ptr<AssetStore> ContentSystem::OpenStore(std::string_view folder, std::string_view catalogue) {
  // Holds this, so the stores must not outlive the system.
  auto report = [this](std::string fault) {
    if (m_reported.insert(fault).second) Log(LogKind::Error, fault);
  };
  auto file = catalogue.empty() ? std::filesystem::path() : m_data / catalogue;
  return std::make_unique<AssetStore>(std::make_shared<const Catalogue>(m_data / folder, file, report), report);
}

AssetStore& ContentSystem::Store() {
  if (!m_store) m_store = OpenStore("content", "catalog.xml");
  return *m_store;
}

AssetStore& ContentSystem::Resources() {
  if (!m_resources) m_resources = OpenStore("resources", "");
  return *m_resources;
}

// --- loads

void ContentSystem::HoldLoads(bool hold) {
  m_hold = hold;
  if (hold) return;
  // The list is emptied before the first load goes on, so nothing a resumed load does to m_held
  // can upset this loop.
  for (Held& held : std::exchange(m_held, {})) held.go.Set(true);
}

bool ContentSystem::FinishLoad(std::string_view address, bool succeed) {
  // Takes the first that waits under this address; of two loads of one address, a second call ends
  // the other. It is copied and erased before Set(), as a resumed load may change m_held and so
  // invalidate the iterator.
  auto held = std::ranges::find(m_held, address, &Held::address);
  if (held == m_held.end()) return false;
  base::TaskSource<bool> go = held->go;
  m_held.erase(held);
  go.Set(succeed);
  return true;
}

Task<bool> ContentSystem::Hold(std::string address) {
  return m_held.emplace_back(Held{std::move(address), {}}).go.GetTask();
}

// Nothing ends in the frame in which it was asked for.
Task<bool> ContentSystem::Wait(std::string address, std::uint64_t frame) {
  // The frame passed in is the one in which the load was asked for. Asked in frame 7 and still in
  // 7 here, it goes on in a later one; if reading ahead lasted until 9, it goes on directly.
  bool succeed = true;
  if (m_hold) succeed = co_await Hold(address);
  while (Time().frame == frame) co_await base::MainQueue::NextFrame();
  co_return succeed;
}

Task<std::vector<Asset<Texture>>> ContentSystem::ReadAhead(AssetStore& store, std::vector<const ContentFile*> files) {
  return base::MainQueue::Worker([table = store.SharedTable(), pictures = store.GetPictures(),
                                  files = std::move(files)] { return engine::ReadAhead(*table, *pictures, files); });
}

// The type is a reference that is still used after the waits, so it must outlive the load.
Task<> ContentSystem::Run(std::shared_ptr<detail::LoadState> state, const AssetType& type, std::string address,
                          bool packed) {
  const std::uint64_t frame = Time().frame;
  AssetStore& store = packed ? Resources() : Store();
  // Not read again: it keeps the textures that were read ahead alive until store.Load has run.
  std::vector<Asset<Texture>> kept;
  const ContentFile* file = store.Table().Find(address, KindOf(type));
  std::vector<const ContentFile*> files(1, file);
  if (file) kept = co_await ReadAhead(store, files);
  bool succeed = co_await Wait(address, frame);
  if (state->cancelled) co_return;
  std::shared_ptr<void> result;
  // Stands when a held load shall fail or the store returns null; an exception puts its own text
  // in place.
  std::string error = fmt::format("There is nothing at \"{}\" that fits", address);
  try {
    if (succeed) result = store.Load(type, address);
  } catch (const std::exception& failure) {
    error = fmt::format("{}: {}", address, failure.what());
  }
  if (!file && !packed) WarnOfMissing("content at", address);
  detail::LoadState::Finish(state, result, result ? std::string() : error);
}

Task<> ContentSystem::RunLabel(std::shared_ptr<detail::LoadState> state, const AssetType& type, std::string label,
                               std::function<void(std::shared_ptr<void>)> each,
                               std::function<std::shared_ptr<void>()> all) {
  const std::uint64_t frame = Time().frame;
  std::vector<Catalogue::Match> matches = Store().Table().Labelled(label);
  // A key without label matches is tried as an address. A label whose files are all of another
  // kind is not: it ends up empty below and the load fails.
  if (matches.empty()) {
    for (const ContentFile* file : Store().Table().FindAll(label)) matches.push_back({label, file});
  }
  std::erase_if(matches, [&](const auto& match) { return match.file->kind != KindOf(type); });
  std::vector<const ContentFile*> files;
  for (const auto& match : matches) files.push_back(match.file);
  auto kept = co_await ReadAhead(Store(), files);
  bool succeed = co_await Wait(label, frame) && !matches.empty();
  // Success depends on the matches, not on how many can be loaded: of three with one that throws,
  // the result holds two and the load succeeds. The cancelled mark is asked for every entry
  // because each() may release the load.
  for (std::size_t i = 0; succeed && i < matches.size() && !state->cancelled; ++i) {
    Guarded(nullptr, [&] {
      if (auto loaded = Store().Load(type, matches[i].address)) each(loaded);
    });
  }
  detail::LoadState::Finish(state, succeed ? all() : nullptr,
                            succeed ? std::string() : fmt::format("Nothing that fits has the label \"{}\"", label));
}

// --- what needs no reading

Task<> ContentSystem::Answer(std::shared_ptr<detail::LoadState> state, std::shared_ptr<void> result) {
  std::uint64_t frame = Time().frame;
  while (Time().frame == frame) co_await base::MainQueue::NextFrame();
  detail::LoadState::Finish(state, result, {});
}

template <class T>
static Load<T> Answer(T value) {
  // Stored as exactly T, because Result() of the load casts the void pointer back to T.
  auto state = std::make_shared<detail::LoadState>();
  Detach(ContentSystem::Get().Answer(state, std::make_shared<T>(std::move(value))));
  return Load<T>(state);
}

namespace Content {

Load<Nothing> Initialise() { return Answer(Nothing{}); }
bool CacheReady() { return true; }
Load<Bytes> DownloadSize(std::string) { return Answer(Bytes{0}); }
Load<Nothing> Download(std::string) { return Answer(Nothing{}); }

Load<std::vector<Location>> Locations(std::string key) {
  const Catalogue& table = ContentSystem::Get().Store().Table();
  std::vector<Location> locations;
  for (const auto& [address, file] : table.Labelled(key)) {
    locations.push_back({address, std::string(base::NameOf(file->kind))});
  }
  for (const ContentFile* file : table.FindAll(key)) {
    locations.push_back({key, std::string(base::NameOf(file->kind))});
  }
  return Answer(std::move(locations));
}

std::vector<std::string> AddressesFrom(std::string_view prefix, const AssetType& type) {
  return ContentSystem::Get().Store().Table().AddressesFrom(prefix, KindOf(type));
}

}  // namespace Content
}  // namespace engine
