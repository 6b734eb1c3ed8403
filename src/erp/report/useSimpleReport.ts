import { useEffect, useMemo, useReducer, useRef, useState } from 'react'
import { useCompanyLogo } from '../../core/companyLogo.tsx'
import { isOwnServer } from '../../core/http.ts'
import { SettingsCatalogue, type SimpleReportConf } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useUser } from '../../core/user.tsx'
import { useHttpClient } from '../../core/userHttp.ts'
import { useAuthenticatedObjectUrl } from '../../data/fileContent.ts'
import { remember } from '../../lib/remember.ts'
import { useLatest } from '../../lib/useLatest.ts'
import type { DocumentKind } from '../../model/documentKinds.ts'
import { useSender } from '../useSender.ts'
import { printableHtml, printablePicture } from './pdf/pictures.ts'
import { signatureName } from './signatureName.ts'
import { PAGE_WIDTH, printedLength, type ReportInput, simpleReport } from './simpleReport.ts'

interface Ingredients extends Pick<ReportInput, 'kind' | 'document' | 'conf' | 'sender'> {
  /** URLs of pictures; empty or null for none. */
  logo?: string
  signature?: string | null
  signedBy: string
}

interface Made {
  from: Ingredients
  pdf?: Blob
  url?: string
  error?: unknown
  /** Pictures from the web are missing in the texts. */
  hidesPictures?: boolean
}

export interface SimpleReport extends Omit<Made, 'from'> {
  /**
   * Loads the pictures from the web. The user must ask for them, because their servers learn who reads the document.
   */
  showPictures: () => void
  tryAgain: () => void
  /** Resolves to the PDF with the latest changes, even while the preview still shows the previous one. */
  latest: () => Promise<Blob>
}

/** In ms. Texts can link pictures on servers that no longer answer; these are left out. */
const PATIENCE = 5000

/** Makes the PDF of a document in the browser, again after each change of its content. */
export function useSimpleReport(
  kind: DocumentKind,
  document: ReportInput['document'],
  { skip }: { skip: boolean },
): SimpleReport {
  const client = useLatest(useHttpClient())
  const { baseUrl } = useUser()!
  const [withPictures, setWithPictures] = useState(false)
  const { ingredients, retry } = useIngredients(kind, document)
  const wanted = skip ? undefined : ingredients
  const [made, setMade] = useState<Made>()
  const making = useRef<Promise<Blob>>(undefined)
  const [attempt, tryAgain] = useReducer((times: number) => times + 1, 0)

  // biome-ignore lint/correctness/useExhaustiveDependencies: `attempt` triggers a new attempt
  useEffect(() => {
    if (!wanted) return
    let isOutdated = false
    let hidesPictures = false
    const load = async (url: string) => {
      if (!withPictures && !isOwnServer(url, baseUrl)) {
        hidesPictures ||= /^\s*(https?:)?\/\//i.test(url)
        throw new Error('Pictures from the web load only on request.')
      }
      const signal = AbortSignal.timeout(PATIENCE)
      return (await client.current.get<Blob>({ url, signal, responseType: 'blob' })).data
    }
    making.current = make(wanted, load)
    making.current.then(
      (pdf) => isOutdated || setMade({ from: wanted, pdf, url: URL.createObjectURL(pdf), hidesPictures }),
      (error: unknown) => {
        if (isOutdated) return
        console.error('The PDF of a document could not be made.', error)
        setMade({ from: wanted, error })
      },
    )
    return () => {
      isOutdated = true
    }
  }, [wanted, client, attempt, withPictures, baseUrl])
  // Revoked later, because the viewer may still be loading the previous PDF.
  useEffect(() => () => void setTimeout(() => URL.revokeObjectURL(made?.url ?? ''), PATIENCE), [made?.url])

  const latest = () => making.current ?? Promise.reject(new Error('Nothing has been made yet.'))
  const showPictures = () => setWithPictures(true)
  if (retry) return { error: new Error('The letterhead could not be read.'), tryAgain: retry, latest, showPictures }
  return { ...made, tryAgain, latest, showPictures }
}

/**
 * `ingredients` are undefined until all are loaded, because documents must not be sent without letterhead. `retry` is
 * set if loading the letterhead failed.
 */
function useIngredients(kind: DocumentKind, document: ReportInput['document']) {
  const { value: conf } = useSetting(SettingsCatalogue.simpleReportConf())
  const { nameSource } = useSetting(SettingsCatalogue.simpleReportSignatureConf()).value
  const { logoBase64: logo, isLogoKnown = true, retryLogo } = useCompanyLogo() ?? {}
  const { sender, retrySender } = useSender()
  const signatureAddress = document.signature?.fileInfos?.downloadUrl
  const signature = useAuthenticatedObjectUrl(signatureAddress)
  const signedBy = signatureName(document, nameSource)
  const isComplete = isLogoKnown && sender !== undefined && (!signatureAddress || signature !== undefined)
  const ingredients = useMemo<Ingredients | undefined>(
    () => (isComplete ? { kind, document, conf, sender: sender!, logo, signature, signedBy } : undefined),
    [isComplete, kind, document, conf, sender, logo, signature, signedBy],
  )
  const retry = () => {
    retryLogo?.()
    void retrySender?.()
  }
  return { ingredients, retry: retryLogo || retrySender ? retry : undefined }
}

const textWidth = ({ pageMarginLeft, pageMarginRight }: SimpleReportConf) =>
  Math.max(100, PAGE_WIDTH - pageMarginLeft - pageMarginRight)

async function make({ logo, signature, signedBy, ...input }: Ingredients, load: (url: string) => Promise<Blob>) {
  const { document, conf } = input
  const { htmlToBlocks, renderPdf } = await import('./pdf/generator.ts')
  const blocks = async (text: string | null) =>
    htmlToBlocks(await printableHtml(text, { width: textWidth(conf), load }))
  const [head, closing, letterhead, signed] = await Promise.all([
    blocks(document.rtfHeadText),
    blocks(document.rtfFooterText),
    letterheadOf(logo, printedLength(conf, 'logoWidth')),
    pictureOf(signature, 150),
  ])
  return renderPdf(
    simpleReport({
      ...input,
      head,
      closing,
      logo: letterhead,
      signature: signed ? { picture: signed, name: signedBy } : undefined,
    }),
  )
}

/** Unreadable pictures are left out. */
const pictureOf = async (address: string | null | undefined, width: number) =>
  address ? printablePicture(address, width).catch(() => undefined) : undefined
/** Cached, because logos can be photos of 20 MB and every change makes the PDF again. */
const letterheadOf = remember(pictureOf)
