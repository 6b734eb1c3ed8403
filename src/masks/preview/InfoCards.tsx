import { type ReactNode, use } from 'react'
import { useWatch } from 'react-hook-form'
import { PlaceholderContext } from '../fields/binding.tsx'
import { type Label, useLabel } from '../fields/label.ts'
import { type FieldLayout, layoutClass } from '../frame/MaskGrid.tsx'
import css from './preview.module.css'
import { StoredText } from './StoredText.tsx'
import { EditEventsContext } from './useSelfSaving.ts'

interface InfoCardsProps {
  columns?: 1 | 2 | 3
  /** Gives names more room than in other previews, where they would be cut. */
  hasLongNames?: boolean
  children: ReactNode
}

/**
 * The fields and facts of a record, one line each with its name at the left. On phones they are in columns. Fields can be
 * edited in place.
 */
export function InfoCards({ columns = 2, hasLongNames, children }: InfoCardsProps) {
  return (
    <div
      className={css.cards}
      data-columns={columns}
      data-long={hasLongNames || undefined}
      data-fields="quiet"
      data-lines=""
      {...use(EditEventsContext)}
    >
      {children}
    </div>
  )
}

interface InfoCardProps {
  label: Label
  layout?: FieldLayout
  /** The tooltip. */
  hint?: string
  /** An empty value is shown as missing; 0 is a value. */
  children?: ReactNode
}

/** A read-only value between the fields. */
export function InfoCard({ label, layout, hint, children }: InfoCardProps) {
  const isMissing = children === undefined || children === null || children === '' || children === false
  const name = useLabel(label)
  return (
    <div className={`${css.card} ${layoutClass(layout)}`} title={hint}>
      <span className={css.label} title={name}>
        {name}
      </span>
      <div className={css.value} title={typeof children === 'string' ? children : undefined}>
        {isMissing ? <span className={css.missing}>{use(PlaceholderContext)?.(children) ?? '-'}</span> : children}
      </div>
    </div>
  )
}

export interface InfoFieldProps extends InfoCardProps {
  name: string
  /** Formats the value. Not needed for texts. */
  // biome-ignore lint/suspicious/noExplicitAny: each field has its own kind of value
  text?: (value: any) => ReactNode
}

/** A read-only field of the records. Shows if the records have different values. */
export function InfoField({ name, text = (value) => value, ...card }: InfoFieldProps) {
  const value = useWatch({ name })
  return <InfoCard {...card}>{value === undefined ? value : (text(value) ?? null)}</InfoCard>
}

/** A long read-only text. */
export function PreviewTextSection({ name }: { name: string }) {
  const value: string | undefined = useWatch({ name })
  return value ? <StoredText value={value} className={css.section} /> : null
}
