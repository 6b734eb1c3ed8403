import { useId } from 'react'
import { FormProvider, useForm, useWatch } from 'react-hook-form'
import { useT } from '../../i18n/texts.ts'
import type { FormValues } from '../../masks/record/values.ts'
import { useIsDirty } from '../../masks/saving/useIsDirty.ts'
import { useIsSaving, useRecordEditor } from '../../masks/saving/useRecordEditor.ts'
import { useUnsavedChangesGuard } from '../../masks/saving/useUnsavedChangesGuard.tsx'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import button from '../../ui/buttons/button.module.css'
import { CloseButton } from '../../ui/buttons/CloseButton.tsx'
import { BareDialog } from '../../ui/layers/Dialog.tsx'
import { Popover } from '../../ui/layers/Popover.tsx'
import { StackProvider, useStackPlace } from '../../ui/stack/StackProvider.tsx'
import { RelationPartnerRow } from './RelationPartnerRow.tsx'
import css from './RelationPopover.module.css'
import { RelationTypeRow } from './RelationTypeRow.tsx'
import { isChanged, isComplete, type RelationPair } from './relationPair.ts'
import { type RelationRequest, useRelationFormData } from './useRelationFormData.ts'
import { useSaveRelation } from './useSaveRelation.ts'

interface Props extends RelationRequest {
  open: boolean
  /** The anchor of the popover; by default it is centred. */
  anchorEl?: HTMLElement | null
  /** Centred over a dimmed screen, and only closed by its buttons. */
  fullScreenMode?: boolean
  onClose: () => void
}

/** Edits the relation between two business partners, in both directions. */
export function RelationPopover({ open, ...props }: Props) {
  return (
    open && (
      <StackProvider onClose={props.onClose}>
        <OpenPopover {...props} />
      </StackProvider>
    )
  )
}

function OpenPopover({ anchorEl, fullScreenMode = false, onClose, ...request }: Omit<Props, 'open'>) {
  const id = useId()
  const { close } = useStackPlace()
  const paper = { className: css.paper, role: 'dialog', 'aria-labelledby': id }
  const editor = <RelationEditor titleId={id} onClose={onClose} {...request} />
  return fullScreenMode ? (
    <BareDialog open slotProps={{ paper }}>
      {editor}
    </BareDialog>
  ) : (
    <Popover open anchorEl={anchorEl} onClose={() => void close()} slotProps={{ paper }}>
      {editor}
    </Popover>
  )
}

function RelationEditor({ titleId, onClose, ...request }: RelationRequest & { titleId: string; onClose: () => void }) {
  const t = useT()
  const stored = useRelationFormData(request)
  const form = useForm<FormValues>({ defaultValues: stored })
  const pair = useWatch({ control: form.control }) as RelationPair
  const send = useSaveRelation(request)
  const editor = useRecordEditor(form, stored, { send, onSaved: onClose })
  const isSaving = useIsSaving(editor)
  const { close } = useStackPlace()
  return (
    <FormProvider {...form}>
      <UnsavedInput />
      <header className={css.head}>
        <h2 id={titleId}>{t('MASK.RELATION')}</h2>
        <CloseButton hideTooltip onClick={() => void close()} />
      </header>
      <RelationTypeRow arrowDirection="right" formKey="relation.connection" />
      <div className={css.partners}>
        <RelationPartnerRow prefix="A" formKey="businessPartnerA" disabled />
        <RelationPartnerRow prefix="B" formKey="businessPartnerB" except={pair.businessPartnerA?.data} />
      </div>
      <RelationTypeRow arrowDirection="left" formKey="reverseRelation.connection" />
      <footer className={css.foot}>
        <BaseActionButton title={t('ALERTS.BTN_ABORT')} onClick={onClose} />
        <button
          type="button"
          className={button.primary}
          disabled={isSaving || !isComplete(pair) || (!request.isCreateMode && !isChanged(pair, stored))}
          onClick={() => void editor.save()}
        >
          {t('COMMON.APPLY')}
        </button>
      </footer>
    </FormProvider>
  )
}

function UnsavedInput() {
  useUnsavedChangesGuard(useIsDirty())
  return null
}
