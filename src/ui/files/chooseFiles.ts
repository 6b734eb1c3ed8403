/** Asks for files of the device. Nothing happens when nobody chooses any. */
export function chooseFiles(onFiles: (files: File[]) => void) {
  const input = document.createElement('input')
  input.type = 'file'
  input.multiple = true
  input.onchange = () => onFiles([...(input.files ?? [])])
  input.click()
}
