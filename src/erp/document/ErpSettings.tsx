import { useEffect, useEffectEvent, useState } from 'react'
import { trackEvent } from '../../core/analytics.ts'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useUser } from '../../core/user.tsx'
import { useT } from '../../i18n/texts.ts'
import { capitalize } from '../../lib/text.ts'
import { SettingsView } from '../../masks/frame/SettingsView.tsx'
import type { DocumentKind } from '../../model/documentKinds.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import button from '../../ui/buttons/button.module.css'
import { isWindowChange } from '../../ui/fields/fieldEntry.ts'
import { LabeledCheckbox } from '../../ui/fields/LabeledCheckbox.tsx'
import { LabeledInput } from '../../ui/fields/LabeledInput.tsx'
import { Tooltip } from '../../ui/layers/Tooltip.tsx'
import { CollapsibleSection } from '../../ui/look/CollapsibleSection.tsx'

/** Settings for editing documents: the user's own, and those of the whole company. */
export function ErpSettings({ kind }: { kind: DocumentKind }) {
  const t = useT()
  const isMaster = !!useUser()?.isMaster
  useEffect(() => trackEvent('OpenERPSettings', { entryPoint: 'ERPMask' }), [])
  return (
    <SettingsView
      isForMaster
      about={t('SETTINGS.ERP')}
      personal={<ForgetBomForms kind={kind} />}
      general={
        <>
          <ThirdAddress disabled={!isMaster} />
          <TextsWithFormats disabled={!isMaster} />
        </>
      }
    />
  )
}

function ForgetBomForms({ kind }: { kind: DocumentKind }) {
  const t = useT()
  const last = useSetting(SettingsCatalogue.lastBomVariant(kind))
  return (
    <CollapsibleSection title={t('MASK.BILL_OF_MATERIALS_SETTINGS')} defaultOpen>
      <Tooltip title={t('MASK.BILL_OF_MATERIALS_SETTINGS_WARNING')} activateForDisabled>
        <BaseActionButton
          className={button.primary}
          title={capitalize(t('COMMON.RESTORE'))}
          disabled={!last.value}
          onClick={() => void last.set(null)}
        />
      </Tooltip>
    </CollapsibleSection>
  )
}

interface SectionProps {
  disabled: boolean
}

function ThirdAddress({ disabled }: SectionProps) {
  const t = useT()
  const isShown = useSetting(SettingsCatalogue.erpShowAdditionalAddress3())
  const name = useSetting(SettingsCatalogue.erpAdditionalAddress3Name())
  const [typed, type] = useState<string>()
  const store = () => {
    if (typed !== undefined) void name.set(typed.trim())
  }
  // Escape closes the settings without a blur event, so the text is stored on unmount.
  const storeAtEnd = useEffectEvent(store)
  useEffect(() => () => storeAtEnd(), [])
  return (
    <CollapsibleSection title={t('SETTINGS.ERP.ADDRESSES')} defaultOpen>
      <LabeledCheckbox
        label={t('SETTINGS.ERP.SHOW_ADDITIONAL_ADDRESS')}
        disabled={disabled}
        checked={isShown.value}
        onChange={(event) => void isShown.set(event.target.checked)}
      />
      {isShown.value && (
        <>
          <LabeledInput
            label={t('SETTINGS.ERP.ADDITIONAL_ADDRESS_NAME')}
            disabled={disabled}
            value={typed ?? name.value}
            onChange={(event) => type(event.target.value)}
            onBlur={(event) => {
              store()
              if (!isWindowChange(event)) type(undefined)
            }}
          />
          <small>{t('SETTINGS.ERP.ADDITIONAL_ADDRESS_CAPTION')}</small>
        </>
      )}
    </CollapsibleSection>
  )
}

function TextsWithFormats({ disabled }: SectionProps) {
  const t = useT()
  const { value, set } = useSetting(SettingsCatalogue.rtfTextsInERP())
  return (
    <CollapsibleSection title={t('SETTINGS.ERP.TEXTS')} defaultOpen>
      <LabeledCheckbox
        label={t('SETTINGS.ERP.ALLOW_RTF')}
        disabled={disabled}
        checked={value}
        onChange={(event) => void set(event.target.checked)}
      />
    </CollapsibleSection>
  )
}
