#pragma once

#include "game/pf/EX_LOCAL.h"

// The adapter of the build's channel, made at the first question and kept for the whole run.
class PlatformFactory final {
public:
    static constexpr std::string_view PF_LOCAL = "local";
    static constexpr std::string_view PF_IOS = "qzios";
    static constexpr std::string_view PF_VRASKIOS = "vraskios";
    static constexpr std::string_view PF_PELLAN = "pellan";
    static constexpr std::string_view PF_MORVANE = "qzmv";
    static constexpr std::string_view PF_DESKARO = "qzdk";
    static constexpr std::string_view PF_FENTRILO = "qzftr";
    static constexpr std::string_view PF_OSKEL = "qzok";
    static constexpr std::string_view PF_TIRMAN = "qztm";
    static constexpr std::string_view PF_RAVESH = "qzrv";
    static constexpr std::string_view PF_GOLVAR = "qzgv";
    static constexpr std::string_view PF_QZNIMBRA = "qznimbra";
    static constexpr std::string_view PF_HASKIN = "qzhaskin";
    static constexpr std::string_view PF_QZULVEN = "qzulven";
    static constexpr std::string_view PF_VRASK_UN_TEST = "vrask_un_test";
    static constexpr std::string_view PF_VRASK_AD_TEST = "vrask_ad_test";
    static constexpr std::string_view PF_QUENBY = "qzquen";
    static constexpr std::string_view PF_KVD = "qzkvd";
    static constexpr std::string_view PF_SORVELX = "qzsv";
    static constexpr std::string_view PF_QZPX = "qzpx";
    static constexpr std::string_view PF_TBN = "qztbn";
    static constexpr std::string_view PF_ZOLVE = "qzzolve";
    static constexpr std::string_view PF_VELTA = "qzvelta";
    static constexpr std::string_view PF_BRAMMEL = "qzbrammel";
    static constexpr std::string_view PF_TESSIN = "qztessin";
    static constexpr std::string_view PF_MIRROK = "qzmk";
    static constexpr std::string_view PF_QZ88 = "qz88";
    static constexpr std::string_view PF_QZBOOK = "qzbook";

    static PlatformFactory& instance();

    // Both are none for a channel without an adapter.
    Value getConfig();
    EX_LOCAL* getExtension();

    static bool isStoreOfIos(); // The build's channel is one of the two editions for iOS.

    void clear(); // Between tests.

private:
    Ref<EX_LOCAL> m_extension;
    Value m_config;
};
