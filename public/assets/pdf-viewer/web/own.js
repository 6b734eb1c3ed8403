// Our addition to the page for annotating PDFs. It runs before the standard viewer and provides an interface for the
// surrounding page.

const isTouchScreen = matchMedia('(pointer: coarse)').matches

/** The viewer dispatches this event on the surrounding page directly before it starts. */
parent.document.addEventListener('webviewerloaded', start, { once: true })

function start() {
  const { PDFViewerApplication: viewer, PDFViewerApplicationOptions: options } = window
  options.setAll({
    defaultUrl: '',
    disablePreferences: true,
    // The surrounding page handles the browser's Back.
    disableHistory: true,
    // Scripts in a foreign file must not run.
    enableScripting: false,
    enableWebGPU: false,
    // Logs errors only.
    verbosity: 0,
    enableSignatureEditor: true,
    enableHighlightFloatingButton: true,
    externalLinkTarget: 2,
    // Touch screens need larger buttons, and have no room for the table of contents beside the page.
    toolbarDensity: isTouchScreen ? 2 : 0,
    sidebarViewOnLoad: isTouchScreen ? 0 : -1,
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

/** The viewer saves a drawing or text only after its tool was closed. */
async function putDownTool(viewer) {
  const { eventBus } = viewer
  if (!isMarking(viewer)) return
  const isDown = new Promise((resolve) => eventBus.on('annotationeditormodechanged', resolve, { once: true }))
  eventBus.dispatch('switchannotationeditormode', { mode: 0 })
  await isDown
}

// While the surrounding page hides the viewer, there is no space to fit the pages into.
window.addEventListener('resize', (event) => innerWidth || event.stopImmediatePropagation())

// The viewer moves the element of a new text, which removes the focus and the caret. This restores them.
document.addEventListener('focusout', ({ target }) => {
  const { anchorNode, anchorOffset } = getSelection()
  queueMicrotask(() => {
    if (!target.isContentEditable) return
    target.focus({ preventScroll: true })
    getSelection().collapse(anchorNode, anchorOffset)
  })
})

// The viewer uses letters as shortcuts, for example to turn pages. They are disabled while the user annotates.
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

// On touch screens, the settings of a tool cover the page. They close when the user starts to draw, and the button of the
// tool opens them again.
if (isTouchScreen) {
  const close = ({ target }) => {
    if (!target.closest('#viewer')) return
    for (const settings of document.querySelectorAll('.editorParamsToolbar')) settings.classList.add('hidden')
  }
  const openAgain = (event) => {
    const button = event.target.closest('[aria-expanded="true"][aria-controls$="ParamsToolbar"]')
    const settings = button && document.getElementById(button.getAttribute('aria-controls'))
    if (!settings?.classList.contains('hidden')) return
    settings.classList.remove('hidden')
    event.stopImmediatePropagation()
  }
  document.addEventListener('pointerdown', close, true)
  document.addEventListener('click', openAgain, true)
}

// A dropped file would replace the current one and be saved under its name.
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
