import { useFormContext } from 'react-hook-form'
import { notify } from '../../core/notify.ts'
import { isAbout } from '../../data/entityChanges.ts'
import { useEntityChanged } from '../../data/events.tsx'
import { useT } from '../../i18n/texts.ts'
import { useMask } from '../mask.tsx'

/**
 * Clears the company of a new record if a colleague deletes it, and tells the user. Otherwise the record would refer to
 * a deleted company.
 */
export function useLostPartner() {
  const t = useT()
  const { isCreateMode } = useMask()
  const { getValues, setValue } = useFormContext()
  useEntityChanged({
    disabled: !isCreateMode,
    entity: ['customer', 'supplier'],
    changeType: ['ITEM_DELETED'],
    onEntityChanged: (info) => {
      const { data, businessPartnerType } = getValues('businessPartner') ?? {}
      if (!data || businessPartnerType !== info.objType || !isAbout(info, data.id)) return
      setValue('businessPartner', null, { shouldDirty: true })
      notify({ text: `${data.name}: ${t('MASK.RECORD_NOT_FOUND')}`, variant: 'error' })
    },
  })
}
