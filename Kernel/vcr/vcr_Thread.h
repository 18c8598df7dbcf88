#pragma once

#include "ebs_Object.h"

// A worker as data: clusterers describe their threads and work on that of the caller.
class vcr_Thread : public ebs_Object
{
    K_OBJECT( vcr_Thread )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vcr_Thread>( &objectA ); }
    void fields( ebs_Fields& f ) override;

    int32 id = 0;
    int32 poolSize = 0;
};

// Its threads are neither stored nor copied.
class vcr_ThreadPool : public ebs_Object
{
    K_OBJECT( vcr_ThreadPool )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vcr_ThreadPool>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    void free() override { threadsE->clear(); }

    ert_TmplArr<vcr_Thread>& threads() const { return *threadsE; }

private:
    ebs_State<ert_TmplArr<vcr_Thread>> threadsE;
};
