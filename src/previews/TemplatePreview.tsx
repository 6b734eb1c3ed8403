/*
 * Shows a document template and, for PDFs, lets a master user place text marks on it. The marks
 * live as JSON in the settings field of the form, which is the state shared by the viewer and the
 * add button. Both read it through useTemplateTextmarks, so a mark added by the button reaches the
 * viewer through the form.
 */
import { use, useMemo } from 'react'
import { useWatch } from 'react-hook-form'
import { useUser } from '../core/user.tsx'
import { splitFileName } from '../lib/files.ts'
import { useMaskController } from '../masks/fields/binding.tsx'
import { fileInfos, fileNameOf, type StoredFile, StoredFiles } from '../masks/files/StoredFiles.tsx'
import { PreviewForm, ReadingContext } from '../masks/preview/PreviewForm.tsx'
import type { DataShape } from '../model/fields.ts'
import { type PdfTextmarkBox, PdfTextmarksContext } from '../ui/files/PdfTextmarkLayer.tsx'
import { TextmarkPickerButton } from '../ui/richText/TextmarkList.tsx'
import type { PreviewProps } from '../ui/screens/screens.tsx'

const fields = {
  id: null,
  title: null,
  templateFilename: null,
  settings: null,
  fileInfos,
} as const satisfies DataShape<'wordDocumentTemplate'>

/**
 * The preview of a template for letters and documents. On PDF templates the user can move the text marks that the
 * server fills in.
 */
export const TemplatePreview = ({ actions, ...props }: PreviewProps) => (
  <PreviewForm
    {...props}
    showsOne
    fields={fields}
    title="title"
    substitute={fileNameOf}
    actions={
      <>
        <AddTextmark />
        {actions}
      </>
    }
  >
    <Template />
  </PreviewForm>
)

function Template() {
  const record = useWatch() as StoredFile
  // The rest of the hook's result is the context value as it stands, so its property names must
  // match what the context expects.
  const { isPdf, ...textmarks } = useTemplateTextmarks()
  const files = <StoredFiles files={[record]} />
  return isPdf ? <PdfTextmarksContext value={textmarks}>{files}</PdfTextmarksContext> : files
}

function AddTextmark() {
  // Other file types and users who may not change marks get no button. A new mark is appended to
  // the existing ones.
  const { isPdf, disabled, pdfTextMarkItems, onItemsChange } = useTemplateTextmarks()
  if (!isPdf || disabled) return null
  return (
    <TextmarkPickerButton
      type="document"
      iconSize="medium"
      onChange={({ textmark: { id, name, accessor } }) =>
        onItemsChange([
          ...pdfTextMarkItems,
          { id, title: name, accessor, type: 'box', left: 0.5, top: 0.25, pageNumber: 1 },
        ])
      }
    />
  )
}

/** The text marks of a PDF template. They are stored in its settings, and saved after each change. */
function useTemplateTextmarks() {
  const isMaster = !!useUser()?.isMaster
  const isReading = use(ReadingContext)
  const filename: string | null = useWatch({ name: 'templateFilename' })
  const { value, onChange } = useMaskController({ name: 'settings' }).field
  const settings = useMemo(() => parse(value), [value])
  return {
    isPdf: splitFileName(filename ?? '').extension.toLowerCase() === 'pdf',
    pdfTextMarkItems: settings?.pdfTextmarkItems ?? none,
    // Spreading the settings first keeps their other keys: '{"a":1}' becomes an object with `a`
    // and the new list.
    onItemsChange: (pdfTextmarkItems: PdfTextmarkBox[]) => onChange(JSON.stringify({ ...settings, pdfTextmarkItems })),
    // Unreadable settings must not be overwritten.
    disabled: isReading || !isMaster || !settings,
  }
}

/**
 * One shared array, so a template without marks passes the same reference on each render.
 */
const none: PdfTextmarkBox[] = []

/**
 * Missing or empty settings become {}, which can be edited. Null results from broken JSON and
 * makes the hook report disabled.
 */
function parse(settings: string | null | undefined): { pdfTextmarkItems?: PdfTextmarkBox[] } | null {
  try {
    return JSON.parse(settings || '{}')
  } catch {
    return null
  }
}
