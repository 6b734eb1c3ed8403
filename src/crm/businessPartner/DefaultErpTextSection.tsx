import { useT } from '../../i18n/texts.ts'
import { useMaskController } from '../../masks/fields/binding.tsx'
import { MaskTextEditor } from '../../masks/fields/MaskTextEditor.tsx'
import { EntityNeedsSaveHint } from '../../masks/frame/EntityNeedsSaveHint.tsx'
import { useMask } from '../../masks/mask.tsx'
import { InfoHint } from '../../ui/layers/InfoHint.tsx'
import { CollapsibleSection } from '../../ui/look/CollapsibleSection.tsx'
import type { RichTextProps } from '../../ui/richText/RichText.tsx'
import { useTextOfTab } from '../../ui/richText/useTextOfTab.ts'
import css from './DefaultErpTextSection.module.css'
import { ErpTextKindTabs } from './ErpTextKindTabs.tsx'
import { type ErpTextKind, type ErpTextType, textTypeOf, withText } from './erpTexts.ts'

interface Props {
  type: ErpTextType
  /** The kind of document whose text is shown. */
  tab: string
  tabs: ErpTextKind[]
  handleTabChange: (event: unknown, value: string) => void
}

const words = {
  HEADER: { title: 'MASK.HEADER_TEXT', hint: 'COMMON.TOOLTIP_TEXT_HEADER' },
  CLOSING: { title: 'MASK.CLOSING_TEXT', hint: 'COMMON.TOOLTIP_TEXT_CLOSING' },
} as const

export function DefaultErpTextSection({ type, tab, tabs, handleTabChange }: Props) {
  const t = useT()
  const { isCreateMode } = useMask()
  const textType = textTypeOf(tab, type)
  const { onKeyDown, onInitialized } = useTextOfTab()
  return (
    <CollapsibleSection
      title={t(words[type].title)}
      headerClassName={css.head}
      headerBar={
        <>
          <InfoHint text={t(words[type].hint)} placement="right" className={css.hint} />
          <div onKeyDown={onKeyDown}>
            <ErpTextKindTabs label={t(words[type].title)} value={tab} tabs={tabs} onChange={handleTabChange} />
          </div>
        </>
      }
      defaultOpen
    >
      {isCreateMode ? (
        type === 'HEADER' && <EntityNeedsSaveHint />
      ) : (
        <ErpTextField
          key={textType}
          textType={textType}
          label={tabs.find(({ value }) => value === tab)?.label}
          onInitialized={onInitialized}
        />
      )}
    </CollapsibleSection>
  )
}

interface ErpTextFieldProps extends Pick<RichTextProps, 'onInitialized'> {
  textType: string
  label?: string
}

/** A separate component, so that typing does not render the tabs. */
function ErpTextField({ textType, label, onInitialized }: ErpTextFieldProps) {
  const { value: texts = [], onChange } = useMaskController({ name: 'defaultErpTexts' }).field
  return (
    <MaskTextEditor
      isPlainAtRest
      aria-label={label}
      onInitialized={onInitialized}
      value={texts.find((entry: { textType: string }) => entry.textType === textType)?.text}
      onChange={(text) => onChange(withText(texts, textType, text))}
    />
  )
}
