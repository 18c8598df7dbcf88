#pragma once

#include "evc_CueGraph.h"

// Lets a network make one score of the similarities of all nodes.
class egc_NetIntegrator : public evc_Integrator
{
    K_OBJECT( egc_NetIntegrator, evc_Integrator )
    void fields( ebs_Fields& f ) override;
    void free() override { netE.release(); }
    float integrate( const ebs_FloatArr& simArrA ) const override;

protected:
    bool convert( const ebs_Object& objectA ); // takes a copy of an enn_Net

private:
    ebs_ObjectRef netE;
};
