#include "ebs_ScalarObj.h"

#include "ebs_Fields.h"
#include "ebs_Number.h"

template<class Type>
bool ebs_ScalarObj<Type>::operator==( const ebs_Object& objectA ) const
{
    return ebs_Object::operator==( objectA ) && ebs_as<ebs_ScalarObj>( &objectA )->valueE == valueE;
}

template<class Type>
void ebs_ScalarObj<Type>::fields( ebs_Fields& f )
{
    f.value( valueE );
    if( f.text() && !f.reading() && !std::is_same_v<Type, bool> )
        f.out().write( " " );
}

template class ebs_ScalarObj<bool>;
template class ebs_ScalarObj<int32>;
template class ebs_ScalarObj<int64>;
template class ebs_ScalarObj<float>;
template class ebs_ScalarObj<double>;

bool ebs_Int64Obj::convert( const ebs_Object& objectA )
{
    if( const auto* number = ebs_as<ebs_IntObj>( &objectA ) )
        valueE = number->value();
    else if( const auto* real = ebs_as<ebs_FloatObj>( &objectA ) )
        valueE = ebs_saturate<int64>( real->value() );
    else
        return false;
    return true;
}
