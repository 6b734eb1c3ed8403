import { useFormContext } from 'react-hook-form'
import { notify } from '../core/notify.ts'
import { useEntityChanged } from '../data/events.tsx'
import { useT } from '../i18n/texts.ts'
import { useMask } from './mask.tsx'

/** Whoever writes about a company that a colleague deletes meanwhile is told so: the new record would be about nobody. */
export function useLostPartner() {
  const t = useT()
  const { isCreateMode } = useMask()
  const { getValues, setValue } = useFormContext()
  useEntityChanged({
    disabled: !isCreateMode,
    entity: ['customer', 'supplier'],
    changeType: ['ITEM_DELETED'],
    onEntityChanged: ({ objType, objCode, objId }) => {
      const { data, businessPartnerType } = getValues('businessPartner') ?? {}
      if (!data || businessPartnerType !== objType || ![objCode, objId].some((id) => String(id) === String(data.id)))
        return
      setValue('businessPartner', null, { shouldDirty: true })
      notify({ text: `${data.name}: ${t('MASK.RECORD_NOT_FOUND')}`, variant: 'error' })
    },
  })
}
