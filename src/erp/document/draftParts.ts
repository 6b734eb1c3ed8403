import type { AnyRecord } from '../../data/request.ts'
import { MOST_DECIMALS } from '../../i18n/numbers.ts'
import { t, textOf } from '../../i18n/texts.ts'
import { isTakenApart } from '../articles/bom.ts'
import { appliesToParts, isText } from '../positions/positionKinds.ts'
import { type AddChange, type Change, type DraftRow, hasUnreadable, NotSent } from './draftChanges.ts'

/** Whether the server adds the parts of a bill of materials in place of the new row. */
export const addsParts = (change: Change): change is AddChange =>
  change.kind === 'add' && isTakenApart(change.values.bomStyle)

/** Refuses a new row with values that its parts cannot take. `shown` is the row with everything typed into it. */
export function checkForParts({ values }: AddChange, shown: DraftRow) {
  if (hasUnreadable({ kind: 'edit', row: shown.key, values: shown })) throw new NotSent(t('ERROR.INVALID_VALUE'))
  const lost = Object.keys(shown).filter(
    (field) => field !== 'key' && !appliesToParts(field) && shown[field] && shown[field] !== values[field],
  )
  if (!lost.length) return
  const names = lost.map((field) => textOf('FIELDS', field) ?? field).join(', ')
  throw new NotSent(t('ERP.PARTS_HAVE_OWN_VALUES', { fields: names }))
}

/** Converts a change of a bill of materials to changes of its parts. The server has added these for one piece. */
export function forParts(change: Change, whole: string, rows: readonly DraftRow[]): Change | Change[] {
  const parts = rows.filter(({ key }) => key === whole || key.startsWith(`${whole}.`))
  if (change.kind === 'remove')
    return { ...change, rows: change.rows.flatMap((row) => (row === whole ? parts.map(({ key }) => key) : row)) }
  if (change.kind !== 'edit' || change.row !== whole) return change
  // All other fields are empty, because `checkForParts` refuses values in them. The parts keep their own.
  const typed = Object.entries(change.values).filter(([field]) => appliesToParts(field))
  if (!typed.length) return []
  const { amount = 1, ...values }: AnyRecord = Object.fromEntries(typed)
  const valuesOf = (part: AnyRecord) => ({
    ...values,
    amount: Number((part.amount * amount).toFixed(MOST_DECIMALS)),
  })
  return parts.flatMap((part) => (isText(part) ? [] : { ...change, row: part.key, values: valuesOf(part) }))
}
