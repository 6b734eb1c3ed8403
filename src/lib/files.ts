/** A name without a dot has no extension. */
export function splitFileName(name: string | null | undefined) {
  const fileName = name ?? ''
  const dot = fileName.lastIndexOf('.')
  return dot < 0
    ? { name: fileName, extension: '' }
    : { name: fileName.slice(0, dot), extension: fileName.slice(dot + 1) }
}

/** Replaces the characters that some file systems do not accept. */
export const cleanFileName = (name: string) => name.replace(/[<>:"/\\|?*\p{Cc}]/gu, '_')

/** Builds the new file name after a rename: the extension stays, and an empty name changes nothing. */
export function renameFile(fileName: string, typed: string) {
  const name = cleanFileName(typed.trim())
  return name ? [name, splitFileName(fileName).extension].filter(Boolean).join('.') : fileName
}

export const readFileAsDataUrl = (blob: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(blob)
  })

/**
 * Returns an address for showing a file. An SVG file gets no `blob:` address: if the user opened it in a tab, its scripts
 * would run with their session.
 */
export const shownAddress = async (file: Blob) =>
  file.type.startsWith('image/svg') ? readFileAsDataUrl(file) : URL.createObjectURL(file)
