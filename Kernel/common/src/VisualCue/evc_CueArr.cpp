#include "evc_CueArr.h"

#include "ebs_Fields.h"
#include "evc_Words.h"

void evc_CueArr::fields( ebs_Fields& f )
{
    f.value( arrE );
}

int32 evc_CueArr::exportSize() const
{
    int32 size = evc_arrHeaderSize;
    for( int32 i = 0; i < count(); ++i )
        size += cue( i ).exportSize();
    return size;
}

// Each member's words add up to -1, which their count makes good for; so the header completes its own checksum.
int32 evc_CueArr::exportArr( uint32* arrA, int32 arrSizeA ) const
{
    const int32 size = exportSize();
    if( size > arrSizeA )
        ert_raiseError( "int32 evc_CueArr::exportArr( uint32* arrA, int32 arrSizeA ) const:\nbuffer too small" );
    arrA[0] = uint32( size ) * 4;
    arrA[1] = record().id();
    arrA[2] = uint32( count() );
    arrA[3] = ~( arrA[0] + arrA[1] );
    int32 position = evc_arrHeaderSize;
    for( int32 i = 0; i < count(); ++i )
        position += cue( i ).exportArr( arrA + position, size - position );
    return size;
}

int32 evc_CueArr::importArr( const uint32* arrA, int32 arrSizeA )
{
    static constexpr char function[] = "int32 evc_CueArr::importArr( const uint32* arrA, int32 arrSizeA )";
    const ert_Check check{ function };
    const evc_Words words{ arrA, arrSizeA }, arr = words.own();
    check( arr.size > 0, "Buffer too small\n" );
    if( arr[1] != classId().id() )
        ert_raiseError( "%s:\nObject id mismatch (detected id is of object %s)\n", function, arr.className() );
    check( arr.size >= evc_arrHeaderSize && int64( arr[2] ) <= ( arr.size - evc_arrHeaderSize ) / 2, "Data Corrupt\n" );

    const ebs_DepthGuard depth;
    arrE.clear();
    arrE.size( int32( arr[2] ) );
    int32 index = 0;
    const auto import = [&]( const evc_Words& memberA )
    {
        const bool isCue =
            ebs_isRegistered( memberA[1] ) && ebs_classIdRecord( memberA[1] ).isKindOf( evc_Cue::record() );
        check( isCue, "Data Corrupt\n" );
        arrE[index].create( ebs_classIdRecord( memberA[1] ) );
        arrE[index++].object<evc_Cue>().importArr( memberA.data, memberA.size );
    };
    check( arr.members( evc_arrHeaderSize, arr[2], import ), "Data Corrupt\n" );
    return arr.size;
}
