import { useT } from '../../i18n/texts.ts'
import { AlertSheet } from '../layers/BottomSheet.tsx'
import { PermissionPrompt, type PermissionPromptState } from '../layers/PermissionPrompt.tsx'

export interface ClipboardPermissionProps {
  open: boolean
  entity: 'customer' | 'supplier'
  state: Extract<PermissionPromptState, 'PROMPT' | 'DENIED'> | 'EMPTY'
  accept: () => void
  cancel: () => void
}

/** Asks for access to the clipboard, or explains why it cannot be read. */
export function ClipboardPermissionDialog({ entity, state, ...sheet }: ClipboardPermissionProps) {
  const t = useT()
  if (state === 'EMPTY')
    return (
      <AlertSheet
        open={sheet.open}
        cancel={sheet.cancel}
        header={t('ALERTS.PERMISSION_READ_FAILED')}
        body={t('ALERTS.CLIPBOARD_EMPTY')}
      />
    )
  const type = entity === 'customer' ? 'clipboardCustomer' : 'clipboardSupplier'
  return <PermissionPrompt {...sheet} type={type} state={state} onClose={sheet.cancel} />
}
