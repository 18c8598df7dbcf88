package com.vendra.android.libraries.quillmark.core;

import com.vendra.android.libraries.quillmark.filterparameters.FilterParameter;

public final class FilterFactory {
  private FilterFactory() {}

  /** A new parameter set of the filter type with its defaults. */
  public static FilterParameter createFilterParameter(int filterType) {
    return new NativeFilterParameter(NativeFilterParameter.nativeCreateDefault(filterType));
  }
}
