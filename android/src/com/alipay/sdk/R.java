package com.alipay.sdk;

/**
 * The numbers of the SDK's texts, which `res/values/alipay.xml` sets. The SDK needs this class, but doesn't
 * contain it.
 */
public final class R {
  private R() {
  }

  public static final class string {
    public static final int alipay_standard_sdk_loading = 0x7f200000;
    public static final int alipay_standard_sdk_loading_go_pay = 0x7f200001;

    private string() {
    }
  }
}
