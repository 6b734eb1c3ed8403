import type { UseFormReturn } from 'react-hook-form'
import { notify } from '../../core/notify.ts'
import { isAbout } from '../../data/entityChanges.ts'
import { useEntityChanged } from '../../data/events.tsx'
import { useReadRecords } from '../../data/readRecords.ts'
import { t } from '../../i18n/texts.ts'
import { businessPartnerEntity } from '../../model/objectTypes.ts'
import { useMask } from '../mask.tsx'
import type { FormValues } from '../record/values.ts'

/** The fields that contain the company of a record. Documents have their own. */
const places = ['businessPartner', 'businessPartnerContactCombined.businessPartner']

/**
 * Clears the company of a new record if a colleague deletes it, and tells the user. Otherwise the record would refer to
 * a deleted company. Returns a function that looks for the company after a time without notifications, and returns
 * whether it was deleted. It rejects when the server does not answer.
 */
export function useLostPartner({ getValues, setValue }: Pick<UseFormReturn<FormValues>, 'getValues' | 'setValue'>) {
  const { isCreateMode } = useMask()
  const read = useReadRecords()
  const chosen = () => places.map((place) => ({ place, ...getValues(place) })).find(({ data }) => data)
  const clear = ({ place, data }: FormValues) => {
    setValue(place, null, { shouldDirty: true })
    notify({ text: `${data.name}: ${t('MASK.RECORD_NOT_FOUND')}`, variant: 'error' })
  }
  useEntityChanged({
    disabled: !isCreateMode,
    entity: ['customer', 'supplier'],
    changeType: ['ITEM_DELETED'],
    onEntityChanged: (info) => {
      const partner = chosen()
      if (partner?.businessPartnerType === info.objType && isAbout(info, partner.data.id)) clear(partner)
    },
  })
  return async () => {
    const partner = chosen()
    if (!partner) return false
    const { data } = partner
    const filter = [{ id: { $eq: data.id } }]
    const request = { untyped: true, entity: businessPartnerEntity(data), data: { id: null }, filter } as const
    if ((await read({ ...request, background: true }, 1)).length) return false
    clear(partner)
    return true
  }
}
