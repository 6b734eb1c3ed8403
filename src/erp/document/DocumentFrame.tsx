import { BookCheck, CircleCheck, Info, type LucideIcon, Snowflake } from 'lucide-react'
import { createContext, type ReactNode, use, useMemo } from 'react'
import { useWatch } from 'react-hook-form'
import { deployment } from '../../core/deployment.ts'
import { useIsLocked } from '../../data/locks.tsx'
import type { AnyRecord } from '../../data/request.ts'
import { MarkedText } from '../../i18n/MarkedText.tsx'
import { entityName, type TextKey, useT } from '../../i18n/texts.ts'
import { MaskBanner } from '../../masks/frame/MaskBanner.tsx'
import { MaskLockProvider } from '../../masks/frame/MaskLockProvider.tsx'
import { useMayEdit } from '../../masks/mask.tsx'
import type { DocumentKind } from '../../model/documentKinds.ts'
import { useDocumentContext, useDraftValue } from './DraftContext.tsx'
import { useRefusedFields } from './saving.ts'

/** Why a document is read-only, the strongest reason first. With `isBlocked` it cannot be saved either. */
const reasons: { text: TextKey; Icon: LucideIcon; isBlocked?: true; holds: (document: AnyRecord) => unknown }[] = [
  { text: 'ERP.BANDEROLE.CLOSED', Icon: Snowflake, holds: ({ isClosed }) => isClosed },
  { text: 'ERP.BANDEROLE.FROZEN', Icon: Snowflake, holds: ({ frozen }) => frozen },
  { text: 'ERP.BANDEROLE.RA', Icon: BookCheck, isBlocked: true, holds: ({ ra }) => ra },
  { text: 'ERP.BANDEROLE.PAID', Icon: CircleCheck, isBlocked: true, holds: ({ paid }) => paid },
  {
    text: 'ERP.BANDEROLE.GROSS_PRICEGROUP',
    Icon: Info,
    isBlocked: true,
    holds: ({ priceGroup }) => priceGroup?.isGrossPrice,
  },
  {
    text: 'ERP.BANDEROLE.NOT_EUR',
    Icon: Info,
    isBlocked: true,
    holds: ({ currency }) => currency?.name && currency.name !== 'EUR',
  },
]

const reasonsFor = (document: AnyRecord) => reasons.filter(({ holds }) => holds(document))
export const isWritable = (document: AnyRecord) => !reasonsFor(document).length

interface DocumentLock {
  /** Another user has locked the document. */
  isTaken: boolean
  /** Saving is disabled. */
  isBlocked: boolean
  /** Editing is disabled. */
  isReadOnly: boolean
}
const DocumentLockContext = createContext<DocumentLock>({ isTaken: false, isBlocked: false, isReadOnly: false })

/** Whether the document can be edited, regardless of the user's rights. */
export const useDocumentLock = () => use(DocumentLockContext)

/**
 * The `disabled` value for fields whose choice can lock the document, such as the currency. They stay enabled until the
 * document is saved, so that the user can undo the choice.
 */
export function useStaysOpen() {
  const wasOpen = useDraftValue(({ stored }) => isWritable(stored))
  const { isTaken } = useDocumentLock()
  const mayEdit = useMayEdit()
  return wasOpen && !isTaken && mayEdit ? false : undefined
}

/** Reads the lock from the form's values, for the header buttons outside of `DocumentFrame`. */
export function useLockOfValues(): DocumentLock {
  const locked = useIsLocked()
  const { isBlocked, isReadOnly } = useWatch({
    compute: (values: AnyRecord) => {
      const found = reasonsFor(values)
      return { isBlocked: found.some(({ isBlocked }) => isBlocked), isReadOnly: found.length > 0 }
    },
  })
  return useMemo(
    () => ({ isTaken: locked, isBlocked: locked || isBlocked, isReadOnly: locked || isReadOnly }),
    [locked, isBlocked, isReadOnly],
  )
}

/** Locks the fields of a frozen document. The status field stays enabled, so that freezing can be undone. */
export function DocumentFrame({ children }: { children: ReactNode }) {
  const lock = useLockOfValues()
  useRefusedFields(useDocumentContext().kind)
  return (
    <DocumentLockContext value={lock}>
      <MaskLockProvider forceLock={lock.isReadOnly}>{children}</MaskLockProvider>
    </DocumentLockContext>
  )
}

/** Locks the header buttons when the document cannot be saved. */
export const WhereSavable = ({ children }: { children: ReactNode }) => (
  <MaskLockProvider forceLock={useLockOfValues().isBlocked}>{children}</MaskLockProvider>
)

/** Why the document is read-only, for its disabled buttons. */
export function useReadOnlyReason() {
  const t = useT()
  const { isTaken } = useDocumentLock()
  const text = useWatch({ compute: (values: AnyRecord) => reasonsFor(values)[0]?.text })
  if (isTaken) return t('MASK.EDITING_NOT_POSSIBLE')
  return text && t(text)
}

/** Says why the document is read-only, or else which function is missing for this kind of document. */
export function DocumentNotice() {
  const t = useT()
  const { kind } = useDocumentContext()
  const reason = useWatch({ compute: (values: AnyRecord) => reasonsFor(values)[0] })
  if (reason) return <MaskBanner text={t(reason.text)} Icon={reason.Icon} />
  return (kind === 'deliveryNote' || kind === 'inboundDeliveryNote') && <BacklogNotice kind={kind} />
}

function BacklogNotice({ kind }: { kind: DocumentKind }) {
  const { backlogHelpAddress } = deployment
  const link = (text: string) => (
    <a href={backlogHelpAddress} target="_blank" rel="noreferrer">
      {text}
    </a>
  )
  return (
    <MaskBanner Icon={Info}>
      <span>
        <MarkedText
          text={backlogHelpAddress ? 'ALERTS.ERP_ATTENTION_MESSAGE' : 'ALERTS.ERP_ATTENTION_MESSAGE_SHORT'}
          values={{ entity: entityName(kind, 2) }}
          tags={{ action: link }}
        />
      </span>
    </MaskBanner>
  )
}
