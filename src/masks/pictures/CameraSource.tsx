import { type ReactNode, useState } from 'react'
import { PermissionPrompt, type PermissionPromptState } from '../../ui/layers/PermissionPrompt.tsx'
import { CameraDialog } from './CameraDialog.tsx'

interface Props {
  onPhoto: (photo: File) => void
  /** Receives undefined if there is no camera. */
  children: (takePicture: (() => void) | undefined) => ReactNode
}

/** Takes photos with the camera of the device, after the user has allowed it. */
export function CameraSource({ onPhoto, children }: Props) {
  const [permission, setPermission] = useState<PermissionPromptState>('NONE')
  const [isCameraOpen, setCameraOpen] = useState(false)
  const takePicture = async () => {
    const state = await cameraPermission()
    if (state === 'granted') setCameraOpen(true)
    else setPermission(state === 'denied' ? 'DENIED' : 'PROMPT')
  }
  const forgetPermission = () => setPermission('NONE')
  return (
    <>
      {children(navigator.mediaDevices && (() => void takePicture()))}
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
          onPhoto(photo)
        }}
      />
    </>
  )
}

/** If the browser cannot tell whether it would ask, the program asks first. */
const cameraPermission = () =>
  navigator.permissions?.query({ name: 'camera' as PermissionName }).then(
    ({ state }) => state,
    () => 'prompt' as const,
  )
