import { useController } from 'react-hook-form'
import css from './RelationPopover.module.css'
import { RelationTypePicker } from './RelationTypePicker.tsx'

interface Props {
  arrowDirection: 'right' | 'left'
  formKey: 'type' | 'reverseType'
}

/** The type of the relation in one direction, with an arrow. */
export function RelationTypeRow({ arrowDirection, formKey }: Props) {
  const { value, onChange } = useController({ name: formKey }).field
  return (
    <div className={css.type} data-direction={arrowDirection}>
      <RelationTypePicker value={value} onChange={onChange} />
      <svg className={css.arrow} width="162" height="14" fill="none" stroke="currentColor" aria-hidden>
        <path d="M1 14V1h156v11m-4-4 4 4.5 4-4.5" />
      </svg>
    </div>
  )
}
