#pragma once

#include "vde_Sequence.h"
#include "vlf_Feature.h"

class vlf_Sequence : public vde_Sequence<vlf_Feature>
{
    K_OBJECT( vlf_Sequence, vde_Sequence )
    void fields( ebs_Fields& f ) override { sequenceFields( f ); }
};
