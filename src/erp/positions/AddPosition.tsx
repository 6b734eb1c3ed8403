import {
  type ComponentProps,
  type KeyboardEvent,
  type ReactNode,
  type RefObject,
  use,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
} from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import type { ErpPositionsArt } from '../../data/enums.ts'
import type { AnyRecord } from '../../data/request.ts'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { PickerPopover, type PickerPopoverHandle } from '../../pickers/PickerPopover.tsx'
import { PositionKindPicker } from '../../pickers/PositionKindPicker.tsx'
import { OpenSearchContext, type ShowOpenSearch } from '../../ui/fields/openSearch.tsx'
import { articlePositionFields } from '../articles/bom.ts'
import { NothingFound } from '../document/draftChanges.ts'
import { usePositionsContext } from './PositionsContext.ts'
import css from './positions.module.css'

interface Props {
  /** Opens the picker on mount. */
  isOpen?: boolean
  /** What the user has typed to find the article of `row`. */
  sought?: string
  /** The position whose article was not found; by default a new one is added. */
  row?: string
  /** Replaces the text. */
  icon?: ReactNode
  className?: string
}

/** Ends the search for an article that the user has confirmed before the list was loaded. */
interface Search {
  resolve: (article: AnyRecord) => void
  reject: (reason: Error) => void
}

/** Offers articles and the other kinds of positions for a new row. */
export function AddPosition({ isOpen = false, sought, row, icon, className = css.add }: Props) {
  const t = useT()
  const { actions, disabled } = usePositionsContext()
  const { value: size, set } = useSetting(SettingsCatalogue.filePreviewSize({ fileType: 'article-position' }))
  const isPhone = !useIsScreenFrom('sm')
  const popover = useRef<PickerPopoverHandle>(null)
  const button = useRef<HTMLButtonElement>(null)
  const search = useRef<Search>(undefined)
  const hasChosen = useRef(false)
  // Before the browser writes the letter that has opened the row.
  useLayoutEffect(() => {
    if (isOpen) popover.current?.open()
  }, [isOpen])
  const fail = (reason: Error) => {
    search.current?.reject(reason)
    search.current = undefined
  }
  // Without its picker, the position would wait for ever.
  useEffect(() => () => fail(new Error('The picker has been closed.')), [])

  const choose = (choice: AnyRecord | ErpPositionsArt | null) => {
    hasChosen.current = true
    if (typeof choice === 'string') actions.add(choice)
    else if (choice && search.current) search.current.resolve(choice)
    else if (choice) void actions.addArticle(choice, row)
  }
  /** Adds a marked position, so that what the user types next does not become a search for another article. */
  const addMissed = (text: string, mistake: string) => {
    hasChosen.current = true
    void actions.addSought(text, Promise.reject(new NothingFound(mistake)), row)
  }
  const showSearch: ShowOpenSearch = (open) => {
    if (open?.mistake && !search.current) addMissed(open.text, open.mistake)
    else if (open?.mistake) fail(new NothingFound(open.mistake))
    else if (open && !search.current) {
      hasChosen.current = true
      const article = new Promise<AnyRecord>((resolve, reject) => {
        search.current = { resolve, reject }
      })
      void actions.addSought(open.text, article, row)
    }
  }
  return (
    <PickerPopover
      ref={popover}
      anchorEl={button}
      width="content"
      disabled={disabled}
      onOpen={() => {
        hasChosen.current = false
        fail(new NothingFound(t('PICKER.NO_RESULTS_FOUND')))
        // The amount takes the focus when its row is opened again.
        if (row) actions.openCell(undefined)
      }}
      onClose={() => {
        if (!search.current) actions.giveUp()
      }}
      picker={
        <Picker
          hasChosen={hasChosen}
          onMissed={(text) => {
            // On phones, Enter only hides the keyboard.
            if (isPhone) return
            popover.current?.close()
            addMissed(text, t('PICKER.NO_RESULTS_FOUND'))
          }}
          data={{ unit: { id: null, name: null }, ...articlePositionFields }}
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
          <SearchReceiver show={showSearch} />
          {icon ?? sought ?? t('ERP.ADD_POSITION')}
        </button>
      )}
    </PickerPopover>
  )
}

function SearchReceiver({ show }: { show: ShowOpenSearch }) {
  useImperativeHandle(use(OpenSearchContext), () => show)
  return null
}

interface PickerProps extends ComponentProps<typeof PositionKindPicker> {
  /** Whether the user has chosen something since the picker was opened. */
  hasChosen: RefObject<boolean>
  /** Receives the search text if Enter finds nothing. */
  onMissed: (text: string) => void
}

function Picker({ hasChosen, onMissed, ...picker }: PickerProps) {
  /** Receives the keys after the list has handled them. */
  const onKeyDown = (event: KeyboardEvent) => {
    const { key, target } = event
    const isMissed = key === 'Enter' && !hasChosen.current && !event.nativeEvent.isComposing
    if (isMissed && target instanceof HTMLInputElement && target.value) onMissed(target.value)
    if (key !== 'Tab' || !hasChosen.current) return
    // Like Enter, Tab has opened the amount. The browser must not go on to the next field.
    event.preventDefault()
    event.stopPropagation()
  }
  return (
    <div className={css.picker} onKeyDown={onKeyDown}>
      <PositionKindPicker showFunctions {...picker} />
    </div>
  )
}
