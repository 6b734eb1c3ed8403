import { useRef, useState } from 'react'
import { SettingsCatalogue, type SimpleReportConf } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { clamp } from '../../lib/numbers.ts'
import { useLatest } from '../../lib/useLatest.ts'
import type { DocumentKind } from '../../model/documentKinds.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { LabeledCheckbox } from '../../ui/fields/LabeledCheckbox.tsx'
import { LabeledInput } from '../../ui/fields/LabeledInput.tsx'
import { NumberInput } from '../../ui/fields/NumberInput.tsx'
import { CollapsibleSection } from '../../ui/look/CollapsibleSection.tsx'
import { AddIcon, DeleteIcon } from '../../ui/look/icons.tsx'
import { TitledDivider } from '../../ui/look/TitledDivider.tsx'
import { CompanyLogoUpload } from './CompanyLogoUpload.tsx'
import css from './report.module.css'
import { type ConfName, LARGEST_MARGIN, printedLength } from './simpleReport.ts'

/** The layout of printed documents, shared by the whole company. */
export function SimpleReportSettings({ kind }: { kind: DocumentKind }) {
  const t = useT()
  const hasNoPrices = kind === 'deliveryNote'
  return (
    <div className={css.settings}>
      <CollapsibleSection title={t('SIMPLE_REPORT.META_DATA')}>
        <Choice name="metaShowClientNumber" label="SIMPLE_REPORT.CLIENT_NUMBER" />
        <Choice name="metaShowContact" label="SIMPLE_REPORT.CONTACT" />
        <Choice name="metaShowPhoneNumber" label="SIMPLE_REPORT.PHONE_NUMBER" />
        <Choice name="metaShowEMail" label="SIMPLE_REPORT.E_MAIL" />
        <Choice name="metaShowDate" label="SIMPLE_REPORT.DATE" />
        <Choice name="metaShowHeaderText" label="SIMPLE_REPORT.HEADER_TEXT" />
        <Choice name="metaShowFooterText" label="SIMPLE_REPORT.FOOTER_TEXT" />
      </CollapsibleSection>
      <CollapsibleSection title={t('SIMPLE_REPORT.POSITIONS')}>
        <Choice
          name="positionShowPrices"
          label="SIMPLE_REPORT.SHOW_PRICES"
          never={hasNoPrices && t('SIMPLE_REPORT.NO_PRICES')}
        />
        <Choice name="positionShowAdditionalText" label="SIMPLE_REPORT.SHOW_ADDITIONAL_TEXTS" />
      </CollapsibleSection>
      <CollapsibleSection title={t('SIMPLE_REPORT.PAGE')}>
        <Margins of="pageMargin" />
      </CollapsibleSection>
      <CollapsibleSection title={t('SIMPLE_REPORT.PAGE_HEADER')}>
        <TitledDivider title={t('SIMPLE_REPORT.COMPANY_LOGO')} />
        <CompanyLogoUpload />
        <Length name="logoWidth" label="SIMPLE_REPORT.LOGO_WIDTH" largest={495} />
        <Margins of="headerMargin" />
      </CollapsibleSection>
      <CollapsibleSection title={t('SIMPLE_REPORT.PAGE_FOOTER')}>
        <Margins of="footerMargin" />
        <FooterColumns />
      </CollapsibleSection>
    </div>
  )
}

/** All settings are stored as one record, so each control changes its field in the latest version. */
function useReportConf() {
  const { value: conf, set } = useSetting(SettingsCatalogue.simpleReportConf())
  const latest = useLatest(conf)
  const change = (values: (newest: SimpleReportConf) => Partial<SimpleReportConf>) =>
    void set({ ...latest.current, ...values(latest.current) })
  return { conf, change }
}

/** In ms: long enough to type the next letter, short enough for the preview to follow. */
const PAUSE = 200

