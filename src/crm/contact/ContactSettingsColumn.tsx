/*
 * Shows the contact's pictures and its checkboxes in a column whose two sections share one
 * `closed` value. The form's attachments are watched and mapped to picture items, and the box for
 * the main contact gets its caption from a query for the partner's current main contact.
 */
import { useMemo } from 'react'
import { useWatch } from 'react-hook-form'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { FormSection } from '../../masks/frame/FormSection.tsx'
import { useMask } from '../../masks/mask.tsx'
import { PictureInput } from '../../masks/pictures/PictureInput.tsx'
import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import type { RecordOf } from '../../model/fields.ts'
import { contactFields } from './contactFields.ts'
import { contactsOf, partnerOf } from './partner.ts'

const { CheckField } = fieldsOf(contactFields)

export function ContactSettingsColumn() {
  const closed = !useIsScreenFrom('lg')
  return (
    <div>
      <FormSection title="MASK.IMAGE" columns={1} closed={closed}>
        <ContactPicture />
      </FormSection>
      <FormSection title="MASK.SETTINGS" columns={1} closed={closed}>
        <CheckField name="isMainContact" label="INPUTS.COMPANY_MAIN_CONTACT" caption={useMainContactCaption()} />
        <CheckField name="showFunctionInAddress" label="INPUTS.SHOW_FUNCTION_IN_ADDRESS" />
        <CheckField name="showDepartmentInAddress" label="INPUTS.SHOW_DEPARTMENT_IN_ADDRESS" />
        <CheckField name="layedOff" label="INPUTS.CONTACT_HAS_LEFT" />
      </FormSection>
    </div>
  )
}

/** Read-only: pictures are not changed in this form. */
function ContactPicture() {
  // The watched value can be missing, hence the fallback to an empty list below. Picture and
  // thumbnail share one download URL, and the memo keeps the array identical until the attachments
  // change.
  const attachments = useWatch({ name: 'attachements' }) as RecordOf<'contact', typeof contactFields>['attachements']
  const pictures = useMemo(
    () =>
      (attachments ?? []).map(({ id, fileInfos }) => ({
        id: String(id),
        fileName: fileInfos?.fileEntityFilename,
        fileSize: fileInfos?.fileSize,
        imgUrl: fileInfos?.downloadUrl,
        imgThumbUrl: fileInfos?.downloadUrl,
      })),
    [attachments],
  )
  return <PictureInput disabled imgItems={pictures} />
}

/** The name of the current main contact, unless it is this one. */
function useMainContactCaption() {
  const t = useT()
  const partner = partnerOf(useMask().template)!
  // Watched rather than read once, so the caption disappears as soon as the user ticks the box.
  const isMainContact = !!useWatch({ name: 'isMainContact' })
  const { data, pending } = useDataProvider(
    {
      entity: 'contact',
      data: { id: null, displayName: null, isMainContact: null },
      filter: [{ isMainContact: { $eq: true } }, ...contactsOf(partner)],
    },
    1,
  )
  // Without the check for `pending`, the caption would claim that there is no main contact until
  // the answer arrives.
  if (isMainContact || pending) return undefined
  return `${t('COMMON.CURRENT')}: ${data[0]?.displayName ?? t('COMMON.NOONE')}`
}
