import { type ReactNode, useEffect, useRef } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import type { ErpPositionsArt } from '../../data/enums.ts'
import type { AnyRecord } from '../../data/request.ts'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { PickerPopover, type PickerPopoverHandle } from '../../pickers/PickerPopover.tsx'
import { PositionKindPicker } from '../../pickers/PositionKindPicker.tsx'
import { articlePositionFields } from '../articles/bom.ts'
import { usePositionsContext } from './PositionsContext.ts'
import css from './positions.module.css'

interface Props {
  /** Opens the picker on mount. */
  isOpen?: boolean
  /** Replaces the text. */
  icon?: ReactNode
  className?: string
}

/** Offers articles and the other kinds of positions for a new row. */
export function AddPosition({ isOpen = false, icon, className = css.add }: Props) {
  const t = useT()
  const { actions, disabled } = usePositionsContext()
  const { value: size, set } = useSetting(SettingsCatalogue.filePreviewSize({ fileType: 'article-position' }))
  const isPhone = !useIsScreenFrom('sm')
  const popover = useRef<PickerPopoverHandle>(null)
  const button = useRef<HTMLButtonElement>(null)
  useEffect(() => {
    if (isOpen) popover.current?.open()
  }, [isOpen])
  const choose = (choice: AnyRecord | ErpPositionsArt | null) => {
    if (typeof choice === 'string') actions.add(choice)
    else if (choice) void actions.addArticle(choice)
  }
  return (
    <PickerPopover
      ref={popover}
      anchorEl={button}
      width="content"
      disabled={disabled}
      handsFocusOn
      onClose={actions.giveUp}
      picker={
        <PositionKindPicker
          showFunctions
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
          aria-label={t('ERP.ADD_POSITION')}
          onClick={onClick}
        >
          {icon ?? t('ERP.ADD_POSITION')}
        </button>
      )}
    </PickerPopover>
  )
}
