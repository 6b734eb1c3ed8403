import { HandCoins } from 'lucide-react'
import { useT } from '../../i18n/texts.ts'
import type { CustomAction } from '../../tables/view/types.ts'
import { useOpenMask } from '../../ui/screens/openMask.tsx'

/** Opens the payments of the selected invoice. */
export function usePaymentsAction(): CustomAction[] {
  const t = useT()
  const { handler: openMask } = useOpenMask()
  return [
    {
      actionKey: 'openPaymentMask',
      mode: 'Edit',
      IconComponent: HandCoins,
      title: t('INPUTS.OPEN_PAYMENT_MASK'),
      tooltip: t('INPUTS.OPEN_PAYMENT_MASK'),
      handler: (id) => openMask({ entity: 'inboundInvoice', id, openTab: 'payments' }),
    },
  ]
}
