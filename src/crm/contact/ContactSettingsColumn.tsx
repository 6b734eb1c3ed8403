import { useWatch } from 'react-hook-form'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { FormSection } from '../../masks/FormSection.tsx'
import { fieldsOf } from '../../masks/fieldsOf.ts'
import { useMask } from '../../masks/mask.tsx'
import { contactFields } from './contactFields.ts'
import { contactsOf, partnerOf } from './partner.ts'

const { CheckField } = fieldsOf(contactFields)

export const ContactSettingsColumn = () => (
  <FormSection title="MASK.SETTINGS" columns={1} closed={!useIsScreenFrom('lg')}>
    <CheckField name="isMainContact" label="INPUTS.COMPANY_MAIN_CONTACT" caption={useMainContactCaption()} />
    <CheckField name="showFunctionInAddress" label="INPUTS.SHOW_FUNCTION_IN_ADDRESS" />
    <CheckField name="showDepartmentInAddress" label="INPUTS.SHOW_DEPARTMENT_IN_ADDRESS" />
    <CheckField name="layedOff" label="INPUTS.CONTACT_HAS_LEFT" />
  </FormSection>
)

/** Who the main contact is, as long as it is not this one. */
function useMainContactCaption() {
  const t = useT()
  const partner = partnerOf(useMask().template)!
  const isMainContact = !!useWatch({ name: 'isMainContact' })
  const { data, pending } = useDataProvider(
    {
      entity: 'contact',
      data: { id: null, displayName: null, isMainContact: null },
      filter: [{ isMainContact: { $eq: true } }, ...contactsOf(partner)],
    },
    false,
    1,
  )
  if (isMainContact || pending) return undefined
  return `${t('COMMON.CURRENT')}: ${data[0]?.displayName ?? t('COMMON.NOONE')}`
}
