import { useId, useState, useSyncExternalStore } from 'react'
import { FormProvider, useForm, useWatch } from 'react-hook-form'
import { useT } from '../../i18n/texts.ts'
import { MaskBanner } from '../../masks/frame/MaskBanner.tsx'
import { MaskForm } from '../../masks/frame/MaskForm.tsx'
import { SUBMIT_KEYS } from '../../masks/frame/MaskSaveButton.tsx'
import type { FormValues } from '../../masks/record/values.ts'
import { GuardedClose, GuardedForm } from '../../masks/saving/GuardedClose.tsx'
import type { RecordEditor } from '../../masks/saving/recordEditor.ts'
import { useIsSaving, useRecordEditor } from '../../masks/saving/useRecordEditor.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import button from '../../ui/buttons/button.module.css'
import { CloseButton } from '../../ui/buttons/CloseButton.tsx'
import { createOpenEntries } from '../../ui/fields/openEntry.ts'
import { BareDialog } from '../../ui/layers/Dialog.tsx'
import { GrowingPopover } from '../../ui/layers/Popover.tsx'
import { Tooltip } from '../../ui/layers/Tooltip.tsx'
import { RelationPartnerRow } from './RelationPartnerRow.tsx'
import css from './RelationPopover.module.css'
import { RelationTypeRow } from './RelationTypeRow.tsx'
import { isChanged, missingIn, type RelationPair } from './relationPair.ts'
import { type RelationRequest, useRelationFormData } from './useRelationFormData.ts'
import { useSaveRelation } from './useSaveRelation.ts'

interface Props extends RelationRequest {
  open: boolean
  /** The anchor of the popover; by default it is centred. */
  anchorEl?: HTMLElement | null
  /** Centred over a dimmed screen. A tap beside it does not close it. */
  fullScreenMode?: boolean
  onClose: () => void
}

/** Edits the relation between two business partners, in both directions. */
export function RelationPopover({ open, anchorEl, fullScreenMode = false, onClose, ...request }: Props) {
  const id = useId()
  if (!open) return null
  const paper = { className: css.paper, role: 'dialog', 'aria-labelledby': id }
  return (
    <GuardedClose onClose={onClose}>
      {(close) => {
        const editor = <RelationEditor titleId={id} close={close} onClose={onClose} {...request} />
        return fullScreenMode ? (
          <BareDialog open onClose={(_, reason) => reason !== 'backdropClick' && close()} slotProps={{ paper }}>
            {editor}
          </BareDialog>
        ) : (
          <GrowingPopover open anchorEl={anchorEl} onClose={close} slotProps={{ paper }}>
            {editor}
          </GrowingPopover>
        )
      }}
    </GuardedClose>
  )
}

interface EditorProps extends RelationRequest {
  titleId: string
  /** Asks first if there are unsaved changes. */
  close: () => void
  onClose: () => void
}

function RelationEditor({ titleId, close, onClose, ...request }: EditorProps) {
  const t = useT()
  const stored = useRelationFormData(request)
  const form = useForm<FormValues>({ defaultValues: stored })
  const pair = useWatch({ control: form.control }) as RelationPair
  const { holder, send } = useSaveRelation(request)
  const [openEntries] = useState(createOpenEntries)
  const editor: RecordEditor = useRecordEditor(form, stored, {
    arrive: openEntries.settle,
    holder: () => holder(editor.follow),
    send,
    onSaved: onClose,
  })
  const isSaving = useIsSaving(editor)
  const isContested = useSyncExternalStore(editor.subscribe, () => editor.getState().contested.length > 0)
  const missing = missingIn(pair)
  return (
    <FormProvider {...form}>
      <MaskForm openEntries={openEntries} className={css.form} onSubmit={() => editor.save()}>
        <GuardedForm />
        <header className={css.head}>
          <h2 id={titleId}>{t('MASK.RELATION')}</h2>
          <CloseButton hideTooltip onClick={close} />
        </header>
        {isContested && (
          <div className={css.notice}>
            <MaskBanner title={t('MASK.RECORD_CHANGED')} text={t('MASK.RECORD_CHANGED_HINT')} />
          </div>
        )}
        {/* The editor closes after the save, so later changes would be lost. */}
        <div inert={isSaving}>
          <RelationTypeRow arrowDirection="right" formKey="type" />
          <div className={css.partners}>
            <RelationPartnerRow prefix="A" formKey="businessPartnerA" disabled />
            <RelationPartnerRow prefix="B" formKey="businessPartnerB" except={pair.businessPartnerA?.data} />
          </div>
          <RelationTypeRow arrowDirection="left" formKey="reverseType" />
        </div>
        <footer className={css.foot}>
          <BaseActionButton title={t('ALERTS.BTN_ABORT')} onClick={onClose} />
          <Tooltip
            title={missing && `${t('COMMON.SELECTION_REQUIRED')}: ${t(missing)}`}
            placement="top"
            activateForDisabled={{ activeateOnClick: true }}
          >
            <button
              type="submit"
              aria-keyshortcuts={SUBMIT_KEYS}
              className={button.primary}
              disabled={isSaving || !!missing || (!request.isCreateMode && !isChanged(pair, stored))}
            >
              {t('COMMON.APPLY')}
            </button>
          </Tooltip>
        </footer>
      </MaskForm>
    </FormProvider>
  )
}
