/*
 * Shows two texts of the ticket in one collapsible section, with a tab row in its header to switch
 * between them. The `shown` state names the text being edited and drives both the row and the
 * single editor below it. Errors are read for both texts, so the tab of the hidden one can point
 * to a problem too.
 */
import { useState } from 'react'
import { useFormState } from 'react-hook-form'
import { useUploadInlinePicture } from '../../data/inlinePictures.ts'
import { useT } from '../../i18n/texts.ts'
import { useFieldOfTab } from '../../masks/frame/MaskTabContext.tsx'
import { CollapsibleSection } from '../../ui/look/CollapsibleSection.tsx'
import { TabRow } from '../../ui/look/TabRow.tsx'
import { textBuildingBlocks } from '../../ui/richText/TextBuildingBlocks.tsx'
import { useTextOfTab } from '../../ui/richText/useTextOfTab.ts'
import css from './TicketTab.module.css'
import { fields } from './ticketFields.ts'

const { TextEditorField } = fields
const texts = {
  problemDescription: 'COMMON.PROBLEMDESCRIPTION',
  solutionText: 'COMMON.SOLUTION',
} as const
/**
 * The key order of `texts` sets the order of the tabs, and a further text added there gets a tab
 * as well.
 */
const names = Object.keys(texts) as (keyof typeof texts)[]
/**
 * Kept outside the component so that the editor receives the same array on every render.
 */
const tools = [textBuildingBlocks]

/** The description of the problem and, on a second tab, the solution. */
export function TicketTexts() {
  const t = useT()
  const [shown, show] = useState<keyof typeof texts>('problemDescription')
  const { errors } = useFormState({ name: names })
  // Both names are given here, because only the shown text has an editor mounted.
  useFieldOfTab('problemDescription')
  useFieldOfTab('solutionText')
  const uploadPicture = useUploadInlinePicture()
  const { onKeyDown, onInitialized } = useTextOfTab()
  // The `key` on the editor changes with the tab, so React mounts a new editor for the other text
  // instead of reusing one that holds the first.
  return (
    <CollapsibleSection
      defaultOpen
      title={t('MASK.DESCRIPTION')}
      className={css.texts}
      headerClassName={css.textsHead}
      headerBar={
        <div onKeyDown={onKeyDown}>
          <TabRow
            isSmall
            aria-label={t('MASK.DESCRIPTION')}
            items={names.map((name) => ({ id: name, name: t(texts[name]), errors: errors[name] ? 1 : 0 }))}
            value={shown}
            onChange={show}
          />
        </div>
      }
    >
      <TextEditorField
        key={shown}
        name={shown}
        label={texts[shown]}
        hidesLabel
        tools={tools}
        uploadPicture={uploadPicture}
        leavesDrops
        isPlainAtRest
        minRows={2}
        maxRows={14}
        onInitialized={onInitialized}
      />
    </CollapsibleSection>
  )
}
