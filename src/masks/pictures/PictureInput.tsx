import { Camera, Image } from 'lucide-react'
import { useAuthenticatedObjectUrl } from '../../data/fileContent.ts'
import { useT } from '../../i18n/texts.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { useStackPlace } from '../../ui/stack/StackProvider.tsx'
import { ImageGalleryView } from './ImageGallery.tsx'
import { PictureSource } from './PictureSource.tsx'
import css from './pictures.module.css'
import { type PictureItem, usePictures } from './usePictures.ts'

interface Props {
  /** Must be constant or memoised: a new array replaces the picture chosen here. */
  imgItems: readonly PictureItem[]
  allowEnlargeImage?: boolean
  disabled?: boolean
}

/** The picture of a record. A newly chosen picture is only shown; the owner has to store it. */
export function PictureInput({ imgItems, allowEnlargeImage, disabled }: Props) {
  const t = useT()
  const { go } = useStackPlace()
  const { pictures, take, takePhoto } = usePictures(imgItems)
  const [first] = pictures
  const url = useAuthenticatedObjectUrl(first?.imgThumbUrl)
  if (!first?.imgThumbUrl)
    return (
      <div inert={disabled} className={css.empty}>
        <PictureSource className={css.picture} onImageChoosen={take} onPictureTaken={takePhoto}>
          {({ chooseFile, takePicture }) => (
            <>
              <BaseActionButton icon={<Image size={20} />} title={t('INPUTS.ADD_PICTURE')} onClick={chooseFile} />
              {takePicture && (
                <BaseActionButton icon={<Camera size={20} />} title={t('INPUTS.TAKE_PICTURE')} onClick={takePicture} />
              )}
            </>
          )}
        </PictureSource>
      </div>
    )
  const picture = url && <img src={url} alt={first.fileName ?? ''} />
  if (!allowEnlargeImage) return <div className={css.picture}>{picture}</div>
  const enlarge = () => go({ title: t('MASK.DISPLAY_IMAGE'), view: <ImageGalleryView items={pictures} /> })
  return (
    <button type="button" className={css.picture} title={t('MASK.DISPLAY_IMAGE')} onClick={() => void enlarge()}>
      {picture}
    </button>
  )
}
