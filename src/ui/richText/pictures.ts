import type { DragEvent } from 'react'
import { closeNotice, notify } from '../../core/notify.ts'
import { uploadProblem } from '../../core/uploadProblem.ts'
import { t } from '../../i18n/texts.ts'
import { TEXT_FIELDS } from '../../lib/dom.ts'
import { chooseFiles } from '../files/chooseFiles.ts'
import { claimFiles } from '../files/drops.ts'
import type { Editor } from './kit.ts'

/** Uploads a picture and returns its address. */
export type UploadPicture = (file: File) => Promise<string>

/** Inserts each picture when its upload has finished. */
export async function insertPictures(editor: Editor, files: Iterable<File>, upload: UploadPicture | undefined) {
  if (!upload) return
  let place: Range | undefined = editor.getPlace()
  const isElsewhere = () => document.activeElement !== editor.text && !!document.activeElement?.matches(TEXT_FIELDS)
  for (const file of files) {
    if (!file.type.startsWith('image/')) continue
    const stopTelling = tellIfSlow(t('EDITOR.PICTURE_COMING'))
    try {
      const picture = document.createElement('img')
      // It can lie below a long text. Its height is only known when it has loaded.
      picture.addEventListener('load', () => isElsewhere() || picture.scrollIntoView({ block: 'nearest' }), {
        once: true,
      })
      picture.src = await upload(file)
      place = editor.insertPicture(picture, place)
    } catch (error) {
      console.error('A picture could not be uploaded.', error)
      const { name } = file
      notify({ text: uploadProblem(error, name, t('EDITOR.PICTURE_FAILED', { name })), variant: 'error' })
    } finally {
      stopTelling()
    }
  }
}

/** Shows a message until the returned function is called. Fast uploads end before it appears. */
function tellIfSlow(text: string) {
  let message: number | undefined
  const timer = setTimeout(() => {
    message = notify({ text, autoHideDuration: null })
  }, 400)
  return () => {
    clearTimeout(timer)
    if (message !== undefined) closeNotice(message)
  }
}

export const choosePictures = (editor: Editor, upload: UploadPicture) =>
  chooseFiles((files) => void insertPictures(editor, files, upload), { accept: ['image/*'] })

/** Inserts pictures where the user drops them. Other files are left to the surrounding drop zone. */
export function pictureDrop(editor: Editor, upload: UploadPicture) {
  // Before the drop, browsers reveal only the types of the files.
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
