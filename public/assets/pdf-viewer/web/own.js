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
    // Errors only.
    verbosity: 0,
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

const isMarking = ({ pdfViewer }) => pdfViewer?.annotationEditorMode > 0

/** What is still being drawn or typed counts only then. */
async function putDownTool(viewer) {
  const { eventBus } = viewer
  if (!isMarking(viewer)) return
  const isDown = new Promise((resolve) => eventBus.on('annotationeditormodechanged', resolve, { once: true }))
  eventBus.dispatch('switchannotationeditormode', { mode: 0 })
  await isDown
}

// While the page around is hidden there is nothing to fit the pages into.
window.addEventListener('resize', (event) => innerWidth || event.stopImmediatePropagation())

// The viewer puts a text that was just begun into another place of the page, and with it takes the caret away.
document.addEventListener('focusout', ({ target }) => {
  const { anchorNode, anchorOffset } = getSelection()
  queueMicrotask(() => {
    if (!target.isContentEditable) return
    target.focus({ preventScroll: true })
    getSelection().collapse(anchorNode, anchorOffset)
  })
})

// Letters turn pages here, and turn them round. Who marks and types beside a text means none of it.
window.addEventListener(
  'keydown',
  (event) => {
    const { key, target, ctrlKey, metaKey, altKey } = event
    if (key.length > 1 || ctrlKey || metaKey || altKey) return
    if (!isMarking(window.PDFViewerApplication)) return
    if (target.matches('input, textarea, select, button, [contenteditable=true]')) return
    event.preventDefault()
    event.stopImmediatePropagation()
  },
  true,
)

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
