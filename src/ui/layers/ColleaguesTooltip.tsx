import type { ComponentProps } from 'react'
import { UserAvatar } from '../look/UserAvatar.tsx'
import css from './ColleaguesTooltip.module.css'
import { Tooltip } from './Tooltip.tsx'

interface Props extends Pick<ComponentProps<typeof Tooltip>, 'children'> {
  colleagues: readonly { id: number; displayName: string }[]
  hideTooltip?: boolean
}

/** A tooltip with a list of colleagues, for example those who are absent on a day. */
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
