import { createContext, type ReactNode, use, useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { readFileAsDataUrl, shownAddress } from '../lib/files.ts'
import { HttpError } from './http.ts'
import { useUser } from './user.tsx'
import { useHttpClient } from './userHttp.ts'

interface CompanyLogo {
  /** The address of the picture for showing it; empty if there is none. */
  logoURL: string
  /** The picture as base64, for documents that embed it. */
  logoBase64: string
  /** True from the start of an upload until the picture has been loaded again. */
  uploadingLogo: boolean
  /** Whether the server has answered if there is a picture. */
  isLogoKnown: boolean
  /** Asks the server again. Set only after a failed request. */
  retryLogo?: () => void
  /** Resolves with the server's answer and rejects when the request fails. */
  uploadCompanyPictureSimpleModeFile: (file: File) => Promise<unknown>
}

const CompanyLogoContext = createContext<(CompanyLogo & { load: () => void }) | null>(null)

const TYPE = 'CompanyPictureSimpleMode'
const none = { logoURL: '', logoBase64: '' }

/** Shares the company's picture with all documents. Loads it when the first of them needs it. */
export function CompanyLogoProvider({ children }: { children: ReactNode }) {
  const client = useHttpClient()
  const baseUrl = useUser()?.baseUrl
  const [logo, setLogo] = useState(none)
  const [uploadingLogo, setUploadingLogo] = useState(false)
  const [answer, setAnswer] = useState<'known' | 'failed'>()
  const isWanted = useRef(false)

  const read = useCallback(async () => {
    try {
      const { data } = await client.get<Blob>({
        url: `${baseUrl}/api/file/download`,
        params: { type: TYPE, download: true },
        responseType: 'blob',
      })
      setLogo({ logoURL: await shownAddress(data), logoBase64: await readFileAsDataUrl(data) })
      setAnswer('known')
    } catch (failure) {
      console.warn('There is no company picture.', failure)
      setAnswer(failure instanceof HttpError && failure.status === 404 ? 'known' : 'failed')
    } finally {
      setUploadingLogo(false)
    }
  }, [client, baseUrl])

  const value = useMemo(
    () => ({
      ...logo,
      uploadingLogo,
      isLogoKnown: answer === 'known',
      retryLogo:
        answer === 'failed'
          ? () => {
              setAnswer(undefined)
              void read()
            }
          : undefined,
      load: () => {
        if (!isWanted.current) void read()
        isWanted.current = true
      },
      uploadCompanyPictureSimpleModeFile: async (file: File) => {
        const body = new FormData()
        body.append('myFile', file, file.name)
        setUploadingLogo(true)
        try {
          const { data } = await client.post({ url: `${baseUrl}/api/file?type=${TYPE}`, body })
          void read()
          return data
        } catch (failure) {
          setUploadingLogo(false)
          throw failure
        }
      },
    }),
    [logo, uploadingLogo, answer, client, baseUrl, read],
  )
  useEffect(() => () => URL.revokeObjectURL(logo.logoURL), [logo.logoURL])
  return <CompanyLogoContext value={value}>{children}</CompanyLogoContext>
}

/** The company's picture; null outside the signed-in part. */
export function useCompanyLogo(): CompanyLogo | null {
  const logo = use(CompanyLogoContext)
  useEffect(() => logo?.load(), [logo])
  return logo
}
