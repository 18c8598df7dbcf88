#include "vfh_BitCue.h"

#include "ebs_Fields.h"
#include "ebs_FloatArr.h"
#include "vfh_Bits.h"

void vfh_BitCue::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "size =    ", sizeE );
    f( "bit arr = ", bitArrE );
    f.check( sizeE >= 0 && vfh_wordCount( sizeE ) <= bitArrE.size(), "bits are missing" );
}

void vfh_BitCue::free()
{
    bitArrE.free();
    sizeE = 0;
}

void vfh_BitCue::import( const ebs_FloatArr& arrA )
{
    sizeE = arrA.size();
    bitArrE.size( int32( vfh_wordCount( sizeE ) ) );
    bitArrE.fill( 0 );
    for( int32 i = 0; i < sizeE; ++i )
        bitArrE[i / 32] |= int32( uint32( arrA[i] > 0 ) << i % 32 );
}

bool vfh_BitCue::convert( const ebs_Object& objectA )
{
    return ebs_import<ebs_FloatArr>( *this, objectA );
}

float vfh_BitCue::sim( const evc_Cue& cueA ) const
{
    const auto* const other = ebs_as<vfh_BitCue>( &cueA );
    if( !other )
        ert_raiseError( "%s:\ncueA (%s) must be %s", "float vfh_BitCue::sim( const evc_Cue& cueA ) const",
                        cueA.classId().name(), record().name() );
    return vfh_bitSim( vfh_words( bitArrE ), vfh_words( other->bitArrE ), std::min( sizeE, other->sizeE ) );
}
