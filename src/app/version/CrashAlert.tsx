import { Capacitor } from '@capacitor/core'
import { Copy } from 'lucide-react'
import { use, useEffect, useState } from 'react'
import { reportError } from '../../core/errorReporting.ts'
import { useUser } from '../../core/user.tsx'
import { APP_VERSION, ApiVersionContext, REVISION } from '../../core/version.ts'
import { useT } from '../../i18n/texts.ts'
import button from '../../ui/button.module.css'
import { FailureScreen } from './FailureScreen.tsx'

/** In place of a screen that has failed, with the number of its report for support. */
export function CrashAlert({ error }: { error: unknown }) {
  const t = useT()
  const [reportId, setReportId] = useState<string>()
  useEffect(() => {
    void reportError(error).then(setReportId)
  }, [error])
  return <FailureScreen title={t('APP_CRASH_ALERT')}>{reportId && <ReportId id={reportId} />}</FailureScreen>
}

function ReportId({ id }: { id: string }) {
  const t = useT()
  const user = useUser()
  const apiVersion = use(ApiVersionContext)?.version
  const [isCopied, setIsCopied] = useState(false)
  const copy = async () => {
    const details = {
      id,
      version: APP_VERSION,
      revision: REVISION,
      customer_number: user?.kundennummer,
      platform: Capacitor.getPlatform(),
      api_version: apiVersion,
    }
    await navigator.clipboard.writeText(
      Object.entries(details)
        .map((row) => row.join(': '))
        .join('\n'),
    )
    setIsCopied(true)
    setTimeout(() => setIsCopied(false), 5000)
  }
  return (
    <p>
      <code>{id}</code>
      <button type="button" className={button.text} disabled={isCopied} onClick={() => void copy()}>
        <Copy size={16} />
        {t('ERROR.COPYREF.BUTTON')}
      </button>
    </p>
  )
}
