#pragma once

#include "vcl_BinClassifier.h"
#include "vlf_FacePatch.h"

// Judges an attribute of a face by a feature; a switch may choose it.
class vlf_BinClassifier : public vcl_BinClassifier
{
    K_OBJECT( vlf_BinClassifier, vcl_BinClassifier )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vlf_BinClassifier>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    const ebs_String& tag() const { return tagE; }
    const char* classTag() const override { return tagE.text(); }
    float process( const eim_Image& imageA, const egp_SpatialGraph& graphA ) const override;

private:
    const vlf_Feature& feature( const eim_Image& imageA, const egp_SpatialGraph& graphA ) const;

    ebs_String tagE;
    vlf_FacePatch patchE;
    ebs_ObjectRef featureSwitchE; // a vcl_Switch, or none
    ebs_ObjectRef featureE;       // with a switch a collection of them
    ebs_ObjectRef confOperatorE;  // an ets_ScalarOperator, or none
};

// The same by two features, one for the attribute and one against it.
class vlf_BinSymClassifier : public vcl_BinClassifier
{
    K_OBJECT( vlf_BinSymClassifier, vcl_BinClassifier )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vlf_BinSymClassifier>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    const char* classTag() const override { return tagE.text(); }
    float process( const eim_Image& imageA, const egp_SpatialGraph& graphA ) const override;

private:
    ebs_String tagE;
    vlf_FacePatch patchE;
    ebs_ObjectRef posFeatureE;
    ebs_ObjectRef negFeatureE;
    ebs_ObjectRef confOperatorE;
};
