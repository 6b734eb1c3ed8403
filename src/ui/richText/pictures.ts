import type { DragEvent } from 'react'
import { notify } from '../../core/notify.ts'
import { t } from '../../i18n/texts.ts'
import { claimFiles } from '../files/drops.ts'
import type { Editor } from './kit.ts'

/** Keeps a picture and answers its address. */
export type UploadPicture = (file: File) => Promise<string>

/** Each picture stands in the text as soon as it is kept. */
export async function insertPictures(editor: Editor, files: Iterable<File>, upload: UploadPicture | undefined) {
  if (!upload) return
  for (const file of files) {
    if (!file.type.startsWith('image/')) continue
    try {
      const picture = document.createElement('img')
      picture.src = await upload(file)
      editor.insert(picture)
    } catch (error) {
      console.error('A picture could not be uploaded.', error)
      notify({ text: t('EDITOR.PICTURE_FAILED', { name: file.name }), variant: 'error' })
    }
  }
}

export function choosePictures(editor: Editor, upload: UploadPicture) {
  const input = Object.assign(document.createElement('input'), { type: 'file', accept: 'image/*', multiple: true })
  input.addEventListener('change', () => void insertPictures(editor, input.files ?? [], upload))
  input.click()
}

/** Pictures that are dropped on the text stand where they fell; other files are left to what is around. */
export function pictureDrop(editor: Editor, upload: UploadPicture) {
  // The files themselves are known only when they fall.
  const takes = (event: DragEvent) => {
    const { files, items } = event.dataTransfer
    return [...(files.length ? files : items)].every(({ type }) => type.startsWith('image/')) && claimFiles(event)
  }
  return {
    onDragOver: (event: DragEvent) => {
      if (takes(event)) event.preventDefault()
    },
    onDrop: (event: DragEvent) => {
      if (!takes(event)) return
      event.preventDefault()
      const place = document.caretRangeFromPoint(event.clientX, event.clientY)
      if (place && editor.text.contains(place.startContainer)) editor.setPlace(place)
      void insertPictures(editor, [...event.dataTransfer.files], upload)
    },
  }
}
