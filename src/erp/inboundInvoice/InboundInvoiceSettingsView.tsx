/*
 * Lets users change how incoming invoices behave. The view has a personal part, which is always
 * editable, and a general part, which is disabled unless the user is a master. Each control reads
 * its setting with `useSetting` and writes it back as soon as it is changed, so there is no save
 * step and no state kept here.
 */
import { useEffect } from 'react'
import { trackEvent } from '../../core/analytics.ts'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useUser } from '../../core/user.tsx'
import { useT } from '../../i18n/texts.ts'
import { SettingsView } from '../../masks/frame/SettingsView.tsx'
import { LabeledCheckbox } from '../../ui/fields/LabeledCheckbox.tsx'
import { CollapsibleSection } from '../../ui/look/CollapsibleSection.tsx'

/** Settings for editing incoming invoices: the user's own, and those of the whole company. */
export function InboundInvoiceSettingsView() {
  const t = useT()
  // While no user is known this is false, so the general settings start out disabled.
  const isMaster = !!useUser()?.isMaster
  // The empty dependencies make this run when the view is mounted and not again on later renders.
  useEffect(() => trackEvent('OpenInboundInvoiceSettings', { entryPoint: 'InboundInvoiceMask' }), [])
  return (
    <SettingsView
      isForMaster
      about={t('COMMON.INBOUNDINVOICE')}
      personal={<PreDocumentSettings />}
      general={<ExpiryDateCalculationSettings disabled={!isMaster} />}
    />
  )
}

/**
 * The two settings are independent of each other. `void` marks that nothing waits for the result
 * of the write.
 */
function PreDocumentSettings() {
  const t = useT()
  const closes = useSetting(SettingsCatalogue.inboundInvoiceCloseConnectedObjects())
  const onlyOpen = useSetting(SettingsCatalogue.inboundInvoiceShowOnlyOpenObjects())
  return (
    <CollapsibleSection title={t('SETTINGS.INBOUND_INVOICE.PRE_DOCUMENTS')} defaultOpen>
      <LabeledCheckbox
        label={t('SETTINGS.INBOUND_INVOICE.CLOSE_PRE_DOCUMENTS')}
        checked={closes.value}
        onChange={(event) => void closes.set(event.target.checked)}
      />
      <LabeledCheckbox
        label={t('SETTINGS.INBOUND_INVOICE.SHOW_ONLY_OPEN_PRE_DOCUMENTS')}
        checked={onlyOpen.value}
        onChange={(event) => void onlyOpen.set(event.target.checked)}
      />
    </CollapsibleSection>
  )
}

/**
 * Shows one boolean as two radio buttons, the first for `true` and the second for `false`.
 * Choosing a button writes the value it stands for. The shared `name` makes the browser treat them
 * as one group.
 */
function ExpiryDateCalculationSettings({ disabled }: { disabled: boolean }) {
  const t = useT()
  // `InvoiceMask` reads this value, too: `true` makes it use `receivedDate` as the reference,
  // otherwise `date`. The strict comparison below checks neither button if the value is neither
  // `true` nor `false`.
  const { value, set } = useSetting(SettingsCatalogue.inboundInvoiceExpireDateCalculationByDateOfReceipt())
  return (
    <CollapsibleSection title={t('SETTINGS.INBOUND_INVOICE.CALCUTAION_OF_EXPIRY_DATE')} defaultOpen>
      {[true, false].map((isFromReceipt) => (
        <LabeledCheckbox
          key={String(isFromReceipt)}
          control="radio"
          name="expiryDate"
          label={t(
            isFromReceipt
              ? 'SETTINGS.INBOUND_INVOICE.BY_DATE_OF_RECEIPT'
              : 'SETTINGS.INBOUND_INVOICE.BY_DATE_OF_INVOICE',
          )}
          disabled={disabled}
          checked={value === isFromReceipt}
          onChange={() => void set(isFromReceipt)}
        />
      ))}
    </CollapsibleSection>
  )
}
