import { Fragment, type ReactNode, useMemo } from 'react'
import { useWatch } from 'react-hook-form'
import type { FileDisplayItem } from '../../core/settings/catalogue.ts'
import type { AnyShape } from '../../data/request.ts'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { PreviewForm } from '../../masks/preview/PreviewForm.tsx'
import { PreviewRichTextInput } from '../../masks/preview/PreviewRichTextInput.tsx'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { SettingsIcon } from '../../ui/look/icons.tsx'
import type { PreviewProps } from '../../ui/screens/screens.tsx'
import { useOpenOverlay } from '../../ui/stack/openOverlay.tsx'
import { ReadingContext, SectionHead } from './Fact.tsx'
import { FileSettings } from './FileSettings.tsx'
import { type InfoEntity, useVisibleInfoItemGroups } from './infoItems.ts'
import css from './infoPanel.module.css'

export type InfoItems = Partial<Record<FileDisplayItem, ReactNode>>

interface Props extends PreviewProps {
  entity: InfoEntity
  fields: AnyShape
  /** Shown before the name. */
  mark?: ReactNode
  /** Shown above the facts. */
  warning?: ReactNode
  items: InfoItems
}

/** The facts about a customer, supplier or project that the user has chosen to see. */
export function InfoPanel({ items, warning, ids, actions, ...props }: Props) {
  const [id] = ids
  const one = useMemo(() => (id === undefined ? [] : [id]), [id])
  const groups = useVisibleInfoItemGroups(props.entity)
  const t = useT()
  const isReading = ids.length > 1
  return (
    <PreviewForm
      {...props}
      ids={one}
      isReading={isReading}
      overline={isReading ? `${ids.length} ${t('COMMON.CHOSEN')}` : undefined}
      title="name"
      isTitleFixed
      actions={
        <>
          {actions}
          <SettingsButton entity={props.entity} />
        </>
      }
    >
      {warning}
      <ReadingContext value={isReading}>
        <div className={css.panel}>
          {groups.map((group) => (
            <div key={group[0]}>
              {group.map((item) => (
                <Fragment key={item}>{items[item]}</Fragment>
              ))}
            </div>
          ))}
        </div>
      </ReadingContext>
    </PreviewForm>
  )
}

function SettingsButton({ entity }: { entity: InfoEntity }) {
  const openOverlay = useOpenOverlay()
  return (
    <IconButtonWithTooltip
      icon={<SettingsIcon size={20} />}
      tooltip={useT()('COMMON.FILE-SETTINGS')}
      aria-haspopup="dialog"
      onClick={() => openOverlay({ width: 'settings', view: <FileSettings entity={entity} /> })}
    />
  )
}

interface ClosedWarningProps<Value> {
  field: string
  isClosed: (value: Value) => boolean
  text: TextKey
}

export function ClosedWarning<Value>({ field, isClosed, text }: ClosedWarningProps<Value>) {
  const t = useT()
  const value = useWatch({ name: field })
  return isClosed(value) && <p className={css.closed}>{t(text)}</p>
}

export function Note() {
  const t = useT()
  return (
    <>
      <SectionHead title={t('COMMON.NOTE')} />
      <div className={css.note}>
        <PreviewRichTextInput name="note" mode="text" />
      </div>
    </>
  )
}
