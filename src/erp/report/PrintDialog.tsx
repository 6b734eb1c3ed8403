import { ChevronsDownUp, ChevronsUpDown, Maximize2, Printer } from 'lucide-react'
import { type ReactNode, Suspense, useState } from 'react'
import type { HttpClient } from '../../core/http.ts'
import { notify } from '../../core/notify.ts'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useUser } from '../../core/user.tsx'
import { useHttpClient } from '../../core/userHttp.ts'
import { saveFile } from '../../data/files.tsx'
import type { AnyRecord } from '../../data/request.ts'
import { entityName, useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { splitFileName } from '../../lib/files.ts'
import { EmailTemplateButtonProvider } from '../../masks/email/EmailTemplateButton.tsx'
import { MaskBanner } from '../../masks/frame/MaskBanner.tsx'
import { MaskButtonBar } from '../../masks/frame/MaskHeader.tsx'
import { MaskPageHeader } from '../../masks/frame/MaskPageHeader.tsx'
import { type DocumentKind } from '../../model/documentKinds.ts'
import { recordKinds } from '../../model/kinds.ts'
import { ObjectTypeByEntity } from '../../model/objectTypes.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { CloseButton } from '../../ui/buttons/CloseButton.tsx'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { ActionIconButton } from '../../ui/buttons/iconButtons.tsx'
import { FileFrame } from '../../ui/files/FileFrame.tsx'
import { FileViewer } from '../../ui/files/FileViewer.tsx'
import { BareDialog } from '../../ui/layers/Dialog.tsx'
import { Tooltip } from '../../ui/layers/Tooltip.tsx'
import { HiddenPictures } from '../../ui/richText/HiddenPictures.tsx'
import { ComingPart } from '../../ui/waiting/Coming.tsx'
import { FailedAlert } from '../../ui/waiting/FailedAlert.tsx'
import { lazyImport } from '../../ui/waiting/lazy.tsx'
import { MissingPart } from '../../ui/waiting/MissingPart.tsx'
import { isMissingCode } from '../../ui/waiting/missingCode.ts'
import { EmailSendButton } from './EmailSendButton.tsx'
import { printPdf } from './pdf/print.ts'
import { ReportChoice } from './ReportChoice.tsx'
import { ReportOptionsEditor } from './ReportOptionsEditor.tsx'
import css from './report.module.css'
import { useReportOptions } from './reportOptions.ts'
import { isCreditNote, paperTitle, reportTexts } from './reportTexts.ts'
import { SignatureSource } from './SignatureSource.tsx'
import { SimpleReportSettings } from './SimpleReportSettings.tsx'
import { type Report, useRememberReport, useReports, useServerReport } from './serverReports.ts'
import type { ReportInput } from './simpleReport.ts'
import { type PrintedFile, templateKindsOf, useReportEmail } from './useReportEmail.ts'
import { type SimpleReport, useSimpleReport } from './useSimpleReport.ts'

const PdfPages = lazyImport(() => import('../../ui/files/PdfPages.tsx'), 'PdfPages')

const reportTypes = ['Simple', 'CrystalReports'] as const
type ReportType = (typeof reportTypes)[number]

interface Props {
  kind: DocumentKind
  /** The stored document with the positions to print. */
  document: ReportInput['document'] & { id: number }
  /** The server's report that is shown first; without it the PDF is made in the browser. */
  report?: Report
}

/** Previews the printed document, which the user can print, download or send. */
export function PrintDialog({ kind, document, report: first }: Props) {
  const t = useT()
  const client = useHttpClient()
  const isMaster = !!useUser()?.isMaster
  const isOnPremise = !!useSetting(SettingsCatalogue.isOnPremiseEnvironment()).value
  const [type, setType] = useState<ReportType>(first ? 'CrystalReports' : 'Simple')
  const [report, setReport] = useState(first)
  const reports = useReports(kind)
  const rememberReport = useRememberReport(kind)
  const isSimple = type === 'Simple'

  const simple = useSimpleReport(kind, document, { skip: !isSimple })
  const options = useReportOptions(kind, report?.id)
  const isPrinted = !isSimple && report && !isOnPremise
  const server = useServerReport(
    isPrinted ? { kind, documentId: document.id, report, options: options.values } : undefined,
  )

  const file = isSimple
    ? simpleFile(simple, kind, document)
    : serverFile(server.file, report && withNumber(report.note || ObjectTypeByEntity[kind], kind, document), client)
  const mainKinds = templateKindsOf(kind, document)
  const getEmailParams = useReportEmail({ kind, document, file })
  const withBytes = (act: (pdf: Blob, name: string) => unknown) => async () => {
    try {
      await act(await file!.read(), file!.name)
    } catch (error) {
      notify({ text: t('ERROR.COULD_NOT_REACH_SERVICE'), variant: 'error', error: error as Error })
    }
  }

  return (
    <EmailTemplateButtonProvider
      isSplit
      noTemplate
      kind={[...mainKinds, 'KEINE']}
      mainKinds={mainKinds}
      getEmailParams={getEmailParams}
    >
      <div className={css.dialog}>
        <MaskPageHeader
          title={t('COMMON.PREVIEW')}
          subTitle={paperTitle(kind, document)}
          breadcrumbsChildren={
            file && (
              <MaskButtonBar>
                <IconButtonWithTooltip
                  size="large"
                  icon={<Printer size={20} strokeWidth={1.75} />}
                  tooltip={t('INPUTS.PRINT')}
                  onClick={withBytes(printOrSave)}
                />
                <ActionIconButton action="download" size="large" onClick={withBytes(saveFile)} />
                <EmailSendButton />
                {!isSimple && <FullScreenButton file={file} />}
              </MaskButtonBar>
            )
          }
        >
          {!isSimple && isOnPremise ? (
            <MaskBanner text={t('ALERTS.ON_PREMISE_REPORT')} />
          ) : (
            document.releaseInformation?.releaseNeeded && <ReleaseNotice kind={kind} />
          )}
        </MaskPageHeader>
        <div className={css.body}>
          <aside className={css.choices}>
            <ReportChoice
              label={t('COMMON.KIND')}
              items={reportTypes.map((id) => ({ id, name: t(`COMMON.REPORT_TYPE.${id}`) }))}
              value={type}
              onChange={({ id }) => {
                setType(id)
                setReport((chosen) => chosen ?? reports[0])
              }}
            />
            {!isSimple && (
              <>
                <ReportChoice
                  label={t('FIELDS.report')}
                  items={reports.map((report) => ({
                    ...report,
                    name: report.note ?? '',
                    isStandard: report.standardReport,
                  }))}
                  value={report?.id}
                  error={server.errors && ''}
                  onChange={(report) => {
                    setReport(report)
                    rememberReport(report)
                  }}
                  onClear={() => setReport(undefined)}
                />
                {report && <ReportOptionsEditor report={report} options={options} />}
              </>
            )}
            {isSimple && isMaster && (
              <>
                {kind === 'deliveryNote' && document.signature && <SignatureSource document={document} />}
                <Settings>
                  <SimpleReportSettings kind={kind} />
                </Settings>
              </>
            )}
          </aside>
          <div className={css.paper}>
            {isSimple ? (
              <SimplePaper report={simple} name={file?.name ?? ''} />
            ) : (
              <>
                {server.isPrinting && <ComingPart />}
                {server.errors && <FailedAlert text={server.errors.join(' ')} onTryAgain={server.tryAgain} />}
                {file && <FileViewer name={file.name} url={file.url} mimeType={file.mimeType} />}
              </>
            )}
          </div>
        </div>
      </div>
    </EmailTemplateButtonProvider>
  )
}

const printOrSave = async (pdf: Blob, name: string) => {
  if (!(await printPdf(pdf))) saveFile(pdf, name)
}

const withNumber = (title: string | undefined, kind: DocumentKind, document: AnyRecord) =>
  `${title} - ${document[recordKinds[kind].number] ?? ''}`

function simpleFile({ url, latest }: SimpleReport, kind: DocumentKind, document: AnyRecord): PrintedFile | undefined {
  if (url === undefined) return undefined
  const title = isCreditNote(kind, document) ? reportTexts(document)('creditNote') : ObjectTypeByEntity[kind]
  return { name: `${withNumber(title, kind, document)}.pdf`, url, mimeType: 'application/pdf', read: latest }
}

function serverFile(
  file: AnyRecord | undefined,
  title: string | undefined,
  client: HttpClient,
): PrintedFile | undefined {
  if (!file?.fileInfos || !title) return undefined
  const { fileEntityFilename, downloadUrl, previewUrl, previewMimeType } = file.fileInfos
  return {
    name: `${title}.${splitFileName(fileEntityFilename ?? '').extension}`,
    url: previewUrl,
    mimeType: previewMimeType,
    read: async () => (await client.get<Blob>({ url: downloadUrl, responseType: 'blob' })).data,
    stored: file,
  }
}

function SimplePaper({ report, name }: { report: SimpleReport; name: string }) {
  const t = useT()
  const [unreadable, setUnreadable] = useState<string>()
  const { url, error = url && url === unreadable, tryAgain } = report
  if (isMissingCode(error)) return <MissingPart onTryAgain={tryAgain} />
  if (error) return <FailedAlert text={t('SIMPLE_REPORT.FAILED')} onTryAgain={tryAgain} />
  if (!url) return <ComingPart />
  return (
    <Suspense fallback={<ComingPart />}>
      {report.hidesPictures && <HiddenPictures onShow={report.showPictures} />}
      <PdfPages name={name} url={url} onError={() => setUnreadable(url)} />
    </Suspense>
  )
}

function FullScreenButton({ file }: { file: PrintedFile }) {
  const t = useT()
  const [isOpen, setOpen] = useState(false)
  const close = () => setOpen(false)
  if (!useIsScreenFrom('md')) return null
  const name = file.stored?.fileName || t('COMMON.PREVIEW')
  return (
    <>
      <IconButtonWithTooltip
        size="large"
        icon={<Maximize2 size={20} strokeWidth={1.75} />}
        tooltip={t('COMMON.FULLSCREEN')}
        onClick={() => setOpen(true)}
      />
      <BareDialog fullScreen open={isOpen} onClose={close} slotProps={{ paper: { 'aria-label': name } }}>
        <FileFrame file={{ ...file, name }} canFillScreen={false} before={<CloseButton onClick={close} />} />
      </BareDialog>
    </>
  )
}

/** Tells the user that the document needs an approval, which this program does not check. */
function ReleaseNotice({ kind }: { kind: DocumentKind }) {
  const t = useT()
  return (
    <MaskBanner text={t('ALERTS.RELEASE_PROCESS', { entity: entityName(kind, 2) })}>
      <Tooltip title={t('ALERTS.RELEASE_PROCESS_TOOLTIP')}>
        <button type="button" className={css.more}>
          {t('ALERTS.RELEASE_PROCESS_MORE')}
        </button>
      </Tooltip>
    </MaskBanner>
  )
}

function Settings({ children }: { children: ReactNode }) {
  const t = useT()
  const [isOpen, setOpen] = useState(false)
  const Icon = isOpen ? ChevronsDownUp : ChevronsUpDown
  return (
    <>
      <BaseActionButton
        icon={<Icon size={20} strokeWidth={1.75} aria-hidden />}
        title={t(isOpen ? 'SIMPLE_REPORT.HIDE_CONF' : 'SIMPLE_REPORT.SHOW_CONF')}
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      />
      {isOpen && children}
    </>
  )
}
