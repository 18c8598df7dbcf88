#pragma once

#include "evc_CueCollection.h"
#include "evc_Relator.h"

// Compares a cue with each member of a collection.
class evc_CueCollectionRelator : public evc_Relator
{
    K_OBJECT( evc_CueCollectionRelator, evc_Relator )
    void fields( ebs_Fields& ) override {}
    virtual ebs_FloatArr& simArr( const evc_Cue& probeA, const evc_CueCollection& collectionA,
                                  ebs_FloatArr& simArrA ) const;
    virtual ebs_FloatArr& simArrIgnoreId() const; // fails here
};
