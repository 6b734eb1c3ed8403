interface Options {
  multiple?: boolean
  /** The allowed file extensions with their dots, or types such as `image/*`. */
  accept?: readonly string[]
}

/**
 * The input of the open dialog. Safari forgets an input that nothing refers to, and then the chosen files never arrive.
 * A plain variable is no reference: the build removes it, because nothing reads it.
 */
const opened = new Set<HTMLInputElement>()

/** Opens the file dialog of the device. Calls back only if the user chooses files. */
export function chooseFiles(onFiles: (files: File[]) => void, { multiple = true, accept = [] }: Options = {}) {
  const input = document.createElement('input')
  input.type = 'file'
  input.multiple = multiple
  input.accept = accept.join()
  input.onchange = () => onFiles([...(input.files ?? [])])
  opened.clear()
  opened.add(input)
  input.click()
}
