import {
  type ComponentProps,
  type KeyboardEvent,
  type ReactNode,
  type RefObject,
  use,
  useLayoutEffect,
  useRef,
} from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import type { ErpPositionsArt } from '../../data/enums.ts'
import type { AnyRecord } from '../../data/request.ts'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { isOfInputMethod } from '../../lib/keys.ts'
import { ConfirmedSearchContext, PickerPopover, type PickerPopoverHandle } from '../../pickers/PickerPopover.tsx'
import { PositionKindPicker } from '../../pickers/PositionKindPicker.tsx'
import { usePositionsContext } from './PositionsContext.ts'
import type { Position } from './positionRows.ts'
import css from './positions.module.css'
import { articleFields } from './usePositions.ts'

interface Props {
  /** Opens the picker on mount. */
  isOpen?: boolean
  /** The position whose article was not found; by default a new one is added. */
  position?: Position
  /** Replaces the text. */
  icon?: ReactNode
  className?: string
}

/** Offers articles and the other kinds of positions for a new row. */
export function AddPosition({ isOpen = false, position, icon, className = css.add }: Props) {
  const t = useT()
  const { actions, disabled } = usePositionsContext()
  const { value: size, set } = useSetting(SettingsCatalogue.filePreviewSize({ fileType: 'article-position' }))
  const isPhone = !useIsScreenFrom('sm')
  const popover = useRef<PickerPopoverHandle>(null)
  const button = useRef<HTMLButtonElement>(null)
  const hasChosen = useRef(false)
  // A layout effect, so that the picker already receives the letter that has opened the row.
  useLayoutEffect(() => {
    if (isOpen) popover.current?.open()
  }, [isOpen])

  const choose = (choice: AnyRecord | ErpPositionsArt | null) => {
    hasChosen.current = true
    if (typeof choice === 'string') actions.add(choice)
    else if (choice) void actions.addArticle(choice, position?.key)
  }
  /** Closes the picker during the search, so that the user can already fill in the position. */
  const search = (text: string) => {
    hasChosen.current = true
    popover.current?.close()
    void actions.addSearch(text, position?.key)
  }
  return (
    <PickerPopover
      ref={popover}
      anchorEl={button}
      width="content"
      isAction
      disabled={disabled}
      onOpen={() => {
        hasChosen.current = false
        // The row is closed first, because its amount only takes the focus when the row opens.
        if (position) actions.openCell(undefined)
      }}
      onClose={actions.giveUp}
      picker={
        <Picker
          hasChosen={hasChosen}
          onSearch={search}
          // On phones, Enter only hides the keyboard.
          takesMissed={!isPhone}
          data={articleFields}
          size={isPhone ? undefined : { width: Math.max(Number(size.width), 480) }}
          onSizeChange={(next) => void set({ ...size, ...next })}
          onChange={choose}
        />
      }
    >
      {({ onClick }) => (
        <button
          ref={button}
          type="button"
          className={className}
          disabled={disabled}
          aria-label={icon ? t('ERP.ADD_POSITION') : undefined}
          onClick={onClick}
        >
          {icon ?? position?.searchText ?? t('ERP.ADD_POSITION')}
        </button>
      )}
    </PickerPopover>
  )
}

interface PickerProps extends ComponentProps<typeof PositionKindPicker> {
  /** Whether the user has chosen something since the picker was opened. */
  hasChosen: RefObject<boolean>
  /** Receives the text that the user has confirmed before the list was loaded, or that has found nothing. */
  onSearch: (text: string) => void
  /** Whether Enter confirms a text that has found nothing. */
  takesMissed: boolean
}

function Picker({ hasChosen, onSearch, takesMissed, ...picker }: PickerProps) {
  const confirmedSearch = use(ConfirmedSearchContext)
  /** Receives the keys after the list has handled them. */
  const onKeyDown = (event: KeyboardEvent) => {
    const { key, target } = event
    const isMissed = takesMissed && key === 'Enter' && !hasChosen.current && !isOfInputMethod(event)
    if (isMissed && target instanceof HTMLInputElement && target.value) onSearch(target.value)
    if (key !== 'Tab' || !hasChosen.current) return
    // Tab has chosen an article, and the focus is in its amount. The browser must not move it to the next field.
    event.preventDefault()
    event.stopPropagation()
  }
  return (
    <div className={css.picker} onKeyDown={onKeyDown}>
      <ConfirmedSearchContext value={confirmedSearch && { ...confirmedSearch, confirm: onSearch, fail: onSearch }}>
        <PositionKindPicker showFunctions {...picker} />
      </ConfirmedSearchContext>
    </div>
  )
}
