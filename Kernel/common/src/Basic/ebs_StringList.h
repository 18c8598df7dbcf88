#pragma once

#include "ebs_Object.h"
#include "ebs_String.h"
#include "ert_TmplList.h"

class ebs_StringList : public ert_TmplList<ebs_String>
{
public:
    using ert_TmplList<ebs_String>::append;
    void append( const ebs_String& textA ) { append() = textA; }
    void append( const ebs_StringList& listA );
    int32 index( const ebs_String& textA ) const; // of the first equal one; the size when there is none
    bool operator==( const ebs_StringList& otherA ) const;

    esm_OutStream& write( esm_OutStream& outA ) const;
    esm_InStream& read( esm_InStream& inA ) { return readBlock( inA ); }
    esm_InStream& readBlock( esm_InStream& inA ); // what write() writes, or quoted texts behind "size =" or in braces
    esm_InStream& readLines( esm_InStream& inA ); // all lines of the stream as they are
};

// Such a list that can stand wherever an object is expected.
class ebs_StringListObj : public ebs_Object
{
    K_OBJECT( ebs_StringListObj )
    ebs_StringListObj() = default;
    ebs_StringListObj( const ebs_StringList& valueA ) : valueE( valueA ) {}
    bool operator==( const ebs_Object& objectA ) const override;
    void fields( ebs_Fields& f ) override;
    void free() override { valueE.clear(); }

    const ebs_StringList& value() const { return valueE; }

private:
    ebs_StringList valueE;
};
