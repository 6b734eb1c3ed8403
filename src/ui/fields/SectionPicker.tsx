import { type KeyboardEvent, type ReactNode, useRef, useState } from 'react'
import { hasTouchScreen, mergeRefs } from '../../lib/dom.ts'
import { IconButtonWithTooltip } from '../buttons/IconButtonWithTooltip.tsx'
import { PickerDropdown } from './PickerDropdown.tsx'
import { SectionInput, type SectionInputProps } from './SectionInput.tsx'
import type { SectionFormat } from './sectionFormat.ts'

interface Props extends SectionInputProps {
  format: SectionFormat
  icon: ReactNode
  iconLabel: string
  /** Starts to load the panel when the field receives the focus. */
  preload: () => unknown
  panel: (props: PanelProps) => ReactNode
}

interface PanelProps {
  value: string
  choose: (text: string) => void
  close: () => void
  hasFocus: boolean
}

/**
 * A field with sections with a panel below it. A click opens the panel and leaves the focus in the field. Enter opens the
 * panel and moves the focus into it, or closes an open one. Typing closes it, too: it would cover the next fields.
 */
export function SectionPicker({ format, icon, iconLabel, preload, panel, ref, onFocus, onKeyDown, ...field }: Props) {
  const input = useRef<HTMLInputElement>(null)
  /** Whether the last key in the panel was Tab. */
  const isTab = useRef(false)
  const [hasKeyboard, setKeyboard] = useState(true)
  const [opened, setOpened] = useState<{ anchor: HTMLElement | null; hasFocus: boolean }>()
  // Closes the panel if the field becomes disabled, for example because a colleague has locked the record.
  if (opened && field.disabled) setOpened(undefined)
  const open = (hasFocus: boolean) =>
    setOpened((old) => old ?? { anchor: input.current?.parentElement ?? null, hasFocus })
  const close = () => setOpened(undefined)
  const goBack = () => {
    close()
    opened?.anchor?.querySelector('input')?.focus()
  }
  // A phone has no space for the panel and the keyboard. The first tap opens the panel, the second one the keyboard.
  const isTapped = hasTouchScreen() && !field.readOnly
  return (
    <SectionInput
      {...field}
      ref={mergeRefs(input, ref)}
      format={format}
      aria-haspopup="dialog"
      inputMode={hasKeyboard ? 'numeric' : 'none'}
      onPointerDown={() => setKeyboard(!!opened || !isTapped)}
      onClick={() => (isTapped && opened ? close() : open(false))}
      onFocus={(event) => {
        preload()
        onFocus?.(event)
      }}
      // Touch keyboards send no key names.
      onInput={close}
      onKeyDown={(event) => {
        onKeyDown?.(event)
        if (event.key === 'Enter' && !field.disabled) {
          event.preventDefault()
          if (opened) close()
          else open(true)
        } else if (event.key === 'Tab') close()
        else if (event.key === 'Escape' && opened) {
          event.stopPropagation()
          close()
        } else if (isTyping(event)) close()
      }}
      iconRight={
        <IconButtonWithTooltip
          icon={icon}
          tooltip={iconLabel}
          size="small"
          quiet
          aria-haspopup="dialog"
          tabIndex={-1}
          disabled={field.disabled}
          onClick={() => {
            if (opened) close()
            else open(false)
            // The field handles the keys, such as Escape.
            input.current?.focus()
          }}
        />
      }
    >
      {(value, choose) => (
        <PickerDropdown open={!!opened} anchorEl={opened?.anchor ?? null} onHide={close}>
          <div
            role="dialog"
            // Focusable, so that a click between the days keeps the focus in the panel.
            tabIndex={-1}
            aria-label={iconLabel}
            onKeyDown={(event) => {
              isTab.current = event.key === 'Tab'
              if (event.key !== 'Escape') return
              event.stopPropagation()
              goBack()
            }}
            // A click beside the panel moves the focus, too. The panel must stay until it has handled this click.
            onBlur={({ currentTarget, relatedTarget }) => {
              if (isTab.current && relatedTarget && !currentTarget.contains(relatedTarget)) close()
              isTab.current = false
            }}
          >
            {panel({ value, choose, close: goBack, hasFocus: !!opened?.hasFocus })}
          </div>
        </PickerDropdown>
      )}
    </SectionInput>
  )
}

const isTyping = ({ key, ctrlKey, metaKey }: KeyboardEvent) =>
  /^(.|Backspace|Delete)$/u.test(key) && !ctrlKey && !metaKey
