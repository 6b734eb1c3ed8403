import { Camera, ChevronLeft, ChevronRight, Image } from 'lucide-react'
import { type TouchEvent, useRef, useState } from 'react'
import { useAuthenticatedObjectUrl } from '../../data/fileContent.ts'
import { formatNumber } from '../../i18n/numbers.ts'
import { useT } from '../../i18n/texts.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { Picture } from '../../ui/files/Picture.tsx'
import { DeleteIcon } from '../../ui/look/icons.tsx'
import { MaskPageHeader } from '../frame/MaskPageHeader.tsx'
import { PictureSource } from './PictureSource.tsx'
import css from './pictures.module.css'
import { type PictureItem, usePictures } from './usePictures.ts'

/** A page with the pictures of a record. */
export function ImageGalleryView({ items }: { items: readonly PictureItem[] }) {
  const t = useT()
  const { pictures, take, takePhoto, remove } = usePictures(items)
  return (
    <div className={css.gallery}>
      <MaskPageHeader
        breadcrumbsChildren={
          <PictureSource className={css.actions} onImageChoosen={take} onPictureTaken={takePhoto}>
            {({ chooseFile, takePicture }) => (
              <>
                {takePicture && (
                  <BaseActionButton
                    icon={<Camera size={20} />}
                    title={t('INPUTS.TAKE_PICTURE')}
                    onClick={takePicture}
                  />
                )}
                <BaseActionButton icon={<Image size={20} />} title={t('INPUTS.CHANGE_PICTURE')} onClick={chooseFile} />
              </>
            )}
          </PictureSource>
        }
      />
      <ImageGallery items={pictures} onImgDelete={remove} />
    </div>
  )
}

interface Props {
  items: readonly PictureItem[]
  onImgDelete: (picture: PictureItem) => void
}

/** In pixels. Shorter movements do not count as a swipe. */
const SWIPE = 50

/** Shows one picture at a time, fitted to the available space or enlarged. */
export function ImageGallery({ items, onImgDelete }: Props) {
  const t = useT()
  const [index, setIndex] = useState(0)
  const [isZoomed, setZoomed] = useState(false)
  const [isBroken, setBroken] = useState(false)
  const touchedAt = useRef<number>(undefined)
  const current = items[Math.min(index, items.length - 1)]
  const url = useAuthenticatedObjectUrl(current?.imgUrl)
  if (!current) return null

  const show = (index: number) => {
    setIndex((index + items.length) % items.length)
    setZoomed(false)
    setBroken(false)
  }
  const isSeveral = items.length > 1
  const swipe = {
    onTouchStart: ({ touches }: TouchEvent) => {
      touchedAt.current = touches.length === 1 && !isZoomed ? touches[0]!.clientX : undefined
    },
    onTouchEnd: ({ changedTouches }: TouchEvent) => {
      const way = touchedAt.current === undefined ? 0 : changedTouches[0]!.clientX - touchedAt.current
      if (isSeveral && !isZoomed && Math.abs(way) > SWIPE) show(index + Math.sign(way))
    },
  }
  const arrows = [
    ['previous', -1, ChevronLeft, t('FILES.PREVIOUS')],
    ['next', 1, ChevronRight, t('FILES.NEXT')],
  ] as const
  const size = formatNumber((current.fileSize ?? 0) / 1000)
  return (
    <section className={css.gallery}>
      <div className={css.view} {...swipe}>
        {url && !isBroken && (
          <Picture
            key={current.id}
            url={url}
            name={current.fileName ?? ''}
            onError={() => setBroken(true)}
            onZoom={setZoomed}
          />
        )}
        {isSeveral &&
          !isZoomed &&
          arrows.map(([side, step, Icon, tooltip]) => (
            <div key={side} className={css.arrow} data-side={side}>
              <IconButtonWithTooltip icon={<Icon size={24} />} tooltip={tooltip} onClick={() => show(index + step)} />
            </div>
          ))}
      </div>
      <div className={css.caption}>
        {current.fileName} | {size} KB
        <BaseActionButton
          icon={<DeleteIcon size={20} />}
          title={t('MASK.REMOVE')}
          color="error"
          onClick={() => onImgDelete(current)}
        />
      </div>
      {isSeveral && (
        <div className={css.thumbs}>
          {items.map((picture, place) => (
            <Thumbnail key={picture.id} picture={picture} isCurrent={picture === current} onClick={() => show(place)} />
          ))}
        </div>
      )}
    </section>
  )
}

interface ThumbnailProps {
  picture: PictureItem
  isCurrent: boolean
  onClick: () => void
}

function Thumbnail({ picture, isCurrent, onClick }: ThumbnailProps) {
  const url = useAuthenticatedObjectUrl(picture.imgThumbUrl)
  return (
    <button
      type="button"
      aria-label={picture.fileName ?? ''}
      aria-current={isCurrent}
      style={{ backgroundImage: url ? `url("${url}")` : undefined }}
      onClick={onClick}
    />
  )
}
