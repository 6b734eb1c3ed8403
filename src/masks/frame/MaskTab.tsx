import type { ComponentProps, ReactNode } from 'react'
import { useT } from '../../i18n/texts.ts'
import { TabButton } from '../../ui/look/TabRow.tsx'
import { useMaskTabContext } from './MaskTabContext.tsx'

interface MaskTabProps extends ComponentProps<'button'> {
  value: string
  label: ReactNode
  /** The reason why the tab cannot be opened. */
  objection?: string | false
  'data-test-id'?: string
}

/** A tab with the number of its invalid fields. */
export function MaskTab({ value, label, objection, ...button }: MaskTabProps) {
  const t = useT()
  const { id, value: chosen, onChange, errors } = useMaskTabContext()
  const count = errors[value] ?? 0
  return (
    <TabButton
      id={`${id}${value}`}
      disabled={!!objection}
      title={objection || (count ? t('ERROR.SUBFIELDERROR', { count }) : undefined)}
      {...button}
      isChosen={value === chosen}
      errors={count}
      onClick={() => onChange(value)}
    >
      {label}
    </TabButton>
  )
}
