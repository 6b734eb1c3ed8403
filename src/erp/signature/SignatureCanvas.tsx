import { useEffect, useEffectEvent, useRef } from 'react'
import SignaturePad from 'signature_pad'
import css from './signature.module.css'

/** The stored size in px. The canvas is shown at this size if there is room. */
const SIZE = { width: 440, height: 220 }
/** The canvas has a higher resolution than the stored picture, so that lines are smooth. */
const FINENESS = 2

/** Draws a signature by mouse, pen or finger, and reports it after each stroke. */
export function SignatureCanvas({ onSign }: { onSign: (drawn: HTMLCanvasElement) => void }) {
  const ref = useRef<HTMLCanvasElement>(null)
  const tell = useEffectEvent(onSign)
  useEffect(() => {
    const canvas = ref.current!
    const pad = new SignaturePad(canvas)
    pad.addEventListener('beginStroke', () => {
      // The width of the canvas may have changed since the last stroke.
      const scale = canvas.width / canvas.clientWidth
      canvas.getContext('2d')!.setTransform(scale, 0, 0, scale, 0, 0)
      const pen = SIZE.width / canvas.clientWidth
      pad.minWidth = 0.75 / pen
      pad.maxWidth = 1.75 / pen
      pad.dotSize = 1.5 / pen
    })
    pad.addEventListener('endStroke', () => tell(canvas))
    return () => pad.off()
  }, [])
  return <canvas ref={ref} className={css.canvas} width={SIZE.width * FINENESS} height={SIZE.height * FINENESS} />
}

/** Converts a signature to a PNG file, black on white. It contains the date, because the server does not store it. */
export async function signatureFile(picture: HTMLCanvasElement | HTMLImageElement, date = ''): Promise<File> {
  const { width, height } = SIZE
  const paper = Object.assign(document.createElement('canvas'), SIZE)
  const context = paper.getContext('2d')!
  context.fillStyle = '#fff'
  context.fillRect(0, 0, width, height)
  context.imageSmoothingQuality = 'high'
  context.drawImage(picture, 0, 0, width, height)
  context.font = '22px Arial, sans-serif'
  context.textAlign = 'center'
  context.fillStyle = '#000'
  context.fillText(date, width / 2, height - 6)
  const png = await new Promise<Blob | null>((resolve) => paper.toBlob(resolve, 'image/png'))
  if (!png) throw new Error('The signature could not be drawn.')
  return new File([png], 'signature.png', { type: png.type })
}
