// Our part of the page for marking PDFs: it runs before the stock viewer and gives the page around what that needs.

/** The viewer tells the page around, right before it starts. */
parent.document.addEventListener('webviewerloaded', start, { once: true })

function start() {
  const { PDFViewerApplication: viewer, PDFViewerApplicationOptions: options } = window
  options.setAll({
    defaultUrl: '',
    disablePreferences: true,
    // Steps back belong to the page around.
    disableHistory: true,
    // Scripts of a file that somebody has sent do not run.
    enableScripting: false,
    enableWebGPU: false,
    enableSignatureEditor: true,
    enableHighlightFloatingButton: true,
    externalLinkTarget: 2,
    // Fingers need larger buttons.
    toolbarDensity: matchMedia('(pointer: coarse)').matches ? 2 : 0,
    localeProperties: { lang: parent.document.documentElement.lang },
  })
  void viewer.initializedPromise.then(() => {
    window.application = {
      open: (file) => viewer.open(file),
      async downloadOrSave() {
        await putDownTool(viewer)
        const { pdfDocument } = viewer
        const bytes = await (pdfDocument.annotationStorage.size ? pdfDocument.saveDocument() : pdfDocument.getData())
        return { blob: new Blob([bytes], { type: 'application/pdf' }) }
      },
    }
  })
}

/** What is still being drawn or typed counts only then. */
async function putDownTool({ pdfViewer, eventBus }) {
  if (pdfViewer.annotationEditorMode <= 0) return
  const isDown = new Promise((resolve) => eventBus.on('annotationeditormodechanged', resolve, { once: true }))
  eventBus.dispatch('switchannotationeditormode', { mode: 0 })
  await isDown
}

// While the page around is hidden there is nothing to fit the pages into.
window.addEventListener('resize', (event) => innerWidth || event.stopImmediatePropagation())

// Another file in place of this one would be saved under its name.
for (const event of ['dragover', 'drop'])
  window.addEventListener(
    event,
    (event) => {
      if (!event.dataTransfer.types.includes('Files')) return
      event.preventDefault()
      event.stopImmediatePropagation()
    },
    true,
  )
