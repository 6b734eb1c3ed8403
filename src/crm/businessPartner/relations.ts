import { isEqual } from '../../lib/equal.ts'
import type { FormChange } from '../../masks/form.ts'
import type { FormValues } from '../../masks/values.ts'
import { categoryChanges } from '../categories.ts'

/** The lists of a business partner that the server takes beside the record, its bank accounts in names of their own. */
export function bankAndCategoryChanges({ values, stored }: FormChange<'customer' | 'supplier'>) {
  const accounts: FormValues[] = values.bankDetailsList ?? []
  const erpTexts: FormValues[] | undefined = values.defaultErpTexts
  return {
    bankAccounts: {
      addModify: accounts.map((account) => ({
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
      remove: removedIds(stored.bankDetailsList, accounts),
    },
    categoryMarks: categoryChanges(values.categoryAssignmentList, stored.categoryAssignmentList),
    ...(!isEqual(erpTexts, stored.defaultErpTexts) && {
      defaultErpTexts: { addModify: erpTexts?.map(({ text, textType }) => ({ text, textType })) },
    }),
  }
}

const removedIds = (stored: FormValues[] | undefined, accounts: FormValues[]) =>
  stored?.map(({ id }) => id).filter((id) => !accounts.some((account) => account.id === id))
