/*
 * Offers one action that copies the selected documents or converts them to another kind. A click
 * opens a popover with the possible targets, the choice opens a dialog, and the dialog sends the
 * ids of the selected records to the server. On success the dialog gives way to the mask of the
 * new document; on refusal it stays open with the reasons. The hook holds no state of its own:
 * each step passes source, target and records on to the next, and the dialog keeps just the
 * refusals and whether a request is running.
 */
import { useState } from 'react'
import { usePermissions } from '../../data/permissions.ts'
import { entityName, useT } from '../../i18n/texts.ts'
import { useErpObjectConversion } from '../../masks/record/conversion.ts'
import type { DocumentKind } from '../../model/documentKinds.ts'
import type { EntityType } from '../../model/index.ts'
import { recordKinds } from '../../model/kinds.ts'
import { businessPartnerEntity } from '../../model/objectTypes.ts'
import type { TableRecord } from '../../tables/columns.ts'
import type { ListSelection } from '../../tables/defineList.ts'
import type { CustomAction } from '../../tables/view/types.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { LabeledInput } from '../../ui/fields/LabeledInput.tsx'
import { ConvertPopover } from '../../ui/layers/ConvertPopover.tsx'
import { Dialog, DialogActions, DialogContent } from '../../ui/layers/Dialog.tsx'
import { useDialogs } from '../../ui/layers/dialogs.tsx'
import { ConvertIcon } from '../../ui/look/icons.tsx'
import text from '../../ui/look/text.module.css'
import { useOpenMask } from '../../ui/screens/openMask.tsx'

/** Creates a document of the same or another kind from the selected ones. */
export function useCopyAndConvert({ entity, selected }: ListSelection) {
  const t = useT()
  const { open, close } = useDialogs()
  const { handler: openMask } = useOpenMask()
  const mayConvert = usePermissions().untypedPermissions(entity).canConvert()
  // The cast is not checked at run time. The entity must have an entry in recordKinds, or reading
  // convertsTo below fails, so use this hook just for lists of documents.
  const source = entity as DocumentKind

  // Opens the dialog for one target. The target may equal the source, which the dialog then treats
  // as a copy.
  const ask = (target: EntityType) => {
    const { id } = open(ConversionDialog, {
      source,
      target: target as DocumentKind,
      records: selected,
      // id is assigned once open() has returned. The callback may use it because it runs later, on
      // a click; called during open() it would throw.
      onClose: () => close(id),
      onMade: (made) => {
        // The dialog is closed first, so that it does not remain above the mask of the new
        // document.
        close(id)
        openMask({ entity: target, id: made })
      },
    })
  }
  // The source kind is offered as the one type to copy to, and convertsTo supplies the types to
  // convert to. Both lead to ask, so copying and converting share the same path from here on.
  const choose = (anchorEl: Element | null) => {
    const { id } = open(ConvertPopover, {
      anchorEl,
      copyTypes: [source],
      copyTitle: t('COMMON.COPY_CREATE'),
      convertTypes: recordKinds[source].convertsTo,
      convertTitle: t('COMMON.CONVERT_TO'),
      onClick: ask,
      onClose: () => close(id),
    })
  }
  // Without the right to convert, the action is disabled with a reason instead of being left out.
  // The same right covers copying, as both go through this action.
  const action: CustomAction = {
    actionKey: 'cloneOrConvert',
    IconComponent: ConvertIcon,
    title: t('MASK.CONVERT'),
    hasText: true,
    atHand: true,
    // Several documents can become one.
    mode: 'someSelected',
    disabled: !mayConvert,
    disableReason: mayConvert ? undefined : t('RIGHTS.MISSING'),
    onClick: ({ currentTarget }) => choose(currentTarget),
  }
  return [action]
}

/**
 * ask passes all of these except open, which has to come from the dialog layer.
 */
interface DialogProps {
  open: boolean
  source: DocumentKind
  target: DocumentKind
  records: readonly TableRecord[]
  onClose: () => void
  /** Called with the new document, so that the user can continue with it. */
  onMade: (id: number) => void
}

/** The server converts the documents. The dialog shows what it refuses, so that the user can choose another option. */
function ConversionDialog({ open, source, target, records, onClose, onMade }: DialogProps) {
  const t = useT()
  // Holds the messages of the latest attempt. Each answer replaces them, so old refusals disappear
  // when a retry succeeds or fails for other reasons.
  const [refusals, setRefusals] = useState<string[]>([])
  const [isSending, setSending] = useState(false)
  const convert = useErpObjectConversion(target)
  // Taken from the first record alone, even when several are selected. Without a record or a
  // partner, the field below shows empty text.
  const partner = records[0]?.businessPartnerContactCombined?.businessPartner?.data
  const isCopy = source === target
  // A conversion closes its documents, so a second invoice for the same delivery is probably a mistake.
  const finished = isCopy ? [] : records.filter(({ isClosed }) => isClosed)
  // Name of the field that holds the document number, as it differs between kinds. It is used
  // below to look up the number in each closed record.
  const number = recordKinds[source].number ?? 'number'

  // Sends all records in one request, so several documents are converted together. The button
  // stays disabled until the answer arrives, which prevents a second document from a double click.
  const apply = async () => {
    setSending(true)
    const made = await convert({ source, ids: records.map(({ id }) => id), isRepeated: finished.length > 0 })
    setSending(false)
    // No result at all leaves the dialog open and the earlier refusals in place, so the user can
    // try again.
    if (!made) return
    setRefusals(made.refusals)
    // Refusals take precedence over an id: as long as there is one, the dialog stays open and no
    // mask is opened.
    if (made.refusals.length > 0) return
    // Compared with undefined rather than tested for truth, so an id of 0 would still open the
    // mask. Success without an id just closes the dialog.
    if (made.id === undefined) onClose()
    else onMade(made.id)
  }
  return (
    <Dialog
      open={open}
      icon={<ConvertIcon />}
      title={t(isCopy ? 'COMMON.COPY_ERP_TITLE' : 'COMMON.CONVERT_ERP_TITLE', {
        source: entityName(source),
        target: entityName(target),
      })}
      onClose={onClose}
    >
      <DialogContent>
        {records.length > 1 && <p>{t('COMMON.CONVERT_TOGETHER', { count: records.length })}</p>}
        <p>{t(isCopy ? 'COMMON.COPY_ERP' : 'COMMON.CONVERT_ERP', { bz: entityName(target) })}</p>
        <LabeledInput
          disabled
          multilineWithDynamicHeight
          label={`${entityName(businessPartnerEntity(partner))} ${partner?.number ?? ''}`}
          value={partner?.name ?? ''}
        />
        {finished.length > 0 && (
          <p role="alert" className={text.error}>
            {t('COMMON.CONVERT_FINISHED', { numbers: finished.map((record) => record[number]).join(', ') })}
          </p>
        )}
        {refusals.map((refusal) => (
          <p key={refusal} role="alert" className={text.error}>
            {refusal}
          </p>
        ))}
      </DialogContent>
      <DialogActions>
        <BaseActionButton title={t('ALERTS.BTN_ABORT')} onClick={onClose} />
        <BaseActionButton
          title={t('ALERTS.BTN_APPLY')}
          disabled={isSending}
          onClick={() => void apply()}
          autoFocus={!finished.length}
        />
      </DialogActions>
    </Dialog>
  )
}
