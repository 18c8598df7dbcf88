#pragma once

#include "ebs_ObjectArr.h"
#include "evc_ArrRelator.h"

// Brings the similarities of one cue to many others to a common scale, so that those of different cues can be compared.
class vfs_SimNormer : public ebs_Object
{
    K_OBJECT( vfs_SimNormer )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vfs_SimNormer>( &objectA ); }
    virtual void normalize( ebs_FloatArr& simArrA ) const = 0;
};

class vfs_DummySimNormer : public vfs_SimNormer
{
    K_OBJECT( vfs_DummySimNormer, vfs_SimNormer )
    void fields( ebs_Fields& f ) override;
    void normalize( ebs_FloatArr& ) const override {}
};

// Moves the mean to 0.5 and halves the distances to it.
class vfs_AvgSimNormer : public vfs_SimNormer
{
    K_OBJECT( vfs_AvgSimNormer, vfs_SimNormer )
    void fields( ebs_Fields& f ) override;
    void normalize( ebs_FloatArr& simArrA ) const override;
};

// The same for the mean of the best quarter.
class vfs_MaxQSimNormer : public vfs_SimNormer
{
    K_OBJECT( vfs_MaxQSimNormer, vfs_SimNormer )
    void fields( ebs_Fields& f ) override;
    void normalize( ebs_FloatArr& simArrA ) const override;
};

// Scales the mean magnitude to the factor.
class vfs_L1SimNormer : public vfs_SimNormer
{
    K_OBJECT( vfs_L1SimNormer, vfs_SimNormer )
    void fields( ebs_Fields& f ) override;
    void normalize( ebs_FloatArr& simArrA ) const override;

private:
    float factorE = 0.25f;
};

// Scales the root of the mean square to the factor.
class vfs_L2SimNormer : public vfs_SimNormer
{
    K_OBJECT( vfs_L2SimNormer, vfs_SimNormer )
    void fields( ebs_Fields& f ) override;
    void normalize( ebs_FloatArr& simArrA ) const override;

private:
    float factorE = 0.25f;
};

// Scales the standard deviation to the factor. The mean is scaled too.
class vfs_StdDevSimNormer : public vfs_SimNormer
{
    K_OBJECT( vfs_StdDevSimNormer, vfs_SimNormer )
    void fields( ebs_Fields& f ) override;
    void normalize( ebs_FloatArr& simArrA ) const override;

private:
    float factorE = 0.1f;
};

// One after the other.
class vfs_SimNormerArr : public vfs_SimNormer
{
    K_OBJECT( vfs_SimNormerArr, vfs_SimNormer )
    void fields( ebs_Fields& f ) override;
    void normalize( ebs_FloatArr& simArrA ) const override;

private:
    ebs_ObjectArr arrE;
};

// Shows another one only the similarities from the one limit up to the other, as 0 to 1.
class vfs_WindowSimNormer : public vfs_SimNormer
{
    K_OBJECT( vfs_WindowSimNormer, vfs_SimNormer )
    void fields( ebs_Fields& f ) override;
    void normalize( ebs_FloatArr& simArrA ) const override;

private:
    float minSimE = 0;
    float maxSimE = 1;
    ebs_ObjectRef simNormerE;
};

// Compares by a relator and brings the results to a common scale. Either may be missing.
class vfs_RelatorSimNormerArrRelator : public evc_ArrRelator
{
    K_OBJECT( vfs_RelatorSimNormerArrRelator, evc_ArrRelator )
    void fields( ebs_Fields& f ) override;
    void sim( const evc_Cue& cueA, const ebs_ObjectCollection& cueArrA, ebs_FloatArr& simArrA ) const override;

private:
    ebs_ObjectRef relatorE;
    ebs_ObjectRef simNormerE;
};
