#pragma once

#include "ebs_Cache.h"

// Guards two forms of an operation whose defaults call each other, so that a class needs to override only one of them:
// it tells when the call comes back because neither is.
class vde_Forwarding
{
public:
    explicit vde_Forwarding( const ebs_State<bool>& isOpenA ) : isOpenE( *isOpenA ), isBackE( isOpenE )
    {
        isOpenE = true;
    }
    ~vde_Forwarding() { isOpenE = isBackE; }
    vde_Forwarding( const vde_Forwarding& ) = delete;
    bool isBack() const { return isBackE; }

private:
    bool& isOpenE;
    const bool isBackE;
};
