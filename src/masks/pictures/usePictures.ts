import { useEffect, useState } from 'react'

export interface PictureItem {
  id: string
  fileName?: string | null
  /** In bytes. */
  fileSize?: number | null
  imgUrl?: string | null
  imgThumbUrl?: string | null
}

/** The given pictures, until the user replaces or removes one. */
export function usePictures(given: readonly PictureItem[]) {
  const [own, setOwn] = useState({ given, pictures: given })
  const pictures = own.given === given ? own.pictures : given
  const show = (pictures: readonly PictureItem[]) => setOwn({ given, pictures })

  const local = pictures.find(({ id }) => id === CHOSEN)?.imgUrl
  useEffect(() => (local ? () => URL.revokeObjectURL(local) : undefined), [local])

  const take = (file: File, fileName = file.name) => {
    const imgUrl = URL.createObjectURL(file)
    show([{ id: CHOSEN, fileName, fileSize: file.size, imgUrl, imgThumbUrl: imgUrl }])
  }
  return {
    pictures,
    take,
    takePhoto: (photo: File) => take(photo, 'Image 1'),
    remove: (picture: PictureItem) => show(pictures.filter((other) => other !== picture)),
  }
}

const CHOSEN = 'chosen'
