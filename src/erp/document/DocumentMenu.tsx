import { Printer } from 'lucide-react'
import type { ReactNode } from 'react'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { MoreActionsMenu, SettingsMenuItem } from '../../masks/frame/MoreActionsMenu.tsx'
import { ActionMenuItem } from '../../ui/layers/ToolbarMenu.tsx'
import { usePrint } from '../report/PrintEntry.tsx'
import { StandardMark } from '../report/ReportChoice.tsx'
import { useReports } from '../report/serverReports.ts'
import { WhereSavable } from './DocumentFrame.tsx'
import { useDocumentContext } from './DraftContext.tsx'
import { ErpSettings } from './ErpSettings.tsx'

export function DocumentMenu() {
  const { kind } = useDocumentContext()
  const settings = <SettingsMenuItem view={<ErpSettings kind={kind} />} />
  if (useIsScreenFrom('md')) return <MoreActionsMenu>{settings}</MoreActionsMenu>
  return (
    <WhereSavable>
      <PhoneMenu>{settings}</PhoneMenu>
    </WhereSavable>
  )
}

/** Also contains the reports, because the button bar of phones has no room for their button. */
function PhoneMenu({ children }: { children: ReactNode }) {
  const reports = useReports(useDocumentContext().kind)
  const { print, disableReason } = usePrint()
  return (
    <MoreActionsMenu>
      {reports.map((report) => (
        <ActionMenuItem
          key={report.id}
          action={{
            title: report.note ?? '',
            IconComponent: Printer,
            onClick: () => void print(report),
            disabled: !!disableReason,
            disableReason,
          }}
        >
          {report.standardReport && <StandardMark />}
        </ActionMenuItem>
      ))}
      {children}
    </MoreActionsMenu>
  )
}
