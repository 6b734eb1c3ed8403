interface Options {
  multiple?: boolean
  /** The endings that the device offers, each with its dot. */
  accept?: readonly string[]
}

/** Asks for files of the device. Nothing happens when nobody chooses any. */
export function chooseFiles(onFiles: (files: File[]) => void, { multiple = true, accept = [] }: Options = {}) {
  const input = document.createElement('input')
  input.type = 'file'
  input.multiple = multiple
  input.accept = accept.join()
  input.onchange = () => onFiles([...(input.files ?? [])])
  input.click()
}
