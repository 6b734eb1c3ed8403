import { Camera } from 'lucide-react'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { CloseButton } from '../../ui/buttons/CloseButton.tsx'
import { Modal } from '../../ui/layers/Modal.tsx'
import css from './pictures.module.css'

interface Props {
  open: boolean
  onClose: () => void
  onPhoto: (photo: File) => void
}

/** The camera is only active while this dialog is open. */
export function CameraDialog({ open, onClose, onPhoto }: Props) {
  const t = useT()
  const isFullScreen = !useIsScreenFrom('md')
  return (
    <Modal open={open} onClose={onClose} isFullScreen={isFullScreen}>
      <section className={css.camera} aria-label={t('INPUTS.TAKE_PICTURE')}>
        <CameraCapture onPhoto={onPhoto} />
        <div className={css.close}>
          <CloseButton quiet={false} onClick={onClose} />
        </div>
      </section>
    </Modal>
  )
}

/** More than any camera has, so that it takes its largest resolution. Otherwise it takes 640 × 480 pixels. */
const LARGEST = { width: { ideal: 10_000 }, height: { ideal: 10_000 } }

/** In milliseconds. The flash fades over the photo before it is passed on. */
const FLASH = 900

/** Shows the picture unmirrored, because users often photograph text. */
function CameraCapture({ onPhoto }: Pick<Props, 'onPhoto'>) {
  const t = useT()
  const video = useRef<HTMLVideoElement>(null)
  const [photo, setPhoto] = useState<File>()
  const [hasFailed, setFailed] = useState(false)

  useEffect(() => {
    let isGone = false
    let stop = () => {}
    navigator.mediaDevices.getUserMedia({ video: { facingMode: { ideal: 'environment' }, ...LARGEST } }).then(
      (stream) => {
        stop = () => {
          for (const track of stream.getTracks()) track.stop()
        }
        if (isGone) stop()
        else video.current!.srcObject = stream
      },
      (error: unknown) => {
        console.debug('The camera does not start.', error)
        setFailed(true)
      },
    )
    return () => {
      isGone = true
      stop()
    }
  }, [])

  const handOver = useEffectEvent(() => onPhoto(photo!))
  useEffect(() => {
    if (!photo) return
    const timer = setTimeout(handOver, FLASH)
    return () => clearTimeout(timer)
  }, [photo])

  const shoot = async () => {
    const { current } = video
    // The camera has not started yet.
    if (!current?.videoWidth) return
    current.pause()
    setPhoto(await photoOf(current))
  }
  if (hasFailed) return <p className={css.failure}>{t('INPUTS.CAMERA_FAILED')}</p>
  return (
    <>
      <video ref={video} autoPlay playsInline muted />
      {photo && <div className={css.flash} />}
      <button
        type="button"
        className={css.shutter}
        aria-label={t('INPUTS.TAKE_PICTURE')}
        disabled={!!photo}
        onClick={() => void shoot()}
      >
        <Camera size={28} aria-hidden />
      </button>
    </>
  )
}

function photoOf(video: HTMLVideoElement) {
  const canvas = document.createElement('canvas')
  canvas.width = video.videoWidth
  canvas.height = video.videoHeight
  canvas.getContext('2d')!.drawImage(video, 0, 0)
  return new Promise<File>((resolve) =>
    canvas.toBlob((photo) => resolve(new File([photo!], 'camera.jpg', { type: 'image/jpeg' })), 'image/jpeg', 0.92),
  )
}
