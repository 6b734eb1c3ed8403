import { FileText } from 'lucide-react'
import { useFormContext } from 'react-hook-form'
import type { AnyRecord } from '../../data/request.ts'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { useIsThere } from '../../lib/useIsThere.ts'
import { useMask } from '../../masks/mask.tsx'
import { useSave } from '../../masks/saving/useSaveForm.ts'
import { useSubmitState } from '../../masks/saving/useSubmitState.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { SplitButton } from '../../ui/buttons/SplitButton.tsx'
import { useOpenOverlay } from '../../ui/stack/openOverlay.tsx'
import { lazyDialog } from '../../ui/waiting/lazy.tsx'
import { useDocumentContext } from '../document/DraftContext.tsx'
import { withWholes } from '../positions/positionRows.ts'
import { StandardMark } from './ReportChoice.tsx'
import { type Report, useRememberReport, useReports } from './serverReports.ts'

const PrintDialog = lazyDialog(() => import('./PrintDialog.tsx'), 'PrintDialog')

/**
 * Opens the print preview from the form. It shows the stored document, so unsaved changes are saved first. On phones the
 * reports are in the menu of the form.
 */
export function PrintEntry() {
  const t = useT()
  const { print, disableReason } = usePrint()
  return (
    <>
      <span data-head>
        <IconButtonWithTooltip
          size="large"
          icon={<FileText size={20} strokeWidth={1.75} />}
          tooltip={t('COMMON.REPORT_TYPE.Simple')}
          disabled={!!disableReason}
          disableReason={disableReason}
          onClick={() => void print()}
        />
      </span>
      {useIsScreenFrom('md') && <ReportButton />}
    </>
  )
}

function ReportButton() {
  const t = useT()
  const reports = useReports(useDocumentContext().kind)
  const { print, disableReason } = usePrint()
  return (
    <SplitButton
      disabled={!!disableReason || !reports.length}
      disableReason={disableReason ?? t('REPORT.NONE')}
      options={[
        { id: 'default', name: t('COMMON.PREVIEW'), report: reports[0] },
        ...reports.map((report) => ({ id: String(report.id), name: report.note ?? '', report })),
      ]}
      onClick={({ report }) => void print(report)}
      renderItem={({ id, name, report }) => (
        <>
          {name}
          {id !== 'default' && report?.standardReport && <StandardMark />}
        </>
      )}
    />
  )
}

/** Users who can open a document can print it, but unsaved changes must be saved first. */
export function usePrint() {
  const t = useT()
  const { kind, draft } = useDocumentContext()
  const { id, isCreateMode } = useMask()
  const { getValues } = useFormContext()
  const { isChanged, isBlocked, mayEdit } = useSubmitState()
  const save = useSave()
  const openOverlay = useOpenOverlay()
  const isThere = useIsThere()
  const rememberReport = useRememberReport(kind)
  const isUnsaved = isCreateMode || isChanged
  const print = async (report?: Report) => {
    // While another user has locked the document there is no draft, so the form's values are used.
    const stored = isUnsaved ? await save({ stay: true, all: true }) : (draft?.stored ?? getValues())
    if (!stored || !isThere()) return
    if (report) rememberReport(report)
    const document = {
      ...stored,
      id: Number(stored.id ?? id),
      positionList: withWholes(stored.positionList).filter(isPrinted),
    }
    openOverlay({ view: <PrintDialog kind={kind} document={document} report={report} /> })
  }
  const disableReason = isUnsaved && isBlocked ? t(mayEdit ? 'REPORT.NOT_SAVABLE' : 'RIGHTS.MISSING') : undefined
  return { print, disableReason }
}

/** Parts of a bill of materials are printed within its line. */
const isPrinted = ({ posId }: AnyRecord) => !posId
