import { type ReactNode, useState } from 'react'
import { notify } from '../../core/notify.ts'
import { useT } from '../../i18n/texts.ts'
import { chooseFiles } from '../../ui/files/chooseFiles.ts'
import { DropZone } from '../../ui/files/DropZone.tsx'
import { PermissionPrompt, type PermissionPromptState } from '../../ui/PermissionPrompt.tsx'
import { CameraDialog } from './CameraDialog.tsx'

export const acceptedPictureSourceTypes = ['.doc', '.docx', '.jpg', '.jpeg', '.png', '.pptx', '.pdf']

export interface PictureWays {
  chooseFile: () => void
  /** Undefined where there is no camera to be had. */
  takePicture?: () => void
}

interface Props {
  onImageChoosen: (file: File) => void
  /** Where a photo is another matter than a file. */
  onPictureTaken?: (photo: File) => void
  className?: string
  children: (ways: PictureWays) => ReactNode
}

/** One picture or scanned paper: chosen, dropped on what it draws, or photographed. */
export function PictureSource({ onImageChoosen, onPictureTaken = onImageChoosen, className, children }: Props) {
  const t = useT()
  const [permission, setPermission] = useState<PermissionPromptState>('NONE')
  const [isCameraOpen, setCameraOpen] = useState(false)

  const take = ([file]: File[]) => {
    if (!file) return
    const isAccepted = acceptedPictureSourceTypes.some((type) => file.name.toLowerCase().endsWith(type))
    if (isAccepted) return onImageChoosen(file)
    const types = acceptedPictureSourceTypes.map((type) => `'${type}'`).join(', ')
    notify({ text: t('FILE.TYPE.ERROR', { types }), variant: 'error', autoHideDuration: 10_000 })
  }
  const takePicture = async () => {
    const state = await cameraPermission()
    if (state === 'granted') setCameraOpen(true)
    else setPermission(state === 'denied' ? 'DENIED' : 'PROMPT')
  }
  const forgetPermission = () => setPermission('NONE')
  return (
    <>
      <DropZone className={className} onFiles={take}>
        {children({
          chooseFile: () => chooseFiles(take, { multiple: false, accept: acceptedPictureSourceTypes }),
          takePicture: navigator.mediaDevices && (() => void takePicture()),
        })}
      </DropZone>
      <PermissionPrompt
        type="camera"
        open={permission !== 'NONE'}
        state={permission}
        onClose={forgetPermission}
        cancel={forgetPermission}
        accept={() => {
          forgetPermission()
          setCameraOpen(true)
        }}
      />
      <CameraDialog
        open={isCameraOpen}
        onClose={() => setCameraOpen(false)}
        onPhoto={(photo) => {
          setCameraOpen(false)
          onPictureTaken(photo)
        }}
      />
    </>
  )
}

/** Not every browser tells before it asks: then our own question comes first. */
const cameraPermission = () =>
  navigator.permissions?.query({ name: 'camera' as PermissionName }).then(
    ({ state }) => state,
    () => 'prompt' as const,
  )
