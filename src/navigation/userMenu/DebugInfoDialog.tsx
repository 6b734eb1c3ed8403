import { Copy } from 'lucide-react'
import { useState } from 'react'
import { type DebugInfoRow, getDebugInfo } from '../../core/debugInfo.ts'
import { deployment } from '../../core/deployment.ts'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useUser } from '../../core/user.tsx'
import { useApiVersionContext } from '../../core/version.ts'
import { findText, useT } from '../../i18n/texts.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { CopyToClipboard } from '../../ui/buttons/CopyToClipboard.tsx'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { LabeledCheckbox } from '../../ui/fields/LabeledCheckbox.tsx'
import { Dialog, DialogActions, DialogContent } from '../../ui/layers/Dialog.tsx'
import css from './DebugInfoDialog.module.css'

/** Shows the details that support needs first. */
export function DebugInfoDialog({ open, onClose }: { open: boolean; onClose: () => void }) {
  const t = useT()
  const user = useUser()
  const { version: apiVersion } = useApiVersionContext()
  const rows = getDebugInfo({ customerNumber: user?.kundennummer, apiVersion, baseUrl: user?.baseUrl })
  const lines = rows.map((row) => `${labelOf(row)}: ${row.value}`)
  return (
    <Dialog open={open} title={t('DEBUG_INFO.TITLE')} closeButton={false} onClose={onClose}>
      <DialogContent>
        <DebugInfo rows={rows} />
        {!!deployment.demoCustomer && String(user?.kundennummer) === deployment.demoCustomer && <DemoModeButton />}
      </DialogContent>
      <DialogActions>
        <BaseActionButton title={t('ALERTS.CLOSE')} onClick={onClose} />
        <CopyToClipboard value={[t('DEBUG_INFO.TITLE'), '', ...lines].join('\n')}>
          {({ copy, copied }) => (
            <BaseActionButton title={t(copied ? 'COMMON.COPIED' : 'COMMON.COPY')} onClick={copy} />
          )}
        </CopyToClipboard>
      </DialogActions>
    </Dialog>
  )
}

/** Defined when the page starts, so that it is also available in the browser's console. */
const developerSwitch = (window as unknown as { dev: { batchModeDisabled: boolean; toggleBatchMode: () => void } }).dev

const labelOf = ({ key }: DebugInfoRow) => findText(`DEBUG_INFO.KEYS.${key}`) ?? key

/** The number of clicks on the version that reveal the switch for request batching. */
const CLICKS = 5

function DebugInfo({ rows }: { rows: DebugInfoRow[] }) {
  const t = useT()
  const [clicks, setClicks] = useState(0)
  const [isBatching, setBatching] = useState(!developerSwitch.batchModeDisabled)
  const [wasBatching] = useState(isBatching)
  const toggle = () => {
    developerSwitch.toggleBatchMode()
    setBatching(!developerSwitch.batchModeDisabled)
  }
  return (
    <>
      <dl className={css.rows}>
        {rows.map((row) => (
          <div key={row.key} onClick={row.key === 'version' ? () => setClicks(clicks + 1) : undefined}>
            <dt>{labelOf(row)}</dt>
            <dd>
              {row.valueShort ?? row.value}
              {row.canCopy && <CopyValue value={row.value} />}
            </dd>
          </div>
        ))}
      </dl>
      {(clicks >= CLICKS || !wasBatching || !isBatching) && (
        <div className={css.batching}>
          <LabeledCheckbox
            horizontalPadding={false}
            label={t('BATCH_MODE_TOGGLE.LABEL')}
            checked={isBatching}
            onChange={toggle}
          />
        </div>
      )}
    </>
  )
}

function CopyValue({ value }: { value: string }) {
  const t = useT()
  return (
    <CopyToClipboard value={value}>
      {({ copy, copied }) => (
        <IconButtonWithTooltip
          size="small"
          icon={<Copy size={14} />}
          tooltip={t(copied ? 'COMMON.COPIED' : 'COMMON.COPY')}
          onClick={copy}
        />
      )}
    </CopyToClipboard>
  )
}

/** Turns on the demo mode, which hides failed requests. */
function DemoModeButton() {
  const t = useT()
  const { value: isOn, set } = useSetting(SettingsCatalogue.isInDemoMode())
  return (
    <BaseActionButton
      className={css.demo}
      title={t(isOn ? 'DEBUG_INFO.DEMO_MODE_DISABLE' : 'DEBUG_INFO.DEMO_MODE_ENABLE')}
      onClick={() => void set(!isOn)}
    />
  )
}
