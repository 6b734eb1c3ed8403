import Button, { type ButtonProps } from '@mui/material/Button'
import Fab from '@mui/material/Fab'
import IconButton from '@mui/material/IconButton'
import type { ReactElement } from 'react'
import { useIsScreenFrom } from '../lib/dom.ts'
import { Tooltip } from './Tooltip.tsx'

interface Props extends Omit<ButtonProps, 'size'> {
  label: string
  icon: ReactElement
  labelVisibility?: 'SHOW' | 'HIDE'
  disabledReason?: string
}

/** A button of a toolbar that floats above the page, without its label, where the window is narrow. */
export function ResponsiveButton({ label, icon, labelVisibility = 'SHOW', disabledReason, variant, ...button }: Props) {
  const isWide = useIsScreenFrom('xl')
  const isLabelled = isWide && labelVisibility === 'SHOW'
  const title = [isWide && !isLabelled && label, disabledReason].filter(Boolean).join(': ')
  return (
    <Tooltip title={title} activateForDisabled={isWide || { activeateOnClick: true }}>
      {isLabelled ? (
        <Button size="large" variant={variant} startIcon={icon} {...button}>
          {label}
        </Button>
      ) : isWide ? (
        <IconButton size="large" aria-label={label} {...button}>
          {icon}
        </IconButton>
      ) : (
        <Fab size="medium" aria-label={label} {...button}>
          {icon}
        </Fab>
      )}
    </Tooltip>
  )
}
