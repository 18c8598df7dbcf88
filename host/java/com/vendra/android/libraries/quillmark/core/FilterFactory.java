package com.vendra.android.libraries.quillmark.core;

import com.vendra.android.libraries.quillmark.filterparameters.FilterParameter;

public final class FilterFactory {
  private FilterFactory() {}

  /** Called by the library, too. */
  public static FilterParameter createFilterParameter(int filterType) {
    return NativeFilterParameter.create(filterType);
  }
}
