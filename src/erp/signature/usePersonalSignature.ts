import { useUser } from '../../core/user.tsx'
import { useDeleteAndTell } from '../../data/deleting.ts'
import { useEntityEventsContext } from '../../data/events.tsx'
import { useTempFileConversion, useUploadTempFile } from '../../data/files.tsx'
import { useDataProvider } from '../../data/useDataProvider.ts'

const fileLinkType = 'PersonalSignature'

/** The signature that the user has stored for further documents. */
export function usePersonalSignature() {
  const { change } = useEntityEventsContext()
  const upload = useUploadTempFile()
  const convert = useTempFileConversion()
  const remove = useDeleteAndTell()
  const { data, pending } = useDataProvider({
    entity: 'fileLink',
    data: { id: null, updateTime: null, fileInfos: { downloadUrl: null } },
    filter: [{ userCode: { $eq: useUser()?.benutzerCode } }, { fileLinkType: { $eq: fileLinkType } }],
    sort: [{ field: 'updateTime', direction: 'DESCENDING' }],
    background: true,
  })

  /** Replaces the stored signature. The old one is only deleted after the new one is stored. */
  const keep = async (signature: File) => {
    const old = data.flatMap((link) => (link ? [link.id] : []))
    // Uploaded again, because the server may delete a temporary file after use, and the document needs its own.
    const { generatedObject: tempfileId } = await upload(signature)
    await change(convert({ target: 'FileLink', fileLinkType, tempfileId }), () => ({
      type: 'upsert',
      entity: 'fileLink',
    }))
    if (old.length) await remove({ type: 'fileLink', ids: old })
  }
  return { isKnown: !pending, saved: data[0] ?? undefined, keep }
}
