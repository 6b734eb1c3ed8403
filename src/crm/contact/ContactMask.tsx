import { useT } from '../../i18n/texts.ts'
import { EntityForm } from '../../masks/EntityForm.tsx'
import { MaskPageHeader } from '../../masks/MaskPageHeader.tsx'
import type { MaskProps } from '../../ui/screens.tsx'
import css from './ContactMask.module.css'
import { contactForm } from './contactForm.ts'
import { partnerOf } from './partner.ts'

/** The form of a contact person. It opens from a customer or supplier: the ids of both kinds' contacts overlap. */
export function ContactMask(props: MaskProps) {
  return partnerOf(props.template) ? <EntityForm form={contactForm} {...props} /> : <PartnerMissing />
}

function PartnerMissing() {
  const t = useT()
  return (
    <div className={css.missing}>
      <MaskPageHeader title={t('COMMON.CONTACT')} />
      <p role="alert">{t('MASK.CONTACT_NEEDS_PARTNER')}</p>
    </div>
  )
}
