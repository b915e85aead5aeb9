/*
 * Makes a server's key and self-signed certificate at the first start, and tells a certificate's
 * fingerprint. OwnIn returns the pair that the folder holds or writes a new one, in an order from
 * which a killed start can be taken up again. Fingerprint reads the file back and answers an empty
 * text unless it is self-signed.
 */
#include "server/wire/certificate.h"
#include <openssl/pem.h>
#include <openssl/x509v3.h>
#include <filesystem>
#include <memory>
#include "base/codec/digest.h"
#include "base/file.h"
#include "base/guid.h"
#include "server/data_folder.h"

namespace {
constexpr int lifeTime = 100 * 365;  // days: a new certificate would be a new server to every game

template <class T>
auto Own(T* made, void (*release)(T*)) {
    // OpenSSL answers a null pointer on failure, so an owner made here holds something.
    if (!made) throw std::runtime_error("Can't make or read the certificate");
    return std::unique_ptr<T, void (*)(T*)>(made, release);
}

void Check(int result) {
    if (result <= 0) throw std::runtime_error("Can't make the certificate");
}

template <class Write>
void WritePem(const std::string& path, Write write) {
    auto memory = Own(BIO_new(BIO_s_mem()), BIO_free_all);
    Check(write(memory.get()));
    char* bytes = nullptr;
    long size = BIO_get_mem_data(memory.get(), &bytes);
    WriteFile(path, {bytes, size_t(size)});
}
}  // namespace

Certificate Certificate::OwnIn(const std::string& folder) {
    using std::filesystem::exists;
    Certificate own{folder + "/certificate.pem", folder + "/key.pem"};
    // Tells a first start that was killed from a lost file.
    const std::string unfinished = own.file + ".first";
    // The certificate is written under this name, then the key, and the rename comes last. If the
    // key is there, only the rename is missing; before that, neither final name exists, as at a
    // first start.
    if (!exists(own.file) && exists(own.keyFile) && exists(unfinished))
        std::filesystem::rename(unfinished, own.file);
    RefuseWithout("certificate.pem", folder, "key.pem");
    RefuseWithout("key.pem", folder, "certificate.pem");
    if (exists(own.file)) return own;

    auto key = Own(EVP_EC_gen("P-256"), EVP_PKEY_free);
    auto made = Own(X509_new(), X509_free);
    X509* x509 = made.get();
    X509_NAME* name = X509_get_subject_name(x509);
    Check(X509_NAME_add_entry_by_txt(
        name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("Brickvolley server"), -1, -1, 0));
    // The issuer is the subject itself, by which OpenSSL knows a self-signed certificate and sets
    // EXFLAG_SS; Fingerprint goes by it.
    Check(X509_set_issuer_name(x509, name));
    Check(X509_set_version(x509, X509_VERSION_3));
    // The sum has 64 bits: a hash of 0 gives 1 and the greatest gives 2^32, so the serial number
    // is positive.
    Check(ASN1_INTEGER_set_uint64(X509_get_serialNumber(x509), uint32_t(Guid::New().Hash()) + 1ull));
    // A day back, for games whose clocks are behind.
    Check(X509_time_adj_ex(X509_getm_notBefore(x509), -1, 0, nullptr) != nullptr);
    Check(X509_time_adj_ex(X509_getm_notAfter(x509), lifeTime, 0, nullptr) != nullptr);
    Check(X509_set_pubkey(x509, key.get()));
    // Last, as the signature covers the fields set above.
    Check(X509_sign(x509, key.get(), EVP_sha256()));

    WritePem(unfinished, [&](BIO* to) { return PEM_write_bio_X509(to, x509); });
    WritePem(own.keyFile, [&](BIO* to) {
        return PEM_write_bio_PrivateKey(to, key.get(), nullptr, nullptr, 0, nullptr, nullptr);
    });
    std::filesystem::rename(unfinished, own.file);
    return own;
}

std::string Certificate::Fingerprint() const {
    std::string text = ReadFile(file);
    // The BIO reads from text without a copy of its own, so text has to outlive it. Of a chain,
    // only the first certificate is read.
    auto memory = Own(BIO_new_mem_buf(text.data(), int(text.size())), BIO_free_all);
    auto x509 = Own(PEM_read_bio_X509(memory.get(), nullptr, nullptr, nullptr), X509_free);
    if (!(X509_get_extension_flags(x509.get()) & EXFLAG_SS)) return "";
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    Check(X509_digest(x509.get(), EVP_sha256(), digest, &size));
    return ToHex({reinterpret_cast<const char*>(digest), size});
}
