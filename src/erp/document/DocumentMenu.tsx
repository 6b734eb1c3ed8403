import MenuItem from '@mui/material/MenuItem'
import { Printer } from 'lucide-react'
import type { ReactNode } from 'react'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { MoreActionsMenu, SettingsMenuItem } from '../../masks/frame/MoreActionsMenu.tsx'
import { usePrint } from '../report/PrintEntry.tsx'
import { StandardMark } from '../report/ReportChoice.tsx'
import { useReports } from '../report/serverReports.ts'
import { WhereSavable } from './DocumentFrame.tsx'
import { useDraftCopy } from './draft.tsx'
import { ErpSettings } from './ErpSettings.tsx'

export function DocumentMenu() {
  const { kind } = useDraftCopy()
  const settings = <SettingsMenuItem view={<ErpSettings kind={kind} />} />
  if (useIsScreenFrom('md')) return <MoreActionsMenu>{settings}</MoreActionsMenu>
  return (
    <WhereSavable>
      <PhoneMenu>{settings}</PhoneMenu>
    </WhereSavable>
  )
}

/** Also contains the reports, because the foot of a phone has no room for their button. */
function PhoneMenu({ children }: { children: ReactNode }) {
  const reports = useReports(useDraftCopy().kind)
  const { print, disableReason } = usePrint()
  return (
    <MoreActionsMenu>
      {reports.map((report) => (
        <MenuItem key={report.id} disabled={!!disableReason} onClick={() => void print(report)}>
          <Printer size={20} strokeWidth={1.75} />
          {report.note}
          {report.standardReport && <StandardMark />}
        </MenuItem>
      ))}
      {children}
    </MoreActionsMenu>
  )
}
