package com.vendra.android.libraries.quillmark.filterparameters;

import java.util.List;

/** The values that drive one filter, by key. */
public interface FilterParameter {
  boolean setParameterFloat(int key, float value);
  boolean setParameterString(int key, String value);
  boolean setParameterBuffer(int key, byte[] value);
  List<FilterParameter> getSubParameters();
  void addSubParameters(FilterParameter parameter);
}
