#pragma once

#include "ebs_ObjectRef.h"
#include "epi_Module.h"

// Makes a twin cue of a face by two converters. A face that the first one refuses gets none.
class vfh_TwinConverter : public epi_Module
{
    K_OBJECT( vfh_TwinConverter, epi_Module )
    void fields( ebs_Fields& f ) override;

protected:
    void inProcess() const override;

private:
    ebs_ObjectRef cnv1RefE;
    ebs_ObjectRef cnv2RefE;
};
