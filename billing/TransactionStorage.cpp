/*
 * Keeps the open purchases in a list in memory and mirrors it to a JSON file. The constructor
 * reads the file once; from then on the list is what counts, and Store and Remove write it out
 * whole after a change. A product has at most one entry, which load and Store both see to.
 */
#include "billing/TransactionStorage.h"
#include "base/Dynamic.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "engine/files/GFileInput.h"
#include "engine/files/GFileOutput.h"
#include "engine/files/GFileSystem.h"
#include <algorithm>
#include <filesystem>
#include <random>

/// A random UUID (version 4).
static std::string createOrderId() {
    std::random_device random;
    std::string bytes;
    for (int i = 0; i < 16; ++i) bytes += char(random());
    // The upper half becomes 4, the version: 0xab turns into 0x4b. In the line below, the top two
    // bits become 10, the variant: 0xff turns into 0xbf.
    bytes[6] = char((bytes[6] & 0x0f) | 0x40);
    bytes[8] = char((bytes[8] & 0x3f) | 0x80);
    std::string hex = toHex(bytes);
    // The positions count the dashes put in before, so they have to go upwards; the 32 digits
    // become groups of 8, 4, 4, 4 and 12.
    for (size_t at : {8, 13, 18, 23}) hex.insert(at, "-");
    return hex;
}

PurchaseTransaction PurchaseTransaction::Create(const std::string& referenceId, const std::string& productId) {
    return {createOrderId(), referenceId, productId, productId};
}

std::string PurchaseTransaction::toString() const {
    return "PurchaseTransaction(OrderId=" + orderId + ", ReferenceId=" + referenceId + ", ProductId=" + productId +
           ", StoreId=" + storeId + ")";
}

TransactionStorage::TransactionStorage(const std::string& persistentDataPath)
    : _file(persistentDataPath + "/payments/transaction_storage.json") {
    GFileSystem::createDirectory(GFileSystem::getParent(_file));
    load();
}

void TransactionStorage::load() {
    if (!GFileSystem::exists(_file)) return;
    Ref<GFileInput> input = make<GFileInput>(_file);
    std::string error;
    Dynamic file = input->open() ? Dynamic::fromJson(input->getBytes(), &error) : Dynamic();
    if (!file.isObject()) setAside(error);
    for (const Dynamic& entry : file["transactions"].items()) {
        PurchaseTransaction transaction{entry["orderId"].toText(), entry["referenceId"].toText(),
                                        entry["productId"].toText(), entry["storeId"].toText()};
        // If the file names a product twice, the first entry wins.
        if (!Get(transaction.productId)) _transactions.push_back(transaction);
    }
}

/// Somebody may have paid for what it tells.
void TransactionStorage::setAside(const std::string& why) {
    // With an error_code the rename does not throw, so loading goes on even if the file cannot be
    // moved.
    std::error_code failed;
    std::filesystem::rename(_file, _file + ".broken", failed);
    MurroError::warning("TransactionStorage", "The open purchases are unreadable, and kept aside: " + why);
}

void TransactionStorage::save() {
    Dynamic list = Dynamic::array();
    for (const PurchaseTransaction& transaction : _transactions)
        list.push(Dynamic::object({{"orderId", transaction.orderId},
                                   {"referenceId", transaction.referenceId},
                                   {"productId", transaction.productId},
                                   {"storeId", transaction.storeId}}));
    Ref<GFileOutput> output = make<GFileOutput>(_file);
    output->writeBytes(Dynamic::object({{"transactions", list}}).toJson());
    // A failed write is only warned of; the list in memory stays as it is and goes out with the
    // next save.
    if (!output->flush()) MurroError::warning("TransactionStorage", "Could not write to TransactionStorage!");
}

void TransactionStorage::Store(const PurchaseTransaction& transaction) {
    std::erase_if(_transactions,
                  [&](const PurchaseTransaction& other) { return other.productId == transaction.productId; });
    _transactions.push_back(transaction);
    save();
}

// The pointer leads into the vector, so Store and Remove may invalidate it; copy what is needed
// first.
const PurchaseTransaction* TransactionStorage::Get(const std::string& productId) const {
    auto found = std::find_if(_transactions.begin(), _transactions.end(), [&](const PurchaseTransaction& transaction) {
        return transaction.productId == productId;
    });
    return found != _transactions.end() ? &*found : nullptr;
}

void TransactionStorage::Remove(const std::string& productId) {
    // Removing an unknown product leaves the file untouched.
    if (std::erase_if(_transactions,
                      [&](const PurchaseTransaction& transaction) { return transaction.productId == productId; }))
        save();
    else MurroError::warning("TransactionStorage", "No transaction in TransactionStorage with productId=" + productId);
}
