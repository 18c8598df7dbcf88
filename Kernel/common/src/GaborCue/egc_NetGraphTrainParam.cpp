/*
 * Compares, reads and writes the parameters of a training. Each valuesOf() ties the fields of its
 * class into a tuple of references, so that equality is one comparison without copies; the outer
 * class compares the inner one as one of its values. A new field belongs in both valuesOf() and
 * fields(): left out of the first it is ignored by comparisons, left out of the second it is lost
 * on writing.
 */
#include "egc_NetGraphTrainParam.h"

#include "ebs_Fields.h"

#include <tuple>

static auto valuesOf( const egc_TrainDataParam& paramA )
{
    return std::tie( paramA.imageWidth, paramA.imageHeight, paramA.gtAltType, paramA.pgAltType, paramA.pgRbfType,
                     paramA.scaleFactor, paramA.gaborParam );
}
static auto valuesOf( const egc_NetGraphTrainParam& paramA )
{
    return std::tie( paramA.trainDataParam, paramA.activityScheme, paramA.trainParam, paramA.learnParam,
                     paramA.rawNodeNet );
}

bool egc_TrainDataParam::operator==( const ebs_Object& objectA ) const
{
    // An object of another class gives null and counts as unequal.
    const auto* const other = ebs_as<egc_TrainDataParam>( &objectA );
    return other && valuesOf( *this ) == valuesOf( *other );
}
bool egc_NetGraphTrainParam::operator==( const ebs_Object& objectA ) const
{
    const auto* const other = ebs_as<egc_NetGraphTrainParam>( &objectA );
    return other && valuesOf( *this ) == valuesOf( *other );
}

void egc_TrainDataParam::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "image width =  ", imageWidth );
    f( "image height = ", imageHeight );
    f( "gt alt type =  ", gtAltType );
    f( "pg alt type =  ", pgAltType );
    f( "pg rbf type =  ", pgRbfType );
    f( "scale factor = ", scaleFactor );
    f( "gabor param =  ", gaborParam );
}

void egc_NetGraphTrainParam::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "train data param = ", trainDataParam );
    f( "activity scheme =  ", activityScheme );
    f( "train param =      ", trainParam );
    f( "learn param =      ", learnParam );
    f( "raw node net =     ", rawNodeNet );
}
