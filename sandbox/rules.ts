// What the server works out by itself when a record is saved, and what it refuses.
import { GraphQLError } from 'graphql'
import type { Context } from './context.ts'
import { categories } from './seed/baseData.ts'
import type { Row } from './store.ts'

const text = (...parts: unknown[]) => parts.filter(Boolean).join(' ')

function numberIsFree(entity: string, row: Row, { store }: Context) {
  const holder = store.pointing(entity, 'nummer', row.nummer).find(({ code }) => code !== row.code)
  if (holder)
    throw new GraphQLError(`Die Nummer ${row.nummer} gibt es schon.`, {
      extensions: { code: 'BzObject_NumberAlreadyExist', data: { info: { Property: 'Nummer' } } },
    })
}

const partner = (entity: string, first: number) => (row: Row, context: Context) => {
  const { store } = context
  const next = { erloschen: 0, ...row, nummer: row.nummer || first + store.all(entity).length + 1 }
  numberIsFree(entity, next, context)
  return next
}

/** A record on its way into the store, by entity. */
export const beforeSave: Record<string, (row: Row, context: Context) => Row> = {
  customer: partner('customer', 10_000),
  supplier: (row, context) => ({
    ...partner('supplier', 70_000)(row, context),
    defaultAccount: context.store.all('ledgerAccount').find(({ nummer }) => nummer === row.standardkonto),
  }),
  contact: (row, { store }) => {
    const partner = row.sdObjType === 'LIEFERANT' ? 'supplier' : 'customer'
    if (!store.get(partner, row.geschaeftspartnerCode))
      throw new GraphQLError('Die Firma dieses Ansprechpartners gibt es nicht mehr.', {
        extensions: { code: 'NOT_FOUND' },
      })
    return { entlassen: false, ...row, anzeigename: text(row.vorname, row.name) }
  },
}

/** What a saved record changes elsewhere. */
export const afterSave: Record<string, (row: Row, context: Context) => void> = {
  contact(row, { store, user }) {
    const entity = row.sdObjType === 'LIEFERANT' ? 'supplier' : 'customer'
    const partner = store.get(entity, row.geschaeftspartnerCode)
    if (!row.hauptansprechpartner || !partner || partner.hauptansprechpartnerCode === row.code) return
    const former = store.get('contact', partner.hauptansprechpartnerCode)
    if (former && former.sdObjType === row.sdObjType)
      store.put('contact', { ...former, hauptansprechpartner: false }, { by: user.code })
    store.put(entity, { ...partner, hauptansprechpartnerCode: row.code }, { by: user.code })
  },
}

/** Why a record cannot be deleted, if so. */
export const whyNotDelete: Record<string, (row: Row, context: Context) => string | undefined> = {
  customer: ({ code }, { store }) =>
    store.pointing('project', 'kundenCode', code).length
      ? 'Zu diesem Kunden gibt es Projekte, er kann nicht gelöscht werden.'
      : undefined,
}

export type RelationRule = {
  /** The field that holds the list. */
  field: string
  /** The key by which `remove` and changes name an entry. */
  key: string
  /** An entry as it is stored. */
  row: (change: Row) => Row
}

/** Relations whose changes are written in other words than the list they change. */
export const relationRules: Record<string, RelationRule> = {
  bankAccounts: {
    field: 'bankverbindungen',
    key: 'code',
    row: ({
      accountowner,
      mainBank,
      mandateRefNo,
      mandateDate,
      sEPACreditorID,
      sortCode,
      bankAccountNumber,
      ledger,
      ...rest
    }) => ({
      ...rest,
      kontoinhaber: accountowner,
      hauptbank: mainBank,
      mandatsReferenznummer: mandateRefNo,
      mandatsDatum: mandateDate,
      sEPAGlaeubigerID: sEPACreditorID,
      bankleitzahl: sortCode,
      kontonummer: bankAccountNumber,
      sachkonto: ledger,
    }),
  },
  categoryMarks: {
    field: 'kategorieZuordnungen',
    key: 'kategorieCode',
    row: ({ categoryCode, note }) => ({
      ...categories.find(({ kategorieCode }) => kategorieCode === categoryCode),
      kategorieCode: categoryCode,
      zuordnungNotiz: note,
    }),
  },
  defaultErpTexts: { field: 'defaultErpTexts', key: 'textType', row: (change) => change },
}
