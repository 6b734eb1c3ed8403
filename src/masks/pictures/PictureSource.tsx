import type { ReactNode } from 'react'
import { notify } from '../../core/notify.ts'
import { useT } from '../../i18n/texts.ts'
import { chooseFiles } from '../../ui/files/chooseFiles.ts'
import { DropZone } from '../../ui/files/DropZone.tsx'
import { CameraSource } from './CameraSource.tsx'

const acceptedPictureSourceTypes = ['.doc', '.docx', '.jpg', '.jpeg', '.png', '.pptx', '.pdf']

interface PictureWays {
  chooseFile: () => void
  /** Undefined if there is no camera. */
  takePicture?: () => void
}

interface Props {
  onImageChoosen: (file: File) => void
  /** Replaces `onImageChoosen` for photos. */
  onPictureTaken?: (photo: File) => void
  className?: string
  children: (ways: PictureWays) => ReactNode
}

/** Provides a single picture or scan, which the user chooses, drops or photographs. */
export function PictureSource({ onImageChoosen, onPictureTaken = onImageChoosen, className, children }: Props) {
  const t = useT()
  const take = ([file]: File[]) => {
    if (!file) return
    const isAccepted = acceptedPictureSourceTypes.some((type) => file.name.toLowerCase().endsWith(type))
    if (isAccepted) return onImageChoosen(file)
    const types = acceptedPictureSourceTypes.map((type) => `'${type}'`).join(', ')
    notify({ text: t('FILE.TYPE.ERROR', { types }), variant: 'error', autoHideDuration: 10_000 })
  }
  return (
    <CameraSource onPhoto={onPictureTaken}>
      {(takePicture) => (
        <DropZone className={className} onFiles={take}>
          {children({
            chooseFile: () => chooseFiles(take, { multiple: false, accept: acceptedPictureSourceTypes }),
            takePicture,
          })}
        </DropZone>
      )}
    </CameraSource>
  )
}
