/** Hands a PDF to the printer. False where the browser cannot show one, as on most phones: only a program there can. */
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
  // The printer reads it while the dialog is open, and nobody tells when that ends.
  setTimeout(() => {
    URL.revokeObjectURL(frame.src)
    frame.remove()
  }, 10 * 60_000)
  return true
}
