import { useState } from 'react'
import { useFormState } from 'react-hook-form'
import { useUploadInlinePicture } from '../../data/inlinePictures.ts'
import { useT } from '../../i18n/texts.ts'
import { layoutClass } from '../../masks/frame/MaskGrid.tsx'
import { useFieldOfTab } from '../../masks/frame/MaskTabContext.tsx'
import { EntityPickerTab, EntityPickerTabBar } from '../../pickers/EntityPickerTabBar.tsx'
import { textBuildingBlocks } from '../../ui/richText/TextBuildingBlocks.tsx'
import { fields } from './ticketFields.ts'

const { TextEditorField } = fields
const texts = {
  problemDescription: 'COMMON.PROBLEMDESCRIPTION',
  solutionText: 'COMMON.SOLUTION',
} as const
const names = Object.keys(texts) as (keyof typeof texts)[]
const tools = [textBuildingBlocks]

/** The description of the problem and, on a second tab, the solution. */
export function TicketTexts() {
  const t = useT()
  const [shown, show] = useState<keyof typeof texts>('problemDescription')
  const { errors } = useFormState({ name: names })
  useFieldOfTab('problemDescription')
  useFieldOfTab('solutionText')
  const uploadPicture = useUploadInlinePicture()
  return (
    <div className={layoutClass('full')}>
      <EntityPickerTabBar value={shown} onChange={show}>
        {names.map((name) => (
          <EntityPickerTab key={name} value={name} errors={errors[name] ? 1 : 0}>
            {t(texts[name])}
          </EntityPickerTab>
        ))}
      </EntityPickerTabBar>
      <TextEditorField
        key={shown}
        name={shown}
        label={texts[shown]}
        tools={tools}
        uploadPicture={uploadPicture}
        leavesDrops
        isPlainAtRest
        minRows={4}
        maxRows={14}
      />
    </div>
  )
}
