/** Asks for files of the device. Nothing happens when nobody chooses any. */
export function chooseFiles(onFiles: (files: File[]) => void, { multiple = true } = {}) {
  const input = document.createElement('input')
  input.type = 'file'
  input.multiple = multiple
  input.onchange = () => onFiles([...(input.files ?? [])])
  input.click()
}
