#pragma once

#include "ebs_Fields.h"

// The fields of a class without a stored form. Some name the stream.
[[noreturn]] inline void egc_notStored( const ebs_Fields& f, const ebs_ClassId& classIdA, bool namesStreamA = false )
{
    if( f.reading() )
        ert_raiseNotImplementedError( "esm_InStream& %s::read( esm_InStream&%s ): function is not available",
                                      classIdA.name(), namesStreamA ? " inA" : "" );
    ert_raiseNotImplementedError( "esm_OutStream& %s::write( esm_OutStream&%s ) const: function is not available",
                                  classIdA.name(), namesStreamA ? " outA" : "" );
}
