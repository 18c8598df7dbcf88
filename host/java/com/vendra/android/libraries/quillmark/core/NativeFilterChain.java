package com.vendra.android.libraries.quillmark.core;

/** Parameter sets joined in the library. They stay the caller's. */
public final class NativeFilterChain {
  static {
    NativeCore.load();
    nativeInitClass();
  }

  private NativeFilterChain() {}

  static native int nativeInitClass();
  public static native long nativeCreateFilterChain(long[] parameters);
  public static native long[] nativeGetFilterList(long handle);
  public static native void nativeDispose(long handle);
}
