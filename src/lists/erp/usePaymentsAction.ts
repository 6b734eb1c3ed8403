/*
 * Provides the list action that opens the mask of the selected inbound invoice directly on its
 * payments tab.
 */
import { HandCoins } from 'lucide-react'
import { useT } from '../../i18n/texts.ts'
import type { ListSelection } from '../../tables/defineList.ts'
import type { CustomAction } from '../../tables/view/types.ts'
import { useOpenMask } from '../../ui/screens/openMask.tsx'

/**
 * Takes the first selected record. With an empty selection invoice is undefined, which is why its
 * id is read with ?. below; the mode 'oneSelected' ties the action to a single row.
 */
export function usePaymentsAction({ selected: [invoice] }: ListSelection): CustomAction[] {
  const t = useT()
  const { handler: openMask } = useOpenMask()
  return [
    {
      actionKey: 'openPaymentMask',
      mode: 'oneSelected',
      IconComponent: HandCoins,
      title: t('INPUTS.OPEN_PAYMENT_MASK'),
      // The entity is fixed here and not taken from the list, whose rows belong to 'reViewModel'.
      onClick: () => openMask({ entity: 'inboundInvoice', id: invoice?.id, openTab: 'payments' }),
    },
  ]
}
