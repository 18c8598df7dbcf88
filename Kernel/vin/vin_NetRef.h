#pragma once

#include "ebs_Fields.h"
#include "ebs_ObjectSSet.h"
#include "ebs_StringObj.h"

// The network of a tracer: its own one, or the name under which shared data have it. Such a network stays while it is
// attached, whatever becomes of the data. Net is the kind that the tracer works with.
template<class Net>
class vin_NetRef
{
public:
    void fields( ebs_Fields& f ) { f.value( heldE ); }
    void release() { *this = vin_NetRef(); }
    bool isSet() const { return bool( heldE ); }

    // None when it is of another kind, or a name that nobody has resolved.
    const Net* get() const { return name() ? ebs_as<Net>( borrowedE->get() ) : heldE.as<Net>(); }

    void attach( const ebs_Object& dataA ) const
    {
        const ebs_ObjectRef* const found = find( dataA );
        if( found && found->as<Net>() )
            borrowedE->share( found->pointer() );
    }
    void detach( const ebs_Object& dataA ) const
    {
        const ebs_ObjectRef* const found = find( dataA );
        if( found && found->get() == borrowedE->get() )
            borrowedE->release();
    }

private:
    const ebs_StringObj* name() const { return heldE.as<ebs_StringObj>(); }
    const ebs_ObjectRef* find( const ebs_Object& dataA ) const
    {
        const auto* const data = ebs_as<ebs_ObjectSSet>( &dataA );
        return name() && data && data->contains( name()->value() ) ? &data->objectRef( name()->value() ) : nullptr;
    }

    ebs_ObjectRef heldE;
    ebs_Cache<ebs_ObjectRef> borrowedE;
};
