import { type ReactNode, type Ref, use } from 'react'
import { useWatch } from 'react-hook-form'
import { useInaccessibleFields } from '../../data/inaccessibleFields.ts'
import { useT } from '../../i18n/texts.ts'
import { type Label, useLabel } from '../../masks/fields/label.ts'
import { withMaskLock } from '../../masks/frame/withMaskLock.tsx'
import { useMask } from '../../masks/mask.tsx'
import { ReadingContext } from '../../masks/preview/PreviewForm.tsx'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { AddIcon } from '../../ui/look/icons.tsx'
import { TitledDivider } from '../../ui/look/TitledDivider.tsx'
import css from './infoPanel.module.css'

interface LabelRowProps {
  label: Label
  /** Undefined, null, false and '' are shown as missing; 0 is a value. */
  children?: ReactNode
}

export function LabelRow({ label, children }: LabelRowProps) {
  const name = useLabel(label)
  const isMissing = children === undefined || children === null || children === '' || children === false
  return (
    <dl className={css.row}>
      <dt title={name}>{name}</dt>
      <dd>{isMissing ? '-' : children}</dd>
    </dl>
  )
}

export interface FactProps<Name extends string> {
  label: Label
  /** The fields that the fact depends on. Without access to any of them, the fact is hidden. */
  of: readonly Name[]
  /** Hides the fact while it is empty. */
  isOptional?: boolean
  // biome-ignore lint/suspicious/noExplicitAny: each field has its own type of value
  children: (values: Record<Name, any>, t: ReturnType<typeof useT>) => ReactNode
}

/** The values of the shown record. Fields that the user may not see are null. */
export function useKnownValues<const Name extends string>(of: readonly Name[]) {
  const entity = useMask().entity!
  const { isInaccessible } = useInaccessibleFields()
  const values = useWatch({ name: of })
  const known = of.map((name, index) => [name, isInaccessible(entity, name) ? null : values[index]])
  // biome-ignore lint/suspicious/noExplicitAny: each field has its own type of value
  return Object.fromEntries(known) as Record<Name, any>
}

/** A fact about the shown record. */
export function Fact<const Name extends string>({ label, of, isOptional, children }: FactProps<Name>) {
  const entity = useMask().entity!
  const { isEveryInaccessible } = useInaccessibleFields()
  const values = useKnownValues(of)
  const t = useT()
  if (isEveryInaccessible(entity, of)) return null
  const content = children(values, t)
  return isOptional && !content ? null : <LabelRow label={label}>{content}</LabelRow>
}

interface SectionHeadProps {
  title: string
  ref?: Ref<HTMLElement>
  /** Buttons for the list below. */
  children?: ReactNode
}

/** The header of a list in the panel. */
export const SectionHead = ({ title, ref, children }: SectionHeadProps) => (
  <header ref={ref} className={css.head}>
    <TitledDivider size="part" title={title} />
    {children}
  </header>
)

interface AddButtonProps {
  /** The accessible name, which says what is added. */
  name: string
  disabled?: boolean
  ref?: Ref<HTMLElement>
  onClick?: () => void
}

export function AddFactButton({ name, disabled, ref, onClick }: AddButtonProps) {
  const t = useT()
  if (use(ReadingContext)) return null
  return (
    <IconButtonWithTooltip
      quiet
      rootRef={ref}
      icon={<AddIcon size={20} />}
      tooltip={t('COMMON.ADD', { name })}
      disabled={disabled}
      disableReason={t('COMMON.NO_EDIT_RIGHT')}
      onClick={onClick}
    />
  )
}

/** For a part that is saved with the record: its lock and rights count. */
export const MaskAddButton = withMaskLock(AddFactButton)
