import type { FormChange } from '../../masks/record/form.ts'
import { listChanges } from '../../masks/record/recordLists.ts'
import { categoryChanges } from '../categories.ts'

/** The lists that the server expects as relations. Bank accounts have other field names there. */
export function listsOfPartner({ values, stored }: FormChange<'customer' | 'supplier'>) {
  const accounts = listChanges(values.bankDetailsList, stored.bankDetailsList)
  const erpTexts = listChanges(values.defaultErpTexts, stored.defaultErpTexts, 'textType')
  return {
    bankAccounts: accounts && {
      addModify: accounts.changed.map((account) => ({
        accountowner: account.accountOwner,
        bankAccountNumber: account.accountNumber,
        bIC: account.bic,
        code: account.id,
        iBAN: account.iban,
        ledger: account.ledgerAccountId,
        mandateDate: account.mandateDate || null,
        mandateRefNo: account.mandateReferenceNumber,
        name: account.name,
        sEPACreditorID: account.sepaCreditorId,
        sortCode: account.bankSortCode,
        mainBank: !!account.isMainBank,
      })),
      remove: accounts.removed,
    },
    categoryMarks: categoryChanges(values.categoryAssignmentList, stored.categoryAssignmentList),
    defaultErpTexts: erpTexts && { addModify: erpTexts.changed.map(({ text, textType }) => ({ text, textType })) },
  }
}
