import { useFormContext } from 'react-hook-form'
import { useDataMutation } from '../../data/save.ts'
import { t } from '../../i18n/texts.ts'
import { isOnItsWay } from '../../masks/email/EmailStatusBadge.tsx'
import { useMask } from '../../masks/mask.tsx'
import type { FormValues } from '../../masks/record/values.ts'
import { useSave } from '../../masks/saving/useSaveForm.ts'
import { useSubmitState } from '../../masks/saving/useSubmitState.ts'
import { unfilledMarks } from './outgoing.ts'
import { readParams } from './params.ts'
import { useWriting } from './writing.tsx'

/** Whether the mail has to stay for now: files or a part of its text are still on their way, or it has left already. */
export function useMustStay() {
  const { isBlocked } = useSubmitState()
  const { isWriting } = useWriting()
  const { data = {} } = useMask()
  return isBlocked || isWriting || isOnItsWay(data)
}

/**
 * Saves the mail and has the server send it. What keeps it from leaving is said where it can be mended; where the
 * server does not take it, the form stays open with what is a draft by then.
 */
export function useSendEmail() {
  const { params } = useMask()
  const save = useSave()
  const { getValues, setError } = useFormContext()
  const [start] = useDataMutation({
    untyped: true,
    entity: 'saveSendMailJob',
    responseData: { id: null },
    wrapInput: false,
  })

  const startSending = async ({ id }: FormValues) => {
    const { ticket } = readParams(params)
    const { saved } = await start({
      jobAction: 'SAVE_AND_SEND',
      mail: { code: id },
      senderMailAddress: getValues('from'),
      ...(ticket && { attachToEntityType: ticket.__typename, attachToEntityPK: ticket.id }),
    })
    return !!saved
  }
  return async () => {
    const objections = objectionsTo(getValues())
    for (const [field, message] of objections) setError(field, { type: 'custom', message })
    if (!objections.length) await save({ finish: startSending })
  }
}

function objectionsTo({ from, to, bodyHtml }: FormValues) {
  const marks = unfilledMarks(bodyHtml ?? '')
  const objections: [field: string, message: string | false][] = [
    ['from', !from && t('ERROR.NO_EMAIL_SENDER')],
    ['toMailContacts', !to && t('ERROR.MIN_ONE_RECIPIENT')],
    ['bodyHtml', marks.length > 0 && t('ERROR.UNFILLED_TEXTMARKS', { marks: marks.join(', ') })],
  ]
  return objections.flatMap(([field, message]) => (message ? [[field, message] as const] : []))
}
