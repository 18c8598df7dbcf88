#include "vcv_SdkCue.h"

#include "ebs_Fields.h"
#include "evc_ExtCue.h"

void vcv_SdkCue::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block( [&] { f( "data = ", dataE ); } );
    f.check( exportSize() <= dataE.size(), "the template is longer than its data" );
}

void vcv_SdkCue::create( const void* dataPtrA )
{
    const auto* const words = static_cast<const uint32*>( dataPtrA );
    if( !evc_checkTemplate( words ) )
        ert_raiseError( "%s:\nconsistency check failed\n",
                        "void vcv_SdkCue::create( const void* dataPtrA, bool copyA )" );
    importArr( words, int32( words[0] >> 2 ) );
}

int32 vcv_SdkCue::formatId() const
{
    constexpr int32 place = 3;
    return dataE.size() > place ? std::as_const( dataE )[place] : -1;
}

int32 vcv_SdkCue::exportSize() const
{
    return dataE.size() ? int32( uint32( std::as_const( dataE )[0] ) >> 2 ) : 0;
}

int32 vcv_SdkCue::exportArr( uint32* arrA, int32 arrSizeA ) const
{
    const evc_Words own = words();
    if( own.size > arrSizeA )
        return -1;
    std::copy_n( own.data, own.size, arrA );
    return own.size;
}

int32 vcv_SdkCue::importArr( const uint32* arrA, int32 arrSizeA )
{
    if( arrSizeA < 1 || arrA[0] >> 2 > uint32( arrSizeA ) )
        return -1;
    dataE.size( int32( arrA[0] >> 2 ) );
    std::copy_n( arrA, dataE.size(), dataE.begin() );
    return dataE.size();
}

bool vcv_SdkCue::convert( const ebs_Object& objectA )
{
    return ebs_import<evc_ExtCue, evc_Cue>( *this, objectA );
}

void vcv_SdkCue::import( const evc_ExtCue& cueA )
{
    create( cueA.data() );
}

void vcv_SdkCue::import( const evc_Cue& cueA )
{
    ert_TmplArr<uint32> exported;
    exported.size( cueA.exportSize() );
    cueA.exportArr( exported.data(), exported.size() );
    if( importArr( exported.data(), exported.size() ) != exported.size() )
        ert_raiseError(
            "ebs_Object& vcv_SdkCue::operator=( const ebs_Object& objectA ):\nthe template of '%s' does not "
            "tell its size in bytes",
            cueA.classId().name() );
}

float vcv_simOfWords( const evc_Relator& relatorA, const evc_Cue& cue1A, const evc_Cue& cue2A, const char* functionA )
{
    const auto* const cue1 = ebs_as<vcv_SdkCue>( &cue1A );
    const auto* const cue2 = ebs_as<vcv_SdkCue>( &cue2A );
    if( !cue1 || !cue2 )
        ert_raiseError( "%s:\nincorrect cue (%s, %s)", functionA, cue1A.classId().name(), cue2A.classId().name() );
    const evc_Words words1 = cue1->words(), words2 = cue2->words();
    return relatorA.sim( words1.data, words1.size, words2.data, words2.size );
}

void vcv_SdkCueRelator::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block( [&] { f( "relator ref = ", relatorRefE ); } );
}

bool vcv_SdkCueRelator::convert( const ebs_Object& objectA )
{
    const char* const signature = "ebs_Object& vcv_SdkCueRelator::operator=( const ebs_Object& objectA )";
    const auto* relator = ebs_as<evc_Relator>( &objectA );
    if( !relator )
        ert_raiseError( "%s:\n:cannot convert class '%s&' into '%s&'", signature, objectA.classId().name(),
                        record().name() );
    if( const auto* const external = ebs_as<evc_ExtRelator>( relator ) )
    {
        relator = external->simRelator;
        if( !relator )
            ert_raiseError( "%s:\n:converting const 'evc_ExtRelator' into '%s':evc_ExtRelator::relL.simRelatorPtrE == "
                            "NULL\n",
                            signature, record().name() );
    }
    relatorRefE = *relator;
    return true;
}

float vcv_SdkCueRelator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const
{
    return vcv_simOfWords( *this, cue1A, cue2A,
                           "float vcv_SdkCueRelator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const" );
}

uint32 vcv_SdkCueRelator::imageStamp( const evc_Cue& cueA ) const
{
    const auto* const cue = ebs_as<vcv_SdkCue>( &cueA );
    if( !cue )
        ert_raiseError( "%s:\nincorrect cue (%s)", "uint32 vcv_SdkCueRelator::imageStamp( const evc_Cue& cueA ) const",
                        cueA.classId().name() );
    return imageStamp( cue->words().data, cue->words().size );
}

void vcv_SdkCueRelator::setParent( const ebs_Object* objectPtrA )
{
    if( relatorRefE )
        relatorRefE.object<evc_Relator>().setParent( objectPtrA );
}
