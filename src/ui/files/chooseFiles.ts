interface Options {
  multiple?: boolean
  /** The allowed file extensions with their dots. */
  accept?: readonly string[]
}

/** Opens the file dialog of the device. Calls back only if the user chooses files. */
export function chooseFiles(onFiles: (files: File[]) => void, { multiple = true, accept = [] }: Options = {}) {
  const input = document.createElement('input')
  input.type = 'file'
  input.multiple = multiple
  input.accept = accept.join()
  input.onchange = () => onFiles([...(input.files ?? [])])
  input.click()
}
