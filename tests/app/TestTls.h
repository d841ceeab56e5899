/*
 * Makes a key and a matching certificate, puts both into an OpenSSL server context, and writes the
 * certificate to a file for clients. A Stream then works on one accepted socket: its constructor
 * does the handshake, after which reads and writes through the streambuf are decrypted and
 * encrypted. It doesn't close the socket, which must stay open as long as the Stream lives.
 */
#pragma once

#include "engine/Files.h"
#include "engine/TestFolder.h"

#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>

#include <array>
#include <csignal>
#include <memory>
#include <streambuf>
#include <string>

namespace drevan {

/// Encrypts the connections of a TestServer. The certificate is self-signed and made for one name, such as
/// "IP:127.0.0.1".
class TestTls {
public:
    explicit TestTls(const std::string& name)
    {
        std::signal(SIGPIPE, SIG_IGN); // clients may disconnect at any moment
        const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(EVP_EC_gen("P-256"), &EVP_PKEY_free);
        const std::unique_ptr<X509, decltype(&X509_free)> own(X509_new(), &X509_free);
        X509_set_version(own.get(), X509_VERSION_3);
        ASN1_INTEGER_set(X509_get_serialNumber(own.get()), 1);
        // Starting an hour in the past keeps small clock differences from making the certificate
        // "not yet valid".
        X509_gmtime_adj(X509_getm_notBefore(own.get()), -3600);
        X509_gmtime_adj(X509_getm_notAfter(own.get()), 3600);
        X509_set_pubkey(own.get(), key.get());
        X509_NAME* subject = X509_get_subject_name(own.get());
        X509_NAME_add_entry_by_txt(subject, "CN", MBSTRING_ASC, reinterpret_cast<const uint8_t*>("Test"), -1, -1, 0);
        X509_set_issuer_name(own.get(), subject);
        X509_EXTENSION* names = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, name.c_str());
        X509_add_ext(own.get(), names, -1);
        // X509_add_ext stores a copy, so this one still has to be freed here.
        X509_EXTENSION_free(names);
        // The signature covers the fields set above, so it has to come after them.
        X509_sign(own.get(), key.get(), EVP_sha256());
        // The context takes its own references, so the local key and certificate may go when the
        // constructor ends.
        SSL_CTX_use_certificate(context.get(), own.get());
        SSL_CTX_use_PrivateKey(context.get(), key.get());

        const std::unique_ptr<FILE, decltype(&fclose)> file(fopen(File().c_str(), "w"), &fclose);
        PEM_write_X509(file.get(), own.get());
    }
    /// Returns the path of the certificate, which clients have to trust.
    std::string File() const { return folder.path / "certificate.pem"; }

    /// The unencrypted side of a connection.
    class Stream : public std::streambuf {
    public:
        Stream(const TestTls& tls, int socket) : ssl(SSL_new(tls.context.get()), &SSL_free)
        {
            SSL_set_fd(ssl.get(), socket);
            // A failed handshake doesn't throw. It leaves isOpen false, and then reads report the
            // end of the stream and writes fail.
            isOpen = SSL_accept(ssl.get()) == 1;
        }
        ~Stream() override
        {
            // SSL_shutdown must not be called on a connection whose handshake failed.
            if (isOpen) SSL_shutdown(ssl.get());
        }

    protected:
        int_type underflow() override
        {
            const int count = isOpen ? SSL_read(ssl.get(), buffer.data(), int(buffer.size())) : 0;
            if (count <= 0) return traits_type::eof();
            setg(buffer.data(), buffer.data(), buffer.data() + count);
            // The conversion keeps a byte of 0xFF from looking like eof().
            return traits_type::to_int_type(buffer[0]);
        }
        // There is no output buffer: text is sent at once, and a flush has nothing left to do.
        std::streamsize xsputn(const char* bytes, std::streamsize count) override
        {
            return isOpen && SSL_write(ssl.get(), bytes, int(count)) > 0 ? count : 0;
        }
        int_type overflow(int_type c) override
        {
            const char byte = traits_type::to_char_type(c);
            return xsputn(&byte, 1) == 1 ? c : traits_type::eof();
        }

    private:
        const std::unique_ptr<SSL, decltype(&SSL_free)> ssl;
        std::array<char, 4096> buffer{};
        bool isOpen = false;
    };

private:
    const TestFolder folder;
    const std::unique_ptr<SSL_CTX, decltype(&SSL_CTX_free)> context{SSL_CTX_new(TLS_server_method()), &SSL_CTX_free};
};

} // namespace drevan
