import { useWatch } from 'react-hook-form'
import { invariant } from '../../lib/invariant.ts'
import { useMask } from '../../masks/mask.tsx'
import { partnerOf } from '../contact/partner.ts'

/** The customer or supplier that the panel shows. */
export function useShownPartner() {
  const { entity, id } = useMask()
  const name: string = useWatch({ name: 'name' })
  const partner = entity && id != null ? partnerOf({ entity, id }) : undefined
  invariant(partner, 'useShownPartner must be used in the panel of a customer or supplier')
  return { ...partner, name }
}
