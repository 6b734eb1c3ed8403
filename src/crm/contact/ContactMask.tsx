import { useT } from '../../i18n/texts.ts'
import { DefinedMask } from '../../masks/DefinedMask.tsx'
import { MaskPageHeader } from '../../masks/frame/MaskPageHeader.tsx'
import { withRecord } from '../../masks/maskOf.tsx'
import type { MaskProps } from '../../ui/screens/screens.tsx'
import css from './ContactMask.module.css'
import { contactForm } from './contactForm.ts'
import { partnerOf } from './partner.ts'

const formOf = ({ template }: MaskProps) => (partnerOf(template) ? contactForm : undefined)

/**
 * The form of a contact. It needs a customer or supplier as template, because contacts of both can have the same id.
 */
export const ContactMask = withRecord(formOf, (props: MaskProps) =>
  formOf(props) ? <DefinedMask form={contactForm} {...props} /> : <PartnerMissing />,
)

function PartnerMissing() {
  const t = useT()
  return (
    <div className={css.missing}>
      <MaskPageHeader title={t('COMMON.CONTACT')} />
      <p role="alert">{t('MASK.CONTACT_NEEDS_PARTNER')}</p>
    </div>
  )
}
