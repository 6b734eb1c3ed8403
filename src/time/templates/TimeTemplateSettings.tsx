/*
 * Lets the user switch each category of templates on or off and limit its number of tiles. Changes
 * are saved at once, without a button to confirm them. While the user types, the number field may
 * hold a value that is not saved, and leaving the field corrects it.
 */
import { useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { LabeledCheckbox } from '../../ui/fields/LabeledCheckbox.tsx'
import { NumberInput } from '../../ui/fields/NumberInput.tsx'
import { TitledDivider } from '../../ui/look/TitledDivider.tsx'
import { categoryNames, categoryTitles, type TemplateCategory } from './categories.ts'
import css from './TimeTemplatePanel.module.css'
import { useTimeTemplates } from './useTimeTemplates.ts'

/** Which kinds of templates are shown, and how many of each. */
export const TimeTemplateSettings = () => (
  <div className={css.settings}>
    {categoryNames.map((category) => (
      <CategoryFields key={category} category={category} />
    ))}
  </div>
)

function CategoryFields({ category }: { category: TemplateCategory }) {
  const t = useT()
  const { settingsOf, saveCategorySettings } = useTimeTemplates()
  const { show, count } = settingsOf(category)
  // Kept apart from the stored count, so that the field can be empty for a moment while a new
  // number is typed.
  const [typed, setTyped] = useState<number | null>(count)
  const save = (count: number) => void saveCategorySettings(category, { show, count })
  return (
    <>
      <TitledDivider title={t(categoryTitles[category])} />
      <div className={css.fields}>
        <LabeledCheckbox
          label={t('COMMON.DISPLAY')}
          checked={show}
          onChange={() => void saveCategorySettings(category, { show: !show, count })}
        />
        <NumberInput
          label={t('SETTINGS.PROJECT_TIME_TEMPLATES.MAX_AMOUNT')}
          unit="x"
          maximumFractionDigits={0}
          disabled={!show}
          value={typed}
          onChange={(next) => {
            setTyped(next)
            // An empty field or 0 is not saved here, so the last valid count stays in force until
            // the field is left.
            if (next && next > 0) save(next)
          }}
          // The count is at least 1: the checkbox turns a category off.
          onBlur={() => {
            // Empty and 0 both become 1 and are saved. A valid number such as 5 is unchanged, and
            // was already saved while typing.
            const most = Math.max(typed ?? 1, 1)
            setTyped(most)
            if (most !== typed) save(most)
          }}
        />
      </div>
    </>
  )
}
