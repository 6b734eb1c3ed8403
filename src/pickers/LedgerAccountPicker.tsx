import type { AnyRecord } from '../data/request.ts'
import type { PickerProps } from './FixedDataPicker.tsx'
import { ListPicker } from './ListPicker.tsx'

/** Returns "4400 | Erlöse 19 %", or undefined without a name. */
export const ledgerAccountText = (account: AnyRecord | null | undefined) =>
  account?.name ? `${account.number} | ${account.name}` : undefined

export const LedgerAccountPicker = ({ data, ...picker }: PickerProps) => (
  <ListPicker
    entity="ledgerAccount"
    layout="advanced"
    filterBy={['name', 'number']}
    sortBy="number"
    {...picker}
    data={{ id: null, name: null, number: null, short: null, disabled: null, ...data }}
    renderItemContent={(account) => <span title={ledgerAccountText(account)}>{ledgerAccountText(account)}</span>}
  />
)
