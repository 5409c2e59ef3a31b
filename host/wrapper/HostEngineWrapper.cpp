#include "host/wrapper/HostEngineWrapper.h"
#include "base/Class.h"
#include "engine/Engine.h"
#include "engine/files/GFileInput.h"
#include "engine/files/GFileSystem.h"
#include "host/wrapper/DataFileDeserializer.h"
#include "host/wrapper/HostAdditionalData.h"
#include "host/wrapper/RectTransform.h"
#include <algorithm>
#include <stdexcept>

namespace {

struct State {
    std::vector<Ref<UiObject>> topLevel, toRemove;
    std::vector<WeakRef<Component>> toInvalidate;
    std::vector<FontMetadata> fonts = HostAdditionalData::GetFonts();
    std::function<std::string(const std::string&)> prefabSource;
    std::function<void(const std::string&)> errorLog;
};

State& state() {
    static State* made = new State; // trees may outlive main's end
    return *made;
}

std::string readShipped(const std::string& name) {
    Ref<GFileInput> file = make<GFileInput>(GFileSystem::applicationDirectory + "/assets/prefabs/" + name + ".txt");
    return file->open() ? file->getBytes() : "";
}

} // namespace

double Time::deltaTime() { return Engine::instance().getCurrentFrameDeltaTime() / 1000; }

void HostEngineWrapper::Initialize() { Engine::instance().onUpdate.add(bind(&HostEngineWrapper::OnGenomeUpdate)); }

void HostEngineWrapper::Dispose() {
    Engine::instance().onUpdate.remove(bind(&HostEngineWrapper::OnGenomeUpdate));
    for (const Ref<UiObject>& object : std::vector(state().topLevel)) object->Destroy();
    TryToDestroyUiObjects();
    state() = State();
}

Ref<UiObject> HostEngineWrapper::InstanteniatePrefab(const std::string& name, Transform* parentTransform) {
    std::string text = state().prefabSource ? state().prefabSource(name) : readShipped(name);
    if (text.empty())
        throw std::runtime_error("InstanteniatePrefab: incorrect prefab, empty prefab data! - assets/prefabs/" + name +
                                 ".txt");
    Ref<UiObject> root = DataFileDeserializer::Deserialize(text, name);
    if (parentTransform) root->getTransform()->SetParent(parentTransform);
    return root;
}

Ref<UiObject> HostEngineWrapper::InstanteniateUiObject(const UiObject& source, Transform* parentTransform) {
    Ref<UiObject> copy = make<UiObject>(source.getName());
    copy->SetActive(false);
    for (const Ref<Component>& component : source.GetComponents()) {
        Component* to = copy->getRectTransform();
        if (component != source.getRectTransform()) {
            Ref<Object> made = Class::of(*component).create();
            to = copy->AddComponent(dynamic_cast<Component*>(made.get()));
        }
        if (to) CopyPrototypeValues(*component, *to, component->prototypeValues());
    }
    for (const Ref<UiObject>& child : source.getChildren()) InstanteniateUiObject(*child, copy->getTransform());
    if (parentTransform) copy->getTransform()->SetParent(parentTransform);
    copy->SetActive(source.isActiveSelf());
    return copy;
}

void HostEngineWrapper::CopyPrototypeValues(Object& from, Object& to, const std::vector<const char*>& names) {
    for (const char* name : names) setProperty(to, name, getProperty(from, name));
}

void HostEngineWrapper::Destroy(UiObject* uiObject) {
    if (!uiObject || uiObject->isDestroyed()) return;
    state().toRemove.push_back(uiObject);
    uiObject->ScheduleDestroy();
}

void HostEngineWrapper::DestroyComponent(Component* component) {
    if (component && component->getUiObject()) component->getUiObject()->DestroyComponent(component);
}

void HostEngineWrapper::SetFontsMetadata(const std::vector<FontMetadata>& fonts) { state().fonts = fonts; }
const std::vector<FontMetadata>& HostEngineWrapper::GetFontsMetadata() { return state().fonts; }
void HostEngineWrapper::SetPrefabSource(std::function<std::string(const std::string&)> source) {
    state().prefabSource = std::move(source);
}
void HostEngineWrapper::SetErrorLog(std::function<void(const std::string&)> log) { state().errorLog = std::move(log); }

void HostEngineWrapper::LogException(const std::string& message) {
    if (state().errorLog) state().errorLog(message);
}

void HostEngineWrapper::AddToUpdateList(UiObject* uiObject) {
    std::vector<Ref<UiObject>>& list = state().topLevel;
    if (std::none_of(list.begin(), list.end(), [&](const Ref<UiObject>& o) { return o.get() == uiObject; }))
        list.push_back(uiObject);
}

void HostEngineWrapper::RemoveFromUpdateList(UiObject* uiObject) {
    std::erase_if(state().topLevel, [&](const Ref<UiObject>& o) { return o.get() == uiObject; });
}

void HostEngineWrapper::AddToInvalidateList(Component* component) {
    if (!std::exchange(component->_isQueued, true)) state().toInvalidate.push_back(component);
}

// The frame

void HostEngineWrapper::OnGenomeUpdate(double deltaMilliseconds) {
    TryToInvalidate();
    std::vector<Ref<UiObject>>& list = state().topLevel;
    for (size_t i = 0; i < list.size(); ++i) Ref<UiObject>(list[i])->Update(deltaMilliseconds);
    TryToDestroyUiObjects();
}

void HostEngineWrapper::TryToInvalidate() {
    std::vector<WeakRef<Component>>& queue = state().toInvalidate;
    for (size_t i = 0; i < queue.size(); ++i) { // grows while one makes another dirty
        Component* component = queue[i];
        if (!component) continue;
        component->_isQueued = false;
        if (component->isDirty() && component->isEnabledAndActive()) component->Invalidate();
    }
    queue.clear();
}

void HostEngineWrapper::TryToDestroyUiObjects() {
    std::vector<Ref<UiObject>>& list = state().toRemove;
    if (list.empty()) return;
    for (size_t i = 0; i < list.size(); ++i) Ref<UiObject>(list[i])->Destroy();
    list.clear();
    HostObject::PrintDebug("");
}
