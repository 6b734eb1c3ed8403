import { Fragment, type ReactNode, useState } from 'react'
import { useFormState, useWatch } from 'react-hook-form'
import type { FileDisplayItem } from '../../core/settings/catalogue.ts'
import type { AnyShape } from '../../data/request.ts'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { PreviewForm } from '../../masks/preview/PreviewForm.tsx'
import { PreviewRichTextInput } from '../../masks/preview/PreviewRichTextInput.tsx'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { SettingsIcon } from '../../ui/look/icons.tsx'
import type { PreviewProps } from '../../ui/screens/screens.tsx'
import { useOpenOverlay } from '../../ui/stack/openOverlay.tsx'
import { MaskAddButton, SectionHead } from './Fact.tsx'
import { FileSettings } from './FileSettings.tsx'
import { type InfoEntity, useVisibleInfoItems } from './infoItems.ts'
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
export function InfoPanel({ items, warning, actions, ...props }: Props) {
  const shown = useVisibleInfoItems(props.entity)
  return (
    <PreviewForm
      {...props}
      showsOne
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
      <div className={css.panel}>
        {shown.map((item) => (
          <Fragment key={item}>{items[item]}</Fragment>
        ))}
      </div>
    </PreviewForm>
  )
}

function SettingsButton({ entity }: { entity: InfoEntity }) {
  const openOverlay = useOpenOverlay()
  return (
    <IconButtonWithTooltip
      quiet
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
  const editing = useState(false)
  const [isEditing, setEditing] = editing
  // An emptied note that could not be saved stays marked.
  const { errors } = useFormState({ name: 'note', exact: true })
  const isShown = !!useWatch({ name: 'note' }) || isEditing || !!errors.note
  return (
    <>
      <SectionHead title={t('COMMON.NOTE')}>
        {!isShown && <MaskAddButton name={t('COMMON.NOTE')} onClick={() => setEditing(true)} />}
      </SectionHead>
      {isShown && (
        <div className={css.note}>
          <PreviewRichTextInput name="note" mode="text" editing={editing} />
        </div>
      )}
    </>
  )
}
