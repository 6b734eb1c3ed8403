import type { ReactNode } from 'react'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { CollapsibleSection } from '../../ui/look/CollapsibleSection.tsx'
import { MaskGrid } from './MaskGrid.tsx'
import { OutOfSight } from './OutOfSight.tsx'

interface Props {
  /** Without it the section is always open. */
  title?: TextKey
  closed?: boolean
  /** The number of columns, if four do not fit. */
  columns?: number
  children: ReactNode
}

/** A titled, collapsible group of fields. */
export function FormSection({ title, closed = false, columns, children }: Props) {
  const t = useT()
  return (
    <CollapsibleSection title={title && t(title)} defaultOpen={!closed}>
      <MaskGrid columns={columns}>
        <OutOfSight when={closed}>{children}</OutOfSight>
      </MaskGrid>
    </CollapsibleSection>
  )
}
