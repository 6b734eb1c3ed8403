/** Prints a PDF. Resolves to false if the browser cannot show PDFs, as on most phones. */
export async function printPdf(pdf: Blob): Promise<boolean> {
  if (!navigator.pdfViewerEnabled) return false
  const frame = document.createElement('iframe')
  frame.title = 'PDF'
  frame.style.cssText = 'position: fixed; width: 1px; height: 1px; border: 0; opacity: 0; pointer-events: none'
  frame.src = URL.createObjectURL(pdf)
  document.body.append(frame)
  await new Promise((resolve) => {
    frame.onload = resolve
  })
  frame.contentWindow!.focus()
  frame.contentWindow!.print()
  // The frame must exist until the print dialog is closed, for which there is no event.
  setTimeout(() => {
    URL.revokeObjectURL(frame.src)
    frame.remove()
  }, 10 * 60_000)
  return true
}
