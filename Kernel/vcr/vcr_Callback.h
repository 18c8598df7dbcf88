#pragma once

// What computes similarities can be called back.
class vcr_Callback
{
public:
    virtual ~vcr_Callback() = default;
    virtual void callback() = 0;
};
