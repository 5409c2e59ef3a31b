#include "host/storage/SecretBox.h"
#include "base/Text.h"
#include "engine/files/GFileInput.h"
#include "engine/files/GFileSystem.h"
#include <fcntl.h>
#include <memory>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <stdexcept>
#include <unistd.h>

namespace {

constexpr int KEY_BYTES = 32, NONCE_BYTES = 12, TAG_BYTES = 16;
using Cipher = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

unsigned char* bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }
const unsigned char* bytes(const std::string& text) { return reinterpret_cast<const unsigned char*>(text.data()); }

std::string random(int length) {
    std::string made(size_t(length), 0);
    if (RAND_bytes(bytes(made), length) != 1) throw std::runtime_error("This machine gives no random numbers");
    return made;
}

} // namespace

const std::string& SecretBox::key(bool make) {
    if (!_key.empty()) return _key;
    Ref<GFileInput> file = ::make<GFileInput>(_keyFile);
    if (file->open() && file->getBytes().size() == KEY_BYTES) return _key = file->getBytes();
    if (!make) return _key;
    std::string fresh = random(KEY_BYTES);
    GFileSystem::createDirectory(GFileSystem::getParent(_keyFile));
    int handle = ::open(_keyFile.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    bool written = handle >= 0 && ::write(handle, fresh.data(), fresh.size()) == KEY_BYTES;
    if (handle >= 0) ::close(handle);
    if (!written) throw std::runtime_error("Can't keep a key in " + _keyFile);
    return _key = fresh;
}

std::string SecretBox::lock(const std::string& text) {
    const std::string& secret = key(true);
    std::string nonce = random(NONCE_BYTES), tag(TAG_BYTES, 0), locked(text.size(), 0);
    Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    int length = 0;
    bool done = EVP_EncryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, bytes(secret), bytes(nonce)) &&
                EVP_EncryptUpdate(cipher.get(), bytes(locked), &length, bytes(text), int(text.size())) &&
                EVP_EncryptFinal_ex(cipher.get(), bytes(locked) + length, &length) &&
                EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_GET_TAG, TAG_BYTES, tag.data());
    if (!done) throw std::runtime_error("Can't encrypt");
    return base64Encode(nonce + tag + locked);
}

std::optional<std::string> SecretBox::unlock(const std::string& locked) {
    std::string all = base64Decode(locked);
    const std::string& secret = key(false);
    if (secret.empty() || all.size() < NONCE_BYTES + TAG_BYTES) return {};
    std::string nonce = all.substr(0, NONCE_BYTES), tag = all.substr(NONCE_BYTES, TAG_BYTES),
                rest = all.substr(NONCE_BYTES + TAG_BYTES);
    std::string text(rest.size(), 0);
    Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    int length = 0;
    bool done = EVP_DecryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, bytes(secret), bytes(nonce)) &&
                EVP_DecryptUpdate(cipher.get(), bytes(text), &length, bytes(rest), int(rest.size())) &&
                EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, TAG_BYTES, tag.data()) &&
                EVP_DecryptFinal_ex(cipher.get(), bytes(text) + length, &length) > 0;
    if (!done) return {};
    return text;
}
