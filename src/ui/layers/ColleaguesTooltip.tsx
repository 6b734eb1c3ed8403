import type { ComponentProps } from 'react'
import { UserAvatar } from '../look/UserAvatar.tsx'
import css from './ColleaguesTooltip.module.css'
import { Tooltip } from './Tooltip.tsx'

interface Props extends Pick<ComponentProps<typeof Tooltip>, 'children'> {
  colleagues: readonly { id: number; displayName: string }[]
  hideTooltip?: boolean
}

/** Names the colleagues that something stands for, such as those who are away on a day. */
export function ColleaguesTooltip({ colleagues, hideTooltip, children }: Props) {
  return (
    <Tooltip
      hide={hideTooltip}
      title={
        <span className={css.list}>
          {colleagues.map(({ id, displayName }) => (
            <span key={id} className={css.colleague}>
              <UserAvatar userId={id} />
              {displayName}
            </span>
          ))}
        </span>
      }
    >
      {children}
    </Tooltip>
  )
}
