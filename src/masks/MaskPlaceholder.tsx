import { Construction } from 'lucide-react'
import { useEffect } from 'react'
import type { MaskProps } from '../ui/screens.tsx'
import css from './FormPlaceholder.module.css'
import { MaskForm } from './MaskForm.tsx'
import { MaskHeader } from './MaskHeader.tsx'
import { type MaskConfig, MaskContextProvider } from './mask.tsx'

const nothing: MaskConfig = { mode: 'create', isCreateMode: true, isEditMode: false, params: {}, wip: true }

/** Stands in for a form that does not exist yet. */
export function MaskPlaceholder({ entity }: MaskProps) {
  useEffect(() => console.warn(`No mask component configured for entity ${entity}.`), [entity])
  return (
    <MaskContextProvider value={{ ...nothing, entity }}>
      <MaskForm onSubmit={() => {}}>
        <MaskHeader title="Not yet implemented" />
        <div className={css.message}>
          <Construction size={48} strokeWidth={1} aria-hidden />
        </div>
      </MaskForm>
    </MaskContextProvider>
  )
}