/** Stores typed values after a pause, and when the user leaves the field. */
function useTyping<Value>(store: (value: Value) => void) {
  const [typed, type] = useState<Value>()
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  return {
    typed,
    onType: (value: Value) => {
      type(value)
      clearTimeout(timer.current)
      timer.current = setTimeout(() => store(value), PAUSE)
    },
    onBlur: () => {
      clearTimeout(timer.current)
      if (typed !== undefined) store(typed)
      type(undefined)
    },
  }
}

interface ChoiceProps {
  name: ConfName<boolean>
  label: TextKey
  /** Why this kind of document never shows the value. */
  never?: string | false
}

function Choice({ name, label, never }: ChoiceProps) {
  const t = useT()
  const { conf, change } = useReportConf()
  return (
    <LabeledCheckbox
      label={t(label)}
      checked={!never && conf[name]}
      disabled={!!never}
      title={never || undefined}
      onChange={(event) => change(() => ({ [name]: event.target.checked }))}
    />
  )
}

interface LengthProps {
  name: ConfName<number>
  label: TextKey
  largest?: number
}

/** A length in points. An empty field keeps the previous value. */
function Length({ name, label, largest = LARGEST_MARGIN }: LengthProps) {
  const t = useT()
  const { conf, change } = useReportConf()
  const { typed, onType, onBlur } = useTyping<number | null>(
    (length) => length !== null && change(() => ({ [name]: clamp(length, 0, largest) })),
  )
  return (
    <NumberInput
      label={t(label)}
      unit="pt"
      value={typed === undefined ? printedLength(conf, name) : typed}
      onChange={onType}
      onBlur={onBlur}
    />
  )
}

const sides = [
  { side: 'Top', label: 'SIMPLE_REPORT.TOP' },
  { side: 'Left', label: 'SIMPLE_REPORT.LEFT' },
  { side: 'Right', label: 'SIMPLE_REPORT.RIGHT' },
  { side: 'Bottom', label: 'SIMPLE_REPORT.BOTTOM' },
] as const

function Margins({ of }: { of: 'pageMargin' | 'headerMargin' | 'footerMargin' }) {
  const t = useT()
  return (
    <>
      <TitledDivider title={t('SIMPLE_REPORT.MARGINS')} />
      <div className={css.margins}>
        {sides.map(({ side, label }) => (
          <Length key={side} name={`${of}${side}`} label={label} />
        ))}
      </div>
    </>
  )
}

/** Further properties of a column are kept. */
type FooterColumn = { text?: string }

function FooterColumns() {
  const t = useT()
  const { conf, change } = useReportConf()
  const set = (columns: (newest: FooterColumn[]) => FooterColumn[]) =>
    change(({ footerColumns }) => ({ footerColumns: columns(footerColumns as FooterColumn[]) }))
  const name = t('COMMON.SORT_COLUMN_EMPTY')
  return (
    <>
      {(conf.footerColumns as FooterColumn[]).map(({ text }, index) => (
        <div key={index}>
          <div className={css.columnHead}>
            <TitledDivider title={`${name} ${index + 1}`} />
            <IconButtonWithTooltip
              size="small"
              icon={<DeleteIcon size={16} />}
              tooltip={`${t('ALERTS.BTN_DELETE')}: ${name} ${index + 1}`}
              onClick={() => set((columns) => columns.toSpliced(index, 1))}
            />
          </div>
          <ColumnText
            text={text ?? ''}
            onChange={(text) =>
              set((columns) => columns.map((column, at) => (at === index ? { ...column, text } : column)))
            }
          />
        </div>
      ))}
      <BaseActionButton
        icon={<AddIcon size={20} />}
        title={t('COMMON.ADD', { name })}
        onClick={() => set((columns) => [...columns, { text: '' }])}
      />
    </>
  )
}

function ColumnText({ text, onChange }: { text: string; onChange: (text: string) => void }) {
  const t = useT()
  const { typed, onType, onBlur } = useTyping(onChange)
  return (
    <LabeledInput
      label={t('INPUTS.TEXT')}
      multilineWithDynamicHeight
      minRows={3}
      value={typed ?? text}
      onChange={(event) => onType(event.target.value)}
      onBlur={onBlur}
    />
  )
}
