#pragma once

#include <string>

namespace far_end {

// A fresh self-signed certificate with its key, both as PEM text. Whoever trusts it trusts its host.
struct Certificate {
    std::string certificate;
    std::string key;
};

// The host is a name or an IPv4 address.
Certificate MakeCertificate(const std::string& host);

}  // namespace far_end
