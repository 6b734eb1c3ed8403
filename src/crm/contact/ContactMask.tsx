import { EntityForm } from '../../masks/EntityForm.tsx'
import type { MaskProps } from '../../ui/screens.tsx'
import { contactForm } from './contactForm.ts'

/** The form of a person at a customer or supplier. */
export const ContactMask = (props: MaskProps) => <EntityForm form={contactForm} {...props} />
