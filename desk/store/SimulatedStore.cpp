#include "desk/store/SimulatedStore.h"
#include "base/Dynamic.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "desk/driver/Driver.h"
#include "desk/store/PurchaseDialog.h"
#include "engine/files/GFileInput.h"
#include "engine/files/GFileOutput.h"
#include "engine/files/GFileSystem.h"
#include "engine/tween/GTween.h"
#include "game/backend/Session.h"
#include "game/backend/localization/LanguageFormat.h"
#include "game/backend/localization/LocalizationManager.h"
#include <random>
#include <stdexcept>

static constexpr double THINKING = 0.4; // seconds until it answers

static std::string readFile(const std::string& path) {
    Ref<GFileInput> file = make<GFileInput>(path);
    return GFileSystem::exists(path) && file->open() ? file->getBytes() : "";
}

SimulatedStore::SimulatedStore(const std::string& folder) : _file(folder + "/store.json") {
    std::string error;
    Dynamic open = Dynamic::fromJson(readFile(_file), &error);
    for (const std::string& key : open.keys()) _open[key] = open[key].toText();
    readListing();
}

void SimulatedStore::readListing() {
    for (const std::string& line : split(readFile(GFileSystem::applicationDirectory + "/store/products.txt"), "\n")) {
        std::vector<std::string> cells = split(line, "|");
        if (line.starts_with("#") || cells.size() < 3) continue;
        StoreProduct product{.id = trim(cells[0]),
                             .title = trim(cells[1]),
                             .price = Dynamic(trim(cells[2])).toDouble(),
                             .currency = "EUR"};
        _listing[product.id] = product;
    }
}

void SimulatedStore::save() const {
    Dynamic open = Dynamic::object();
    for (const auto& [key, receipt] : _open) open.set(key, receipt);
    Ref<GFileOutput> file = make<GFileOutput>(_file);
    file->writeBytes(open.toJson());
    if (!file->flush()) throw std::runtime_error("The store can't write " + _file);
}

// The catalogue

void SimulatedStore::initialize(const std::vector<std::string>& productIds, const std::string& accountId,
                                const Listener& listener) {
    _accountId = accountId;
    _listener = listener;
    _products.clear();
    fetchAdditionalProducts(productIds, bind(this, [this] {
                                _listener.initialized();
                                restoreTransactions();
                            }));
}

void SimulatedStore::fetchAdditionalProducts(const std::vector<std::string>& productIds, const Callback<>& done) {
    GTween::delay(THINKING, bind(this, [this, productIds, done] {
                      for (const std::string& id : productIds) {
                          auto known = _listing.find(id);
                          if (known == _listing.end()) continue;
                          StoreProduct& product = _products[id] = known->second;
                          product.title = LocalizationManager::trans(product.title);
                          product.formattedPrice = LanguageFormat::price(product.price, product.currency);
                          if (auto open = _open.find(id); open != _open.end()) product.receipt = open->second;
                      }
                      done();
                  }));
}

const StoreProduct* SimulatedStore::getProduct(const std::string& id) const {
    auto found = _products.find(id);
    return found != _products.end() ? &found->second : nullptr;
}

// Selling

void SimulatedStore::initiatePurchase(const std::string& id) {
    const StoreProduct& product = _products.at(id);
    if (product.hasReceipt())
        GTween::delay(THINKING, bind(this, [this, id] {
                          _listener.purchaseFailed(_products.at(id), StoreFailure::DUPLICATE_TRANSACTION);
                      }));
    else if (asksPlayer) PurchaseDialog::open(this, product);
    else answer(id, true);
}

std::string SimulatedStore::sign(const std::string& token, const std::string& product, const std::string& account) {
    return sha256Hex(Session::CHECKSUM_KEY + "|" + token + "|" + product + "|" + account);
}

void SimulatedStore::answer(const std::string& id, bool isBought) {
    if (!isBought || _declinesNext) {
        StoreFailure why = isBought ? StoreFailure::PAYMENT_DECLINED : StoreFailure::USER_CANCELLED;
        _declinesNext = false;
        return _listener.purchaseFailed(_products.at(id), why);
    }
    std::random_device random;
    std::string token = formatNumber(int64_t(random())) + "-" + formatNumber(int64_t(random()));
    _products.at(id).receipt = _open[id] =
        Dynamic::object(
            {{"token", token}, {"product", id}, {"account", _accountId}, {"signature", sign(token, id, _accountId)}})
            .toJson();
    save();
    deliver(id);
}

void SimulatedStore::deliver(const std::string& id) {
    GTween::delay(THINKING, bind(this, [this, id] {
                      auto product = _products.find(id);
                      if (product != _products.end() && product->second.hasReceipt())
                          _listener.purchased(product->second);
                  }));
}

void SimulatedStore::confirmPendingPurchase(const std::string& id) {
    if (auto product = _products.find(id); product != _products.end()) product->second.receipt.clear();
    if (_open.erase(id)) save();
}

void SimulatedStore::restoreTransactions() {
    for (const auto& [id, product] : _products)
        if (product.hasReceipt()) deliver(id);
}

// Words for play-throughs

/// `store declines`: the next purchase. `store owes 0`: fails unless so many are paid and not confirmed.
static void drive(Driver&, const Driver::Words& words) {
    auto* store = dynamic_cast<SimulatedStore*>(IStoreModule::instance());
    std::string what = words.size() > 1 ? words[1] : "";
    if (!store) throw std::runtime_error("There is no store here");
    if (what == "declines") store->decline();
    else if (what == "owes" && words.size() > 2) {
        if (store->getOpenCount() != Dynamic(words[2]).toInt())
            throw std::runtime_error("The store has " + formatNumber(store->getOpenCount()) + " open purchases");
    } else throw std::runtime_error("What shall the store do? " + what);
}

static const bool worded = (Driver::addWord("store", drive), true);
